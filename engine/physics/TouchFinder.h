#pragma once
#include <BulletCollision/CollisionDispatch/btCollisionCreateFunc.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>

namespace engine {

/// Finds where two convex solids touch, all points anew in every step, so that things slide and roll evenly.
/// The library's own way keeps old points, which tremble once a thing moves.
class TouchFinder
{
public:
    /// Takes over boxes and round shapes.
    static void Register(btCollisionDispatcher& dispatcher);
    /// For all other pairs: the library finds the points, and what held the solids apart before goes on.
    static void Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
};

}
