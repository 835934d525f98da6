// Small things that hang on the events of a transition manager.
#include "framework/motion/sounds/GlobalAudioPlayer.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

using State = TransitionManager::StateTypes;

/// Toolbox: Makes a noise when something comes or goes, unless that happens at once.
class TransitionManagerSfx : public Component
{
public:
    Ref<TransitionManager> transition; ///< None: the one on its object.
    // Seconds between the start of the way in and inSound. At 0 or below the sound plays straight
    // from the event, without a routine.
    float inSoundDelay = 0;
    AudioClipSetting inSound, inCompletedSound;
    float outSoundDelay = 0;
    AudioClipSetting outSound, outCompletedSound;

    // Looks above first and then below, and overwrites whatever was set before. OnCreate falls
    // back to the object itself only if the reference is still empty by then.
    void OnAuthored() override
    {
        transition = GetAbove<TransitionManager>();
        if (!transition)
            transition = GetBelow<TransitionManager>(true);
    }
    void OnCreate() override
    {
        if (!transition)
            transition = Get<TransitionManager>();
        if (!transition)
            return;
        // The subscriptions stay with the manager found here. Writing transition later does not
        // move them; it only changes whose ignoreTimeScale PlayLater reads.
        transition->TransitionInStarted.Add(this, &TransitionManagerSfx::OnInStarted);
        transition->TransitionInCompleted.Add(this, &TransitionManagerSfx::OnInCompleted);
        transition->TransitionOutStarted.Add(this, &TransitionManagerSfx::OnOutStarted);
        transition->TransitionOutCompleted.Add(this, &TransitionManagerSfx::OnOutCompleted);
    }

private:
    void OnInStarted(TransitionManager*, bool instant, State)
    {
        if (!instant)
            Play("DelayPlayInSound", inSound, inSoundDelay);
    }
    void OnInCompleted(TransitionManager*, bool instant, State before)
    {
        // The state before tells a way that was run to its end from a completion reached out of
        // some other state. Only the first gets a sound.
        if (!instant && before == State::TransitionIn)
            Play(inCompletedSound);
    }
    void OnOutStarted(TransitionManager*, bool instant, State)
    {
        if (!instant)
            Play("DelayPlayOutSound", outSound, outSoundDelay);
    }
    void OnOutCompleted(TransitionManager*, bool instant, State before)
    {
        if (!instant && before == State::TransitionOut)
            Play(outCompletedSound);
    }

    // The name is the key of the routine: starting the same direction again restarts its wait, so
    // one delayed sound is heard and not two. In and out have names of their own, so starting one
    // leaves the other's wait alone.
    void Play(const char* name, const AudioClipSetting& sound, float delay)
    {
        if (delay <= 0)
            Play(sound);
        else if (Enabled())
            RestartRoutine(name, PlayLater(sound, delay));
    }
    // The reference leads to the field of this component, so a clip that is changed during the
    // wait is the one that plays.
    Routine PlayLater(const AudioClipSetting& sound, float delay)
    {
        // The wait runs on the clock the manager is set to, so that the sound keeps its place in
        // the movement when game time is slowed or stopped.
        co_await (transition->ignoreTimeScale ? RealSeconds(delay) : Seconds(delay));
        Play(sound);
    }
    // The object may be inactive by now, and still be heard through the sounds of the whole program.
    void Play(const AudioClipSetting& sound)
    {
        // Asked at the moment of playing and not only at the start, so a component that is
        // disabled during the delay stays silent.
        if (!Enabled())
            return;
        if (Ref<AudioSource> source = Get<AudioSource>())
            PlayOneShot(source, sound);
        else
            GlobalSoundPlayer::PlaySound(sound);
    }

    DESCRIBE(TransitionManagerSfx, Component,
        (transition, inSoundDelay, inSound, inCompletedSound, outSoundDelay, outSound, outCompletedSound))
};

/// Tells scenes when something comes and goes.
class TransitionManagerEventTrigger : public Component
{
public:
    enum class StartedEventType
    {
        Started,
        Triggered ///< Before the delay.
    };

    Ref<TransitionManager> transitionManager; ///< None: the one on its object.
    bool ignoreInstantTransition = false;
    StartedEventType inStartedEventType = StartedEventType::Started;
    BoundEvent<> transitionInStarted, transitionInCompleted;
    StartedEventType outStartedEventType = StartedEventType::Started;
    BoundEvent<> transitionOutStarted, transitionOutCompleted;

    void OnAuthored() override { transitionManager = GetBelow<TransitionManager>(true); }
    void OnCreate() override
    {
        if (!transitionManager)
            transitionManager = Get<TransitionManager>();
        if (!transitionManager)
            return;
        // Which event counts as the start is chosen once, here. Changing inStartedEventType or
        // outStartedEventType afterwards does not change what is listened to.
        TransitionManager& manager = *transitionManager;
        (inStartedEventType == StartedEventType::Started ? manager.TransitionInStarted
                                                         : manager.TransitionInTriggered)
            .Add(this, &TransitionManagerEventTrigger::OnInStarted);
        manager.TransitionInCompleted.Add(this, &TransitionManagerEventTrigger::OnInCompleted);
        (outStartedEventType == StartedEventType::Started ? manager.TransitionOutStarted
                                                          : manager.TransitionOutTriggered)
            .Add(this, &TransitionManagerEventTrigger::OnOutStarted);
        manager.TransitionOutCompleted.Add(this, &TransitionManagerEventTrigger::OnOutCompleted);
    }

private:
    void OnInStarted(TransitionManager*, bool instant, State) { Pass(transitionInStarted, instant); }
    void OnInCompleted(TransitionManager*, bool instant, State) { Pass(transitionInCompleted, instant); }
    void OnOutStarted(TransitionManager*, bool instant, State) { Pass(transitionOutStarted, instant); }
    void OnOutCompleted(TransitionManager*, bool instant, State) { Pass(transitionOutCompleted, instant); }

    // What has just hidden itself still says so.
    void Pass(const BoundEvent<>& event, bool instant)
    {
        // A trigger that is disabled or inactive passes nothing on, unless it sits on the
        // manager's own object: a way out may end with that object switched off, and its last
        // event would be lost. Instant changes are dropped only on request, and then for starts
        // and completions alike.
        if ((EnabledAndActive() || transitionManager->object == object) &&
            !(instant && ignoreInstantTransition))
            event.Raise();
    }

    DESCRIBE(TransitionManagerEventTrigger, Component,
        (transitionManager, ignoreInstantTransition, inStartedEventType, transitionInStarted,
            transitionInCompleted, outStartedEventType, transitionOutStarted, transitionOutCompleted))
};
DESCRIBE_ENUM(TransitionManagerEventTrigger::StartedEventType, Started, Triggered)

/// Sends its object out again some time after it has come in.
class TransitionOutWhenInCompleted : public Component
{
public:
    float delay = 0;
    bool ignoreTimeScale = false;

    Ref<TransitionManager> Transition() const { return Get<TransitionManager>(); }
    float Delay() const { return delay; }
    // Keeps the delay at 0 or more. The field can still be given a negative number directly, which
    // OnInCompleted treats like 0.
    void Delay(float value) { delay = std::max(value, 0.0f); }

    void OnCreate() override
    {
        TransitionManager* transition = Transition();
        if (!transition)
            return;
        transition->TransitionInCompleted.Add(this, &TransitionOutWhenInCompleted::OnInCompleted);
        transition->TransitionOutTriggered.Add(this, &TransitionOutWhenInCompleted::OnOutTriggered);
    }

private:
    // Instant arrivals count too, as the flag is not looked at. Without a delay the way out is
    // asked for inside the completed event itself.
    void OnInCompleted(TransitionManager* transition, bool, State)
    {
        if (delay <= 0)
            transition->TransitionOut();
        else
            RestartRoutine("LeaveLater", LeaveLater());
    }
    // Ends the wait as soon as anyone sends the object out. With a delay of 3, an object that is
    // in at 0, sent out at 1 and called back at 2 could otherwise be sent out at 3, while it is
    // still coming in.
    void OnOutTriggered(TransitionManager*, bool, State) { StopRoutine("LeaveLater"); }
    Routine LeaveLater()
    {
        // The delay is compared anew in each frame, so a change during the wait counts: raised
        // from 2 to 5 after one second, it leaves about four seconds later.
        for (double elapsed = 0; !HavePassed(elapsed, delay);
             elapsed += ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta())
            co_await NextFrame();
        Transition()->TransitionOut();
    }

    DESCRIBE(TransitionOutWhenInCompleted, Component, (delay, ignoreTimeScale), ((void(float))Delay))
};

/// Toolbox: How far something has come in, as a number.
class TransitionManagerProgressSync : public NumberBehaviourSyncBase
{
public:
    Ref<ValueTransitionManager> valueTransition;

protected:
    // Without a manager it reads 0, the same as something that is fully out.
    float SyncValue() const override { return valueTransition ? valueTransition->ProgressValue() : 0; }

    DESCRIBE(TransitionManagerProgressSync, NumberBehaviourSyncBase, (valueTransition))
};

/// Whether something is in, out or on its way.
class SwitchConditionTransitionState : public SwitchConditionValueInList<State>
{
public:
    Ref<TransitionManager> transition;
    // When off, the events of the manager are ignored, but a newly set transition is still judged
    // at once.
    bool switchOnStateChange = true;

    TransitionManager* Transition() const { return transition; }
    // The order matters: Listen works on the current transition, so the old one must be left
    // before the field is written and the new one joined after. While disabled only the field
    // changes, and OnEnable does the joining.
    void Transition(TransitionManager* value)
    {
        if (value == transition)
            return;
        if (EnabledAndActive())
            Listen(false);
        transition = value;
        if (!EnabledAndActive())
            return;
        Listen(true);
        OnConditionChanged();
    }
    // Null, or an object without a manager, clears the transition, and CurrentValue then gives
    // Unkown.
    void SetTransitionBy(SceneObject* object)
    {
        Transition(object ? object->Get<TransitionManager>().Get() : nullptr);
    }
    void SetTransitionBy(Component* component) { SetTransitionBy(component ? component->object : nullptr); }

    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

protected:
    State CurrentValue() const override { return transition ? transition->State() : State::Unkown; }
    std::string ValueTypeName() const override { return Strings::Format("{0}状态", transition); }

private:
    void Listen(bool value)
    {
        if (!transition)
            return;
        // Triggered events are left out, so a transition that still waits for its delay causes no
        // new judgement. Adding and removing must go over the same four events, or a handler would
        // stay behind on a manager that was left.
        for (auto* event : {&transition->TransitionInStarted, &transition->TransitionOutStarted,
                 &transition->TransitionInCompleted, &transition->TransitionOutCompleted})
            value ? event->Add(this, &SwitchConditionTransitionState::OnStateChanged)
                  : event->Remove(this, &SwitchConditionTransitionState::OnStateChanged);
    }
    // The state that comes with the event is not used; CurrentValue asks the manager itself.
    void OnStateChanged(TransitionManager*, bool, State)
    {
        if (switchOnStateChange)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionTransitionState, SwitchConditionValueInList<State>,
        (transition, switchOnStateChange),
        ((void(TransitionManager*))Transition, (void(SceneObject*))SetTransitionBy,
            (void(Component*))SetTransitionBy))
};

}
