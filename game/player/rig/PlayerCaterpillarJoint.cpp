/*
 * Switches a joint between copying and trailing by enabling one of two sibling components, and
 * hands its keep-up target to the crawler's component.
 */
#include "game/player/rig/PlayerCaterpillarJoint.h"

namespace game {

void PlayerCaterpillarJoint::CrawlerKeepUpSettings::Setup(CrawlerKeepUpWith* crawlerKeepUpWith) const
{
    if (!crawlerKeepUpWith)
        return;
    crawlerKeepUpWith->target = target;
    crawlerKeepUpWith->targetRefPoint = crawlerOrigin;
}

void PlayerCaterpillarJoint::MotionType(MotionTypes value)
{
    TailMotion()->Enabled(value == MotionTypes::TailOfTarget);
    CopyTransform()->Enabled(value == MotionTypes::CopyWalker);
}

void PlayerCaterpillarJoint::FollowInstantly()
{
    // Only the enabled motion may snap the joint, or the idle one would drag it elsewhere.
    if (TailMotion()->Enabled())
        TailMotion()->FollowInstantly();
    if (CopyTransform()->Enabled())
        CopyTransform()->CopyInstantly();
}

}
