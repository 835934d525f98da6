#pragma once
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/agents/Agent.h"
#include "game/hashtags/audio/AudioHashtag.h"

namespace game {

class AudioHashtagPlayerContinuousBehaviour;
class AudioHashtagPlayerTriggerBehaviour;
class GameEntity;

/// How far the sounds of props carry.
class AudioHashtagPlayerSettings : public DataAsset
{
public:
    float entityRadiusToDistanceMin = 0.4f;
    ClampRangeFloat distanceMinRange{{0.01f, 10}};

    /// Up to where it is heard at its full loudness.
    float GetDistanceMinByEntityRadius(float radius, float distanceScale) const
    {
        return distanceMinRange.Clamp(entityRadiusToDistanceMin * radius * distanceScale);
    }

    DESCRIBE(AudioHashtagPlayerSettings, DataAsset, (entityRadiusToDistanceMin, distanceMinRange))
};

/// Plays one sound of a prop, by the one of its two behaviours that its hashtag asks for.
class AudioHashtagPlayer : public AgentBehaviour<AudioHashtag>
{
public:
    Ref<AudioClipSettingPlayer> audioPlayer; ///< None: the one beside it.
    Ref<AudioHashtagPlayerSettings> settings;
    Ref<AudioHashtagPlayerContinuousBehaviour> continuousBehaviour;
    Ref<AudioHashtagPlayerTriggerBehaviour> triggerBehaviour;
    bool setEntityToChildAgents = false;
    Ref<IntBehaviour> syncPlayMethod;

    GameEntity* MyEntity() const;
    AudioClipSettingPlayer* AudioPlayer();
    AudioSource* MyAudioSource();
    float OutputStrength();
    bool TryToPlayOnPicked();
    /// Those that the prop got later: on what makes them sound, this one keeps quiet.
    void SetHighPriorityAudioHashtags(std::span<const Ref<AudioHashtag>> hashtags);

    void OnEnable() override { SetUp(); }
    void OnStart() override;

private:
    void OnActorChanged(Ref<AudioHashtag> previous) override;
    void SetUp();

    mutable Ref<GameEntity> myEntity;
    Ref<AudioSource> audioSource;

    DESCRIBE(AudioHashtagPlayer, AgentBehaviour<AudioHashtag>,
        (audioPlayer, settings, continuousBehaviour, triggerBehaviour, setEntityToChildAgents,
            syncPlayMethod),
        (TryToPlayOnPicked))
};

}
