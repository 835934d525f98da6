/*
 * Finds a way for a crawler across surfaces to a place, by a best-first search over holds one
 * stride apart. Begin resets everything and sets the start, Search is called repeatedly and does a
 * limited share of the work, and once it has finished, Ahead and LengthLeft follow the points. The
 * nodes link back to their predecessors, and space is divided into cells that keep one hold each,
 * which bounds the search.
 */
#include "game/locomotion/crawlers/CrawlRoute.h"

namespace game {

namespace {

constexpr float stride = 0.4f, cellSize = 0.27f;
constexpr int stridesPerFrame = 40, mostNodes = 4000;

bool IsThere(const RoundCrawler& crawler, Vec3 middle, Vec3 place)
{
    constexpr float slack = 0.2f;
    return Distance(middle, place) < crawler.radius + slack && CrawlRoute::IsOpen(crawler, middle, place);
}

}

bool CrawlRoute::IsOpen(const RoundCrawler& crawler, Vec3 middle, Vec3 place)
{
    constexpr float thinnestBoard = 0.04f;
    // The ray ends a little short of the place, so that the surface the place lies on doesn't hide
    // it.
    const Hit hit = Physics::Raycast(
        middle, place - middle, Distance(middle, place) - thinnestBoard, {crawler.groundHitMask});
    // He lies down beside a thing that is in its place.
    return !hit || (hit.body && !hit.body->Kinematic() && hit.body->MassScaleForLimbs() > 1);
}

void CrawlRoute::Begin(const RoundCrawler& crawler, Vec3 newPlace, std::vector<Area> newAvoidedAreas)
{
    place = newPlace;
    avoidedAreas = std::move(newAvoidedAreas);
    isFound = false;
    nodes.clear();
    cells.clear();
    open.clear();
    points.clear();
    Reach(crawler.CurrentHold(), 0, -1);
}

void CrawlRoute::Search(const RoundCrawler& crawler)
{
    for (int i = 0; i < stridesPerFrame && !isFound; ++i) {
        // With nowhere left to go, or too many nodes, it settles for the node nearest to the
        // place. There is at least the start, which Reach takes without toll.
        if (open.empty() || std::ssize(nodes) > mostNodes)
            return Finish(static_cast<int>(std::ranges::min_element(nodes, {}, [this](const Node& node) {
                return Distance(node.hold.middle, place);
            }) - nodes.begin()));
        std::ranges::pop_heap(open, std::greater());
        const int index = open.back().second;
        open.pop_back();
        // Reach queues a node again when it finds a cheaper way there, so older entries can still
        // come out later and are skipped.
        if (std::exchange(nodes[index].isDone, true))
            continue;
        // A copy, because Reach may grow the vector and leave a reference dangling.
        const Node node = nodes[index];
        if (IsThere(crawler, node.hold.middle, place))
            return Finish(index);
        for (const RoundCrawler::Hold& hold : crawler.StridesFrom(node.hold, stride, place))
            Reach(hold, node.cost + Distance(hold.middle, node.hold.middle), index);
    }
}

void CrawlRoute::Reach(const RoundCrawler::Hold& hold, float cost, int previous)
{
    // The toll is due on entering an area, not for strides within it or for a start inside. An
    // Unlimited toll closes the area to strides from outside.
    for (const auto& [area, toll] : avoidedAreas)
        if (previous >= 0 && area.Contains(hold.middle) && !area.Contains(nodes[previous].hold.middle))
            cost += toll;
    if (cost == Unlimited)
        return;
    const Vec3 at = hold.middle / cellSize;
    // Holds that round to the same cell share a node: with x = 1.0, 1.0 / 0.27 is about 3.7 and
    // gives 4.
    const auto [cell, isNew] =
        cells.try_emplace({RoundToInt(at.x), RoundToInt(at.y), RoundToInt(at.z)}, std::ssize(nodes));
    const int index = cell->second;
    if (isNew)
        nodes.push_back({hold, cost, previous});
    else if (nodes[index].isDone || nodes[index].cost <= cost)
        return;
    else
        nodes[index] = {hold, cost, previous};
    // Ordered by the cost so far plus the straight distance left; std::greater brings the smallest
    // sum out first.
    open.emplace_back(cost + Distance(hold.middle, place), index);
    std::ranges::push_heap(open, std::greater());
}

void CrawlRoute::Finish(int last)
{
    isFound = true;
    // Stored from the end back to the first stride, without the start itself, so the next point to
    // crawl to is at the back.
    for (int index = last; nodes[index].previous >= 0; index = nodes[index].previous)
        points.push_back(nodes[index].hold);
}

std::optional<RoundCrawler::Hold> CrawlRoute::Ahead(const RoundCrawler::Hold& hold)
{
    constexpr float nearness = 0.3f, likeness = 0.5f;
    // Below a point on a post he has yet to climb it.
    const auto passed = std::ranges::find_if(points, [&hold](const RoundCrawler::Hold& point) {
        return Distance(point.middle, hold.middle) < nearness && Dot(point.up, hold.up) > likeness;
    });
    // The search runs from the far end, so reaching a later point also drops the earlier ones that
    // were cut short.
    points.erase(passed, points.end());
    return points.empty() ? std::nullopt : std::optional(points.back());
}

std::optional<float> CrawlRoute::LengthLeft(Vec3 middle) const
{
    if (points.empty())
        return {};
    // Counts a full stride between points instead of measuring: five points, 0.3 to the next and
    // 0.1 from the last to the place make 0.3 + 1.6 + 0.1 = 2.0.
    return Distance(points.back().middle, middle) + stride * static_cast<float>(points.size() - 1) +
        Distance(points.front().middle, place);
}

}
