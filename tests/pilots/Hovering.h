#pragma once
#include "game/Game.h"

namespace engine {
class Camera;
}

namespace game {

/// Which things of a picture that is being drawn have nothing under them, and how high; and whether he has
/// nothing that he could lie on or hold on to. What hangs on a wall or flies off may do so.
std::string Hovering(const Camera& camera, float width);

}
