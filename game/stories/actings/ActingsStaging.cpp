// How the scene draws the eye to what an acting does.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/rigs/CloseUp.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/looks/GameEntityLookAtCamera.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/entities/looks/PlainFromBehind.h"
#include "game/hashtags/looks/PartHashtag.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/Players.h"
#include "game/stories/actings/ActingsListener.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

namespace {

using Entities = std::vector<Ref<GameEntity>>;

/// So that one close-up shows both.
bool IsBeside(const GameEntity& thing, const GameEntity& other, float near = 3)
{
    return Distance(thing.transform->Position(), other.transform->Position()) < near;
}

bool IsIn(const Entities& subjects, const GameEntity* thing)
{
    return std::ranges::count(subjects, thing, &Ref<GameEntity>::Get) > 0;
}

bool IsShown(const StoryMissionAction& action)
{
    return action.doMethod != StoryMissionAction::DoMethod::Instant;
}

}

/// Aims the rig beside it at him and what he has played with while the story of a card that he has won is
/// told, at the prop that an action is about, and then at what the action has made: another teddy together
/// with the first. He is in all these views if he is near. Meanwhile what an action is about shows through
/// the man if he lies on it, but through nothing else.
class StoryMissionActionsCameraRigController : public ActingsListener
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;

    Ref<RoutineCommandBehavior> rigInCommand, rigOutCommand;

    GameEntitiesFocusCameraRig* EntitiesFocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }

    void OnDisable() override
    {
        ActingsListener::OnDisable();
        MarkSubjects(false);
    }
    void OnAfterFrame() override
    {
        if (!areMarked)
            return;
        GameEntity* head = PlayerEntities::HisHead();
        Entities& subjects = EntitiesFocusCameraRig()->gameEntities;
        const auto hasLeftHim = [&](GameEntity* one) {
            constexpr float step = 0.3f;
            return one && one != head && !IsTall(*one) && !CloseUp::HoldsBoth(*one, *head, step);
        };
        if (head && !subjects.empty() && subjects.front() == head &&
            std::ranges::any_of(subjects, hasLeftHim)) // Such as what he let go of high up.
        {
            MarkSubjects(false);
            std::erase_if(subjects, hasLeftHim);
        }
        MarkSubjects(true);
    }

private:
    using ActionType = GameEntityActionDesign::ActionType;

    void OnStarted(Controller* controller, const Controller::PlayList& playList) override
    {
        GameEntity* head = PlayerEntities::HisHead();
        if (!head || playList.theme != Controller::ActingsTheme::MissionComplete || playList.actings.empty())
            return;
        const bool tellsOfHimAlone = !ShowsAnyAction(playList);
        constexpr float toMantelpiece = 3.5f; // And what hangs over it.
        Entities subjects{head};
        const StoryMission& card = *controller->MyMission();
        const bool areNamed = !card.KeyObjectives().empty();
        const auto add = [&](const std::shared_ptr<GameEntityObjective>& objective) {
            GameEntity* other = objective ? objective->AchieverEntity() : nullptr;
            if (!other || !other->object->ActiveInHierarchy() || Players::IsPlayerEntity(other) ||
                IsIn(subjects, other) || (!areNamed && IsTall(*other))) // He may fall from a lamp.
                return;
            if (CloseUp::HoldsBoth(*other, *head) ||
                (tellsOfHimAlone && IsTall(*other) && IsBeside(*other, *head, toMantelpiece)))
                subjects.push_back(other);
        };
        std::ranges::for_each(card.KeyObjectives(), add);
        if (!areNamed) // The words only say "it".
            for (const Mission* line : card.Missions())
                std::ranges::for_each(line->Objectives(), add);
        Show(std::move(subjects));
    }
    /// A view of him alone would end below its head.
    static bool IsTall(GameEntity& other) { return other.GetCachedBoundsSafely().Size().y > 1; }
    static bool ShowsAnyAction(const Controller::PlayList& playList)
    {
        return std::ranges::any_of(playList.actings, [](const Controller::Acting& acting) {
            return std::ranges::any_of(acting->keyObjectiveActions,
                [](const Controller::Action& action) { return IsShown(*action); });
        });
    }
    /// Last, as the words are about the others.
    static void AddHim(Entities& subjects)
    {
        GameEntity* head = PlayerEntities::HisHead();
        if (head && !IsIn(subjects, head) && std::ranges::all_of(subjects, [&](const Ref<GameEntity>& other) {
                return CloseUp::HoldsBoth(*other, *head);
            }))
            subjects.push_back(head);
    }

    void OnActionStarted(Controller* controller, const Controller::Action& action) override
    {
        const Entities targets = action->GetTargetGameEntitiesFromMission(controller->MyMission());
        if (!IsShown(*action) || targets.empty() || !targets.front())
            return;
        if (targets.front()->object->ActiveInHierarchy())
            ShowTargets(action->ActionDesignType(), targets);
        else
            RestartRoutine("DelayFocusEntities", ShowInItsRoom(action->ActionDesignType(), targets));
    }
    /// Until that room is entered, there is only empty floor at its place.
    Routine ShowInItsRoom(ActionType type, Entities targets)
    {
        const Ref<GameEntity> target = targets.front();
        co_await While([&] { return target && !target->object->ActiveInHierarchy(); });
        if (!target)
            co_return;
        ShowTargets(type, targets);
        EntitiesFocusCameraRig()->Focus();
        EntitiesFocusCameraRig()->FollowInstantly();
    }
    void ShowTargets(ActionType type, const Entities& targets)
    {
        GameEntity* target = targets.front();
        Entities subjects{target};
        if (type == ActionType::Teleport) // One sees where it goes.
            std::copy(targets.begin() + 1, targets.end(), std::back_inserter(told));
        // What the page has told of before stays in sight, most of all when this one is gone.
        const bool isLeaving = type == ActionType::Destroy || type == ActionType::Teleport;
        for (GameEntity* other : told)
            if (other && other->object->ActiveInHierarchy() && !Players::IsPlayerEntity(other) &&
                !IsIn(subjects, other) &&
                (isLeaving ? IsBeside(*other, *target) : CloseUp::HoldsBoth(*other, *target)))
                subjects.push_back(other);
        told.push_back(target);
        AddHim(subjects);
        Show(std::move(subjects));
    }

    void OnActionCompleted(Controller* controller, const Controller::Action& action,
        const GameEntityAction::Result& result) override
    {
        Entities made = result.newGameEntities;
        std::erase_if(made, [](const GameEntity* entity) { return !entity; });
        if (!IsShown(*action) || made.empty())
            return;
        std::ranges::copy(made, std::back_inserter(told));
        if (action->ActionDesignType() == ActionType::Duplicate)
            std::ranges::copy_if(action->GetTargetGameEntitiesFromMission(controller->MyMission()),
                std::back_inserter(made),
                [&](GameEntity* twin) { return twin && !IsIn(made, twin) && IsBeside(*twin, *made[0]); });
        RestartRoutine("DelayFocusEntities", DelayFocusEntities(std::move(made)));
    }

    void OnCompleted(Controller*, const Controller::PlayList&) override
    {
        StopRoutine("DelayFocusEntities");
        MarkSubjects(false);
        told.clear();
        if (rigOutCommand)
            rigOutCommand->Execute();
    }

    // A new prop has its bounds only after a step.
    Routine DelayFocusEntities(Entities entities)
    {
        co_await PhysicsStep();
        std::erase(entities, nullptr);
        AddHim(entities);
        Show(std::move(entities));
    }

    void Show(Entities entities)
    {
        GameEntitiesFocusCameraRig& rig = *EntitiesFocusCameraRig();
        MarkSubjects(false);
        rig.GameEntities(std::move(entities));
        MarkSubjects(true);
        if (rig.Weight() > 0)
            return;
        rig.Focus();
        rig.FollowInstantly();
        if (rigInCommand)
            rigInCommand->Execute();
    }
    void MarkSubjects(bool areShown)
    {
        using enum SeeThroughEffect::EffectType;
        constexpr std::string_view name = "close-up";
        areMarked = areShown;
        const Entities& subjects = EntitiesFocusCameraRig()->GameEntities();
        const bool isAboutHim =
            !subjects.empty() && subjects.front() && Players::IsPlayerEntity(subjects.front());
        for (GameEntity* subject : subjects) {
            if (!subject || Players::IsPlayerEntity(subject))
                continue;
            if (areShown)
                subject->SeeThroughEffect()->SetEffect(
                    name, !isAboutHim && IsHiddenByHimAlone(*subject) ? Transparent : None);
            else
                subject->SeeThroughEffect()->RemoveEffect(name);
        }
    }
    /// So that one wouldn't see what it is. A thing that also stands behind another would be a ghost inside
    /// that, and its shoes alone would shine through his back.
    static bool IsHiddenByHimAlone(GameEntity& subject)
    {
        const Camera* camera = Camera::Main();
        if (!camera)
            return false;
        constexpr float inner = 0.6f;
        constexpr int most = 4; ///< Of its middle and four points around that.
        const Transform& eye = *camera->transform;
        const Bounds box = subject.GetCachedBoundsSafely();
        const Vec3 right = eye.Right() * (std::max(box.extents.x, box.extents.z) * inner),
                   up = eye.Up() * (box.extents.y * inner);
        int hidden = 0;
        for (const Vec3 aside : {Vec3::Zero, right, -right, up, -up}) {
            const Vec3 way = box.center + aside - eye.Position();
            std::array<Hit, 12> hits;
            const auto end = hits.begin() + Physics::RaycastInto(hits, eye.Position(), way, way.Length());
            const auto isOfHim = [](const Hit& hit) {
                return hit.collider->GetAbove<Player>().Get() != nullptr;
            };
            hidden += std::any_of(hits.begin(), end, isOfHim) &&
                std::all_of(hits.begin(), end, [&](const Hit& hit) {
                    return isOfHim(hit) || GameEntity::GetFrom(hit.collider.Get()) == &subject;
                });
        }
        return hidden >= most;
    }

    Entities told; ///< What the result has been about so far, and what it has made.
    bool areMarked = false;

    DESCRIBE(StoryMissionActionsCameraRigController, ActingsListener, (rigInCommand, rigOutCommand),
        (EntitiesFocusCameraRig))
};

/// Has him let go of what an action is about, as his hand would cover it. What has a front looks at the
/// player meanwhile, and so does any other thing while it is given a face, a bow or legs.
class StoryMissionActionsFaceController : public ActingsListener
{
public:
    GameEntityLookAtCamera::LookSettings lookSettings{
        {{-25, 25}}, {{-40, 40}}, {{-15, 15}}, 240, true}; ///< Leaning back, a dog would have no ground.
    ClampRangeFloat aslant{{-50, 50}};                     ///< For what has no face.

    void OnDisable() override
    {
        ActingsListener::OnDisable();
        LookAway();
    }

private:
    // The result tells of him first, and what he hugs may cover his face, or show its back beside it.
    void OnStarted(Controller* controller, const Controller::PlayList& playList) override
    {
        if (playList.theme != Controller::ActingsTheme::MissionComplete)
            return;
        for (const Controller::Acting& acting : playList.actings)
            for (const Controller::Action& action : acting->keyObjectiveActions)
                if (GameEntity* prop = PropOf(*action, *controller); prop && HasBack(*prop)) {
                    prop->Drop();
                    HaveLook(*prop);
                }
        for (const auto& named : controller->MyMission()->KeyObjectives())
            if (GameEntity* prop = named ? named->AchieverEntity() : nullptr;
                prop && prop->Get<PlainFromBehind>() && !prop->PlayerInteractions().HasPicked())
                HaveLook(*prop);
    }
    void OnActionStarted(Controller* controller, const Controller::Action& action) override
    {
        GameEntity* prop = PropOf(*action, *controller);
        if (!prop)
            return;
        prop->Drop();
        if (HasBack(*prop) || dynamic_cast<PartHashtag*>(action->HashtagToAdd()))
            HaveLook(*prop);
    }
    void OnActionCompleted(
        Controller*, const Controller::Action& action, const GameEntityAction::Result& result) override
    {
        for (GameEntity* made : result.newGameEntities)
            if (IsShown(*action) && made && made->Get<KnownByFront>())
                HaveLook(*made);
    }
    void OnCompleted(Controller*, const Controller::PlayList&) override { LookAway(); }

    static bool HasBack(const GameEntity& prop)
    {
        return prop.Get<KnownByFront>() || prop.Get<PlainFromBehind>();
    }
    static GameEntity* PropOf(const StoryMissionAction& action, const Controller& controller)
    {
        if (!IsShown(action))
            return nullptr;
        const Entities targets = action.GetTargetGameEntitiesFromMission(controller.MyMission());
        GameEntity* prop = targets.empty() ? nullptr : targets.front().Get();
        return prop && !Players::IsPlayerEntity(prop) ? prop : nullptr;
    }
    void HaveLook(GameEntity& prop)
    {
        if (prop.Get<GameEntityLookAtCamera>())
            return;
        Rigidbody* body = prop.PhysicsInfo().GetRigidbodyWithMaxMass();
        looks.push_back({prop.object->Add<GameEntityLookAtCamera>(),
            body && body->Kinematic() ? body : nullptr, body ? body->Rotation() : Quat()});
        looks.back().look->lookSettings = lookSettings;
        if (prop.Get<PlainFromBehind>())
            looks.back().look->lookSettings.yawRange = aslant;
    }
    void LookAway()
    {
        for (const Look& look : std::exchange(looks, {})) {
            Destroy(look.look);
            if (look.fixed)
                look.fixed->Rotation(look.stood);
        }
    }

    struct Look
    {
        Ref<GameEntityLookAtCamera> look;
        Ref<Rigidbody> fixed; ///< It wouldn't fall back by itself, but stay tilted in the floor.
        Quat stood;
    };
    std::vector<Look> looks;

    DESCRIBE(StoryMissionActionsFaceController, ActingsListener, (lookSettings, aslant))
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
