#pragma once
#include "engine/ui/events/Notifications.h"

namespace engine {

class InputModule;

/// Knows which object of the user interface is selected and what the pointers are over.
class EventSystem : public Component
{
public:
    Ref<SceneObject> firstSelected; ///< From the start on.

    /// The first one that is enabled, or none.
    static EventSystem* Current();
    /// The input module beside it, also while that is switched off; or none.
    InputModule* Module() const;

    /// It may be inactive by now; none once it is destroyed.
    SceneObject* Selected() const { return selected; }
    /// The old one hears of it, then the new one, before the call returns. What they ask for meanwhile comes
    /// right after.
    void Selected(SceneObject* value);
    /// Is the selection being changed right now?
    bool IsSelecting() const { return isSelecting; }

    /// A finger keeps its last hit in the frame in which it ends.
    bool IsPointerOver(int pointer = Pointer::mouse) const;
    /// The record of the mouse or a finger, or none.
    const Pointer* Find(int pointer) const;

    /// The topmost graphic at a point of the screen that stops pointers, or none.
    static SceneObject* At(Vec2 screenPoint);

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    Ref<SceneObject> selected;
    Ref<SceneObject> next; ///< Asked for while the selection changes.
    bool isSelecting = false;
    bool isAskedAgain = false;
    static inline std::vector<EventSystem*> systems; ///< The enabled ones, oldest first.

    DESCRIBE(EventSystem, Component, (firstSelected), ((void(SceneObject*))Selected))
};

}
