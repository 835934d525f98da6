#include "engine/physics/Collider.h"
#include "engine/rendering/Renderer.h"
#include "framework/motion/variators/Variator.h"

namespace framework {

struct ChildActivationVariation : Variator::Variation
{
    Ref<SceneObject> child;

    DESCRIBE(ChildActivationVariation, Variator::Variation, (child))
};

/// Switches one of several children on, or off if it was on.
class ChildActivationVariator : public VariatorOf<ChildActivationVariation>
{
protected:
    void Apply(const ChildActivationVariation& variation) override
    {
        if (variation.child)
            variation.child->Active(!variation.child->Active());
        else
            Log::Warning("ChildActivationVariation.child is null!", object);
    }

    DESCRIBE(ChildActivationVariator, VariatorOf<ChildActivationVariation>, ())
};

struct ChildTemplateVariation : Variator::Variation
{
    Ref<SceneObject> childTemplate;
    bool exclusive = true;
    bool autoSelect = false;

    DESCRIBE(ChildTemplateVariation, Variator::Variation, (childTemplate, exclusive, autoSelect))
};

/// The children that an editor offers for its object. In the game it changes nothing.
class ChildTemplateVariator : public VariatorOf<ChildTemplateVariation>
{
public:
    bool IsInstanceFromVariations(SceneObject*) const { return false; }

protected:
    void Apply(const ChildTemplateVariation&) override {}

    DESCRIBE(ChildTemplateVariator, VariatorOf<ChildTemplateVariation>, ())
};

struct ReplaceVariation : Variator::Variation
{
    Ref<SceneObject> template_;

    DESCRIBE(ReplaceVariation, Variator::Variation, (template_))
};

/// What an editor offers in place of its object. In the game it changes nothing.
class ReplaceVariator : public VariatorOf<ReplaceVariation>
{
protected:
    void Apply(const ReplaceVariation&) override {}

    DESCRIBE(ReplaceVariator, VariatorOf<ReplaceVariation>, ())
};

struct MaterialVariation : Variator::Variation
{
    Ref<Material> material;

    DESCRIBE(MaterialVariation, Variator::Variation, (material))
};

/// Gives some renderers one of several materials.
class MaterialVariator : public VariatorOf<MaterialVariation>
{
public:
    std::vector<Ref<Renderer>> renderers;

protected:
    void Apply(const MaterialVariation& variation) override
    {
        for (const Ref<Renderer>& renderer : renderers)
            if (renderer)
                renderer->SharedMaterial(variation.material);
    }

    DESCRIBE(MaterialVariator, VariatorOf<MaterialVariation>, (renderers))
};

struct MeshVariation : Variator::Variation
{
    Ref<Mesh> mesh;

    DESCRIBE(MeshVariation, Variator::Variation, (mesh))
};

/// Gives its object one of several shapes, to see and to touch.
class MeshVariator : public VariatorOf<MeshVariation>
{
public:
    Ref<MeshHolder> targetMeshFilter;
    std::vector<Ref<MeshHolder>> bonusTargetMeshFilter;
    Ref<MeshCollider> targetMeshCollider;

    void OnAuthored() override
    {
        targetMeshFilter = Get<MeshHolder>();
        targetMeshCollider = Get<MeshCollider>();
        variations = {{{}, targetMeshFilter ? targetMeshFilter->SharedMesh() : nullptr}};
    }

protected:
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
