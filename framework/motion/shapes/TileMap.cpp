/*
 * Sorts the tiles of a map by which of their eight neighbours are filled, and has them build
 * themselves of matching pieces. FormatTiles turns local positions into grid points, counts the
 * filled places on the four sides of a tile, lets Neighbours make a type of the counts and hands
 * it to the tile. An AutoTile answers a changed type by destroying its children and instantiating
 * the pieces that its TileSet lists for that type. Data gives the same occupancy as a grid for
 * HasTileAt. Height plays no part in which place a tile fills.
 */
#include "framework/motion/shapes/TileMap.h"
#include <set>

namespace framework {

const TileSet::Elements& TileSet::GetElementsByTileType(TileTypes type) const
{
    switch (type) {
    case TileTypes::EdgeFront:
        return edgesFront;
    case TileTypes::EdgeBack:
        return edgesBack;
    case TileTypes::EdgeLeft:
        return edgesLeft;
    case TileTypes::EdgeRight:
        return edgesRight;
    case TileTypes::CornerFL:
        return cornersFL;
    case TileTypes::CornerFR:
        return cornersFR;
    case TileTypes::CornerBL:
        return cornersBL;
    case TileTypes::CornerBR:
        return cornersBR;
    case TileTypes::NegativeCornerFL:
        return negativeCornersFL;
    case TileTypes::NegativeCornerFR:
        return negativeCornersFR;
    case TileTypes::NegativeCornerBL:
        return negativeCornersBL;
    case TileTypes::NegativeCornerBR:
        return negativeCornersBR;
    // Isolated has no list of its own and ends here too, so such a tile looks like a centre.
    default:
        return centers;
    }
}

std::vector<Vec3> Tile::TileMapDatas() const
{
    // These are offsets from the tile, not map coordinates, so its own place is zero. The others
    // turn with its local rotation and are not rounded afterwards.
    std::vector<Vec3> places{Vec3::Zero};
    for (Vec3 offset : bonusTileMapDatas)
        places.push_back(transform->LocalRotation() * offset);
    return places;
}

TileSet::Element AutoTile::ChosenElement() const
{
    if (!tileSet)
        return {};
    const TileSet::Elements& elements = tileSet->GetElementsByTileType(tileType);
    // An empty list would make the upper bound −1, so it gets a blank element instead. The index
    // is clamped here too, because HasBottom can ask before a rebuild has corrected `choice`.
    return elements.empty() ? TileSet::Element()
                            : elements[Clamp(choice, 0, static_cast<int>(elements.size()) - 1)];
}

void AutoTile::TileType(TileTypes value)
{
    // Rebuilding destroys and instantiates objects, so it is skipped when the type stays the same.
    // FormatTiles relies on this when it sets the type of tiles that already fit.
    if (std::exchange(tileType, value) != value)
        RebuildAll();
}

void AutoTile::Choice(int value)
{
    // Stored as given, since the valid range depends on the set and the type; RebuildAll clamps
    // it.
    choice = value;
    RebuildAll();
}

void AutoTile::WallCount(int value)
{
    value = std::max(value, 0);
    if (std::exchange(wallCount, value) != value)
        RebuildAll();
}

void AutoTile::RebuildAll()
{
    // The old pieces must go first, because the stacking below visits every TileMesh under this
    // object. Without a set the tile is left empty.
    for (SceneObject* piece : object->Children())
        DestroyNow(piece);
    if (!tileSet)
        return;
    const TileSet::Elements& elements = tileSet->GetElementsByTileType(tileType);
    // The clamped value is kept in the field: with 3 looks, a choice of 5 becomes 2, and with none
    // it becomes 0.
    choice = Clamp(choice, 0, std::max(static_cast<int>(elements.size()) - 1, 0));
    const TileSet::Element element = ChosenElement();
    // The top is required. If no copy of it comes back, the tile gets neither walls nor a bottom.
    if (!Add(element.top, element.topRotation)) {
        Log::Warning(this,
            "{0} instantiate top failed while rebuilding! tileType = {1}, choice = {2}, "
            "choiceElement.top = {3}",
            *this, tileType, choice, element.top);
        return;
    }
    for (int i = 0; i < wallCount; ++i)
        Add(element.wall, element.wallRotation);
    Add(element.bottom, element.bottomRotation);

    float y = 0;
    object->EachBelow<TileMesh>([&y](TileMesh& piece) {
        piece.transform->LocalPosition({0, y, 0});
        y += piece.height;
    });
}

TileMesh* AutoTile::Add(TileMesh* piece, Vec3 eulers)
{
    TileMesh* copy = Instantiate(piece, object);
    if (copy)
        copy->transform->LocalEulers(eulers);
    return copy;
}

namespace {

/// How many of the three places along each side are filled.
struct Neighbours
{
    // From 0 to 3 each. A corner place belongs to two sides and is counted in both.
    int front, back, left, right;

    TileTypes Type() const
    {
        using Type = TileTypes;
        // A side is open when at most one of its three places is filled.
        const bool isFrontOpen = front < 2, isBackOpen = back < 2, isLeftOpen = left < 2,
                   isRightOpen = right < 2;
        const auto are = [this](int f, int b, int l, int r) {
            return front == f && back == b && left == l && right == r;
        };
        // One missing diagonal lowers both sides that share it: without the front left place,
        // front and left are 2 while back and right stay 3.
        if (are(2, 3, 2, 3))
            return Type::NegativeCornerFL;
        if (are(2, 3, 3, 2))
            return Type::NegativeCornerFR;
        if (are(3, 2, 2, 3))
            return Type::NegativeCornerBL;
        if (are(3, 2, 3, 2))
            return Type::NegativeCornerBR;
        // Exactly one side of each opposite pair is open. The front left tile of a 2 by 2 block
        // counts front 0, back 2, left 0, right 2, which gives CornerFL.
        if (isFrontOpen != isBackOpen && isLeftOpen != isRightOpen) {
            if (isFrontOpen)
                return isLeftOpen ? Type::CornerFL : Type::CornerFR;
            return isLeftOpen ? Type::CornerBL : Type::CornerBR;
        }
        const bool hasSides = !isLeftOpen && !isRightOpen, hasEnds = !isFrontOpen && !isBackOpen;
        // On a straight front edge front is 0, back 3, and left and right 2. A front of 2 also
        // counts as an edge if left equals right, as when just the middle place ahead is missing.
        if (back == 3 && hasSides && (isFrontOpen || (front == 2 && left == right)))
            return Type::EdgeFront;
        if (front == 3 && hasSides && (isBackOpen || (back == 2 && left == right)))
            return Type::EdgeBack;
        if (right == 3 && hasEnds && (isLeftOpen || (left == 2 && front == back)))
            return Type::EdgeLeft;
        if (left == 3 && hasEnds && (isRightOpen || (right == 2 && front == back)))
            return Type::EdgeRight;
        // Fully surrounded tiles end here, but so do lone ones and strips one tile wide, whose
        // opposite sides are both open.
        return Type::Center;
    }
};

}

Vec3 TileMap::LocalPositionToTilePoint(Vec3 position) const
{
    // Every part of `tileSize` must be non-zero. With a size of 4, x = 7 gives 1.75 and so point
    // 2.
    return {Round(position.x / tileSize.x), Round(position.y / tileSize.y), Round(position.z / tileSize.z)};
}

bool TileMap::TileMapData::HasTileAt(Vec3 tilePoint) const
{
    const int x = RoundToInt(tilePoint.x), z = RoundToInt(tilePoint.z);
    // A default TileMapData has the range 0 to 0 but no rows, so the origin would pass the range
    // checks; hence the test for empty.
    return x >= minX && x <= maxX && z >= minZ && z <= maxZ && !tileDatas.empty() &&
        tileDatas[z - minZ][x - minX];
}

TileMap::TileMapData TileMap::Data() const
{
    TileMapData data;
    std::vector<std::pair<int, int>> places;
    for (const Tile* tile : GetAllBelow<Tile>()) {
        const Vec3 point = LocalPositionToTilePoint(tile->transform->LocalPosition());
        const auto [x, z] = places.emplace_back(TruncateToInt(point.x), TruncateToInt(point.z));
        data.minX = std::min(data.minX, x), data.maxX = std::max(data.maxX, x);
        data.minZ = std::min(data.minZ, z), data.maxZ = std::max(data.maxZ, z);
        data.minWallCount = std::min(data.minWallCount, tile->WallCount());
        data.maxWallCount = std::max(data.maxWallCount, tile->WallCount());
    }
    // Adds the empty border. Tiles from x = 2 to 4 give a range of 0 to 4, as it starts at the
    // origin, then −1 to 5: seven columns, with x = 2 in column 3.
    --data.minX, ++data.maxX, --data.minZ, ++data.maxZ;
    data.tileDatas.assign(data.ZCount(), std::vector<bool>(data.XCount()));
    for (const auto& [x, z] : places)
        data.tileDatas[z - data.minZ][x - data.minX] = true;
    return data;
}

void TileMap::FormatTiles()
{
    const std::vector<Tile*> tiles = GetAllBelow<Tile>();
    const auto placeOf = [this](const Tile* tile) {
        const Vec3 point = LocalPositionToTilePoint(tile->transform->LocalPosition());
        return std::pair(TruncateToInt(point.x), TruncateToInt(point.z));
    };
    // All places are gathered before the first tile is judged, so the result doesn't depend on the
    // order of the tiles.
    std::set<std::pair<int, int>> filled, done;
    for (const Tile* tile : tiles)
        filled.insert(placeOf(tile));
    for (Tile* tile : tiles) {
        const auto [x, z] = placeOf(tile);
        // A later tile in a taken place keeps its type and isn't snapped.
        if (!done.insert({x, z}).second)
            continue;
        const auto count = [&, x = x, z = z](int fromX, int toX, int fromZ, int toZ) {
            int found = 0;
            for (int i = fromX; i <= toX; ++i)
                for (int k = fromZ; k <= toZ; ++k)
                    found += static_cast<int>(filled.count({x + i, z + k}));
            return found;
        };
        tile->TileType(
            Neighbours{count(-1, 1, 1, 1), count(-1, 1, -1, -1), count(-1, -1, -1, 1), count(1, 1, -1, 1)}
                .Type());
        const Vec3 place =
            TilePointToLocalPosition(LocalPositionToTilePoint(tile->transform->LocalPosition()));
        // Snapping leaves the tile in the same grid point, so `filled` stays valid for the rest of
        // the loop.
        if (!(tile->transform->LocalPosition() == place))
            tile->transform->LocalPosition(place);
    }
}

}
