#pragma once
#include "engine/meshes/Mesh.h"

namespace engine {

/// Builders of simple solids, with normals, tangents and texture coordinates.
class MeshShapes
{
public:
    /// A box around its origin whose edges and corners are round. Without segments they are sharp.
    static Mesh* RoundedBox(Vec3 size, float radius, int segments = 3);
    /// Round about Y; the height includes the caps.
    static Mesh* Capsule(float radius, float height, int segments = 24);
    static Mesh* Cylinder(float radius, float height, int segments = 24);
    /// A flat piece of the given number of cells, seen from where its normal points.
    static Mesh* Sheet(Vec2 size, Vec3 normal, int cells = 1);
};

}
