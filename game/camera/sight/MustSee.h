#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// What the player must see in this frame. Whoever shows, hides or covers something asks here what has to
/// stay free.
struct MustSee
{
    enum Kind
    {
        HisFace,
        Face,   ///< Of a thing: its eyes, or the part that it is known by.
        Limb,   ///< Chest, hands and feet, which the player steers.
        Wanted, ///< What the card in play still asks for, and the ring into which it is to be put; while a
                ///< role is cast, whoever could play it.
        Sight,  ///< Toys of the room, and the writing on its walls.
        KindCount
    };
    GameEntity* whose; ///< None: it belongs to the room.
    Bounds box;

    /// Good until the next frame.
    static const std::vector<MustSee>& Of(Kind kind);
};

}
