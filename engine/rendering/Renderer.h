#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/rendering/Material.h"

namespace engine {

class DrawList;
class UploadedMesh;

enum class ShadowCasting
{
    Off,
    On,
    TwoSided,
    ShadowsOnly
};
DESCRIBE_ENUM(ShadowCasting, Off, On, TwoSided, ShadowsOnly)

/// Base of all that draws an object: its materials, its box, and whether it is seen.
class Renderer : public Component
{
public:
    static constexpr bool isBehaviour = false;

    /// Slot i draws part i of the mesh; each slot beyond the last part draws the whole mesh once more on top.
    std::vector<Ref<Material>> materials;
    ShadowCasting shadowCasting = ShadowCasting::On;

    ShadowCasting Shadows() const { return shadowCasting; }
    void Shadows(ShadowCasting value) { shadowCasting = value; }

    const std::vector<Ref<Material>>& SharedMaterials() const { return materials; }
    void SharedMaterials(std::vector<Ref<Material>> value) { materials = std::move(value); }
    Ref<Material> SharedMaterial() const { return materials.empty() ? nullptr : materials[0]; }
    void SharedMaterial(Material* value);
    /// The first slot's material as a copy that nobody else shows; the slot then holds it.
    Ref<Material> OwnMaterial();
    const std::vector<Ref<Material>>& OwnMaterials();

    /// The box in the world, right at any time, also on inactive objects and templates.
    virtual engine::Bounds Bounds() const;
    /// The same in the object's own space.
    virtual engine::Bounds LocalBounds() const = 0;
    /// Some camera saw it in the last frame.
    bool IsVisible() const;

    /// For the drawing code: puts what it shows into a list.
    virtual void Show(DrawList& list) const = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnCopied(const Component& source) override;

private:
    friend class Renderers;
    Material* OwnSlot(size_t slot);
    int listPlace = -1;
    int seenInFrame = 0;
    bool isHiddenByDetail = false;

    DESCRIBE(Renderer, Component, (materials, shadowCasting),
        ((void(ShadowCasting))Shadows, (void(Material*))SharedMaterial))
};

/// Draws the mesh of the MeshHolder beside it.
class MeshRenderer : public Renderer
{
public:
    engine::Bounds LocalBounds() const override;
    class Mesh* Mesh() const;
    void Show(DrawList& list) const override;

private:
    mutable Ref<MeshHolder> holder;

    DESCRIBE(MeshRenderer, Renderer, ())
};

/// Draws a mesh whose vertices follow bones, which are ordinary transforms.
class SkinnedMeshRenderer : public Renderer
{
public:
    Ref<class Mesh> mesh;
    std::vector<Ref<Transform>> bones; ///< In the order in which the mesh counts them.
    Ref<Transform> rootBone;
    std::vector<float> shapeWeights; ///< By blend shape; 100 shows it whole.

    class Mesh* SharedMesh() const { return mesh; }
    void SharedMesh(class Mesh* value) { mesh = value; }
    float ShapeWeight(int shape) const;
    void ShapeWeight(int shape, float weight);

    engine::Bounds Bounds() const override;
    engine::Bounds LocalBounds() const override;
    void Show(DrawList& list) const override;

private:
    mutable std::shared_ptr<UploadedMesh> bent;
    mutable int bentFor = 0; ///< The drawing for which it was bent last.

    DESCRIBE(
        SkinnedMeshRenderer, Renderer, (mesh, bones, rootBone, shapeWeights), ((void(class Mesh*))SharedMesh))
};

}
