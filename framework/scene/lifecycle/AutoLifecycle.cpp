// Objects and components that come and go by themselves, after a delay of game time.
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/video/VideoPlayer.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Ends a cloud of particles, and destroys its object when the last one has gone.
class AutoDestructParticleSystem : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    float delay = 1;

    void OnStart() override { StartRoutine("Destruct", Destruct()); }

private:
    Routine Destruct()
    {
        // The two waits add up: with a delay of 1 and a lifetime multiplier of 5, the object goes
        // after 6 seconds.
        co_await Seconds(delay);
        const Ref<ParticleSystem> particles = Get<ParticleSystem>();
        particles->Stop();
        // Read after the delay, so a lifetime that was changed meanwhile still counts. Particles
        // that are already out get this long to fade before their object is destroyed.
        co_await Seconds(particles->lifetime.Multiplier());
        Destroy(object);
    }

    DESCRIBE(AutoDestructParticleSystem, Component, (delay))
};

/// Switches a component on or off.
class AutoEnable : public Component
{
public:
    bool setEnabled = true;
    float delay = 0;
    Ref<Component> target;

    void OnCreate() override
    {
        // Acts once, at creation, and does not ask whether this component is enabled. A positive
        // delay is left to OnEnable and runs again at each enabling.
        if (delay <= 0)
            Set();
    }
    void OnEnable() override
    {
        if (delay > 0)
            RestartRoutine("DelayAndSetEnabled", DelayAndSetEnabled());
    }
    // Disabling within the delay calls the switch off; the next enabling waits the full delay
    // again.
    void OnDisable() override { StopRoutine("DelayAndSetEnabled"); }

private:
    void Set()
    {
        // Without a target nothing happens; there is no falling back on an object or component of
        // its own.
        if (target)
            target->Enabled(setEnabled);
    }
    Routine DelayAndSetEnabled()
    {
        co_await Seconds(delay);
        Set();
    }

    DESCRIBE(AutoEnable, Component, (setEnabled, delay, target))
};

/// Switches an object on or off; its own if none is named.
class AutoSetActive : public Component
{
public:
    bool active = false;
    float delay = 0;
    Ref<SceneObject> target;

    // Gives null if no target is named, although the component then acts on its own object.
    // ValidTarget tells which one is really switched.
    Transform* TargetTransform() const { return target ? target->transform : nullptr; }
    void TargetTransform(Transform* value) { target = value ? value->object : nullptr; }
    SceneObject* ValidTarget() const { return target ? target.Get() : object; }
    bool Active() const { return active; }
    void Active(bool value) { active = value; }

    void OnCreate() override
    {
        // Without a delay the switch is made here and once more at each enabling. With the
        // defaults, an enabled component turns its own object off as soon as it is created.
        if (delay <= 0 && Enabled())
            ValidTarget()->Active(active);
    }
    void OnEnable() override
    {
        if (delay > 0)
            RestartRoutine("DelayAndSetActive", DelayAndSetActive());
        else
            ValidTarget()->Active(active);
    }
    void OnDisable() override { StopRoutine("DelayAndSetActive"); }

private:
    Routine DelayAndSetActive()
    {
        co_await Seconds(delay);
        // Target and state are looked up after the wait, so changes made during the delay still
        // take effect.
        ValidTarget()->Active(active);
    }

    DESCRIBE(AutoSetActive, Component, (active, delay, target),
        ((void(Transform*))TargetTransform, (void(bool))Active, ValidTarget))
};

/// Tells scenes of the beginning and the end of its object.
class BehaviourEventTrigger : public Component
{
public:
    BoundEvent<> onStart, onDisable, onDestroy;

    // Removes this component alone; the object stays.
    void DestroySelf() { Destroy(this); }

    void OnStart() override { onStart.Raise(); }
    void OnDisable() override { onDisable.Raise(); }
    void OnDestroy() override
    {
        // A component that is destroyed before its creation has run stays silent.
        if (WasCreated())
            onDestroy.Raise();
    }

    DESCRIBE(BehaviourEventTrigger, Component, (onStart, onDisable, onDestroy), (DestroySelf))
};

/// Toolbox: Tells scenes when a film begins and when it reaches its end.
class VideoPlayerEventTrigger : public Component
{
public:
    Ref<VideoPlayer> videoPlayer;
    BoundEvent<> onStarted, onLoopPointReached;

    void OnEnable() override
    {
        // Remembers which player was subscribed to, so that OnDisable unsubscribes from the same
        // one even if videoPlayer has been changed since. A newly named player is heard from the
        // next enabling on.
        heard = videoPlayer;
        if (!heard)
            return;
        heard->Started.Add(this, &VideoPlayerEventTrigger::TellStart);
        heard->ReachedEnd.Add(this, &VideoPlayerEventTrigger::TellEnd);
    }
    void OnDisable() override
    {
        if (!heard)
            return;
        heard->Started.Remove(this, &VideoPlayerEventTrigger::TellStart);
        heard->ReachedEnd.Remove(this, &VideoPlayerEventTrigger::TellEnd);
    }

private:
    void TellStart() { onStarted.Raise(); }
    void TellEnd() { onLoopPointReached.Raise(); }

    Ref<VideoPlayer> heard;

    DESCRIBE(VideoPlayerEventTrigger, Component, (videoPlayer, onStarted, onLoopPointReached))
};

}
