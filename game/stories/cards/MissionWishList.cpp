/*
 * Deals the current story's mission designs as a hand of cards, one page at a time, and passes the
 * chosen one to the mission controller. GenerateElements picks the list and sets the range of the
 * page number; GenerateCurrentPageElements then rebuilds the cards of that page, and runs again
 * when the page number changes while the hand is enabled. A chosen card leaves the row and flies
 * to the slot, while the others stay. Active and selected are separate states with one card at
 * most in each, and OnFrame copies both into behaviours.
 */
#include "game/stories/cards/MissionWishList.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/widgets/Button.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/ui/buttons/GenericButton.h"
#include "framework/ui/menus/KeepChildSelectablesSelected.h"
#include "framework/wiring/commands/TransitionCommandBase.h"
#include "game/common/ui/PageNumber.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

MissionWishList* MissionWishList::Instance() { return StoryGameUiLocator::MissionWishList(); }

void MissionWishList::OnCreate()
{
    cardsLayout =
        elementsParentTransform ? elementsParentTransform->Get<HorizontalGroup>() : Ref<HorizontalGroup>();
    // The spacing set in the scene is kept as the upper limit, because FitSpacing overwrites the
    // layout's own value.
    if (cardsLayout)
        defaultCardsLayoutSpacing = cardsLayout->Spacing();
}

void MissionWishList::OnEnable()
{
    ActiveMissionElement(nullptr);
    SelectedMissionElement(nullptr);
    if (pageNumber)
        pageNumber->ValueAsFloatChanged.Add(this, &MissionWishList::OnPageChanged);
}

void MissionWishList::OnDisable()
{
    SelectedMissionElement(nullptr);
    if (pageNumber)
        pageNumber->ValueAsFloatChanged.Remove(this, &MissionWishList::OnPageChanged);
}

void MissionWishList::OnFrame()
{
    BoolBehaviour::Set(hasActiveElement.Get(), activeElement != nullptr);
    BoolBehaviour::Set(hasSelectedElement.Get(), selectedElement != nullptr);
}

void MissionWishList::GenerateElements()
{
    // Turning back to the first page must not deal the old cards once more.
    std::vector<Ref<StoryMissionDesign>> previous = std::exchange(currentDesigns, {});
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    const bool hasComeBack = preparer && preparer->HasWithdrawn() && !previous.empty();
    StoryMissionDesignStorage* deck = StoryMissionDesignStorage::OfCurrentStory();
    // Without a withdrawal the cards come from the deck, and without a deck the hand is empty.
    auto offered = hasComeBack ? std::move(previous)
        : deck                 ? deck->GetCurrentStoryMissionDesigns()
                               : StoryMissionDesignStorage::Designs();
    if (pageNumber) {
        pageNumber->MinValue(0);
        // The index of the last page: with six to a page, six designs give 5 / 6 = 0 and seven
        // give 1. An empty offer gives 0, and the divisor is held at 1 or more so that it can't be
        // zero.
        pageNumber->MaxValue(
            std::max(static_cast<int>(offered.size()) - 1, 0) / std::max(maxElementsCount, 1));
        pageNumber->Value(0);
    }
    currentDesigns = std::move(offered);
    GenerateCurrentPageElements();
    SelectedMissionElement(nullptr);
    for (MissionElement* card : missionElements)
        card->BuffShowEnabled(true);
    // A lone card becomes active at once. This holds for a fresh deal only; turning to a page with
    // one card leaves none active.
    if (missionElements.size() == 1)
        ActiveMissionElement(missionElements.front());
}

void MissionWishList::OnPageChanged(NumberBehaviour*, float)
{
    if (!currentDesigns.empty())
        GenerateCurrentPageElements();
}

void MissionWishList::GenerateCurrentPageElements()
{
    // Done while the old cards still exist, so that none of them stays behind as the active one.
    ActiveMissionElement(nullptr);
    ClearMissionElement();
    // With six to a page and eight designs, page 1 starts at 6 and deals 6 and 7; the second
    // condition ends a short page.
    const int first = pageNumber ? pageNumber->Value() * maxElementsCount : 0;
    for (int i = first; i < first + maxElementsCount && i < std::ssize(currentDesigns); ++i)
        Deal(currentDesigns[i]);
    FitSpacing();
    BoolBehaviour::Set(hasCardModifiedByEnergy.Get(),
        std::ranges::any_of(
            missionElements, [](const MissionElement* card) { return card->IsModifiedByEnergy(); }));
    if (object->ActiveInHierarchy())
        RestartRoutine("TiltAfterLayout", TiltAfterLayout());
}

void MissionWishList::Deal(StoryMissionDesign* design)
{
    // A null design is skipped, so a page can hold fewer cards than its share of designs.
    if (!design || !MissionElementTemplate || !MissionElementTemplate->Get<MissionElement>())
        return;
    SceneObject* row = elementsParentTransform ? elementsParentTransform->object : object;
    MissionElement* card = Instantiate(MissionElementTemplate, row)->Get<MissionElement>();
    card->StoryMissionDesign(design);
    if (MissionElementPlaceHolder)
        card->PlaceHolder(Instantiate(MissionElementPlaceHolder, row)->transform);
    // The size is read before the card is added, so with an interval of 0.1 the first three wait
    // 0, 0.1 and 0.2.
    card->Enter(dealInterval * static_cast<float>(missionElements.size()));
    missionElements.push_back(card);
}

void MissionWishList::FitSpacing()
{
    const RectTransform* place =
        MissionElementPlaceHolder ? MissionElementPlaceHolder->Get<RectTransform>().Get() : nullptr;
    if (!cardsLayout || !place)
        return;
    const auto count = static_cast<float>(missionElements.size());
    const float freeWidth = elementsParentTransform->Size().x - place->SizeDelta().x * count;
    // Cards too wide for the row overlap: six of 200 in a row of 1000 leave -200, shared by five
    // gaps, so -40 each. Where there is room, the default is the limit. One card or none has no
    // gap to divide by.
    cardsLayout->Spacing(
        count > 1 ? std::min(defaultCardsLayoutSpacing, freeWidth / (count - 1)) : defaultCardsLayoutSpacing);
}

Routine MissionWishList::TiltAfterLayout()
{
    // The aim is measured from the placeholders, whose positions are settled only after the layout
    // has run.
    co_await FrameEnd();
    SetElementSelectedRotation();
}

void MissionWishList::SetElementSelectedRotation()
{
    for (MissionElement* card : missionElements)
        if (card && card->PlaceHolder() && elementsAimTarget) {
            const Vec3 aim = elementsAimTarget->Position() - card->PlaceHolder()->Position();
            // Measured from straight up: a target right above gives 0, one equally far up and to
            // the right gives minus an eighth of a turn. The strength then scales the lean.
            card->SetSelectedRotateAngle(
                std::atan2(-aim.x, aim.y) / Radians * elementSelectedRotationStrength);
        }
}

void MissionWishList::ClearMissionElement()
{
    for (const MissionElement* card : std::exchange(missionElements, {})) {
        // The placeholder is the card's sibling in the row, not its child, so it must be discarded
        // by itself.
        if (card && card->PlaceHolder())
            Discard(card->PlaceHolder()->object);
        if (card)
            Discard(card->object);
    }
    // The chosen card has left missionElements, so the loop above doesn't reach it.
    if (MissionSlot && MissionSlot->object->ChildCount() > 0)
        Discard(MissionSlot->object->Child(0));
    BoolBehaviour::Set(hasCardModifiedByEnergy.Get(), false);
}

void MissionWishList::ActiveMissionElement(MissionElement* value)
{
    activeElement = value;
    // The size is read again at each step, so the loop stays in bounds even if a card's reaction
    // changes the list.
    for (size_t i = 0; i < missionElements.size(); ++i)
        if (MissionElement* card = missionElements[i]; card && card != value)
            card->IsActiveElement(false);
    // Last, so that no other card is put on top of it.
    if (value && std::ranges::count(missionElements, activeElement))
        value->IsActiveElement(true);
}

void MissionWishList::SelectedMissionElement(MissionElement* value)
{
    // The field changes before either card is told, and choosing the same card again tells nobody.
    MissionElement* previous = std::exchange(selectedElement, value);
    if (previous == value)
        return;
    if (previous)
        previous->IsSelectedElement(false);
    if (value)
        value->IsSelectedElement(true);
}

void MissionWishList::SelectActiveElement()
{
    if (activeElement)
        SelectElement(activeElement);
    else
        Log::Warning(this, "ActiveMissionElement is null. Cannot SelectActiveElement");
}

void MissionWishList::SelectElement(MissionElement* card)
{
    // Set before OnSelect, so that listeners already find the new selection. A null card clears
    // it, yet the event is still raised.
    SelectedMissionElement(card);
    OnSelect.Raise();
    if (GameMissionController* controller = GameMissionController::Instance();
        controller && card && card->StoryMissionDesign())
        controller->SetupStoryMissionDesign(card->StoryMissionDesign());
    // The erase counts what it removed, so a card that has already left the hand doesn't start a
    // second flight.
    if (card && MissionSlot && std::erase(missionElements, Ref(card)))
        StartRoutine("FlyToSlot", FlyToSlot(card));
}

Routine MissionWishList::FlyToSlot(Ref<MissionElement> card)
{
    if (card->button)
        card->button->Interactable(false);
    if (KeepChildSelectablesSelected* keeper = Get<KeepChildSelectablesSelected>())
        keeper->Enabled(false);
    if (EventSystem* events = EventSystem::Current())
        events->Selected(nullptr);
    card->Detach();
    co_await card->MoveElementTo(MissionSlot);
    OnSetupPerformanceFinish.Raise();
}

void MissionWishList::SetElementsInteractable(bool interactable)
{
    for (const MissionElement* card : missionElements)
        if (card && card->button)
            card->button->Interactable(interactable);
}

void MissionWishList::DisplayCardsBuffPerformance()
{
    for (size_t i = 0; i < missionElements.size(); ++i)
        if (missionElements[i])
            missionElements[i]->DisplayBuffPerformance();
}

void MissionWishList::PopEnergyBuff()
{
    if (!energyBuffPopupTemplate)
        return;
    for (size_t i = 0; i < missionElements.size(); ++i)
        if (const MissionElement* card = missionElements[i]; card && card->IsModifiedByEnergy())
            PopEnergyBuffAt(
                (card->buffPopupTarget ? card->buffPopupTarget.Get() : card->transform)->Position());
}

void MissionWishList::PopEnergyBuffAt(Vec3 target)
{
    const Vec3 start = (buffPopupStartPoint ? buffPopupStartPoint.Get() : transform)->Position();
    SceneObject* bubble = Instantiate(energyBuffPopupTemplate, start, Quat(), object);
    const float lifetime = popUpStayTime + popUpMoveTime;
    Destroy(bubble, lifetime);
    TransitionCommandBase* show = bubble->Get<TransitionCommandBase>();
    // The wait fills what the fades leave: a life of 2 seconds with fades of 0.3 each waits 1.4,
    // so the bubble has faded out when it is destroyed.
    if (const WidgetTransitionManager* fade = bubble->Get<WidgetTransitionManager>(); fade && show)
        show->InAndOutWaitTime(lifetime - fade->DurationIn() - fade->DurationOut());
    StartRoutine("FlyBubble", FlyBubble(bubble->transform, target));
}

Routine MissionWishList::FlyBubble(Ref<Transform> bubble, Vec3 target)
{
    const Vec3 start = bubble->Position();
    co_await Seconds(popUpStayTime);
    Tweener flight(0, 1, popUpMoveTime, easeType);
    // The timed Destroy falls at about the end of the flight, so the bubble may be gone after any
    // wait.
    while (bubble && !flight.IsCompleted()) {
        flight.TimeElapsed(flight.TimeElapsed() + Time::Delta());
        // Unclamped, so that an easing which overshoots 1 can carry the bubble past its target.
        bubble->Position(LerpUnclamped(start, target, flight.Value()));
        co_await NextFrame();
    }
}

}
