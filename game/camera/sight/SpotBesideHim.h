#pragma once
#include "game/camera/sight/Scenery.h"

namespace game {

class HisSkin;

constexpr float smallThing = 0.5f, somebody = 1; ///< From their middles.

/// Where a small thing would be seen beside him from a lens: on level ground near his face, if it can be at
/// the height where it is. Nothing is before that place, nor is it before his face. Gives the middle of its
/// bottom; none if it can't be moved, reaches farther from its middle than `largest`, or there is no such
/// place. `atRest` says how far it will reach each way there, if that is known, and `skin` how he will be
/// drawn.
std::optional<Vec3> SpotBesideHim(GameEntity& thing, Vec3 lens, const Scenery::InPicture& isInPicture,
    float largest = smallThing, std::optional<Vec3> atRest = {}, const HisSkin* skin = nullptr);

/// So far that he would be small in one picture with it, though it could be moved.
bool LiesFarFromHim(GameEntity& thing);
/// As he lies on it, or has it in a hand behind him.
bool IsHardlySeen(GameEntity& thing, Vec3 lens);
bool CoversHisFace(const GameEntity& thing, Vec3 lens);

}
