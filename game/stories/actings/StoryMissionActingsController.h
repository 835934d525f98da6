#pragma once
#include "game/missions/actions/GameEntityAction.h"

namespace game {

class StoryMission;
class StoryMissionActing;
class StoryMissionAction;

/// The actings before a mission, or those after it.
struct StoryMissionPlayList
{
    enum class Theme
    {
        MissionStart = 0,
        MissionComplete = 1
    };

    Theme theme = Theme::MissionStart;
    std::vector<std::shared_ptr<StoryMissionActing>> actings;
};

/// Plays the actings of its mission at the pace of a story being told, and lets the player hurry it.
class StoryMissionActingsController : public Component
{
public:
    using PlayList = StoryMissionPlayList;
    using ActingsTheme = PlayList::Theme;
    using Acting = std::shared_ptr<StoryMissionActing>;
    using Action = std::shared_ptr<StoryMissionAction>;

    // Seconds. `SkipWait` shortens those that are called skippable.
    float firstActingDelay = 1;
    float actingNoActionDelay = 1; ///< Skippable; after the start of an acting whose actions are all instant.
    float actingDoActionsDelay = 1;   ///< Skippable; after the start of any other.
    float actionDoDelay = 1;          ///< From an action's start to its deed; left out after a skip.
    float actionsInterval = 1;        ///< Skippable.
    float lastActionInterval = 1;     ///< Skippable.
    float continueActingTimeOut = 10; ///< How long an acting that told of an action waits for the player.
    float actingsInterval = 1;
    bool addBaseStoryBeforeEndActings = true; ///< The mission's own story is told first.
    bool ignoreActingStoryText = false;
    BoundEvent<> onCompleted;

    Event<StoryMissionActingsController*, const PlayList&> Started, Completed;
    Event<StoryMissionActingsController*, const Acting&> ActingStarted, ActingCompleted;
    Event<StoryMissionActingsController*, const Action&> ActionStarted;
    Event<StoryMissionActingsController*, const Action&, const GameEntityAction::Result&> ActionCompleted;

    void PlayMissionStartActings();
    /// A mission that was given up has none.
    void PlayMissionCompleteActings();
    /// Does at once what is left of those, for who won't see them told.
    void FinishMissionCompleteActings();
    /// Without any event.
    void StopPlaying();
    void ContinueToNextActing() { actingContinued = true; }
    void SkipWait();
    bool IsWaitSkipped() const { return waitSkipped; }

    bool IsPlaying() const { return isPlaying; }
    StoryMission* MyMission() const;
    /// The props that its actings have made so far.
    std::vector<Ref<GameEntity>> Made() const;

    void OnDisable() override { StopPlaying(); }

private:
    void Play(PlayList playList);
    Routine PlayActings(PlayList playList);
    Routine PlayActing(Acting acting);
    Routine PlayAction(Action action, float intervalAfter);
    /// Ends early once the flag is raised.
    Routine WaitUnless(bool StoryMissionActingsController::*request, float seconds);

    std::vector<Action> doneActions;
    bool hasFinishedMission = false;
    bool waitSkipped = false, actingContinued = false;
    bool isPlaying = false;

    DESCRIBE(StoryMissionActingsController, Component,
        (firstActingDelay, actingNoActionDelay, actingDoActionsDelay, actionDoDelay, actionsInterval,
            lastActionInterval, continueActingTimeOut, actingsInterval, addBaseStoryBeforeEndActings,
            ignoreActingStoryText, onCompleted),
        (PlayMissionStartActings, PlayMissionCompleteActings, StopPlaying, ContinueToNextActing, SkipWait,
            IsPlaying))
};

}
