#pragma once
#include "engine/rendering/Texture.h"
#include "game/Game.h"

namespace game {

using TexturesEvent = BoundEvent<const std::vector<Ref<Texture>>&>;

}
