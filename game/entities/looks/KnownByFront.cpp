#include "game/entities/looks/KnownByFront.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"

namespace game {

Bounds KnownByFront::Face(Quat turn) const
{
    const Bounds box = Get<GameEntity>()->GetCachedBoundsSafely();
    const float size = std::min(box.extents.x, box.extents.y) * faceSize;
    const auto reach = [&box](Vec3 way) { // A dog is longer than wide, and a teddy may lie.
        float end = Unlimited;
        for (int axis = 0; axis < 3; ++axis)
            if (const float part = std::abs(way[axis]); part > 0.01f)
                end = std::min(end, box.extents[axis] / part);
        return end;
    };
    const Vec3 ahead = transform->Forward(), up = transform->Up();
    const Vec3 way =
        up * (reach(up) * faceHeight) + ahead * (std::max(reach(ahead) - size, size) * faceAhead);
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

Quat KnownByFront::TurnInHandFor(Vec3 lens) const
{
    const Quat upright = Quat::FromTo(transform->Up(), Vec3::Up);
    const Vec3 ahead = upright * transform->Forward(),
               way = ProjectOnPlane(lens - transform->Position(), Vec3::Up);
    const float yaw = SignedAngle(ahead, way, Vec3::Up);
    return Quat::AngleAxis(yaw - Clamp(yaw, -mayLookAside, mayLookAside), Vec3::Up) * upright;
}

/// Beside one, its head would be in it now.
static Vec3 WayOutOfWall(const Bounds& face, Vec3 middle)
{
    constexpr float cheeks = 1.6f;
    const Vec3 way = face.center - middle;
    for (const Hit& hit :
        Physics::SphereCastAll(middle, face.extents.x * cheeks, way.Normalized(), way.Length()))
        if (!hit.body && !GameEntity::GetFrom(hit.collider.Get()))
            return hit.normal *
                ((way.Length() - hit.distance) * std::max(-Dot(way.Normalized(), hit.normal), 0.0f));
    return Vec3::Zero;
}

void KnownByFront::TurnTo(Vec3 lens, std::optional<Vec3> hand, Quat on)
{
    GameEntity* prop = Get<GameEntity>();
    const auto animator = GetBelow<GameEntityHashtagStatesAnimator>();
    if (!prop || !animator || usual)
        return;
    Transform& look = *animator->transform;
    usual = {&look, look.LocalPosition(), look.LocalRotation()};
    const Vec3 middle = prop->GetCachedBoundsSafely().center;
    const Quat turn = on * TurnFor(lens);
    const Vec3 pivot = hand.value_or(middle);
    look.PositionAndRotation(
        pivot + turn * (look.Position() - pivot) + WayOutOfWall(Face(turn), middle), turn * look.Rotation());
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
