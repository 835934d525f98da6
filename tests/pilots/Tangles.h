#pragma once
#include "game/Game.h"

namespace game {

class Player;

/// Says which of his hands, feet, forearms and shins, and whether the tail of his cap, are drawn inside
/// another part of him, and by which share.
std::string Tangles(const Player& man);

}
