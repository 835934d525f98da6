/*
 * Declares a command that plays a transition in one of five ways. Derived classes only say which
 * manager is meant; the course of the work and its settings are shared here.
 */
#pragma once
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Shows or hides something, or shows it for a while.
class TransitionCommandBase : public RoutineCommandBehavior
{
public:
    enum class TransitionTypes
    {
        In,
        Out,
        InAndOut,
        InInstantly,
        OutInstantly
    };

    TransitionTypes transitionType = TransitionTypes::In;
    float inAndOutWaitTime = 3; ///< Seconds between in and out.
    // Concerns only the pause between in and out, which then runs in real seconds.
    bool ignoreTimeScale = false;
    // When off, the command does not wait for the movements, which may outlast it; InAndOut still
    // keeps its pause.
    bool waitTransitionComplete = true;

    float InAndOutWaitTime() const { return inAndOutWaitTime; }
    void InAndOutWaitTime(float value) { inAndOutWaitTime = std::max(value, 0.0f); }

protected:
    // May be null, and the command then does nothing.
    virtual TransitionManager* Transition() const = 0;
    Routine RoutineCommand() override;

    DESCRIBE(TransitionCommandBase, RoutineCommandBehavior,
        (transitionType, inAndOutWaitTime, ignoreTimeScale, waitTransitionComplete),
        ((void(float))InAndOutWaitTime))
};
DESCRIBE_ENUM(TransitionCommandBase::TransitionTypes, In, Out, InAndOut, InInstantly, OutInstantly)

}
