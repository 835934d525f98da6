#pragma once
#include "engine/rendering/Renderer.h"
#include "framework/Framework.h"

namespace framework {

/// Renderers of an object that always show the same materials, such as the wood of a chair. It remembers
/// which they had.
class RenderPart
{
public:
    using Materials = std::vector<Ref<Material>>;

    RenderPart() = default;
    explicit RenderPart(Renderer* renderer) { AddRenderer(renderer); }

    void AddRenderer(Renderer* renderer);
    const std::vector<Ref<Renderer>>& Renderers() const { return renderers; }
    Renderer* MainRenderer() const { return renderers.empty() ? nullptr : renderers[0].Get(); }
    bool Contains(const Renderer* renderer) const;

    /// The main renderer's; written to all. None leaves them without any material.
    Material* SharedMaterial() const;
    void SharedMaterial(Material* value);
    const Materials& SharedMaterials() const;
    void SharedMaterials(const Materials& value);
    /// Shows one more material on top of the others, or below them.
    void AddMaterial(Material* material, bool asLast);
    void RemoveMaterial(Material* material);

    /// What the renderers show now is what they go back to.
    void UpdateDefaultMaterials();
    void RevertToDefaultMaterials();

    /// In the world, around all renderers.
    engine::Bounds Bounds() const;
    /// How big the part is, whichever way it is turned.
    float SumLocalBoundsVolume() const;

    std::string ToString() const;
    void LogInfo() const;

private:
    std::vector<Ref<Renderer>> renderers;
    Materials defaultMaterials; ///< One for each renderer.
};

/// Divides the look of an object into parts that are painted as a whole. Part 0 is the main one: the biggest,
/// or the one that designers put first.
class ObjectRenderPartsInfo : public Component
{
public:
    enum class SeperatePartMethod
    {
        SharedMaterial = 0,
        LodGroup = 1 ///< Each part is the same thing in all levels of detail.
    };
    using Part = std::shared_ptr<RenderPart>;

    Ref<Transform> rootTransform; ///< None: the object itself.
    SeperatePartMethod seperatePartMethod = SeperatePartMethod::SharedMaterial;
    std::vector<Ref<MeshRenderer>> manualSortRenderers; ///< The parts with these come first, in this order.
    std::vector<Ref<MeshRenderer>>
        paintedWithMain;                   ///< Whoever paints the main part means those with these too.
    bool copySharedMaterialOnInit = false; ///< So that painting it leaves other objects alone.

    Event<ObjectRenderPartsInfo*> PartsChanged;

    const std::vector<Part>& Parts();
    void InitializeIfNotYet();
    Transform* RootTransform() const { return rootTransform ? rootTransform.Get() : transform; }
    void RootTransform(Transform* value);
    SeperatePartMethod SeperateMethod() const { return seperatePartMethod; }
    void SeperateMethod(SeperatePartMethod value);
    /// Divides the object anew; parts that were added are gone.
    void Refresh();

    /// None for a wrong index.
    Part GetPartAt(int index);
    /// -1 if no part has it.
    int GetPartIndexForRenderer(const Renderer* renderer) const;
    bool IsPaintedWithMain(const RenderPart& part) const;
    void SetMaterialForPart(Material* material, int partIndex);
    void SetMaterialForPart0(Material* material) { SetMaterialForPart(material, 0); }
    void SetMaterialForPart1(Material* material) { SetMaterialForPart(material, 1); }
    void SetMaterialForPart2(Material* material) { SetMaterialForPart(material, 2); }
    void AddPart(const Part& part);
    void RemovePart(const Part& part);
    void RevertToDefaultMaterials();
    void UpdateDefaultMaterials();
    void LogInfo();

    void OnCreate() override { InitializeIfNotYet(); }

private:
    void DivideByMaterial();
    void DivideByDetailGroup();
    void SortByBoundsVolume();
    void CopySharedMaterials();

    bool initialized = false;
    std::vector<Part> parts;

    DESCRIBE(ObjectRenderPartsInfo, Component,
        (rootTransform, seperatePartMethod, manualSortRenderers, paintedWithMain, copySharedMaterialOnInit),
        ((void(Transform*))RootTransform, Refresh, SetMaterialForPart0, SetMaterialForPart1,
            SetMaterialForPart2, RevertToDefaultMaterials, UpdateDefaultMaterials, LogInfo,
            (SeperatePartMethod() const)SeperateMethod))
};
DESCRIBE_ENUM(ObjectRenderPartsInfo::SeperatePartMethod, SharedMaterial, LodGroup)

}
