/*
 * Raises one bound event, lets a number of frames or physics steps pass, raises a second one and
 * then, if wanted, destroys the component or its whole object. Stopping the command during the
 * wait leaves out both the second event and the destruction.
 */
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Raises events that scenes bind: at once, and after some frames.
class InstantCommand : public RoutineCommandBehavior
{
public:
    enum class FrameType
    {
        Frame,
        PhysicsStep
    };
    enum class DestroyTarget
    {
        None,
        Behaviour,
        SceneObject
    };

    BoundEvent<> started;
    // At 0 or below the loop is skipped and both events are raised without a wait between them.
    int delayFrames = 0;
    FrameType delayFrameType = FrameType::Frame;
    BoundEvent<> ended;
    DestroyTarget destroyOnEnded = DestroyTarget::None; ///< For what is only needed once, to set things up.

protected:
    Routine RoutineCommand() override
    {
        started.Raise();
        for (int i = 0; i < delayFrames; ++i)
            co_await (delayFrameType == FrameType::Frame ? NextFrame() : PhysicsStep());
        // The command still counts as executing here, so a binding that calls Execute on it has no
        // effect. The base class raises its own Ended only after this routine is done.
        ended.Raise();
        if (destroyOnEnded == DestroyTarget::Behaviour)
            Destroy(this);
        if (destroyOnEnded == DestroyTarget::SceneObject)
            Destroy(object);
    }

    DESCRIBE(
        InstantCommand, RoutineCommandBehavior, (started, delayFrames, delayFrameType, ended, destroyOnEnded))
};
DESCRIBE_ENUM(InstantCommand::FrameType, Frame, PhysicsStep)
DESCRIBE_ENUM(InstantCommand::DestroyTarget, None, Behaviour, SceneObject)

}
