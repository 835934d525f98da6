/*
 * Decides whether a limb can get its goal from where the man lies, and where he must crawl if not.
 * Update() compares the distance with a reach that NoticeVainReach() shortens when the limb
 * stalls, and stores the verdict in outOfReach. OutOfReach() confirms it only after a short delay,
 * and Update() and NoticeVainReach() read that confirmed verdict in turn, so crawling, once begun,
 * follows other limits than reaching.
 */
#include "game/player/limbs/LimbReach.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

void LimbReach::Update(const Limb& limb, const Goal& goal)
{
    constexpr float comfortable = 0.8f; // Once he is on his way, he comes so near that he needn't stretch.
    const bool isPointedAt = goal.thing && goal.thing->gameEntity == goal.pointedAt;
    // While the player steers, the time is kept fresh, so impatience can't begin to count.
    if (!goal.pointedAt && !goal.isLeftToHim)
        nearerTime = Time::Now();
    if (goal.thing)
        NoticeVainReach(goal);
    else
        armsLength = Unlimited;
    // Still the verdict of the last update. With a length of 1 m he sets out for what is farther
    // than 1 m, but is content only within 0.8 m, and so doesn't waver at the border.
    const bool comesNearer = OutOfReach();
    const float reach = limb.beside > 0 && isPointedAt
        ? limb.beside
        : std::min(limb.length * (comesNearer ? comfortable : 1), armsLength);
    const bool isOut = goal.thing &&
        (goal.thing->Distance() > reach ||
            (comesNearer && !limb.detour.IsWithinReach(limb.place, *goal.thing)));
    outOfReach = isOut ? goal.thing->gameEntity : nullptr;
    if (outOfReach && limb.beside > 0)
        PassBy(limb, outOfReach->GetBoundsSafely().center);
    // A pointer under way holds the delay at zero, but doesn't stop him once he is coming nearer.
    if (!outOfReach || (!comesNearer && goal.isPointerUnderWay))
        withinReachTime = Time::Now();
}

// He may hang over the back of an armchair, or be caught somewhere.
void LimbReach::NoticeVainReach(const Goal& goal)
{
    constexpr float progress = 0.05f, patience = 0.4f, shorter = 0.6f, farther = 0.6f, crawling = 2;
    const float atHand = goal.pointedAt ? 0.25f : 0.12f;
    const SenseGameEntity::DistanceInfo& target = *goal.thing;
    // A new target starts with a full arm and no record, so that the failure with the last one
    // doesn't count against it.
    if (!Same(std::exchange(reachedFor, target.gameEntity), target.gameEntity)) {
        armsLength = Unlimited;
        leastLeft = nearestYet = Unlimited;
    }
    // Having rolled off, it is measured anew from there, or he could never beat the old nearest
    // distance.
    const bool hasRolledOff = target.Distance() > nearestYet + farther;
    if (target.Distance() < nearestYet - progress || hasRolledOff) {
        nearestYet = target.Distance();
        nearerTime = Time::Now();
    }
    // After what rolls about he goes on reaching.
    const Vec3 place = target.gameEntity->GetBoundsSafely().center;
    const bool rolls = goal.isLeftToHim && Distance(place, reachedAt) > progress;
    if (OutOfReach() || target.Distance() < leastLeft - progress || target.Distance() < atHand || rolls) {
        leastLeft = target.Distance();
        reachedAt = place;
        progressTime = Time::Now();
    } else if (Time::Now() - progressTime > patience) {
        // Stalled at 0.5 m for over 0.4 s, the arm counts as 0.3 m long. The thing is then out of
        // reach, and he crawls.
        armsLength = target.Distance() * shorter;
        shortenedTime = Time::Now();
    }
    // Crawling may help no more than stretching did, and he lies better by now.
    if (Time::Now() - shortenedTime > crawling)
        armsLength = Unlimited;
}

// On the side of the foot, so far that his feet come to lie beside it.
void LimbReach::PassBy(const Limb& limb, Vec3 thing)
{
    constexpr float moved = 0.4f, beyond = 1, aside = 0.6f;
    // The place stays until the thing has moved 0.4 m. Worked out anew from his own position, it
    // would run on ahead of him.
    if (passedThing && Distance(*passedThing, thing) < moved)
        return;
    const Crawler& crawler = *limb.man.Walker()->Crawler();
    const Vec3 up = crawler.GroundNormal(), from = limb.man.Position(),
               way = ProjectOnPlane(thing - from, up).Normalized(), right = Cross(up, way),
               leg = ProjectOnPlane(limb.place - from, up);
    passedThing = thing;
    // One metre past the thing and 0.6 m sideways, away from the side on which the leg lies.
    wayPast = way * beyond - right * (Dot(leg, Cross(up, crawler.DirForward())) > 0 ? aside : -aside);
}

void LimbReach::Forget()
{
    // Clearing reachedFor also makes the next target reset armsLength and the distances.
    outOfReach = reachedFor = nullptr;
    nearerTime = withinReachTime = Time::Now();
    passedThing.reset();
    wayPast = {};
}

GameEntity* LimbReach::OutOfReach() const
{
    constexpr float decision = 0.3f;
    // A thing must have been too far for more than 0.3 s on end.
    return Time::Now() - withinReachTime > decision ? outOfReach : nullptr;
}

std::optional<Vec3> LimbReach::PlaceOutOfReach() const
{
    // Without a passed thing wayPast adds nothing, and he goes for the middle of the thing itself.
    if (GameEntity* thing = OutOfReach())
        return passedThing.value_or(thing->GetBoundsSafely().center) + wayPast;
    return std::nullopt;
}

}
