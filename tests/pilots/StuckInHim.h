#pragma once
#include "game/Game.h"

namespace game {

class Player;

/// What is drawn through his trunk or his limbs, and where.
std::string StuckInHim(const Player& man);

}
