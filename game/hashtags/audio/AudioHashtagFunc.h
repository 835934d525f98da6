#pragma once
#include "framework/values/SmoothValues.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/audio/AudioHashtag.h"

namespace framework {
class AgentsSpawner;
}

namespace game {

class AudioHashtagPlayer;

/// Keeps a player for each sound of a prop, by the spawner beside it, and tells the prop how loud it is.
class AudioHashtagFunc : public HashtagFuncForType<AudioHashtag>
{
public:
    SmoothFloat smoothOutputStrength{0.2f, 0.1f, 1, 999, 0.001f};

    AgentsSpawner* PlayerSpawner() const;
    float OutputStrength() const { return smoothOutputStrength.Value(); }
    /// Of the fastest sound that was heard last.
    float BeatsPerSecond() const { return beatsPerSecond; }
    void BeatsPerSecond(float value) { beatsPerSecond = value; }
    /// The sound it makes when it is picked up, if it has one.
    void PlayInteractionAudio();

    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void OnFunctionInfoChanged() override;
    void OnGiven() override { PlayInteractionAudio(); }
    void HandlePlaced(GameEntity*, bool) { PlayInteractionAudio(); }

    std::vector<Ref<AudioHashtagPlayer>> players;
    float beatsPerSecond = 0;

    DESCRIBE(AudioHashtagFunc, HashtagFuncForType<AudioHashtag>, (smoothOutputStrength),
        (OutputStrength, (void(float))BeatsPerSecond, PlayInteractionAudio, PlayerSpawner))
};

}
