/*
 * Lifts the walker of a set or found player by an offset, then spawns a given object for it.
 */
#include "engine/core/Copy.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerFinder.h"

namespace game {

/// Toolbox: Lifts the player's walker and puts something below it, to ride on.
class PlayerStuffGiver : public Component
{
public:
    Ref<SceneObject> stuffToGivePlayer;
    Vec3 positionOffsetToWalker{0, 3, 0};
    PlayerFinder playerFinder;
    Ref<Player> targetPlayer;

    // A player who is set wins. Without one the finder searches anew, from this object's
    // transform, at each call.
    Player* TargetPlayer() { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    void TargetPlayer(Player* value) { targetPlayer = value; }
    void GiveStuff()
    {
        const StickyWalker* walker = TargetPlayer() ? TargetPlayer()->Walker() : nullptr;
        if (!walker)
            return;
        walker->transform->Position(walker->transform->Position() + positionOffsetToWalker);
        // With nothing to give, the walker is lifted all the same: by default from y = 1 to y = 4.
        if (stuffToGivePlayer)
            Instantiate(stuffToGivePlayer.Get(), walker->object);
    }

private:
    DESCRIBE(PlayerStuffGiver, Component,
        (stuffToGivePlayer, positionOffsetToWalker, playerFinder, targetPlayer),
        ((void(Player*))TargetPlayer, GiveStuff))
};

}
