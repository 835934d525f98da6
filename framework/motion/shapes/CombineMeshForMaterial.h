#pragma once
#include "engine/rendering/Renderer.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Makes one mesh of all that wears a material below some object, so that it is drawn at once. It
/// does so when the game begins, and then goes.
class CombineMeshForMaterial : public Component
{
public:
    using Requires = Classes<MeshHolder, MeshRenderer>;

    Ref<Transform> root;          ///< None: its own object.
    Ref<Material> targetMaterial; ///< None: that of its own renderer.
    bool centerByCombine = true;  ///< For an editor that bakes the mesh.
    bool realtimeCombine = false;

    Material* TargetMaterial() const;
    bool IsBaked() const;
    bool IsBakedAndVisible() const;

    void OnStart() override;

protected:
    virtual bool ShouldCombineMeshRenderer(const MeshRenderer&) const { return true; }

private:
    void Combine();

    DESCRIBE(CombineMeshForMaterial, Component, (root, targetMaterial, centerByCombine, realtimeCombine),
        (IsBaked, IsBakedAndVisible))
};

/// Toolbox: Stands for all combiners below it.
class CombineMeshForMaterialManager : public Component
{
public:
    BoundEvent<> onBake, onRelease; ///< For an editor to raise.

    std::vector<CombineMeshForMaterial*> Combiners() const { return GetAllBelow<CombineMeshForMaterial>(); }
    bool HasBakedAndVisibleCombiner() const
    {
        return std::ranges::any_of(Combiners(), &CombineMeshForMaterial::IsBakedAndVisible);
    }

    DESCRIBE(CombineMeshForMaterialManager, Component, (onBake, onRelease), (HasBakedAndVisibleCombiner))
};

}
