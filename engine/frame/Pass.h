#pragma once
#include "engine/frame/Activation.h"

namespace engine {

/// All components that have one per-frame hook, in the order in which it is called: the class's number, then
/// age. A pass goes over what was on when it began: what is switched off before its turn is skipped, what is
/// switched on during it waits for the next one.
class Pass
{
public:
    void Join(Component& component) { joining.push_back(&component); }
    /// Drops those that have gone, before their memory does.
    void Purge();

    template<void (Component::*hook)()>
    void Run()
    {
        Settle();
        const uint32_t now = ++current;
        const Watchdog::Scope watched(nullptr);
        // The list itself only changes between passes.
        Component* const* const list = components.data();
        const size_t count = components.size();
        size_t i = 0;
        while (i < count) {
            try {
                for (; i < count; ++i) {
                    __builtin_prefetch(list[std::min(i + ahead, count - 1)]);
                    Component* component = list[i];
                    if (component->runsFromPass > now)
                        continue;
                    Watchdog::Run(component);
                    (component->*hook)();
                }
            } catch (...) {
                Log::CaughtException(list[i]);
                ++i;
            }
        }
    }

    static uint32_t Next() { return current + 1; }

private:
    static constexpr size_t ahead = 6; ///< Components lie scattered, so memory is asked for this many early.
    static bool IsBefore(const Component* a, const Component* b);
    void Settle();

    std::vector<Component*> components; ///< Also those that are switched off.
    std::vector<Component*> joining;
    static inline uint32_t current = 0;
};

struct Passes
{
    static inline Pass physicsStep, frame, afterFrame, gui;
    static void Purge()
    {
        for (Pass* pass : {&physicsStep, &frame, &afterFrame, &gui})
            pass->Purge();
    }
};

}
