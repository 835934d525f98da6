/*
 * Tells components when the renderers of their object come into a camera's view and when they
 * leave it. Tell runs for each camera and stamps what it sees with the current frame in a list
 * sorted by id; EndFrame, after the last camera, drops entries without that stamp and reports them
 * unseen. Handlers may run arbitrary code, even another camera's drawing, so both work on their
 * own stretch at the end of the shared listeners.
 */
#include "engine/rendering/Sight.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

struct Seen
{
    Ref<Component> component;
    int frame;
};
std::vector<Seen> seen; ///< Oldest component first.
// Who is to be told; a camera that draws while others are told adds its own behind them.
std::vector<Ref<Component>> listeners;
ResetAtStart reset{[] {
    seen.clear();
    listeners.clear();
}};

template<class Call>
void Tell(const Ref<Component>& listener, const Call& call)
{
    // An earlier handler may have destroyed this listener.
    if (!listener)
        return;
    // One handler's exception is logged and the others are still told.
    try {
        call(*CastTo<SightHandler>(listener.Get()));
    } catch (...) {
        Log::CaughtException(listener.Get());
    }
}

bool IsSeen(const SceneObject& object, const View& view)
{
    for (Component* component : object.Components())
        if (const auto* renderer = component->As<Renderer>();
            renderer && renderer->EnabledAndActive() && DrawList::BoxOf(*renderer, view))
            return true;
    return false;
}

// Gives whether it was unseen until now.
bool MarkSeen(const Ref<Component>& component)
{
    // The search needs the order by id, and inserting at the place found keeps it.
    auto place = std::lower_bound(seen.begin(), seen.end(), component,
        [](const Seen& known, const Ref<Component>& wanted) { return known.component.id < wanted.id; });
    const bool isNew = place == seen.end() || place->component.id != component.id;
    if (isNew)
        place = seen.insert(place, {component, 0});
    place->frame = Time::FrameCount();
    return isNew;
}

}

bool Sight::Tell(Camera& camera, const View& view)
{
    static std::vector<Census::Kin> known;
    static std::vector<Component*> found;
    // These buffers are reused between calls. That works with nested calls because found is used
    // up before the first handler runs.
    found.clear();
    Census::All(
        [](Component* component) { return CastTo<SightHandler>(component) != nullptr; }, known, found);
    const size_t first = listeners.size();
    for (Component* component : found)
        if (IsSeen(*component->object, view))
            listeners.emplace_back(component);
    const size_t end = listeners.size();
    for (size_t i = first; i < end; ++i) {
        // A copy, because a nested call can grow the vector and move its elements. For the same
        // reason the loop goes by index up to a fixed end.
        const Ref<Component> listener = listeners[i];
        if (listener && MarkSeen(listener))
            engine::Tell(listener, [](SightHandler& handler) { handler.OnSeen(); });
        // Asked only after OnSeen, which may have switched the component on or destroyed it.
        if (listener && listener->EnabledAndActive())
            engine::Tell(listener, [&](SightHandler& handler) { handler.OnBeforeDrawn(&camera); });
    }
    listeners.resize(first);
    return end > first;
}

void Sight::EndFrame()
{
    const size_t first = listeners.size();
    std::erase_if(seen, [](const Seen& known) {
        // Seen in frame 10, an entry survives the end of 10 and goes at the end of 11 unless a
        // camera stamped it again.
        if (known.frame >= Time::FrameCount())
            return false;
        // Destroyed components and those on inactive objects are dropped without OnUnseen. The
        // handlers run after the erasing, so they can't disturb it.
        if (known.component && known.component->object->ActiveInHierarchy())
            listeners.push_back(known.component);
        return true;
    });
    for (size_t i = first; i < listeners.size(); ++i)
        engine::Tell(Ref<Component>(listeners[i]), [](SightHandler& handler) { handler.OnUnseen(); });
    listeners.resize(first);
}

}
