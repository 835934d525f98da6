#pragma once
#include "framework/wiring/Getters.h"
#include "game/locomotion/ground/GroundDetector.h"

namespace game {

/// Tells of the ground anywhere near several detectors, which lie on its object and below.
class GroundDetectorGroup : public Component
{
public:
    struct Info
    {
        Vec3 groundNormal = Vec3::Up;
        float groundStrength = 0;
    };

    /// Gathered at the first question.
    const std::vector<Ref<GroundDetector>>& GroundDetectors()
    {
        return groundDetectorsGetter.GetComponentsInChildren(this);
    }
    GroundDetector* GetNearestGroundDetectorAt(Vec3 position);
    Info GetGroundDetectorInfoAt(Vec3 position);

    /// Up as one feels it on ground that one clings to so strongly.
    static Vec3 GetGravityAxis(
        Vec3 groundNormal, float stickToGroundStrength, Vec3 worldGravityAxis = Vec3::Up)
    {
        return stickToGroundStrength <= 0 ? worldGravityAxis
                                          : Slerp(worldGravityAxis, groundNormal, stickToGroundStrength);
    }

private:
    ComponentsGetter<GroundDetector> groundDetectorsGetter;

    DESCRIBE(GroundDetectorGroup, Component, ())
};

}
