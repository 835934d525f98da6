#pragma once

namespace engine {

struct ClockState
{
    int frameCount = 1;
    int stepCount = 0;
    int stepsDue = 0;
    bool started = false;
    bool inPhysics = false;

    double now = 0;
    double delta = 0;
    double frameNow = 0;
    double frameDelta = 0;
    double unscaledNow = 0;
    double unscaledDelta = 0;
    double realTime = 0;
    double sceneStart = 0;

    double nextScale = 1;
    double frameStep = 0.02;
    double physicsStep = 0.02;
    double nextPhysicsStep = 0.02;
    double unscaledPhysicsStep = 0.02;
    double physicsTime = 0;
    double fraction = 0;
};

/// The clocks of the game. The frame loop drives them; everybody else reads.
class Time
{
public:
    /// 1 from program start through the first frame, then one more per frame.
    static int FrameCount() { return clock.frameCount; }

    /// Game time: slows down and stands still with `Scale`. In physics hooks the time and length of the step.
    static float Now() { return float(clock.now); }
    static float Delta() { return float(clock.delta); }

    /// Runs on while the game is paused.
    static float UnscaledNow() { return float(clock.unscaledNow); }
    static float UnscaledDelta() { return float(clock.unscaledDelta); }

    /// Seconds since program start as a wall clock counts them, long loads included.
    static float RealTime() { return float(clock.realTime); }
    static double ExactRealTime() { return clock.realTime; }

    /// Game time since the last scene that replaced all others.
    static float SceneTime() { return float(clock.frameNow - clock.sceneStart); }

    /// End of the last physics step; compare `StepCount`, not times, to do a thing once per step.
    static float PhysicsTime() { return float(clock.physicsTime); }
    static int StepCount() { return clock.stepCount; }

    /// Length of a physics step in game time. A written length counts from the next frame, like `Scale`.
    static float PhysicsStep() { return float(clock.physicsStep); }
    static void PhysicsStep(float seconds);

    /// Length of a physics step as it is at scale 1.
    static float UnscaledPhysicsStep() { return float(clock.unscaledPhysicsStep); }

    static float Scale() { return float(clock.nextScale); }
    static void Scale(float value);

    // For the frame loop, in this order:
    //   Time::BeginFrame(realSeconds);
    //   while (Time::PhysicsStepsDue() > 0) { Time::BeginPhysicsStep(); ... }
    //   Time::EndPhysicsSteps();

    /// Takes the real seconds since the last frame began (for the first: since program start).
    static void BeginFrame(double realSeconds);
    static int PhysicsStepsDue() { return clock.stepsDue; }
    static void BeginPhysicsStep();
    static void EndPhysicsSteps();

    /// How far the frame is past its last physics step, 0 to 1 of a step.
    static float PhysicsFraction();
    static bool InPhysicsStep() { return clock.inPhysics; }

    static void SceneLoaded() { clock.sceneStart = clock.frameNow; }
    static void Reset() { clock = {}; }

private:
    static inline constinit ClockState clock;
};

} // namespace engine
