/*
 * Slides an attractor in a straight line from the body's position to the waypoint at a set speed,
 * then waits until the body itself is within the radius. The attractor's arrival does not end the
 * command, as the body may lag behind. Losing the attractor, its body or the waypoint ends it
 * early.
 */
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/Tweener.h"
#include "game/player/limbs/RigidbodyAttractor.h"

namespace game {

/// Leads a body to a waypoint by its attractor, and ends when it has arrived.
class AttractRigidbodyToCommand : public RoutineCommandBehavior
{
public:
    Ref<RigidbodyAttractor> attractor;
    Ref<Transform> waypoint;
    float speed = 2;
    float destinationRadius = 0.5f;

    void OnDrawGuides(bool isPicked) override
    {
        if (isPicked && waypoint)
            DebugLines::Sphere(waypoint->Position(), destinationRadius, Color::Green);
    }

protected:
    Routine RoutineCommand() override
    {
        if (!HasAll())
            co_return;
        const Vec3 start = BodyPosition();
        attractor->transform->Position(start);
        // A way of 6 at speed 2 takes 3 seconds; the test keeps a speed of 0 from dividing.
        Tweener way(0, 1, speed > 0 ? Distance(start, waypoint->Position()) / speed : 0, EaseType::linear);
        while (!way.IsCompleted()) {
            co_await NextFrame();
            if (!HasAll())
                co_return;
            way.TimeElapsed(way.TimeElapsed() + Time::Delta());
            // The waypoint is read anew, so one that moves is still met, though the duration stays
            // as first reckoned.
            attractor->transform->Position(Lerp(start, waypoint->Position(), way.Value()));
        }
        while (HasAll() && Distance(waypoint->Position(), BodyPosition()) > destinationRadius)
            co_await NextFrame();
    }

private:
    bool HasAll() const { return attractor && attractor->targetRigidbody && waypoint; }
    Vec3 BodyPosition() const { return attractor->targetRigidbody->transform->Position(); }

    DESCRIBE(
        AttractRigidbodyToCommand, RoutineCommandBehavior, (attractor, waypoint, speed, destinationRadius))
};

}
