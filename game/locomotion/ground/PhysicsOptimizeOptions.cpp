/*
 * Sets the switches that all ground detectors and crawler sphere checks share. The reset gives
 * them fixed values, and the component then overwrites some of them in each frame from its
 * options. Whether rays are batched is not among these.
 */
#include "engine/system/Reset.h"
#include "framework/saves/SavableAssets.h"
#include "game/locomotion/crawlers/CrawlerSphereCheckTail.h"
#include "game/locomotion/ground/GroundDetectorByRayCast.h"

namespace game {

static const ResetAtStart reset{[] {
    GroundDetector::ignoreDetectInterval = false;
    GroundDetector::weightScaleForNotGoodGround = 0.05f;
    GroundDetectorByRayCast::useRaycastCommand = true;
    CrawlerSphereCheckTail::useOverlapSphereCommand = false;
    GroundDetectorByRayCast::minCommandsPerJob = CrawlerSphereCheckTail::minCommandsPerJob = 0;
    CrawlerSphereCheckTail::overlapSphereMaxHits = 50;
}};

/// Toolbox: Lets saved options change how the ground is felt for, while the game runs.
class PhysicsOptimizeOptions : public Component
{
public:
    Ref<SavableIntAsset> ignoreDetectInterval, useSphereCommand, minCommandsPerJob;

    void OnFrame() override
    {
        // An option that isn't assigned counts as off, so a value set elsewhere lasts only until
        // the next frame.
        GroundDetector::ignoreDetectInterval = ignoreDetectInterval && ignoreDetectInterval->ValueAsBool();
        CrawlerSphereCheckTail::useOverlapSphereCommand = useSphereCommand && useSphereCommand->ValueAsBool();
        // Unlike the two above, this one is left as it is when no option is assigned.
        if (minCommandsPerJob)
            GroundDetectorByRayCast::minCommandsPerJob = CrawlerSphereCheckTail::minCommandsPerJob =
                minCommandsPerJob->Value();
    }

private:
    DESCRIBE(PhysicsOptimizeOptions, Component, (ignoreDetectInterval, useSphereCommand, minCommandsPerJob))
};

}
