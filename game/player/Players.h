#pragma once
#include "game/player/Player.h"

namespace game {

class MerchandiseOrGameEntity;

/// All players of the active scene, and switches for all of them at once.
class Players
{
public:
    /// In the order of their numbers. One who was destroyed may still have his place.
    static const std::vector<Ref<Player>>& Instances();

    static void Controllable(bool value);
    static void IsInvincible(bool value);
    static void IsPhysical(bool value);
    static void IsVisible(bool value);
    static void InvincibleForTime(float seconds);
    /// From sleep, and from a faint.
    static void WakeUp();
    static void ClearMovement();
    static bool AllDead();

    /// Who wears this very thing.
    static Player* FindPlayerEntityOwner(const GameEntity* gameEntity);
    // Whether the first player wears something of that merchandise.
    static bool IsPlayerMerchandise(const Merchandise* merchandise);
    static bool IsPlayerEntity(const GameEntity* gameEntity);
    static bool IsPlayerMerchOrEntity(const MerchandiseOrGameEntity* merchOrEntity);
    static bool IsPlayerMerchOrEntity(const MerchandiseOrGameEntity& merchOrEntity)
    {
        return IsPlayerMerchOrEntity(&merchOrEntity);
    }

private:
    friend class Player;
    static void Add(Player* player);
    static void Remove(Player* player);
};

}
