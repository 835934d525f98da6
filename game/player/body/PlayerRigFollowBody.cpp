/*
 * Lets the crawler follow the man's body for as long as he doesn't stick at all or is idle, as far
 * as the two follow conditions allow. Each physics step updates the conditions and then either
 * turns CrawlerKeepUpWith on, or turns it off and brings the crawler to the ground nearest to the
 * keep-up's target. Small gaps are closed by moving, large ones by a teleport that takes the rig
 * along.
 */
#include "game/player/body/PlayerRigFollowBody.h"
#include "engine/physics/Collider.h"
#include "game/player/body/PlayerBody.h"

namespace game {

void PlayerRigFollowBody::FollowCondition::HasMet(bool value)
{
    // Only the change from false to true sets the time. Met at 2 s and still met at 3 s, it keeps
    // 2.
    if (std::exchange(hasMet, value) != value && value)
        lastMetTime = Time::Now();
}

Crawler* PlayerRigFollowBody::MyCrawler() const
{
    const StickyWalker* walker = MyPlayer() ? MyPlayer()->Walker() : nullptr;
    return walker ? walker->Crawler() : nullptr;
}

CrawlerKeepUpWith* PlayerRigFollowBody::CrawlerKeepUp() const
{
    const PlayerCaterpillarRig* rig = MyPlayer() ? MyPlayer()->CaterpillarRig() : nullptr;
    return rig ? rig->CrawlerKeepUp() : nullptr;
}

void PlayerRigFollowBody::OnPhysicsStep()
{
    const PlayerBody* body = MyPlayer() ? MyPlayer()->Body() : nullptr;
    if (!body)
        return;
    // Both conditions are updated before either is asked, as || may skip the second question.
    followByBodyOnZeroSticky.HasMet(body->stickyStrengthScaler.Value() == 0);
    followByBodyOnIdle.HasMet(MyPlayer()->IsIdle());
    const bool follow = followByBodyOnZeroSticky.ShouldFollow() || followByBodyOnIdle.ShouldFollow();
    CrawlerKeepUpWith* keepUp = CrawlerKeepUp();
    Crawler* crawler = MyCrawler();
    if (!keepUp)
        return;
    if (follow && crawler && keepUp->target)
        FollowBody(*crawler, *keepUp);
    keepUp->Enabled(!follow);
}

void PlayerRigFollowBody::FollowBody(Crawler& crawler, const CrawlerKeepUpWith& keepUp)
{
    const Vec3 bone = keepUp.target->Position(), forward = keepUp.target->Forward();
    GroundDetectorGroup* group = MyPlayer()->Body()->groundDetectorGroup;
    const GroundDetector* detector = group ? group->GetNearestGroundDetectorAt(bone) : nullptr;
    // Without ground there is no normal to stand on, so the crawler is set upright.
    if (!detector || detector->GroundStrength() <= 0)
        return Teleport(crawler, keepUp, Vec3::Up);

    Collider* ground = detector->ClosestGroundCollider();
    // A mesh, or no collider at all, falls back on the point that the detector found. Other shapes
    // are asked for their point nearest to the bone.
    const bool isSimple = ground && !dynamic_cast<MeshCollider*>(ground);
    const Vec3 groundPoint = isSimple ? ground->ClosestPoint(bone) : detector->ClosestGroundPoint();
    const Vec3 normal = (bone - groundPoint).Normalized();

    const Vec3 reference = keepUp.WorldTargetRefPoint();
    const float distance = Distance(reference, bone), turn = Angle(forward, crawler.DirForward());
    // Reaching one of the limits is enough, be it distance or turn.
    if (distance >= distanceToTeleportCrawler || turn >= forwardDeltaAngleToTeleportCrawler) {
        if (logInfo)
            Log::Info(
                Strings::Format("Teleport, distance = {0:f3}, forwardDeltaAngle = {1:f1}", distance, turn),
                this);
        return Teleport(crawler, keepUp, normal);
    }
    crawler.UpdateGroundInfo(ground, groundPoint, normal);
    crawler.DirForward(forward);
    // Drops the part along the normal: on a floor, a gap of (0.3, -0.5, 0) leaves (0.3, 0, 0), so
    // height never counts.
    const Vec3 offset = ProjectOnPlane(groundPoint - reference, normal);
    if (offset.Length() <= groundPointHorizontalOffsetToFollow)
        return;
    // A factor of 0.5 makes an offset of 0.4 a move of 0.2.
    crawler.Move(offset * offsetFollowPercent);
    if (logInfo)
        Log::Info(Strings::Format("Follow, horizontalOffsetToGroundPoint = {0:f2}", offset.Length()), this);
}

// Nobody is told, or the hands would drop what they hold.
void PlayerRigFollowBody::Teleport(Crawler& crawler, const CrawlerKeepUpWith& keepUp, Vec3 up)
{
    crawler.TeleportTo(keepUp.CrawlerTargetPosition(), Quat::Look(keepUp.target->Forward(), up), false);
    MyPlayer()->CaterpillarRig()->FollowInstantly();
}

}
