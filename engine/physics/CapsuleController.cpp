/*
 * Moves an upright capsule by casting it ahead instead of by forces. Move goes up to the first
 * thing in the way, turns what is left of the way along it with Slide, and casts again, a few
 * times at most. All of this happens to a copy of the world shape. The transform is written once,
 * after the last turn, and only then do listeners hear what was met.
 */
#include "engine/physics/CapsuleController.h"
#include "engine/physics/Rigidbody.h"
#include "engine/system/Log.h"

namespace engine {

void CapsuleController::Radius(float value)
{
    radius = value;
    Reshape();
}

void CapsuleController::Height(float value)
{
    height = value;
    Reshape();
}

void CapsuleController::Centre(Vec3 value)
{
    centre = value;
    Reshape();
}

// The inverse rotation cancels the one that WorldShape applies, so the capsule stays upright
// however its object turns. The wider of X and Z sets the radius: 0.5 at scale (2,1,3) gives 1.5.
Shape CapsuleController::Form(Vec3 scale) const
{
    return Shape::Capsule(Scale(centre, scale), radius * std::max(std::abs(scale.x), std::abs(scale.z)),
        height * scale.y, transform->Rotation().Inverse());
}

// Looks further than the way by the skin, to notice things the capsule would end up too close to.
// The cast takes all layers, so layers and ignored pairs are sorted out here.
Hit CapsuleController::Ahead(const Shape& capsule, Vec3 way) const
{
    Hit hits[16];
    const int count = Physics::CastInto(hits, capsule, way, way.Length() + skinWidth, {.mask = {~0u}});
    for (const Hit& hit : std::span(hits, count))
        if (hit.collider != this && Physics::Touch(object->Layer(), hit.collider->object->Layer()) &&
            !Physics::IsIgnored(this, hit.collider))
            return hit;
    return {};
}

// A slope that is too steep acts as an upright wall, but only against going up; sliding down it
// stays possible. At 60 degrees, a level way straight at it would climb, and becomes zero instead.
Vec3 CapsuleController::Slide(Vec3 way, Vec3 normal) const
{
    const Vec3 along = ProjectOnPlane(way, normal);
    const bool isTooSteep = normal.y > 0 && Angle(normal, Vec3::Up) > slopeLimit;
    return isTooSteep && along.y > 0 ? ProjectOnPlane(way, Vec3{normal.x, 0, normal.z}) : along;
}

int CapsuleController::Move(Vec3 way)
{
    if (!IsFinite(way)) {
        Log::Warning(this, "a move that is not finite was refused");
        return touches;
    }
    constexpr int mostTurns = 5;
    constexpr float flat = 0.1f; ///< What leans less is a wall.
    Physics::SyncTransforms();
    Shape capsule = WorldShape();
    const Vec3 start = capsule.position;
    ControllerHit met[mostTurns];
    int count = 0;
    touches = Nothing;
    const bool goesDown = way.y < 0;
    while (count < mostTurns && way.Length() > 1e-5f) {
        const Hit hit = Ahead(capsule, way);
        if (!hit) {
            capsule.position += way;
            break;
        }
        // Stops short by the skin: at a distance of 0.5 and a skin of 0.02 it goes 0.48. If
        // already closer than the skin, it stays put rather than moving back.
        const Vec3 done = way.Normalized() * std::max(hit.distance - skinWidth, 0.0f);
        capsule.position += done;
        touches |= hit.normal.y > flat ? Below : hit.normal.y < -flat ? Above : Sides;
        way = Slide(way - done, hit.normal);
        // Between two things there is only the way along both.
        if (count > 0 && Dot(way, met[count - 1].normal) < 0)
            way = Project(way, Cross(met[count - 1].normal, hit.normal));
        met[count++] = {this, hit.collider, hit.body, hit.point, hit.normal};
    }
    // A way that grazes the floor meets it only far ahead, and would sink through the skin meanwhile.
    constexpr Vec3 feeler{0, -0.001f, 0};
    if (goesDown && !(touches & Below) && count < mostTurns)
        if (const Hit floor = Ahead(capsule, feeler); floor && floor.normal.y > flat) {
            // Sets the gap to the floor to exactly the skin. At a distance of 0.015 and a skin of
            // 0.02 the capsule rises by 0.005.
            capsule.position.y += skinWidth - floor.distance;
            touches |= Below;
            met[count++] = {this, floor.collider, floor.body, floor.point, floor.normal};
        }
    transform->Position(transform->Position() + capsule.position - start);
    // An upright wall touches all of the straight part. Rounding must not put the point on either cap.
    for (ControllerHit& hit : std::span(met, count))
        if (std::abs(hit.normal.y) < 0.01f)
            hit.point.y = Lerp(hit.point.y, capsule.position.y, 0.02f);

    // Components are counted anew at each step, because a listener may add or remove some.
    for (const ControllerHit& hit : std::span(met, count))
        for (std::size_t i = 0; i < object->Components().size(); ++i)
            if (auto* listener = object->Components()[i]->As<ControllerListener>(); listener && hit.collider)
                listener->OnControllerHit(hit);
    return touches;
}

}
