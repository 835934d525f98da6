/*
 * Names the phases the director moves through, each with an explicit number that doesn't depend on
 * its place in the list.
 */
#pragma once
#include "game/Game.h"

namespace game {

/// The phases of a story's day.
enum class GameDirectorStateType
{
    GameStart = 0,
    MissionSelect = 20,
    DoMission = 21,
    MissionComplete = 22,
    PrepareMission = 23,
    Continue = 30,
    Ending = 31,
    Deco = 32
};
DESCRIBE_ENUM(GameDirectorStateType, GameStart, MissionSelect, DoMission, MissionComplete, PrepareMission,
    Continue, Ending, Deco)

}
