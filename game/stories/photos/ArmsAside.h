#pragma once
#include "engine/core/Transform.h"
#include "game/Game.h"

namespace engine {
class Camera;
}

namespace game {

class GameEntity;
class Player;

/// For the moment of a photograph he takes his arms off faces: off his own and off those of things. What he
/// holds goes along, and is before his hand if it has a face. His body, which is solid, stays where it is.
class ArmsAside
{
public:
    /// Once he and the things that the picture is about look into the lens.
    void Move(const Player& man, const Camera& camera, const std::vector<Ref<GameEntity>>& subjects);
    void PutBack();

private:
    struct Place
    {
        Ref<Transform> part;
        Vec3 position;
        Quat rotation;
    };

    void MoveTo(Transform& part, Vec3 position, Quat rotation);

    std::vector<Place> usual; ///< The last that was moved is put back first.
};

}
