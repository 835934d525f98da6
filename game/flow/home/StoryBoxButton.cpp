/*
 * Ties a button to a story's box: the story goes from the button to the box, and so do focus and
 * pressing, frame by frame. A click leads to Choose, directly or by way of a confirm button, and
 * Choose makes the story current. The click is hooked up on enabling and let go on disabling or
 * after a choice.
 */
#include "game/flow/home/StoryBoxButton.h"
#include "framework/ui/buttons/GenericButton.h"
#include "framework/ui/menus/WidgetStates.h"
#include "game/common/ui/RectMatchWorldBounds.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/home/StoryBoxButtonsController.h"

namespace game {

static void HeadFor(Story* story)
{
    story->SetAsCurrent();
    PreloaderSceneController::SetPreloadSceneNameForStory(story);
}

void StoryBoxButton::Controller(StoryBoxButtonsController* value) { controller = value; }

bool StoryBoxButton::IsSelected() const { return NumberBehaviour::Get(boxButtonInfo.isSelected, 0) > 0; }

bool StoryBoxButton::IsPressing() const { return NumberBehaviour::Get(boxButtonInfo.isPressing, 0) > 0; }

bool StoryBoxButton::ConfirmButtonEnabled() const { return controller && controller->ConfirmButtonEnabled(); }

void StoryBoxButton::Choose()
{
    // Held here because the listeners of Chosen run before the story is used for the last time.
    const Ref<Story> story = Actor();
    if (!story)
        return;
    if (story->IsUnlocked()) {
        Chosen.Raise(this);
        if (storyBox)
            BoolBehaviour::Set(storyBox->hasChosen, true);
        HeadFor(story);
        // Further clicks do nothing until the button is enabled again.
        StopListening();
    } else if (cheatOpenEnabled && ++cheatOpenClickCounter >= cheatOpenClickTimes) {
        // The counter goes up before it is compared, so with the default of 10 the tenth click
        // gets here.
        Log::Info(story, "Cheat open story: {0}", story);
        HeadFor(story);
        Scenes::Load("Preloader");
    }
}

void StoryBoxButton::OverrideBoxIsPressing(bool value)
{
    if (storyBox)
        BoolBehaviour::Set(storyBox->isPressing, value);
}

void StoryBoxButton::OnCreate()
{
    if (storyBox && rectMatchWorldBounds)
        rectMatchWorldBounds->Target(storyBox->transform);
}

void StoryBoxButton::OnEnable()
{
    if (boxButtonInfo.button)
        boxButtonInfo.button->Clicked.Add(this, &StoryBoxButton::OnClicked);
}

void StoryBoxButton::OnFrame()
{
    if (storyBox)
        BoolBehaviour::Set(storyBox->isSelected, IsFoucesd());
    // Runs each frame, so a value that others set through OverrideBoxIsPressing lasts only until
    // the next one.
    OverrideBoxIsPressing(IsPressing());
    // Losing the selection starts the count again, which makes it clicks in a row.
    if (cheatOpenEnabled && !IsSelected())
        cheatOpenClickCounter = 0;
    BoolBehaviour::Set(syncHasChosen, storyBox && BoolBehaviour::Get(storyBox->hasChosen, false));
}

void StoryBoxButton::OnActorChanged(Ref<Story> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    HandOnStory();
}

void StoryBoxButton::HandOnStory()
{
    SetActorToChildren();
    if (storyBox)
        storyBox->Actor(Actor());
}

void StoryBoxButton::OnClicked(GenericButton*)
{
    // With the confirm button enabled, a click on the box does not choose yet. Without a
    // controller it chooses at once.
    if (!ConfirmButtonEnabled())
        Choose();
}

void StoryBoxButton::StopListening()
{
    if (boxButtonInfo.button)
        boxButtonInfo.button->Clicked.Remove(this, &StoryBoxButton::OnClicked);
}

}
