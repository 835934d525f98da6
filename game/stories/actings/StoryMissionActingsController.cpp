/*
 * Runs the actings of a mission as one named routine: PlayActings goes through the list,
 * PlayActing through the actions of one acting, and PlayAction does a single deed and records it.
 * Events mark the start and end of each of these levels. The player's requests are plain flags,
 * which WaitUnless lowers as a wait begins and then watches. FinishMissionCompleteActings uses the
 * record of done actions to find what is left to do.
 */
#include "game/stories/actings/StoryMissionActingsController.h"
#include "framework/wiring/time/Tweener.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

using DoMethod = StoryMissionAction::DoMethod;

bool HasAction(const StoryMissionActing& acting, DoMethod method)
{
    return std::ranges::any_of(acting.keyObjectiveActions,
        [method](const auto& action) { return action && action->doMethod == method; });
}

}

StoryMission* StoryMissionActingsController::MyMission() const { return Get<StoryMission>(); }

std::vector<Ref<GameEntity>> StoryMissionActingsController::Made() const
{
    std::vector<Ref<GameEntity>> made;
    for (const Action& action : doneActions)
        std::ranges::copy(action->LastResult().newGameEntities, std::back_inserter(made));
    return made;
}

void StoryMissionActingsController::PlayMissionStartActings()
{
    Play({ActingsTheme::MissionStart, MyMission() ? MyMission()->startActings : StoryMission::Actings()});
}

void StoryMissionActingsController::PlayMissionCompleteActings()
{
    // Without a mission, after giving up or once finished, the list stays empty. It is played even
    // so, and Started and Completed are still raised.
    PlayList playList{ActingsTheme::MissionComplete, {}};
    if (const StoryMission* mission = MyMission(); mission && !mission->HasGivenUp() && !hasFinishedMission) {
        if (addBaseStoryBeforeEndActings)
            playList.actings.emplace_back(std::make_shared<StoryMissionActing>())->storyFormat =
                mission->storyFormat;
        std::ranges::copy(mission->endActings, std::back_inserter(playList.actings));
    }
    Play(std::move(playList));
}

void StoryMissionActingsController::FinishMissionCompleteActings()
{
    StoryMission* mission = MyMission();
    if (!mission || mission->HasGivenUp() || std::exchange(hasFinishedMission, true))
        return;
    StopPlaying();
    // Loops over a copy, so a deed that changed the mission's list couldn't upset it.
    for (const Acting& acting : StoryMission::Actings(mission->endActings))
        if (acting)
            for (const Action& action : acting->keyObjectiveActions)
                if (action && std::ranges::count(doneActions, action) == 0 && action->CanDoTo(mission))
                    action->DoFromAfar(mission);
    GameEntityStorage::MarkInactiveRoomsDirty(); // The house may be saved in this very frame.
    Completed.Raise(this, {ActingsTheme::MissionComplete, {}});
    onCompleted.Raise();
}

void StoryMissionActingsController::Play(PlayList playList)
{
    std::erase(playList.actings, nullptr);
    // Nulls had to go first, as this loop and PlayActing dereference the actings. The flag is
    // raised on the shared acting itself, so it stays set after this playing.
    for (const Acting& acting : playList.actings)
        acting->IgnoreStoryText |= ignoreActingStoryText;
    StopPlaying();
    // Set before the routine starts, since an empty list gives it nothing to wait for and its end
    // clears the flag.
    isPlaying = true;
    StartRoutine("PlayActings", PlayActings(std::move(playList)));
}

void StoryMissionActingsController::StopPlaying()
{
    StopRoutine("PlayActings");
    isPlaying = false;
}

void StoryMissionActingsController::SkipWait()
{
    if (!std::exchange(waitSkipped, true))
        Log::Info(this, "Wait skipped");
}

Routine StoryMissionActingsController::PlayActings(PlayList playList)
{
    Started.Raise(this, playList);
    if (!playList.actings.empty())
        co_await Seconds(firstActingDelay);
    for (const Acting& acting : playList.actings)
        co_await PlayActing(acting);
    isPlaying = false;
    Completed.Raise(this, playList);
    onCompleted.Raise();
}

Routine StoryMissionActingsController::PlayActing(Acting acting)
{
    ActingStarted.Raise(this, acting);
    const bool isTold = HasAction(*acting, DoMethod::Normal);
    const bool isShown = isTold || HasAction(*acting, DoMethod::Silent);
    co_await WaitUnless(
        &StoryMissionActingsController::waitSkipped, isShown ? actingDoActionsDelay : actingNoActionDelay);

    // A copy, since the routine sleeps between actions. Whether one can be done is asked only at
    // its turn, as an earlier deed may have made the prop that it needs.
    const std::vector<Action> actions = acting->keyObjectiveActions;
    Action last;
    for (size_t i = 0; i < actions.size(); ++i)
        if (actions[i] && actions[i]->CanDoTo(MyMission())) {
            last = actions[i];
            co_await PlayAction(last, i + 1 == actions.size() ? lastActionInterval : actionsInterval);
        }
    // Hurried deeds were done without going to their rooms, so the room of the last one is shown
    // now.
    if (last && waitSkipped)
        co_await last->ShowOutcome(MyMission());

    ActingCompleted.Raise(this, acting);
    // A request to continue counts only once this wait has begun, because WaitUnless lowers the
    // flag first.
    if (isTold)
        co_await WaitUnless(&StoryMissionActingsController::actingContinued, continueActingTimeOut);
    if (isShown)
        co_await Seconds(actingsInterval);
}

Routine StoryMissionActingsController::PlayAction(Action action, float intervalAfter)
{
    const bool isShown = action->doMethod != DoMethod::Instant;
    ActionStarted.Raise(this, action);
    if (isShown && !waitSkipped)
        co_await Seconds(actionDoDelay);
    if (waitSkipped)
        action->DoFromAfar(MyMission()); // Whoever is in a hurry sees only what came of it all.
    else
        co_await action->DoAction(MyMission());
    // Recorded before the event, so that its listeners already find the new props in Made.
    doneActions.push_back(action);
    ActionCompleted.Raise(this, action, action->LastResult());
    if (isShown)
        co_await WaitUnless(&StoryMissionActingsController::waitSkipped, intervalAfter);
}

Routine StoryMissionActingsController::WaitUnless(bool StoryMissionActingsController::*request, float seconds)
{
    // Requests from before the wait are dropped here. Time is added after each NextFrame: with
    // frames of 0.25 seconds, elapsed reads 0, 0.25, 0.5 and so on.
    this->*request = false;
    for (double elapsed = 0; !HavePassed(elapsed, seconds) && !(this->*request); elapsed += Time::Delta())
        co_await NextFrame();
}

}
