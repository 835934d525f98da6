#pragma once
#include "engine/maths/Vector.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class Player;

/// What goes through his trunk, his head or his limbs as he is drawn: sleeves and a teddy's paws reach past
/// their colliders. A hand may be in what it holds.
class ThroughHim
{
public:
    /// Once he looks into the lens.
    ThroughHim(const Player& man, Vec3 lens);

    /// Also if what is drawn of it were moved.
    bool Is(const GameEntity& thing, Vec3 moved = {}) const;
    /// The shortest way out: on the ground for what stands there, into nothing else, nor before his face.
    std::optional<Vec3> WayOut(GameEntity& thing) const;

private:
    struct Line
    {
        Vec3 from, to;
        const GameEntity* held = nullptr; ///< By the hand that it is in.
    };
    std::vector<Line> lines; ///< Well below his skin.
    std::array<Vec3, 13> face{};
    Vec3 lens;
};

}
