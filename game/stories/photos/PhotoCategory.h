#pragma once
#include "game/Game.h"

namespace game {

/// Why a photo was taken during a mission.
enum class PhotoCategory
{
    Treasure = 0,
    Free = 1
};
DESCRIBE_ENUM(PhotoCategory, Treasure, Free)

}
