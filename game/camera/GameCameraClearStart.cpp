#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/wiring/Messenger.h"
#include "game/camera/GameCameraMovement.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerWaypointStorage.h"

namespace game {

/// Where furniture stands between the player and him, a card and a room begin with a look past it: somewhat
/// from the side, or from above. There the view also comes back to when the player resets it.
class GameCameraClearStart : public Component
{
public:
    using Requires = Classes<GameCameraMovement>;

    Ref<CameraRig> view; ///< What is seen by the movement beside it.
    std::vector<float> yaws{0, 10, -10, 20, -20, 28, -28}, pitches{0, 7, 15}; ///< Added to the usual ones.
    float mayBeHidden = 0.2f; ///< The share of him that is no matter.

    void OnCreate() override
    {
        usualYaw = Movement().yawAxisSetting.defaultAngle;
        usualPitch = Movement().pitchAxisSetting.defaultAngle;
    }
    void OnEnable() override { Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &Self::OnRoomIn}); }
    void OnDisable() override
    {
        Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &Self::OnRoomIn});
    }
    void OnFrame() override
    {
        const bool isPlaying = GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission;
        if (isPlaying && !std::exchange(wasPlaying, isPlaying))
            LookPastFurniture();
        wasPlaying = isPlaying;
    }

private:
    using Self = GameCameraClearStart;

    GameCameraMovement& Movement() const { return *Get<GameCameraMovement>(); }

    void OnRoomIn() { RestartRoutine("Enter", Enter()); }
    /// He has to arrive first, and the view after him.
    Routine Enter()
    {
        for (int i = 0; i < 4; ++i)
            co_await NextFrame();
        if (!LookPastFurniture())
            co_return;
        Movement().yawAxisSetting.InstantFollow();
        Movement().pitchAxisSetting.InstantFollow();
    }

    /// Whether that takes another view than before.
    bool LookPastFurniture()
    {
        const Player* man = Player::Instance();
        auto &yaw = Movement().yawAxisSetting, &pitch = Movement().pitchAxisSetting;
        if (!man || !man->WaypointStorage() || !view || !RoomStorage::CurrentRoomInScene() ||
            !yaw.hasAngleRange)
            return false;
        const Vec2 before{yaw.defaultAngle, pitch.defaultAngle};
        const float shownYaw = yaw.smoothAngle.Value(), shownPitch = pitch.smoothAngle.Value();
        Vec2 best;
        float least = Unlimited;
        for (const float up : pitches)
            for (const float aside : yaws) {
                yaw.defaultAngle = usualYaw + aside;
                pitch.defaultAngle = usualPitch + up;
                Turn(yaw, yaw.TargetAngle());
                Turn(pitch, pitch.TargetAngle());
                const float cost = std::max(ShareHidden(*man, view->CameraPosition()) - mayBeHidden, 0.0f) +
                    (std::abs(aside) + up) * 0.004f;
                if (cost < least) {
                    least = cost;
                    best = {aside, up};
                }
            }
        yaw.defaultAngle = usualYaw + best.x;
        pitch.defaultAngle = usualPitch + best.y;
        Turn(yaw, shownYaw);
        Turn(pitch, shownPitch);
        return before.x != yaw.defaultAngle || before.y != pitch.defaultAngle;
    }
    static void Turn(const GameCameraMovement::RotationAxisSetting& axis, float angle)
    {
        axis.axisTransform->LocalEulers(axis.eulerAngleAxis * angle);
    }

    static float ShareHidden(const Player& man, Vec3 lens)
    {
        using enum PlayerWaypointType;
        constexpr float skin = 0.15f; ///< What he lies on doesn't hide him.
        constexpr std::pair<PlayerWaypointType, float> parts[] = {
            {Head, 3}, {Chest, 2}, {HandRight, 1}, {HandLeft, 1}, {FootRight, 1}, {FootLeft, 1}};
        float hidden = 0, all = 0;
        for (const auto& [part, weight] : parts) {
            const Vec3 way = man.WaypointStorage()->GetWaypoint(part)->Position() - lens;
            const std::vector<Hit> hits = Physics::RaycastAll(lens, way, std::max(way.Length() - skin, 0.0f));
            all += weight;
            if (std::ranges::any_of(hits, [&](const Hit& hit) { return !hit.collider->GetAbove<Player>(); }))
                hidden += weight;
        }
        return hidden / all;
    }

    float usualYaw = 0, usualPitch = 0;
    bool wasPlaying = false;

    DESCRIBE(GameCameraClearStart, Component, (view, yaws, pitches, mayBeHidden))
};

}
