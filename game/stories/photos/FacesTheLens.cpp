#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/flow/GameDirector.h"
#include "game/missions/kinds/MissionObjectDir.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBodyComesToRest.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// While the rig beside it shows a result, or what the last card has left of him, he turns to the lens, head
/// and shoulders, where his neck alone wouldn't get him there, and takes his hands off his face. Where he
/// clings to a wall with his face to it, or hangs beside a table or asleep on a wall, as if he floated there,
/// he lets go. `Portrait` does the rest, which needs no strength. In other close-ups he stays as the player
/// has laid him.
class FacesTheLens : public Component
{
public:
    using Requires = Classes<CameraRig>;

    std::vector<GameDirectorStateType> phases{GameDirectorStateType::MissionComplete};
    float enough = 25;       ///< So many degrees aside he is still known well.
    float turnSpeed = 3;     ///< In radians per second.
    float handSpeed = 0.8f;  ///< In metres per second.
    float clearance = 0.32f; ///< Between a hand and the way to his nose.
    float clingTime = 0.8f;  ///< In seconds; then he lets go if nobody could know him.
    float patience = 3;      ///< In seconds; then he stays as he lies.

    void OnDisable() override { Cling(); }

    void OnPhysicsStep() override
    {
        const Player* man = Player::Instance();
        const PlayerBody* body = man ? man->Body() : nullptr;
        const Ref<PlayerHeadYawToCamera> gaze = body ? man->GetBelow<PlayerHeadYawToCamera>() : nullptr;
        const bool isShown = gaze && Get<CameraRig>()->Weight() >= 0.5f &&
            std::ranges::count(phases, GameDirector::InstanceCurrentStateType()) > 0;
        const Vec3 lens = Get<CameraRig>()->CameraPosition();
        if (!isShown)
            Cling();
        else if (!hasLetGo && !IsLeftOut() &&
            (HangsForNothing(*body) || (effort > clingTime && Scenery::ShareTurned(*gaze, lens) == 0)))
            LetGo(*man->Body());
        if (!isShown || !Turn(*body, gaze->FaceToward(lens), lens))
            effort = 0;
    }

private:
    static constexpr std::string_view name = "faces the lens";

    bool IsLeftOut() const
    {
        const Ref<ClearView> view = Get<ClearView>();
        return view && view->IsWithoutHim();
    }
    /// To be at that furniture, or at what hangs on that wall, or to hang anywhere, as from the ceiling.
    /// Where he has only held something for a moment, he needn't fall asleep.
    static bool AsksForIt(const Mission& line, const GameEntity* furniture, Vec3 trunk)
    {
        constexpr float near = 1.2f;
        return std::ranges::any_of(line.Objectives(), [&](const auto& objective) {
            GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
            if (!thing || thing->GetAbove<Player>())
                return thing && line.As<MissionObjectDir>();
            return !line.CanHideIfCompleted() &&
                (furniture ? thing == furniture
                           : thing->GetBoundsSafely().DistanceSquared(trunk) < near * near);
        });
    }
    /// High above the floor, with nothing below him, unless the card asks for it.
    static bool HangsForNothing(const PlayerBody& body)
    {
        constexpr float high = 0.4f;
        const Vec3 trunk = body.ChildRigidbodies().front()->Position();
        GroundDetectorGroup* group = body.groundDetectorGroup;
        const GroundDetector* detector = group ? group->GetNearestGroundDetectorAt(trunk) : nullptr;
        if (!detector || !detector->NearGround())
            return false;
        const GameEntity* furniture = GameEntity::GetFrom(detector->ClosestGroundCollider());
        std::array<Hit, 12> below;
        const auto end = below.begin() + Physics::RaycastInto(below, trunk, Vec3::Down, high);
        const StoryMission* card = GameMissionController::MissionInScene();
        return card &&
            std::all_of(
                below.begin(), end, [](const Hit& hit) { return hit.collider->GetAbove<Player>().Get(); }) &&
            std::ranges::none_of(card->Missions(),
                [&](const Mission* line) { return line && AsksForIt(*line, furniture, trunk); });
    }
    /// What he holds right over a table stays there, so that he doesn't take the apple away from the mug.
    static void LeaveOnTable()
    {
        constexpr float near = 0.2f;
        for (const MustSee& named : MustSee::Of(MustSee::Wanted)) {
            std::array<Hit, 12> below;
            const auto end = below.begin() +
                Physics::RaycastInto(below, named.box.center, Vec3::Down, named.box.extents.y + near);
            const auto bears = [&](const Hit& hit) {
                return !hit.collider->GetAbove<Player>() &&
                    GameEntity::GetFrom(hit.collider.Get()) != named.whose;
            };
            if (named.whose->PlayerInteractions().HasPicked() && std::any_of(below.begin(), end, bears))
                named.whose->Drop();
        }
    }
    void LetGo(PlayerBody& body)
    {
        LeaveOnTable();
        body.stickyStrengthScaler.SetNumber(name, 0);
        hasLetGo = true;
        effort = 0; // He begins anew where he gets to.
    }
    void Cling()
    {
        const Player* man = std::exchange(hasLetGo, false) ? Player::Instance() : nullptr;
        if (man && man->Body())
            man->Body()->stickyStrengthScaler.RemoveNumberByName(name);
    }

    /// Says whether there is anything to do.
    bool Turn(const PlayerBody& body, const PlayerHeadYawToCamera::Face& face, Vec3 lens)
    {
        const Vec3 nose = face.features[3], way = (lens - nose).Normalized();
        const bool isAside = Angle(face.ahead, way) > enough;
        const auto beforeFace = [&](const Rigidbody* hand) {
            const Vec3 toHand = hand ? hand->Position() - nose : -way;
            const float ahead = Dot(toHand, way);
            const Vec3 aside = toHand - way * ahead;
            return ahead > 0 && aside.Length() < clearance ? std::optional(aside.Normalized()) : std::nullopt;
        };
        const std::array hands{body.handLeftRigidbody.Get(), body.handRightRigidbody.Get()};
        if (!isAside &&
            std::ranges::none_of(hands, [&](const Rigidbody* hand) { return beforeFace(hand).has_value(); }))
            return false;
        effort += Time::PhysicsStep();
        if (effort > patience)
            return true;
        if (const Ref<PlayerBodyComesToRest> rest = body.Get<PlayerBodyComesToRest>())
            rest->StartAnew();
        for (Rigidbody* hand : hands)
            if (const std::optional<Vec3> aside = beforeFace(hand))
                hand->Velocity(*aside * handSpeed);
        if (isAside)
            for (Rigidbody* part : {body.headRigidbody.Get(), body.chestRigidbody.Get()})
                if (part)
                    part->AngularVelocity(Cross(face.ahead, way).Normalized() * turnSpeed);
        return true;
    }

    float effort = 0; ///< For how many seconds he has tried.
    bool hasLetGo = false;

    DESCRIBE(FacesTheLens, Component, (phases, enough, turnSpeed, handSpeed, clearance, clingTime, patience))
};

}
