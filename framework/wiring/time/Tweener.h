#pragma once
#include "framework/wiring/time/Easing.h"

namespace framework {

/// Whether frame times that were added up make the whole. Such a sum may fall a hair short of it.
constexpr bool HavePassed(double elapsed, float seconds) { return elapsed >= seconds * 0.99999; }

/// Leads a number from one value to another in some time. It has no clock: its owner adds the time, once per
/// frame.
class Tweener
{
public:
    float from = 0;
    float to = 1;
    float time = 1; ///< Seconds; without any it arrives as soon as time passes.
    framework::EaseType easeType = framework::EaseType::linear;

    Event<Tweener&, float> ValueChanged;
    Event<Tweener&> Completed; ///< Once for each time that the end is passed.

    Tweener() = default;
    Tweener(float from, float to, float time, framework::EaseType easeType)
        : from(from), to(to), time(time), easeType(easeType)
    {}

    /// 0 to 1.
    float Progress() const;
    float Value() const { return Ease(easeType, from, to, Progress()); }
    bool IsCompleted() const { return Progress() >= 1; }

    float TimeElapsed() const { return timeElapsed; }
    /// Raises the events.
    void TimeElapsed(float value);
    framework::EaseType EaseType() const { return easeType; }
    void EaseType(framework::EaseType value) { easeType = value; }

    DESCRIBE(
        Tweener, void, (from, to, time, easeType), (Progress, Value, IsCompleted, (float() const)TimeElapsed))

private:
    float timeElapsed = 0;
};

/// Toolbox: Plays a tweener and tells scenes of its value.
class TweenerBehavior : public Component
{
public:
    bool playOnAwake = false;
    Tweener tweener;
    BoundEvent<float> valueChanged;
    BoundEvent<> started, completed;

    float Value() const { return tweener.Value(); }
    /// From the beginning, whatever plays.
    void Play();
    void Stop() { StopRoutine("Tween"); }

    void OnCreate() override;
    void OnStart() override;

private:
    Routine Tween();
    void OnValueChanged(Tweener&, float value) { valueChanged.Raise(value); }
    void OnCompleted(Tweener&) { completed.Raise(); }

    DESCRIBE(TweenerBehavior, Component, (playOnAwake, tweener, valueChanged, started, completed),
        (Play, Stop, Value))
};

}
