#include "engine/meshes/MeshHolder.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

struct OwnCopy
{
    Ref<Mesh> mesh;
    Ref<MeshHolder> holder;
};
std::vector<OwnCopy> ownCopies;
ResetAtStart reset{[] { ownCopies.clear(); }};

// Code puts such copies on other holders too, so one goes only when nobody shows it any more.
void FreeUnused(Scene, LoadMode mode)
{
    if (mode != LoadMode::Single)
        return;
    std::vector<const Mesh*> shown;
    for (const auto& group : Census::groups)
        for (Component* component : group->components)
            if (auto* holder = component->As<MeshHolder>())
                shown.push_back(holder->SharedMesh());
    std::sort(shown.begin(), shown.end());
    std::erase_if(ownCopies, [&](const OwnCopy& copy) {
        if (copy.holder || std::binary_search(shown.begin(), shown.end(), copy.mesh.Get()))
            return false;
        DestroyNow(copy.mesh);
        return true;
    });
}

}

Mesh* MeshHolder::OwnMesh()
{
    if (!mesh || Same(mesh, own))
        return mesh;
    static const std::string suffix = " (own)";
    own = Copy(mesh.Get(), mesh->Name() + (mesh->Name().ends_with(suffix) ? "" : suffix));
    mesh = own;
    if (ownCopies.empty()) {
        Scenes::SceneLoaded.Remove(FreeUnused);
        Scenes::SceneLoaded.Add(FreeUnused);
    }
    ownCopies.push_back({own, this});
    return own;
}

// The copy must not lose its mesh when the source's own one goes.
void MeshHolder::OnCopied(const Component& source)
{
    const auto& from = static_cast<const MeshHolder&>(source);
    if (from.own && Same(from.mesh, from.own))
        OwnMesh();
}

}
