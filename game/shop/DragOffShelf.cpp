#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/shop/merchandise/MerchandiseAgent.h"

namespace game {

/// Lets the player pull a thing up off the shelf and straight into the room, where letting go puts it down.
/// Along the shelf he scrolls.
class DragOffShelf : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler
{
public:
    using Requires = Classes<ScrollView>;

    void OnBeginDrag(const Pointer& pointer) override
    {
        const SceneObject* hit = EventSystem::At(pointer.pressPosition);
        grabbed = hit ? hit->GetAbove<MerchandiseAgent>() : nullptr;
        isInHand = false;
    }

    void OnDrag(const Pointer& pointer) override
    {
        PropPlacer* placer = PropPlacer::Instance();
        if (!placer)
            return;
        if (grabbed && pointer.position.y > ScreenRectOf(static_cast<RectTransform&>(*transform)).Max().y) {
            Get<ScrollView>()->OnEndDrag(pointer);
            const Ref<MerchandiseAgent> slot = std::exchange(grabbed, nullptr);
            Notifications::Send<ClickHandler>(slot->object, pointer);
            isInHand = placer->IsPreviewing();
        }
        // The mouse leads it by itself.
        if (isInHand && pointer.id != Pointer::mouse)
            placer->MoveToScreenPosition(pointer.position);
    }

    void OnEndDrag(const Pointer& pointer) override
    {
        grabbed = nullptr;
        const bool isOverRoom = !Notifications::Nearest<ClickHandler>(EventSystem::At(pointer.position));
        if (std::exchange(isInHand, false) && isOverRoom)
            StartRoutine("PutDown", PutDown());
    }

private:
    /// As soon as it has come to where he let go.
    static Routine PutDown()
    {
        for (int i = 0; i < 2; ++i)
            co_await NextFrame();
        if (PropPlacer* placer = PropPlacer::Instance(); placer && placer->IsPreviewing())
            placer->Place();
    }

    Ref<MerchandiseAgent> grabbed;
    bool isInHand = false;

    DESCRIBE(DragOffShelf, Component, ())
};

}
