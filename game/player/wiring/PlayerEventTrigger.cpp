/*
 * Passes the player's state changes on to events that scenes can bind. OnEnable finds the player
 * and subscribes to him and, if he has one, to his fainter; OnDisable drops all subscriptions
 * together. Only changes are passed on, so a player who is already invincible or at rest at that
 * time raises nothing.
 */
#include "game/player/PlayerFinder.h"
#include "game/player/vitals/PlayerFainter.h"

namespace game {

/// Tells scenes when the player becomes invincible, comes to rest or faints, and when that is over.
class PlayerEventTrigger : public Component
{
public:
    BoundEvent<> onInvincibleStart, onInvincibleEnd, onStateInIdle, onStateNotIdle, onFaintStart,
        onFaintRecoverReady, onFaintEnd;
    PlayerFinder playerFinder;
    Ref<Player> targetPlayer;

    Player* TargetPlayer() { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    // Takes effect at the next OnEnable, as the current subscriptions stay with the old player.
    void TargetPlayer(Player* value) { targetPlayer = value; }

    void OnEnable() override
    {
        Player* player = TargetPlayer();
        if (!player)
            return;
        subscriptions = {player->InvincibleStateChanged.Add([this](Player* who) {
                             (who->IsInvincible() ? onInvincibleStart : onInvincibleEnd).Raise();
                         }),
            player->PlayerStateIdleChanged.Add(
                [this](Player* who) { (who->IsIdle() ? onStateInIdle : onStateNotIdle).Raise(); })};
        if (PlayerFainter* fainter = player->Fainter()) {
            Pass(fainter->FaintStarted, onFaintStart);
            Pass(fainter->FaintRecoverReady, onFaintRecoverReady);
            Pass(fainter->FaintEnded, onFaintEnd);
        }
    }
    void OnDisable() override { subscriptions.clear(); }

private:
    void Pass(PlayerFainter::BasicEventHandler& from, BoundEvent<>& to)
    {
        // Captures the event by reference, so it must be handed a member of this component and not
        // a local.
        subscriptions.push_back(from.Add([&to](PlayerFainter*) { to.Raise(); }));
    }

    // Declared after the events, and so destroyed before them.
    std::vector<EventToken> subscriptions;

    DESCRIBE(PlayerEventTrigger, Component,
        (onInvincibleStart, onInvincibleEnd, onStateInIdle, onStateNotIdle, onFaintStart, onFaintRecoverReady,
            onFaintEnd, playerFinder, targetPlayer),
        ((void(Player*))TargetPlayer))
};

}
