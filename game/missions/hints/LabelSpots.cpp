/*
 * Finds the spot for a label by trying many points and keeping the cheapest. FindBest runs one
 * Search, along the edge of the room if the thing is beyond it and else in rings around the thing.
 * Both ways first price the distance and the change of place, then pass the point to Consider,
 * which adds through CostOf what the label would hide or seem to name. Trouble is a separate,
 * shorter measure for a spot already taken, and its values can't be compared with those costs.
 */
#include "game/missions/hints/LabelSpots.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/missions/hints/LabelThread.h"

namespace game::LabelSpots {

namespace {

using namespace ScreenRects;

// Being behind a control costs so much that such a spot wins only where hardly anything else is
// left, yet it still can, so there is an answer even on a crowded screen.
constexpr float costOfHiding = 5, behindControl = 1000;
constexpr float costOfLength = 2.2f;  ///< Of a thread as long as the screen is high.
constexpr float lyingOnThing = -0.3f; ///< If that is large.

/// It leaves before he is under it.
Rect WithMargin(const LabelView& view, Vec2 spot) { return Grown(view.At(spot), view.size.y / 2); }

/// Visits points along the edge of a box.
void GoAround(Rect box, float step, const auto& visit)
{
    if (box.width <= 0 || box.height <= 0)
        return;
    for (float x = box.x; x < box.Max().x; x += step)
        visit(Vec2{x, box.y}), visit(Vec2{x, box.Max().y});
    for (float y = box.y; y < box.Max().y; y += step)
        visit(Vec2{box.x, y}), visit(Vec2{box.Max().x, y});
    visit(box.Max());
}

// For one search only, as `best` and `least` carry over from point to point. The order of the
// members matters: `best` is made from `room`, and both need `view`.
struct Search
{
    const LabelView& view;
    const std::optional<Vec2> now;
    const Rect room = view.Room();
    /// As it is large, and no figure.
    const bool mayLieOnThing = !view.isBeyond && view.own.width > view.size.x * 1.3f &&
        view.own.height > view.size.y * 2.5f && !view.thing->Get<KnownByFront>();
    Vec2 best = Within(room, view.target);
    float least = Unlimited;

    Vec2 AtTheEdge()
    {
        // A copy, since `best` changes while the points are visited and the way must be measured
        // from the same place throughout.
        const Vec2 nearest = best;
        const float height = view.size.y;
        const auto look = [&](Vec2 spot) {
            const float apart = view.companion ? Gap(view.At(spot), *view.companion) / height : 0;
            const float reluctance = now && Distance(spot, *now) > height ? 0.2f : 0;
            Consider(spot, CostOfWay(Distance(spot, nearest)) + apart + reluctance);
        };
        look(nearest);
        GoAround(room, height / 4, look);
        // Where controls fill that edge, rather before them than at another one.
        for (int row = 1; row <= 4; ++row)
            GoAround(Grown(room, -height * static_cast<float>(row)), height / 2, look);
        return best;
    }
    Vec2 BesideTheThing()
    {
        const float height = view.size.y;
        const auto look = [&](Vec2 spot) {
            const float change = now ? std::min(Distance(spot, *now) / height, 4.0f) : 0;
            // Any real move costs at least 0.3, so that it doesn't wander between spots that are
            // about alike. One label height away costs 0.55, and from four on it is 1.3.
            const float reluctance = change > 0.02f ? 0.3f + 0.25f * change : 0;
            // Whatever stands or crawls before a large thing hides its lower part.
            const float low =
                mayLieOnThing ? Clamp01((view.own.Max().y - spot.y) / view.own.height) * 0.2f : 0;
            Consider(spot, CostOfWay(view.ToThing(HoleAt(spot))) + low + reluctance);
        };
        // First, as it bears no reluctance: a low cost here lets Consider skip most of the dearer
        // points early.
        if (now)
            look(*now);
        // With its middle on the edge of this box, the label just touches the thing. The rings
        // begin a quarter of its height outside that and end at 4.25 heights; on a large thing
        // they also go inwards, to 3.75, and GoAround skips those that have shrunk to nothing.
        const Rect touching = Around(view.own.Center(), view.own.Size() + view.size);
        for (int row = mayLieOnThing ? -8 : 0; row <= 8; ++row)
            GoAround(Grown(touching, height * (0.25f + static_cast<float>(row) / 2)), height / 2, look);
        return best;
    }

    float CostOfWay(float length) const { return length / room.height * costOfLength; }
    /// At the end that is nearer to the thing.
    Vec2 HoleAt(Vec2 spot) const
    {
        const Vec2 left = view.HoleAt(spot, 1), right = view.HoleAt(spot, -1);
        return view.ToThing(left) < view.ToThing(right) ? left : right;
    }

    /// With what the way there costs already.
    void Consider(Vec2 spot, float cost)
    {
        // CostOf can take off up to 0.3 on a large thing, so a point may only be skipped if even
        // that wouldn't help. With `least` at 0.5, a way of 0.7 is still looked at, but one of 0.9
        // is not.
        if (cost + (mayLieOnThing ? lyingOnThing : 0) >= least || !Grown(room, 1).Contains(spot))
            return;
        cost += CostOf(spot, least - cost);
        if (cost < least) {
            least = cost;
            best = spot;
        }
    }

    /// If it is less than a limit, else something above that.
    float CostOf(Vec2 spot, float limit) const
    {
        constexpr unsigned kinds =
            MustSee::AnyFace | MustSee::Cap | MustSee::Limb | MustSee::Sight | ScreenSpace::Words;
        constexpr float corner = 0.08f; // That much doesn't matter.
        const Rect all = view.WithArrow(spot);
        const float lyingOnOthers = view.isBeyond ? 2 : 12;
        float cost = costOfHiding * ScreenSpace::HiddenBy(all, kinds, view.label) +
            (view.isBeyond ? CostOfPointing(spot) : CostOfNaming(spot, all));
        if (!ScreenSpace::IsFree(all))
            cost += behindControl;
        else if (!ScreenSpace::IsFree(WithMargin(view, spot)))
            cost += 0.3f;
        for (const ScreenSpace::Thing& other : ScreenSpace::Things())
            if (other.whose != view.thing && Area(other.place) <= Area(all))
                cost += lyingOnOthers * ScreenSpace::ShareHidden(other.place, all);
        // The last share can only add to the cost, so it needn't be worked out for a spot that has
        // lost already. The result is then just a lower bound, which is enough for Consider.
        if (cost >= limit)
            return cost;
        return cost + lyingOnOthers * std::max(ScreenSpace::ShareOverLarger(all, view.thing) - corner, 0.0f);
    }
    /// What its arrow points at before its thing.
    float CostOfPointing(Vec2 spot) const
    {
        const Vec2 tip = view.ArrowAt(spot), way = (view.target - tip).Normalized();
        // A square just past the arrow: with an arrow of 50 it is 40 wide and its middle lies 75
        // on from the arrow's, towards the thing.
        const Rect ahead = Around(tip + way * (view.arrow * 1.5f), Vec2::One * (view.arrow * 0.8f));
        float cost = ScreenSpace::IsFree(ahead) ? 0 : 3;
        for (const ScreenSpace::Thing& other : ScreenSpace::Things())
            if (other.whose != view.thing && other.place.Overlaps(ahead))
                cost += 1.4f;
        return cost;
    }
    /// What its thread crosses, and what it is nearer to than to its thing.
    float CostOfNaming(Vec2 spot, Rect all) const
    {
        const Rect box = view.At(spot);
        // Zero once they touch or overlap. Then it is plain what the label belongs to, and the
        // loop below charges nothing for other things.
        const float toThing = Gap(box, view.own);
        float cost = costOfHiding * LabelThread::FacesHidden(view, HoleAt(spot), Within(view.own, spot)) +
            (mayLieOnThing ? lyingOnThing : 6.0f) * ScreenSpace::ShareHidden(view.own, all);
        for (const auto& [whose, place, depth] : ScreenSpace::Things()) {
            if (whose == view.thing || toThing == 0)
                continue;
            if (depth < view.depth && place.Contains(Lerp(spot, view.own.Center(), 0.5f)))
                cost += 0.4f;
            // Measured to the middle of the other thing, not its rim, so a large neighbour doesn't
            // count as nearer just because it reaches far.
            if (Gap(box, Around(place.Center(), {})) < toThing)
                cost += 1.2f;
        }
        return cost;
    }
};

}

Vec2 FindBest(const LabelView& view, std::optional<Vec2> now)
{
    Search search{view, now};
    return view.isBeyond ? search.AtTheEdge() : search.BesideTheThing();
}

float Trouble(const LabelView& view, Vec2 spot)
{
    // LabelMotion holds this against the value from when the label went there, plus 0.2. A control
    // that moves over a free spot thus makes it look for another at once, while a label that had
    // to settle behind one isn't urged on every frame.
    return ScreenSpace::HiddenBy(WithMargin(view, spot), MustSee::AnyFace) +
        ScreenSpace::HiddenBy(
            view.At(spot), ScreenSpace::Words, view.label) + // Another may be right beside it.
        (ScreenSpace::IsFree(view.At(spot)) ? 0 : behindControl);
}

}
