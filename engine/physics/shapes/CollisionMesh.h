#pragma once
#include "engine/physics/shapes/ShapeData.h"

namespace engine {

class Mesh;

/// What physics makes of a mesh, once for all its colliders.
class CollisionMesh : public MeshData
{
public:
    /// Made again when the mesh has changed; what still uses the old one keeps it.
    static std::shared_ptr<const CollisionMesh> Of(const Mesh& mesh);

private:
    CollisionMesh(std::span<const Vec3> corners, std::span<const std::uint32_t> indices, uint32_t version)
        : MeshData(corners, indices), version(version)
    {}

    uint32_t version;
};

}
