#pragma once
#include "framework/motion/following/CopyTransformValues.h"
#include "game/locomotion/crawlers/CrawlerKeepUpWith.h"
#include "game/locomotion/crawlers/CrawlerSphereCheckTail.h"

namespace game {

/// One segment of the rig that the man's body hangs on: it is where the walker is, or trails behind another
/// one.
class PlayerCaterpillarJoint : public Component
{
public:
    using Requires = Classes<CrawlerSphereCheckTail, CopyTransformValues>;

    /// What the walker keeps up with while this joint is where the walker is.
    struct CrawlerKeepUpSettings
    {
        Ref<Transform> target;
        Vec3 crawlerOrigin;

        void Setup(CrawlerKeepUpWith* crawlerKeepUpWith) const;

        DESCRIBE(CrawlerKeepUpSettings, void, (target, crawlerOrigin))
    };
    enum class MotionTypes
    {
        CopyWalker = 0,
        TailOfTarget = 1
    };

    CrawlerKeepUpSettings crawlerKeepUpSettings;

    CrawlerSphereCheckTail* TailMotion() const { return Get<CrawlerSphereCheckTail>(); }
    CopyTransformValues* CopyTransform() const { return Get<CopyTransformValues>(); }
    MotionTypes MotionType() const
    {
        return TailMotion()->Enabled() ? MotionTypes::TailOfTarget : MotionTypes::CopyWalker;
    }
    void MotionType(MotionTypes value);
    float Radius() const { return TailMotion()->sphereRadius; }
    void FollowInstantly();

private:
    DESCRIBE(PlayerCaterpillarJoint, Component, (crawlerKeepUpSettings),
        ((void(MotionTypes))MotionType, Radius, FollowInstantly, TailMotion))
};
DESCRIBE_ENUM(PlayerCaterpillarJoint::MotionTypes, CopyWalker, TailOfTarget)

}
