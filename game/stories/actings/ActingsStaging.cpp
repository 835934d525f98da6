// How the scene draws the eye to what an acting does.
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/MustSee.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/entities/GameEntity.h"
#include "game/player/PlayerEntities.h"
#include "game/player/Players.h"
#include "game/stories/actings/ActingsListener.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

namespace {

using Entities = std::vector<Ref<GameEntity>>;

bool IsShown(const StoryMissionAction& action)
{
    return action.doMethod != StoryMissionAction::DoMethod::Instant;
}

/// Such as a marrow with eyes.
bool IsOfHouseWithFace(const GameEntity* thing)
{
    return thing && !thing->IsPlaceable() && MustSee::FaceOf(*thing);
}

bool IsIn(const Entities& things, const GameEntity* one)
{
    return std::ranges::count(things, one, &Ref<GameEntity>::Get) > 0;
}

}

/// Aims the rig beside it at him and what his card was about while its story is told; then at what an action
/// is done to, and what it makes, with all that the page has told of before, and him, as far as one view
/// holds them.
class StoryMissionActionsCameraRigController : public ActingsListener
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;

    Ref<RoutineCommandBehavior> rigInCommand, rigOutCommand;

    GameEntitiesFocusCameraRig* EntitiesFocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }

private:
    void OnStarted(Controller* controller, const Controller::PlayList& playList) override
    {
        told.clear();
        GameEntity* head = PlayerEntities::HisHead();
        if (!head || playList.theme != Controller::ActingsTheme::MissionComplete || playList.actings.empty())
            return;
        const auto add = [this](const std::shared_ptr<GameEntityObjective>& objective) {
            if (GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
                !Players::IsPlayerEntity(thing))
                told.push_back(thing);
        };
        const StoryMission& card = *controller->MyMission();
        std::ranges::for_each(card.KeyObjectives(), add);
        if (told.empty()) // The words only say "it".
            for (const Mission* line : card.Missions())
                std::ranges::for_each(line->Objectives(), add);
        Show(head, card.endActings.empty() ? OnlookerOf(card) : nullptr);
    }
    /// What it names and looks on: where nothing else comes of the card, it belongs in the picture however
    /// large it is.
    static GameEntity* OnlookerOf(const StoryMission& card)
    {
        for (const Mission* line : card.Missions())
            for (const auto& objective : line->Objectives())
                if (objective && IsOfHouseWithFace(objective->AchieverEntity()))
                    return objective->AchieverEntity();
        return nullptr;
    }
    void OnActionStarted(Controller* controller, const Controller::Action& action) override
    {
        const Entities targets = action->GetTargetGameEntitiesFromMission(controller->MyMission());
        if (IsShown(*action) && !targets.empty())
            RestartRoutine("ShowAction", ShowInItsRoom(targets));
    }
    /// Until that room is entered, there is only empty floor at its place.
    Routine ShowInItsRoom(Entities targets)
    {
        const Ref<GameEntity> target = targets.front();
        const bool isElsewhere = target && !target->object->ActiveInHierarchy();
        co_await While([&] { return target && !target->object->ActiveInHierarchy(); });
        std::ranges::copy_if(targets, std::back_inserter(told), std::not_fn(&Players::IsPlayerEntity));
        Show(target);
        if (isElsewhere)
            EntitiesFocusCameraRig()->FollowInstantly();
    }
    void OnActionCompleted(
        Controller*, const Controller::Action& action, const GameEntityAction::Result& result) override
    {
        if (IsShown(*action) && !result.newGameEntities.empty())
            RestartRoutine("ShowAction", ShowMade(result.newGameEntities));
    }
    // A new prop has its bounds only after a step.
    Routine ShowMade(Entities made)
    {
        co_await PhysicsStep();
        std::ranges::copy(made, std::back_inserter(told));
        Show(made.front());
    }
    void OnCompleted(Controller*, const Controller::PlayList&) override
    {
        StopRoutine("ShowAction");
        if (rigOutCommand)
            rigOutCommand->Execute();
    }

    void Show(GameEntity* first, GameEntity* onlooker = nullptr)
    {
        if (!first)
            return;
        constexpr float widest = 2.8f, shape = 1.5f; // Or a mug would be lost.
        Entities subjects{first};
        Bounds all = first->GetCachedBoundsSafely();
        const auto add = [&](GameEntity* other) {
            if (!other || !other->object->ActiveInHierarchy() || IsIn(subjects, other))
                return;
            Bounds together = all;
            together.Unite(other->GetCachedBoundsSafely());
            if (other != onlooker && std::max(together.Size().x, together.Size().y * shape) > widest)
                return;
            all = together;
            subjects.push_back(other);
        };
        add(PlayerEntities::HisHead());
        std::ranges::for_each(told, add);
        add(onlooker);
        GameEntitiesFocusCameraRig& rig = *EntitiesFocusCameraRig();
        rig.GameEntities(std::move(subjects));
        rig.Focus();
        if (rig.Weight() > 0)
            return;
        rig.FollowInstantly();
        if (rigInCommand)
            rigInCommand->Execute();
    }

    Entities told; ///< What the result has been about so far, and what it has made.

    DESCRIBE(StoryMissionActionsCameraRigController, ActingsListener, (rigInCommand, rigOutCommand),
        (EntitiesFocusCameraRig))
};

/// Lets the props of an action flash when it is done.
class StoryMissionActionsFxController : public ActingsListener
{
public:
    Ref<BonusMaterialFxController> bonusMaterialFx;
    Ref<AudioClipSettingPlayer> soundPlayer;

private:
    void OnActionCompleted(
        Controller* controller, const Controller::Action& action, const GameEntityAction::Result&) override
    {
        if (!IsShown(*action) || !bonusMaterialFx)
            return;
        if (soundPlayer)
            soundPlayer->Play();
        StartRoutine("Flash", Flash(action->GetTargetGameEntitiesFromMission(controller->MyMission())));
    }

    Routine Flash(Entities entities)
    {
        co_await NextFrame();
        for (GameEntity* entity : entities)
            if (entity && bonusMaterialFx)
                bonusMaterialFx->AddFxTo(entity);
    }

    DESCRIBE(StoryMissionActionsFxController, ActingsListener, (bonusMaterialFx, soundPlayer))
};

/// Toolbox: Lasts until the actings of the current mission have done their next action.
class WaitStoryMissionActionCompletedCommand : public RoutineCommandBehavior
{
    using Self = WaitStoryMissionActionCompletedCommand;
    using Controller = StoryMissionActingsController;

public:
    float timeOut = 60;
    float noActionToWaitDelayTime = 3; ///< How long it lasts where no actings are playing.

private:
    Routine RoutineCommand() override
    {
        hasReceivedActionEvent = false;
        StoryMission* mission = GameMissionController::MissionInScene();
        if (!mission || !mission->ActingsController()->IsPlaying()) {
            if (noActionToWaitDelayTime > 0)
                co_await Seconds(noActionToWaitDelayTime);
            co_return;
        }
        waitingActingsController = mission->ActingsController();
        waitingActingsController->ActionCompleted.Add(this, &Self::OnActionCompleted);
        const float deadline = Time::Now() + timeOut;
        co_await While([&] { return !hasReceivedActionEvent && Time::Now() < deadline; });
        OnStopped();
    }

    void OnStopped() override
    {
        if (Controller* controller = std::exchange(waitingActingsController, nullptr))
            controller->ActionCompleted.Remove(this, &Self::OnActionCompleted);
    }

    void OnActionCompleted(Controller*, const Controller::Action&, const GameEntityAction::Result&)
    {
        hasReceivedActionEvent = true;
    }

    Ref<Controller> waitingActingsController;
    bool hasReceivedActionEvent = false;

    DESCRIBE(
        WaitStoryMissionActionCompletedCommand, RoutineCommandBehavior, (timeOut, noActionToWaitDelayTime))
};

}
