/*
 * Runs the sounds of one prop through a list of spawned players. Whenever the applicable hashtags
 * change, the spawner is given the new sounds and the list is rebuilt from its agents. Each frame
 * the loudest player drives a smoothed strength, which goes to the prop's HashtagStates together
 * with the beat. Being placed or given makes the players try their picked-up sound in turn.
 */
#include "game/hashtags/audio/AudioHashtagFunc.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/audio/AudioHashtagPlayer.h"

namespace game {

void AudioHashtagFunc::PlayInteractionAudio()
{
    // The first player that agrees ends the search, so one interaction starts at most one sound.
    for (AudioHashtagPlayer* player : players)
        if (player && player->TryToPlayOnPicked())
            return;
}

void AudioHashtagFunc::OnEnable()
{
    HashtagFunction::OnEnable();
    if (MyEntity())
        MyEntity()->PropPlacerInteractions().Placed.Add(this, &AudioHashtagFunc::HandlePlaced);
}

void AudioHashtagFunc::OnStart()
{
    HashtagFunction::OnStart();
    // The prop may have been placed before this function could listen for it, so the start makes
    // up for the missed event.
    if (MyEntity() && MyEntity()->PropPlacerInteractions().IsNewlyPlaced())
        PlayInteractionAudio();
}

void AudioHashtagFunc::OnFrame()
{
    float loudest = 0, fastest = 0;
    for (AudioHashtagPlayer* player : players) {
        // A player that is gone or has no hashtag counts as silent, which also keeps the access to
        // its actor below valid.
        const float strength = player && player->actor ? player->OutputStrength() : 0;
        loudest = std::max(loudest, strength);
        if (strength > 0)
            fastest = std::max(fastest, player->actor->beatsPerSecond);
    }
    // Compared with the smoothed value, not with the last frame's loudest, to choose between the
    // smoothing for a rise and that for a fall.
    if (loudest > OutputStrength())
        smoothOutputStrength.FollowToTargetValue(loudest);
    else
        smoothOutputStrength.InertiaToValue(loudest);
    // In silence the last beat stays, so it doesn't drop to 0 while the strength is still fading.
    if (fastest > 0)
        beatsPerSecond = fastest;

    if (GameEntity* entity = MyEntity()) {
        transform->Position(entity->GetCachedBoundsSafely().center);
        entity->HashtagStates().AudioOutputStrength(OutputStrength());
        entity->HashtagStates().AudioBeatsPerSecond(beatsPerSecond);
    }
}

void AudioHashtagFunc::OnDisable()
{
    HashtagFunction::OnDisable();
    // Without this, the old strength would be written again in the first frame after enabling.
    smoothOutputStrength.Value(0);
    if (GameEntity* entity = MyEntity()) {
        entity->HashtagStates().AudioOutputStrength(0);
        entity->PropPlacerInteractions().Placed.Remove(this, &AudioHashtagFunc::HandlePlaced);
    }
}

AgentsSpawner* AudioHashtagFunc::PlayerSpawner() const { return Get<AgentsSpawner>(); }

void AudioHashtagFunc::OnFunctionInfoChanged()
{
    const Ref<AgentsSpawner> spawner = PlayerSpawner();
    if (!spawner)
        return Log::Warning(this, "It has no AgentsSpawner for its players.");
    const std::vector<Ref<AudioHashtag>> sounds = GetApplicableHashtags();
    spawner->SpawnOnlyDifference<AudioHashtag>(sounds);
    players.clear();
    for (const Ref<SceneObject>& spawned : spawner->AgentSceneObjects()) {
        const Ref<AudioHashtagPlayer> player = spawned->Get<AudioHashtagPlayer>();
        if (!player)
            continue;
        players.push_back(player);
        const auto own = std::ranges::find(sounds, player->actor.Get(), &Ref<AudioHashtag>::Get);
        // With the sounds A, B and C, the player of A gets B and C, and that of C gets none. A
        // hashtag that isn't in the list gives an empty span too, as stepping past the end would
        // be invalid.
        player->SetHighPriorityAudioHashtags({own == sounds.end() ? own : own + 1, sounds.end()});
    }
}

}
