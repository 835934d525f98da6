#pragma once
#include "game/player/Player.h"

namespace game {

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
    static void ClearMovement();
    static bool AllDead();

private:
    friend class Player;
    static void Add(Player* player);
    static void Remove(Player* player);
};

}
