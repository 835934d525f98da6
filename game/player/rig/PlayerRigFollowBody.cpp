#include "game/player/rig/PlayerRigFollowBody.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"
#include "game/player/body/PlayerBody.h"

namespace game {

void PlayerRigFollowBody::FollowCondition::HasMet(bool value)
{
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

Vec3 PlayerRigFollowBody::Chest() const
{
    const PlayerBody* body = MyPlayer()->Body();
    return body->chestRigidbody ? body->chestRigidbody->WorldCentreOfMass()
                                : CrawlerKeepUp()->target->Position();
}

void PlayerRigFollowBody::OnPhysicsStep()
{
    const PlayerBody* body = MyPlayer() ? MyPlayer()->Body() : nullptr;
    if (!body)
        return;
    followByBodyOnZeroSticky.HasMet(body->stickyStrengthScaler.Value() == 0);
    followByBodyOnIdle.HasMet(MyPlayer()->IsIdle());
    CrawlerKeepUpWith* keepUp = CrawlerKeepUp();
    Crawler* crawler = MyCrawler();
    if (!keepUp || !crawler || !keepUp->target)
        return;
    const bool isFar = Distance(keepUp->WorldTargetPoint(), keepUp->WorldTargetRefPoint()) > caughtDistance;
    followByBodyOnCaught.HasMet(isFar || !crawler->IsGrounded());
    const bool crawls = MyPlayer() && MyPlayer()->IsDashing();
    followByBodyOnReaching.HasMet(!crawls &&
        std::ranges::any_of(
            isReaching, [](const Ref<BoolBehaviour>& flag) { return flag && flag->Value(); }));
    const bool follow = followByBodyOnZeroSticky.ShouldFollow() || followByBodyOnIdle.ShouldFollow() ||
        followByBodyOnCaught.ShouldFollow() || followByBodyOnReaching.ShouldFollow();
    if (follow)
        FollowBody(*crawler, *keepUp);
    if (followByBodyOnCaught.ShouldFollow() && isFar)
        StepAside(*crawler);
    keepUp->Enabled(!follow);
}

void PlayerRigFollowBody::FollowBody(Crawler& crawler, const CrawlerKeepUpWith& keepUp)
{
    const Vec3 bone = keepUp.target->Position();
    const Hit ground = FindGround(crawler, bone);
    const Vec3 up = ground ? ground.normal : Vec3::Up;
    // Limp as he is, he may well point into the ground.
    Vec3 forward = ProjectOnPlane(keepUp.target->Forward(), up);
    const Vec3 before = ProjectOnPlane(crawler.DirForward(), up);
    const bool knowsHisWay = !MyPlayer()->IsIdle() && Angle(forward, before) < 60;
    if (forward.Length() < 0.3f || knowsHisWay)
        forward = before;
    Vec3 position = keepUp.CrawlerTargetPosition();
    if (!ground)
        return Teleport(crawler, position, forward, up);

    // How high he lies depends on what he lies on, so only the way along the ground counts.
    const Vec3 offset = ProjectOnPlane(bone - keepUp.WorldTargetRefPoint(), up);
    if (logInfo) {
        DebugLines::Line(bone, ground.point);
        DebugLines::Ray(ground.point, up, Color::Green);
        DebugLines::Ray(keepUp.WorldTargetRefPoint(), offset, Color::Red);
    }
    // From the wall to the floor below him there is no way that the walker could go little by little.
    const float distance = offset.Length(),
                turn = std::max(Angle(forward, crawler.DirForward()), Angle(up, crawler.GroundNormal()));
    if (distance >= distanceToTeleportCrawler || turn >= forwardDeltaAngleToTeleportCrawler) {
        if (logInfo)
            Log::Info(this, "Teleport, distance = {0:f3}, forwardDeltaAngle = {1:f1}", distance, turn);
        position -= Project(position - ground.point, up);
        return Teleport(crawler, position, forward, up);
    }
    position = crawler.GroundPoint();
    crawler.UpdateGroundInfo(ground.collider, position - Project(position - ground.point, up), up);
    crawler.DirForward(forward);
    if (distance <= groundPointHorizontalOffsetToFollow)
        return;
    crawler.Move(offset * offsetFollowPercent);
    if (logInfo)
        Log::Info(this, "Follow, horizontalOffsetToGroundPoint = {0:f2}", distance);
}

// Past a thing that he has run into: he heads off to a side and comes back to his course little by little.
void PlayerRigFollowBody::StepAside(Crawler& crawler)
{
    constexpr float shoulder = 0.2f, runUp = 0.3f, patience = 4, leastTurn = 80, moreTurn = 40;
    constexpr int mostSteps = 3;
    const Vec3 ahead = crawler.DirForward(), right = Cross(crawler.GroundNormal(), ahead);
    const Vec3 from = Chest() - ahead * runUp;
    const Hit bump = Physics::SphereCast(from, shoulder, ahead, 3 * runUp, {crawler.groundHitMask});
    // A broad thing takes several steps to the same side. If there is no end to it he tries the other one.
    if (Time::Now() - lastBump > patience) {
        if (bump)
            sideOfStep = Dot(bump.point - from, right) > 0 ? -1 : 1;
        bumps = 0;
    } else if (bumps % mostSteps == 0) {
        sideOfStep = -sideOfStep;
    }
    lastBump = Time::Now();
    const float turn = leastTurn + moreTurn * static_cast<float>(bumps % mostSteps);
    ++bumps;
    // Loose things may still be climbed.
    const bool isLoose = bump && bump.body && !bump.body->Kinematic();
    if (!isLoose || bumps > 3)
        crawler.TurnDirForward(sideOfStep * turn);
}

// Straight below him as he feels it, and not the nearest thing: that may be the edge of a rug beside him.
Hit PlayerRigFollowBody::FindGround(const Crawler& crawler, Vec3 bone) const
{
    GroundDetectorGroup* group = MyPlayer()->Body()->groundDetectorGroup;
    const GroundDetector* detector = group ? group->GetNearestGroundDetectorAt(bone) : nullptr;
    Hit ground;
    if (!detector || detector->GroundStrength() <= 0)
        return ground;
    // From as high as the detector, as the point itself may lie deeper than the surface.
    const Vec3 up = detector->GroundNormal();
    const Vec3 above = bone - Project(bone - detector->transform->Position(), up);
    crawler.GroundRaycast({above, -up}, ground, detector->distanceRange.max);
    return ground;
}

// Nobody is told, or the hands would drop what they hold.
void PlayerRigFollowBody::Teleport(Crawler& crawler, Vec3 position, Vec3 forward, Vec3 up)
{
    crawler.TeleportTo(position, Quat::Look(forward, up), false);
    crawler.DirForward(forward);
    MyPlayer()->CaterpillarRig()->FollowInstantly();
}

}
