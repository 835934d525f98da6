/*
 * Each hook goes through Note(), which adds to a trace shared by all recorders and then runs the
 * action filed under the same entry. Both are static, so Begin() has to clear what an earlier test
 * left.
 */
#pragma once
#include "engine/core/Component.h"

/// Writes down its hooks as "name.Hook", and does what the test wants inside them.
class Recorder : public engine::Component
{
public:
    static inline std::string trace;
    static inline std::map<std::string, std::function<void(Recorder&)>> actions;

    static void Begin()
    {
        trace.clear();
        actions.clear();
    }
    static std::string Take() { return std::exchange(trace, {}); }

    void Note(const char* hook)
    {
        const std::string entry = Name() + "." + hook;
        trace += (trace.empty() ? "" : " ") + entry;
        // The entry is already written, so hooks set off by the action follow it. An action
        // mustn't clear actions, which would destroy it while it runs.
        if (auto action = actions.find(entry); action != actions.end())
            action->second(*this);
    }
    void OnCreate() override { Note("Create"); }
    void OnEnable() override { Note("Enable"); }
    void OnStart() override { Note("Start"); }
    void OnDisable() override { Note("Disable"); }
    void OnDestroy() override { Note("Destroy"); }

    DESCRIBE(Recorder, engine::Component, ())
};
