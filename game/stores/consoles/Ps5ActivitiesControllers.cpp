// What keeps the console's activities up to date, at home and in a story, and opens the one that the player
// launches there.
#include "game/flow/GameDirector.h"
#include "game/flow/GameResources.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/stores/consoles/PS5NetworkProxy.h"
#include "game/stores/consoles/Ps5ActivitiesByStory.h"
#include "game/stories/Story.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

// Set only at the very end of DoInitializeAllActivities, so a run that does not get that far is
// begun anew by the next home scene. Being static, it outlasts the controller of any one scene.
static bool hasInitializedAllActivities = false;
static const ResetAtStart forgetTheActivities{[] { hasInitializedAllActivities = false; }};

// Both controllers hear of launches through this base. Whether the intent came before the scene or
// during it, the id is read from the proxy and ends in Launch, where the derived class either
// clears the stored id or leaves it for the next scene.
class Ps5ActivitiesControllerBase : public Component
{
public:
    bool logInfo = false;
    /// Seconds between two posts; the console's server loses those that come faster.
    float activitiesInterval = 1;

protected:
    // Called only with an id that is not empty. It may run inside OnStart, through
    // ListenToLaunches, so whatever an override reads must be set before that call.
    virtual void Launch(const std::string& activityId) = 0;

    /// Also to the one that came before this scene.
    void ListenToLaunches()
    {
        PS5NetworkProxy::LaunchActivityGameIntentNotified.Add(
            this, &Ps5ActivitiesControllerBase::HandleLaunchActivityGameIntentNotifed);
        // Subscribing alone would miss an intent that was raised while no controller was
        // listening; the proxy still holds its id.
        CheckLastLaunchActivityGameIntent();
    }
    void StopListeningToLaunches()
    {
        PS5NetworkProxy::LaunchActivityGameIntentNotified.Remove(
            this, &Ps5ActivitiesControllerBase::HandleLaunchActivityGameIntentNotifed);
    }

private:
    void HandleLaunchActivityGameIntentNotifed(const std::string& activityId)
    {
        if (logInfo)
            Log::Info(this, "HandleLaunchActivityGameIntentNotifed: activity id = {0}", activityId);
        // The argument serves only the log. The id is read again from the proxy, so an intent that
        // has been cleared meanwhile is not launched.
        CheckLastLaunchActivityGameIntent();
    }
    void CheckLastLaunchActivityGameIntent()
    {
        // A copy, not a reference: Launch may clear the proxy's id and still use this text
        // afterwards.
        const std::string id = PS5NetworkProxy::LastLaunchActivityIntentActivityId();
        if (logInfo)
            Log::Info(this, "CheckLastLaunchActivityGameIntent: last launch activity id = {0}", id);
        if (!id.empty())
            Launch(id);
    }

    DESCRIBE(Ps5ActivitiesControllerBase, Component, (logInfo, activitiesInterval))
};

/// Tells the console of all stories, once in a run, and opens the story of a launched activity.
class Ps5ActivitiesControllerInHome : public Ps5ActivitiesControllerBase
{
public:
    std::vector<Ref<Ps5ActivitiesByStory>> allPs5ActivitiesByStories;

    void OnStart() override
    {
        // May call Launch at once, which disables this component; the Enabled() test below then
        // keeps the initialisation from starting while the scene is being left.
        ListenToLaunches();
        if (hasInitializedAllActivities) {
            if (logInfo)
                Log::Info(this, "hasInitializedAllActivities, FullChangeAllActivitiesAvailability.");
            // On later visits one post of the availability is enough, as stories may have been
            // unlocked or completed since; the slow sequence with its pauses is not repeated.
            FullChangeAllActivitiesAvailability();
        } else if (Enabled()) {
            RestartRoutine("DoInitializeAllActivities", DoInitializeAllActivities());
        }
    }
    void OnDestroy() override { StopListeningToLaunches(); }

private:
    Routine DoInitializeAllActivities()
    {
        if (logInfo)
            Log::Info(this, "DoInitializeAllActivities started");
        // Nothing is posted before the proxy reports UDS as started; the check is repeated once a
        // frame, without a time limit.
        while (!PS5NetworkProxy::Instance()->UDSHasStarted()) {
            if (logInfo)
                Log::Info(this, "Waiting UDS started");
            co_await NextFrame();
        }
        if (logInfo)
            Log::Info(this, "Terminate");
        PS5NetworkProxy::Instance()->PostStandardEventActivityTerminate();
        co_await Seconds(activitiesInterval);
        FullChangeAllActivitiesAvailability();
        co_await Seconds(activitiesInterval);
        // With an interval of 1 and three assets, the terminate event goes out at 0 s, the
        // availability at 1 s, the assets follow at 2, 3 and 4 s, and the flag is set at 5 s. An
        // empty entry is skipped without a pause.
        for (size_t i = 0; i < allPs5ActivitiesByStories.size(); ++i) {
            if (!allPs5ActivitiesByStories[i])
                continue;
            if (logInfo)
                Log::Info(this, "{0} update progress activity by last story.", allPs5ActivitiesByStories[i]);
            // False, because at home no time point is being played.
            allPs5ActivitiesByStories[i]->UpdateProgressActivityByLastStory(false);
            co_await Seconds(activitiesInterval);
        }
        hasInitializedAllActivities = true;
        if (logInfo)
            Log::Info(this, "DoInitializeAllActivities finished");
    }

    void FullChangeAllActivitiesAvailability() const
    {
        // Each asset is handed the same two lists, so that a single post in Full mode covers them
        // all and needs no pauses in between.
        Ps5ActivitiesByStory::Ids available, unavailable;
        for (const Ref<Ps5ActivitiesByStory>& activities : allPs5ActivitiesByStories)
            if (activities)
                activities->FillAvailabilityChangeLists(available, unavailable);
        if (logInfo)
            Log::Info(this, "FullChangeAllActivitiesAvailability: available = {0}, unavailable = {1}",
                available, unavailable);
        PS5NetworkProxy::Instance()->PostStandardEventActivityAvailabilityChange(
            PS5NetworkProxy::ActivityAvailabilityChangeMode::Full, available, unavailable);
    }

    Story* FindStoryFor(const std::string& activityId) const
    {
        // The first asset with a fitting story wins, so the order of the list decides where two
        // would accept the same id.
        for (const Ref<Ps5ActivitiesByStory>& activities : allPs5ActivitiesByStories)
            if (Story* story = activities ? activities->FindStoryCanLaunchActivity(activityId) : nullptr) {
                if (logInfo)
                    Log::Info(this, "Found story {0} to launch last intent activity {1}", *story, activityId);
                return story;
            }
        return nullptr;
    }

    void Launch(const std::string& activityId) override
    {
        // Cleared before the search, so an id that fits no story is dropped instead of being tried
        // again at every later check.
        PS5NetworkProxy::ClearLastLaunchActivityIntentActivityId();
        Story* story = FindStoryFor(activityId);
        if (!story) {
            if (logInfo)
                Log::Info(this, "Failed to find story to launch activity {0}", activityId);
            return;
        }
        if (logInfo)
            Log::Info(this, "Goto scene of story {0} to launch activity {1}", *story, activityId);
        // From here on the scene is being left, and a second intent must not start another load.
        StopListeningToLaunches();
        // The current story and the scene to preload must both be set before Preloader is loaded,
        // since that scene is told nothing else.
        story->SetAsCurrent();
        PreloaderSceneController::SetPreloadSceneNameForStory(story);
        Scenes::Load("Preloader");
        // Also tells OnStart, if the launch came from there, not to begin the initialisation.
        Enabled(false);
    }

    DESCRIBE(Ps5ActivitiesControllerInHome, Ps5ActivitiesControllerBase, (allPs5ActivitiesByStories))
};

/// Tells the console how the story goes on, and leaves for home when another activity is launched.
class Ps5ActivitiesControllerInGame : public Ps5ActivitiesControllerBase
{
public:
    // May be null; the instance methods check for that before they post.
    static Ps5ActivitiesByStory* ActivitiesByStory()
    {
        return GameResources::Shared(&GameResources::ps5ActivitiesByStory);
    }

    void OnStart() override
    {
        activities = ActivitiesByStory();
        story = TempGameData::CurrentStory();
        // Must come before ListenToLaunches: it sets freeModeActivityStarted, by which Launch
        // tells which activity is the current one.
        StartActivity();
        ListenToLaunches();
        StartRoutine("ListenToDirector", ListenToDirector());
    }
    void OnDestroy() override
    {
        StopListeningToLaunches();
        // At the end of the program the proxy may have gone first, and no new one can be made.
        if (!activities || !GlobalNullableSingletonBehaviour<PS5NetworkProxy>::Instance())
            return;
        if (freeModeActivityStarted) {
            if (logInfo)
                Log::Info(this, "{0} end free mode activity", activities);
            activities->EndFreeModeActivity();
        } else {
            if (logInfo)
                Log::Info(this, "{0} UpdateProgressActivity but not set inProgressTimeTask", activities);
            // The story is being left, so its progress is posted once more without marking a time
            // point as in progress.
            activities->UpdateProgressActivity(story, false);
        }
    }

private:
    void StartActivity()
    {
        if (!activities)
            return Log::Warning(this, "ActivitiesByStory is null!");
        // Decided once and kept for the whole scene. A story that is completed while being played
        // still counts as progress, so its ending is posted and OnDestroy closes the same kind of
        // activity that was started here.
        freeModeActivityStarted = story->IsCompleted();
        if (freeModeActivityStarted) {
            if (logInfo)
                Log::Info(this, "{0} start free mode activity", activities);
            activities->StartFreeModeActivity();
        } else {
            if (logInfo)
                Log::Info(this, "{0} update progress activity for story {1}", activities, story);
            activities->UpdateProgressActivity(story, true);
        }
    }

    Routine ListenToDirector()
    {
        // The director may not exist yet when this component starts, so the subscription waits for
        // it.
        co_await While([] { return !GameDirector::Instance(); });
        GameDirector::Instance()->FiniteStateMachine().StateChange.Add(
            this, &Ps5ActivitiesControllerInGame::OnDirectorStateChanged);
    }

    // The two numbers are ignored and the state is asked of the director. Ending posts progress
    // and then availability; Continue posts progress only after a win in an uncompleted story;
    // other states, and free mode, post nothing.
    void OnDirectorStateChanged(int, int)
    {
        if (freeModeActivityStarted || !activities)
            return;
        const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
        const GameMissionController* missions = GameMissionController::Instance();
        if (phase == GameDirectorStateType::Ending) {
            if (logInfo)
                Log::Info(this,
                    "Director enters Ending state. Update progress activity and delta change activities "
                    "availability.");
            RestartRoutine("UpdateAtEnding", UpdateAtEnding());
        } else if (phase == GameDirectorStateType::Continue && !story->IsCompleted() && missions &&
            missions->Win()) {
            if (logInfo)
                Log::Info(this,
                    "Director enters Continue state while mission win and story not completed. Update "
                    "progress "
                    "activity");
            activities->UpdateProgressActivity(story, true);
        }
    }

    // A routine, because the two posts must lie activitiesInterval seconds apart.
    Routine UpdateAtEnding()
    {
        activities->UpdateProgressActivity(story, true);
        co_await Seconds(activitiesInterval);
        activities->DeltaChangeActivitiesAvailability();
    }

    /// The id of another activity stays, for the controller at home to find.
    void Launch(const std::string& activityId) override
    {
        if (activities) {
            // With the default names, in an uncompleted story "progress_" is the current activity
            // and its launch is merely cleared, while "open_" differs, so the player is taken home
            // with that id still stored. Without an asset there is nothing to compare and every
            // launch leads home.
            const std::string& current = freeModeActivityStarted ? activities->FreeModeActivityName()
                                                                 : activities->ProgressActivityName();
            Log::Info(this, "Current activity = {0}, target activity = {1}, same = {2}", current, activityId,
                current == activityId);
            if (current == activityId) // Or home would send him straight back when he leaves.
                return PS5NetworkProxy::ClearLastLaunchActivityIntentActivityId();
        }
        if (logInfo)
            Log::Info(this, "BackToHomeToLaunchIntentActivity");
        StopListeningToLaunches();
        // Done before the load is requested, while this scene's mission controller can still be
        // reached; there may be none.
        if (GameMissionController* missions = GameMissionController::Instance())
            missions->KeepWin();
        PreloaderSceneController::SetPreloadSceneNameToHome();
        Scenes::Load("Preloader");
    }

    // Kept from the start: when the scene goes, its resources may go first.
    Ref<Ps5ActivitiesByStory> activities;
    // Held from the start, so that OnDestroy reports the story this scene began with, whichever is
    // current by then.
    Ref<Story> story;
    bool freeModeActivityStarted = false;

    DESCRIBE(Ps5ActivitiesControllerInGame, Ps5ActivitiesControllerBase, ())
};

}
