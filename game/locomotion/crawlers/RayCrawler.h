#pragma once
#include "framework/motion/bodies/RigidbodyMover.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// Walks along whatever it meets by feeling ahead with rays: up walls, over edges, and along with what moves
/// below it. It has no body of its own.
class RayCrawler : public Crawler
{
public:
    /// Where one step of a walk leads.
    struct WalkResult
    {
        float lengthLeft = 0;
        Vec3 position;
        Quat rotation; ///< Forward along the walk, up off the ground.
        bool stoppedByWall = false;
        Hit wallHit; ///< What couldn't be climbed.
        bool hasHitGround = false;
        Hit groundHit;
    };

    float stepOffset = 0.05f;     ///< How high above the ground it feels ahead: lower things are no obstacle.
    float borderPushBack = 0.02f; ///< Stays so far off a wall or an edge that it can't climb.
    float groundUpMinSpace = 0.02f; ///< Surfaces with less room above them can't be climbed.

    void Move(Vec3 motion) override;
    /// One step of a walk from anywhere; the crawler itself stays where it is.
    WalkResult StickyWalk(Vec3 origin, Quat rotation, float length, const Tags& unclimbableTags) const;
    using Crawler::CanClimbOn;
    bool CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& unclimbableTags) const override;

    void OnFrame() override { transform->PositionAndRotation(GroundPoint(), DirRotation()); }
    void OnAfterFrame() override;

protected:
    void OnTeleportStarted(Vec3 position, Quat rotation) override;
    /// It is carried along with that body, if that is moved.
    void RideOn(Rigidbody* body) { lastHitRigidMover = body ? body->Get<RigidbodyMover>() : nullptr; }

private:
    class Step;
    bool HasRoomAbove(Vec3 point, Vec3 normal, float space) const;

    Ref<RigidbodyMover> lastHitRigidMover; ///< What carries it along.

    DESCRIBE(RayCrawler, Crawler, (stepOffset, borderPushBack, groundUpMinSpace))
};

}
