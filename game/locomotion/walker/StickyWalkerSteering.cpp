// What turns a walker, or shapes how fast it turns and sidles.
#include "engine/maths/Curve.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Turns the walker beside it toward a thing or a place.
class StickyWalkerLookAtTurner : public Component
{
public:
    static constexpr int runOrder = RunOrder::beforeWalkers;

    Ref<Transform> lookTarget;
    Vec3 lookPosition;                       ///< Counts without a target.
    float maxLookDirAngleToGroundPlane = 60; ///< It doesn't turn for what is nearly overhead.
    bool logInfo = false;

    StickyWalker* Walker() const { return Get<StickyWalker>(); }
    Transform* LookTarget() const { return lookTarget; }
    void LookTarget(Transform* value) { lookTarget = value; }
    // Aims at the middle of the target rather than at its origin, which may lie at its edge. The
    // collider bounds of an entity come first, then the centre of mass of a body, and the bare
    // position last.
    Vec3 LookPosition() const
    {
        if (!lookTarget)
            return lookPosition;
        if (GameEntity* entity = GameEntity::GetFrom(lookTarget))
            return entity->PhysicsInfo().GetCachedColliderBounds(true).center;
        const Ref<Rigidbody> body = lookTarget->Get<Rigidbody>();
        return body ? body->WorldCentreOfMass() : lookTarget->Position();
    }
    void LookPosition(Vec3 value) { lookPosition = value; }

    void ClearLookTarget() { lookTarget = nullptr; }
    void LookAtPlayer()
    {
        // Without a player, a body or a head the former target stays.
        const Player* player = Player::Instance();
        if (player && player->Body() && player->Body()->headRigidbody)
            lookTarget = player->Body()->headRigidbody->transform;
    }
    void LookAtForward()
    {
        // The target has to go, as it would win over the place. That place is fixed at the moment
        // of the call and doesn't move along with the walker.
        lookTarget = nullptr;
        lookPosition = transform->Position() + transform->Forward();
    }

    void OnPhysicsStep() override
    {
        StickyWalker* walker = Walker();
        if (!walker || !walker->Crawler())
            return;
        const Vec3 direction = (LookPosition() - transform->Position()).Normalized();
        // A direction within the ground plane is 90 degrees from the normal, so this is how far it
        // rises above or dips below the ground. At 20 degrees from the normal it is 70, too steep
        // for the default of 60; at 120 it is 30, and the walker turns.
        const float elevation = std::abs(90 - Angle(direction, walker->Crawler()->GroundNormal()));
        if (elevation < maxLookDirAngleToGroundPlane)
            return walker->TurnToTargetForward(direction, 1);
        // Otherwise the strength from an earlier step would stay set and the walker could go on
        // turning.
        walker->TurnStrength(0);
        if (logInfo)
            Log::Info(this, "lookDirAngleToGroundPlane = {0:f1}, don't turn.", elevation);
    }

    void OnDisable() override
    {
        // Once disabled, no later step here would take the strength back.
        if (StickyWalker* walker = Walker())
            walker->TurnStrength(0);
    }

    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        // The two rays bound the range in which it turns, but are tilted from the object's own
        // forward, not from the ground that the step measures against.
        for (const float pitch : {-maxLookDirAngleToGroundPlane, maxLookDirAngleToGroundPlane})
            if (isPicked)
                DebugLines::Ray({}, Quat::AngleAxis(pitch, Vec3::Right) * Vec3::Forward, Color::Red);
    }

    DESCRIBE(StickyWalkerLookAtTurner, Component,
        (lookTarget, lookPosition, maxLookDirAngleToGroundPlane, logInfo),
        ((void(Transform*))LookTarget, (void(Vec3))LookPosition, ClearLookTarget, LookAtPlayer,
            LookAtForward))
};

/// Toolbox: Keeps a walker from turning on where the body behind it is bent too far already.
class StickyWalkerTurnLimitByBodyBend : public Component
{
public:
    /// One end of the body.
    struct Waypoint
    {
        Ref<Transform> transform;
        // Tells which local axis of the transform counts as forward, for parts that aren't built
        // along Z. The same goes for upAxis and Y.
        Vector3Axis forwardAxis{Vector3Axis::AxisTypes::Z};
        Vector3Axis upAxis{Vector3Axis::AxisTypes::Y};

        // Without a transform both directions fall back to those of the world.
        Vec3 Up() const { return transform ? transform->VectorToWorld(upAxis.AxisVector()) : Vec3::Up; }
        Vec3 Forward() const
        {
            return transform ? transform->VectorToWorld(forwardAxis.AxisVector()) : Vec3::Forward;
        }

        DESCRIBE(Waypoint, void, (transform, forwardAxis, upAxis), (Up, Forward))
    };

    Ref<StickyWalker> walker;
    Waypoint headWaypoint, tailWaypoint;
    Ref<FloatBehaviour> maxBodyBendAngle; ///< Only from 0 to below 180 is it a limit.

    void OnEnable() override
    {
        // The number belongs to the walker's scaler from here until OnDisable takes it out. In
        // between only its value changes, so other numbers in the scaler aren't touched.
        if (walker)
            walker->turnSpeedScaler.AddNumber(turnSpeedScaleByLimit);
    }
    // Judged anew after each frame, so the turn is free again as soon as the bend or the turn's
    // direction changes enough.
    void OnAfterFrame() override { turnSpeedScaleByLimit->value = WouldOverbend() ? 0 : 1; }
    void OnDisable() override
    {
        if (walker)
            walker->turnSpeedScaler.RemoveNumber(turnSpeedScaleByLimit);
    }

private:
    bool WouldOverbend() const
    {
        // A missing behaviour reads as -1, which is out of range and so means no limit.
        const float limit = maxBodyBendAngle ? maxBodyBendAngle->Value() : -1;
        if (!walker || limit < 0 || limit >= 180)
            return false;
        // The tail may lie on another surface than the head.
        const Vec3 tail = Quat::FromTo(tailWaypoint.Up(), headWaypoint.Up()) * tailWaypoint.Forward();
        const float bend = SignedAngle(walker->transform->Forward(), tail, walker->transform->Up());
        // Only the turn that would bend the body more is stopped. With a limit of 60 and a bend of
        // 70, a negative strength is held back while a positive one passes, so that the walker can
        // always straighten itself. A bend of exactly 60 still passes both.
        return (bend > limit && walker->TurnStrength() < 0) || (bend < -limit && walker->TurnStrength() > 0);
    }

    NumberStack::Number turnSpeedScaleByLimit =
        NumberStack::MakeNumber("Cap by StickyWalkerTurnLimitByBodyBend", 1);

    DESCRIBE(
        StickyWalkerTurnLimitByBodyBend, Component, (walker, headWaypoint, tailWaypoint, maxBodyBendAngle))
};

/// Toolbox: Lets the walker beside it go sideward the faster the longer it does.
class StickyWalkerSidewardAcclerator : public Component
{
public:
    float minSidewardStrength = 0.5f;
    // Seconds of sidling to a scale: at 0.5 it is still 1, at 3 it has reached 3.
    Curve sidewardSpeedScaleBySidewardTime{{0.5f, 1}, {3, 3}};

    void OnEnable() override
    {
        // Kept, so that OnDisable takes the number out of the same walker that got it.
        if ((walker = Get<StickyWalker>()))
            walker->sidewardSpeedScaler.AddNumber(sidewardSpeedScale);
    }
    void OnFrame() override
    {
        // Only the size counts, so a switch from full left to full right between two frames
        // doesn't interrupt the time.
        const bool isSidling = walker && std::abs(walker->SidewardStrength()) >= minSidewardStrength;
        // A single frame below the minimum sets the time back to 0, and the scale drops to 1 at
        // once instead of fading.
        sidewardTimeElapsed = isSidling ? sidewardTimeElapsed + Time::Delta() : 0;
        sidewardSpeedScale->value =
            isSidling ? sidewardSpeedScaleBySidewardTime.Evaluate(sidewardTimeElapsed) : 1;
    }
    void OnDisable() override
    {
        if (walker)
            walker->sidewardSpeedScaler.RemoveNumber(sidewardSpeedScale);
    }

private:
    Ref<StickyWalker> walker;
    float sidewardTimeElapsed = 0;
    NumberStack::Number sidewardSpeedScale = NumberStack::MakeNumber("", 1);

    DESCRIBE(
        StickyWalkerSidewardAcclerator, Component, (minSidewardStrength, sidewardSpeedScaleBySidewardTime))
};

}
