/*
 * Runs coroutines across frames, and carries out delayed calls and destructions. Starting takes a
 * run from a pool, links it to its host and steps it at once to its first wait. Each wait notes in
 * the run what it waits for, and the rounds of the frame step those that are due. A run holds a
 * chain of coroutines of which only the top one is resumed; when that ends, control passes to its
 * caller. Finishing a run wakes those who awaited it, and it returns to the pool once its last
 * handle is gone.
 */
#include "engine/frame/Routines.h"
#include "engine/core/SceneObject.h"
#include "engine/frame/Watchdog.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/system/Trace.h"
#include "engine/types/BoundEvent.h"

namespace engine {

namespace {

std::vector<RoutineRun*> running; // In the order of their start; none where one has ended.
std::vector<std::unique_ptr<RoutineRun>> all;
// Runs that have ended and that no handle points to. `all` owns every run, so the addresses stay
// valid through reuse.
std::vector<RoutineRun*> spare;
RoutineRun* stepping = nullptr;
uint32_t lastNumber = 0;
// Counts the rounds after physics steps and at frame ends together, so each such round has its own
// number.
uint32_t resumeRound = 0;
uint32_t resumedFrame = 0; ///< The last one in which routines had their turn.
int hasEnded = 0;

// Sums of float frame times fall short of round numbers by a little.
constexpr double tolerance = 1e-5;
double scaledClock = 0;
double realClock = 0;

struct DelayedCall
{
    double due;
    RefBase target; ///< A component, or anything when it is to be destroyed.
    std::string operation;
    float interval = 0;
    int begun = 0;
};
std::vector<DelayedCall> calls; // By due time, then by request.

ResetAtStart reset{[] {
    lastNumber = resumedFrame = 0;
    scaledClock = realClock = 0;
    calls.clear();
}};

// Coroutine frames come back every time a pooled object is switched on, so their memory is kept by size.
constexpr size_t step = 64, sizes = 64;
struct Spare
{
    Spare* next;
};
std::array<Spare*, sizes> frames{};

}

void* Routine::promise_type::operator new(size_t size)
{
    // Sizes are rounded up to multiples of 64, so any kept block of a kind fits: 100 bytes give
    // kind 2, a block of 128. From kind 64 on, above 4032 bytes, nothing is kept.
    const size_t kind = (size + step - 1) / step;
    if (kind >= sizes || !frames[kind])
        return ::operator new(kind* step);
    return std::exchange(frames[kind], frames[kind]->next);
}

void Routine::promise_type::operator delete(void* memory, size_t size)
{
    const size_t kind = (size + step - 1) / step;
    if (kind >= sizes)
        ::operator delete(memory);
    else
        frames[kind] = new (memory) Spare{frames[kind]};
}

void Routine::promise_type::Owner(Component* component)
{
    owner = {component, component->Place(), component->Key()};
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle ended) noexcept
{
    promise_type& promise = ended.promise();
    promise.hasEnded = true;
    // The outermost coroutine has ended. Control returns to `Step`, which still reads the error
    // from the suspended frame before `Finish` destroys it.
    if (!promise.caller) {
        promise.run->hasEnded = true;
        return std::noop_coroutine();
    }
    promise.run->top = promise.caller;
    if (!promise.caller.promise().OwnerIsGone())
        return promise.caller;
    // The caller's component is gone, so it must not be resumed. Marked as a frame wait, the run
    // comes up in `ResumeInFrame`, which looks for a caller further out or finishes it.
    promise.run->until = Wait::Until::Frame;
    promise.run->begun = 0;
    return std::noop_coroutine();
}

Routine::Handle Routine::Inline::await_suspend(Handle caller)
{
    RoutineRun* run = caller.promise().run;
    part.promise().run = run;
    part.promise().caller = caller;
    // The part becomes the top, so later steps resume it directly and not its caller. Returning
    // its handle starts it at once, within the same step.
    run->top = part;
    return part;
}

bool Routine::Inline::await_resume() const
{
    if (!part)
        return true;
    // Errors climb the chain one caller at a time; one that nobody catches reaches the outermost
    // promise and is logged by `Step`.
    if (part.promise().error)
        std::rethrow_exception(part.promise().error);
    return part.promise().hasEnded;
}

RoutineHandle::RoutineHandle(RoutineRun* run) : run(run) { ++run->handles; }
RoutineHandle::RoutineHandle(const RoutineHandle& other) : run(other.run)
{
    if (run)
        ++run->handles;
}
RoutineHandle::~RoutineHandle()
{
    // A run is reused only when it has ended and nobody can ask about it any more; `number` is 0
    // from its end on.
    if (run && --run->handles == 0 && run->number == 0)
        Routines::Recycle(*run);
}
bool RoutineHandle::IsRunning() const { return run && run->number && !run->isStopped; }
void RoutineHandle::Stop() const
{
    if (IsRunning())
        Routines::Stop(*run);
}

bool RoutineHandle::Waiting::await_ready() const { return !run || !run->number; }
void RoutineHandle::Waiting::await_suspend(Routine::Handle waiting) const
{
    run->waiting.push_back(Routines::HandleOf(waiting));
    // No round resumes a wait for `Other`, so this one goes on only when the awaited run finishes.
    Wait{Wait::Until::Other}.await_suspend(waiting);
}
bool RoutineHandle::Waiting::await_resume() const { return !run || run->endedWell; }

void Wait::await_suspend(Routine::Handle waiting) const
{
    RoutineRun& run = *waiting.promise().run;
    run.until = until;
    run.test = nullptr;
    // Physics and frame-end waits are compared with rounds, the others with frames. Either way a
    // wait isn't over in the turn in which it began.
    run.begun = until == Until::PhysicsStep || until == Until::FrameEnd ? resumeRound : Time::FrameCount();
    if (until == Until::ScaledTime)
        run.due = scaledClock + seconds - tolerance;
    if (until == Until::RealTime)
        run.due = realClock + seconds - tolerance;
}

void WaitWhile(Routine::Handle waiting, bool (*test)(void*), void* condition)
{
    Wait{Wait::Until::Condition}.await_suspend(waiting);
    waiting.promise().run->test = test;
    waiting.promise().run->condition = condition;
}

bool RoutineStopped() { return stepping && stepping->isStopped; }

RoutineHandle Routines::HandleOf(Routine::Handle part) { return RoutineHandle(part.promise().run); }

// The routine runs to its first wait before this returns, so the handle may belong to a run that
// has already ended. `name` is kept as a view: its text must outlive the run.
RoutineHandle Routines::Start(Component& host, std::string_view name, Routine routine)
{
    if (!routine)
        return {};
    if (!host.IsAlive() || !host.isObjectActive) {
        Log::Warning(&host, "the routine {0} was not started, as its object is not active", name);
        return {};
    }
    if (spare.empty())
        spare.push_back(all.emplace_back(std::make_unique<RoutineRun>()).get());
    RoutineRun& run = *spare.back();
    spare.pop_back();
    run.number = ++lastNumber;
    run.host = {&host, host.Place(), host.Key()};
    run.name = name;
    run.root = std::move(routine);
    run.top = run.root.handle;
    run.top.promise().run = &run;
    run.isStopped = run.hasEnded = run.endedWell = false;
    run.until = Wait::Until::Other;
    run.nextOfHost = host.routines;
    host.routines = &run;
    running.push_back(&run);

    // Held during the step, so that a routine that ends in it isn't recycled before the caller
    // gets its handle.
    RoutineHandle handle(&run);
    Step(run);
    return handle;
}

void Routines::Step(RoutineRun& run)
{
    // Steps nest when a routine starts or wakes another one, so the outer run is put back
    // afterwards.
    RoutineRun* outer = std::exchange(stepping, &run);
    run.until = Wait::Until::Other;
    run.isStepping = true;
    {
        auto* host = static_cast<Component*>(run.host.thing);
        const Watchdog::Scope scope(host);
        const Trace::Span span(host->Type().name.c_str());
        run.top.resume();
    }
    run.isStepping = false;
    stepping = outer;
    if (run.hasEnded) {
        std::exception_ptr error = run.root.handle.promise().error;
        if (error) {
            try {
                std::rethrow_exception(error);
            } catch (...) {
                Log::CaughtException(static_cast<Component*>(run.host.thing));
            }
        }
        // A stopped routine that still reached its end in this step doesn't count as ended well.
        Finish(run, !error && !run.isStopped);
    } else if (run.isStopped) {
        Finish(run, false);
    }
}

void Routines::Stop(RoutineRun& run)
{
    if (run.isStepping)
        run.isStopped = true; // It runs on to its next wait.
    else
        Finish(run, false);
}

void Routines::Finish(RoutineRun& run, bool endedWell)
{
    // Keeps the run out of the pool while it is still used here; if no other handle exists, it is
    // recycled on return.
    RoutineHandle keep(&run);
    auto* host = static_cast<Component*>(run.host.thing);
    for (RoutineRun** link = &host->routines; *link; link = &(*link)->nextOfHost)
        if (*link == &run) {
            *link = run.nextOfHost;
            break;
        }
    run.number = 0;
    run.endedWell = endedWell;
    ++hasEnded;
    // Destroys the coroutine and with it its locals. The run is already unlinked and has number 0,
    // so whatever their destructors call finds it ended.
    run.root = {};
    run.top = {};

    // Who waited goes on at once after a good end, else at the routines' next turn: stopping both stops both.
    std::vector<RoutineHandle> waiting = std::move(run.waiting);
    for (const RoutineHandle& other : waiting) {
        if (!other.IsRunning())
            continue;
        if (endedWell) {
            Resume(other);
        } else {
            // Due at the next turn, whichever frame that is in. Stopped in frame 12 before its
            // turn, `resumedFrame` is 11 and the waiting one goes on in frame 12; stopped during
            // or after the turn it is 12, and that happens in frame 13.
            other.run->until = Wait::Until::Frame;
            other.run->begun = resumedFrame;
        }
    }
}

void Routines::Recycle(RoutineRun& run)
{
    run.waiting.clear();
    // It may still stand in the list of running ones, until that is tidied.
    auto place = std::find(running.rbegin(), running.rend(), &run);
    // Without this, a run reused by `Start` would stand in the list twice, the first time in its
    // old place.
    if (place != running.rend())
        *place = nullptr;
    spare.push_back(&run);
}

void Routines::Resume(const RoutineHandle& routine)
{
    // Work whose component is gone is cut short in its turn.
    if (routine.IsRunning() && !routine.run->isStepping && !routine.run->top.promise().OwnerIsGone())
        Step(*routine.run);
}

void Routines::Stop(Component& host, std::string_view name)
{
    for (RoutineRun* run = host.routines; run;) {
        // Read first, since stopping may take the run out of this list and recycle it.
        RoutineRun* next = run->nextOfHost;
        if (run->name == name)
            Stop(*run);
        run = next;
    }
}

void Routines::StopAll(Component& host)
{
    for (RoutineRun* run = host.routines; run;) {
        RoutineRun* next = run->nextOfHost;
        Stop(*run);
        run = next;
    }
}

bool Routines::IsRunning(const Component& host, std::string_view name)
{
    for (const RoutineRun* run = host.routines; run; run = run->nextOfHost)
        if (run->name == name && !run->isStopped)
            return true;
    return false;
}

void Routines::BeginFrame()
{
    scaledClock += Time::Delta();
    realClock += Time::UnscaledDelta();
}

void Routines::ResumeInFrame()
{
    const uint32_t frame = resumedFrame = Time::FrameCount();
    // Routines started during the loop are appended behind `count` and had their first step
    // already. The list may be reallocated by that, hence indexes and not iterators.
    const size_t count = running.size();
    for (size_t i = 0; i < count; ++i) {
        RoutineRun* run = running[i];
        if (!run || !run->number || run->isStepping)
            continue;
        // Work whose component is gone is cut short; who awaited it inline goes on.
        bool isCut = false;
        // Climbs past coroutines whose component is gone. If A awaits B and B awaits C, and B and
        // C have lost theirs, A becomes the top, is stepped at once and gets false from its await.
        // If no caller is left either, the run ends.
        while (run->top.promise().OwnerIsGone() && run->top.promise().caller) {
            run->top = run->top.promise().caller;
            isCut = true;
        }
        if (run->top.promise().OwnerIsGone()) {
            Finish(*run, false);
            continue;
        }
        bool isDue = isCut;
        if (run->begun != frame)
            switch (run->until) {
            case Wait::Until::Frame:
                isDue = true;
                break;
            case Wait::Until::ScaledTime:
                isDue |= scaledClock >= run->due;
                break;
            case Wait::Until::RealTime:
                isDue |= realClock >= run->due;
                break;
            case Wait::Until::Condition:
                isDue |= !run->test(run->condition);
                break;
            default:
                break;
            }
        if (isDue)
            Step(*run);
    }
    if (hasEnded) {
        // Tidied only after the loop, as erasing would shift the indexes; the order of starting is
        // kept.
        std::erase_if(running, [](const RoutineRun* run) { return !run || !run->number; });
        hasEnded = 0;
    }
}

void Routines::ResumeWaitingFor(Wait::Until until)
{
    const uint32_t round = ++resumeRound;
    const size_t count = running.size();
    for (size_t i = 0; i < count; ++i) {
        RoutineRun* run = running[i];
        // A run woken in round 8 by the end of another one may begin a new wait of the same kind,
        // with `begun` 8. As 8 < 8 is false it stays until round 9, even if its place in the list
        // is still to come.
        if (run && run->number && run->until == until && run->begun < round && !run->isStepping &&
            !run->top.promise().OwnerIsGone())
            Step(*run);
    }
}

static void Insert(DelayedCall call)
{
    auto place = std::upper_bound(calls.begin(), calls.end(), call,
        [](const DelayedCall& a, const DelayedCall& b) { return a.due < b.due; });
    calls.insert(place, std::move(call));
}

void Routines::CallLater(Component& component, std::string_view operation, float seconds, bool repeats)
{
    if (!component.Type().FindOperation(operation, nullptr)) {
        Log::Error(&component, "there is no operation {0} to call later", operation);
        return;
    }
    // An interval of -1 marks a single call; a repeating one with negative seconds gets 0, which
    // means once per frame.
    Insert({scaledClock + seconds - tolerance, {&component, component.Place(), component.Key()},
        std::string(operation), repeats ? std::max(seconds, 0.0f) : -1, Time::FrameCount()});
}

void Routines::CancelCalls(Component& component, std::string_view operation)
{
    if (!calls.empty())
        std::erase_if(calls, [&](const DelayedCall& call) {
            // Entries without an operation are planned destructions and stay, also when all calls
            // of the component are cancelled.
            return call.target.id == component.Key() && !call.operation.empty() &&
                (operation.empty() || call.operation == operation);
        });
}

void Routines::DestroyLater(EngineObject& thing, float seconds)
{
    Insert({scaledClock + seconds - tolerance, {&thing, thing.Place(), thing.Key()}, {}, -1,
        Time::FrameCount()});
}

void Routines::CarryOutCalls()
{
    const int frame = Time::FrameCount();
    for (size_t i = 0; i < calls.size() && calls[i].due <= scaledClock;) {
        // A call requested in this frame waits for the next one, even with 0 seconds. It also
        // keeps a repeating call from running twice in a frame.
        if (calls[i].begun == frame) {
            ++i;
            continue;
        }
        // Taken out before it is carried out, since the operation may itself add or cancel calls
        // and so move the entries.
        DelayedCall call = std::move(calls[i]);
        calls.erase(calls.begin() + i);
        if (!call.target.IsAlive())
            continue;
        auto* thing = static_cast<EngineObject*>(call.target.thing);
        if (call.operation.empty()) {
            Destroy(thing);
            continue;
        }
        const Operation* operation = thing->Type().FindOperation(call.operation, nullptr);
        // Put back before the call, so that the operation can cancel its own repetition. After a
        // long frame most missed calls are dropped: with interval 1, due 10 and the clock at 15.5,
        // the next is due at 14.5 and not 11. The operation was looked up above because its name
        // is moved away here.
        if (call.interval >= 0)
            Insert({std::max(call.due + call.interval, scaledClock - call.interval), call.target,
                std::move(call.operation), call.interval, frame});
        if (operation) {
            try {
                Call(*thing, *operation);
            } catch (...) {
                Log::CaughtException(thing);
            }
        }
    }
}

}
