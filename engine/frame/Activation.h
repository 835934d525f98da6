// How hooks reach components when things wake, sleep and go. Inside the engine only.
#pragma once
#include "engine/core/SceneObject.h"
#include "engine/frame/Watchdog.h"

namespace engine {

/// Calls one hook of one component: an error ends that call only, and is logged.
template<class Call>
void Guarded(Component& component, const Call& call)
{
    Watchdog::Scope scope(&component);
    try {
        call(component);
    } catch (...) {
        Log::CaughtException(&component);
    }
}

/// Keeps flags and hooks in step. Flags of a whole tree change first; then each component that was told
/// otherwise is told, one hook per difference. Hooks may switch anything again: the inner change does its own
/// walk, and the outer one finds nothing left to do there.
class Activation
{
public:
    /// After the object's own flag, parent or scene changed.
    static void Update(SceneObject& object)
    {
        SceneObject* const one[] = {&object};
        Update(one);
    }
    /// Several trees at once: all flags first, then tree by tree.
    static void Update(std::span<SceneObject* const> objects);
    static void EnabledChanged(Component& component);
    static void Added(Component& component);

    static void DestroyAtFrameEnd(EngineObject& thing);
    /// Destroys what was asked for, until nothing is left, and frees the memory.
    static void DestroyWaiting();
    static void DestroyNow(EngineObject& thing);
    static void DestroyTrees(std::vector<SceneObject*> roots);

    /// Carries out the `OnStart` of all that wait for it, until none waits.
    static void StartWaiting();

private:
    static void Mark(SceneObject& object, bool isActive);
    static void Refresh(Component& component);
    static void Visit(SceneObject& object);
    static void Create(Component& component);
    static void Tell(Component& component);
    static void Begone(Component& component);
    static void BegoneAll(SceneObject& object, size_t first);
    static void Free();
};

}
