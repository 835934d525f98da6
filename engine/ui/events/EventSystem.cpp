/*
 * Runs the input module of the current event system at the UiEvents moment of the frame, and holds
 * what the module works with: the list of enabled systems, the selection and the search for the
 * object under a screen point. The module calls back into the selection and the search, and so may
 * handlers while a notification is still going out.
 */
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/ui/canvas/CanvasTree.h"
#include "engine/ui/events/InputModule.h"

namespace engine {

namespace {

// Bounds the loop in Selected, where two handlers that keep passing the selection to each other
// would never let the call return. A request made in the last round is dropped.
constexpr int mostSelections = 32;

const FrameWork work{Moment::UiEvents, [] {
                         const EventSystem* events = EventSystem::Current();
                         InputModule* module = events ? events->Module() : nullptr;
                         if (module && module->EnabledAndActive())
                             module->Process();
                     }};

std::optional<Vec2> CentreOf(SceneObject& object)
{
    if (!object.transform->Type().Is(TypeOf<RectTransform>()))
        return std::nullopt;
    return ScreenRectOf(static_cast<const RectTransform&>(*object.transform)).Center();
}
[[maybe_unused]] const bool isScriptTold = (InputScript::centreOf = CentreOf, true);

}

EventSystem* EventSystem::Current() { return systems.empty() ? nullptr : systems.front(); }

InputModule* EventSystem::Module() const { return Get<InputModule>(); }

void EventSystem::OnEnable()
{
    // The oldest stays the current one, however often others come and go.
    const auto younger = std::find_if(
        systems.begin(), systems.end(), [this](const EventSystem* other) { return other->Id() > Id(); });
    // Goes in front of the first one with a greater id: with 3 and 9 enabled, 5 lands between
    // them.
    systems.insert(younger, this);
}

void EventSystem::OnStart()
{
    if (firstSelected && !selected)
        Selected(firstSelected);
}

void EventSystem::OnDisable()
{
    // Goes first, so that handlers which hear of the release and the deselection still find this
    // system in the list.
    if (InputModule* module = Module())
        module->Deactivate();
    std::erase(systems, this);
}

void EventSystem::Selected(SceneObject* value)
{
    // A handler called from the loop below ends up here. Only the last request is kept, and the
    // outer call takes it up after both notifications, so calls don't nest.
    if (isSelecting) {
        next = value;
        isAskedAgain = true;
        return;
    }
    isSelecting = true;
    for (int i = 0; i < mostSelections; ++i) {
        isAskedAgain = false;
        if (selected.Get() != value) {
            Notifications::Send<DeselectHandler>(selected);
            // Set between the two, so a DeselectHandler that asks still sees the old object and a
            // SelectHandler sees the new one.
            selected = value;
            Notifications::Send<SelectHandler>(selected);
        }
        if (!isAskedAgain)
            break;
        value = next;
    }
    isSelecting = false;
}

const Pointer* EventSystem::Find(int pointer) const
{
    const InputModule* module = Module();
    return module ? module->Find(pointer) : nullptr;
}

bool EventSystem::IsPointerOver(int pointer) const
{
    const Pointer* found = Find(pointer);
    return found && found->entered;
}

SceneObject* EventSystem::At(Vec2 screenPoint)
{
    const std::vector<Canvas*>& canvases = Canvas::InOrder();
    // From the back, as the first hit wins and later canvases go before earlier ones. With three
    // canvases i is 2, 1, 0.
    for (size_t i = canvases.size(); i-- > 0;) {
        Canvas& canvas = *canvases[i];
        const bool isWorld = canvas.DrawnMode() == CanvasMode::World;
        if (isWorld && !canvas.Viewer())
            continue;
        canvas.Place();
        canvas.Tree().Refresh();
        if (const Graphic* hit = canvas.Tree().Hit(canvas.RayAt(screenPoint)))
            return hit->object;
    }
    return nullptr;
}

}
