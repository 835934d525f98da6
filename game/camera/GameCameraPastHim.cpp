#include "engine/physics/Rigidbody.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraClearStart.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Where he comes between the player and what the card still asks for, the view goes round him, calmly and by
/// some degrees, and back once it needn't any more. While the player turns it, and for a moment after, it
/// stays as it is; and for whoever points at things, as they would move away under the pointer.
class GameCameraPastHim : public Component
{
public:
    using Requires = Classes<GameCameraMovement, GameCameraClearStart>;

    std::vector<float> yaws{0, 8, -8, 16, -16, 24, -24}, pitches{0, 10}; ///< Added to those of the player.
    float foresight = 0.5f;                                              ///< It begins before he is there.
    float reluctance = 0.15f; ///< So much of a thing has to come into sight.
    SmoothFloat addedYaw{0.6f, 0, 0, 20, 0}, addedPitch{0.6f, 0, 0, 20, 0};

    void OnStart() override
    {
        Yaw().angleOffseter.AddNumber(yawOffset);
        Pitch().angleOffseter.AddNumber(pitchOffset);
    }

    void OnFrame() override
    {
        constexpr float restBetweenLooks = 0.2f, restAfterHand = 3;
        const GameCamera* camera = GameCamera::Instance();
        const bool isTurned = camera && camera->HasControlInput();
        const bool wasReset =
            yawOffset->value != addedYaw.Value() || pitchOffset->value != addedPitch.Value();
        if (wasReset || HasEntered())
            LookAsUsual();
        if (isTurned || wasReset) {
            aside = {addedYaw.Value(), addedPitch.Value()};
            nextLook = Time::Now() + restAfterHand;
        }
        if (!IsInPlay())
            aside = {};
        else if (Time::Now() >= nextLook) {
            nextLook = Time::Now() + restBetweenLooks;
            Look();
        }
        Follow(addedYaw, *yawOffset, Yaw(), aside.x);
        Follow(addedPitch, *pitchOffset, Pitch(), aside.y);
    }

private:
    using Axis = GameCameraMovement::RotationAxisSetting;

    Axis& Yaw() const { return Get<GameCameraMovement>()->yawAxisSetting; }
    Axis& Pitch() const { return Get<GameCameraMovement>()->pitchAxisSetting; }

    bool HasEntered()
    {
        const Room* now = RoomStorage::CurrentRoomInScene();
        return std::exchange(room, now) != now;
    }
    void LookAsUsual()
    {
        aside = {};
        addedYaw.Value(0);
        addedPitch.Value(0);
    }
    bool IsInPlay() const
    {
        const RoomStorage* house = RoomStorage::Instance();
        const Player* man = Player::Instance();
        return house && !house->IsChangingRoom() && man && man->Body() && Yaw().hasAngleRange &&
            GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission &&
            !HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UsePointer) &&
            !Get<GameCameraClearStart>()->IsBeginning();
    }

    /// So much of it as the range leaves beside what others add.
    static float Within(const Axis& axis, const NumberStack::NamedNumber& offset, float added)
    {
        const float others = axis.TargetAngleUnclamped() - offset.value;
        return axis.angleRange.Clamp(others + added) - others;
    }
    static void Follow(SmoothFloat& smooth, NumberStack::NamedNumber& offset, const Axis& axis, float added)
    {
        smooth.FollowToTargetValue(added == 0 ? 0 : Within(axis, offset, added));
        offset.value = smooth.Value();
    }

    void Look()
    {
        const Vec2 before = aside;
        if (before == Vec2() && ShareHidden() < reluctance)
            return;
        float least = CostOf(before, before, Unlimited);
        for (const float up : pitches)
            for (const float side : yaws)
                if (const float cost = CostOf({side, up}, before, least); cost < least) {
                    least = cost;
                    aside = {side, up};
                }
        Yaw().TurnTo(Yaw().smoothAngle.Value());
        Pitch().TurnTo(Pitch().smoothAngle.Value());
    }

    /// What can't win any more isn't looked at to the end.
    float CostOf(Vec2 way, Vec2 before, float least) const
    {
        constexpr float perDegree = 0.008f;
        Yaw().TurnTo(Yaw().TargetAngleUnclamped() - yawOffset->value + Within(Yaw(), *yawOffset, way.x));
        Pitch().TurnTo(
            Pitch().TargetAngleUnclamped() - pitchOffset->value + Within(Pitch(), *pitchOffset, way.y));
        const GameCameraClearStart& sight = *Get<GameCameraClearStart>();
        float cost =
            (std::abs(way.x) + way.y) * perDegree + (way == before ? 0 : reluctance) + sight.CostOfRoom();
        if (cost < least)
            cost += ShareHidden();
        return cost < least ? cost + sight.CostOfHim() : cost;
    }

    /// Of all that he doesn't hold, now and soon.
    float ShareHidden() const
    {
        constexpr float inner = 0.7f; ///< Few things fill their boxes.
        const Vec3 lens = Get<GameCameraClearStart>()->view->CameraPosition();
        const Vec3 soon = Player::Instance()->Body()->chestRigidbody->Velocity() * foresight;
        int hidden = 0;
        for (const MustSee& thing : MustSee::Of(MustSee::Wanted)) {
            if (thing.whose->GetAbove<Player>() || thing.whose->PlayerInteractions().HasPicked())
                continue;
            const auto corners =
                BoundsUtility::GetCornerPoints({thing.box.center, thing.box.extents * inner});
            for (const Vec3 ahead : {Vec3::Zero, soon, soon * 2}) {
                const auto isHidden = [lens, ahead](Vec3 point) {
                    const Vec3 way = point - ahead - lens;
                    return Scenery::IsBehindHim({lens, way.Normalized()}, way.Length());
                };
                hidden +=
                    isHidden(thing.box.center) + static_cast<int>(std::ranges::count_if(corners, isHidden));
            }
        }
        return static_cast<float>(hidden) / 27;
    }

    NumberStack::Number yawOffset = NumberStack::MakeNumber("Past him", 0);
    NumberStack::Number pitchOffset = NumberStack::MakeNumber("Past him", 0);
    Vec2 aside; ///< Where it is to go.
    float nextLook = 0;
    const Room* room = nullptr;

    DESCRIBE(GameCameraPastHim, Component, (yaws, pitches, foresight, reluctance, addedYaw, addedPitch))
};

}
