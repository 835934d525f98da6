// Work that spans frames, written as a C++ coroutine:
//
//     Routine Lamp::Flicker()
//     {
//         while (!isBroken) {
//             co_await Seconds(secondsBetweenFlickers);
//             light->Intensity(0);
//         }
//     }
//
// Take parameters by value, and never make one from a lambda that captures: the work outlives the call.
#pragma once
#include "engine/types/Ref.h"
#include <coroutine>

namespace engine {

class Component;
struct RoutineRun;

/// Work that has not been started yet: hand it to `StartRoutine`, or `co_await` it as a part of other work.
/// Awaiting gives true when it has ended, false when it was cut short because its own component is gone.
class [[nodiscard]] Routine
{
public:
    class promise_type
    {
    public:
        /// A member function's first argument is its object: work of a component ends with it.
        template<class First, class... Others>
        explicit promise_type(First& first, Others&...)
        {
            if constexpr (std::is_convertible_v<std::remove_reference_t<First>*, Component*>)
                Owner(static_cast<Component*>(&first));
        }
        promise_type() = default;
        ~promise_type() = default;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Final
        {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) noexcept;
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        static void* operator new(size_t size);
        static void operator delete(void* memory, size_t size);

        RoutineRun* run = nullptr;                  ///< What it is a part of, once started.
        std::coroutine_handle<promise_type> caller; ///< Who awaits it inline.
        bool hasEnded = false;
        std::exception_ptr error;
        bool OwnerIsGone() const { return owner.id && !owner.IsAlive(); }

    private:
        void Owner(Component* component);
        RefBase owner;
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine() = default;
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine()
    {
        if (handle)
            handle.destroy();
    }

    explicit operator bool() const { return bool(handle); }

    struct Inline
    {
        Handle part;
        bool await_ready() const { return !part; }
        Handle await_suspend(Handle caller);
        bool await_resume() const;
    };
    Inline operator co_await() const { return {handle}; }

private:
    friend class Routines;
    explicit Routine(Handle handle) : handle(handle) {}
    Handle handle;
};

/// A routine that was started. Awaiting it gives true when it has ended, false when it was stopped or died;
/// it lives on its own, so stopping the waiting one doesn't stop it.
class RoutineHandle
{
public:
    RoutineHandle() = default;
    RoutineHandle(const RoutineHandle& other);
    RoutineHandle(RoutineHandle&& other) noexcept : run(std::exchange(other.run, nullptr)) {}
    RoutineHandle& operator=(RoutineHandle other) noexcept
    {
        std::swap(run, other.run);
        return *this;
    }
    ~RoutineHandle();

    bool IsRunning() const;
    void Stop() const;

    struct Waiting
    {
        RoutineRun* run;
        bool await_ready() const;
        void await_suspend(Routine::Handle waiting) const;
        bool await_resume() const;
    };
    Waiting operator co_await() const { return {run}; }

private:
    friend class Routines;
    explicit RoutineHandle(RoutineRun* run);
    RoutineRun* run = nullptr;
};

/// What a routine waits for.
struct Wait
{
    enum class Until
    {
        Frame,
        ScaledTime,
        RealTime,
        PhysicsStep,
        FrameEnd,
        Condition,
        Other
    };
    Until until;
    double seconds = 0;
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle waiting) const;
    void await_resume() const {}
};
inline Wait NextFrame() { return {Wait::Until::Frame}; }
inline Wait Seconds(float scaledSeconds) { return {Wait::Until::ScaledTime, scaledSeconds}; }
inline Wait RealSeconds(float seconds) { return {Wait::Until::RealTime, seconds}; }
inline Wait PhysicsStep() { return {Wait::Until::PhysicsStep}; }
/// Until layout is done and the picture of this frame is finished.
inline Wait FrameEnd() { return {Wait::Until::FrameEnd}; }

void WaitWhile(Routine::Handle waiting, bool (*test)(void*), void* condition);

/// Waits as long as the condition holds: tested now, then once per frame.
template<class Condition>
struct While
{
    Condition condition;
    explicit While(Condition condition) : condition(std::move(condition)) {}
    bool await_ready() { return !condition(); }
    void await_suspend(Routine::Handle waiting)
    {
        WaitWhile(
            waiting, [](void* test) -> bool { return (*static_cast<Condition*>(test))(); }, &condition);
    }
    void await_resume() const {}
};

/// Inside a routine's step: whether it was stopped meanwhile, so that it will not go on after its next wait.
bool RoutineStopped();

}
