/*
 * Variators for what is seen of an object: children switched on or off, materials and meshes. Each
 * kind pairs a Variation, which holds the data and a name to fall back on, with a VariatorOf whose
 * Apply puts that data to work. The choice by index or by chance comes from the base, which hands
 * the chosen entry to Apply. Two of the kinds leave Apply empty and only carry their lists.
 */
#include "engine/physics/Collider.h"
#include "engine/rendering/Renderer.h"
#include "framework/motion/variators/Variator.h"

namespace framework {

/// Toolbox.
struct ChildActivationVariation : Variator::Variation
{
    Ref<SceneObject> child;

    // The mark follows the child's state at the moment of asking; without a child it counts as
    // off.
    DisplayStyles DisplayStyle() const override
    {
        return child && child->Active() ? DisplayStyles::Enabled : DisplayStyles::Disabled;
    }
    std::string GetEmptyNameFallback() const override { return NameOf(child); }

    DESCRIBE(ChildActivationVariation, Variator::Variation, (child))
};

/// Toolbox: Switches one of several children on, or off if it was on.
class ChildActivationVariator : public VariatorOf<ChildActivationVariation>
{
protected:
    // Turns the state around and leaves the other children alone, so applying the same variation
    // twice brings back the first state.
    void Apply(const ChildActivationVariation& variation) override
    {
        if (variation.child)
            variation.child->Active(!variation.child->Active());
        else
            Log::Warning(object, "ChildActivationVariation.child is null!");
    }

    DESCRIBE(ChildActivationVariator, VariatorOf<ChildActivationVariation>, ())
};

/// Toolbox.
struct ChildTemplateVariation : Variator::Variation
{
    Ref<SceneObject> childTemplate;
    bool exclusive = true;
    bool autoSelect = false;

    std::string GetEmptyNameFallback() const override { return NameOf(childTemplate); }

    DESCRIBE(ChildTemplateVariation, Variator::Variation, (childTemplate, exclusive, autoSelect))
};

/// Toolbox: The children that an editor offers for its object. In the game it changes nothing.
class ChildTemplateVariator : public VariatorOf<ChildTemplateVariation>
{
public:
    bool IsInstanceFromVariations(SceneObject*) const { return false; }

protected:
    void Apply(const ChildTemplateVariation&) override {}

    DESCRIBE(ChildTemplateVariator, VariatorOf<ChildTemplateVariation>, ())
};

/// Toolbox.
struct ReplaceVariation : Variator::Variation
{
    Ref<SceneObject> template_;

    std::string GetEmptyNameFallback() const override { return NameOf(template_); }

    DESCRIBE(ReplaceVariation, Variator::Variation, (template_))
};

/// Toolbox: What an editor offers in place of its object. In the game it changes nothing.
class ReplaceVariator : public VariatorOf<ReplaceVariation>
{
protected:
    void Apply(const ReplaceVariation&) override {}

    DESCRIBE(ReplaceVariator, VariatorOf<ReplaceVariation>, ())
};

/// Toolbox.
struct MaterialVariation : Variator::Variation
{
    Ref<Material> material;

    std::string GetEmptyNameFallback() const override { return NameOf(material); }

    DESCRIBE(MaterialVariation, Variator::Variation, (material))
};

/// Toolbox: Gives some renderers one of several materials.
class MaterialVariator : public VariatorOf<MaterialVariation>
{
public:
    std::vector<Ref<Renderer>> renderers;

    /// Takes over the choice of another one on its object, by its place in the list.
    void MigrateFromOther();

protected:
    void Apply(const MaterialVariation& variation) override
    {
        for (const Ref<Renderer>& renderer : renderers)
            if (renderer)
                renderer->SharedMaterial(variation.material);
    }

    DESCRIBE(MaterialVariator, VariatorOf<MaterialVariation>, (renderers), (MigrateFromOther))
};

// Finds which of the other's variations is shown and applies the one at the same place here. If it
// is their third, the third of these is applied; with only two here, or a material that isn't in
// their list, nothing changes.
void MaterialVariator::MigrateFromOther()
{
    const std::vector<MaterialVariator*> all = GetAll<MaterialVariator>();
    // GetAll finds this variator as well, so it has to be passed over.
    const auto other = std::ranges::find_if(all, [this](auto* variator) { return variator != this; });
    if (other == all.end()) {
        Log::Warning(this, "{0} has no other material variator.", *object);
        return;
    }
    const auto& [theirs, shownOn] = std::tie((*other)->variations, (*other)->renderers);
    // The first renderer speaks for the rest; without it there is no telling what was chosen.
    if (shownOn.empty() || !shownOn[0])
        return;
    const Material* shown = shownOn[0]->SharedMaterial();
    const auto chosen = std::ranges::find_if(
        theirs, [shown](const MaterialVariation& variation) { return variation.material == shown; });
    // A miss gives a place equal to the size of their list, which may still be a valid index here,
    // hence the check against the end. Apply gets the variation itself, so that these renderers
    // change; the choice by index would go to the variator that Get finds.
    if (const size_t place = chosen - theirs.begin(); chosen != theirs.end() && place < variations.size())
        Apply(variations[place]);
}

/// Toolbox.
struct MeshVariation : Variator::Variation
{
    Ref<Mesh> mesh;

    std::string GetEmptyNameFallback() const override { return NameOf(mesh); }

    DESCRIBE(MeshVariation, Variator::Variation, (mesh))
};

/// Toolbox: Gives its object one of several shapes, to see and to touch.
class MeshVariator : public VariatorOf<MeshVariation>
{
public:
    Ref<MeshHolder> targetMeshFilter;
    std::vector<Ref<MeshHolder>> bonusTargetMeshFilter;
    Ref<MeshCollider> targetMeshCollider;

    // Starts with the present shape as the one variation: resize drops further entries, and the
    // mesh is null where no MeshHolder was found.
    void OnAuthored() override
    {
        targetMeshFilter = Get<MeshHolder>();
        targetMeshCollider = Get<MeshCollider>();
        variations.resize(1);
        variations[0].mesh = targetMeshFilter ? targetMeshFilter->SharedMesh() : nullptr;
    }

protected:
    // Holders and collider get the same mesh, so that touch agrees with sight; those that aren't
    // set are passed over.
    void Apply(const MeshVariation& variation) override
    {
        if (targetMeshFilter)
            targetMeshFilter->SharedMesh(variation.mesh);
        for (const Ref<MeshHolder>& holder : bonusTargetMeshFilter)
            if (holder)
                holder->SharedMesh(variation.mesh);
        if (targetMeshCollider)
            targetMeshCollider->SharedMesh(variation.mesh);
    }

    DESCRIBE(MeshVariator, VariatorOf<MeshVariation>,
        (targetMeshFilter, bonusTargetMeshFilter, targetMeshCollider))
};

}
