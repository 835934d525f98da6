#pragma once
#include "engine/physics/Physics.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// Finds the tops of things, on which others can stand and he can lie: a seat, a table, a shelf.
class TopFinder
{
public:
    struct Top
    {
        Ref<GameEntity> thing;
        Vec3 point, up;
    };
    /// One way, as the screen shows it and along the ground.
    struct Push
    {
        Vec2 onScreen;
        Vec3 onGround, groundUp;
        float tolerance = 0; ///< In degrees.
    };

    LayerMask mask;

    /// None if it lies on a side, or on the room's own ground.
    static std::optional<Top> At(const Hit& hit);
    /// Where it is nearest to the place, but so far from its edges, or in the middle.
    std::optional<Top> NearestOn(GameEntity& thing, Vec3 place, float margin) const;
    /// Where the held thing fits on it best, also if that is no seat.
    std::optional<Top> RoomOn(GameEntity& thing, GameEntity& held) const;
    /// Onto which the player steers what a hand holds; none if nothing lies that way.
    std::optional<Top> Find(GameEntity& held, const Push& push) const;
    /// Where on it the held thing would come to stand if it went on so far.
    std::optional<Top> PlaceOn(GameEntity& thing, GameEntity& held, Vec3 ahead) const;

private:
    std::optional<Top> Below(GameEntity& thing, Vec3 place) const;
};

}
