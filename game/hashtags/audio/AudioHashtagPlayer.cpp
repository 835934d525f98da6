/*
 * Plays the sound of one AudioHashtag through one of two behaviours, picked by its play method.
 * SetUp runs on enabling and on each change of the hashtag: it disables both behaviours, hands the
 * settings to the one that fits and enables that. The continuous one polls the prop's button
 * progress every frame, while the trigger one subscribes to events of the entity and polls for
 * kicks. Both work on the same clip player and audio source, reached through AudioHashtagPlayer,
 * so each has to set the looping and volume it needs.
 */
#include "game/hashtags/audio/AudioHashtagPlayer.h"
#include "framework/wiring/GetOrAdd.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "game/hashtags/HashtagStates.h"

namespace game {

/// Base of the ways to play; each is enabled by the player beside it.
class AudioHashtagPlayerBehaviour : public Component
{
public:
    // There must be an AudioHashtagPlayer beside this component, since the result of the lookup is
    // dereferenced. It is looked up once and then kept.
    AudioHashtagPlayer& Player() const
    {
        if (!player)
            player = Get<AudioHashtagPlayer>();
        return *player;
    }
    AudioSource* MyAudioSource() const { return Player().MyAudioSource(); }
    AudioClipSettingPlayer* AudioPlayer() const { return Player().AudioPlayer(); }
    GameEntity* MyEntity() const { return Player().MyEntity(); }

private:
    mutable Ref<AudioHashtagPlayer> player;

    DESCRIBE(AudioHashtagPlayerBehaviour, Component, (), (AudioPlayer))
};

/// Plays on and on, as loud as the prop's button says.
class AudioHashtagPlayerContinuousBehaviour : public AudioHashtagPlayerBehaviour
{
public:
    AudioHashtag::ContinuousPlaySettings continuousPlaySettings; ///< Read whenever it begins to play.

    bool IsContinuousPlaying() const { return isContinuousPlaying; }
    void IsContinuousPlaying(bool value)
    {
        // Called every frame, so only a real change may get past here; otherwise the clip would
        // start over each time.
        if (std::exchange(isContinuousPlaying, value) == value)
            return;
        MyAudioSource()->Loop(continuousPlaySettings.loop);
        // Stopped whichever way the value went, since a routine left running would start the clip
        // again after the Stop below.
        StopRoutine("PlayAtIntervals");
        // Without a clip the flag still turns true, so a clip that is set later is taken up only
        // after the flag has been false. SetUp sees to that by disabling the behaviour first.
        if (!value || !AudioPlayer()->Asset())
            AudioPlayer()->Stop();
        else if (continuousPlaySettings.loop)
            AudioPlayer()->Play();
        else
            StartRoutine("PlayAtIntervals", PlayAtIntervals());
    }

    // Does the work of a frame at once, so the sound doesn't wait for the next one.
    void OnEnable() override { OnFrame(); }
    void OnFrame() override
    {
        // The progress is both switch and volume: 0.3 plays at a scale of 0.3, and 0 stops the
        // sound. Without an entity it plays at full volume.
        const float progress = MyEntity() ? MyEntity()->HashtagStates().ButtonProgress() : 1;
        IsContinuousPlaying(progress > 0);
        AudioPlayer()->VolumeScale(progress);
    }
    void OnDisable() override { IsContinuousPlaying(false); }

private:
    Routine PlayAtIntervals()
    {
        while (true) {
            // The interval runs from start to start, so a clip of two seconds with an interval of
            // half a second is cut off and begun again. One frame passes between stopping and
            // playing.
            if (MyAudioSource()->IsPlaying()) {
                MyAudioSource()->Stop();
                co_await FrameEnd();
            }
            AudioPlayer()->Play();
            co_await Seconds(continuousPlaySettings.interval.RandomValue());
        }
    }

    bool isContinuousPlaying = false;

    DESCRIBE(AudioHashtagPlayerContinuousBehaviour, AudioHashtagPlayerBehaviour, (continuousPlaySettings),
        ((bool() const)IsContinuousPlaying))
};

/// Plays once when the prop is picked up, dropped, kicked or hit.
class AudioHashtagPlayerTriggerBehaviour : public AudioHashtagPlayerBehaviour
{
public:
    using Settings = AudioHashtag::TriggerPlaySettings;

    Ref<GameEntityCollisionDetector> entityCollisionDetector;
    Settings triggerPlaySettings; ///< Read when it is enabled.

    /// What is left to the sounds that came later.
    const Settings& HighPriorityTriggerPlaySettings() const { return leftToOthers; }
    void HighPriorityTriggerPlaySettings(const Settings& value) { leftToOthers = value; }

    bool TryToPlayOnPicked()
    {
        if (leftToOthers.playOnKicked)
            return false;
        AudioPlayer()->Play();
        return true;
    }

    void OnEnable() override
    {
        // The continuous behaviour may have left the shared source looping and its volume at the
        // button's progress.
        MyAudioSource()->Loop(false);
        AudioPlayer()->VolumeScale(1);
        // The entity is assigned before the setting is tested, so the next condition can rely on
        // it either way. It is kept so that OnDisable unsubscribes from the same one.
        if ((entity = MyEntity()) && triggerPlaySettings.playOnPicked)
            entity->PlayerInteractions().Picked.Add(this, &AudioHashtagPlayerTriggerBehaviour::HandlePicked);
        if (entity && triggerPlaySettings.playOnDropped)
            entity->PlayerInteractions().Dropped.Add(
                this, &AudioHashtagPlayerTriggerBehaviour::HandleDropped);
        if (!entityCollisionDetector)
            return;
        // HandleCollision doesn't look at playOnCollision itself, so the setting takes effect by
        // switching the detector.
        entityCollisionDetector->Enabled(triggerPlaySettings.playOnCollision);
        entityCollisionDetector->CollisionDetected.Add(
            this, &AudioHashtagPlayerTriggerBehaviour::HandleCollision);
    }

    void OnFrame() override
    {
        // A kick is a state that can last for many frames, so the sound must not be started again
        // while it is still playing.
        if (triggerPlaySettings.playOnKicked && !leftToOthers.playOnKicked && entity &&
            entity->PlayerInteractions().IsBeingKicked())
            PlayUnlessPlaying();
    }

    void OnDisable() override
    {
        if (entity) {
            // Removed without asking the settings, so this doesn't depend on what they were when
            // it was enabled.
            entity->PlayerInteractions().Picked.Remove(
                this, &AudioHashtagPlayerTriggerBehaviour::HandlePicked);
            entity->PlayerInteractions().Dropped.Remove(
                this, &AudioHashtagPlayerTriggerBehaviour::HandleDropped);
        }
        if (entityCollisionDetector)
            entityCollisionDetector->CollisionDetected.Remove(
                this, &AudioHashtagPlayerTriggerBehaviour::HandleCollision);
    }

private:
    void HandlePicked(GameEntity*, PlayerObjectPicker*) { TryToPlayOnPicked(); }
    void HandleDropped(GameEntity*, PlayerObjectPicker*)
    {
        // Plays even if the sound is still running, unlike a kick or a collision.
        if (!leftToOthers.playOnDropped)
            AudioPlayer()->Play();
    }
    void HandleCollision(const Contact&)
    {
        if (!leftToOthers.playOnCollision)
            PlayUnlessPlaying();
    }
    void PlayUnlessPlaying()
    {
        if (!MyAudioSource()->IsPlaying())
            AudioPlayer()->Play();
    }

    Ref<GameEntity> entity;
    Settings leftToOthers;

    DESCRIBE(AudioHashtagPlayerTriggerBehaviour, AudioHashtagPlayerBehaviour,
        (entityCollisionDetector, triggerPlaySettings))
};

GameEntity* AudioHashtagPlayer::MyEntity() const
{
    // A failed search isn't remembered, so a player that is put below an entity later still finds
    // it.
    if (!myEntity)
        myEntity = GetAbove<GameEntity>();
    return myEntity;
}

AudioClipSettingPlayer* AudioHashtagPlayer::AudioPlayer()
{
    return &GetOrAdd<AudioClipSettingPlayer>(audioPlayer, *this);
}

AudioSource* AudioHashtagPlayer::MyAudioSource()
{
    // Looked for beside the clip player rather than beside this component, as audioPlayer may be
    // set to one on another object.
    return &GetOrAdd<AudioSource>(audioSource, *AudioPlayer());
}

float AudioHashtagPlayer::OutputStrength()
{
    // This is the volume scale while the source plays, not the momentary level of the clip.
    return MyAudioSource()->IsPlaying() ? AudioPlayer()->VolumeScale() : 0;
}

bool AudioHashtagPlayer::TryToPlayOnPicked()
{
    // SetUp leaves the trigger behaviour disabled for a continuous sound, so that one answers
    // false and AudioHashtagFunc goes on to the next player.
    return triggerBehaviour && triggerBehaviour->Enabled() && triggerBehaviour->TryToPlayOnPicked();
}

void AudioHashtagPlayer::SetHighPriorityAudioHashtags(std::span<const Ref<AudioHashtag>> hashtags)
{
    if (!triggerBehaviour)
        return;
    // Collects the triggers of all later sounds: one that plays on dropping and one that plays on
    // collision together claim both. Continuous sounds claim nothing, and an empty span clears
    // what was claimed before.
    AudioHashtag::TriggerPlaySettings all;
    for (const AudioHashtag* later : hashtags)
        if (later->playMethod == AudioHashtag::PlayMethod::Trigger)
            all.LogicOrWith(later->triggerPlaySettings);
    triggerBehaviour->HighPriorityTriggerPlaySettings(all);
}

void AudioHashtagPlayer::OnStart()
{
    if (setEntityToChildAgents)
        IAgent<GameEntity>::SetActorToChildren(object, MyEntity());
}

void AudioHashtagPlayer::OnActorChanged(Ref<AudioHashtag> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    SetUp();
}

void AudioHashtagPlayer::SetUp()
{
    constexpr float radiusWithoutProp = 0.25f;
    AudioSource* source = MyAudioSource();
    // With the default settings a prop of radius 0.5 and a scale of 1 gives 0.4 * 0.5 = 0.2, and a
    // missing prop 0.4 * 0.25 = 0.1. Without settings the source keeps the distance it has.
    if (settings)
        source->minDistance = settings->GetDistanceMinByEntityRadius(
            MyEntity() ? MyEntity()->GetSizeRadius() : radiusWithoutProp, actor ? actor->distanceScale : 1);
    // Set before a behaviour is enabled, because the continuous one checks for a clip as soon as
    // it begins. Without a hashtag the clip is cleared.
    AudioPlayer()->Asset(actor ? actor->audioAsset.Get() : nullptr);

    // Both stop first, so that the one that goes on begins with the new settings.
    if (continuousBehaviour)
        continuousBehaviour->Enabled(false);
    if (triggerBehaviour)
        triggerBehaviour->Enabled(false);
    if (actor && actor->playMethod == AudioHashtag::PlayMethod::Continuous && continuousBehaviour) {
        // Copied before enabling, since OnEnable already reads them; the same goes for the trigger
        // settings.
        continuousBehaviour->continuousPlaySettings = actor->continuousPlaySettings;
        continuousBehaviour->Enabled(true);
    } else if (actor && actor->playMethod == AudioHashtag::PlayMethod::Trigger && triggerBehaviour) {
        triggerBehaviour->triggerPlaySettings = actor->triggerPlaySettings;
        triggerBehaviour->Enabled(true);
    }
    // No hashtag gives 0, the same number as Continuous.
    IntBehaviour::Set(syncPlayMethod.Get(), actor ? int(actor->playMethod) : 0);
}

}
