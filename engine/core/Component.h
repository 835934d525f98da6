#pragma once
#include "engine/frame/Routine.h"
#include "engine/types/EngineObject.h"

namespace engine {

class Collider;
class SceneObject;
class Transform;
struct Contact;

/// Base of everything that sits on a scene object and behaves. The engine calls the hooks that a class
/// overrides, and only those: a class without `OnFrame` costs nothing per frame. docs/frame.md tells when
/// each one runs.
class Component : public EngineObject
{
public:
    Component();
    ~Component() override;

    SceneObject* const object;
    Transform* const transform;

    /// The name is that of the object.
    const std::string& Name() const override;
    void Name(std::string value) override;

    /// Its own switch, kept while the object is inactive.
    bool Enabled() const { return enabled; }
    void Enabled(bool value);
    /// Switched on, on an object that is active together with all its ancestors.
    bool EnabledAndActive() const { return enabled && isObjectActive; }
    /// True once `OnEnable` has returned.
    bool EnableDone() const { return isEnableDone; }
    /// Whether `OnCreate` has run: what was never active has nothing to undo in `OnDestroy`.
    bool WasCreated() const { return isCreated; }
    /// Its own destruction was asked for, though it still works until the end of the frame.
    bool IsDying() const { return isDying; }

    // Searches start at the component's object; see SceneObject.
    template<class T>
    Ref<T> Get() const;
    template<class T>
    std::vector<T*> GetAll() const;
    template<class T>
    Ref<T> GetBelow(bool inactiveToo = false) const;
    template<class T>
    std::vector<T*> GetAllBelow(bool inactiveToo = false) const;
    template<class T>
    Ref<T> GetAbove(bool inactiveToo = true) const;

    /// Starts work that spans frames; it runs to its first wait inside the call. A disabled component may
    /// host it.
    RoutineHandle StartRoutine(const char* name, Routine routine);
    /// Stops the work of that name before starting it: the usual form.
    RoutineHandle RestartRoutine(const char* name, Routine routine);
    void StopRoutine(std::string_view name);
    void StopRoutines();
    bool IsRunning(std::string_view name) const;

    /// Calls an operation of this component once, after scaled seconds; also while it is disabled or
    /// inactive.
    void CallLater(std::string_view operation, float seconds);
    /// Calls it after each interval, at most once a frame. A second start of the same name replaces the
    /// first.
    void CallEvery(std::string_view operation, float interval);
    void CancelCalls(std::string_view operation);

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnAfterFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnGui() {}
    /// The object is no longer active; unlike `OnDisable` it also reaches what is switched off itself.
    virtual void OnDeactivated() {}
    /// Draws what shows developers how it works. Runs each frame while their view is open, and never
    /// otherwise; most classes draw only while their object `isPicked` there.
    virtual void OnDrawGuides(bool isPicked) { (void)isPicked; }

    virtual void OnContactEnter(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactExit(const Contact&) {}
    virtual void OnTriggerEnter(Collider*) {}
    virtual void OnTriggerStay(Collider*) {}
    virtual void OnTriggerExit(Collider*) {}

    virtual void OnAppFocus(bool) {}
    virtual void OnAppPause(bool) {}
    virtual void OnAppQuit() {}

    /// What makes ready for the next `OnGui`; set by the user interface.
    static inline void (*beforeGui)() = nullptr;

    /// Fills references and values from the neighbours after a file was read; what the file says then wins.
    virtual void OnAuthored() {}
    /// After the stored fields of another one were copied into this one, before any other hook.
    virtual void OnCopied(const Component&) {}

private:
    friend class Activation;
    friend class FrameLoop;
    friend class Pass;
    friend class Routines;
    friend class SceneObject;
    friend class TreeCopy;

    void DrawGui()
    {
        if (beforeGui)
            beforeGui();
        OnGui();
    }

    static constexpr uint32_t never = UINT32_MAX;
    uint32_t runsFromPass = never; ///< The first pass over all components that it takes part in.
    bool enabled = true;
    bool isObjectActive = false;
    bool isCreateCalled = false;
    bool isCreated = false;
    bool isToldEnabled = false;
    bool isEnableDone = false;
    bool isStarted = false;
    bool isWaitingForStart = false;
    bool isDying = false; ///< Its destruction was asked for.
    bool isGoing = false; ///< Its last hooks are running.
    RoutineRun* routines = nullptr;

    DESCRIBE(Component, EngineObject, (enabled),
        ((void(bool))Enabled, (void(std::string_view))StopRoutine, StopRoutines))
};

template<class T>
uint32_t TypeAccess::Hooks()
{
    uint32_t hooks = 0;
#define HAS_HOOK(hook, function)                                                                             \
    if (!std::is_same_v<decltype(&T::function), decltype(&Component::function)>)                             \
        hooks |= static_cast<uint32_t>(Hook::hook);
    HAS_HOOK(Create, OnCreate)
    HAS_HOOK(Enable, OnEnable)
    HAS_HOOK(Start, OnStart)
    HAS_HOOK(PhysicsStep, OnPhysicsStep)
    HAS_HOOK(Frame, OnFrame)
    HAS_HOOK(AfterFrame, OnAfterFrame)
    HAS_HOOK(Disable, OnDisable)
    HAS_HOOK(Destroy, OnDestroy)
    HAS_HOOK(Gui, OnGui)
    HAS_HOOK(Contact, OnContactEnter)
    HAS_HOOK(Contact, OnContactStay)
    HAS_HOOK(Contact, OnContactExit)
    HAS_HOOK(Trigger, OnTriggerEnter)
    HAS_HOOK(Trigger, OnTriggerStay)
    HAS_HOOK(Trigger, OnTriggerExit)
    HAS_HOOK(Deactivated, OnDeactivated)
    HAS_HOOK(Authored, OnAuthored)
    HAS_HOOK(App, OnAppFocus)
    HAS_HOOK(App, OnAppPause)
    HAS_HOOK(App, OnAppQuit)
#undef HAS_HOOK
    return hooks;
}

}

#include "engine/core/SceneObject.h"
#include "engine/types/BoundEvent.h"
