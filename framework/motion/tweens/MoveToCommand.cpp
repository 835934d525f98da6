/*
 * Carries an object from where it stands to a waypoint, frame by frame, as a routine. The start is
 * taken once, while the waypoint is read anew in each frame, so the way bends after a waypoint
 * that moves. The command ends when the tweener completes, or early when either object is gone.
 */
#include "framework/wiring/Transforms.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

/// Toolbox: Moves an object onto a waypoint, which may move too.
class MoveToCommand : public RoutineCommandBehavior
{
public:
    enum class TransformSpace
    {
        World,
        Local ///< For what has a parent that moves along.
    };

    Ref<Transform> target;
    Ref<Transform> destWaypoint;
    TransformSpace transformSpace = TransformSpace::World;
    Tweener tweener;
    bool tweenRotation = true;

protected:
    Routine RoutineCommand() override
    {
        if (!target || !destWaypoint)
            co_return;
        const bool isLocal = transformSpace == TransformSpace::Local;
        const Vec3 startPosition = isLocal ? target->LocalPosition() : target->Position();
        const Quat startRotation = isLocal ? target->LocalRotation() : target->Rotation();
        // The tweener is a field and keeps its time from the last run; without this a second run
        // would end at once.
        tweener.TimeElapsed(0);
        while (!tweener.IsCompleted()) {
            co_await NextFrame();
            if (!target || !destWaypoint)
                co_return;
            tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
            Vec3 position = destWaypoint->Position();
            Quat rotation = destWaypoint->Rotation();
            // The waypoint is known in world terms, but the start is local, so both must be
            // brought into the parent's space before blending. Without a parent the two spaces are
            // the same.
            if (const Transform* parent = isLocal ? target->Parent() : nullptr) {
                position = parent->PointToLocal(position);
                rotation = WorldToLocalRotationInParent(target, rotation);
            }
            position = Lerp(startPosition, position, tweener.Value());
            rotation = Slerp(startRotation, rotation, tweener.Value());
            isLocal ? target->LocalPosition(position) : target->Position(position);
            if (tweenRotation)
                isLocal ? target->LocalRotation(rotation) : target->Rotation(rotation);
        }
    }

    DESCRIBE(
        MoveToCommand, RoutineCommandBehavior, (target, destWaypoint, transformSpace, tweener, tweenRotation))
};
DESCRIBE_ENUM(MoveToCommand::TransformSpace, World, Local)

}
