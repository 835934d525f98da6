/*
 * Measures how far a point on this object lags behind one on the target and closes only what
 * exceeds the allowed slack, first in position, then in rotation. Without a target or a crawler on
 * the same object it does nothing.
 */
#include "game/locomotion/crawlers/CrawlerKeepUpWith.h"
#include "engine/physics/Rigidbody.h"

namespace game {

static std::string_view Marked(bool value) { return value ? "<color=yellow>True</color>" : "False"; }

void CrawlerKeepUpWith::OnPhysicsStep()
{
    Crawler* const crawler = target ? MyCrawler() : nullptr;
    if (!crawler)
        return;
    const Vec3 gap = WorldTargetPoint() - WorldTargetRefPoint();
    const float distance = gap.Length();
    const bool isFar = distance > maxDeltaDistance;
    if (isFar) {
        // With the default limits a gap of 0.25 is walked by 0.05, while one of 0.4 is jumped by
        // 0.2 without raising Teleported.
        const Vec3 way = gap - gap.Normalized() * maxDeltaDistance;
        if (distance < distanceToTeleport)
            crawler->Move(way);
        else
            crawler->TeleportTo(transform->Position() + way, transform->Rotation(), false);
    }

    const float angle = Angle(target->Rotation(), transform->Rotation());
    const bool isTurned = angle > maxDeltaAngle;
    if (isTurned) {
        // Starts from the target's rotation, so one that is 50 degrees off ends 30 off.
        const Quat rotation = RotateToward(target->Rotation(), transform->Rotation(), maxDeltaAngle);
        crawler->DirForward(rotation * Vec3::Forward);
        if (const Ref<Rigidbody> body = Get<Rigidbody>())
            body->Rotation(rotation);
    }
    if (logInfo)
        Log::Info(this, "Distance = {0:0.00}, keep up = {1}.\tDelta angle = {2:0.0}, keep up = {3}", distance,
            Marked(isFar), angle, Marked(isTurned));
}

}
