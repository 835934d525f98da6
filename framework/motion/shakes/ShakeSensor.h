#pragma once
#include "framework/motion/shakes/ShakeSource.h"

namespace framework {

class Shaker;

/// Feels what shakes around its object, and hands it on to its shakers.
class ShakeSensor : public Component
{
public:
    enum class IntensityBlendMode
    {
        Add, ///< For pictures and things.
        Max  ///< For gamepads, which several sources together would make too strong.
    };

    IntensityBlendMode intensityBlendMode = IntensityBlendMode::Add;
    std::vector<Ref<ShakeChannel>> channels;
    bool autoGetTargets = false;           ///< Feels the sources on its own object.
    std::vector<Ref<ShakeSource>> targets; ///< If there are any, it feels only these.
    bool logInfo = false;

    Vec3 ShakeIntensity() const { return shakeIntensity; }
    void AddShaker(Shaker* shaker);
    void RemoveShaker(Shaker* shaker);

    virtual void ClearSensedShakeIntensity() { shakeIntensity = {}; }
    virtual void SenseShake(const ShakeSource& source);

    void OnAuthored() override;
    void OnFrame() override;

private:
    void GetTargets();

    Vec3 shakeIntensity;
    std::vector<Ref<Shaker>> shakers;

    DESCRIBE(ShakeSensor, Component, (intensityBlendMode, channels, autoGetTargets, targets, logInfo),
        (AddShaker, RemoveShaker, (Vec3() const)ShakeIntensity))
};
DESCRIBE_ENUM(ShakeSensor::IntensityBlendMode, Add, Max)

/// Makes one thing shake as its sensor feels it.
class Shaker : public Component
{
public:
    Ref<ShakeSensor> sensor;

    ShakeSensor* Sensor() const { return sensor; }
    void Sensor(ShakeSensor* value);

    virtual void Shake(Vec3 intensity) = 0;

    void OnAuthored() override { sensor = GetAbove<ShakeSensor>(); }
    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(Shaker, Component, (sensor), ((void(ShakeSensor*))Sensor))
};

/// Drives the motors of gamepads. Kinds know how.
class GamepadVibrator : public Component
{
public:
    /// The left (x) and the right (y) motor, 0 to 1.
    virtual void VibrationIntensity(Vec2 value) = 0;

    void OnDisable() override { VibrationIntensity({}); }
    void OnDestroy() override { VibrationIntensity({}); }

    DESCRIBE(GamepadVibrator, Component, (), (VibrationIntensity))
};

}
