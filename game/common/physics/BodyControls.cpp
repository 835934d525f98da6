// Small components that weigh, push, steer or watch bodies.
#include "engine/physics/Rigidbody.h"
#include "framework/motion/following/ConstantAccelerationBase.h"
#include "framework/values/NumberStack.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/agents/Agent.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Keeps all bodies on its object and below at so many times the mass that they had at its start.
class ChildRigidbodiesMassScaler : public Component
{
public:
    NumberScaler massScale;
    bool logInfo = false;

    void OnStart() override
    {
        const std::vector<Rigidbody*> bodies = GetAllBelow<Rigidbody>(true);
        if (std::ranges::any_of(bodies, [](const Rigidbody* body) { return body->Kinematic(); }))
            Log::Info(this, "Has kinematic rigidbody!");
        for (Rigidbody* body : bodies)
            defaultMassByRigidbodies.emplace_back(body, body->Mass());
    }
    void OnPhysicsStep() override
    {
        const float scale = massScale.Value();
        float total = 0;
        for (const auto& [body, mass] : defaultMassByRigidbodies) {
            total += mass;
            if (body && body->Mass() != mass * scale)
                body->Mass(mass * scale);
        }
        if (logInfo)
            Log::Info(this, "Total Mass = {0:0.0}, after Scale = {1:0.0}", total, total * scale);
    }

private:
    std::vector<std::pair<Ref<Rigidbody>, float>> defaultMassByRigidbodies;

    DESCRIBE(ChildRigidbodiesMassScaler, Component, (massScale, logInfo))
};

/// Toolbox: Pushes and turns the articulation body beside it all the time, the harder the heavier it is.
class ConstantArticulationAcceleration : public ConstantAccelerationBase
{
public:
    void OnPhysicsStep() override
    {
        ArticulationBody* body = Get<ArticulationBody>();
        if (!body)
            return;
        if (const Vec3 push = acceleration + body->Rotation() * relativeAcceleration; push != Vec3::Zero)
            body->AddForce(push * body->Mass());
        if (const Vec3 turn = torque + body->Rotation() * relativeTorque; turn != Vec3::Zero)
            body->AddTorque(turn * body->Mass());
    }

    DESCRIBE(ConstantArticulationAcceleration, ConstantAccelerationBase, ())
};

/// Toolbox: Lets the body beside it slide along X or along Z, whichever it does more.
class RigidbodyFixDirection : public Component
{
public:
    void OnPhysicsStep() override
    {
        Rigidbody* body = Get<Rigidbody>();
        if (!body || body->Kinematic())
            return;
        Vec3 velocity = body->Velocity();
        float& lesser = std::abs(velocity.x) > std::abs(velocity.z) ? velocity.z : velocity.x;
        if (std::exchange(lesser, 0) != 0)
            body->Velocity(velocity);
    }

    DESCRIBE(RigidbodyFixDirection, Component, ())
};

/// Toolbox: 1 while a body is kinematic.
class RigidbodyNumberSync : public AgentNumberSyncBase<Rigidbody>
{
public:
    enum class NumberType
    {
        IsKinematic = 0
    };
    NumberType numberType = NumberType::IsKinematic;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;

protected:
    float SyncValue() const override { return actor && actor->Kinematic(); }

    DESCRIBE(RigidbodyNumberSync, AgentNumberSyncBase<Rigidbody>, (numberType))
};
DESCRIBE_ENUM(RigidbodyNumberSync::NumberType, IsKinematic)

}
