#pragma once
#include "game/player/Player.h"

namespace game {

/// Finds the player that a component is about: the one it is part of, else the one of that number.
class PlayerFinder
{
public:
    uint32_t playerId = 0;

    Player* Find(const Transform* root);

    DESCRIBE(PlayerFinder, void, (playerId))

private:
    Ref<Player> player;
    uint32_t rootIdentity = 0;
};

}
