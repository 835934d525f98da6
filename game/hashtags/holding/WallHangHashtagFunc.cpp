/*
 * Lets a ground detector feel for surfaces around the prop, then on each physics step accelerates
 * its bodies toward the one found and cancels their gravity. The detector is placed and sized
 * before its result is used, and is switched off when it isn't needed. Setup by entities takes
 * another way in: it moves the prop in front of the given place and leaves the holding to the
 * physics steps.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/values/NumberStack.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/locomotion/ground/GroundDetectorGravity.h"

namespace game {

/// Makes a prop cling to the surface that it is near: gravity lets go of it, and the surface pulls. One that
/// is given this for some other thing, such as a frame, hangs before that at once.
class WallHangHashtagFunc : public HashtagFuncForSingle, public IHashtagFunctionSetupByEntities
{
public:
    // Decides which of the detector's normals the pull runs against.
    enum class WallNormalType
    {
        AverageGroundNormal = 0,
        BestGroundNormal = 1,
        ClosestGroundNormal = 2
    };

    // Multiplied by the number of hashtags: two of them at a ground strength of 0.5 pull with 0.5
    // * 10 * 2 = 10, before the scaler.
    float attractAccelerationPerTag = 10;
    NumberScaler attractAccelerationScaler;
    // What is left of both while he holds it.
    float pickedAntiGravityScale = 0;
    float pickedAttractStrengthScale = 0;
    Ref<GroundDetector> groundDetector;
    float groundDetectorBonusMaxDistance = 0.3f; ///< How far beyond the prop it feels.
    float myEntityMassToGoodGroundMass = 2;      ///< It prefers what is so many times heavier.
    GroundDetectorDisableOnMotionless groundDetectorDisableOnMotionless;
    WallNormalType wallNormalType = WallNormalType::BestGroundNormal;

    void OnEnable() override
    {
        HashtagFuncForSingle::OnEnable();
        // Before the start, the detector doesn't yet ignore the prop's own bodies, so OnStart
        // wakes it the first time.
        if (HasStarted())
            WakeDetector();
    }

    void OnStart() override
    {
        HashtagFuncForSingle::OnStart();
        // The detector sits in the middle of the prop and would otherwise find the prop itself.
        if (groundDetector && MyEntity())
            for (Rigidbody* body : MyEntity()->PhysicsInfo().Rigidbodies())
                groundDetector->IgnoreRigidbody(body, true);
        WakeDetector();
    }

    void SetupByEntities(const std::vector<Ref<GameEntity>>& options) override
    {
        // Only the first entity counts, and one that is inactive can't be hung on.
        GameEntity* place = options.empty() ? nullptr : options.front().Get();
        if (!place || !MyEntity() || !place->object->ActiveInHierarchy())
            return;
        // Let go first, so that no hand holds it while it is moved.
        MyEntity()->Drop();
        constexpr float gap = 0.02f;
        const Bounds own = MyEntity()->GetBoundsSafely(), wall = place->GetBoundsSafely();
        const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
        // Points from the wall to the middle of the room; if no room is known, the side where the
        // prop is now decides.
        const Vec3 inward = (room ? room->center : own.center) - wall.center;
        // The thinner horizontal side is taken for the wall's depth. With extents of 2 along x and
        // 0.1 along z, the prop faces along z, on the side of the room.
        const bool facesAlong = wall.extents.z < wall.extents.x;
        const Vec3 out =
            facesAlong ? Vec3{0, 0, inward.z < 0 ? -1.0f : 1.0f} : Vec3{inward.x < 0 ? -1.0f : 1.0f, 0, 0};
        // Half of each depth and a small gap: 0.1 + 0.1 + 0.02 puts the prop's middle 0.22 from
        // the wall's. Scaling by the outward direction keeps only that axis.
        const Vec3 reach = own.extents + wall.extents + Vec3::One * gap;
        GameEntityTeleporter::Instance()->TeleportGameEntity(MyEntity(),
            wall.center + Scale(out, reach) - Vec3::Up * own.extents.y,
            MyEntity()->transform->Rotation().Inverse() * Quat::Look(out), TeleportReason::Placement);
        // Moves the detector to the new place at once instead of on the next physics step.
        WakeDetector();
    }

    void OnPhysicsStep() override
    {
        GameEntity* entity = MyEntity();
        if (!entity || !groundDetector)
            return;
        // Must come before the readings below, as it may switch the detector on or off.
        UpdateDetector();
        const bool isHeld = entity->PlayerInteractions().HasPicked();
        const bool hasDetected = groundDetector->HasDetectResultSinceEnable();
        const float strength = groundDetector->GroundStrength();
        const float pull = strength * attractAccelerationPerTag * float(TagAmount()) *
            attractAccelerationScaler.Value() * (isHeld ? pickedAttractStrengthScale : 1);
        // The normal points away from the surface, so the pull goes against it.
        const Vec3 attract = hasDetected ? WallNormal() * -pull : Vec3();
        // Until the first result it floats, so it doesn't sink while the detector is still
        // looking. Once a result says there is no ground, it falls.
        const bool floats = strength > 0 || !hasDetected;
        // At a scale of 0 a held prop has its full weight again.
        const Vec3 antiGravity =
            floats ? Physics::Gravity() * -(isHeld ? pickedAntiGravityScale : 1) : Vec3();
        if (attract != Vec3::Zero || antiGravity != Vec3::Zero)
            for (Rigidbody* body : entity->PhysicsInfo().Rigidbodies())
                if (body)
                    body->AddForce(
                        attract + (body->UseGravity() ? antiGravity : Vec3()), PushMode::Acceleration);
        if (logInfo)
            Report(attract);
    }

private:
    void WakeDetector()
    {
        groundDetectorDisableOnMotionless.OnEnable();
        if (MyEntity() && groundDetector)
            UpdateDetector();
    }

    // Callers make sure that both the entity and the detector are there.
    void UpdateDetector()
    {
        ObjectPhysicsInfo& physics = MyEntity()->PhysicsInfo();
        const bool isNeeded =
            groundDetectorDisableOnMotionless.GetGroundDetectorShouldBeEnabled(groundDetector, &physics);
        if (isNeeded) {
            const Bounds bounds = physics.GetCachedColliderBounds(true);
            transform->Position(bounds.center);
            // Half the diagonal of the bounds reaches the farthest corner from the centre: extents
            // of 0.3, 0.4 and 0 give 0.5, and the bonus makes it 0.8.
            groundDetector->DistanceRangeMax(bounds.extents.Length() + groundDetectorBonusMaxDistance);
            // A prop of 3 in mass asks for 6, so it prefers a wall to another light prop.
            groundDetector->GoodGroundMass(physics.TotalMass() * myEntityMassToGoodGroundMass);
        }
        // Switched on last, when its place and range are already right.
        groundDetector->Enabled(isNeeded);
    }

    Vec3 WallNormal() const
    {
        switch (wallNormalType) {
        case WallNormalType::AverageGroundNormal:
            return groundDetector->GroundNormal();
        case WallNormalType::BestGroundNormal:
            return groundDetector->BestGroundNormal();
        case WallNormalType::ClosestGroundNormal:
            return groundDetector->ClosestGroundNormal();
        }
        // Reached only with a value outside the enum.
        return Vec3::Up;
    }

    void Report(Vec3 attract) const
    {
        DebugLines::Ray(transform->Position(), WallNormal());
        if (logInfo)
            Log::Info(this,
                "GroundDetector.enabled = {0}, ground strength = {1:p0}, best normal = {2}, attract acel = "
                "{3}, "
                "closestCollider = {4}",
                groundDetector->Enabled(), groundDetector->GroundStrength(),
                groundDetector->BestGroundNormal(), attract, Ref(groundDetector->ClosestGroundCollider()));
    }

    DESCRIBE(WallHangHashtagFunc, HashtagFuncForSingle,
        (attractAccelerationPerTag, attractAccelerationScaler, pickedAntiGravityScale,
            pickedAttractStrengthScale, groundDetector, groundDetectorBonusMaxDistance,
            myEntityMassToGoodGroundMass, groundDetectorDisableOnMotionless, wallNormalType))
};
DESCRIBE_ENUM(WallHangHashtagFunc::WallNormalType, AverageGroundNormal, BestGroundNormal, ClosestGroundNormal)

}
