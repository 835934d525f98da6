#pragma once
#include "framework/Framework.h"

namespace framework {

/// What a tile is among its neighbours. Front is ahead (+Z), left is −X.
enum class TileTypes
{
    Isolated = -1,
    Center,
    EdgeFront,
    EdgeBack,
    EdgeLeft,
    EdgeRight,
    CornerFL,
    CornerFR,
    CornerBL,
    CornerBR,
    NegativeCornerFL, ///< Only the tile across this corner is missing.
    NegativeCornerFR,
    NegativeCornerBL,
    NegativeCornerBR
};
DESCRIBE_ENUM(TileTypes, Isolated, Center, EdgeFront, EdgeBack, EdgeLeft, EdgeRight, CornerFL, CornerFR,
    CornerBL, CornerBR, NegativeCornerFL, NegativeCornerFR, NegativeCornerBL, NegativeCornerBR)

/// Toolbox: A piece of a tile, as high as it says.
class TileMesh : public Component
{
public:
    float height = 4;

    DESCRIBE(TileMesh, Component, (height))
};

/// Toolbox: The pieces that tiles are built of, by what a tile is; each has several looks.
class TileSet : public DataAsset
{
public:
    struct Element
    {
        Ref<TileMesh> top;
        Vec3 topRotation;
        Ref<TileMesh> wall;
        Vec3 wallRotation;
        Ref<TileMesh> bottom; ///< May be none.
        Vec3 bottomRotation;

        DESCRIBE(Element, void, (top, topRotation, wall, wallRotation, bottom, bottomRotation))
    };
    using Elements = std::vector<Element>;

    Elements centers, edgesLeft, edgesRight, edgesFront, edgesBack;
    Elements cornersBL, cornersBR, cornersFL, cornersFR;
    Elements negativeCornersBL, negativeCornersBR, negativeCornersFL, negativeCornersFR;

    const Elements& GetElementsByTileType(TileTypes type) const;

    DESCRIBE(TileSet, DataAsset,
        (centers, edgesLeft, edgesRight, edgesFront, edgesBack, cornersBL, cornersBR, cornersFL, cornersFR,
            negativeCornersBL, negativeCornersBR, negativeCornersFL, negativeCornersFR))
};

/// A place of a tile map that is filled.
class Tile : public Component
{
public:
    std::vector<Vec3> bonusTileMapDatas; ///< Further places that it covers, in tiles from its own.

    /// Its own place and those, as it is turned.
    std::vector<Vec3> TileMapDatas() const;
    virtual TileTypes TileType() const = 0;
    virtual void TileType(TileTypes value) = 0;
    virtual int WallCount() const = 0;
    virtual void WallCount(int value) = 0;

    DESCRIBE(
        Tile, Component, (bonusTileMapDatas), ((void(TileTypes))TileType, (void(int))WallCount, TileMapDatas))
};

/// Toolbox: Builds itself of the pieces of a set: a top, some walls and maybe a bottom, stacked.
class AutoTile : public Tile
{
public:
    TileTypes tileType = TileTypes::Isolated;
    int choice = 0; ///< Which of the looks.
    int wallCount = 0;
    Ref<TileSet> tileSet;

    TileTypes TileType() const override { return tileType; }
    void TileType(TileTypes value) override;
    int Choice() const { return choice; }
    void Choice(int value);
    int WallCount() const override { return wallCount; }
    void WallCount(int value) override;
    bool HasBottom() const { return ChosenElement().bottom; }
    void RebuildAll();

    void OnCreate() override
    {
        if (object->ChildCount() == 0)
            RebuildAll();
    }

private:
    TileSet::Element ChosenElement() const;
    TileMesh* Add(TileMesh* piece, Vec3 eulers);

    DESCRIBE(
        AutoTile, Tile, (tileType, choice, wallCount, tileSet), ((void(int))Choice, RebuildAll, HasBottom))
};

/// Toolbox: Blocky ground made of tiles, which fit themselves to their neighbours when the map first wakes.
class TileMap : public Component
{
public:
    /// Which places are filled, with an empty one all round and always with the origin.
    struct TileMapData
    {
        int minX = 0, maxX = 0, minZ = 0, maxZ = 0;
        int minWallCount = 0, maxWallCount = 0;
        std::vector<std::vector<bool>> tileDatas; ///< A row for each Z.

        int XCount() const { return maxX - minX + 1; }
        int ZCount() const { return maxZ - minZ + 1; }
        bool HasTileAt(Vec3 tilePoint) const;
    };

    Vec3 tileSize{4, 4, 4};
    // What an editor paints with.
    Ref<Tile> brushTile;
    Ref<TileSet> overrideTileSet;
    bool mapEditorEnabled = true;

    bool MapEditorEnabled() const { return mapEditorEnabled; }
    void MapEditorEnabled(bool value) { mapEditorEnabled = value; }
    TileMapData Data() const;

    /// In whole tiles.
    Vec3 LocalPositionToTilePoint(Vec3 position) const;
    Vec3 TilePointToLocalPosition(Vec3 point) const { return Scale(point, tileSize); }
    /// Snaps all tiles to the grid, and tells each what it is. Of several in one place only the first counts.
    void FormatTiles();

    void OnCreate() override { FormatTiles(); }

    DESCRIBE(TileMap, Component, (tileSize, brushTile, overrideTileSet, mapEditorEnabled),
        ((void(bool))MapEditorEnabled, FormatTiles))
};

}
