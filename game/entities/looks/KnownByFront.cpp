/*
 * Finds where the front of a thing has its face, and turns the thing's look toward a lens. A box
 * in the thing's own frame is measured from its colliders, and the face is placed on it. TurnFor
 * gives the smallest turn that brings the front near enough to the lens; TurnTo applies it to the
 * look alone and remembers the old pose, which TurnBack restores.
 */
#include "game/entities/looks/KnownByFront.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"

namespace game {

const Bounds& KnownByFront::OwnBox() const
{
    // Measured at most once per step; further calls in the same step get the stored box.
    if (std::exchange(lastMeasured, Time::StepCount()) == Time::StepCount())
        return ownBox;
    const Ref<Rigidbody> body = Get<Rigidbody>(); // What is drawn may be a bit behind it.
    const Vec3 place = body ? body->Position() : transform->Position();
    const Quat toOwn = (body ? body->Rotation() : transform->Rotation()).Inverse();
    std::optional<Bounds> box;
    for (const Ref<Collider>& part : Get<GameEntity>()->PhysicsInfo().CollidersExcludingTriggers()) {
        if (!part || !part->EnabledAndActive())
            continue;
        Shape shape = part->WorldShape();
        // Shapes are brought into the body's frame before they are united, so the box doesn't
        // swell when the thing stands askew.
        shape.position = toOwn * (shape.position - place);
        shape.rotation = toOwn * shape.rotation;
        Unite(box, shape.Bounds());
    }
    if (!box) {
        const Bounds drawn = Get<GameEntity>()->GetBoundsSafely();
        box = {toOwn * (drawn.center - place), drawn.extents};
    }
    return ownBox = *box;
}

Bounds KnownByFront::Face(Quat turn) const
{
    const Bounds& box = OwnBox();
    const float size = std::min(box.extents.x, box.extents.y) * faceSize;
    // Keeps the face at least one size ahead of the centre, even on flat things: at size 0.2, a
    // half depth of 0.1 gives 0.2 and one of 1 gives 0.8, before faceAhead.
    const Vec3 way{0, box.extents.y * faceHeight, std::max(box.extents.z - size, size) * faceAhead};
    const Vec3 middle = Get<GameEntity>()->GetCachedBoundsSafely().center,
               face = transform->Position() + transform->Rotation() * (box.center + way);
    // Turned about the same middle as in TurnTo, so a turn can be tried here before it is made.
    return {middle + turn * (face - middle), Vec3::One * size};
}

// First about the vertical, so that what stands stands on, be it on its head.
Quat KnownByFront::TurnFor(Vec3 lens) const
{
    const Vec3 way = (lens - Get<GameEntity>()->GetCachedBoundsSafely().center).Normalized();
    // Only what exceeds the allowance is turned: if 30 degrees aside are allowed, an angle of 50
    // gives 20 and one of 25 gives 0.
    const auto turnFor = [this](float angle) { return angle - Clamp(angle, -mayLookAside, mayLookAside); };
    Vec3 ahead = transform->Forward();
    Quat turn = Quat::Identity;
    constexpr float upright = 0.3f;
    // A front that points almost straight up or down has no dependable yaw, so that step is left
    // out.
    if (const Vec3 level = ProjectOnPlane(ahead, Vec3::Up); level.Length() > upright) {
        const float yaw = SignedAngle(level, ProjectOnPlane(way, Vec3::Up), Vec3::Up);
        turn = Quat::AngleAxis(turnFor(yaw), Vec3::Up);
        ahead = turn * ahead;
    }
    // What still parts the front from the lens, mostly height, is taken up second and so applied
    // after the yaw.
    return RotateToward(Quat::Identity, Quat::FromTo(ahead, way), turnFor(Angle(ahead, way))) * turn;
}

Quat KnownByFront::TurnInHandFor(Vec3 lens) const
{
    // A thing in the hand is first set upright, whatever its tilt, and then turned about the
    // vertical alone.
    const Quat upright = Quat::FromTo(transform->Up(), Vec3::Up);
    const Vec3 ahead = upright * transform->Forward(),
               way = ProjectOnPlane(lens - transform->Position(), Vec3::Up);
    const float yaw = SignedAngle(ahead, way, Vec3::Up);
    return Quat::AngleAxis(yaw - Clamp(yaw, -mayLookAside, mayLookAside), Vec3::Up) * upright;
}

void KnownByFront::TurnTo(Vec3 lens, float share)
{
    const auto animator = GetBelow<GameEntityHashtagStatesAnimator>();
    // A look that is already turned is left alone, or its turned pose would be stored as the usual
    // one. TurnBack has to come first.
    if (!animator || usual)
        return;
    Transform& look = *animator->transform;
    usual = {&look, look.LocalPosition(), look.LocalRotation()};
    const Vec3 middle = Get<GameEntity>()->GetCachedBoundsSafely().center;
    const Quat turn = Slerp(Quat::Identity, TurnFor(lens), share), lay = transform->Rotation();
    const auto heightOf = [this](Quat rotation) {
        const Vec3 up = rotation.Inverse() * Vec3::Up;
        // Half the height of the own box in that rotation. With extents (0.5, 0.1, 0.5), lying
        // flat gives 0.1 and standing on edge 0.5, so the look rises by 0.4 and doesn't sink into
        // the ground.
        return Dot(OwnBox().extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)});
    };
    const Vec3 rise = Vec3::Up * std::max(heightOf(turn * lay) - heightOf(lay), 0.0f);
    look.PositionAndRotation(middle + turn * (look.Position() - middle) + rise, turn * look.Rotation());
}

void KnownByFront::TurnBack()
{
    if (usual && usual->look) {
        usual->look->LocalPosition(usual->position);
        usual->look->LocalRotation(usual->rotation);
    }
    // Forgotten even if the look is gone by now, so that TurnTo can work again.
    usual.reset();
}

}
