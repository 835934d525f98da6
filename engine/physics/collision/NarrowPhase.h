#pragma once
#include "engine/physics/collision/Manifolds.h"

namespace engine {

/// Adds the manifolds between two solids as they are placed: none if they are apart, and one for each side on
/// which they touch.
void FindManifolds(Solid& a, Solid& b, std::vector<Manifold>& manifolds);

}
