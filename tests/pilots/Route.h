#pragma once
#include "engine/maths/Bounds.h"
#include <vector>

/// The easiest way to a place from anywhere in the room, along floor, walls, ceiling and furniture: a flow
/// field on a grid, filled by Dijkstra's algorithm. It ends as near to the place as one can crawl.
class Route
{
public:
    using Vec3 = engine::Vec3;

    explicit Route(Vec3 place);
    /// For a place that has moved, among the same furniture.
    void Follow(Vec3 newPlace);

    Vec3 Place() const { return place; }
    /// Where to make for from there; at the end of the way, the place itself.
    Vec3 Ahead(Vec3 from) const;
    /// The last point of the way from there that is still so far from the place.
    Vec3 Approach(Vec3 from, float distance) const;

private:
    struct Cell
    {
        float effort = 0; ///< For a metre; 0 where nobody can crawl.
        Vec3 ground;      ///< What one clings to there.
        float cost = engine::Unlimited;
        int next = -1;
    };

    static Vec3 GroundAt(Vec3 point);
    float EffortAt(Vec3 point) const;
    void Flood();
    int NearestCell(Vec3 point) const;

    Vec3 place;
    std::vector<Cell> cells;
};
