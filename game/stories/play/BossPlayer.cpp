/*
 * Runs the bosses of a mission as nested routines: DoPlay goes through the list, and PlayBoss
 * takes him into the dream, through the fight and home. Entering remembers the room and the
 * camera's distance, which leaving puts back. The play being shown is set only from the end of the
 * opening to the end of the ending, and the interface answers to it with its ready flag. Stop and
 * TryToFinishAtOnce both break off DoPlay and then do themselves what it would still have done,
 * the one with a transition and the other without.
 */
#include "game/stories/play/BossPlayer.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/values/StoredNumbers.h"
#include "game/bosses/Boss.h"
#include "game/camera/GameCameraMovement.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomAudio.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomTransitionEffect.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/stories/play/BossPlay.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

constexpr float arrivalTime = 1;

/// What he holds goes through doors with him, and a boss's room is destroyed with all that is in it.
void EmptyHands()
{
    for (const Player* player : Players::Instances())
        if (player && player->ObjectsPicker())
            player->ObjectsPicker()->DropAll();
}

/// He may have fallen from the ceiling as he won, or won in his sleep; and while the player still reads what
/// there is to do, nothing knocks him out.
void BeginAwake()
{
    constexpr float timeToRead = 8;
    Players::WakeUp();
    Players::InvincibleForTime(timeToRead);
}

/// Where there is no boss, there is nothing to wait for.
Routine UntilBoss(bool (Boss::*isSo)() const)
{
    // The boss is looked up anew on each check, so the wait also ends if he disappears meanwhile.
    co_await While([isSo] { return Boss::Instance() && !(Boss::Instance()->*isSo)(); });
}

}

BossPlayer* BossPlayer::FindFromCurrentGameMission()
{
    StoryMission* mission = GameMissionController::MissionInScene();
    return mission ? mission->BossPlayer() : nullptr;
}

StoryMission* BossPlayer::MyMission() const { return Get<StoryMission>(); }

bool BossPlayer::HasFinished() const { return BoolBehaviour::Get(hasFinished, false); }

void BossPlayer::Finish() { NumberBehaviour::Set(hasFinished, 1, object); }

void BossPlayer::PlayingBossPlay(std::shared_ptr<BossPlay> value)
{
    // Setting the same play again must not clear the flag. A new one clears it, so each boss waits
    // for the interface afresh, and the interface can report only after the play is set.
    if (value == playingBossPlay)
        return;
    playingBossPlay = std::move(value);
    uiIsReadyForPlayingSetting = false;
}

void BossPlayer::Play()
{
    // A second call while it runs changes nothing.
    if (!IsRunning("DoPlay"))
        StartRoutine("DoPlay", DoPlay());
}

void BossPlayer::Stop()
{
    StopRoutine("DoPlay");
    // Without a play being shown, only the routine is stopped: nothing is recorded and no room is
    // left.
    if (!IsPlayingBoss())
        return;
    PlayingBossPlay(nullptr);
    Finish();
    // A routine of its own, since the one that would have led him home has just been stopped.
    StartRoutine("LeaveBossRoom", LeaveBossRoom());
}

bool BossPlayer::TryToFinishAtOnce()
{
    // With no boss left while DoPlay still runs, only the ending, the way home or the last frame
    // remains to be cut short. Otherwise the answer is simply what is recorded.
    if (HasFinished() || bossesLeft > 0 || !IsRunning("DoPlay"))
        return HasFinished();
    StopRoutine("DoPlay");
    PlayingBossPlay(nullptr);
    Finish();
    // If he is already back in the house, the current room is not an additive one and there is
    // nothing to clear away.
    if (Room* dream = RoomStorage::CurrentRoomInScene(); dream && dream->IsAdditive()) {
        RoomStorage* rooms = RoomStorage::Instance();
        dream->object->Active(false);
        Destroy(dream->object);
        rooms->ReloadChildRooms();
        // The index is looked up after the reload, as the list of rooms may have changed by then.
        rooms->EnterRoomAtIndex(rooms->GetRoomIndex(roomBeforeBoss), {});
    }
    return true;
}

Routine BossPlayer::DoPlay()
{
    // Stays empty without a mission, or for one given up if those are skipped; then it just
    // finishes.
    StoryMission::BossPlayList plays;
    if (const StoryMission* mission = MyMission();
        mission && !(skipIfHasGivenUpMission && mission->HasGivenUp()))
        plays = mission->BossPlays();
    bossesLeft = plays.size();
    for (size_t i = 0; i < plays.size(); ++i) {
        if (plays[i])
            co_await PlayBoss(plays[i]);
        // The pause lies between bosses only: two plays have one interval, a single play none.
        if (i + 1 < plays.size())
            co_await Seconds(interval);
    }
    // Even with no plays a frame passes, so it never finishes in the same frame in which it was
    // started.
    co_await NextFrame();
    Finish();
}

// The play is passed by value, which keeps it alive through all the waiting.
Routine BossPlayer::PlayBoss(std::shared_ptr<BossPlay> bossPlay)
{
    co_await EnterBossRoom(bossPlay->bossSceneName);
    bossPlay->SetupBossScene(MyMission());
    co_await Seconds(arrivalTime);
    co_await UntilBoss(&Boss::HasFinishedOpening);

    // Set before the wait, since setting it clears the flag that the wait looks at.
    PlayingBossPlay(bossPlay);
    const float deadline = Time::Now() + waitUiReadyTimeOut;
    co_await While([&] { return !uiIsReadyForPlayingSetting && Time::Now() < deadline; });
    BeginAwake();
    if (Boss* boss = Boss::Instance())
        boss->ReadyToPlay(true);
    co_await UntilBoss(&Boss::HasCompleted);
    // Counted as soon as he is beaten, before the ending, so that TryToFinishAtOnce can skip the
    // ending and the way home.
    --bossesLeft;
    Celebrate(*bossPlay);
    co_await UntilBoss(&Boss::HasFinishedEnding);

    // Cleared before leaving, so that a Stop during the way home doesn't start a second one.
    PlayingBossPlay(nullptr);
    co_await LeaveBossRoom();
    if (winSoundPlayer)
        winSoundPlayer->Stop();
}

Routine BossPlayer::EnterBossRoom(std::string sceneName)
{
    // The card may be won while he is in a doorway.
    co_await While([] { return RoomStorage::Instance() && RoomStorage::Instance()->IsChangingRoom(); });
    EmptyHands();
    // Both the room and the distance must be read before the dream begins, while they are still
    // those of the house.
    roomBeforeBoss = RoomStorage::CurrentRoomInScene();
    if (const GameCameraMovement* view = GameCameraMovement::Instance())
        distanceBeforeBoss = view->TargetDistance();
    if (RoomStorage* rooms = RoomStorage::Instance()) {
        RoomTransitionEffect::SetEffectType(RoomTransitionEffectType::EnterDream);
        co_await rooms->StartAdditiveRoomRoutine(sceneName, false);
    }
}

void BossPlayer::Celebrate(const BossPlay& bossPlay)
{
    if (Room* room = RoomStorage::CurrentRoomInScene(); room && roomAudioAfterCompleted)
        room->Audio(roomAudioAfterCompleted);
    if (!winSoundPlayer)
        return;
    // A play without a sound of its own leaves the player with the asset it already has.
    if (bossPlay.winSound)
        winSoundPlayer->Asset(bossPlay.winSound);
    winSoundPlayer->PlayDelayed(bossPlay.winSoundDelay);
}

Routine BossPlayer::LeaveBossRoom()
{
    EmptyHands();
    RoomStorage* rooms = RoomStorage::Instance();
    if (!rooms)
        co_return;
    RoomTransitionEffect::SetEffectType(RoomTransitionEffectType::ExitDream);
    // If the room he came from is gone, or there was none, he returns to the first one.
    rooms->StartRoom(roomBeforeBoss ? rooms->GetRoomIndex(roomBeforeBoss) : 0);
    if (const RoomTransitionEffect* effect = RoomTransitionEffect::Instance())
        co_await Seconds(effect->ExitRoomTime());
    if (GameCameraMovement* view = GameCameraMovement::Instance())
        view->TargetDistance(distanceBeforeBoss); // How near he wanted the boss says nothing of the house.
}

}
