/*
 * Switches objects and components on and off, starts them and ends their life, calling their hooks
 * in a fixed order. Flags are set for a whole tree before the first hook runs, so hooks see the
 * new state everywhere; `Tell` then compares what a component was last told with what holds now.
 * Components with hooks for start or frames queue up for `StartWaiting`, which lets them join the
 * passes. Destroying ends a life at once, but the memory stays until `Free`, so pointers held by
 * running code outlast the hooks. The lists below are shared by all calls, so everything here
 * belongs on one thread.
 */
#include "engine/frame/Activation.h"
#include "engine/core/SceneData.h"
#include "engine/core/Transform.h"
#include "engine/data/Asset.h"
#include "engine/frame/Pass.h"
#include "engine/frame/Routines.h"
#include "engine/system/Reset.h"
#include <cassert>

namespace engine {

namespace {

// One stack for all walks, inner ones on top, so that switching things allocates nothing.
std::vector<SceneObject*> walk;
std::vector<Component*> starting;
// The round being started, apart from `starting`, to which hooks may add meanwhile.
std::vector<Component*> startRound;
std::vector<Ref<EngineObject>> doomed;
// Their life has ended, and `Free` deletes them. Each gets here once, guarded by `isGoing`.
std::vector<EngineObject*> gone;

// A component with none of these hooks never queues for a start.
constexpr uint32_t frameHooks =
    uint32_t(Hook::Start) | uint32_t(Hook::PhysicsStep) | uint32_t(Hook::Frame) | uint32_t(Hook::AfterFrame);
constexpr int mostStartRounds = 100;

// Hooks may add and remove components of the object that is being gone through.
template<class Visit>
void EachComponent(SceneObject& object, const Visit& visit)
{
    // If a hook at place 2 removes component 0, the rest move down and place 2 holds another one.
    // Going on would skip it. Additions at the end need no new beginning, as the size is read each
    // time.
    const std::vector<Component*>& components = object.Components();
    for (size_t i = 0; i < components.size(); ++i) {
        Component* component = components[i];
        visit(*component);
        if (i >= components.size() || components[i] != component)
            i = size_t(-1); // The list has changed: begin again, as `visit` passes over those it has told.
    }
}

// `DestroyAtFrameEnd` marks only the object it is given, so those above must be asked too.
bool IsDoomed(const SceneObject* object)
{
    for (; object; object = object->Parent())
        if (object->IsDying())
            return true;
    return false;
}

}

// Must follow every change to what `EnabledAndActive` depends on, as the passes go by the number
// written here.
void Activation::Refresh(Component& component)
{
    component.runsFromPass = component.EnabledAndActive() ? Pass::Next() : Component::never;
}

void Activation::Mark(SceneObject& object, bool isActive)
{
    isActive = isActive && object.active && !object.isGoing;
    // A child depends only on its parent and itself, so nothing below can differ when this object
    // doesn't.
    if (object.isActiveInHierarchy == isActive)
        return;
    object.isActiveInHierarchy = isActive;
    for (Component* component : object.components) {
        component->isObjectActive = isActive;
        Refresh(*component);
    }
    // Parents go before their children, so their hooks are called first. No hook runs during
    // marking, which keeps the child lists steady.
    walk.push_back(&object);
    for (SceneObject* child : object.children)
        Mark(*child, isActive);
}

void Activation::Update(std::span<SceneObject* const> objects)
{
    const size_t begin = walk.size();
    for (SceneObject* object : objects)
        Mark(*object, object->scene && (!object->parent || object->parent->isActiveInHierarchy));
    const size_t end = walk.size();
    // By index, because a hook may start a walk of its own, which can move the list's memory. It
    // cuts the list back to its own beginning, so this part stays whole.
    for (size_t i = begin; i < end; ++i)
        Visit(*walk[i]);
    walk.resize(begin);
}

void Activation::Visit(SceneObject& object)
{
    // A hook in `Create` has switched its own object. The outer call goes on to `Tell` with the
    // flags as they are by then, so nothing is lost by leaving.
    if (object.isBeginning)
        return;
    if (object.isActiveInHierarchy) {
        object.isBeginning = true;
        // All components are created before `Tell` enables them, so OnEnable can rely on its
        // neighbours. One that a hook adds meanwhile is created and told at once by `Added`.
        EachComponent(object, Create);
        object.isBeginning = false;
    }
    EachComponent(object, Tell);
    // Asks again each time, since a hook may switch the object back on; the rest then must not be
    // told that it is off.
    for (size_t i = 0; i < object.components.size() && !object.isActiveInHierarchy; ++i) {
        Component& component = *object.components[i];
        Routines::StopAll(component);
        if (component.isCreated && component.Type().Has(Hook::Deactivated))
            Guarded(component, [](Component& self) { self.OnDeactivated(); });
    }
}

void Activation::Create(Component& component)
{
    if (component.isCreateCalled)
        return;
    // Set before the hook, so that it can't be called twice; `isCreated` follows after it, so that
    // switching the component inside OnCreate doesn't yet reach OnEnable.
    component.isCreateCalled = true;
    if (component.Type().Has(Hook::Create))
        Guarded(component, [](Component& self) { self.OnCreate(); });
    component.isCreated = true;
}

void Activation::Tell(Component& component)
{
    const bool isOn = component.isCreated && component.EnabledAndActive();
    assert(!isOn || component.object->isActiveInHierarchy);
    if (component.isToldEnabled == isOn)
        return;
    // Noted before the hook, which may switch the component again and come back here.
    component.isToldEnabled = isOn;
    const TypeInfo& type = component.Type();
    if (!isOn) {
        component.isEnableDone = false;
        if (type.Has(Hook::Disable))
            Guarded(component, [](Component& self) { self.OnDisable(); });
        return;
    }
    if (!component.isStarted && !component.isWaitingForStart && type.hooks & frameHooks) {
        component.isWaitingForStart = true;
        starting.push_back(&component);
    }
    if (type.Has(Hook::Enable))
        Guarded(component, [](Component& self) { self.OnEnable(); });
    // If OnEnable disables its own component, the inner call has already told it so and cleared
    // `isToldEnabled`. Plain `true` would be wrong then.
    component.isEnableDone = component.isToldEnabled;
}

void Activation::EnabledChanged(Component& component)
{
    Refresh(component);
    // While the object is beginning, `Visit` tells the component later, once its neighbours are
    // created too.
    if (component.isCreated && !component.object->isBeginning)
        Tell(component);
}

void Activation::Added(Component& component)
{
    component.isObjectActive = component.object->isActiveInHierarchy;
    Refresh(component);
    // In an inactive object even OnCreate waits, until `Visit` finds the object active.
    if (!component.isObjectActive)
        return;
    Create(component);
    Tell(component);
}

void Activation::StartWaiting()
{
    for (int round = 0; !starting.empty(); ++round) {
        if (round == mostStartRounds) {
            Log::Error(starting.front(),
                "components keep making others that want to start; the rest waits for the next frame");
            return;
        }
        // `startRound` is empty here, so this also empties `starting` for the next round. The
        // order below holds only within a round: what a hook adds comes later, however low its
        // `runOrder`.
        startRound.swap(starting);
        std::sort(startRound.begin(), startRound.end(), [](const Component* a, const Component* b) {
            return std::pair(a->Type().runOrder, a->Id()) < std::pair(b->Type().runOrder, b->Id());
        });
        for (Component* component : startRound) {
            component->isWaitingForStart = false;
            // Not lost: `isStarted` is still false, so the next time it is enabled `Tell` queues
            // it again.
            if (!component->EnabledAndActive() || component->isDying || IsDoomed(component->object))
                continue;
            assert(component->isCreated && component->isToldEnabled);
            component->isStarted = true;
            const TypeInfo& type = component->Type();
            if (type.Has(Hook::Start))
                Guarded(*component, [](Component& self) { self.OnStart(); });
            // OnStart may have destroyed it; the memory is still there to ask. Otherwise it joins
            // even if it has just been disabled, because this happens only once: from then on
            // `runsFromPass` alone switches it.
            if (!component->IsAlive())
                continue;
            if (type.Has(Hook::PhysicsStep))
                Passes::physicsStep.Join(*component);
            if (type.Has(Hook::Frame))
                Passes::frame.Join(*component);
            if (type.Has(Hook::AfterFrame))
                Passes::afterFrame.Join(*component);
        }
        startRound.clear();
    }
}

void Activation::DestroyAtFrameEnd(EngineObject& thing)
{
    if (auto* object = thing.As<SceneObject>()) {
        // Keeps it from being queued twice. Until the queue is worked off it stays active, but
        // `StartWaiting` no longer starts it.
        if (std::exchange(object->isDying, true))
            return;
    } else if (auto* component = thing.As<Component>()) {
        if (std::exchange(component->isDying, true))
            return;
    }
    doomed.push_back(&thing);
}

void Activation::DestroyNow(EngineObject& thing)
{
    if (!thing.IsAlive())
        return;
    if (auto* object = thing.As<SceneObject>())
        DestroyTrees({object});
    else if (auto* component = thing.As<Component>())
        Begone(*component);
    else if (auto* asset = thing.As<Asset>()) {
        Assets::End(*asset);
    }
}

// First nothing of the trees is active any more, then all is disabled, then all is destroyed; what hooks
// still make below goes the same way.
void Activation::DestroyTrees(std::vector<SceneObject*> roots)
{
    const size_t begin = walk.size();
    auto collect = [](SceneObject& object, const auto& self) -> void {
        if (object.isGoing)
            return;
        object.isGoing = object.isDying = true;
        object.isActiveInHierarchy = false;
        for (Component* component : object.components) {
            component->isObjectActive = false;
            Refresh(*component);
        }
        walk.push_back(&object);
        for (SceneObject* child : object.children)
            self(*child, self);
    };
    for (SceneObject* root : roots)
        collect(*root, collect);

    // Each turn takes one batch, from `done` to `end`. Children that hooks have added are
    // collected behind it for the next turn; `isGoing` keeps out those already in.
    size_t done = begin;
    while (done < walk.size()) {
        const size_t end = walk.size();
        for (size_t i = done; i < end; ++i) {
            EachComponent(*walk[i], Tell);
            for (Component* component : walk[i]->components)
                Routines::StopAll(*component);
        }
        for (size_t i = done; i < end; ++i) {
            SceneObject& object = *walk[i];
            // The first component goes last, so the hooks of the others still find it.
            BegoneAll(object, 1);
            BegoneAll(object, 0);
        }
        for (size_t i = done; i < end; ++i)
            for (size_t child = 0; child < walk[i]->children.size(); ++child)
                collect(*walk[i]->children[child], collect);
        done = end;
    }

    for (size_t i = begin; i < walk.size(); ++i) {
        SceneObject& object = *walk[i];
        BegoneAll(object, 0); // What the last hooks of its neighbours added.
        if (object.scene)
            Census::RemoveTag(object, object.tag);
        // Not only the roots: hooks may have moved others out of their tree, which doesn't save them.
        if (!object.parent || !object.parent->isGoing)
            std::erase(object.Siblings(), &object);
        ObjectMaker::EndLife(object);
        gone.push_back(&object);
    }
    walk.resize(begin);
}

// One whose last hook destroys its own object stays in the list until that hook has returned.
void Activation::BegoneAll(SceneObject& object, size_t first)
{
    // `Begone` takes the component out of the list, so the next one moves to place `i`, which
    // therefore stays.
    for (size_t i = first; i < object.components.size();)
        if (object.components[i]->isGoing)
            ++i;
        else
            Begone(*object.components[i]);
}

void Activation::Begone(Component& component)
{
    if (component.isGoing)
        return;
    component.isGoing = component.isDying = true;
    component.isObjectActive = false;
    Refresh(component);
    // With the object's flag cleared this calls OnDisable, if the component was told it was on,
    // and so before OnDestroy.
    Tell(component);
    Routines::StopAll(component);
    const TypeInfo& type = component.Type();
    if (component.object->scene && type.Has(Hook::Destroy))
        Guarded(component, [](Component& self) { self.OnDestroy(); });
    Routines::CancelCalls(component);
    if (component.object->scene)
        Census::Remove(component);
    // Only now, so that OnDestroy still finds the component in its object.
    std::erase(component.object->components, &component);
    ObjectMaker::EndLife(component);
    gone.push_back(&component);
}

void Activation::DestroyWaiting()
{
    // Hooks may queue more meanwhile. The size is read each time, so those go in the same run.
    for (size_t i = 0; i < doomed.size(); ++i)
        if (EngineObject* thing = doomed[i])
            DestroyNow(*thing);
    doomed.clear();
    Free();
}

// Must not be called from a hook: `walk`, `startRound` and the callers hold bare pointers to what
// is deleted here.
void Activation::Free()
{
    if (!gone.empty())
        Passes::Purge();
    // Has to ask the dead themselves, so it comes before they are deleted.
    std::erase_if(starting, [](Component* component) { return !component->IsAlive(); });
    // Deleting may end the life of what only the dead held, so more can arrive meanwhile.
    while (!gone.empty()) {
        EngineObject* thing = gone.back();
        // Taken off first, as deleting may add others at the end.
        gone.pop_back();
        assert(!thing->IsAlive());
        delete thing;
    }
    Assets::FreeEnded();
}

}
