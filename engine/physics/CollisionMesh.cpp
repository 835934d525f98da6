/*
 * Turns a mesh into triangles for collisions and keeps the result on the mesh, to be shared until
 * the mesh's version changes. The tree that Bullet needs is built only on first demand. Bullet
 * reads the corners and indices in place, so they must not change or move while the shape exists.
 */
#include "engine/physics/CollisionMesh.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Solid.h"
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/CollisionShapes/btTriangleInfoMap.h>

namespace engine {

CollisionMesh::CollisionMesh(
    std::span<const Vec3> corners, std::span<const std::uint32_t> indices, uint32_t version)
    : MeshData(corners, indices),
      version(version)
{}

CollisionMesh::~CollisionMesh()
{
    // Bullet's shape doesn't own its edge map, so the map is deleted here while the shape can
    // still name it.
    if (shape)
        delete shape->getTriangleInfoMap();
}

std::shared_ptr<const CollisionMesh> CollisionMesh::Of(const Mesh& mesh)
{
    auto known = std::static_pointer_cast<const CollisionMesh>(mesh.collision);
    if (known && known->version == mesh.Version())
        return known;
    std::vector<std::uint32_t> indices;
    for (int part = 0; part < mesh.SubMeshCount(); ++part)
        indices.insert(indices.end(), mesh.Triangles(part).begin(), mesh.Triangles(part).end());
    std::shared_ptr<CollisionMesh> made(new CollisionMesh(mesh.Vertices(), indices, mesh.Version()));
    // Whoever still holds the outdated one keeps it alive; the mesh just forgets it.
    mesh.collision = made;
    return made;
}

btBvhTriangleMeshShape& CollisionMesh::ForBullet() const
{
    if (!shape) {
        triangles = std::make_unique<btTriangleIndexVertexArray>(TriangleCount(),
            const_cast<int*>(indices.data()), 3 * sizeof(int), static_cast<int>(corners.size()),
            const_cast<float*>(&corners[0].x), sizeof(Vec3));
        shape = std::make_unique<btBvhTriangleMeshShape>(triangles.get(), true);
        shape->setMargin(Solid::margin);
        // Without knowing how triangles meet, what rolls over them would stumble at every edge.
        btGenerateInternalEdgeInfo(shape.get(), new btTriangleInfoMap());
    }
    return *shape;
}

}
