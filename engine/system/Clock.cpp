#include "engine/system/Clock.h"

#include "engine/system/Reset.h"

#include <algorithm>
#include <cmath>

namespace engine {

static constexpr double FirstDelta = 1.0 / 60;
static constexpr double LongestDelta = 0.1;
static constexpr double ShortestStep = 0.001;

// Six frames of 1/60 s are five steps of 0.02 s, whatever the last binary digit says.
static constexpr double Tolerance = 1e-6;

static ResetAtStart reset{Time::Reset};

void Time::Scale(float value)
{
    if (std::isfinite(value))
        clock.nextScale = std::max(value, 0.0f);
}

void Time::PhysicsStep(float seconds)
{
    if (!std::isfinite(seconds))
        return;
    clock.nextPhysicsStep = std::max(double(seconds), ShortestStep);
    if (!clock.inPhysics)
        clock.physicsStep = clock.nextPhysicsStep;
}

void Time::BeginFrame(double realSeconds)
{
    realSeconds = std::max(realSeconds, 0.0);
    clock.realTime += realSeconds;
    clock.unscaledDelta = clock.started ? std::min(realSeconds, LongestDelta) : FirstDelta;
    if (clock.started)
        clock.frameCount++;
    clock.started = true;

    clock.frameDelta = clock.unscaledDelta * clock.nextScale;
    clock.unscaledNow += clock.unscaledDelta;
    clock.frameNow += clock.frameDelta;

    clock.frameStep = clock.nextPhysicsStep;
    if (clock.nextScale > 0)
        clock.unscaledPhysicsStep = clock.frameStep / clock.nextScale;

    // What is left over is kept as a part of a step, not in seconds: a pause makes the step tiny, and seconds
    // left from before would fill it many times over.
    clock.fraction += clock.frameDelta / clock.frameStep;
    clock.stepsDue = int(std::floor(clock.fraction + Tolerance));
    clock.fraction -= clock.stepsDue;
    EndPhysicsSteps();
}

void Time::BeginPhysicsStep()
{
    clock.inPhysics = true;
    clock.stepsDue--;
    clock.stepCount++;
    clock.physicsTime = clock.frameNow - (clock.fraction + clock.stepsDue) * clock.frameStep;
    clock.now = clock.physicsTime;
    clock.delta = clock.frameStep;
    clock.physicsStep = clock.frameStep;
}

void Time::EndPhysicsSteps()
{
    clock.inPhysics = false;
    clock.now = clock.frameNow;
    clock.delta = clock.frameDelta;
    clock.physicsStep = clock.nextPhysicsStep;
}

float Time::PhysicsFraction() { return float(std::clamp(clock.fraction, 0.0, 1.0)); }

} // namespace engine
