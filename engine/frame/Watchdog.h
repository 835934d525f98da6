#pragma once
#include "engine/core/Component.h"
#include <atomic>

namespace engine {

/// Notices from another thread when one hook or step of a routine runs for more than five seconds, and logs
/// its class.
class Watchdog
{
public:
    /// Marks what is running on the main thread; none: nothing that could hang.
    class Scope
    {
    public:
        explicit Scope(const Component* component) : outer(running.load(std::memory_order_relaxed))
        {
            Begin();
            Run(component);
        }
        ~Scope()
        {
            Begin();
            Run(outer);
        }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        const Component* outer;
    };
    /// The next component of the same round.
    static void Run(const Component* component) { running.store(component, std::memory_order_relaxed); }

    /// Watches until the program ends; with `abort`, a hook that hangs ends the program.
    static void Start(bool abort);

private:
    static void Begin() { beat.store(beat.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed); }
    static inline std::atomic<const Component*> running;
    static inline std::atomic<uint32_t> beat;
};

}
