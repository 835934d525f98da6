// How scenes direct the game's camera.
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"

namespace game {

/// Fades a rig in or out.
class GameCameraRigTweenCommand : public RoutineCommandBehavior
{
public:
    enum class TweenType
    {
        In = 0,
        Out = 1
    };
    Ref<CameraRig> rig;
    TweenType tweenType = TweenType::In;
    EaseType easeType = EaseType::easeInOutSine;
    float time = 3;
    bool waitForTweenComplete = true;

protected:
    Routine RoutineCommand() override
    {
        const GameCamera* camera = GameCamera::Instance();
        // With nothing to fade the command ends at once, and the scene goes on.
        if (!rig || !camera || !camera->RigsBlender())
            co_return;
        // The fade is a routine of its own, so it can outlast the command. Starting it under the
        // same name replaces a fade this command still has running.
        const RoutineHandle tween = RestartRoutine(
            "Tween", camera->RigsBlender()->TweenRig(rig, tweenType == TweenType::In, time, easeType));
        // Without this the command is over while the fade has only begun.
        if (waitForTweenComplete)
            co_await tween;
    }

    DESCRIBE(GameCameraRigTweenCommand, RoutineCommandBehavior,
        (rig, tweenType, easeType, time, waitForTweenComplete))
};
DESCRIBE_ENUM(GameCameraRigTweenCommand::TweenType, In, Out)

/// Sets or resets what the player's view is like and what it follows, and waits until it has come to rest.
class SetupGameCameraCommand : public RoutineCommandBehavior
{
public:
    // Each setting has an action of its own: left alone, taken from the field that goes with it,
    // or put back to its default.
    enum class ActionType
    {
        NotChange = 0,
        SetValue = 1,
        Reset = 2
    };
    ActionType controllableAction = ActionType::NotChange;
    bool controllable = true;
    ActionType distanceAction = ActionType::NotChange;
    Ref<SavableIntAsset> distanceAsset; ///< Wins over the number.
    float distance = 8;
    bool instantDistanceChange = false;
    ActionType rotationAction = ActionType::NotChange; ///< It can only be reset.
    bool instantResetRotation = false;
    ActionType yawHasAngleRangeAction = ActionType::NotChange;
    bool yawHasAngleRange = true;
    ActionType targetAction = ActionType::NotChange;
    Ref<Transform> target; ///< None: the player.
    bool instantFollowTarget = false;
    bool waitForTransition = true;
    float maxWaitTime = 10;

    float Distance() const { return distanceAsset ? distanceAsset->ValueAsFloat() : distance; }

protected:
    Routine RoutineCommand() override
    {
        GameCamera* camera = GameCamera::Instance();
        if (!camera)
            co_return;
        // A reset always gives the control back: with controllable false, SetValue takes it away
        // but Reset still grants it.
        if (controllableAction != ActionType::NotChange)
            camera->Controllable(controllable || controllableAction == ActionType::Reset);
        const Ref<GameCameraMovement> movement = camera->Movement();
        if (movement) {
            SetUpDistance(*movement);
            SetUpRotation(*movement);
        }
        // Needs no movement, unlike the two steps above, but must come before the wait, so that
        // the way to a new target is waited for too.
        SetUpTarget(*camera);
        const float start = Time::Now();
        // A view that doesn't come to rest holds the scene for maxWaitTime at most; with 0 there
        // is no wait at all.
        while (waitForTransition && movement && movement->InMotion() && Time::Now() - start < maxWaitTime)
            co_await NextFrame();
    }

private:
    void SetUpDistance(GameCameraMovement& movement) const
    {
        if (distanceAction == ActionType::NotChange)
            return;
        const float wanted = distanceAction == ActionType::Reset ? movement.DefaultDistance() : Distance();
        // Either jumps there or only sets the distance to be reached, which the wait in
        // RoutineCommand then covers.
        instantDistanceChange ? movement.SetDistanceInstantly(wanted) : movement.TargetDistance(wanted);
    }
    void SetUpRotation(GameCameraMovement& movement) const
    {
        // A set value only leaves a warning in the log and turns nothing.
        if (rotationAction == ActionType::Reset)
            instantResetRotation ? movement.ResetRotationInstantly() : movement.ResetRotation();
        else if (rotationAction == ActionType::SetValue)
            Log::Warning(this, "Set GameCamera rotation is not supported!");
        // Goes by its own action, so the range can be switched without touching the rotation.
        // Reset switches it on, whatever the flag says.
        if (yawHasAngleRangeAction != ActionType::NotChange)
            movement.yawAxisSetting.hasAngleRange =
                yawHasAngleRange || yawHasAngleRangeAction == ActionType::Reset;
    }
    void SetUpTarget(const GameCamera& camera) const
    {
        GameCameraTargetController* controller = camera.TargetController();
        // Without a target action instantFollowTarget has no effect either.
        if (targetAction == ActionType::NotChange || !controller)
            return;
        // SetValue with an empty target ends up at the player, just as Reset does.
        controller->Target(
            targetAction == ActionType::SetValue && target ? target : controller->playerTarget);
        // Has to come after the new target is set, or the view would jump to the old one.
        if (instantFollowTarget && camera.Movement())
            camera.Movement()->InstantFollow();
    }

    DESCRIBE(SetupGameCameraCommand, RoutineCommandBehavior,
        (controllableAction, controllable, distanceAction, distanceAsset, distance, instantDistanceChange,
            rotationAction, instantResetRotation, yawHasAngleRangeAction, yawHasAngleRange, targetAction,
            target, instantFollowTarget, waitForTransition, maxWaitTime))
};
DESCRIBE_ENUM(SetupGameCameraCommand::ActionType, NotChange, SetValue, Reset)

}
