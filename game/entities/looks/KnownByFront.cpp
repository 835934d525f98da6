#include "game/entities/looks/KnownByFront.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"

namespace game {

Bounds KnownByFront::Face(Quat turn) const
{
    const Bounds box = Get<GameEntity>()->GetCachedBoundsSafely();
    const float size = std::min(box.extents.x, box.extents.y) * faceSize;
    const Vec3 ahead = transform->Forward();
    float front = Unlimited; // A dog is longer than wide.
    for (int axis = 0; axis < 3; ++axis)
        if (const float part = std::abs(ahead[axis]); part > 0.01f)
            front = std::min(front, box.extents[axis] / part);
    const Vec3 way = transform->Up() * (box.extents.y * faceHeight) + ahead * std::max(front - size, size);
    return {box.center + turn * way, Vec3::One * size};
}

// First about the vertical, so that what stands stands on, be it on its head.
Quat KnownByFront::TurnFor(Vec3 lens) const
{
    const Vec3 way = (lens - Get<GameEntity>()->GetCachedBoundsSafely().center).Normalized();
    const auto turnFor = [this](float angle) { return angle - Clamp(angle, -mayLookAside, mayLookAside); };
    Vec3 ahead = transform->Forward();
    Quat turn = Quat::Identity;
    constexpr float upright = 0.3f;
    if (const Vec3 level = ProjectOnPlane(ahead, Vec3::Up); level.Length() > upright) {
        const float yaw = SignedAngle(level, ProjectOnPlane(way, Vec3::Up), Vec3::Up);
        turn = Quat::AngleAxis(turnFor(yaw), Vec3::Up);
        ahead = turn * ahead;
    }
    return RotateToward(Quat::Identity, Quat::FromTo(ahead, way), turnFor(Angle(ahead, way))) * turn;
}

void KnownByFront::TurnTo(Vec3 lens)
{
    GameEntity* prop = Get<GameEntity>();
    const auto animator = GetBelow<GameEntityHashtagStatesAnimator>();
    if (!prop || !animator || usual)
        return;
    Transform& look = *animator->transform;
    usual = {&look, look.LocalPosition(), look.LocalRotation()};
    const Vec3 middle = prop->GetCachedBoundsSafely().center;
    const Quat turn = TurnFor(lens);
    look.PositionAndRotation(middle + turn * (look.Position() - middle), turn * look.Rotation());
}

void KnownByFront::TurnBack()
{
    if (usual && usual->look) {
        usual->look->LocalPosition(usual->position);
        usual->look->LocalRotation(usual->rotation);
    }
    usual.reset();
}

}
