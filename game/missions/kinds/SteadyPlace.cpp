#include "game/missions/kinds/SteadyPlace.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"

namespace game {

void SteadyPlace::Keep(GameEntity* place)
{
    const bool isLeftAlone = place && place->IsPlaceable() && !place->PlayerInteractions().HasPicked();
    Rigidbody* found = isLeftAlone ? place->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
    if (found && found->Kinematic())
        found = nullptr;
    if (found != body)
        Take(found);
    if (body)
        StandUp();
}

void SteadyPlace::Take(Rigidbody* other)
{
    constexpr float heavier = 5;
    if (body) {
        body->Mass(body->Mass() / heavier); // Another line may have made it heavier, too.
        body->FreezeRotation(false);
    }
    body = other;
    if (body)
        body->Mass(body->Mass() * heavier);
}

void SteadyPlace::StandUp() const
{
    constexpr float straight = 3, speed = 150, still = 0.5f;
    const Quat now = body->Rotation();
    const Vec3 up = now * Vec3::Up;
    const bool stands = Angle(up, Vec3::Up) < straight;
    if (stands != body->FreezeRotation())
        body->FreezeRotation(stands);
    if (!stands && body->Velocity().Length() < still)
        body->MoveRotation(RotateToward(now, Quat::FromTo(up, Vec3::Up) * now, speed * Time::Delta()));
}

}
