// The tips about hands, feet and the camera.
#include "engine/physics/Rigidbody.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "game/bosses/Boss.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/hands/RigidbodyAttacherInput.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/vitals/PlayerFainter.h"
#include "game/stories/play/BossPlayer.h"
#include "game/stories/play/CardNeeds.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

// A missing counter counts as practised, so a press tip whose only counter is missing never
// becomes available.
static bool IsPractised(const NumberBehaviour* practice) { return !practice || practice->ValueReachedMax(); }

static void Practise(NumberBehaviour* practice, float amount)
{
    if (practice)
        practice->Add(amount);
}

/// With the mouse, either hand will do.
static bool IsFull(const PlayerObjectPicker* hand)
{
    // A null hand isn't full, whatever the mouse holds. With the mouse, a thing in the other hand
    // is found through the player's whole list of held entities.
    const Player* player = Player::Instance();
    const bool usesMouse = InputMethodDetector::CurrentInput() == InputMethod::Mouse;
    return hand &&
        (hand->PickedRigidbody() ||
            (usesMouse && player && player->ObjectsPicker() &&
                !player->ObjectsPicker()->PickedGameEntities().empty()));
}

static bool IsSceneInGame()
{
    return GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Game;
}

/// Whether the player has anything left to do in the mission, or in the boss after it.
static bool IsMissionOpen()
{
    StoryMission* mission = GameMissionController::MissionInScene();
    if (!mission)
        return true;
    // Full progress closes the mission even before it counts as completed.
    if (!mission->HasCompleted())
        return mission->Progress() < 1;
    // After completion, only a boss that is being played and isn't finished keeps it open.
    const BossPlayer* bosses = BossPlayer::FindFromCurrentGameMission();
    return bosses && !bosses->HasFinished() && bosses->IsPlayingBoss();
}

/// Stays until he has steered a part of his body far enough.
class DynamicTipBodyPartDirMove : public DynamicTipByPressInputButton
{
public:
    Ref<NumberBehaviour> dirInputStrength;
    float minDirInputStrength = 0.5f;
    Ref<Rigidbody> bodyPartRigidbody;
    float maxValidDeltaDistance = 1; ///< More in one step is a teleport.
    Ref<FloatBehaviour> moveDistance;

    Vec3 BodyPartPosition() const
    {
        return bodyPartRigidbody ? bodyPartRigidbody->WorldCentreOfMass() : Vec3();
    }
    bool HasLearntAll() const override { return IsPractised(moveDistance); }
    void Restart() override { NumberBehaviour::Set(moveDistance, 0); }

    // Takes the starting point afresh, so that the way the body went while this was disabled isn't
    // measured as one step.
    void OnEnable() override { lastBodyPartPosition = BodyPartPosition(); }
    void OnPhysicsStep() override
    {
        const Vec3 position = BodyPartPosition();
        // The last position is replaced on every step, counted or not; otherwise movement without
        // input would pile up and be credited on the next step with input. With the default limit
        // of 1, a step of 0.02 can be added to moveDistance and a jump of 3 is dropped.
        const float distance = (position - std::exchange(lastBodyPartPosition, position)).Length();
        if (!HasLearntAll() && bodyPartRigidbody && HasInputLastFrame() &&
            NumberBehaviour::Get(dirInputStrength, 0) >= minDirInputStrength &&
            distance <= maxValidDeltaDistance)
            Practise(moveDistance, distance);
    }

private:
    Vec3 lastBodyPartPosition;

    DESCRIBE(DynamicTipBodyPartDirMove, DynamicTipByPressInputButton,
        (dirInputStrength, minDirInputStrength, bodyPartRigidbody, maxValidDeltaDistance, moveDistance))
};

/// Stays until he has kicked often and long enough.
class DynamicTipFootKick : public DynamicTipByPressInputButton
{
public:
    Ref<PlayerFootController> footController;
    Ref<IntBehaviour> kickCount;
    Ref<FloatBehaviour> kickTime;

    bool HasLearntAll() const override { return IsPractised(kickCount) && IsPractised(kickTime); }
    /// Once what the card begins with is done, however he has kicked.
    bool IgnoreInput() const override
    {
        // Looks only at the first of the mission's parts. While this holds, the base class
        // withholds the tip and forgets the last press, but the counters go on.
        const StoryMission* mission = GameMissionController::MissionInScene();
        return mission && !mission->Missions().empty() && mission->Missions().front()->Progress() >= 1;
    }
    void Restart() override
    {
        NumberBehaviour::Set(kickCount, 0);
        NumberBehaviour::Set(kickTime, 0);
    }

    void OnEnable() override
    {
        if (footController)
            footController->KickHitFxSpawned.Add(this, &DynamicTipFootKick::OnKickHit);
    }
    void OnAfterFrame() override
    {
        // Counts the seconds for which the input is held, whether or not the foot hits something;
        // hits are counted apart in OnKickHit().
        if (HasInputLastFrame())
            Practise(kickTime, Time::Delta());
    }
    void OnDisable() override
    {
        if (footController)
            footController->KickHitFxSpawned.Remove(this, &DynamicTipFootKick::OnKickHit);
    }

private:
    void OnKickHit(AddForceToSenseGameEntityHitFxs*, const std::vector<Ref<GameEntity>>&)
    {
        Practise(kickCount, 1);
    }

    DESCRIBE(DynamicTipFootKick, DynamicTipByPressInputButton, (footController, kickCount, kickTime))
};

/// Stays until a hand has picked up enough things.
class DynamicTipHandPick : public DynamicTipByPressInputButton
{
public:
    Ref<PlayerObjectPicker> picker, otherPicker; ///< The mouse takes either hand.
    float ignoreInputTimeAfterDrop = 0.5f;
    Ref<IntBehaviour> pickCount;

    bool HasLearntAll() const override { return IsPractised(pickCount); }
    bool IgnoreInput() const override
    {
        // No hint to pick up while the hand is full or has only just let go: with 0.5, a drop at
        // 10.0 holds the tip back at 10.3 and no longer at 10.5. The base class also forgets the
        // press then.
        return IsFull(picker) || Time::Now() - lastDropTime < ignoreInputTimeAfterDrop;
    }
    void Restart() override { NumberBehaviour::Set(pickCount, 0); }

    void OnEnable() override
    {
        // Both hands report to the same handlers, so a pick by either counts and a drop by either
        // starts the pause. An unset hand is skipped.
        for (const auto& hand : {picker, otherPicker})
            if (hand) {
                hand->Picked.Add(this, &DynamicTipHandPick::OnPicked);
                hand->Dropped.Add(this, &DynamicTipHandPick::OnDropped);
            }
    }
    void OnDisable() override
    {
        for (const auto& hand : {picker, otherPicker})
            if (hand) {
                hand->Picked.Remove(this, &DynamicTipHandPick::OnPicked);
                hand->Dropped.Remove(this, &DynamicTipHandPick::OnDropped);
            }
    }

private:
    void OnPicked(PlayerObjectPicker*, GameEntity* thing)
    {
        // A thing that the card names ends the practice in one pick, as the counter goes straight
        // to its maximum.
        if (pickCount && IsNamedByCard(thing))
            pickCount->SetValueToMax();
        Practise(pickCount, 1);
        ForceUpdate();
    }
    void OnDropped(PlayerObjectPicker*, GameEntity*) { lastDropTime = Time::Now(); }

    // Starts far in the past; with 0, the pause after a drop would also hold in the first half
    // second of game time.
    float lastDropTime = longAgo;

    DESCRIBE(DynamicTipHandPick, DynamicTipByPressInputButton,
        (picker, otherPicker, ignoreInputTimeAfterDrop, pickCount))
};

/// Comes when he has held something for a while, until he has let go often enough. What the card wants him to
/// keep hold of has a tip of its own, and so has what is to be turned.
class DynamicTipHandDrop : public DynamicTip
{
public:
    // What IsBusy() goes by: Relaxed asks for the whole player to be relaxed and no action input,
    // NoHandsFeetAction only that hands and feet are unused.
    enum class NotBusyType
    {
        Relaxed = 0,
        NoHandsFeetAction = 1
    };

    Ref<RigidbodyAttacherInput> handAttacherInput;
    Ref<RigidbodyAttacherInput> otherHandAttacherInput; ///< The mouse takes either hand.
    Ref<BoolBehaviour> hasActionInput;
    Ref<PlayerObjectPicker> picker;
    bool isForWhatTheCardWants = false;
    float actionAvailableDelay = 0.5f; ///< While he steers the hand.
    float notBusyAvailableDelay = 3;
    NotBusyType notBusyType = NotBusyType::NoHandsFeetAction;
    float maxNotBusyAvailableTime = 5;
    Ref<IntBehaviour> dropCount;

    Player* MyPlayer() { return playerGetter.GetComponentInParent(this); }
    bool HasPickedObject() const { return picker && picker->PickedRigidbody(); }
    bool CanBeAvailableByGameStates() const
    {
        return IsSceneInGame() &&
            GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission && IsMissionOpen();
    }
    void Restart() override { NumberBehaviour::Set(dropCount, 0); }

    // Two ways lead to the tip: steering the hand with a fitting thing for actionAvailableDelay,
    // or holding it idly for notBusyAvailableDelay. The second shows for a limited time, the first
    // for as long as the steering lasts.
    void ForceUpdate() override
    {
        // An unset dropCount doesn't hold this tip back, unlike in IsPractised(). The player is
        // checked here because the private helpers below dereference MyPlayer().
        if ((dropCount && dropCount->ValueReachedMax()) || !MyPlayer() || !MyPlayer()->Controllable() ||
            !CanBeAvailableByGameStates())
            return IsAvailable(false);
        const float now = Time::Now();
        const bool isAbout = HoldsWhatItIsAbout();
        // Must come before the next step, as IsBusy() reads hasAction. exchange() hands back the
        // old value, so the time is noted only when the action begins.
        if (!std::exchange(hasAction, BoolBehaviour::Get(hasActionInput, false)) && hasAction)
            lastHasActionTime = now;
        // Stamps the moment at which idle holding began; it isn't renewed while that lasts, so the
        // times below count from there.
        if (!std::exchange(isNotBusyAndPickedObject, !IsBusy() && isAbout) && isNotBusyAndPickedObject)
            TimeStamp(now);

        if (hasAction && isAbout)
            return IsAvailable(now - lastHasActionTime >= actionAvailableDelay);
        // With the defaults, idle holding since 20.0 gives 0 at 23.0, when the tip comes, and 5 at
        // 28.0, when it goes. By this way it returns only after idle holding has been broken off
        // and begun again.
        const float shownFor = now - TimeStamp() - notBusyAvailableDelay;
        IsAvailable(isNotBusyAndPickedObject && shownFor >= 0 && shownFor < maxNotBusyAvailableTime);
    }

    void OnEnable() override
    {
        for (const auto& hand : {handAttacherInput, otherHandAttacherInput})
            if (hand)
                hand->DetachedByInput.Add(this, &DynamicTipHandDrop::OnDetached);
    }
    void OnDisable() override
    {
        for (const auto& hand : {handAttacherInput, otherHandAttacherInput})
            if (hand)
                hand->DetachedByInput.Remove(this, &DynamicTipHandDrop::OnDetached);
    }

private:
    bool HoldsWhatItIsAbout()
    {
        const PlayerObjectsPicker* hands = MyPlayer()->ObjectsPicker();
        if (!hands)
            return false;
        const auto& held = hands->PickedGameEntities();
        // A held thing that is to be turned rules the tip out. Then the flag splits the rest: when
        // true, at least one held thing must be wanted in hand; when false, none may be.
        return IsFull(picker) && std::ranges::none_of(held, CardWantsTurned) &&
            std::ranges::any_of(held, CardWantsHeld) == isForWhatTheCardWants;
    }
    /// Who goes on steering a thing over the place where it is to lie doesn't know how to let go.
    bool IsBusy()
    {
        const PlayerObjectsPicker* hands = MyPlayer()->ObjectsPicker();
        // Checked first, so that steering such a thing counts as idle and the wait for the tip
        // runs on.
        if (hands && std::ranges::any_of(hands->PickedGameEntities(), CardWantsLaidDown))
            return false;
        return notBusyType == NotBusyType::Relaxed ? hasAction || !MyPlayer()->IsRelaxed()
                                                   : MyPlayer()->IsUsingHandsOrFeet();
    }
    void OnDetached(RigidbodyAttacherInput*) { Practise(dropCount, 1); }

    ComponentGetter<Player> playerGetter;
    bool isNotBusyAndPickedObject = false, hasAction = false;
    float lastHasActionTime = 0;

    DESCRIBE(DynamicTipHandDrop, DynamicTip,
        (handAttacherInput, otherHandAttacherInput, hasActionInput, picker, isForWhatTheCardWants,
            actionAvailableDelay, notBusyAvailableDelay, notBusyType, maxNotBusyAvailableTime, dropCount),
        (HasPickedObject, CanBeAvailableByGameStates))
};
DESCRIBE_ENUM(DynamicTipHandDrop::NotBusyType, Relaxed, NoHandsFeetAction)

/// Whether he holds something that the card still wants turned over.
class HeldToTurnNumberSync : public NumberBehaviourSyncBase
{
protected:
    float SyncValue() const override
    {
        const Player* player = Player::Instance();
        return player && player->ObjectsPicker() &&
            std::ranges::any_of(player->ObjectsPicker()->PickedGameEntities(), CardWantsTurned);
    }

    DESCRIBE(HeldToTurnNumberSync, NumberBehaviourSyncBase, ())
};

/// Comes whenever he is out cold, and says by what.
class DynamicTipFaint : public DynamicTip
{
public:
    LocalizedText byStraining, byFall, byYawn;
    LocalizedTextEvent onFaint;

    void Restart() override {}
    void ForceUpdate() override
    {
        const Player* player = playerGetter.GetComponentInParent(this);
        const bool isOut = player && player->IsFainted() && IsSceneInGame();
        // Renewed on each update while he is out, which keeps this tip ahead of those in its group
        // with older stamps.
        if (isOut)
            TimeStamp(Time::Now());
        // Asked before the availability is renewed below, so onFaint is raised once as he goes
        // down and not again on each update.
        if (isOut && !IsAvailable())
            onFaint.Raise(Told(player->Fainter()->Reason()));
        IsAvailable(isOut);
    }

private:
    const LocalizedText& Told(PlayerFainter::Reasons reason) const
    {
        using enum PlayerFainter::Reasons;
        // Every reason but Physical and Chemical is told as straining.
        return reason == Physical ? byFall : reason == Chemical ? byYawn : byStraining;
    }

    ComponentGetter<Player> playerGetter;

    DESCRIBE(DynamicTipFaint, DynamicTip, (byStraining, byFall, byYawn, onFaint))
};

/// Comes while the camera is near one of its limits, or free to go all round.
class DynamicTipCamera : public DynamicTip
{
public:
    float availableYawAngleToBorder = 30, availablePitchAngleToBorder = 15;
    float availableDistanceProgressMin = 0.1f, availableDistanceProgressMax = 0.9f;
    bool ignoreAngleDistanceCheck = false;
    bool autoSetIsVisible = true; ///< For a tip without a manager.
    bool logInfo = false;

    bool IgnoreAngleDistanceCheck() const { return ignoreAngleDistanceCheck; }
    void IgnoreAngleDistanceCheck(bool value) { ignoreAngleDistanceCheck = value; }
    bool CanBeAvailableByGameStates() const
    {
        if (!IsSceneInGame())
            return false;
        switch (GameDirector::InstanceCurrentStateType()) {
        case GameDirectorStateType::DoMission:
            return IsMissionOpen();
        case GameDirectorStateType::PrepareMission:
        case GameDirectorStateType::Deco:
            // While preparing or decorating, an existing placer must be previewing; a scene
            // without one isn't held back.
            return !PropPlacer::Instance() || PropPlacer::Instance()->IsPreviewing();
        default:
            return false;
        }
    }
    void Restart() override {}

    void ForceUpdate() override
    {
        const bool wouldHelp = WouldHelp();
        // Only the change to helpful sets the stamp, so this must be asked before IsAvailable() is
        // overwritten.
        if (wouldHelp && !IsAvailable())
            TimeStamp(Time::Now());
        IsAvailable(wouldHelp);
        if (autoSetIsVisible)
            SetIsVisible(wouldHelp);
    }

    void OnDisable() override
    {
        // The frame updates that would hide the tip stop when it is disabled, so it is hidden
        // here.
        if (autoSetIsVisible)
            SetIsVisible(false);
    }

private:
    bool WouldHelp() const
    {
        const GameCamera* camera = GameCamera::Instance();
        if (!CanBeAvailableByGameStates() || !camera || !camera->Controllable() || !camera->Movement())
            return false;
        if (ignoreAngleDistanceCheck)
            return true;
        const GameCameraMovement& movement = *camera->Movement();
        // A camera without a yaw range has no yaw border to come near, so the boss decides: the
        // tip helps if there is none, or while he is ready and not completed. Distance and pitch
        // aren't looked at then.
        if (!movement.yawAxisSetting.hasAngleRange) {
            const Boss* boss = Boss::Instance();
            return !boss || (boss->ReadyToPlay() && !boss->HasCompleted());
        }
        const float progress = movement.DistanceProgress();
        if (logInfo)
            Log::Info(this, "Distance progress = {0:p1}", progress);
        // The checks stop at the first that is true, so with logInfo an axis may go unlogged. With
        // the defaults, a progress of 0.05 or 0.95 is enough by itself.
        return progress < availableDistanceProgressMin || progress > availableDistanceProgressMax ||
            IsNearBorder(movement.yawAxisSetting, availableYawAngleToBorder) ||
            IsNearBorder(movement.pitchAxisSetting, availablePitchAngleToBorder);
    }
    bool IsNearBorder(const GameCameraMovement::RotationAxisSetting& axis, float threshold) const
    {
        // Distance to the nearer end: a range of -60 to 60 and an angle of 40 give min(100, 20) =
        // 20, which is near for a threshold of 30. Beyond an end it is negative and so also near.
        const float angle = axis.smoothAngle.Value(),
                    toBorder = std::min(angle - axis.angleRange.min, axis.angleRange.max - angle);
        if (logInfo)
            Log::Info(this, "Axis angle = {0:f1}, toBorder = {1:f1}, thresholdToBorder = {2}", angle,
                toBorder, threshold);
        return toBorder < threshold;
    }

    DESCRIBE(DynamicTipCamera, DynamicTip,
        (availableYawAngleToBorder, availablePitchAngleToBorder, availableDistanceProgressMin,
            availableDistanceProgressMax, ignoreAngleDistanceCheck, autoSetIsVisible, logInfo),
        ((void(bool))IgnoreAngleDistanceCheck, CanBeAvailableByGameStates))
};

}
