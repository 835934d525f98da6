/*
 * Pays its score to the player who enters, then switches its triggers off and destroys its object.
 */
#include "game/props/Collectable.h"
#include "engine/physics/Collider.h"
#include "game/player/Player.h"

namespace game {

void Collectable::Destruct()
{
    // Set first, so that an entry during the event or the delay pays nothing.
    isCollected = true;
    onDestruct.Raise();
    for (Collider* collider : GetAllBelow<Collider>())
        if (collider->IsTrigger())
            collider->Enabled(false);
    destroyDelay > 0 ? Destroy(object, destroyDelay) : Destroy(object);
}

void Collectable::OnPlayerEntered(Player* player)
{
    if (isCollected)
        return;
    if (PlayerScore* scores = player->Score())
        scores->ChangeScoreByType(scoreType, score);
    Destruct();
}

}
