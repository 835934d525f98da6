// Things that move by themselves: lifts, platforms, what hovers to and fro.
#include "framework/motion/bodies/RigidbodyMover.h"
#include "framework/wiring/GizmosExtended.h"

namespace framework {

/// Toolbox: Knows where something is at any time.
class ObjectMovement : public Component
{
public:
    struct MovementData
    {
        bool isMoving = false;
        Vec3 position; ///< In the world.
        bool isCompleted = false;
    };

    virtual MovementData GetMovementDataAtTime(float time) const = 0;

    DESCRIBE(ObjectMovement, Component, ())
};

/// Toolbox: Takes its object along the movement beside it, and destroys it at the end.
class ObjectMovementApplier : public Component
{
public:
    float forwardTime = 0; ///< Where in the movement it begins.
    BoundEvent<> onMoveStop, onMoveStart;

    bool IsStopped() const { return isStopped; }
    float ForwardTime() const { return forwardTime; }
    void ForwardTime(float value) { forwardTime = value; }
    /// Puts several of a kind out of step, if it is called before they start.
    void RandomizeForwardTime(float maxForwardTime) { forwardTime = Random::Value() * maxForwardTime; }

    void UpdateTargetMovement(float time)
    {
        const Ref<ObjectMovement> movement = Get<ObjectMovement>();
        if (!movement)
            return;
        const ObjectMovement::MovementData data = movement->GetMovementDataAtTime(time);
        if (data.isCompleted) {
            Destroy(object);
            return;
        }
        MoveObject(*object, data.position);
        if (std::exchange(isStopped, !data.isMoving) != isStopped)
            (isStopped ? onMoveStop : onMoveStart).Raise();
    }

    void OnStart() override
    {
        hasBody = bool(Get<Rigidbody>());
        currentTime = forwardTime;
        UpdateTargetMovement(currentTime);
    }
    // A body goes by the time of physics, so that others feel how fast it is.
    void OnPhysicsStep() override
    {
        if (hasBody)
            Advance();
    }
    void OnFrame() override
    {
        if (!hasBody)
            Advance();
    }

private:
    void Advance()
    {
        currentTime += Time::Delta();
        UpdateTargetMovement(currentTime);
    }

    bool hasBody = false;
    bool isStopped = true;
    float currentTime = 0;

    DESCRIBE(ObjectMovementApplier, Component, (forwardTime, onMoveStop, onMoveStart),
        ((void(float))ForwardTime, RandomizeForwardTime, UpdateTargetMovement, IsStopped))
};

/// Toolbox: To and fro between two places, with a rest at each.
class ObjectMovementTargetLoop : public ObjectMovement
{
public:
    struct Waypoint
    {
        Ref<Transform> transform;
        float stopTime = 1;

        DESCRIBE(Waypoint, void, (transform, stopTime))
    };

    float speed = 2;
    float acceleration = 4;
    Waypoint origin, target;

    float Speed() const { return speed; }
    void Speed(float value) { speed = value; }
    float Distance() const
    {
        return engine::Distance(origin.transform->Position(), target.transform->Position());
    }
    float MoveTime() const { return speed > 0 ? Distance() / speed : 0; }

    MovementData GetMovementDataAtTime(float time) const override
    {
        const Vec3 here = origin.transform->Position(), there = target.transform->Position();
        const float leg = MoveTime();
        if (leg <= 0)
            return {false, here};
        time = Repeat(time, origin.stopTime + leg + target.stopTime + leg);
        const float out = time - origin.stopTime;
        const float back = out - leg - target.stopTime;
        if (out <= 0)
            return {false, here};
        if (out > leg && back <= 0)
            return {false, there};
        const float way = Way(out <= leg ? out : leg - back, leg);
        return {true, here + (there - here).Normalized() * way};
    }

    void OnDrawGuides(bool) override
    {
        if (!origin.transform || !target.transform)
            return;
        DebugLines::Line(origin.transform->Position(), target.transform->Position(), Color::Blue);
        GizmosExtended::DrawChildCollidersAt(object, target.transform, Color::Cyan);
    }

private:
    /// How far from the origin it is after some seconds of a leg.
    float Way(float seconds, float leg) const
    {
        const float distance = speed * leg;
        float ramp = acceleration > 0 ? speed / acceleration : leg;
        float push = acceleration;
        // On a short leg it speeds up to the middle and slows down from there.
        if (leg <= 2 * ramp) {
            ramp = leg / 2;
            push = 4 * distance / (leg * leg);
        }
        const float rampWay = push * ramp * ramp / 2;
        if (seconds < ramp)
            return push * seconds * seconds / 2;
        if (seconds >= leg - ramp)
            return distance - push * (leg - seconds) * (leg - seconds) / 2;
        return rampWay + (distance - 2 * rampWay) * (seconds - ramp) / (leg - 2 * ramp);
    }

    DESCRIBE(ObjectMovementTargetLoop, ObjectMovement, (speed, acceleration, origin, target),
        ((void(float))Speed, Distance, MoveTime))
};

}
