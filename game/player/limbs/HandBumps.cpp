/*
 * Drives a held thing against a target in repeated strokes, and sends the man off for a new
 * approach when the strokes don't land. GoOn runs each frame: it finds where the two things are
 * closest, lets ComeAnew advance a pending run-up, and otherwise has Swing pull the hand back or
 * forth along the way to the target. Swing counts failed strokes, and GoOn turns too many of them
 * into a run-up, which the caller reads from RunUp.
 */
#include "game/player/limbs/HandBumps.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

static Vec3 NearestPointOn(GameEntity& thing, Vec3 from)
{
    // The middle is the fallback for a thing without colliders; a collider's point replaces it
    // only if it is nearer.
    Vec3 nearest = thing.GetBoundsSafely().center;
    for (const Collider* part : thing.PhysicsInfo().CollidersExcludingTriggers())
        if (const Vec3 point = part->ClosestPoint(from); Distance(point, from) < Distance(nearest, from))
            nearest = point;
    return nearest;
}

bool HandBumps::GoOn(const Hand& hand, GameEntity& target)
{
    constexpr float armsLength = 1.3f, recoil = 0.5f, touching = 0.05f, far = 1.8f;
    constexpr int patience = 1;
    if (!hand.pull.maxDistanceTarget)
        return false;
    Vec3 end = hand.hitter.GetBoundsSafely().center, there;
    for (int i = 0; i < 3; ++i) { // Of both, those that lie nearest to each other.
        there = NearestPointOn(target, end);
        end = NearestPointOn(hand.hitter, there);
    }
    const Vec3 shoulder = hand.pull.maxDistanceTarget->Position();
    // Before the test of runUp, so that strokes resume in the same frame in which the run-up ends.
    ComeAnew(shoulder, there);
    if (runUp || hand.man.IsDashing())
        return false;
    // Once at it he may be up to 1.8 away, but must come within 1.3 to begin, so his own recoil
    // doesn't break off the strokes.
    isAtIt = Distance(shoulder, there) < armsLength + (isAtIt ? recoil : 0);
    if (!isAtIt)
        return false;
    const float gap = Distance(end, there);
    // On contact the two points nearly coincide and give no usable direction, so the last one is
    // kept.
    if (gap > touching)
        way = (there - end).Normalized();
    else if (way == Vec3::Zero) // He has come with it leaning on the thing.
        way = (there - shoulder).Normalized();
    Swing(hand, gap);
    // The second stroke in vain on end brings this about. This frame still returns true; the
    // run-up holds back the strokes from the next one on.
    if (strokesInVain > patience) {
        const Vec3 up = hand.man.Walker()->Crawler()->GroundNormal();
        // From the open side: along the thing's neighbours he would come as badly again.
        const Vec3 back = Camera::Main() ? -Camera::Main()->transform->Forward() : shoulder - there;
        runUp = there + ProjectOnPlane(back, up).Normalized() * far;
        isLeaving = true;
        runStart = Time::Now();
        strokesInVain = 0;
    }
    return true;
}

void HandBumps::ComeAnew(Vec3 shoulder, Vec3 there)
{
    constexpr float arrived = 0.3f, near = 0.8f, longest = 2;
    if (!runUp)
        return;
    // Two stages, each given up after 2 s: first away to the run-up point, then back to the
    // target. Only after the second is runUp empty.
    const bool isThere = isLeaving ? Distance(shoulder, *runUp) < arrived : Distance(shoulder, there) < near;
    if (!isThere && Time::Now() - runStart < longest)
        return;
    runUp = isLeaving ? std::optional(there) : std::nullopt;
    isLeaving = false;
    runStart = Time::Now();
}

void HandBumps::Swing(const Hand& hand, float gap)
{
    constexpr float drawing = 0.35f, pause = 0.12f, step = 0.02f, touching = 0.1f, apart = 0.05f,
                    swing = 0.5f;
    const float now = Time::Now();
    mostGap = std::max(mostGap, gap);
    if (gap < leastGap - step) {
        leastGap = gap;
        nearerTime = now;
    }
    // Drawing back takes a fixed 0.35 s, while a forward stroke lasts until the gap hasn't shrunk
    // by a further 0.02 for 0.12 s.
    if (isDrawnBack ? now - strokeStart > drawing : now - nearerTime > pause) {
        if (!isDrawnBack) { // What leans on the thing all the while doesn't hit it.
            // Drawn back to 0.30 and swung to 0.04 it hits; moving only between 0.06 and 0.04 it
            // doesn't.
            const bool hits = leastGap <= touching && mostGap - leastGap > apart;
            strokesInVain = hits ? 0 : strokesInVain + 1;
            mostGap = 0;
        }
        isDrawnBack = !isDrawnBack;
        strokeStart = nearerTime = now;
        leastGap = Unlimited;
    }
    hand.pull.ScreenDirInput({0, 1}); // His arm works as hard as if the player waved it.
    hand.pull.AttractStrength(1);
    // The goal is set from where the palm is now, so it stays 0.5 ahead and the pull doesn't
    // slacken at the surface.
    hand.pull.BringTo(hand.pull.Attractor()->AttractPoint() + way * (isDrawnBack ? -swing : swing));
}

}
