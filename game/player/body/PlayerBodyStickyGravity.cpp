#include "game/player/body/PlayerBodyStickyGravity.h"

namespace game {

namespace {

// Halfway between a ceiling and the floor gravity points to some side. All sides are as near, so without a
// favourite the least unevenness of the ceiling would throw the limbs about.
Vec3 GravityAxis(Vec3 normal, float strength)
{
    const float ceiling = InverseLerp(-0.9f, -1, normal.Normalized().y);
    if (ceiling <= 0 || strength <= 0)
        return GroundDetectorGroup::GetGravityAxis(normal, strength);
    const Vec3 turnAxis = Cross(Vec3::Up, normal + Vec3::Forward * ceiling).Normalized();
    return Quat::AngleAxis(Angle(Vec3::Up, normal) * Clamp01(strength), turnAxis) * Vec3::Up;
}

}

void PlayerBodyStickyGravity::OnPhysicsStep()
{
    if (!body)
        return;
    const float ground = ScaledGroundGravity(), world = ScaledWorldGravity();
    for (const Ref<Rigidbody>& bone : body->ChildRigidbodies()) {
        if (!bone)
            continue;
        const auto [strength, normal] = body->GetGroundStickyInfo(bone->WorldCentreOfMass());
        bone->AddForce(GravityAxis(normal, strength) * Lerp(world, ground, strength), PushMode::Acceleration);
    }
}

}
