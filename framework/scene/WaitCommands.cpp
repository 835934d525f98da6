/*
 * Holds a sequence of commands back until something has happened. Each routine tests its condition
 * again and again, either through `While` or in a loop over `NextFrame` that also adds up time,
 * and the command lasts as long as its routine. Where a command watches another object, an unset
 * reference counts as nothing to wait for, so the sequence goes on. Fields read inside a condition
 * may change during the wait, but what is copied before it stays fixed.
 */
#include "framework/scene/WaitCommands.h"
#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "framework/input/Vinput.h"
#include "framework/wiring/switches/Switch.h"

namespace framework {

// `OnBeforeStarted` raises the flag and `StopHangOn` lowers it. A release that comes before the
// start is therefore lost, as the flag is raised again.
Routine HangOnCommand::RoutineCommand()
{
    co_await While([this] { return isHangOn; });
}

Routine WaitTimeCommand::RoutineCommand()
{
    // The draw overwrites `time` itself, so `Time()` tells the length of the current pass and the
    // authored value is not kept.
    if (randomizeTime)
        time = randomTimeRange.RandomValue();
    // `time` is read on each turn, so setting it during the wait shortens or lengthens the rest.
    // Zero or less ends without waiting a frame. With a time of 1 and frames of 0.4 seconds, it
    // ends after three frames, at 1.2. `engine::Time` is spelled out because the method `Time`
    // hides the name here.
    for (double waited = 0; waited < time;
         waited += ignoreTimeScale ? engine::Time::UnscaledDelta() : engine::Time::Delta())
        co_await NextFrame();
}

/// Toolbox.
class WaitTransitionCommand : public RoutineCommandBehavior
{
public:
    Ref<TransitionManager> transition;
    TransitionManager::StateTypes targetState = TransitionManager::StateTypes::Out;
    bool ignoreUnkownState = false; ///< Doesn't wait for what was never shown nor hidden.

    bool ShouldWait() const
    {
        // With `ignoreUnkownState` the state `Unkown` counts as arrived, whatever `targetState`
        // is.
        return transition && transition->State() != targetState &&
            !(ignoreUnkownState && transition->State() == TransitionManager::StateTypes::Unkown);
    }

protected:
    Routine RoutineCommand() override
    {
        co_await While([this] { return ShouldWait(); });
    }

    DESCRIBE(WaitTransitionCommand, RoutineCommandBehavior, (transition, targetState, ignoreUnkownState),
        (ShouldWait))
};

/// Toolbox.
class WaitForAnimatorStateCommand : public RoutineCommandBehavior
{
public:
    Ref<Animator> animator;
    int layerIndex = 0;
    std::string stateName;
    float normalizedTime = 1;    ///< How far the state must have played.
    bool allowTransition = true; ///< Also counts while the animator is leaving the state.

protected:
    Routine RoutineCommand() override
    {
        // Made once and kept in the coroutine, where the lambda can refer to it for the whole
        // wait. A later change of `stateName` has no effect on a wait under way.
        const AnimationName state = stateName;
        // All parts must hold in the same test: a state that is left before it has played to
        // `normalizedTime` does not end the wait.
        co_await While([&] {
            return animator &&
                !((allowTransition || !animator->IsInTransition(layerIndex)) &&
                    animator->IsInState(state, layerIndex) &&
                    animator->NormalizedTime(layerIndex) >= normalizedTime);
        });
    }

    DESCRIBE(WaitForAnimatorStateCommand, RoutineCommandBehavior,
        (animator, layerIndex, stateName, normalizedTime, allowTransition))
};

/// Toolbox: Waits for the end of a sound.
class WaitAudioCommand : public RoutineCommandBehavior
{
public:
    Ref<AudioSource> audioSource;

protected:
    Routine RoutineCommand() override
    {
        // A sound that has not begun counts as ended, so it must be started before this command.
        co_await While([this] { return audioSource && audioSource->IsPlaying(); });
    }

    DESCRIBE(WaitAudioCommand, RoutineCommandBehavior, (audioSource))
};

/// Toolbox.
class WaitInputButtonCommand : public RoutineCommandBehavior
{
public:
    bool useVinput = false; ///< Else the button of the input map.
    std::string buttonName = "Submit";

    const std::string& ButtonName() const { return buttonName; }
    void ButtonName(const std::string& value) { buttonName = value; }

protected:
    Routine RoutineCommand() override
    {
        // Name and source are read on each test, so `ButtonName` can change the button during the
        // wait.
        co_await While([this] {
            return !(useVinput ? Vinput::GetButtonDown(buttonName) : Input::ButtonDown(buttonName));
        });
    }

    DESCRIBE(WaitInputButtonCommand, RoutineCommandBehavior, (useVinput, buttonName),
        ((void(const std::string&))ButtonName))
};

/// Waits until the conditions on its object are met.
class WaitConditionsCommand : public RoutineCommandBehavior
{
public:
    Switch::LogicType logic = Switch::LogicType::And;

protected:
    Routine RoutineCommand() override
    {
        // The conditions are gathered once, at the start; any added to the object later are not
        // considered in this pass.
        const SwitchConditions conditions = Switch::ConditionsOn(*object);
        co_await While([&] { return !Switch::GetHasMetConditions(conditions, logic); });
    }

    DESCRIBE(WaitConditionsCommand, RoutineCommandBehavior, (logic))
};

/// Toolbox: Waits until another command begins, or until it is done.
class WaitCommandCommand : public RoutineCommandBehavior
{
public:
    enum class CommandStateType
    {
        NotExecuting,
        Executing
    };

    Ref<RoutineCommandBehavior> command;
    CommandStateType waitForState = CommandStateType::Executing;
    float timeOut = 0; ///< Above 0 it waits no longer than that.

    bool HasArrivedAtWaitingState() const
    {
        // Both sides are truth values, so one comparison serves both states. When waiting for
        // `NotExecuting`, a command that has not begun yet passes at once.
        return !command || command->IsExecuting() == (waitForState == CommandStateType::Executing);
    }

protected:
    Routine RoutineCommand() override
    {
        // The time-out adds up `Delta`, not `UnscaledDelta`, so it follows the time scale. The
        // state is tested first, so a command already there costs no frame.
        for (double waited = 0; !HasArrivedAtWaitingState() && (timeOut <= 0 || waited < timeOut);
             waited += Time::Delta())
            co_await NextFrame();
    }

    DESCRIBE(WaitCommandCommand, RoutineCommandBehavior, (command, waitForState, timeOut),
        (HasArrivedAtWaitingState))
};
DESCRIBE_ENUM(WaitCommandCommand::CommandStateType, NotExecuting, Executing)

}
