#include "engine/rendering/Camera.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/player/Player.h"

namespace game {

/// Turns the man's head about his neck toward the camera, unless he is out cold.
class PlayerHeadYawToCamera : public Component
{
public:
    Ref<Transform> headBone;
    Vector3Axis upAxis{Vector3Axis::AxisTypes::Y}, faceAxis{Vector3Axis::AxisTypes::Z};
    float yawAngleRange = 90; ///< To either side.
    SmoothFloat smoothYawAngle{0.5f, 1, 0, 180, 0};
    NumberScaler strengthScaler;

    void OnStart() override
    {
        player = GetAbove<Player>();
        scaleByPlayerState = strengthScaler.AddNumber("by Player State (Dead, Fainted)", 1);
    }
    void OnAfterFrame() override
    {
        if (player)
            scaleByPlayerState->value = player->IsDead() || player->IsFainted() ? 0 : 1;
        const Camera* camera = Camera::Main();
        if (!headBone || !headBone->Parent() || !camera)
            return;
        const Vec3 up = upAxis.AxisVector();
        const Vec3 toCamera =
            headBone->Parent()->DirectionToLocal(camera->transform->Position() - headBone->Position());
        const float yaw = SignedAngle(faceAxis.AxisVector(), ProjectOnPlane(toCamera, up).Normalized(), up);
        smoothYawAngle.FollowToTargetValue(
            strengthScaler.Value() * Clamp(yaw, -yawAngleRange, yawAngleRange));
        headBone->LocalRotation(Quat::AngleAxis(smoothYawAngle.Value(), up));
    }

private:
    Ref<Player> player;
    NumberStack::Number scaleByPlayerState;

    DESCRIBE(PlayerHeadYawToCamera, Component,
        (headBone, upAxis, faceAxis, yawAngleRange, smoothYawAngle, strengthScaler))
};

}
