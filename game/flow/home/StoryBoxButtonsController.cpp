/*
 * Keeps the focus of a menu of story boxes and plays what has newly happened to their stories.
 * OnStart wires the buttons and preselects one. After that the focus follows the selection in a
 * poll on each frame, while the menu's coming and going transitions start and stop the cutscene
 * routine. Choosing arrives through the buttons' Chosen event, which the confirm button can also
 * lead to. The playing flag ties these together: while it is set, the poll does not let the
 * selection take the focus.
 */
#include "game/flow/home/StoryBoxButtonsController.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/ui/buttons/GenericButton.h"
#include "framework/ui/menus/TreeTransitionElement.h"

namespace game {

// A story counts as new while its look lags behind its state; this and the next test pick the
// stories for the cutscenes.
static bool IsNewlyCompleted(Story& story) { return story.IsCompleted() && !story.LooksCompleted(); }

static bool IsNewlyUnlocked(Story& story) { return story.IsUnlocked() && !story.LooksUnlocked(); }

// Orders stories so that the greatest is the best to begin at: unlocked before locked, then higher
// priority, then later play. The level number is negated so that the lower one wins: of levels 3
// and 5, -3 is greater than -5. On a full tie the name that sorts first wins, which keeps the
// choice independent of button order.
static bool FitsLess(Story& a, Story& b)
{
    const auto rank = [](Story& story) {
        return std::tuple(
            story.IsUnlocked(), story.Settings().Priority(), story.LastPlayDateTime(), -story.LevelNumber());
    };
    return rank(a) != rank(b) ? rank(a) < rank(b) : a.Name() > b.Name();
}

const std::vector<Ref<StoryBoxButton>>& StoryBoxButtonsController::ChildButtons()
{
    return childButtonsGetter.GetComponentsInChildren(
        buttonsRoot ? static_cast<Component*>(buttonsRoot) : this);
}

void StoryBoxButtonsController::FocusedButton(StoryBoxButton* value)
{
    // OnFrame calls this on each frame, so without this return the event would be raised again and
    // again for an unchanged focus.
    if (value == focusedButton)
        return;
    if (focusedButton)
        focusedButton->IsFoucesd(false);
    focusedButton = value;
    if (value)
        value->IsFoucesd(true);
    onFocusedStoryBoxChanged.Raise(value ? value->Box() : nullptr);
}

void StoryBoxButtonsController::OnStart()
{
    for (StoryBoxButton* button : ChildButtons()) {
        button->Controller(this);
        button->Chosen.Add(this, &StoryBoxButtonsController::OnChosen);
    }
    if (confirmButton)
        confirmButton->Clicked.Add(this, &StoryBoxButtonsController::OnConfirmed);
    if (!buttonsRoot)
        return;
    // Must stay behind the check above, since Preselect uses buttonsRoot without testing it.
    Preselect();
    if (TransitionManager* menu = buttonsRoot->Transition()) {
        menu->TransitionInStarted.Add(this, &StoryBoxButtonsController::OnMenuComing);
        menu->TransitionOutStarted.Add(this, &StoryBoxButtonsController::OnMenuGoing);
    }
}

void StoryBoxButtonsController::OnFrame()
{
    const Buttons& buttons = ChildButtons();
    const auto selected =
        std::ranges::find_if(buttons, [](StoryBoxButton* button) { return button && button->IsSelected(); });
    if (selected != buttons.end() && !IsPlayingCutscene())
        FocusedButton(*selected);
    else if (IsPlayingCutscene() || !ConfirmButtonEnabled())
        FocusedButton(nullptr);
    BoolBehaviour::Set(syncHasFocusedButton, focusedButton != nullptr);
}

void StoryBoxButtonsController::Preselect()
{
    // A copy, because buttons without a story are struck out here and the getter's own list must
    // keep them.
    Buttons buttons = ChildButtons();
    std::erase_if(buttons, [](StoryBoxButton* button) { return !button->Actor(); });
    if (buttons.size() >= 2)
        buttonsRoot->GotoSelected(std::ranges::max(buttons, [](StoryBoxButton* a, StoryBoxButton* b) {
            return FitsLess(*a->Actor(), *b->Actor());
        })->object);
}

// Lists the buttons whose story passes the test, in child order. If two buttons show the same
// story, the first one stands for it, so its cutscene is not played twice.
auto StoryBoxButtonsController::FirstButtonsOf(bool (*isWanted)(Story&)) -> Buttons
{
    Buttons found;
    for (StoryBoxButton* button : ChildButtons()) {
        Story* story = button ? button->Actor().Get() : nullptr;
        if (story && isWanted(*story) &&
            std::ranges::none_of(found, [story](StoryBoxButton* other) { return other->Actor() == story; }))
            found.push_back(button);
    }
    return found;
}

Routine StoryBoxButtonsController::PlayCutscenes()
{
    // Both lists are taken before any box changes, as the tests depend on looks that the cutscenes
    // may alter. A story that is new in both ways stands in both lists and is completed first.
    const Buttons toComplete = FirstButtonsOf(IsNewlyCompleted), toUnlock = FirstButtonsOf(IsNewlyUnlocked);
    if (toComplete.empty() && toUnlock.empty())
        co_return;
    if (logInfo)
        Log::Info(this, "Play Story Box Cutscenes: {0} to complete, {1} to unlock.", toComplete.size(),
            toUnlock.size());
    IsPlayingCutscene(true);
    FocusedButton(FirstButtonsOf([](Story& story) {
        return IsNewlyCompleted(story) || IsNewlyUnlocked(story);
    }).front());
    co_await Seconds(cutsceneStartDelay);

    for (const bool isCompleting : {true, false})
        for (const Ref<StoryBoxButton>& button : isCompleting ? toComplete : toUnlock) {
            const Ref<StoryBox> box = button ? button->Box() : nullptr;
            if (!box)
                continue;
            isCompleting ? box->CompleteBox() : box->UnlockBox();
            FocusedButton(button);
            // The box is tested again inside the wait, so that a box that goes away midway ends it
            // and the next one gets its turn.
            co_await While([&] {
                return box && !(isCompleting ? box->HasFinishedCompleteBox() : box->HasFinishedUnlockBox());
            });
        }

    co_await Seconds(cutsceneFinishDelay);
    IsPlayingCutscene(false);
    // One press is to open the box that has just untied itself.
    if (EventSystem* events = EventSystem::Current(); events && !toUnlock.empty() && toUnlock.back())
        events->Selected(toUnlock.back()->object);
}

void StoryBoxButtonsController::OnMenuComing(TransitionManager*, bool, TransitionManager::StateTypes)
{
    // The name is the key by which OnMenuGoing stops the routine, so both must use the same one.
    RestartRoutine("PlayCutscenes", PlayCutscenes());
}

void StoryBoxButtonsController::OnMenuGoing(TransitionManager*, bool, TransitionManager::StateTypes)
{
    FocusedButton(nullptr);
    StopRoutine("PlayCutscenes");
}

void StoryBoxButtonsController::OnChosen(StoryBoxButton* button)
{
    // From here on OnConfirmed refuses, so a second press cannot choose again.
    chosenButton = button;
    onStoryChosen.Raise(button->Actor());
    IsPlayingCutscene(true);
}

void StoryBoxButtonsController::OnConfirmed(GenericButton*)
{
    if (!ConfirmButtonEnabled() || !focusedButton || chosenButton)
        return;
    focusedButton->OverrideBoxIsPressing(true);
    focusedButton->Choose();
}

}
