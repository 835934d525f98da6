// How scenes reach the mission controller, and follow what it does.
#include "engine/rendering/Texture.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/displays/MissionDisplayer.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Lets scenes start, end and photograph the current mission.
class GameMissionControllerAgent : public Component
{
public:
    // Each of these three hands a member function to Tell, so they share one rule for a missing
    // controller: nothing happens.
    void PlayCurrentStoryMissionDesign() { Tell(&GameMissionController::PlayCurrentStoryMissionDesign); }
    void ClearCurrentMission() { Tell(&GameMissionController::ClearCurrentMission); }
    void CompleteCurrentMission() { Tell(&GameMissionController::CompleteCurrentMission); }
    void ForceCompleteCurrentMission()
    {
        if (StoryMission* mission = GameMissionController::MissionInScene())
            mission->ForceComplete();
    }
    // Calls ForceComplete on the listed children and not on the mission itself. Empty places in
    // the list are passed over, and without a mission nothing is done.
    void ForceCompleteCurrentMissionChildren()
    {
        if (const StoryMission* mission = GameMissionController::MissionInScene())
            for (const Ref<Mission>& child : Mission::List(mission->Missions()))
                if (child)
                    child->ForceComplete();
    }
    void SavePhotoToLastMissionPlayRecord(Texture* photoTexture)
    {
        // A null texture is still passed on, as null, so the controller is called whether or not
        // there is a photo.
        if (GameMissionController* controller = GameMissionController::Instance())
            controller->SavePhotoToLastMissionPlayRecord(
                photoTexture ? photoTexture->As<Texture2D>() : nullptr);
    }
    // The count lives on this component alone. Setting it doesn't reach the controller.
    int FinishedStoryMissionsCount() const { return finishedStoryMissionsCount; }
    void FinishedStoryMissionsCount(int value) { finishedStoryMissionsCount = value; }

private:
    // Takes a pointer to a member function without arguments and calls it on the present
    // controller. A call made while there is none is dropped, not kept for later.
    static void Tell(void (GameMissionController::*operation)())
    {
        if (GameMissionController* controller = GameMissionController::Instance())
            (controller->*operation)();
    }

    int finishedStoryMissionsCount = 0;

    // FinishedStoryMissionsCount is overloaded, so the cast is needed to pick the setter.
    DESCRIBE(GameMissionControllerAgent, Component, (),
        (PlayCurrentStoryMissionDesign, ClearCurrentMission, CompleteCurrentMission,
            ForceCompleteCurrentMission, ForceCompleteCurrentMissionChildren,
            SavePhotoToLastMissionPlayRecord, (void(int))FinishedStoryMissionsCount))
};

/// Toolbox: Shows the story of the current mission on the text displayer beside it.
class GameMissionControllerCurrentMissionStoryDisplayer : public Component
{
public:
    bool includeEnding = false;

    // The text is built anew each frame, so it follows a change of mission, objectives or
    // includeEnding without listening to any event. When there is no mission, the last text is
    // left standing.
    void OnFrame() override
    {
        const StoryMission* mission = GameMissionController::MissionInScene();
        if (TextDisplayer* displayer = Get<TextDisplayer>(); displayer && mission)
            displayer->Text(mission->FormatStory(includeEnding));
    }

    DESCRIBE(GameMissionControllerCurrentMissionStoryDisplayer, Component, (includeEnding))
};

/// Tells scenes of the current mission and its card, also where the controller comes later than it.
class GameMissionControllerInfoSync : public Component
{
public:
    MissionEvent currentMission;
    StoryMissionDesignEvent currentMissionDesign;

    // Raises both events whichever of the two has changed, the mission first. Listeners must
    // accept a null mission and may get the same value twice.
    void SyncInfo()
    {
        currentMission.Raise(GameMissionController::MissionInScene());
        currentMissionDesign.Raise(GameMissionController::DesignInScene());
    }

    void OnEnable() override
    {
        // Raised at once, even if there is no controller yet, so that listeners don't keep what
        // they showed before this was disabled.
        SyncInfo();
        RestartRoutine("Listen", Listen());
    }
    void OnDisable() override
    {
        // The routine is stopped first, so it can't subscribe after the handlers are removed. If
        // it was still waiting for a controller, heard is null and there is nothing to remove.
        StopRoutine("Listen");
        // Unsubscribes from the controller that was subscribed to, not from whichever is the
        // instance now. The exchange also empties heard, so a second call removes nothing.
        if (GameMissionController* controller = std::exchange(heard, nullptr)) {
            controller->CurrentMissionChanged.Remove(this, &GameMissionControllerInfoSync::OnMissionChanged);
            controller->CurrentStoryMissionDesignChanged.Remove(
                this, &GameMissionControllerInfoSync::OnDesignChanged);
        }
    }

private:
    Routine Listen()
    {
        // Must be read before the wait, since afterwards there is a controller in either case. If
        // one was there already, OnEnable has raised its state and no second raise is needed; if
        // not, that raise came too early and is repeated below.
        const bool isLate = !GameMissionController::Instance();
        co_await While([] { return !GameMissionController::Instance(); });
        heard = GameMissionController::Instance();
        // Both handlers are added before the late SyncInfo, so a change made while its listeners
        // run is heard as well.
        heard->CurrentMissionChanged.Add(this, &GameMissionControllerInfoSync::OnMissionChanged);
        heard->CurrentStoryMissionDesignChanged.Add(this, &GameMissionControllerInfoSync::OnDesignChanged);
        if (isLate)
            SyncInfo();
    }
    // The arguments are ignored here and below: SyncInfo asks for the present values itself.
    void OnMissionChanged(GameMissionController*, StoryMission*) { SyncInfo(); }
    void OnDesignChanged(GameMissionController*, StoryMissionDesign*) { SyncInfo(); }

    Ref<GameMissionController> heard;

    DESCRIBE(GameMissionControllerInfoSync, Component, (currentMission, currentMissionDesign), (SyncInfo))
};

/// How far the current mission has got, as a number.
class GameMissionControllerNumberSync : public NumberBehaviourSyncBase
{
public:
    // The numbers are written out and 4 is not in use. A new type needs a number of its own, and
    // the others keep theirs.
    enum class NumberType
    {
        IsFinished = 1,
        WinLastMission = 2,
        HasCurrentMission = 3,
        MissionDifficulty = 5,
        IsPlayingEndingStoryMission = 6
    };

    NumberType numberType = NumberType::HasCurrentMission;

    // Difficulty can go up to 99; the other types are yes or no, so 1 is their top.
    float MaxValueAsFloat() const override { return numberType == NumberType::MissionDifficulty ? 99 : 1; }

private:
    float SyncValue() const override
    {
        const GameMissionController* controller = GameMissionController::Instance();
        const StoryMissionDesign* design = GameMissionController::DesignInScene();
        switch (numberType) {
        case NumberType::IsFinished:
            // The truth value becomes 1 or 0. Without a controller it is 0, as in the other
            // yes-or-no cases.
            return controller && controller->IsFinished();
        case NumberType::WinLastMission:
            return controller && controller->Win();
        case NumberType::HasCurrentMission:
            return controller && controller->CurrentMission();
        case NumberType::MissionDifficulty:
            // Without a card the difficulty reads 1, not 0 as the other types do.
            return design ? static_cast<float>(design->difficulty) : 1;
        case NumberType::IsPlayingEndingStoryMission:
            return controller && controller->IsPlayingEndingStoryMission();
        }
        // Reached only if numberType holds a number that the enum doesn't name.
        return 0;
    }

    DESCRIBE(GameMissionControllerNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(GameMissionControllerNumberSync::NumberType, IsFinished, WinLastMission, HasCurrentMission,
    MissionDifficulty, IsPlayingEndingStoryMission)

/// Met while the chosen card has one of these names.
class SwitchConditionCurrentMissionDesignName : public SwitchConditionValueInList<std::string>
{
public:
    void OnEnable() override
    {
        // Judges the condition straight away, without waiting for a controller; Listen does it
        // again if one comes later.
        OnConditionChanged();
        RestartRoutine("Listen", Listen());
    }
    void OnDisable() override
    {
        // Stopping comes before removing, or a routine still waiting could subscribe while this is
        // disabled.
        StopRoutine("Listen");
        if (GameMissionController* controller = std::exchange(heard, nullptr))
            controller->CurrentStoryMissionDesignChanged.Remove(
                this, &SwitchConditionCurrentMissionDesignName::OnDesignChanged);
    }

private:
    std::string CurrentValue() const override
    {
        const StoryMissionDesign* design = GameMissionController::DesignInScene();
        // No card counts as an empty name.
        return design ? design->Name() : "";
    }
    // The text means "current event design name".
    std::string ValueTypeName() const override { return "当前事件设计名"; }

    Routine Listen()
    {
        const bool isLate = !GameMissionController::Instance();
        co_await While([] { return !GameMissionController::Instance(); });
        heard = GameMissionController::Instance();
        heard->CurrentStoryMissionDesignChanged.Add(
            this, &SwitchConditionCurrentMissionDesignName::OnDesignChanged);
        // Only a controller that came after OnEnable calls for a second look; one that was there
        // has been judged already.
        if (isLate)
            OnConditionChanged();
    }
    void OnDesignChanged(GameMissionController*, StoryMissionDesign*) { OnConditionChanged(); }

    Ref<GameMissionController> heard;

    DESCRIBE(SwitchConditionCurrentMissionDesignName, SwitchConditionValueInList<std::string>, ())
};

}
