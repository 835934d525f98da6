/*
 * Works out how strong three kinds of shake are at a given time, each as an intensity per axis
 * times a scale that depends on the progress through the length. The noise clip needs OnPlayBy
 * before Sample, because that draws the seeds. They are kept in the source, so several sources can
 * play one clip with different noise. The gamepad clip chooses its values by the current input
 * method at every call.
 */
#include "framework/input/ShakeClips.h"
#include "engine/maths/Noise.h"
#include "framework/input/InputMethodDetector.h"

namespace framework {

namespace {

/// How far a time is in the length, 0 to 1. Without any length it is over.
float ProgressOf(float time, float length) { return length > 0 ? Clamp01(time / length) : 1; }

/// 1 until `start`, then down to 0 at the end.
float FadeOut(float progress, float start)
{
    // With a start of 0.6, a progress of 0.8 gives 1 - 0.2 / 0.4 = 0.5. A start of 1 means no
    // fade, and the test keeps the division from being by zero.
    return start < 1 ? 1 - Clamp01((progress - start) / (1 - start)) : 1;
}

}

Vec3 CurveShakeClip::Sample(float time, const ShakeSource&) const
{
    return axisIntensity * intensityScaleByNormalizedTime.Evaluate(ProgressOf(time, length));
}

void NoiseShakeClip::OnPlayBy(ShakeSource& source)
{
    constexpr float PerlinNoiseStartRandomRange = 10000;
    for (float& offset : source.seed)
        offset = Random::Value() * PerlinNoiseStartRandomRange;
}

Vec3 NoiseShakeClip::Sample(float time, const ShakeSource& source) const
{
    Vec3 shake;
    for (int axis = 0; axis < 3; ++axis)
        if (axisIntensity[axis] != 0)
            shake[axis] = axisIntensity[axis] *
                (2 * PerlinNoise(frequency * time + source.seed[axis], source.seed[3]) - 1);
    return shake * FadeScale(time);
}

float NoiseShakeClip::FadeScale(float time) const
{
    const float fadeIn = fadeInTime > 0 && time < fadeInTime ? time / fadeInTime : 1;
    // The fades are multiplied, so they may overlap in a short clip.
    return fadeIn * FadeOut(ProgressOf(time, length), fadeStartTimePercent);
}

float GamepadShakeClip::Fade::Scale(float progress) const
{
    if (fadeType == FadeType::Constant)
        return 1;
    if (fadeType == FadeType::Curve)
        return scaleByProgress.Evaluate(progress);
    // With 0.2 and 0.8 as limits, a progress of 0.1 gives 0.5, one of 0.5 gives 1 and one of 0.9
    // gives 0.5 again.
    return progress < inCompleteProgress ? progress / inCompleteProgress
                                         : FadeOut(progress, outStartProgress);
}

const GamepadShakeClip::OverrideVibration* GamepadShakeClip::Override() const
{
    switch (InputMethodDetector::CurrentInput()) {
    case InputMethod::JoystickPS4:
        return &ps4;
    case InputMethod::JoystickPS5:
        return &ps5;
    case InputMethod::JoystickSwitch:
        return &ns;
    default:
        return nullptr;
    }
}

float GamepadShakeClip::Length() const
{
    const OverrideVibration* own = Override();
    return own && own->overrideLength ? own->length : defaultVibration.length;
}

void GamepadShakeClip::Length(float value)
{
    // Writes to the field that Length() reads for the same pad. The cast only takes off the const
    // that Override() adds.
    auto* own = const_cast<OverrideVibration*>(Override());
    (own && own->overrideLength ? own->length : defaultVibration.length) = value;
}

Vec3 GamepadShakeClip::Sample(float time, const ShakeSource&) const
{
    // Length, intensity and fade are overridden one by one, so a pad may have its own strength and
    // still fade by default.
    const OverrideVibration* own = Override();
    const Intensity& intensity = own && own->overrideIntensity ? own->intensity : defaultVibration.intensity;
    const Fade& fade = own && own->overrideFade ? own->fade : defaultVibration.fade;
    return intensity.AxisIntensity() * fade.Scale(ProgressOf(time, Length()));
}

}
