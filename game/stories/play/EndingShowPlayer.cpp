/*
 * Plays the active ending show step by step and fills it in from the mission. The agent at the
 * bottom replaces the show and its entities whenever it is enabled or its mission changes, and the
 * steps then read what it left there. Without a show the melody, face and voice steps do nothing.
 */
#include "game/stories/play/EndingShowPlayer.h"
#include "engine/audio/AudioSource.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

PlayerFaceController* Face() { return Player::Instance() ? Player::Instance()->Face() : nullptr; }

}

void EndingShowPlayer::PlayMelody()
{
    if (activeEndingShow)
        Play(melodyAudio, activeEndingShow->Melody());
}

void EndingShowPlayer::SetupPlayerFace()
{
    PlayerFaceController* face = Face();
    if (!activeEndingShow || !face)
        return;
    // Stays set until `Clear`, which also runs when the player is disabled.
    face->controlManually = true;
    face->currentEyeType = activeEndingShow->playerEyesType;
    face->currentMouthType = activeEndingShow->playerMouthType;
}

void EndingShowPlayer::PlayPlayerVoice()
{
    if (activeEndingShow)
        Play(playerVoiceAudio, activeEndingShow->PlayerVoice());
}

void EndingShowPlayer::SpawnEntityFxs()
{
    Log::Info(this, "事件结尾拍照功能移除，与之配套的EntityFxs也随之移除");
}

void EndingShowPlayer::Clear()
{
    if (PlayerFaceController* face = Face())
        face->controlManually = false;
}

/// Hands the show player beside it the show with which its mission ends: that of a win, or of giving up.
class StoryMissionEndingShowPlayer : public AgentBehaviour<StoryMission>
{
public:
    void OnEnable() override { UpdateShow(); }

private:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        UpdateShow();
    }

    void UpdateShow()
    {
        EndingShowPlayer* player = Get<EndingShowPlayer>();
        if (!player)
            return;
        // Emptied before the mission is looked at, so that without one no earlier show is left to
        // play.
        player->activeEndingShow.reset();
        player->fxEntities.clear();
        const StoryMission* mission = Actor();
        if (!mission)
            return;
        // An object of the player's own, chosen once: a mission that is given up later needs
        // another update to get the losing show.
        player->activeEndingShow = std::make_shared<EndingShow>(
            mission->HasGivenUp() ? mission->loseEndingShow : mission->winEndingShow);
        // One entry for each key objective, in the same order.
        for (int i = 0; i < std::ssize(mission->KeyObjectives()); ++i)
            player->fxEntities.push_back(mission->KeyAchieverAt(i));
    }

    DESCRIBE(StoryMissionEndingShowPlayer, AgentBehaviour<StoryMission>, ())
};

}
