/*
 * Drives a ball with a rigid body over surfaces, in a cycle that repeats with the physics steps.
 * OnPhysicsStep turns the summed motions into velocity, presses the ball onto its ground and
 * applies gravity along the normal; contact callbacks collect touches; AfterSteps then takes the
 * motion's velocity back, picks one touch as the new ground and empties the list. Two normals are
 * kept: the raw one of the contact, which gravity and drag follow, and the ground normal, which
 * turns toward it at a limited speed and carries the forward direction along.
 */
#include "game/locomotion/crawlers/BallCrawler.h"
#include "engine/physics/Contact.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/Bodies.h"

namespace game {

/// Bodies rest a little inside each other, and contacts are told a little before they touch.
static constexpr float contactSlop = 0.005f;

float BallCrawler::DirRotateSpeed::GetByMoveVelocity(Vec3 moveVelocity, float ballRadius) const
{
    // Speed over radius is the rolling rate in radians. At speed 1 with radius 0.5 that is 2 per
    // second; the default share of 0.5 leaves 1, or about 57 degrees per second.
    if (ballRadius > 0)
        return std::max(minOnGround, moveVelocity.Length() / ballRadius * byMoveSpeedOnGround * Degrees);
    Log::Warning({}, "BallRadius is invalid: {0}", ballRadius);
    return minOnGround;
}

Rigidbody* BallCrawler::MyRigidbody() const
{
    if (!myRigidbody)
        myRigidbody = Get<Rigidbody>();
    return myRigidbody;
}

SphereCollider* BallCrawler::BallCollider()
{
    if (!ballCollider)
        ballCollider = Get<SphereCollider>();
    if (!ballCollider) {
        Log::Warning(this, "{0} BallCrawler needs a sphere collider! Auto create one.", *this);
        ballCollider = object->Add<SphereCollider>();
    }
    return ballCollider;
}

void BallCrawler::UpdateGroundInfo(Collider* collider, Vec3 point, Vec3 normal)
{
    Crawler::UpdateGroundInfo(collider, point, normal);
    rawGroundNormal = normal.Normalized();
}

void BallCrawler::OnTeleportStarted(Vec3 position, Quat rotation)
{
    TeleportPositionAndRotation(MyRigidbody(), position, rotation);
    lastMoveVelocity = {};
}

void BallCrawler::OnEnable()
{
    Crawler::OnEnable();
    if (Rigidbody* body = MyRigidbody(); body && body->CollisionMode() == CollisionMode::Discrete) {
        Log::Warning(this,
            "{0}.collisionDetect = discrete! Crawler will be unstable at the edges. Auto "
            "set to ContinuousSpeculative.",
            *body);
        body->CollisionMode(CollisionMode::Speculative);
    }
    contactsInFixedUpdate.clear();
    totalMotion = lastMoveVelocity = {};
    RestartRoutine("AfterSteps", AfterSteps());
}

void BallCrawler::OnPhysicsStep()
{
    const float step = Time::Delta();
    // Takes the sum of the Move calls since the last step and empties it, so that a motion is
    // spent once.
    const Vec3 motion = std::exchange(totalMotion, {});
    lastMoveVelocity = motion / step;
    lastMotionOnGroundPlane = ProjectOnPlane(motion, GroundNormal());
    Rigidbody* body = MyRigidbody();
    if (!body || body->Kinematic())
        return;
    // Just fast enough to reach the wanted rotation within this one step; AfterSteps sets it back
    // to zero.
    body->AngularVelocity(MathAddons::GetAngularVelocityFromTo(body->Rotation(), DirRotation(), step));
    const Vec3 sliding = ProjectOnPlane(body->Velocity(), rawGroundNormal);
    // Drag acts on the old sliding alone. The speed along the normal is kept, and the new motion
    // is added afterwards so that drag doesn't eat into it.
    body->Velocity(body->Velocity() - sliding + MathAddons::DragVelocity(sliding, dragForGroundPlane, step) +
        lastMoveVelocity);
    // Runs after the velocity is set, since it measures the speed that includes the new motion,
    // and before TurnUpright, which would replace the normals it presses along.
    PressIntoGround(*body);
    if (!IsGrounded())
        TurnUpright();
    body->AddForce(rawGroundNormal * Gravity(), PushMode::Acceleration);
    if (!logInfo)
        return;
    DebugLines::Ray(GroundPoint(), motion.Normalized(), Color::Green);
    DebugLines::Ray(GroundPoint(), -GroundNormal(), Color::Yellow);
    if (!IsGrounded())
        Log::Warning(this, "Not grounded!");
}

/// By the sagitta of the step's way: as deep as it would sink if it rolled over an edge.
void BallCrawler::PressIntoGround(Rigidbody& body)
{
    if (IsGrounded())
        smoothCrawlPushForceScale.FollowToTargetValue(1);
    else
        smoothCrawlPushForceScale.InertiaToValue(0);
    const float step = Time::Delta(), radius = BallRadius();
    const float speed = ProjectOnPlane(body.Velocity(), rawGroundNormal).Length(), way = speed * step;
    // With radius 0.5 and a way of 0.3 the sink is 0.5 - 0.4 = 0.1. A way as long as the radius or
    // longer takes the whole radius, which also keeps the root from going negative.
    const float sink = radius > way ? radius - std::sqrt(radius * radius - way * way) : radius;
    body.AddForce(
        GroundNormal() * (-sink / step * smoothCrawlPushForceScale.Value()), PushMode::VelocityChange);
    if (logInfo)
        Log::Info(this, "Speed along plane = {0:0.00}, sinkSpeed = {1:0.00}", speed, sink / step);
}

void BallCrawler::TurnUpright()
{
    rawGroundNormal = Vec3::Up;
    if (GroundNormal() == Vec3::Up)
        return;
    const Vec3 before = GroundNormal();
    // A limited turn for each step: at 180 degrees per second and a step of 0.02 seconds it leans
    // back by 3.6 degrees.
    GroundNormal(RotateToward(before, Vec3::Up, dirRotateSpeed.notGrounded * Time::Delta()));
    GroundPoint(MyRigidbody()->Position());
    // Forward gets the same turn as the normal, so the angle between the two is kept.
    DirForward(Quat::FromTo(before, GroundNormal()) * DirForward());
}

void BallCrawler::OnContactStay(const Contact& contact)
{
    if (Enabled())
        for (const Contact::Point& touch : contact.points)
            contactsInFixedUpdate.push_back({contact.other, touch.point, touch.normal});
}

Routine BallCrawler::AfterSteps()
{
    while (true) {
        co_await PhysicsStep();
        if (Rigidbody* body = MyRigidbody(); body && !body->Kinematic()) {
            // Takes back what OnPhysicsStep added; otherwise the motion would carry over into the
            // next step and pile up with the next one.
            body->Velocity(body->Velocity() - lastMoveVelocity);
            body->AngularVelocity({});
        }
        if (const std::optional<Touch> ground = ChooseContact()) {
            StandOn(*ground);
        } else {
            ClearGroundInfo();
            if (logInfo && !contactsInFixedUpdate.empty())
                Log::Info(this, "Ground info cleared");
        }
        contactsInFixedUpdate.clear();
    }
}

/// The climbable one that lies most in its way, of those on which it would fit if there are any.
std::optional<BallCrawler::Touch> BallCrawler::ChooseContact()
{
    const Vec3 centre = BallWorldCenter();
    // Without motion along the ground, the contact straight beneath counts as the one most in its
    // way.
    const Vec3 way = lastMotionOnGroundPlane == Vec3::Zero ? -GroundNormal() : lastMotionOnGroundPlane;
    std::optional<Touch> chosen;
    // Pairs compare their first member first, so a free contact at 80 degrees beats a blocked one
    // at 10. A blocked one still beats this starting value, so it is chosen when there is nothing
    // better.
    std::pair best{true, Unlimited};
    if (logInfo && !contactsInFixedUpdate.empty())
        Log::Info(this, "Deal with {0} contacts", contactsInFixedUpdate.size());
    for (Touch touch : contactsInFixedUpdate) {
        const Vec3 toPoint = touch.point - centre;
        // The normal has to point from the surface toward the centre, against the way to the
        // contact; the climbing test and the ground normal both rely on that.
        if (Dot(toPoint, touch.normal) >= 0) {
            touch.normal = -touch.normal;
            if (logInfo)
                Log::Info(this,
                    "ContactPoint.normal is not aligned along otherCollider's surface dir, inverse it.");
        }
        if (!CanClimbOn(touch.collider, touch.point, touch.normal, unclimbableTags))
            continue;
        // A lone contact skips the overlap query, as it would be chosen whether blocked or not.
        const std::pair rank{contactsInFixedUpdate.size() > 1 && IsBlocked(touch), Angle(way, toPoint)};
        if (logInfo)
            Log::Info(this,
                "Check climbable contact collider ({0}). Delta angle = ({1:0.0}). Center to contact distance "
                "= {2:f3}",
                touch.collider, rank.second, toPoint.Length());
        if (rank < best) {
            best = rank;
            chosen = touch;
        }
    }
    if (logInfo && chosen && best.first)
        Log::Info(this, "No cp passed CheckSphere. But there is valid cp if CheckSphere is ignored.");
    return chosen;
}

bool BallCrawler::IsBlocked(const Touch& touch)
{
    const float radius = BallRadius();
    const Shape ball =
        Shape::Sphere(touch.point + touch.normal * radius, std::max(radius - contactSlop, radius / 2));
    std::array<Collider*, 16> found;
    const auto end = std::remove_if(found.begin(),
        found.begin() + Physics::OverlapInto(found, ball, {groundHitMask}), [this](const Collider* other) {
            // BallRadius above has already filled in ballCollider, so its own collider is known
            // here and can be left out.
            return other == ballCollider.Get() || Physics::IsIgnored(ballCollider, other);
        });
    if (logInfo && end != found.begin())
        Log::Info(this, "Check sphere failed. OtherCollider = {0}, overlap colliders = {1}", touch.collider,
            std::vector<Ref<Collider>>(found.begin(), end));
    return end != found.begin();
}

// Makes the touch the new ground, but turns the ground normal only part of the way toward it. A
// locked normal stays as it was, and then just the collider and point change.
void BallCrawler::StandOn(const Touch& touch)
{
    const Vec3 before = GroundNormal();
    rawGroundNormal = lockGroundNormal ? before : touch.normal;
    Vec3 normal = before, point = touch.point;
    if (rawGroundNormal != before) {
        const float turnSpeed = dirRotateSpeed.GetByMoveVelocity(lastMoveVelocity, BallRadius());
        normal = RotateToward(before, rawGroundNormal, turnSpeed * Time::PhysicsStep());
        // While the normal is still turning, the point is the one on the ball beneath its centre
        // along that normal, not the contact. With no turn speed the old point stays beside the
        // old normal.
        point = turnSpeed > 0 ? BallWorldCenter() - normal * BallRadius() : GroundPoint();
        if (logInfo && turnSpeed > 0)
            Log::Info(this, "Rotate dir with speed {0:f0}", turnSpeed);
    }
    GroundCollider(touch.collider);
    GroundNormal(normal);
    GroundPoint(point);
    DirForward(Quat::FromTo(before, normal) * DirForward());
    if (logInfo)
        Log::Info(this, "Ground updated, collider = {0}, newGroundNormal = {1:f3}", touch.collider, normal);
}

}
