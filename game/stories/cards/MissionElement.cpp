/*
 * Runs one card of the hand, from its design and state to its flight into a slot. A new design is
 * handed to the agents among the card's children, which show it. SetAsActive and SetAsSelected
 * only ask the hand, while the setters of the two flags write the state itself. In the row the
 * card follows a placeholder; Detach gives that up and lifts the card onto the canvas, and
 * MoveElementTo flies it to a waypoint. A separate component at the end previews how the active
 * card, if played first, would change the goal points of another.
 */
#include "game/stories/cards/MissionElement.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/Button.h"
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

void MissionElement::StoryMissionDesign(game::StoryMissionDesign* value)
{
    // Setting the same design again does not redraw. After a change inside the design,
    // UpdateDisplay has to be called.
    if (std::exchange(storyMissionDesign, value) != value)
        UpdateDisplay();
}

bool MissionElement::IsModifiedByEnergy() const
{
    return storyMissionDesign && storyMissionDesign->GoalPointsOffset() != 0;
}

void MissionElement::UpdateDisplay()
{
    IAgent<game::StoryMissionDesign>::SetActorToChildren(object, storyMissionDesign, true);
}

void MissionElement::OnStart()
{
    // Looks at the flag only once, so BuffShowEnabled must be set before the card starts for this
    // command to run.
    if (initBuffShowCommand && buffShowEnabled)
        initBuffShowCommand->Execute();
}

void MissionElement::DisplayBuffPerformance()
{
    if (buffShowCommand)
        buffShowCommand->Execute();
}

bool MissionElement::IsActiveElement() const { return BoolBehaviour::Get(isActiveElement, false); }

void MissionElement::IsActiveElement(bool value)
{
    BoolBehaviour::Set(isActiveElement.Get(), value);
    // Must follow the line above, as it reads the flag just written.
    UpdateSiblingIndexByIsActive();
}

bool MissionElement::IsSelectedElement() const { return BoolBehaviour::Get(isSelectedElement, false); }

void MissionElement::IsSelectedElement(bool value) { BoolBehaviour::Set(isSelectedElement.Get(), value); }

void MissionElement::SetAsActive()
{
    if (MissionWishList* hand = MissionWishList::Instance())
        hand->ActiveMissionElement(this);
}

void MissionElement::SetAsSelected()
{
    if (MissionWishList* hand = MissionWishList::Instance())
        hand->SelectElement(this);
}

void MissionElement::PlaceHolder(Transform* value)
{
    placeHolder = value;
    // Keeps the follower on the same target as the stored placeholder, so the placeholder should
    // be changed only through this setter.
    if (CopyTransformValues* follower = Get<CopyTransformValues>())
        follower->Target(value);
}

void MissionElement::UpdateSiblingIndexByIsActive()
{
    const SceneObject* row = object->Parent();
    // Acts only while card and placeholder share a parent. In a row of ten children the active
    // card goes to index 9, the last; when it is no longer active it goes back to the index of its
    // placeholder.
    if (placeHolder && row && placeHolder->object->Parent() == row)
        object->SiblingIndex(IsActiveElement() ? row->ChildCount() - 1 : placeHolder->object->SiblingIndex());
}

void MissionElement::SetSelectedRotateAngle(float angle)
{
    if (selectedRotateWidget)
        selectedRotateWidget->InEulerAngles({0, 0, angle});
}

void MissionElement::Enter(float delay)
{
    if (!dealTransition)
        return;
    // The delay has to be set before the transition starts.
    dealTransition->DelayIn(delay);
    dealTransition->TransitionIn();
}

void MissionElement::Detach()
{
    // The card leaves the row before its placeholder is destroyed. With the placeholder cleared at
    // the end, UpdateSiblingIndexByIsActive no longer moves the card.
    if (const Canvas* canvas = Canvas::Above(*object))
        object->SetParent(canvas->object);
    if (placeHolder)
        Destroy(placeHolder->object);
    PlaceHolder(nullptr);
}

Routine MissionElement::MoveElementTo(Ref<Transform> waypoint)
{
    if (!waypoint)
        co_return;
    // The window may be dragged meanwhile: on its canvas, the way to the slot stays the way.
    const Ref<Transform> table = transform->Parent();
    // Without a parent, places stay in world coordinates.
    const auto onTable = [&table](Vec3 place) { return table ? table->PointToLocal(place) : place; };
    const Vec3 from = onTable(transform->Position());
    const float way = Distance(from, onTable(waypoint->Position()));
    const Vec3 fromScale = transform->LocalScale(), toScale = waypoint->LocalScale();
    constexpr float longest = 2; // The canvas of a narrow window is many times as high as wide.
    // Time is distance over speed, at most 2 seconds. With moveSpeed 1, a way of 500 takes 0.5
    // seconds, and one of 5000 takes 2 instead of 5. A speed of 0 or less gives a time of 0 and
    // avoids the division.
    Tweener flight(0, 1, moveSpeed > 0 ? std::min(way / (moveSpeed * 1000), longest) : 0, easeType);
    // Raised before the first step, so that listeners can run alongside the flight.
    OnElementMove.Raise(flight.time);
    while (!flight.IsCompleted()) {
        co_await NextFrame();
        flight.TimeElapsed(flight.TimeElapsed() + Time::Delta());
        // The start is fixed in the parent's space, while the waypoint is converted anew each
        // frame, so the card still lands on a slot that moves.
        const Vec3 place = Lerp(from, onTable(waypoint->Position()), flight.Value());
        transform->Position(table ? table->PointToWorld(place) : place);
        transform->LocalScale(Lerp(fromScale, toScale, flight.Value()));
    }
    object->SetParent(waypoint);
}

/// Works out how much more or less its chore would win if the card that the player is looking at came first.
class MissionCardNumberPreviewBySelected : public Component
{
public:
    Ref<IntBehaviour> goalOffsetBySelected;

    void OnFrame() override
    {
        const MissionElement* card = Get<MissionElement>();
        if (goalOffsetBySelected && card && card->StoryMissionDesign())
            goalOffsetBySelected->Value(GoalOffset(*card));
    }

private:
    static int GoalOffset(const MissionElement& card)
    {
        const MissionWishList* hand = MissionWishList::Instance();
        const MissionElement* active = hand ? hand->ActiveMissionElement() : nullptr;
        // The active card itself gets no preview, because it cannot come before itself.
        const StoryMissionDesign* first = active && active != &card ? active->StoryMissionDesign() : nullptr;
        const StoryMissionDesign* own = card.StoryMissionDesign();
        // The offset is 0 when the first card leaves the energy as it is, or when this card is not
        // of the goal kind. The own design is not null here, as OnFrame has tested it.
        if (!first || first->energyPoints == 0 || own->EventType() != StoryMissionDesignEventType::Goal)
            return 0;
        // Goal points at the later energy, less those of now. If they would be 12 then and are 9
        // now, the offset is 3; a negative result means that the card would win less.
        return StoryMissionDesignSettings::Instance().GetGoalPointsModifiedByEnergyPoints(
                   own->baseGoalPoints, EnergyAfter(*first)) -
            own->FinalGoalPoints();
    }

    static int EnergyAfter(const StoryMissionDesign& design)
    {
        Story* story = TempGameData::CurrentStory();
        const StoryGlobalSettings* rules = StoryGlobalSettings::Instance();
        const int time = story->Points().Time() + design.difficulty;
        const int ceiling =
            rules->GetMaxEnergyPoints(story->Clock().TimePointsToProgress(static_cast<float>(time)));
        // The maximum belongs to the time when the first card is done. Energy 8 plus 5 with a
        // maximum of 10 gives 10; energy 2 less 5 with a minimum of 0 gives 0. The minimum is
        // applied last, so it wins if the two conflict.
        return std::max(
            std::min(story->Points().Energy() + design.energyPoints, ceiling), rules->MinEnergyPoints());
    }

    DESCRIBE(MissionCardNumberPreviewBySelected, Component, (goalOffsetBySelected))
};

}
