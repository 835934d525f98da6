#pragma once
#include <BulletCollision/CollisionDispatch/btCollisionCreateFunc.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>

namespace engine {

/// Tells the library how to find where solids touch: all points anew in every step, so that things slide and
/// roll evenly. Its own way keeps old points, which tremble once a thing moves.
void FindTouchesOurWay(btCollisionDispatcher& dispatcher);

}
