#pragma once
#include "engine/physics/shapes/Shape.h"
#include "game/Game.h"

namespace game {

class Player;

/// What his clothes give way to in a part of the room. What he holds comes and goes with his hand, and would
/// press them to a spike. What he gets through, such as the threshold of a door for what rolls about, isn't
/// seen.
std::vector<Shape> PressesCloth(const Player& man, const Shape& within);

}
