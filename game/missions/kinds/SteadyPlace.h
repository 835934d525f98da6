#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// Keeps a stool on its legs, on which something is to be put, however clumsily he comes to it with that.
/// Where it has fallen over it gets up again.
class SteadyPlace
{
public:
    /// In each frame; none: it may fall over again.
    void Keep(GameEntity* place);

private:
    void Take(Rigidbody* other);
    void StandUp() const;

    Ref<Rigidbody> body;
};

}
