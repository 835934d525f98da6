/*
 * Turns the hand's page by directional steps at its edges: left from the first card goes back,
 * right from the last goes on. SetupInputs puts a trigger on the buttons of these two cards, and
 * each trigger calls the matching page method. A page change brings new cards, so the triggers are
 * then taken off and placed anew.
 */
#include "engine/ui/events/Notifications.h"
#include "engine/ui/widgets/Button.h"
#include "framework/ui/menus/Selection.h"
#include "game/common/ui/PageNumber.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"

namespace game {

/// Turns the page when the player steps past the first or the last card.
class MissionWishListPageInputByNavInput : public Component
{
    using Self = MissionWishListPageInputByNavInput;

public:
    /// Hears steps in one direction from its object.
    class TargetMoveVectorTrigger : public Component, public MoveHandler
    {
    public:
        Event<> moveHandler;
        Vec2 targetMoveVector{1, 0};

        void OnMove(Vec2 direction) override
        {
            // Compared as a whole, so a diagonal step such as {1, 1} doesn't count as {1, 0}.
            if (direction == targetMoveVector)
                moveHandler.Raise();
        }

        DESCRIBE(TargetMoveVectorTrigger, Component, (targetMoveVector))
    };

    MissionWishList* WishList() const { return MissionWishList::Instance(); }
    PageNumber* Page() const { return WishList() ? WishList()->Page() : nullptr; }
    bool CanChangePageNow() const
    {
        return Page() && Page()->PageCount() > 1 && !WishList()->SelectedMissionElement();
    }

    void SetupInputs()
    {
        // Old triggers go first; otherwise a repeated setup on the same cards would answer one
        // step twice.
        DestroyInputs();
        if (!WishList() || WishList()->MissionElements().empty())
            return;
        // When the page has a single card, both triggers sit on its button and differ only in
        // direction.
        prevPageTrigger = AddTrigger(WishList()->MissionElements().front(), {-1, 0}, &Self::GotoPrevPage);
        nextPageTrigger = AddTrigger(WishList()->MissionElements().back(), {1, 0}, &Self::GotoNextPage);
    }
    void DestroyInputs()
    {
        for (TargetMoveVectorTrigger* trigger : {prevPageTrigger.Get(), nextPageTrigger.Get()})
            if (trigger)
                Destroy(trigger);
    }

    void GotoPrevPage()
    {
        // The check for the first page also keeps the focus in place: without it, a step left
        // there would still jump to the last card.
        if (!CanChangePageNow() || Page()->ValueReachedMin())
            return;
        Page()->GotoPrevPage();
        // The player comes in from the right, so the focus goes to the last card of the earlier
        // page.
        RestartRoutine("SelectLastCard", SelectLastCard());
    }
    void GotoNextPage()
    {
        if (CanChangePageNow())
            Page()->GotoNextPage();
    }

    void OnEnable() override
    {
        SetupInputs();
        // The page is remembered so that OnDisable unsubscribes from the same one, even if the
        // hand is gone by then.
        if ((heard = Page()))
            heard->ValueChanged.Add(this, &Self::OnPageChanged);
    }
    void OnDisable() override
    {
        DestroyInputs();
        if (heard)
            heard->ValueChanged.Remove(this, &Self::OnPageChanged);
    }

private:
    TargetMoveVectorTrigger* AddTrigger(const MissionElement* card, Vec2 direction, void (Self::*turn)())
    {
        if (!card || !card->button)
            return nullptr;
        auto* trigger = card->button->object->Add<TargetMoveVectorTrigger>();
        trigger->targetMoveVector = direction;
        trigger->moveHandler.Add(this, turn);
        return trigger;
    }

    // The hand hears of the page by the event before this one, so its new cards are there.
    void OnPageChanged(IntBehaviour*, int) { SetupInputs(); }

    Routine SelectLastCard()
    {
        co_await FrameEnd();
        // Asked again, since the hand may have been cleared during the wait.
        if (!WishList() || WishList()->MissionElements().empty())
            co_return;
        if (const MissionElement* last = WishList()->MissionElements().back(); last && last->button)
            Select(last->button->object);
    }

    Ref<TargetMoveVectorTrigger> prevPageTrigger, nextPageTrigger;
    Ref<PageNumber> heard;

    DESCRIBE(MissionWishListPageInputByNavInput, Component, (),
        (SetupInputs, DestroyInputs, GotoPrevPage, GotoNextPage, WishList, Page, CanChangePageNow))
};

}
