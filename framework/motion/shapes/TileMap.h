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

/// A piece of a tile, as high as it says.
class TileMesh : public Component
{
public:
    float height = 4;

    DESCRIBE(TileMesh, Component, (height))
};

/// The pieces that tiles are built of, by what a tile is; each has several looks.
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
    virtual TileTypes TileType() const = 0;
    virtual void TileType(TileTypes value) = 0;
    virtual int WallCount() const = 0;
    virtual void WallCount(int value) = 0;

    DESCRIBE(Tile, Component, (), ((void(TileTypes))TileType, (void(int))WallCount))
};

/// Builds itself of the pieces of a set: a top, some walls and maybe a bottom, stacked.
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
    void RebuildAll();

    void OnCreate() override
    {
        if (object->ChildCount() == 0)
            RebuildAll();
    }

private:
    TileMesh* Add(TileMesh* piece, Vec3 eulers);

    DESCRIBE(AutoTile, Tile, (tileType, choice, wallCount, tileSet), ((void(int))Choice, RebuildAll))
};

/// Blocky ground made of tiles, which fit themselves to their neighbours when the map first wakes.
class TileMap : public Component
{
public:
    Vec3 tileSize{4, 4, 4};

    /// In whole tiles.
    Vec3 LocalPositionToTilePoint(Vec3 position) const;
    Vec3 TilePointToLocalPosition(Vec3 point) const { return Scale(point, tileSize); }
    /// Snaps all tiles to the grid, and tells each what it is. Of several in one place only the first counts.
    void FormatTiles();

    void OnCreate() override { FormatTiles(); }

    DESCRIBE(TileMap, Component, (tileSize), (FormatTiles))
};

}
