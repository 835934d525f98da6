#pragma once
#include "framework/RunOrder.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// A segment that trails behind something which crawls. It feels with balls around its target where it fits
/// between the ground and the way straight behind, and goes there softly.
class CrawlerSphereCheckTail : public Component
{
public:
    static constexpr int runOrder = RunOrder::walkerTails;

    Ref<Transform> followTarget;
    Vec3 sphereSweepCenter;      ///< In the target's own space.
    float followDistance = 0.5f; ///< A negative one turns the segment round.
    float distanceToInstantFollow = 2;
    SmoothRotation smoothRotation{0.05f, 0.1f, {}, 720, 0};
    float sphereRadius = 0.25f;
    Vec3 sphereCenter;        ///< In its own space.
    float defaultPitch = 180; ///< Degrees about the target: 90 above it, 180 behind, 270 below.
    float pitchExtents = 150, pitchStep = 15;
    float yawExtents = 30, yawStep = 10;
    LayerMask groundHitMask{~0u};
    float sphereCheckRadiusScale = 0.95f;
    Ref<Crawler> crawler;
    bool followInstantlyOnCrawlerTeleport = true;
    bool preferDefaultPitchIfCrawlerInAir = true;
    bool logInfo = false;

    // For all tails.
    static inline bool useOverlapSphereCommand = false;
    static inline int minCommandsPerJob = 0;
    static inline int overlapSphereMaxHits = 50;

    /// Jumps to where it belongs.
    void FollowInstantly();

    float SphereCheckRadius() const { return sphereRadius * sphereCheckRadiusScale; }
    Vec3 TargetPosition() const { return CalculateFollowPositionByRotation(targetRotation); }
    Quat TargetRotation() const { return targetRotation; }
    void TargetRotation(Quat value) { targetRotation = value; }
    float LastSelectedPitch() const { return lastSelectedPitch; }
    void LastSelectedPitch(float value) { lastSelectedPitch = value; }
    Vec3 CalculateFollowPositionByRotation(Quat followRotation) const;
    Quat DefaultFollowRotation() const;

    void OnEnable() override;
    void OnPhysicsStep() override { Follow(false); }
    void OnDisable() override;

private:
    struct SphereCheckResult
    {
        bool success = false;
        float pitch = 0, yaw = 0;
    };
    class Surroundings;

    void Follow(bool instantly);
    SphereCheckResult Choose() const;
    SphereCheckResult SweepPitches(const Surroundings& around, float yaw) const;
    template<class CentreAt>
    int FirstFree(int count, const CentreAt& centreAt) const;
    Vec3 SphereAt(float pitch, float yaw) const;
    Quat RotationAt(float pitch, float yaw) const;
    void OnCrawlerTeleported(Crawler*, Vec3, Quat);

    Quat targetRotation;
    float lastSelectedPitch = 180;

    DESCRIBE(CrawlerSphereCheckTail, Component,
        (followTarget, sphereSweepCenter, followDistance, distanceToInstantFollow, smoothRotation,
            sphereRadius, sphereCenter, defaultPitch, pitchExtents, pitchStep, yawExtents, yawStep,
            groundHitMask, sphereCheckRadiusScale, crawler, followInstantlyOnCrawlerTeleport,
            preferDefaultPitchIfCrawlerInAir, logInfo),
        (FollowInstantly, SphereCheckRadius, TargetPosition, (void(Quat))TargetRotation,
            (void(float))LastSelectedPitch, CalculateFollowPositionByRotation, DefaultFollowRotation))
};

}
