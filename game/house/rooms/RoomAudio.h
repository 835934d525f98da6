#pragma once
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// What is heard in a room, by how late it is in the story.
class RoomAudio : public DataAsset
{
public:
    struct AudioByCondition
    {
        std::string name;
        ClampRangeFloat clockTimeProgress{{0, 1}};
        AudioClipSetting audioClipSetting;

        bool HasMetCondition() const;
        std::string ToString() const;

        DESCRIBE(AudioByCondition, void, (name, clockTimeProgress, audioClipSetting), (HasMetCondition))
    };

    struct AudioByConditions
    {
        std::vector<AudioByCondition> audioByConditions;

        /// The first whose time it is, or silence.
        const AudioClipSetting& CurrentAudio() const;
        /// For all of the story.
        void Add(AudioClipSettingAsset* asset);

        DESCRIBE(AudioByConditions, void, (audioByConditions))
    };

    AudioByConditions musicByConditions, ambientByConditions;

    /// One that plays this music, or nothing.
    static RoomAudio* Create(AudioClipSettingAsset* musicAudioAsset);

    const AudioClipSetting& Music() const { return musicByConditions.CurrentAudio(); }
    const AudioClipSetting& Ambient() const { return ambientByConditions.CurrentAudio(); }
    void AddMusic(AudioClipSettingAsset* asset) { musicByConditions.Add(asset); }

    DESCRIBE(RoomAudio, DataAsset, (musicByConditions, ambientByConditions), (AddMusic))
};

}
