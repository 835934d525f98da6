#pragma once
#include <BulletCollision/CollisionDispatch/btCollisionCreateFunc.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>

namespace engine {

/// Gives the library our narrow phase: each contact manifold is built anew in every step, so that things
/// slide and roll evenly. Its persistent manifolds keep old points, which tremble once a thing moves.
void UseOwnNarrowPhase(btCollisionDispatcher& dispatcher);

}
