#pragma once
#include "game/Game.h"

namespace engine {
class Camera;
}

namespace game {

class ClearView;
class GameEntity;
class Player;

/// Puts beside him what can't stay where it is in the picture of a result, as one wouldn't see it there, or
/// not know what holds it, or as it would spoil him. The view is about the first of the subjects. What is on
/// its edge is laid flat; `laidFlat` remembers how often.
void PutRightWhatIsBadlyPlaced(const Player& man, const Camera& camera,
    const std::vector<Ref<GameEntity>>& subjects, const ClearView* view,
    std::vector<Ref<GameEntity>>& laidFlat);

}
