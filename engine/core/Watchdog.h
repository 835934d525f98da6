#pragma once
#include "engine/core/Type.h"
#include <atomic>

namespace engine {

/// Notices from another thread when one hook or step of a routine runs for more than five seconds, and logs
/// its class.
class Watchdog
{
public:
    /// Marks what is running on the main thread.
    class Scope
    {
    public:
        explicit Scope(const TypeInfo& type) : outer(running.load(std::memory_order_relaxed)) { Run(&type); }
        ~Scope() { Run(outer); }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        const TypeInfo* outer;
    };
    static void Run(const TypeInfo* type)
    {
        running.store(type, std::memory_order_relaxed);
        beat.store(beat.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
    }

    /// Watches until the program ends; with `abort`, a hook that hangs ends the program.
    static void Start(bool abort);

private:
    static inline std::atomic<const TypeInfo*> running;
    static inline std::atomic<uint32_t> beat;
};

}
