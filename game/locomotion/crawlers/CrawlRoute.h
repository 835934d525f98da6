#pragma once
#include "game/locomotion/crawlers/RoundCrawler.h"
#include <map>

namespace game {

/// The shortest way to a place along floor, walls, ceiling and whatever stands there: an A* search over the
/// strides of the one who is to go it, a few in each frame. It ends as near to the place as he can get.
class CrawlRoute
{
public:
    /// Going into it counts as so much more way.
    struct Area
    {
        Bounds bounds;
        float toll = Unlimited;
    };

    /// Whether nothing lies between them, such as the board that the place is on.
    static bool IsOpen(const RoundCrawler& crawler, Vec3 middle, Vec3 place);

    void Begin(const RoundCrawler& crawler, Vec3 place, std::vector<Area> avoidedAreas);
    /// Goes on until the way is known.
    void Search(const RoundCrawler& crawler);
    bool IsSearching() const { return !nodes.empty() && !isFound; }
    /// Whoever strays farther than this from where the way begins can't take it.
    bool IsAtStart(Vec3 middle) const
    {
        return !nodes.empty() && Distance(nodes.front().hold.middle, middle) < 0.6f;
    }

    /// What to make for next, of one who has come so far; none when only the last steps are left.
    std::optional<RoundCrawler::Hold> Ahead(const RoundCrawler::Hold& hold);
    /// None when only the last steps are left.
    std::optional<float> LengthLeft(Vec3 middle) const;

private:
    struct Node
    {
        RoundCrawler::Hold hold;
        float cost;
        int previous;
        bool isDone = false;
    };

    void Reach(const RoundCrawler::Hold& hold, float cost, int previous);
    void Finish(int last);

    Vec3 place;
    std::vector<Area> avoidedAreas;
    bool isFound = false;
    std::vector<Node> nodes;
    std::map<std::array<int, 3>, int> cells; ///< Each has one node.
    std::vector<std::pair<float, int>> open; ///< A heap of nodes by the least that a way through them costs.
    std::vector<RoundCrawler::Hold> points;  ///< Of the way that is left, the last one first.
};

}
