#include "game/player/face/PlayerHeadYawToCamera.h"
#include "engine/rendering/Camera.h"
#include "game/player/Player.h"

namespace game {

void PlayerHeadYawToCamera::OnStart()
{
    player = GetAbove<Player>();
    scaleByPlayerState = strengthScaler.AddNumber("by Player State (Dead, Fainted)", 1);
}

void PlayerHeadYawToCamera::OnAfterFrame()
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
    smoothYawAngle.FollowToTargetValue(strengthScaler.Value() * Clamp(yaw, -yawAngleRange, yawAngleRange));
    headBone->LocalRotation(Quat::AngleAxis(smoothYawAngle.Value(), up));
}

Quat PlayerHeadYawToCamera::TurnToward(Vec3 lens) const
{
    const Vec3 ahead = faceAxis.AxisVector(), up = upAxis.AxisVector();
    const Vec3 way = headBone->Parent()->DirectionToLocal(lens - headBone->Position()).Normalized();
    const Quat turn = RotateToward(Quat::Identity, Quat::FromTo(ahead, way), lensAngleRange);
    return WithinNeck(Quat::Look(turn * ahead, up) * Quat::Look(ahead, up).Inverse());
}

/// Bent further, his skin would tear off his collar.
Quat PlayerHeadYawToCamera::WithinNeck(Quat turn) const
{
    const Vec3 up = upAxis.AxisVector(), spine = headBone->Parent()->LocalRotation().Inverse() * up;
    const float bend = Angle(spine, turn * up);
    const float most = std::max(neckRange, Angle(spine, up));
    return RotateToward(Quat::Identity, Quat::FromTo(turn * up, spine), std::max(bend - most, 0.0f)) * turn;
}

void PlayerHeadYawToCamera::LookInto(Vec3 lens, float share)
{
    if (!headBone || !headBone->Parent())
        return;
    if (!usualTurn)
        usualTurn = headBone->LocalRotation();
    headBone->LocalRotation(Slerp(*usualTurn, TurnToward(lens), share));
}

void PlayerHeadYawToCamera::LookAway()
{
    if (usualTurn && headBone)
        headBone->LocalRotation(*usualTurn);
    usualTurn.reset();
}

PlayerHeadYawToCamera::Face PlayerHeadYawToCamera::FaceToward(Vec3 lens) const
{
    if (!headBone || !headBone->Parent())
        return {};
    const Quat turn = headBone->Parent()->Rotation() * TurnToward(lens);
    const Quat axes = turn * Quat::Look(faceAxis.AxisVector(), upAxis.AxisVector());
    const auto at = [&](Vec3 feature) { return headBone->Position() + axes * feature; };
    return {{at({-0.07f, 0.17f, 0.2f}), at({0.07f, 0.17f, 0.2f}), at({0, 0.23f, 0.2f}), at({0, 0.12f, 0.25f}),
                at({0, 0.05f, 0.2f})},
        axes * Vec3::Forward};
}

}
