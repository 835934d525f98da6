#include "game/player/body/PlayerBodyStickyGravity.h"
#include "engine/rendering/DebugLines.h"

namespace game {

namespace {

// Halfway between a ceiling and the floor gravity points to some side. All sides are as near, so without a
// favourite the least unevenness of the ceiling would throw the limbs about.
Vec3 GravityAxis(Vec3 normal, float strength)
{
    const Vec3 ceiling = normal.Normalized();
    const float favour = InverseLerp(-0.9f, -1, ceiling.y);
    if (favour <= 0)
        return GroundDetectorGroup::GetGravityAxis(normal, strength);
    const Vec3 halfway = (Vec3::Up + ceiling + Vec3::Forward * favour).Normalized();
    return strength < 0.5f ? GroundDetectorGroup::GetGravityAxis(halfway, 2 * strength)
                           : Slerp(halfway, ceiling, 2 * strength - 1);
}

}

void PlayerBodyStickyGravity::OnPhysicsStep()
{
    if (!body)
        return;
    const float ground = ScaledGroundGravity(), world = ScaledWorldGravity();
    for (const Ref<Rigidbody>& bone : body->ChildRigidbodies()) {
        if (!bone || bone->UseGravity()) // What falls by itself hangs, also from the ceiling.
            continue;
        const Vec3 centre = bone->WorldCentreOfMass();
        const auto [strength, normal] = body->GetGroundStickyInfo(centre);
        const Vec3 pull = GravityAxis(normal, strength) * Lerp(world, ground, strength);
        bone->AddForce(pull, PushMode::Acceleration);
        if (logInfo)
            DebugLines::Ray(centre, pull * 0.1f, Color::Black);
    }
}

}
