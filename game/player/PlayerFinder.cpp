/*
 * Looks for a player above the root, then by number, and keeps the one found while the root stays
 * the same.
 */
#include "game/player/PlayerFinder.h"
#include "game/player/Players.h"

namespace game {

Player* PlayerFinder::Find(const Transform* root)
{
    if (const uint32_t identity = root ? root->Id() : 0; identity != rootIdentity) {
        rootIdentity = identity;
        player = root ? root->GetAbove<Player>() : nullptr;
    }
    if (player)
        return player;
    // Number 0 asks for Player::Instance() and not for the first in the list; a number past the
    // end finds nobody.
    if (playerId == 0)
        player = Player::Instance();
    else if (playerId < Players::Instances().size())
        player = Players::Instances()[playerId];
    return player;
}

}
