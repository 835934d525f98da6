#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// A ball with a body that slides over any surface and sticks to it. A motion is its velocity for one step
/// only, and its ground is the contact that lies most in its way. It wants a material without friction.
class BallCrawler : public Crawler
{
public:
    using Requires = Classes<Rigidbody>;

    /// How fast it leans over to a new ground, in degrees per second.
    struct DirRotateSpeed
    {
        float byMoveSpeedOnGround = 0.5f; ///< A share of the rate at which it would roll.
        float minOnGround = 0;
        float notGrounded = 180; ///< Back to upright.

        float GetByMoveVelocity(Vec3 moveVelocity, float ballRadius) const;

        DESCRIBE(DirRotateSpeed, void, (byMoveSpeedOnGround, minOnGround, notGrounded))
    };

    DirRotateSpeed dirRotateSpeed;
    float dragForGroundPlane = 30;
    float gravity = -5; ///< Along the normal of its ground.
    NumberScaler gravityScaler;
    /// How much it is pressed round edges; it lets go slowly in the air.
    SmoothFloat smoothCrawlPushForceScale{0, 1, 0, 999, 0};
    Ref<SphereCollider> ballCollider; ///< None: the one beside it.
    bool logInfo = false;

    Rigidbody* MyRigidbody() const;
    SphereCollider* BallCollider();
    Vec3 BallWorldCenter() { return transform->PointToWorld(BallCollider()->Centre()); }
    float BallRadius() { return BallCollider()->Radius(); }
    float Gravity() const { return gravityScaler.Value() * gravity; }
    /// Of the contact itself, toward which the ground normal is still turning.
    Vec3 RawGroundNormal() const { return rawGroundNormal; }

    void Move(Vec3 motion) override { totalMotion += motion; }
    void UpdateGroundInfo(Collider* collider, Vec3 point, Vec3 normal) override;

    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnContactEnter(const Contact& contact) override { OnContactStay(contact); }
    void OnContactStay(const Contact& contact) override;
    void OnDisable() override { StopRoutine("AfterSteps"); }

private:
    struct Touch
    {
        Ref<Collider> collider;
        Vec3 point, normal;
    };

    void OnTeleportStarted(Vec3 position, Quat rotation) override;
    void PressIntoGround(Rigidbody& body);
    void TurnUpright();
    Routine AfterSteps();
    std::optional<Touch> ChooseContact();
    bool IsBlocked(const Touch& touch);
    void StandOn(const Touch& touch);

    mutable Ref<Rigidbody> myRigidbody;
    std::vector<Touch> contactsInFixedUpdate;
    Vec3 totalMotion, lastMotionOnGroundPlane, lastMoveVelocity;
    Vec3 rawGroundNormal = Vec3::Up;

    DESCRIBE(BallCrawler, Crawler,
        (dirRotateSpeed, dragForGroundPlane, gravity, gravityScaler, smoothCrawlPushForceScale, ballCollider,
            logInfo),
        (RawGroundNormal))
};

}
