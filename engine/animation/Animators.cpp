/*
 * Moves the playing animators once a frame, in order of their identity. While they advance, clip
 * events and state behaviour calls are only queued in a shared list; CarryOut works through it
 * after the last animator has advanced, so what is called finds all of them moved. An animator
 * handed to PoseLate after that pass is posed again at the constraints moment. The lists live as
 * long as the program, so they are emptied on a reset.
 */
#include "engine/animation/Animators.h"
#include "engine/frame/Frame.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

// Holds one of two kinds: a clip with its event, or a behaviour with a function. CarryOut tells
// them apart by whether clip is set, and reads the plain event pointer only while clip is not
// null.
struct Call
{
    Ref<Animator> animator;
    Ref<AnimationClip> clip; ///< Of the event.
    const ClipEvent* event;
    std::shared_ptr<StateBehaviour> behaviour;
    void (StateBehaviour::*function)(Animator&, int);
    int layer;
};

std::vector<Ref<Animator>> playing; ///< Oldest first.
std::vector<Ref<Animator>> late;
std::vector<Call> calls;
int advancedFrame = 0;

ResetAtStart reset{[] {
    playing.clear();
    late.clear();
    calls.clear();
    advancedFrame = 0;
}};

constexpr int beforeConstraints = -1000;
const FrameWork animate{Moment::Animation, Animators::AdvanceAll};
const FrameWork poseLate{Moment::Constraints, Animators::PoseWaiting, beforeConstraints};

void Raise(EngineObject& animator, const ClipEvent& event)
{
    // The value as operations take it: a plain one, or the thing itself.
    const AnyValue& value = event.value;
    const ValueType* type = nullptr;
    const void* place = nullptr;
    Ref<EngineObject> thing = event.reference.Object();
    auto use = [&](const auto* held) {
        if (held) {
            type = &valueType<std::remove_cvref_t<decltype(*held)>>;
            place = held;
        }
    };
    use(value.If<bool>());
    use(value.If<int>());
    use(value.If<float>());
    use(value.If<std::string>());
    // Comes last, so a reference wins over a plain value. With neither, type and place stay null
    // and the operation is looked up without a value.
    if (thing)
        use(&thing);

    bool wasHeard = false;
    SceneObject& object = *static_cast<Animator&>(animator).object;
    // Goes by index and asks for the components anew each time, as an operation may add or remove
    // some.
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Component* component = object.Components()[i];
        const Operation* operation = component->Type().FindOperation(event.call, type, place);
        if (!operation)
            continue;
        wasHeard = true;
        try {
            engine::Call(*component, *operation, type, place);
        } catch (...) {
            Log::CaughtException(component);
        }
        // The operation may have destroyed the animator, and its object with it, so nothing of
        // either is touched after that.
        if (!animator.IsAlive())
            return;
    }
    if (!wasHeard)
        Log::Warning(&animator, "nothing beside it can {0}, which its clip asks for", event.call);
}

void CarryOut()
{
    for (size_t i = 0; i < calls.size(); ++i) {
        const Call call = calls[i]; // What is called may add to the list.
        Animator* animator = call.animator;
        if (!animator)
            continue;
        if (call.clip) {
            Raise(*animator, *call.event);
        } else if (call.behaviour) {
            try {
                (call.behaviour.get()->*call.function)(*animator, call.layer);
            } catch (...) {
                Log::CaughtException(animator);
            }
        }
    }
    calls.clear();
}

}

void Animators::Add(Animator& animator)
{
    const Ref<Animator> added = &animator;
    // Sorted insertion is what lets Remove and AdvanceAll search by halves.
    playing.insert(std::upper_bound(playing.begin(), playing.end(), added, Ref<Animator>::Order()), added);
}

// Its place is freed when nobody goes through the list.
void Animators::Remove(Animator& animator)
{
    const Ref<Animator> removed = &animator;
    const auto place = std::lower_bound(playing.begin(), playing.end(), removed, Ref<Animator>::Order());
    if (place != playing.end() && Same(*place, removed))
        playing.erase(place);
}

void Animators::PoseLate(Animator& animator)
{
    // Before this frame's pass there is no need to queue, as the pass itself is still to come.
    if (advancedFrame == Time::FrameCount())
        late.push_back(&animator);
}

void Animators::CallEvents(
    Animator& animator, const AnimationPlan::Clip& clip, double from, double to, bool isFresh)
{
    if (clip.events.empty() || !clip.clip)
        return;
    constexpr double mostRuns = 100; // In one frame, however short the clip is.
    // A looping clip is passed once for each whole number on the way. From 1.8 to 3.2 the runs are
    // 1, 2 and 3, and an event in the middle gives 1.5, 2.5 and 3.5, of which only 2.5 is in
    // range.
    const double lastRun = clip.clip->loop ? std::floor(to) : 0;
    for (double run = clip.clip->loop ? std::max(std::floor(from), lastRun - mostRuns) : 0; run <= lastRun;
         ++run)
        for (const ClipEvent* event : clip.events) {
            const double time = run + std::min(event->time / clip.Length(), 1.0f);
            // The start is left out, as the previous call had it as its end. An event at 0 would
            // so never be met in the first run, which is what isFresh makes up for.
            if ((time > from && time <= to) || (isFresh && time == 0 && from == 0))
                calls.push_back({&animator, clip.clip, event, nullptr, nullptr, 0});
        }
}

void Animators::CallBehaviour(Animator& animator, const std::shared_ptr<StateBehaviour>& behaviour,
    void (StateBehaviour::*call)(Animator&, int), int layer)
{
    calls.push_back({&animator, nullptr, nullptr, behaviour, call, layer});
}

void Animators::AdvanceAll()
{
    // Setting values may switch animators on and off, so the next one is found by its age.
    for (uint32_t last = 0;;) {
        // An iterator would break when the list changes during Advance. An animator added
        // meanwhile still gets its turn if its identity is above the last one, else it waits for
        // the next pass.
        const auto next = std::upper_bound(playing.begin(), playing.end(), last,
            [](uint32_t id, const Ref<Animator>& animator) { return id < animator.Identity(); });
        if (next == playing.end())
            break;
        last = next->Identity();
        Animator* animator = *next;
        if (!animator)
            continue;
        try {
            animator->Advance();
        } catch (...) {
            Log::CaughtException(animator);
        }
    }
    // Set before the queue is worked through, so that what is called there can already ask for a
    // late pose.
    advancedFrame = Time::FrameCount();
    CarryOut();
}

void Animators::PoseWaiting()
{
    // An animator may have been switched off or lost its plan since it asked.
    for (size_t i = 0; i < late.size(); ++i)
        if (Animator* animator = late[i]; animator && animator->EnabledAndActive() && animator->Plan())
            animator->WritePose();
    late.clear();
}

}
