#pragma once
#include "game/entities/looks/KnownByFront.h"

namespace game {

class GameEntity;

/// Around all that is seen of a thing, which may have been moved or turned for the picture.
Bounds DrawnBounds(GameEntity& thing);
/// Of what has one.
std::optional<Bounds> DrawnFace(const GameEntity& thing);
/// Its middle and a ring around that, so far from it in sizes of the face.
std::vector<Vec3> SpotsOfDrawnFace(const GameEntity& thing, Vec3 lens, float reach = KnownByFront::cheek);
/// How what is drawn of it is turned once it lies flat, on the side that is nearest to the ground.
Quat LyingFlat(GameEntity& thing, Transform& look);
/// Right below the middle of such a box; he doesn't count.
bool HasGroundBelow(const GameEntity& thing, const Bounds& box);

}
