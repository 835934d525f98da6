#pragma once
#include "engine/core/Activation.h"

namespace engine {

/// All components that have one per-frame hook, in the order in which it is called: the class's number, then
/// age. A pass goes over what was on when it began: what is switched off before its turn is skipped, what is
/// switched on during it waits for the next one.
class Pass
{
public:
    void Join(Component& component) { joining.push_back({KeyOf(component), &component}); }
    void Leave(Component& component);
    void Clear();

    template<void (Component::*hook)()>
    void Run()
    {
        Settle();
        const uint32_t now = ++current;
        size_t i = 0;
        const TypeInfo* outer = nullptr;
        while (i < entries.size()) {
            try {
                for (; i < entries.size(); ++i) {
                    Component* component = entries[i].component;
                    if (!component || component->runsFromPass > now)
                        continue;
                    Watchdog::Run(&component->Type());
                    (component->*hook)();
                }
            } catch (...) {
                Log::CaughtException(entries[i].component);
                ++i;
            }
        }
        Watchdog::Run(outer);
    }

    static uint32_t Next() { return current + 1; }

private:
    struct Entry
    {
        uint64_t key;
        Component* component;
        bool operator<(const Entry& other) const { return key < other.key; }
    };
    static uint64_t KeyOf(const Component& component)
    {
        return uint64_t(uint32_t(component.Type().runOrder) ^ 0x80000000u) << 32 | component.Id();
    }
    void Settle();

    std::vector<Entry> entries, joining;
    size_t gone = 0;
    static inline uint32_t current = 0;
};

struct Passes
{
    static inline Pass physicsStep, frame, afterFrame, gui;
};

}
