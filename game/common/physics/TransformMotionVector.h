#pragma once
#include "game/Game.h"

namespace game {

/// Tells where its object has been heading for the last seconds, deaf to jitter and to jumps.
class TransformMotionVector : public Component
{
public:
    float buffTime = 3; ///< Seconds of motion that it remembers.
    float sampleInterval = 0.1f;
    float speedInSampleToIgnore = 0.2f; ///< Slower samples don't count, so at rest all stays as it was.
    float speedInSampleToReset = 3;     ///< A faster one is a jump, and all is forgotten.
    float speedForMaxStrength = 0.5f;
    bool logInfo = false;

    int MaxSampleCount() const { return std::max(RoundToInt(buffTime / Interval()), 0); }
    Vec3 TotalMotion() const;
    /// Less while there are few samples.
    Vec3 AverageVelocity() const;
    /// Along the way, with a length from 0 to 1.
    Vec3 StrengthVector() const;
    void Restart();

    void OnEnable() override { Restart(); }
    void OnDisable() override { StopRoutine("Sample"); }

private:
    float Interval() const { return std::max(sampleInterval, 0.01f); }
    Routine Sample();
    /// False for a jump.
    bool Record(Vec3 motion);
    void LogSamples() const;

    std::vector<Vec3> motions; ///< The oldest first.

    DESCRIBE(TransformMotionVector, Component,
        (buffTime, sampleInterval, speedInSampleToIgnore, speedInSampleToReset, speedForMaxStrength, logInfo),
        (Restart, MaxSampleCount, TotalMotion, AverageVelocity, StrengthVector))
};

}
