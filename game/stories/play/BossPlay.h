#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace framework {
class AudioClipSettingAsset;
}

namespace game {

class BossSettings;
class Merchandise;
class MerchandiseOrGameEntity;
class MissionComposite;
class RoomAudio;
class StoryMission;
class UgcSkin;
class UgcSkinEmbedded;

/// One daydream after a mission: which boss, with which props, in what light and with what words.
class BossPlay
{
public:
    /// A prop that the boss is made of.
    struct PropSource
    {
        enum class SourceType
        {
            MissionKeyObjective = 0,
            Merchandise = 1
        };

        SourceType sourceType = SourceType::MissionKeyObjective;
        int keyObjectiveIndex = 0;
        Ref<Merchandise> merchandise;
        LocalizedText merchHint;

        MerchandiseOrGameEntity GetProp(StoryMission* mission) const;
        LocalizedText GetHint(StoryMission* mission) const;
        void OnBeforeSerialize();

        DESCRIBE(PropSource, void, (sourceType, keyObjectiveIndex, merchandise, merchHint))
    };

    static constexpr const char* GroundMerchandiseKeyword = "ground";

    std::string bossSceneName = "Boss Collect";
    std::vector<PropSource> propSources;
    LocalizedText title, progressDescriptionFormat;
    std::vector<LocalizedText> hintTexts;
    Color groundColor{0.5f, 0.5f, 0.5f, 1}; ///< All 0 leaves the ground as it is.
    Ref<SceneObject> envLight;
    Ref<AudioClipSettingAsset> roomBgm, winSound;
    float winSoundDelay = 0;
    Ref<BossSettings> settings;
    std::shared_ptr<UgcSkinEmbedded> skinEmbedded;

    BossPlay();

    game::RoomAudio* RoomAudio();
    UgcSkin* Skin() const;

    /// Dresses the current room, and the boss in it. Without a mission its roles stay empty.
    void SetupBossScene(StoryMission* propSourcesMission);
    void SetupBossInstance(StoryMission* propSourcesMission) const;
    /// What the player reads while he plays it: the boss's progress, and the hints.
    MissionComposite* CreateMission() const;
    /// Its texts with the endings of their assets' names.
    std::vector<std::pair<const LocalizedText*, std::string>> GetAutoTextAssetNameDict() const;

    DESCRIBE(BossPlay, void,
        (bossSceneName, propSources, title, progressDescriptionFormat, hintTexts, groundColor, envLight,
            roomBgm, winSound, winSoundDelay, settings, skinEmbedded),
        (Skin))

private:
    void ReplaceEnvLight() const;
    void PaintGround() const;

    Ref<game::RoomAudio> roomAudio;
};
DESCRIBE_ENUM(BossPlay::PropSource::SourceType, MissionKeyObjective, Merchandise)

}
