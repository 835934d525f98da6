/*
 * Declares a component that averages its target's recent motion and hands the result to number
 * behaviours, as a whole speed or along one axis.
 */
#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// Toolbox: Measures how fast an object moves, as the mean over a short time.
class Speedometer : public Component
{
public:
    // The order matters, as SpeedOf turns these values into axis indices by arithmetic.
    enum class OutputSpeedTypes
    {
        Speed,
        WorldX,
        WorldY,
        WorldZ,
        LocalX, ///< Along the speedometer's own axes, not those of its target.
        LocalY,
        LocalZ
    };
    struct Output
    {
        OutputSpeedTypes speedType = OutputSpeedTypes::Speed;
        // May be empty; such an output is skipped.
        Ref<NumberBehaviour> numberBehaviour;

        DESCRIBE(Output, void, (speedType, numberBehaviour))
    };

    Ref<SceneObject> target;
    // In seconds. At 0 the velocity comes from the latest sample alone, unless others took no
    // time.
    float sampleTime = 0;
    std::vector<Output> outputs;
    bool logInfo = false;

    SceneObject* Target() const { return target; }
    // Also looks up the new target's body. Writing the field directly leaves the old body in use
    // until the next enabling.
    void Target(SceneObject* value);
    Vec3 Velocity() const { return velocity; }
    Vec3 CurrentPosition() const;
    void UpdateByDeltaTime(float deltaTime);

    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void OnAuthored() override;

private:
    float SpeedOf(OutputSpeedTypes type) const;

    struct Sample
    {
        Vec3 motion;
        float time;
    };
    std::vector<Sample> samples; ///< The oldest first.
    // Decides whether physics steps or frames take the samples.
    Ref<Rigidbody> targetRigidbody;
    Vec3 lastPosition;
    Vec3 velocity;

    DESCRIBE(Speedometer, Component, (target, sampleTime, outputs, logInfo),
        ((void(SceneObject*))Target, (Vec3() const)Velocity, CurrentPosition))
};
DESCRIBE_ENUM(Speedometer::OutputSpeedTypes, Speed, WorldX, WorldY, WorldZ, LocalX, LocalY, LocalZ)

}
