#pragma once
#include "engine/physics/Physics.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// Finds the top of a thing onto which the player steers what a hand holds: a seat, a table, a shelf.
class TopFinder
{
public:
    /// One way, as the screen shows it and along the ground.
    struct Push
    {
        Vec2 onScreen;
        Vec3 onGround, groundUp;
        float tolerance = 0; ///< In degrees.
    };
    struct Top
    {
        Ref<GameEntity> thing;
        Vec3 point, up;
    };

    LayerMask mask;

    /// None if nothing lies that way.
    std::optional<Top> Find(GameEntity& held, const Push& push) const;
    /// Where on it the held thing would come to stand if it went on so far.
    std::optional<Top> PlaceOn(GameEntity& thing, GameEntity& held, Vec3 ahead) const;
};

}
