#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// A number that glides to what is written to it. It reads as the value shown, which changes frame by frame.
class SmoothNumberBehaviour : public NumberBehaviour
{
public:
    float minValue = 0;
    float maxValue = 1;
    float currentValue = 0;
    float smoothTime = 0.1f;
    float maxSpeed = 1;
    float snapThreshold = 0.01f; ///< Nearer than this it jumps onto the target.

    float MaxValueAsFloat() const override { return maxValue; }
    void MaxValueAsFloat(float value) override { maxValue = value; }
    float MinValueAsFloat() const override { return minValue; }
    void MinValueAsFloat(float value) override { minValue = value; }
    float ValueAsFloat() const override { return currentValue; }
    void ValueAsFloat(float value) override { TargetValue(value); }

    float TargetValue() const { return targetValueSetBefore ? targetValue : currentValue; }
    void TargetValue(float value);
    float SmoothTime() const { return smoothTime; }
    void SmoothTime(float value) { smoothTime = std::max(0.0f, value); }
    float MaxSpeed() const { return maxSpeed; }
    void MaxSpeed(float value) { maxSpeed = std::max(0.0f, value); }

    /// Jumps onto the target.
    void FollowInstantly();
    /// Moves the value shown; it glides back to its target from there.
    void SetCurrentValue(float value);
    void SetValueInstantly(float value);
    void SetValueToMaxInstantly() { SetValueInstantly(maxValue); }
    void SetValueToMinInstantly() { SetValueInstantly(minValue); }

    void OnEnable() override { FollowInstantly(); }
    void OnFrame() override;

private:
    float targetValue = 0;
    float currentVelocity = 0;
    bool targetValueSetBefore = false;

    DESCRIBE(SmoothNumberBehaviour, NumberBehaviour,
        (minValue, maxValue, currentValue, smoothTime, maxSpeed, snapThreshold),
        ((void(float))TargetValue, (void(float))SmoothTime, (void(float))MaxSpeed, FollowInstantly,
            SetCurrentValue, SetValueInstantly, SetValueToMaxInstantly, SetValueToMinInstantly))
};

}
