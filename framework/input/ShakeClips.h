#pragma once
#include "framework/motion/shakes/ShakeSource.h"

namespace framework {

/// Toolbox: A shake of a fixed direction, whose strength follows a curve.
class CurveShakeClip : public ShakeClip
{
public:
    float length = 0.5f;
    Vec3 axisIntensity{0, 1, 0};
    Curve intensityScaleByNormalizedTime{{0, 1}, {1, 0}};

    float Length() const override { return length; }
    void Length(float value) override { length = std::max(value, 0.0f); }
    void SetAxisIntensityX(float value) { axisIntensity.x = value; }
    void SetAxisIntensityY(float value) { axisIntensity.y = value; }
    void SetAxisIntensityZ(float value) { axisIntensity.z = value; }
    Vec3 Sample(float time, const ShakeSource&) const override;

    DESCRIBE(CurveShakeClip, ShakeClip, (length, axisIntensity, intensityScaleByNormalizedTime),
        (SetAxisIntensityX, SetAxisIntensityY, SetAxisIntensityZ))
};

/// Toolbox: A tremble that is different at each play.
class NoiseShakeClip : public ShakeClip
{
public:
    float length = 0.5f;
    Vec3 axisIntensity{0.5f, 0.5f, 0.5f};
    float frequency = 30;
    float fadeInTime = 0;              ///< Seconds.
    float fadeStartTimePercent = 0.6f; ///< The part of its length after which it fades out.

    float Length() const override { return length; }
    void Length(float value) override { length = std::max(value, 0.0f); }
    void OnPlayBy(ShakeSource& source) override;
    Vec3 Sample(float time, const ShakeSource& source) const override;

private:
    float FadeScale(float time) const;

    DESCRIBE(NoiseShakeClip, ShakeClip, (length, axisIntensity, frequency, fadeInTime, fadeStartTimePercent))
};

/// A rumble of the two motors of a gamepad, which may differ from one make to another.
class GamepadShakeClip : public ShakeClip
{
public:
    struct Intensity
    {
        bool seperateMotors = false;
        float motorIntensity = 1;      ///< Of both, or of the left one.
        float rightMotorIntensity = 1; ///< Only of separate ones.

        Vec3 AxisIntensity() const
        {
            return {motorIntensity, seperateMotors ? rightMotorIntensity : motorIntensity, 0};
        }

        DESCRIBE(Intensity, void, (seperateMotors, motorIntensity, rightMotorIntensity), (AxisIntensity))
    };
    enum class FadeType
    {
        Constant,
        Linear,
        Curve
    };
    struct Fade
    {
        FadeType fadeType = FadeType::Constant;
        float inCompleteProgress = 0; ///< These two for `Linear`.
        float outStartProgress = 1;
        engine::Curve scaleByProgress; ///< For `Curve`.

        float Scale(float progress) const;

        DESCRIBE(Fade, void, (fadeType, inCompleteProgress, outStartProgress, scaleByProgress))
    };
    struct SimpleVibration
    {
        float length = 0.5f;
        Intensity intensity;
        Fade fade;

        DESCRIBE(SimpleVibration, void, (length, intensity, fade))
    };
    struct OverrideVibration
    {
        bool overrideLength = false;
        float length = 0.5f;
        bool overrideIntensity = false;
        Intensity intensity;
        bool overrideFade = false;
        Fade fade;

        DESCRIBE(OverrideVibration, void,
            (overrideLength, length, overrideIntensity, intensity, overrideFade, fade))
    };

    SimpleVibration defaultVibration;
    OverrideVibration ps4, ps5, ns;

    float Length() const override;
    void Length(float value) override;
    Vec3 Sample(float time, const ShakeSource&) const override;

private:
    /// That of the pad in use, or none.
    const OverrideVibration* Override() const;

    DESCRIBE(GamepadShakeClip, ShakeClip, (defaultVibration, ps4, ps5, ns))
};
DESCRIBE_ENUM(GamepadShakeClip::FadeType, Constant, Linear, Curve)

}
