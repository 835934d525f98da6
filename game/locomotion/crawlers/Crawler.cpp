/*
 * Holds one record of the ground: collider, normal, point and a heading that lies in the surface.
 * A mover finds a surface with GroundRaycast or CanClimbOn, reports it through UpdateGroundInfo
 * and then writes the heading again, since a new normal doesn't re-project the old one. The slope
 * and rotation queries read only this record, so they are as fresh as the last report.
 */
#include "game/locomotion/crawlers/Crawler.h"
#include "engine/physics/Collider.h"
#include "game/locomotion/walker/StickyWalkerBillboardGround.h"

namespace game {

void Crawler::OnEnable()
{
    UpdateGroundInfo(nullptr, transform->Position(), transform->Up());
    DirForward(transform->Forward());
}

void Crawler::GroundCollider(Collider* value)
{
    if (value == groundCollider)
        return;
    Collider* const before = groundCollider;
    groundCollider = value;
    GroundColliderChanged.Raise(this, value, before);
}

void Crawler::UpdateGroundInfo(Collider* collider, Vec3 point, Vec3 normal)
{
    // Listeners to GroundColliderChanged run inside this call, while the normal and the point are
    // still those of the old ground.
    GroundCollider(collider);
    GroundNormal(normal);
    groundPoint = point;
}

Vec3 Crawler::GroundSlopeClimbDir() const
{
    if (groundNormal == Vec3::Up || groundNormal == Vec3::Down)
        return dirForward;
    // A normal of (0.6, 0.8, 0) gives (-0.48, 0.36, 0), which normalizes to (-0.8, 0.6, 0).
    return groundNormal.y == 0 ? Vec3::Up : ProjectOnPlane(Vec3::Up, groundNormal).Normalized();
}

float Crawler::DirTowardsClimbOrSlide() const
{
    // On a floor the climb direction is the heading itself, whose cosine would be 1, so flat
    // ground needs its own answer.
    if (groundNormal == Vec3::Up)
        return 0;
    return groundNormal == Vec3::Down ? 1 : std::cos(Angle(dirForward, GroundSlopeClimbDir()) * Radians);
}

Quat Crawler::DirRotation() const
{
    // Who was told to look along the normal still stands on the ground.
    return dirForward == Vec3::Zero ? Quat::FromTo(Vec3::Up, groundNormal)
                                    : Quat::Look(dirForward, groundNormal);
}

void Crawler::TurnDirForward(float turnDeltaAngle)
{
    DirForward(DirRotation() * (Quat::AngleAxis(turnDeltaAngle, Vec3::Up) * Vec3::Forward));
}

void Crawler::TeleportTo(Vec3 position, Quat rotation, bool invokeEvent)
{
    OnTeleportStarted(position, rotation);
    DirForward(rotation * Vec3::Forward);
    UpdateGroundInfo(nullptr, position, rotation * Vec3::Up);
    if (dirForward == Vec3::Zero)
        DirForward(rotation * Vec3::Forward);
    if (invokeEvent)
        Teleported.Raise(this, position, rotation);
}

void Crawler::TeleportTo(Transform* waypoint)
{
    if (waypoint)
        TeleportTo(waypoint->Position(), waypoint->Rotation(), true);
}

bool Crawler::LandOnNearbyGround(Vec3 origin, bool invokeEvent)
{
    Hit nearest;
    for (Vec3 direction : {Vec3::Up, Vec3::Down, Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back}) {
        Hit hit;
        if (GroundRaycast({origin, direction}, hit, Unlimited) &&
            (!nearest || Distance(origin, hit.point) < Distance(origin, nearest.point)))
            nearest = hit;
    }
    if (!nearest)
        return false;
    const Vec3 forward = ProjectOnPlane(transform->Forward(), nearest.normal).Normalized();
    TeleportTo(nearest.point, Quat::Look(forward, nearest.normal), invokeEvent);
    return true;
}

Crawler::Hits::Hits(const Ray& ray, float distance, LayerMask mask)
    : count(Physics::RaycastInto(hits, ray.origin, ray.direction, distance, {mask}))
{}

bool Crawler::GroundRaycast(
    const Ray& ray, Hit& groundHit, float distance, LayerMask mask, const Tags& tags) const
{
    groundHit = {};
    // What can't be climbed doesn't block the ray, which goes on to the next hit. The check is
    // virtual, so the demands of a derived crawler count here too.
    for (const Hit& hit : Hits(ray, distance, mask))
        if (CanClimbOn(hit, tags)) {
            groundHit = hit;
            return true;
        }
    return false;
}

bool Crawler::CanClimbOn(Collider* collider, Vec3, Vec3 normal, const Tags& tags) const
{
    if (!collider || collider->IsTrigger())
        return false;
    const SceneObject& ground = *collider->object;
    if (std::any_of(tags.begin(), tags.end(), [&](const std::string& tag) { return ground.HasTag(tag); }))
        return false;
    // The reference is the present ground and moves along with it: at 15 degrees a floor admits a
    // ramp of 10 but not one of 20, yet from the first ramp the second is allowed.
    if (lockGroundNormal && Angle(normal, groundNormal) > lockNormalAngleThreshold)
        return false;
    const Ref<StickyWalkerBillboardGround> billboard = ground.Get<StickyWalkerBillboardGround>();
    return !billboard || billboard->IsGroundNormalValid(normal);
}

}
