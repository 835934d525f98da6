#include "engine/physics/Collider.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "game/props/sensing/AddForceToSenseGameEntity.h"

namespace game {

/// The blow of a foot: with each hit that is shown beside it, what the foot pushes gets an impulse. A steady
/// force alone would only nudge what it grazes, and shoot off what lies deep in its range.
class PlayerKickImpulse : public Component
{
public:
    using Requires = Classes<AddForceToSenseGameEntityHitFxs>;

    Ref<RigidbodyAttractToDir> steering; ///< Things fly toward where the player steers the foot.
    float impulse = 9;
    float maxSpeed = 7.5f; ///< Of light things.
    float lift = 0.35f;    ///< Upward, for each metre ahead.
    BoundEvent<> onHit;

    void OnCreate() override
    {
        Get<AddForceToSenseGameEntityHitFxs>()->HitEntityFxSpawned.Add(this, &PlayerKickImpulse::OnHit);
    }

private:
    void OnHit(AddForceToSenseGameEntityHitFxs* hits, const std::vector<Ref<GameEntity>>&)
    {
        const AddForceToSenseGameEntity& foot = *hits->forceAdder;
        for (const SenseGameEntity::DistanceInfo& info : foot.ForceTargetDistanceInfos()) {
            Rigidbody* body = info.closestCollider ? info.closestCollider->Body() : nullptr;
            if (!body || body->Kinematic())
                continue;
            const Vec3 from =
                foot.forceCenterWaypoint ? foot.forceCenterWaypoint->Position() : info.closestPointOnSelf;
            const Vec3 direction = Direction(from, info.closestPointOnTarget);
            const float speed = maxSpeed * (steering ? steering->AttractStrength() : 1);
            const float gain = Clamp(speed - Dot(body->Velocity(), direction), 0, impulse / body->Mass());
            body->Velocity(ClampLength(body->Velocity() + direction * gain, maxSpeed));
        }
        onHit.Raise();
    }
    /// Never into the floor.
    Vec3 Direction(Vec3 from, Vec3 to) const
    {
        Vec3 way = (to - from).Normalized();
        if (steering && steering->ScreenDirInputStrength() > 0)
            way += steering->screenDirGroundMapper.GetWorldDir(steering->ScreenDirInput(), from, Vec3::Up) *
                steering->ScreenDirInputStrength();
        way = way.Normalized();
        return Vec3{way.x, std::max(way.y, lift), way.z}.Normalized();
    }

    DESCRIBE(PlayerKickImpulse, Component, (steering, impulse, maxSpeed, lift, onHit))
};

}
