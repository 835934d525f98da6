/*
 * Holds the audio sources, the show and its entities, and offers each step of the performance as a
 * separate method, so that the caller sets their order and timing.
 */
#pragma once
#include "game/stories/play/EndingShow.h"

namespace engine {
class AudioSource;
}

namespace game {

class GameEntity;

/// Performs an ending show, each step when the scene calls for it.
class EndingShowPlayer : public Component
{
public:
    Ref<AudioSource> melodyAudio, playerVoiceAudio;
    // None while there is no mission.
    std::shared_ptr<EndingShow> activeEndingShow;
    std::vector<Ref<GameEntity>> fxEntities;

    const std::shared_ptr<EndingShow>& ActiveEndingShow() const { return activeEndingShow; }
    void ActiveEndingShow(std::shared_ptr<EndingShow> value) { activeEndingShow = std::move(value); }
    const std::vector<Ref<GameEntity>>& FxEntities() const { return fxEntities; }
    void FxEntities(std::vector<Ref<GameEntity>> value) { fxEntities = std::move(value); }

    void PlayMelody();
    void SetupPlayerFace();
    void PlayPlayerVoice();
    void SpawnEntityFxs();
    /// His face is his own again.
    void Clear();

    // Without this, a player switched off in the middle of a show would leave the face under
    // manual control.
    void OnDisable() override { Clear(); }

    DESCRIBE(EndingShowPlayer, Component, (melodyAudio, playerVoiceAudio, activeEndingShow, fxEntities),
        (PlayMelody, SetupPlayerFace, PlayPlayerVoice, SpawnEntityFxs, Clear))
};

}
