/*
 * Offers the object of each accepted player's head rigidbody as something to sense.
 */
#include "game/props/sensing/SensePlayer.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"

namespace game {

void SensePlayer::FindSceneObjectsToSense(Objects& found) const
{
    for (const Ref<Player>& player : Players::Instances()) {
        if (!player || (ignoreIdle && player->IsIdle()) || (ignoreExhausted && player->IsExhausted()) ||
            (ignoreInvisible && !player->IsVisible()))
            continue;
        // A player without a body, or whose body has no head rigidbody, is passed over.
        if (player->Body() && player->Body()->headRigidbody)
            found.push_back(player->Body()->headRigidbody->object);
    }
}

}
