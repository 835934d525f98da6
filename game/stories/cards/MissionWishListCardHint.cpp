/*
 * Shows a hint at one icon of the card that carries a particular design. The hint waits for the
 * hand to exist and moves in beside its row; after that each frame looks for the card, if none is
 * held, and decides whether the hint is to be seen. Taking a card also points the position
 * constraint at the waypoint which MissionCardWaypoints gives for the chosen kind of points.
 */
#include "engine/core/Constraint.h"
#include "engine/ui/widgets/Button.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/TransitionManager.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

/// Knows where on its card each kind of points is shown.
class MissionCardWaypoints : public Component
{
public:
    struct WaypointByStoryPointsTypes : SerializableDictionary<StoryPointsType, Ref<Transform>>
    {
        DESCRIBE(WaypointByStoryPointsTypes, SerializableDictionary, ())
    };

    WaypointByStoryPointsTypes waypointByStoryPointsTypes;

    Transform* GetWaypointByStoryPointsType(StoryPointsType type) const
    {
        return waypointByStoryPointsTypes.Get(type);
    }

    DESCRIBE(MissionCardWaypoints, Component, (waypointByStoryPointsTypes))
};

/// A bubble that explains one of the points of one particular card.
class MissionWishListCardHint : public Component
{
public:
    ClampRangeInt visibleTimePointsRange{{0, 1}};
    Ref<StoryMissionDesign> targetMissionDesign;
    StoryPointsType constraintIconType = StoryPointsType::Time;
    Ref<PositionConstraint> positionConstraint;
    Ref<TransitionManager> hintTransition;
    bool visibleOnSelfIsActive = true;
    bool visibleOnOtherIsActive = false;

    MissionElement* TargetMissionElement() const { return targetMissionElement; }
    void TargetMissionElement(MissionElement* card)
    {
        // The card is stored even when there is no constraint to move. The same card again changes
        // nothing, so the waypoint is looked up once per change.
        if (std::exchange(targetMissionElement, card) == card || !positionConstraint)
            return;
        // No card, or one of another design, leaves the constraint's source empty instead of
        // following a wrong icon.
        const MissionCardWaypoints* icons = card && card->StoryMissionDesign() == targetMissionDesign
            ? card->Get<MissionCardWaypoints>().Get()
            : nullptr;
        // One source is made on first use and then reused, so changing cards doesn't pile up
        // sources.
        if (positionConstraint->sources.empty())
            positionConstraint->sources.emplace_back();
        positionConstraint->sources.front().transform =
            icons ? icons->GetWaypointByStoryPointsType(constraintIconType) : nullptr;
    }

    void OnStart() override { StartRoutine("JoinHand", JoinHand()); }
    void OnFrame() override
    {
        const MissionWishList* hand = MissionWishList::Instance();
        if (hand && hasSetAsMissionWishlistChild)
            FindCard(*hand);
        if (hintTransition)
            hintTransition->IsStateIn(hand && IsWanted(*hand));
    }

private:
    Routine JoinHand()
    {
        if (positionConstraint)
            positionConstraint->Enabled(true);
        // The hint can start before the hand exists, and there is nothing to join until then.
        co_await While([] { return !MissionWishList::Instance(); });
        if (const RectTransform* row = MissionWishList::Instance()->elementsParentTransform) {
            // It becomes the row's sibling, not its child, so the row's layout doesn't count it
            // among the placeholders.
            object->SetParent(row->Parent());
            transform->LocalScale(Vec3::One);
            hasSetAsMissionWishlistChild = true;
        }
    }

    void FindCard(const MissionWishList& hand)
    {
        // An empty hand or a story time outside the range drops the card, which also hides the
        // hint.
        if (hand.MissionElements().empty() ||
            !visibleTimePointsRange.Contains(TempGameData::CurrentStory()->Points().Time()))
            return TargetMissionElement(nullptr);
        // The first match wins; while a card is held, the loop changes nothing.
        for (MissionElement* card : hand.MissionElements())
            if (!targetMissionElement && card && card->StoryMissionDesign() == targetMissionDesign)
                TargetMissionElement(card);
    }

    bool IsWanted(const MissionWishList& hand) const
    {
        const MissionElement* card = targetMissionElement;
        // Once any card is selected, or while none is active, no hint is shown, whichever card it
        // belongs to.
        if (!card || !card->button || !card->button->Interactable() || hand.SelectedMissionElement() ||
            !hand.ActiveMissionElement())
            return false;
        // With the default flags the hint shows only while its own card is the active one.
        return hand.ActiveMissionElement() == card ? visibleOnSelfIsActive : visibleOnOtherIsActive;
    }

    bool hasSetAsMissionWishlistChild = false;
    Ref<MissionElement> targetMissionElement;

    DESCRIBE(MissionWishListCardHint, Component,
        (visibleTimePointsRange, targetMissionDesign, constraintIconType, positionConstraint, hintTransition,
            visibleOnSelfIsActive, visibleOnOtherIsActive),
        ((void(MissionElement*))TargetMissionElement))
};

}
