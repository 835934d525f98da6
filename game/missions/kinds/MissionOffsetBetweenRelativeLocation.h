#pragma once
#include "game/missions/MissionFloatComparer.h"

namespace game {

class GameEntity;

/// What is measured between two props.
enum class MissionOffsetType
{
    XTopToYTop = 0,
    Distance = 10
};
DESCRIBE_ENUM(MissionOffsetType, XTopToYTop, Distance)

/// Tells whether one prop is above, below or beside another.
class MissionOffsetBetweenRelativeLocation
{
public:
    enum class LocationType
    {
        None = 0,
        Above = 1,
        Below = 2,
        Beside = 3
    };

    LocationType locationType = LocationType::None;
    float horizontalSizeGrowMaxPercentForInside = 0.4f; ///< How much of the smaller one may stick out.
    float ySizeGrowMaxPercentForBeside = 0.1f;
    float horizontalOffsetPercentForBeside = 0.5f; ///< Of the distance at which they just touch.
    bool logInfo = false;

    bool CheckRelativeLocation(GameEntity* a, GameEntity* b) const;

    static LocationType InvertLocationType(LocationType type);
    static bool CheckConflictBetweenLocationTypes(LocationType a, LocationType b)
    {
        return a != LocationType::None && b != LocationType::None && a != b;
    }
    static bool CheckConflictBetweenLocationAndOffsetType(
        LocationType location, MissionOffsetType offsetType, SimpleNumberCompareMethod compareMethod);

    DESCRIBE(MissionOffsetBetweenRelativeLocation, void,
        (locationType, horizontalSizeGrowMaxPercentForInside, ySizeGrowMaxPercentForBeside,
            horizontalOffsetPercentForBeside, logInfo))

private:
    // Each gives what is wrong as a line for the log, or none.
    const char* FaultOfStacking(GameEntity& a, GameEntity& b) const;
    const char* FaultOfBeside(GameEntity& a, GameEntity& b) const;
};
DESCRIBE_ENUM(MissionOffsetBetweenRelativeLocation::LocationType, None, Above, Below, Beside)

}
