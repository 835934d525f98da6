/*
 * Keeps a loose, placeable prop that isn't being carried five times heavier, turns it upright, and
 * freezes its rotation while it stands. Take and Freeze remember what they changed and undo it
 * when the target changes or goes, so Keep needs calls that go on, with null to let go.
 */
#include "game/missions/kinds/SteadyPlace.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityScaler.h"

namespace game {

void SteadyPlace::Keep(GameEntity* place)
{
    const bool isLeftAlone = place && place->IsPlaceable() && !place->PlayerInteractions().HasPicked();
    Rigidbody* body = isLeftAlone ? place->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
    const bool isLoose = body && !body->Kinematic();
    Take(isLoose ? place : nullptr);
    if (isLoose)
        StandUp(*body);
    else
        Freeze(nullptr);
}

void SteadyPlace::Take(GameEntity* other)
{
    constexpr float heavier = 5;
    if (other == kept)
        return;
    if (kept)
        kept->Scaler().MultiplyMass(1 / heavier);
    kept = other;
    if (kept)
        kept->Scaler().MultiplyMass(heavier);
}

void SteadyPlace::StandUp(Rigidbody& body)
{
    constexpr float straight = 3, speed = 150, still = 0.5f;
    const Quat now = body.Rotation();
    const Vec3 up = now * Vec3::Up;
    const bool stands = Angle(up, Vec3::Up) < straight;
    // A body that has tipped past the limit is released before it is turned.
    Freeze(stands ? &body : nullptr);
    // Waits until it has nearly stopped, then turns it by 3 degrees in a frame of 0.02 seconds.
    if (!stands && body.Velocity().Length() < still)
        body.MoveRotation(RotateToward(now, Quat::FromTo(up, Vec3::Up) * now, speed * Time::Delta()));
}

void SteadyPlace::Freeze(Rigidbody* other)
{
    if (other == frozen)
        return;
    RigidbodyPropertyStacker::SetFreezeRotationFor(frozen, false, keeper);
    frozen = other;
    RigidbodyPropertyStacker::SetFreezeRotationFor(frozen, true, keeper);
}

}
