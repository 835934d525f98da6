/*
 * Puts a mission's actings on a sheet as text, one at a time, with a line for each action that is
 * told. Events of the actings controller reach the listener, which hands the acting to the sheet;
 * the sheet fills its lines, and they raise their texts. The ready flag joins both sides: it is
 * set when an acting is over, and Continue then sends the sheet out and asks the controller for
 * the next. A command shows the changes of goal and energy on the same sheet.
 */
#include "game/stories/actings/StoryMissionActingDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/actings/ActingsListener.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

TransitionManager* StoryMissionActionDisplayer::Transition() const { return Get<TransitionManager>(); }

void StoryMissionActionDisplayer::Display(
    StoryMission* mission, std::shared_ptr<StoryMissionAction> action, std::string actionTextFormat)
{
    displayingStoryMission = mission;
    displayingAction = std::move(action);
    displayingActionTextFormat = std::move(actionTextFormat);
    // Comes last, since Description reads the fields set above.
    onDescriptionChanged.Raise(Description());
}

std::string StoryMissionActionDisplayer::Description() const
{
    if (!displayingAction || !displayingStoryMission)
        return {};
    const std::string text =
        displayingAction->GetDescriptionFor(displayingStoryMission.Get(), formatTextParams);
    return StoryTextFormatter::Format(
        displayingActionTextFormat.empty() ? text : Strings::Format(displayingActionTextFormat, text), false);
}

void StoryMissionActionDisplayer::Continue()
{
    if (TransitionManager* transition = Transition())
        transition->TransitionIn(true);
}

void StoryMissionActionDisplayer::ResponseToLanguage(LocalizationLanguageTypes)
{
    // The action and mission are kept so that the text can be built anew; a disabled line has none
    // and stays silent.
    if (displayingAction)
        onDescriptionChanged.Raise(Description());
}

void StoryMissionActionDisplayer::OnDisable()
{
    LanguageChangeAwareBehavior::OnDisable();
    displayingStoryMission = nullptr;
    displayingAction = nullptr;
    displayingActionTextFormat.clear();
}

TransitionManager* StoryMissionActingDisplayer::Transition() const { return Get<TransitionManager>(); }

bool StoryMissionActingDisplayer::ReadyToContinue() const
{
    return BoolBehaviour::Get(readyToContinue, false);
}

void StoryMissionActingDisplayer::ReadyToContinue(bool value)
{
    BoolBehaviour::Set(readyToContinue.Get(), value);
}

void StoryMissionActingDisplayer::DisplayStory(
    StoryMission* mission, std::shared_ptr<StoryMissionActing> acting)
{
    displayingMission = mission;
    displayingActing = std::move(acting);
    ReadyToContinue(false);
    // Hurry belongs to one acting; left set, it would make OnFrame skip the waits of the next one
    // too.
    isHurried = goesOnWhenReady = false;
    onStoryChanged.Raise(mission && displayingActing ? displayingActing->FormatStory(mission) : "");
    // The list is emptied first, so that the loop below writes its new lines from index 0.
    for (const StoryMissionActionDisplayer* line : std::exchange(actionDisplayers, {}))
        if (line)
            Discard(line->object);
    toldActions = 0;
    // Lines are written ahead, but not brought in yet. Of three Normal actions of which one can't
    // be done, two get lines, at 0 and 1, while toldActions stays 0.
    if (mission && displayingActing)
        for (const auto& action : displayingActing->keyObjectiveActions)
            if (action && action->doMethod == StoryMissionAction::DoMethod::Normal &&
                action->CanDoTo(mission))
                WriteLine(actionDisplayers.size(), action);
    UpdateActionsRoot();
}

void StoryMissionActingDisplayer::DisplayAction(
    StoryMission* mission, const std::shared_ptr<StoryMissionAction>& action)
{
    displayingMission = mission;
    ReadyToContinue(false);
    // Once something new is told, an earlier press no longer counts and the player must press
    // again; isHurried stays, so waits are still skipped.
    goesOnWhenReady = false;
    // Overwrites the next line written ahead, so that the lines follow the order in which actions
    // are really completed. With two lines, a third action gets index 2, the size of the list, and
    // WriteLine tries to spawn one more.
    if (StoryMissionActionDisplayer* line = action && mission ? WriteLine(toldActions, action) : nullptr) {
        // Counted only when there is a line, which keeps toldActions within the list that Continue
        // indexes by it.
        ++toldActions;
        if (TransitionManager* transition = line->Transition())
            transition->TransitionIn(isHurried);
    }
    UpdateActionsRoot();
}

// Gives null where there is no such line and none could be spawned. Only the index just past the
// end adds a line. Callers set displayingMission first, as the line is given that one.
StoryMissionActionDisplayer* StoryMissionActingDisplayer::WriteLine(
    size_t index, const std::shared_ptr<StoryMissionAction>& action)
{
    if (index == actionDisplayers.size() && actionDisplayerSpawner)
        if (const auto added = actionDisplayerSpawner->Spawn<StoryMissionActionDisplayer>())
            actionDisplayers.push_back(added);
    StoryMissionActionDisplayer* line =
        index < actionDisplayers.size() ? actionDisplayers[index].Get() : nullptr;
    const StoryMissionActingDesign* design = displayingActing ? displayingActing->Design() : nullptr;
    if (line)
        line->Display(displayingMission, action,
            StoryTextFormatter::GetActingBranchTextFormat(design ? &design->storyNumberLocker : nullptr));
    return line;
}

void StoryMissionActingDisplayer::UpdateActionsRoot() const
{
    if (actionsRootTransition)
        actionsRootTransition->IsStateIn(!actionDisplayers.empty());
}

// When the acting is ready, this leaves it for the next. Before that, if skipWaitByContinue is set
// and the sheet is in or coming in, it hurries: the lines told so far are brought in, and OnFrame
// does the rest.
void StoryMissionActingDisplayer::Continue()
{
    TransitionManager* transition = Transition();
    if (ReadyToContinue()) {
        // Cleared before the controller goes on, or an acting that it started at once would be
        // lost.
        displayingActing = nullptr;
        if (transition)
            transition->TransitionOut();
        if (displayingMission)
            displayingMission->ActingsController()->ContinueToNextActing();
        ReadyToContinue(false);
        isHurried = goesOnWhenReady = false;
    }
    if (skipWaitByContinue && transition && transition->IsInOrTransitionIn()) {
        isHurried = goesOnWhenReady = true;
        transition->TransitionIn(true);
        for (size_t i = 0; i < toldActions; ++i)
            if (actionDisplayers[i])
                actionDisplayers[i]->Continue();
    }
}

void StoryMissionActingDisplayer::OnFrame()
{
    // Comes first, so that a press made too early takes effect in the first frame in which the
    // acting is ready.
    if (goesOnWhenReady && ReadyToContinue())
        Continue();
    else if (isHurried && displayingMission)
        displayingMission->ActingsController()->SkipWait(); // Each action has waits of its own.
}

/// Tells the actings of its mission on a sheet.
class StoryMissionActingsDisplayer : public ActingsListener
{
public:
    Ref<StoryMissionActingDisplayer> actingDisplayer;
    Ref<BoolBehaviour> displayCompleted;

    void ClearResults()
    {
        if (TransitionManager* sheet = actingDisplayer ? actingDisplayer->Transition() : nullptr)
            sheet->TransitionOut(true);
        SetDisplayCompleted(false);
    }
    void SetDisplayCompleted(bool value) { BoolBehaviour::Set(displayCompleted.Get(), value); }

    void OnDisable() override
    {
        ActingsListener::OnDisable();
        ClearResults();
    }

private:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        ActingsListener::OnActorChanged(previous);
        if (EnabledAndActive() && Actor())
            ClearResults();
    }

    void OnStarted(Controller*, const Controller::PlayList&) override { ClearResults(); }
    void OnActingStarted(Controller* controller, const Controller::Acting& acting) override
    {
        Show(true);
        actingDisplayer->DisplayStory(controller->MyMission(), acting);
    }
    void OnActionCompleted(
        Controller* controller, const Controller::Action& action, const GameEntityAction::Result&) override
    {
        // The same kind as in DisplayStory, so actions of other kinds take up no line.
        if (action->doMethod == StoryMissionAction::DoMethod::Normal)
            actingDisplayer->DisplayAction(controller->MyMission(), action);
    }
    void OnActingCompleted(Controller*, const Controller::Acting&) override
    {
        actingDisplayer->ReadyToContinue(true);
    }
    void OnCompleted(Controller* controller, const Controller::PlayList& playList) override
    {
        Show(false);
        SetDisplayCompleted(true);
        if (playList.theme == Controller::ActingsTheme::MissionComplete)
            RemoveActionEventListenersFor(controller->MyMission());
    }

    void Show(bool isShown) const
    {
        if (TransitionManager* sheet = actingDisplayer->Transition())
            sheet->Transit(isShown);
    }

    DESCRIBE(StoryMissionActingsDisplayer, ActingsListener, (actingDisplayer, displayCompleted),
        (ClearResults, SetDisplayCompleted))
};

/// Toolbox: Tells on the sheet of the actings how the last win has changed his goal and his energy.
class DisplayStoryPointsChangeActingCommand : public RoutineCommandBehavior
{
public:
    /// A text waits until the scene has really changed its number.
    struct WaitPointsChangeSettings
    {
        bool enabled = true;
        // In seconds and for each text, so two may wait 30 in all; after it, the text is told even
        // if the number hasn't changed.
        float timeOut = 15;

        DESCRIBE(WaitPointsChangeSettings, void, (enabled, timeOut))
    };

    Ref<StoryMissionActingDisplayer> actingDisplayer;
    WaitPointsChangeSettings waitPointsChangeSettings;
    float duration = 3; ///< Until the player may go on.

private:
    Routine RoutineCommand() override
    {
        const GameMissionController* controller = GameMissionController::Instance();
        Story* story = TempGameData::CurrentStory();
        const auto play = story->PlayRecordStorage().LastRecord();
        if (!actingDisplayer || !controller || !controller->Win() || !play)
            co_return;
        // Both are read before the first wait. If energy goes from 5 to 4 while the goal is told,
        // the second text finds 4 instead of 5 and comes at once; read only then, 4 would equal 4
        // and it would wait for the time-out.
        const int goal = story->Points().Goal(), energy = story->Points().Energy();
        const Ref<StoryMission> mission = controller->CurrentMission();
        co_await DisplayPointsChangeActing(
            play->FormatGoalChangeText(true), goal, StoryPointsType::Goal, mission);
        co_await DisplayPointsChangeActing(
            play->FormatEnergyChangeText(), energy, StoryPointsType::Energy, mission);
    }

    Routine DisplayPointsChangeActing(
        std::string text, int pointsOnStart, StoryPointsType type, Ref<StoryMission> mission)
    {
        if (text.empty())
            co_return;
        const float deadline = Time::Now() + waitPointsChangeSettings.timeOut;
        co_await While([&] {
            return waitPointsChangeSettings.enabled && Time::Now() < deadline &&
                TempGameData::CurrentStory()->Points().GetByType(type) == pointsOnStart;
        });

        // It has no actions, so DisplayStory writes no lines, and no design, so no branch either.
        const auto acting = std::make_shared<StoryMissionActing>();
        acting->storyFormat = LocalizedText(text);
        actingDisplayer->DisplayStory(mission, acting);
        const Ref<TransitionManager> sheet = actingDisplayer->Transition();
        if (sheet)
            co_await sheet->TransitionInRoutine();
        // Counted from when the sheet has come in. A press doesn't shorten it, but goesOnWhenReady
        // can keep that press until the flag is set.
        co_await Seconds(duration);
        actingDisplayer->ReadyToContinue(true);
        // Holds the energy text back until the goal text has left the sheet that they share.
        // Without a transition, it ends at once.
        co_await While([&] { return sheet && !sheet->IsStateOut(); });
    }

    DESCRIBE(DisplayStoryPointsChangeActingCommand, RoutineCommandBehavior,
        (actingDisplayer, waitPointsChangeSettings, duration))
};

}
