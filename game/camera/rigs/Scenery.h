#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace engine {
class MeshRenderer;
}

namespace game {

class GameEntity;

/// All solid things that are drawn at the moment. Leaves and lampshades reach past their colliders, so only
/// this tells what they hide.
class Scenery
{
public:
    void Refresh();
    /// Something else that is drawn before a point of a prop, or none. He and what he wears hide each other.
    const MeshRenderer* FindBefore(Vec3 point, const GameEntity& prop, Vec3 lens) const;
    bool Hides(Vec3 point, const GameEntity& prop, Vec3 lens) const { return FindBefore(point, prop, lens); }

private:
    struct Piece
    {
        Ref<const MeshRenderer> renderer;
        Bounds box;
    };
    std::vector<Piece> pieces;
};

}
