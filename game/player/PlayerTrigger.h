/*
 * Announces players who enter or leave a volume, through plain events, bindable events and virtual
 * hooks. The requirement and the ignore flags settle who counts, and the questions about contained
 * players are answered from the same filtered list that the announcements follow.
 */
#pragma once
#include "game/Game.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace engine {
class Collider;
}

namespace game {

class Player;

using PlayerEvent = BoundEvent<Player*>;

/// A trigger volume that knows which players are inside, however many of their limbs are.
class PlayerTrigger : public Component
{
public:
    GameEntityMerchandiseRequirement bodyPartRequirement; ///< Unless it is empty, only such parts count.
    // A player to whom one of these four applies is treated as outside, wherever his limbs are.
    bool ignoreInvincible = false;
    bool ignoreExhausted = true;
    bool ignoreFainted = false;
    bool ignoreBoosted = false;
    // Needed when limbs may be switched off while inside, and nobody enters or leaves to prompt a
    // new look.
    bool checkCollidersEnabledPerFrame = false;
    PlayerEvent onPlayerEnter, onPlayerExit;
    bool logInfo = false;
    bool drawGizmos = false;
    Color gizmosColor{1, 0.92156863f, 0.015686275f};

    Event<PlayerTrigger*, Player*> PlayerEntered, PlayerExited;

    bool HasPlayer() const { return !validPlayers.empty(); }
    int ContainedPlayersCount() const { return static_cast<int>(validPlayers.size()); }
    /// In the order in which they came.
    const std::vector<Ref<Player>>& ContainedPlayers() const { return validPlayers; }
    bool IsValidColliderOfPlayer(const Collider* collider, Player*& player);
    bool IsPlayerIgnored(const Player* player) const;
    void LogDict() const;

    // Kinds that override these call them too.
    void OnTriggerEnter(Collider* other) override;
    void OnTriggerExit(Collider* other) override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

protected:
    // Called after both events, when the list of contained players has already changed.
    virtual void OnPlayerEntered(Player*) {}
    virtual void OnPlayerExited(Player*) {}

private:
    // One for each collider: a player with three limbs inside has three of these, and is inside
    // until the last is gone.
    struct Inside
    {
        Ref<Collider> collider;
        Ref<Player> player;
    };
    void UpdateInTriggerPlayers();
    void UpdateValidPlayers();
    void TellEntry(Player* player);
    void TellExit(Player* player);

    std::vector<Inside> inTriggerPlayerColliders;
    // The first holds each player with an enabled collider inside, once; the second those of them
    // who are not ignored and whose entry is announced.
    std::vector<Ref<Player>> inTriggerPlayers, validPlayers;

    DESCRIBE(PlayerTrigger, Component,
        (bodyPartRequirement, ignoreInvincible, ignoreExhausted, ignoreFainted, ignoreBoosted,
            checkCollidersEnabledPerFrame, onPlayerEnter, onPlayerExit, logInfo, drawGizmos, gizmosColor),
        (HasPlayer, ContainedPlayersCount, LogDict, ContainedPlayers))
};

}
