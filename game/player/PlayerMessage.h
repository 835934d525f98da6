#pragma once
#include "game/Game.h"

namespace game {

/// What players tell everybody.
enum class PlayerMessage
{
    Teleported = 0 ///< With who did it.
};
DESCRIBE_ENUM(PlayerMessage, Teleported)

}
