/*
 * Gives a mesh one collision form for all its submeshes together, kept in the mesh and shared
 * until the mesh's version differs from the one it was built from.
 */
#include "engine/physics/shapes/CollisionMesh.h"
#include "engine/meshes/Mesh.h"

namespace engine {

std::shared_ptr<const CollisionMesh> CollisionMesh::Of(const Mesh& mesh)
{
    auto known = std::static_pointer_cast<const CollisionMesh>(mesh.collision);
    if (known && known->version == mesh.Version())
        return known;
    std::vector<std::uint32_t> indices;
    for (int part = 0; part < mesh.SubMeshCount(); ++part)
        indices.insert(indices.end(), mesh.Triangles(part).begin(), mesh.Triangles(part).end());
    std::shared_ptr<CollisionMesh> made(new CollisionMesh(mesh.Vertices(), indices, mesh.Version()));
    mesh.collision = made;
    return made;
}

}
