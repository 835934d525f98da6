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
    explicit SteadyPlace(Component* keeper) : keeper(keeper) {}

    /// In each frame; none: it may fall over again.
    void Keep(GameEntity* place);

private:
    void Take(GameEntity* other);
    void StandUp(Rigidbody& body);
    void Freeze(Rigidbody* other);

    Component* const keeper;
    Ref<GameEntity> kept;
    Ref<Rigidbody> frozen; ///< Its body, while it stands.
};

}
