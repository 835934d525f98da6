#pragma once
#include "game/Game.h"

namespace game {

/// Knows how far the player can spread the things that are his head, hip, hands and feet.
class PlayerAnatomyOfEntities
{
public:
    enum class PlayerEntityType
    {
        None = -1,
        Head,
        Hip,
        Hand,
        Foot
    };

    /// By the name of its object.
    static PlayerEntityType GetPlayerEntityType(const Component* bodyPartEntity);
    /// Very far where nothing is known.
    static float GetMaxDistanceBetween(const Component* bodyPartEntityX, const Component* bodyPartEntityY);
};

}
