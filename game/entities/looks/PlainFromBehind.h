#pragma once
#include "game/Game.h"

namespace game {

/// For a prop without a face that is a mere block from some sides, such as a mug whose handle is hidden.
/// While a result tells of it, it stands with its front more or less to the player.
class PlainFromBehind : public Component
{
    DESCRIBE(PlainFromBehind, Component, ())
};

}
