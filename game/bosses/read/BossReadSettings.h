#pragma once
#include "game/bosses/Boss.h"
#include "game/bosses/read/BossReadCharGroup.h"

namespace game {

/// Changes a paragraph before it gets its text: one voice of a conversation.
struct BossReadCharGroupCustomizer
{
    std::string name = "Custmoizer";
    Ref<Merchandise> overrideCharMerchandise, overrideBgMerchandise;
    bool overrideLayout = false; ///< Only then the next two count.
    BossReadCharGroupAlignment overrideAlignment = BossReadCharGroupAlignment::TopLeft;
    Vec2 overrideRectOffset;
    BossReadCharGroupBgCustomizer bgCustomizer;

    const std::string& Name() const { return name; }
    void Setup(BossReadCharGroup& group) const;

    DESCRIBE(BossReadCharGroupCustomizer, void,
        (name, overrideCharMerchandise, overrideBgMerchandise, overrideLayout, overrideAlignment,
            overrideRectOffset, bgCustomizer))
};

/// What there is to read, round by round.
class BossReadSettings : public BossSettings
{
public:
    struct CharGroupSpawn
    {
        LocalizedText text;
        Ref<BossReadCharGroup> charGroupTemplate;
        int charGroupCustomizerIndex = -1;

        /// None without a template.
        BossReadCharGroup* Spawn(Transform* parent, const BossReadCharGroupCustomizer* customizer) const;

        DESCRIBE(CharGroupSpawn, void, (text, charGroupTemplate, charGroupCustomizerIndex))
    };

    struct Round
    {
        bool destroyPrevGroups = true;
        std::vector<CharGroupSpawn> charGroupSpawns;

        std::vector<Ref<BossReadCharGroup>> Spawn(
            Transform* parent, const BossReadSettings& ownerSettings) const;

        DESCRIBE(Round, void, (destroyPrevGroups, charGroupSpawns))
    };

    std::vector<BossReadCharGroupCustomizer> charGroupCustomizers;
    std::vector<Round> rounds;

    const std::vector<Round>& Rounds() const { return rounds; }
    /// None for a wrong index.
    const BossReadCharGroupCustomizer* GetCharGroupCustomizerAt(int index) const
    {
        return index >= 0 && index < std::ssize(charGroupCustomizers) ? &charGroupCustomizers[index]
                                                                      : nullptr;
    }
    /// For those who write them: the texts are called after these settings, by round and place.
    void RenameTextAssets() const;

    DESCRIBE(BossReadSettings, BossSettings, (charGroupCustomizers, rounds), (RenameTextAssets))
};

}
