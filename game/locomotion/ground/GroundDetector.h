#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/RunOrder.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Feels for surfaces around itself and tells how near they are and which way they face, so that who clings
/// to a wall is pulled toward it and not down.
class GroundDetector : public Component
{
public:
    static constexpr int runOrder = RunOrder::groundDetectors;

    /// What one look around finds.
    struct Detection
    {
        bool success = false;
        Ref<Collider> closestGroundCollider;
        Vec3 normal = Vec3::Up; ///< The mean of all that is near, the nearest counting most.
        float distance = Unlimited;
        Vec3 bestGroundNormal = Vec3::Up;
        Vec3 closestGroundPoint;
        Vec3 closestGroundNormal = Vec3::Up;
    };

    bool preferGoodGround = false; ///< Things that are light and loose hardly count.
    float goodGroundMass = 100;
    float detectInterval = 0;                 ///< Seconds; 0 for every step.
    int segments = 8;                         ///< How densely it looks around.
    ClampRangeFloat distanceRange{{0.5f, 1}}; ///< Full strength at the near end, none at the far one.
    LayerMask layerMask{~0u};
    std::vector<std::string> ignoredTags;
    std::vector<Ref<Rigidbody>> ignoredRigidbodies;
    bool logInfo = false;

    // For all detectors.
    static inline bool ignoreDetectInterval = false;
    static inline float weightScaleForNotGoodGround = 0.05f;

    // What the last look found. When it found nothing, only the distance tells.
    Collider* ClosestGroundCollider() const { return closestGroundCollider; }
    Vec3 GroundNormal() const { return groundNormal; }
    void GroundNormal(Vec3 value);
    float GroundDistance() const { return groundDistance; }
    void GroundDistance(float value) { groundDistance = std::max(value, 0.0f); }
    Vec3 ClosestGroundPoint() const { return closestGroundPoint; }
    void ClosestGroundPoint(Vec3 value) { closestGroundPoint = value; }
    Vec3 ClosestGroundNormal() const { return closestGroundNormal; }
    void ClosestGroundNormal(Vec3 value) { closestGroundNormal = value; }
    Vec3 BestGroundNormal() const { return bestGroundNormal; }
    void BestGroundNormal(Vec3 value) { bestGroundNormal = value; }
    bool HasDetectResultSinceEnable() const { return hasDetectResultSinceEnable; }

    float GroundStrength() const { return 1 - distanceRange.InverseLerp(groundDistance); }
    bool NearGround() const { return GroundStrength() > 0; }
    /// Up as one feels it there: away from the ground, the more so the nearer it is.
    Vec3 GravityAxis() const;

    float DistanceRangeMin() const { return distanceRange.min; }
    void DistanceRangeMin(float value) { distanceRange.min = std::max(value, 0.0f); }
    float DistanceRangeMax() const { return distanceRange.max; }
    void DistanceRangeMax(float value) { distanceRange.max = std::max(value, 0.0f); }
    float GoodGroundMass() const { return goodGroundMass; }
    void GoodGroundMass(float value) { goodGroundMass = std::max(value, 0.0f); }

    void IgnoreRigidbody(Rigidbody* targetRigidbody, bool ignore);
    bool IsColliderIgnored(const Collider* collider) const;
    bool IsGoodGround(const Collider* collider) const;
    float ModifyWeightIfPreferGoodGround(const Collider* collider, float weight) const;

    /// Directions of the world in which it looks.
    const std::vector<Vec3>& CastDirections();

    virtual Detection DetectGround() = 0;
    /// Whether what `DetectGround` finds comes later, by `OnAsyncDetectCompleted`.
    virtual bool IsAsyncDetect() const { return false; }
    void OnAsyncDetectCompleted(const Detection& detection) { Store(detection); }

    // For a detector that is switched off: from now on it tells this.
    void OverrideDetectionResult(float groundStrength);
    void OverrideDetectionResult(
        float groundStrength, Vec3 groundNormal, Vec3 groundPoint, Collider* closestGroundCollider);

    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnDrawGuides(bool isPicked) override;

protected:
    // The same as above for who knows the body already.
    bool IsIgnored(const Hit& hit) const { return IsIgnored(hit.collider, hit.body); }
    float Weigh(const Hit& hit, float weight) const;

    /// Adds up what the looks in all directions found.
    struct Sum
    {
        Detection detection;
        Vec3 normals;
        float weights = 0, bestWeight = 0;
        int validHits = 0;

        void Add(Vec3 normal, float weight);
        void AddClosest(const Hit& hit, float distance);
        Detection Result() const;
    };

private:
    bool IsIgnored(const Collider* collider, const Rigidbody* body) const;
    bool IsGood(const Rigidbody* body) const;
    void Store(const Detection& detection);

    Ref<Collider> closestGroundCollider;
    Vec3 groundNormal = Vec3::Up;
    float groundDistance = 1;
    Vec3 closestGroundPoint, closestGroundNormal = Vec3::Up, bestGroundNormal = Vec3::Up;
    std::vector<Vec3> castDirections;
    float lastDetectTime = -1;
    bool hasDetectResultSinceEnable = false;

    DESCRIBE(GroundDetector, Component,
        (preferGoodGround, goodGroundMass, detectInterval, segments, distanceRange, layerMask, ignoredTags,
            ignoredRigidbodies, logInfo),
        ((void(Vec3))GroundNormal, (void(float))GroundDistance, (void(Vec3))ClosestGroundPoint,
            (void(Vec3))ClosestGroundNormal, (void(Vec3))BestGroundNormal, GroundStrength, NearGround,
            GravityAxis, (void(float))DistanceRangeMin, (void(float))DistanceRangeMax,
            (void(float))GoodGroundMass, (void(float))OverrideDetectionResult, HasDetectResultSinceEnable,
            IsAsyncDetect))
};

}
