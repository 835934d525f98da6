/*
 * Turns a prop's heaviest body step by step until its yaw, pitch and roll lie within set ranges
 * around the rotation that faces the main camera, and its other bodies toward their default
 * rotations. A prop that is held fixed has to be freed for each frame in which it is turned. While
 * the component is enabled it asks for the body's own rotation to be frozen, so that this turning
 * governs it.
 */
#include "game/entities/looks/GameEntityLookAtCamera.h"
#include "engine/rendering/Camera.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

namespace {

struct Angles
{
    float yaw, pitch, roll;

    static Angles Of(Quat rotation)
    {
        using namespace MathAddons;
        return {FormatAngleInDegree(GetYawAngleFromRotation(rotation)),
            FormatAngleInDegree(GetPitchAngleFromRotation(rotation)),
            FormatAngleInDegree(GetRollAngleFromRotation(rotation))};
    }
    /// But for the noise of arithmetic, which must not keep a fixed prop free.
    bool IsNear(const Angles& other) const
    {
        constexpr float noise = 0.01f;
        // Compared as differences of angles, so that two values on either side of the wrap still
        // count as near.
        return std::abs(DeltaAngle(yaw, other.yaw)) < noise &&
            std::abs(DeltaAngle(pitch, other.pitch)) < noise &&
            std::abs(DeltaAngle(roll, other.roll)) < noise;
    }
};

void FreeForOneFrame(GameEntity& entity)
{
    // Does nothing for a prop without that function. It lasts one frame, so it is called again in
    // each step that turns something.
    if (auto* fixed = entity.TryGetHashtagFunction<FixedHashtagFunc>())
        fixed->DisableFixedForOneFrame();
}

}

float GameEntityLookAtCamera::KeepAngleInRange(
    float angle, float targetAngle, ClampRangeFloat deltaAngleRange)
{
    // The offset is clamped, not the angle: with a target of 10 and a range of -30 to 30, an angle
    // of 50 has offset 40, is held at 30 and comes out as 40.
    const float offset = deltaAngleRange.Clamp(MathAddons::FormatAngleInDegree(angle - targetAngle));
    return MathAddons::FormatAngleInDegree(targetAngle + offset);
}

void GameEntityLookAtCamera::SetFreezeRotationForMyEntity(bool value)
{
    // The request is made in the name of this component, so enabling and disabling have to come in
    // pairs.
    if (Rigidbody* body = MyEntity() ? MyEntity()->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr)
        RigidbodyPropertyStacker::SetFreezeRotationFor(body, value, this);
}

void GameEntityLookAtCamera::OnStart()
{
    // One that is on its way out must not take the other with it.
    if (IsDying())
        return;
    // The one that starts last stays, and its settings replace those of the earlier ones.
    for (GameEntityLookAtCamera* other : GetAll<GameEntityLookAtCamera>())
        if (other != this)
            Destroy(other);
}

void GameEntityLookAtCamera::OnPhysicsStep()
{
    GameEntity* entity = MyEntity();
    const Camera* camera = Camera::Main();
    Rigidbody* body = entity && camera ? entity->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
    if (!body)
        return;
    // Faces against the camera's line of view rather than toward its position, so the place of the
    // prop in the picture makes no difference.
    const bool isFreed =
        TurnMainBody(*body, Quat::Look(-camera->transform->Forward(), camera->transform->Up()));
    // TurnMainBody has already freed the prop if it turned it.
    if (TurnOtherBodies(*entity, *body) && !isFreed)
        FreeForOneFrame(*entity);
}

bool GameEntityLookAtCamera::TurnMainBody(Rigidbody& body, Quat facing) const
{
    const Angles current = Angles::Of(body.Rotation()), standard = Angles::Of(facing);
    if (logInfo)
        Log::Info(this,
            "Yaw/Pitch/Roll current = ({0:f1}, {1:f1}, {2:f1}), standard = ({3:f1}, {4:f1}, {5:f1})",
            current.yaw, current.pitch, current.roll, standard.yaw, standard.pitch, standard.roll);
    // Each angle is held in its range by itself. The pitch range begins at 30 by default, so a
    // prop that faces the camera squarely is still tilted by 30.
    const Angles kept{KeepAngleInRange(current.yaw, standard.yaw, lookSettings.yawRange),
        KeepAngleInRange(current.pitch, standard.pitch, lookSettings.pitchRange),
        KeepAngleInRange(current.roll, standard.roll, lookSettings.rollRange)};
    if (kept.IsNear(current))
        return false;

    // Has to come before the body is moved. The entity is there, as the caller found the body
    // through it.
    FreeForOneFrame(*MyEntity());
    const Quat target = MathAddons::RotationFromYawPitchRoll(kept.yaw, kept.pitch, kept.roll);
    if (logInfo)
        Log::Info(this, "Rotate by {0:f2} to look at cam.", Angle(body.Rotation(), target));
    // At 180 degrees a second and steps of 0.02 seconds, this is at most 3.6 degrees a step.
    body.MoveRotation(RotateToward(body.Rotation(), target, lookSettings.rotateSpeed * Time::PhysicsStep()));
    return true;
}

bool GameEntityLookAtCamera::TurnOtherBodies(GameEntity& entity, const Rigidbody& mainBody) const
{
    const std::vector<Ref<Rigidbody>>& bodies = entity.PhysicsInfo().Rigidbodies();
    if (bodies.size() < 2 || !entity.Merchandise())
        return false;
    const auto mainIndex =
        static_cast<int>(std::find(bodies.begin(), bodies.end(), &mainBody) - bodies.begin());
    // Each call turns them all from where they are, so several in one step turn them no further than one.
    bool hasTurned = false;
    for (const Ref<Rigidbody>& other : bodies)
        if (other && other != &mainBody)
            hasTurned |= entity.Merchandise()->RotateChildRigidbodiesToDefaultRotations(
                &entity, mainIndex, lookSettings.rotateSpeed * Time::PhysicsStep());
    return hasTurned;
}

}
