/*
 * Turns a room's colliders into a grid of crawlable cells, each with an effort per metre, and
 * spreads costs outwards from the place until cells know their next cell towards it. The
 * constructor measures efforts and grounds by physics queries, then floods; following a moved
 * place floods again over the same measurements. Questions about the way start from the nearest
 * reached cell and walk along the links.
 */
#include "tests/pilots/Route.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/player/Player.h"
#include "game/props/ChangeRoomTrigger.h"
#include <queue>

using namespace engine;

namespace {

// A room, its doorways and the shaft of its hatch.
constexpr float cellSize = 0.25f;
constexpr Vec3 firstCell{-4.75f, 0.25f, -2.75f};
constexpr int cellsAcross = 39, cellsHigh = 17, cellsDeep = 23;

constexpr QueryOptions crawlable{LayerMask{1}};
constexpr float reach = 0.39f; ///< To the ground that one clings to.

// Undoes the numbering x + 39 * (y + 17 * z): cell 700 is x 37, y 0, z 1, so its middle is (4.5,
// 0.25, -2.5).
Vec3 MiddleOfCell(int cell)
{
    const int x = cell % cellsAcross, y = cell / cellsAcross % cellsHigh, z = cell / cellsAcross / cellsHigh;
    return firstCell + Vec3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)) * cellSize;
}

template<class Visit>
void EachCellAround(Vec3 point, int range, const Visit& visit)
{
    // Cells are centred on whole numbers here: x = 1.1 gives 23.4, so cell 23, whose middle is at
    // 1.0. The loops clip the cube to the grid.
    const Vec3 at = (point - firstCell) / cellSize;
    const int x0 = RoundToInt(at.x), y0 = RoundToInt(at.y), z0 = RoundToInt(at.z);
    for (int z = std::max(z0 - range, 0); z <= std::min(z0 + range, cellsDeep - 1); ++z)
        for (int y = std::max(y0 - range, 0); y <= std::min(y0 + range, cellsHigh - 1); ++y)
            for (int x = std::max(x0 - range, 0); x <= std::min(x0 + range, cellsAcross - 1); ++x)
                visit(x + cellsAcross * (y + cellsHigh * z));
}

}

Route::Route(Vec3 place) : place(place), cells(cellsAcross * cellsHigh * cellsDeep)
{
    for (int cell = 0; cell < std::ssize(cells); ++cell) {
        const Vec3 middle = MiddleOfCell(cell);
        // Cells without effort keep their default cost and link, and the flood passes them by.
        if (const float effort = EffortAt(middle))
            cells[cell] = {effort, GroundAt(middle)};
    }
    Flood();
}

void Route::Follow(Vec3 newPlace)
{
    place = newPlace;
    // Effort and ground survive; cost and link must go back to their defaults, or old low costs
    // would block the new flood.
    for (Cell& cell : cells)
        cell = {cell.effort, cell.ground};
    Flood();
}

Vec3 Route::GroundAt(Vec3 point)
{
    // Starts a metre off, farther than anything within reach, so the first collider found replaces
    // it.
    Vec3 ground = point + Vec3::Up;
    for (const Collider* near : Physics::OverlapSphere(point, reach, crawlable))
        if (const Vec3 nearest = near->ClosestPoint(point);
            Distance(nearest, point) < Distance(ground, point))
            ground = nearest;
    return ground;
}

float Route::EffortAt(Vec3 point) const
{
    // Ground must be within reach, yet leave 0.13 m free around the point.
    if (!Physics::AnyInSphere(point, reach, crawlable) || Physics::AnyInSphere(point, 0.13f, crawlable))
        return 0;
    float effort = point.y < 0.3f ? 1 : 1.4f;
    if (point.z < -2.6f)
        return 0; // The open side is no ground.
    // Something within half a metre on both sides makes a tight gap, dearer by 12 for each such
    // axis.
    for (const Vec3 axis : {Vec3::Right, Vec3::Up, Vec3::Forward})
        if (Physics::Raycast(point, axis, 0.5f, crawlable) && Physics::Raycast(point, -axis, 0.5f, crawlable))
            effort += 12;
    bool isCluttered = false;
    for (const Collider* near :
        Physics::OverlapSphere(point, 0.9f, {.mask = LayerMask{~0u}, .triggers = true}))
        if (near->Get<game::ChangeRoomTrigger>() && Distance(near->Bounds().center, place) > 1.3f)
            effort += 30;
        else if (!near->IsTrigger() && near->Body() && near->Bounds().Size().y > 0.1f &&
            near->Bounds().DistanceSquared(point) < 0.3f && !near->GetAbove<game::Player>())
            isCluttered = true;
    return effort + (isCluttered ? 2 : 0);
}

void Route::Flood()
{
    constexpr float effortThroughAir = 25, farthest = 2, longestStep = 0.7f;
    using Entry = std::pair<float, int>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
    // Every crawlable cell in this cube may be the end of the way, at the price of the remaining
    // gap through the air.
    EachCellAround(place, RoundToInt(farthest / cellSize), [&](int cell) {
        if (cells[cell].effort > 0)
            open.emplace(cells[cell].cost = effortThroughAir * Distance(MiddleOfCell(cell), place), cell);
    });
    while (!open.empty()) {
        const Entry nearest = open.top();
        open.pop();
        // A cheaper way to this cell was found after this entry was queued.
        if (nearest.first > cells[nearest.second].cost)
            continue;
        const Vec3 middle = MiddleOfCell(nearest.second);
        EachCellAround(middle, 1, [&](int index) {
            Cell& cell = cells[index];
            if (cell.effort == 0 || cell.cost <= nearest.first)
                return;
            // From the floor to the edge of a table, or from a bed to a chair beside it, nobody can step.
            const float step = Distance(cell.ground, cells[nearest.second].ground);
            // A quarter of a metre along clear floor costs 0.25, but grounds 0.8 m apart cost 20,
            // so a long detour wins.
            const float effort = step > longestStep ? effortThroughAir * step
                                                    : cell.effort * Distance(MiddleOfCell(index), middle);
            if (const float cost = nearest.first + effort; cost < cell.cost) {
                cell.next = nearest.second;
                open.emplace(cell.cost = cost, index);
            }
        });
    }
}

int Route::NearestCell(Vec3 point) const
{
    // Stays -1 if no reached cell is within two cells on each axis.
    int nearest = -1;
    EachCellAround(point, 2, [&](int cell) {
        if (cells[cell].cost < Unlimited &&
            (nearest < 0 || Distance(MiddleOfCell(cell), point) < Distance(MiddleOfCell(nearest), point)))
            nearest = cell;
    });
    return nearest;
}

Vec3 Route::Ahead(Vec3 from) const
{
    int cell = NearestCell(from);
    // Three links ahead smooth the heading; running off the end gives the place itself.
    for (int steps = 0; steps < 3 && cell >= 0; ++steps)
        cell = cells[cell].next;
    return cell < 0 ? place : MiddleOfCell(cell);
}

Vec3 Route::Approach(Vec3 from, float distance) const
{
    int cell = NearestCell(from);
    if (cell < 0)
        return from;
    // Stops before the first cell that is too near in a straight line.
    while (cells[cell].next >= 0 && Distance(MiddleOfCell(cells[cell].next), place) >= distance)
        cell = cells[cell].next;
    return MiddleOfCell(cell);
}
