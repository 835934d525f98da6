#pragma once
#include "framework/RunOrder.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// Keeps the crawler beside it close to a leading object: it is moved after it, and put there when it lags
/// far behind.
class CrawlerKeepUpWith : public Component
{
public:
    static constexpr int runOrder = RunOrder::walkerTails;

    Ref<Transform> target;
    Vec3 targetPoint;    ///< In the target's own space.
    Vec3 targetRefPoint; ///< In this object's own space, to be kept near the target point.
    float maxDeltaDistance = 0.2f;
    float maxDeltaAngle = 30;
    float distanceToTeleport = 0.3f;
    bool logInfo = false;

    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }

    Vec3 WorldTargetPoint() const { return target ? target->PointToWorld(targetPoint) : targetPoint; }
    Vec3 WorldTargetRefPoint() const { return transform->PointToWorld(targetRefPoint); }
    /// Where the crawler would be if it kept up exactly.
    Vec3 CrawlerTargetPosition() const
    {
        return transform->Position() + (target ? WorldTargetPoint() - WorldTargetRefPoint() : Vec3());
    }
    Crawler* MyCrawler() const { return Get<Crawler>(); }

    void OnPhysicsStep() override;

private:
    DESCRIBE(CrawlerKeepUpWith, Component,
        (target, targetPoint, targetRefPoint, maxDeltaDistance, maxDeltaAngle, distanceToTeleport, logInfo),
        ((void(Transform*))Target, WorldTargetPoint, WorldTargetRefPoint, CrawlerTargetPosition))
};

}
