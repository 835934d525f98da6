#pragma once
#include "engine/physics/Physics.h"
#include "game/Game.h"

namespace game {

/// Knows the ground under something that walks, be it floor, wall or ceiling, and which way along it is
/// ahead. What derives from it decides how a motion is carried out.
class Crawler : public Component
{
public:
    using Tags = std::vector<std::string>;

    LayerMask groundHitMask{~0u};
    Tags unclimbableTags{"Unclimbable"};
    bool lockGroundNormal = false; ///< Only surfaces that lie nearly like the present ground are climbable.
    float lockNormalAngleThreshold = 15;

    Event<Crawler*, Collider*, Collider*> GroundColliderChanged; ///< The new one, then the old one.
    Event<Crawler*, Vec3, Quat> Teleported;

    bool IsGrounded() const { return groundCollider; }
    Collider* GroundCollider() const { return groundCollider; }
    void GroundCollider(Collider* value);
    Vec3 GroundNormal() const { return groundNormal; }
    void GroundNormal(Vec3 value) { groundNormal = value.Normalized(); }
    Vec3 GroundPoint() const { return groundPoint; }
    void GroundPoint(Vec3 value) { groundPoint = value; }
    /// Lies in the ground: what is written is projected onto it, so write the normal first.
    Vec3 DirForward() const { return dirForward; }
    void DirForward(Vec3 value) { dirForward = ProjectOnPlane(value, groundNormal).Normalized(); }
    Quat DirRotation() const;

    float GroundSlopeAngle() const { return Angle(groundNormal, Vec3::Up); }
    /// Uphill; on flat ground, where nothing is uphill, ahead.
    Vec3 GroundSlopeClimbDir() const;
    /// 1 where ahead is uphill, -1 downhill.
    float DirTowardsClimbOrSlide() const;

    virtual void UpdateGroundInfo(Collider* collider, Vec3 point, Vec3 normal);
    void ClearGroundInfo() { GroundCollider(nullptr); }

    /// Carries out a way through the world within this step.
    virtual void Move(Vec3 motion) = 0;
    /// X to the right, Y off the ground, Z ahead.
    void MoveAlongDirForward(Vec3 dirForwardMotion) { Move(DirRotation() * dirForwardMotion); }
    /// Positive degrees turn to the right.
    void TurnDirForward(float turnDeltaAngle);

    void TeleportTo(Vec3 position, Quat rotation, bool invokeEvent);
    void TeleportTo(Transform* waypoint);
    /// Goes to the nearest ground in the six directions of the world; tells whether there was any.
    bool LandOnNearbyGround(Vec3 origin, bool invokeEvent);
    bool LandOnNearbyGround(Vec3 origin) { return LandOnNearbyGround(origin, true); }

    /// The nearest climbable thing that the ray meets; the direction may have any length.
    bool GroundRaycast(
        const Ray& ray, Hit& groundHit, float distance, LayerMask mask, const Tags& unclimbableTags) const;
    bool GroundRaycast(const Ray& ray, Hit& groundHit, float distance) const
    {
        return GroundRaycast(ray, groundHit, distance, groundHitMask, unclimbableTags);
    }
    bool CanClimbOn(const Hit& hit, const Tags& unclimbableTags) const
    {
        return CanClimbOn(hit.collider, hit.point, hit.normal, unclimbableTags);
    }
    virtual bool CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& unclimbableTags) const;

    void OnEnable() override;

protected:
    /// Before a teleport changes the ground.
    virtual void OnTeleportStarted(Vec3 position, Quat rotation) = 0;

    /// All that a ray meets, the nearest first.
    class Hits
    {
    public:
        Hits(const Ray& ray, float distance, LayerMask mask);
        const Hit* begin() const { return hits.data(); }
        const Hit* end() const { return hits.data() + count; }

    private:
        std::array<Hit, 24> hits;
        int count;
    };

private:
    Ref<Collider> groundCollider;
    Vec3 dirForward = Vec3::Forward;
    Vec3 groundNormal = Vec3::Up;
    Vec3 groundPoint;

    DESCRIBE(Crawler, Component, (groundHitMask, unclimbableTags, lockGroundNormal, lockNormalAngleThreshold),
        (IsGrounded, (void(Collider*))GroundCollider, (void(Vec3))GroundNormal, (void(Vec3))GroundPoint,
            (void(Vec3))DirForward, DirRotation, GroundSlopeAngle, GroundSlopeClimbDir,
            DirTowardsClimbOrSlide, ClearGroundInfo, Move, MoveAlongDirForward, TurnDirForward,
            (void(Transform*))TeleportTo, (bool(Vec3))LandOnNearbyGround))
};

}
