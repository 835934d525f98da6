// Values that move softly to where their owner wants them: one step a frame, with one of two smoothing times.
#pragma once
#include "framework/wiring/maths/MathAddons.h"

namespace framework {

/// What the smooth values share. A greatest speed of 0 holds them still, but for jumps.
template<class T>
class SmoothValue
{
public:
    float followSmoothTime = 0.2f;  ///< For following a target that moves.
    float inertiaSmoothTime = 0.5f; ///< For coming to rest.
    float maxSpeed = 0;
    float snapThreshold = 0; ///< Nearer than this it jumps onto the target; 0 for never.
    T defaultValue{};

    SmoothValue() = default;
    SmoothValue(
        float followSmoothTime, float inertiaSmoothTime, T defaultValue, float maxSpeed, float snapThreshold)
        : followSmoothTime(followSmoothTime),
          inertiaSmoothTime(inertiaSmoothTime),
          maxSpeed(maxSpeed),
          snapThreshold(snapThreshold),
          defaultValue(defaultValue)
    {}
    virtual ~SmoothValue() = default;

    // Takes the default on the first read if nothing was written yet. A default changed before
    // that still counts; one changed afterwards no longer moves the value, and is only a target
    // for `InertiaToDefaultValue`.
    T Value() const
    {
        if (!value)
            value = defaultValue;
        return *value;
    }
    // Jumps there and comes to rest: the speed is cleared, so that the next step doesn't go on
    // with the old movement.
    void Value(T newValue)
    {
        value = newValue;
        velocity = {};
    }

    // Call it once a frame with the target of that moment; each call is one step, so two calls in
    // a frame move it twice.
    void FollowToTargetValue(T target, float seconds = Time::Delta())
    {
        Step(target, followSmoothTime, seconds);
    }
    void InertiaToValue(T target, float seconds = Time::Delta()) { Step(target, inertiaSmoothTime, seconds); }
    void InertiaToDefaultValue(float seconds = Time::Delta()) { InertiaToValue(defaultValue, seconds); }
    /// Between both smoothing times: 0 for inertia, 1 for following.
    void InertiaOrFollowToValue(T target, float inertiaOrFollow, float seconds)
    {
        // With the times 0.5 and 0.2, a share of 0.5 smooths over 0.35 seconds.
        Step(target, Lerp(inertiaSmoothTime, followSmoothTime, inertiaOrFollow), seconds);
    }

    DESCRIBE(SmoothValue, void, (followSmoothTime, inertiaSmoothTime, maxSpeed, snapThreshold, defaultValue))

protected:
    // Gives the next value and must carry `velocity` forward; storing the result is left to
    // `Step`.
    virtual T SmoothDampTo(T current, T target, float smoothTime, float seconds) = 0;
    // Measured from the present value, in the same unit as `snapThreshold`, as the two are
    // compared directly.
    virtual float DistanceToTargetValue(T target) const = 0;

    // Lives on between steps, and is shared by following and inertia, so that changing from one to
    // the other doesn't jerk.
    T velocity{};

private:
    // All soft movement comes through here. The order of the tests matters: bad targets first,
    // then jumps without smoothing, then the passing of time, then snapping, and damping last.
    void Step(T target, float smoothTime, float seconds)
    {
        // A target that is infinite or no number is ignored, or it would get into the value and
        // the velocity and spoil all later steps.
        if (!IsFinite(target))
            return;
        // Tested before the seconds, so that a value without smoothing reaches its target even
        // while time stands still. It also keeps a smoothing time of 0 out of the damping.
        if (smoothTime <= 0)
            value = target;
        else if (seconds <= 0)
            return;
        else if (snapThreshold > 0 && DistanceToTargetValue(target) <= snapThreshold)
            Value(target);
        else
            value = SmoothDampTo(Value(), target, smoothTime, seconds);
    }

    // Empty until the value is first read, written or stepped. Mutable because the const getter
    // fills it in from the default.
    mutable std::optional<T> value;
};

/// A number, or an angle that goes the short way round and may so leave 0 to 360.
class SmoothFloat : public SmoothValue<float>
{
public:
    enum class ValueType
    {
        Number = 0,
        AngleInDegrees = 1
    };
    // Decides only how a step is damped; the value is stored as a plain float either way.
    ValueType valueType = ValueType::Number;

    SmoothFloat() = default;
    SmoothFloat(float followSmoothTime, float inertiaSmoothTime, float defaultValue, float maxSpeed,
        float snapThreshold, ValueType valueType = ValueType::Number)
        : SmoothValue(followSmoothTime, inertiaSmoothTime, defaultValue, maxSpeed, snapThreshold),
          valueType(valueType)
    {}

    DESCRIBE(SmoothFloat, SmoothValue<float>, (valueType))

protected:
    float SmoothDampTo(float current, float target, float smoothTime, float seconds) override;
    float DistanceToTargetValue(float target) const override { return std::abs(Value() - target); }
};
DESCRIBE_ENUM(SmoothFloat::ValueType, Number, AngleInDegrees)

class SmoothVector3 : public SmoothValue<Vec3>
{
public:
    using SmoothValue::SmoothValue;

    float X() const { return Value().x; }
    // Setting one axis writes the whole vector through `Value`, which also stops the movement
    // along the other two. The same goes for Y and Z.
    void X(float x) { Value({x, Y(), Z()}); }
    float Y() const { return Value().y; }
    void Y(float y) { Value({X(), y, Z()}); }
    float Z() const { return Value().z; }
    void Z(float z) { Value({X(), Y(), z}); }
    using SmoothValue::Value;

    Vec3 ValueChangeVelocity() const { return velocity; }
    // Gives it a push without moving it: the next damped step starts with this speed. Writing the
    // value afterwards clears it again.
    void ValueChangeVelocity(Vec3 value) { velocity = value; }

    DESCRIBE(SmoothVector3, SmoothValue<Vec3>, (),
        ((float() const)X, (float() const)Y, (float() const)Z, (Vec3() const)ValueChangeVelocity))

protected:
    Vec3 SmoothDampTo(Vec3 current, Vec3 target, float smoothTime, float seconds) override;
    float DistanceToTargetValue(Vec3 target) const override { return Distance(Value(), target); }
};

/// A rotation, written as Euler angles.
class SmoothRotation : public SmoothValue<Vec3>
{
public:
    using SmoothValue::SmoothValue;

    Quat ValueAsQuaternion() const { return Quat::Euler(Value()); }
    // Kept as Euler angles, so reading it back gives the same rotation but is a conversion each
    // time. Like any written value, it clears the speed.
    void ValueAsQuaternion(Quat value) { Value(value.Eulers()); }
    using SmoothValue::FollowToTargetValue;
    // Turns the target into Euler angles and passes it to the inherited overload, which the using
    // declaration above keeps visible beside this one.
    void FollowToTargetValue(Quat target, float seconds = Time::Delta())
    {
        FollowToTargetValue(target.Eulers(), seconds);
    }

    /// In radians per second about its own axes.
    Vec3 LocalAngularVelocity() const { return velocity; }
    // Takes effect in the next damped step, so set it after writing a value, not before.
    void LocalAngularVelocity(Vec3 value) { velocity = value; }

    DESCRIBE(SmoothRotation, SmoothValue<Vec3>, (),
        ((Quat() const)ValueAsQuaternion, (Vec3() const)LocalAngularVelocity))

protected:
    Vec3 SmoothDampTo(Vec3 current, Vec3 target, float smoothTime, float seconds) override;
    float DistanceToTargetValue(Vec3 target) const override
    {
        // Measures the turn between both rotations rather than between their angles, so that 0 and
        // 360 about one axis count as the same place.
        return Angle(ValueAsQuaternion(), Quat::Euler(target));
    }
};

}
