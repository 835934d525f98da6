#pragma once
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/Ranges.h"
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// A sound that a prop makes: all the time while it is switched on, or when something happens to it.
class AudioHashtag : public ComplexHashtag, public ICanBeControlledByButtonHashtag
{
public:
    enum class PlayMethod
    {
        Continuous = 0,
        Trigger = 1
    };
    struct ContinuousPlaySettings
    {
        bool loop = true;
        RandomRangeFloat interval{{0.5f, 1}}; ///< From play to play, where it doesn't loop.

        DESCRIBE(ContinuousPlaySettings, void, (loop, interval))
    };
    struct TriggerPlaySettings
    {
        bool playOnPicked = false;
        bool playOnDropped = false;
        bool playOnKicked = false;
        bool playOnCollision = false;

        bool HasAnyPlayTrigger() const
        {
            return playOnPicked || playOnDropped || playOnKicked || playOnCollision;
        }
        TriggerPlaySettings Clone() const { return *this; }
        void LogicOrWith(const TriggerPlaySettings& other)
        {
            playOnPicked |= other.playOnPicked;
            playOnDropped |= other.playOnDropped;
            playOnKicked |= other.playOnKicked;
            playOnCollision |= other.playOnCollision;
        }

        DESCRIBE(TriggerPlaySettings, void, (playOnPicked, playOnDropped, playOnKicked, playOnCollision),
            (HasAnyPlayTrigger))
    };

    Ref<AudioClipSettingAsset> audioAsset;
    float distanceScale = 1;  ///< How far it carries, for the size of the prop.
    float beatsPerSecond = 1; ///< How fast the prop bobs to it.
    PlayMethod playMethod = PlayMethod::Continuous;
    ContinuousPlaySettings continuousPlaySettings;
    TriggerPlaySettings triggerPlaySettings;

    bool CanBeCustomizedForStory() const override { return true; }
    bool IsControlledByButtonHashtag() const override { return playMethod == PlayMethod::Continuous; }

    DESCRIBE(AudioHashtag, ComplexHashtag,
        (audioAsset, distanceScale, beatsPerSecond, playMethod, continuousPlaySettings, triggerPlaySettings),
        (IsControlledByButtonHashtag))
};
DESCRIBE_ENUM(AudioHashtag::PlayMethod, Continuous, Trigger)

}
