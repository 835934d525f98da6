#pragma once
#include "engine/core/Component.h"
#include "engine/meshes/Mesh.h"

namespace engine {

/// Gives its object a mesh, for the renderer and the mesh collider beside it.
class MeshHolder : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Ref<Mesh> mesh;

    /// The mesh that it shows, whoever else shows it too.
    Mesh* SharedMesh() const { return mesh; }
    void SharedMesh(Mesh* value) { mesh = value; }
    /// A copy that belongs to this holder alone, made at the first call; the shared mesh is then this one.
    Mesh* OwnMesh();

    void OnCopied(const Component& source) override;

private:
    Ref<Mesh> own;

    DESCRIBE(MeshHolder, Component, (mesh), ((void(Mesh*))SharedMesh))
};

}
