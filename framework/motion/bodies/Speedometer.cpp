/*
 * Measures speed by collecting small motions with the time each took and dividing their sums. A
 * target with a body is sampled in physics steps, any other in frames, so a target isn't measured
 * in both. Enabling drops old samples and takes the present position as the start.
 */
#include "framework/motion/bodies/Speedometer.h"

namespace framework {

void Speedometer::Target(SceneObject* value)
{
    if (value == target)
        return;
    target = value;
    targetRigidbody = value ? value->Get<Rigidbody>() : nullptr;
}

Vec3 Speedometer::CurrentPosition() const
{
    return targetRigidbody ? targetRigidbody->Position() : target ? target->transform->Position() : Vec3();
}

void Speedometer::UpdateByDeltaTime(float deltaTime)
{
    const Vec3 position = CurrentPosition();
    samples.push_back({position - lastPosition, deltaTime});
    lastPosition = position;

    // The newest sample counts even if it is longer than sampleTime; older ones join while the sum
    // still fits. With 0.05 and samples of 0.02 each, two are kept, as a third would make 0.06.
    float time = samples.back().time;
    Vec3 motion = samples.back().motion;
    size_t oldest = samples.size() - 1;
    for (; oldest > 0 && time + samples[oldest - 1].time <= sampleTime; --oldest) {
        time += samples[oldest - 1].time;
        motion += samples[oldest - 1].motion;
    }
    samples.erase(samples.begin(), samples.begin() + oldest);
    // If no time has passed, the former velocity stays.
    if (time != 0)
        velocity = motion / time;

    for (const Output& output : outputs)
        if (output.numberBehaviour)
            output.numberBehaviour->ValueAsFloat(SpeedOf(output.speedType));
    if (logInfo)
        Log::Info(this, "{0}.velocity = {1:f2}, speed = {2:0.000}", target, velocity, velocity.Length());
}

float Speedometer::SpeedOf(OutputSpeedTypes type) const
{
    // Speed becomes -1, the world axes 0 to 2 and the local ones 3 to 5, so LocalY is 4 and reads
    // component 1.
    const int axis = static_cast<int>(type) - 1;
    return axis < 0 ? velocity.Length()
        : axis < 3  ? velocity[axis]
                    : transform->VectorToLocal(velocity)[axis - 3];
}

void Speedometer::OnEnable()
{
    targetRigidbody = target ? target->Get<Rigidbody>() : nullptr;
    lastPosition = CurrentPosition();
    samples.clear();
    velocity = {};
}

void Speedometer::OnPhysicsStep()
{
    if (targetRigidbody)
        UpdateByDeltaTime(Time::Delta());
}

void Speedometer::OnFrame()
{
    if (!targetRigidbody)
        UpdateByDeltaTime(Time::Delta());
}

void Speedometer::OnAuthored() { target = object; }

}
