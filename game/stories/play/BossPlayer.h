#pragma once
#include "game/Game.h"

namespace framework {
class AudioClipSettingPlayer;
class BoolBehaviour;
}

namespace game {

class BossPlay;
class Room;
class RoomAudio;
class StoryMission;

/// Leads the player through the bosses of its completed mission, one after another, and home again.
class BossPlayer : public Component
{
public:
    bool skipIfHasGivenUpMission = true;
    float interval = 3;            ///< Seconds between two bosses.
    float waitUiReadyTimeOut = 30; ///< After so many seconds the boss begins without its interface.
    Ref<BoolBehaviour> hasFinished;
    Ref<RoomAudio> roomAudioAfterCompleted;
    Ref<AudioClipSettingPlayer> winSoundPlayer;

    /// That of the mission being played, or none.
    static BossPlayer* FindFromCurrentGameMission();

    /// Also for a mission without a boss: it is recorded only once this has finished.
    void Play();
    void Stop();
    /// For who leaves after the last boss is beaten: he is at home at once. Whether nothing is left to beat.
    bool TryToFinishAtOnce();
    void SetUiIsReadyForPlayingSetting() { uiIsReadyForPlayingSetting = true; }

    bool HasFinished() const;
    bool IsPlayingBoss() const { return playingBossPlay != nullptr; }
    const std::shared_ptr<BossPlay>& PlayingBossPlay() const { return playingBossPlay; }
    StoryMission* MyMission() const;

private:
    void PlayingBossPlay(std::shared_ptr<BossPlay> value);
    void Finish();
    Routine DoPlay();
    Routine PlayBoss(std::shared_ptr<BossPlay> bossPlay);
    Routine EnterBossRoom(std::string sceneName);
    Routine LeaveBossRoom();
    void Celebrate(const BossPlay& bossPlay);

    size_t bossesLeft = 0;
    Ref<Room> roomBeforeBoss;
    float distanceBeforeBoss = 0; ///< Of the camera.
    std::shared_ptr<BossPlay> playingBossPlay;
    bool uiIsReadyForPlayingSetting = false;

    DESCRIBE(BossPlayer, Component,
        (skipIfHasGivenUpMission, interval, waitUiReadyTimeOut, hasFinished, roomAudioAfterCompleted,
            winSoundPlayer),
        (Play, Stop, SetUiIsReadyForPlayingSetting, IsPlayingBoss,
            (const std::shared_ptr<BossPlay>&() const)PlayingBossPlay))
};

}
