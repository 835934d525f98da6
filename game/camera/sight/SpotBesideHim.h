#pragma once
#include "game/camera/sight/Scenery.h"

namespace game {

/// Where a small thing that he lies on, or has in a hand behind him, would be seen from a lens: on level
/// ground near his face, if it can be at the height where it is. Nothing is before that place, nor is it
/// before his face. Gives the middle of its bottom; none if the thing is seen as it is, can't be moved, or
/// there is no such place.
std::optional<Vec3> SpotBesideHim(GameEntity& thing, Vec3 lens, const Scenery::InPicture& isInPicture);

}
