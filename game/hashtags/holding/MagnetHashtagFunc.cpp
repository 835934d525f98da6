/*
 * Sums the strengths of the magnet hashtags, turns the sum and the prop's size into a greatest
 * acceleration and a reach, and sets the sensor's range from them. On each physics step the sensor
 * follows the prop, and the bodies it has found are pushed, less the farther away they are. The
 * sum is kept in a NumberBehaviour, from which the later steps read it back, so the properties
 * must be worked out anew after it changes.
 */
#include "engine/maths/Curve.h"
#include "engine/rendering/DebugLines.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/holding/MagnetHashtag.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Pulls or pushes the props around one, by the sum of its magnet hashtags and by its size.
class MagnetHashtagFunc : public HashtagFuncForType<MagnetHashtag>
{
public:
    // Chooses the line of the force: along the shortest gap, or from the touched point to the
    // middle of this prop.
    enum class AccelerationDirType
    {
        DirBetweenClosestPoints = 0,
        MyCenterToClosestPoint = 1
    };

    float baseDistance = 0;
    // Added for each unit of strength: a strength of 3 reaches 0 + 3 * 0.5 = 1.5 beyond the prop.
    float distanceByStrength = 0.5f;
    Curve accelerationByEntityRadius{{0.2f, 0.2f}, {0.4f, 0.4f}, {0.8f, 0.8f}, {1.6f, 1.6f}};
    // Multiplies the value found by radius: a radius of 0.4 and a strength of 1 give 0.4 * 1 =
    // 0.4.
    Curve accelerationScaleByStrength{{1, 1}, {10, 10}};
    AccelerationDirType accelerationDirType = AccelerationDirType::MyCenterToClosestPoint;
    float attractCutOffDistance = 0.05f; ///< What is nearer is no longer pulled.
    Ref<SenseGameEntity> senseGameEntity;
    Ref<NumberBehaviour> attractStrength;
    std::vector<GameDirectorStateType> functionalStates{GameDirectorStateType::DoMission};

    float AttractStrength() const { return NumberBehaviour::Get(attractStrength, 0); }
    void AttractStrength(float value) { NumberBehaviour::Set(attractStrength.Get(), value); }
    /// At contact; below 0 where it repels.
    float MaxAcceleration() const { return maxAcceleration; }
    // Holds only until the properties are next worked out from the strength.
    void MaxAcceleration(float value) { maxAcceleration = value; }
    float MaxDistance() const { return maxDistance; }
    void MaxDistance(float value) { maxDistance = std::max(value, 0.0f); }
    bool IsFunctional() const
    {
        return !GameDirector::Instance() ||
            std::ranges::count(functionalStates, GameDirector::InstanceCurrentStateType());
    }

    void UpdateAttractStrength()
    {
        float sum = 0;
        for (const MagnetHashtag* magnet : GetApplicableHashtags())
            sum += magnet->attractStrength;
        // The sum must be stored first, since the next call reads it from there.
        AttractStrength(sum);
        UpdateMagnetProperties();
    }

    void UpdateMagnetProperties()
    {
        float radius = 0;
        // Without an entity both stay 0, so nothing is in reach.
        maxAcceleration = maxDistance = 0;
        if (MyEntity()) {
            radius = MyEntity()->GetSizeRadius();
            // The sign goes only into the acceleration, so strengths of 2 and -2 reach equally
            // far.
            const float strength = std::abs(AttractStrength());
            maxAcceleration = Sign(AttractStrength()) * accelerationByEntityRadius.Evaluate(radius) *
                accelerationScaleByStrength.Evaluate(strength);
            MaxDistance(baseDistance + strength * distanceByStrength);
        }
        if (!senseGameEntity)
            return;
        // The reach counts from the surface but the area lies around the centre, so the radius is
        // added: 0.4 and 0.5 give 0.9.
        senseGameEntity->maxSenseDistance = radius + maxDistance;
        if (senseGameEntity->detectArea)
            senseGameEntity->detectArea->Radius(radius + maxDistance);
    }

    void OnStart() override
    {
        HashtagFunction::OnStart();
        if (MyEntity() && senseGameEntity)
            senseGameEntity->SourceSceneObject(MyEntity()->object);
    }

    void OnPhysicsStep() override
    {
        if (!senseGameEntity)
            return;
        // The sensor is off when there is nothing to push, and the prop's entity is there whenever
        // it is on.
        senseGameEntity->Enabled(MyEntity() && AttractStrength() != 0 && IsFunctional());
        if (!senseGameEntity->Enabled())
            return;
        // Push measures from this position when the force goes to the centre, so it must follow
        // the prop before the loop.
        transform->Position(MyEntity()->PhysicsInfo().GetCachedColliderBounds(true).center);
        // The prop itself is left out, and so is what has no body to push.
        for (const SenseGameEntity::DistanceInfo& other : senseGameEntity->NearbyDistanceInfos())
            if (other.gameEntity != MyEntity() && other.closestCollider && other.closestCollider->Body())
                Push(other);
    }

private:
    void OnFunctionInfoChanged() override { UpdateAttractStrength(); }
    // Worked out on enabling even if the hashtags haven't changed.
    void OnEnableCompleted(bool) override { UpdateAttractStrength(); }

    void Push(const SenseGameEntity::DistanceInfo& other) const
    {
        const float distance = other.Distance();
        // Only pulling is cut off; pushing away goes on down to contact, where it is strongest.
        if (AttractStrength() > 0 && distance < attractCutOffDistance) {
            if (logInfo)
                Log::Info(this, "Attraction for {0} is cut off for distance {1}", other.gameEntity, distance);
            return;
        }
        // What is out of reach may sleep on.
        if (distance >= maxDistance)
            return;
        // With a reach of 0, a distance of 0 or more has returned above, so this doesn't divide by
        // 0.
        const float farness = distance / maxDistance;
        // Falls slowly at first and reaches 0 at the edge: halfway out, 1 - 0.25 leaves three
        // quarters of it.
        const float acceleration = maxAcceleration * (1 - farness * farness);
        // Points at this prop in both cases; a negative acceleration turns it into a push away.
        const Vec3 toward = accelerationDirType == AccelerationDirType::DirBetweenClosestPoints
            ? -other.DirToTarget()
            : (transform->Position() - other.closestPointOnTarget).Normalized();
        // Given as an acceleration, it doesn't depend on the other's mass. It acts at the touched
        // point, so it can also turn the prop.
        other.closestCollider->Body()->AddForceAt(
            toward * acceleration, other.closestPointOnTarget, PushMode::Acceleration);
        if (logInfo) {
            DebugLines::Ray(other.closestPointOnTarget, toward * acceleration);
            Log::Info(this, "Distance to {0} = {1:0.00}, acceleration = {2:0.00}", other.gameEntity, distance,
                acceleration);
        }
    }

    float maxAcceleration = 0;
    float maxDistance = 0.5f;

    DESCRIBE(MagnetHashtagFunc, HashtagFuncForType<MagnetHashtag>,
        (baseDistance, distanceByStrength, accelerationByEntityRadius, accelerationScaleByStrength,
            accelerationDirType, attractCutOffDistance, senseGameEntity, attractStrength, functionalStates),
        ((void(float))AttractStrength, (void(float))MaxAcceleration, (void(float))MaxDistance,
            UpdateAttractStrength, UpdateMagnetProperties, IsFunctional))
};
DESCRIBE_ENUM(MagnetHashtagFunc::AccelerationDirType, DirBetweenClosestPoints, MyCenterToClosestPoint)

}
