/*
 * Keeps the list of renderers that are on, and gives renderers materials of their own on request.
 * Enabling enters a renderer in the list and disabling takes it out; each remembers its index, so
 * neither has to search. OwnSlot makes a copy the first time a slot is asked for and registers it
 * in ownCopies, from which FreeUnused later destroys what is left over.
 */
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

constexpr std::string_view ownSuffix = " (own)";
std::vector<Ref<Material>> ownCopies;
ResetAtStart reset{[] { ownCopies.clear(); }};

// Effects hand such copies on to other renderers, so one goes only when nobody shows it any more.
void FreeUnused(Scene, LoadMode mode)
{
    if (mode != LoadMode::Single)
        return;
    // Sorted by address so that each copy can be looked up by binary search instead of a pass over
    // all slots.
    std::vector<const Material*> shown;
    for (const auto& group : Census::groups)
        for (Component* component : group->components)
            if (auto* renderer = component->As<Renderer>())
                for (const Ref<Material>& material : renderer->materials)
                    shown.push_back(material);
    std::sort(shown.begin(), shown.end());
    std::erase_if(ownCopies, [&](const Ref<Material>& copy) {
        if (!copy)
            return true;
        // A copy that still has its owner stays even when no slot shows it at the moment.
        if (copy->owner || std::binary_search(shown.begin(), shown.end(), copy.Get()))
            return false;
        DestroyNow(copy);
        return true;
    });
}

}

bool IsGood(float value, const EngineObject* whose, std::string_view what)
{
    if (std::isfinite(value))
        return true;
    Log::Warning(whose, "Not a number for {0}", what);
    return false;
}

void Renderers::Add(Renderer& renderer)
{
    if (renderer.listPlace >= 0)
        return;
    renderer.listPlace = static_cast<int>(all.size());
    all.push_back(&renderer);
}

void Renderers::Remove(Renderer& renderer)
{
    if (renderer.listPlace < 0)
        return;
    // The last renderer moves into the gap, so the order isn't kept: removing A from A, B, C
    // leaves C, B with C at place 0. The -1 must be written last, because the removed renderer may
    // itself be the last one.
    all.back()->listPlace = renderer.listPlace;
    all[renderer.listPlace] = all.back();
    all.pop_back();
    renderer.listPlace = -1;
}

void Renderers::MarkSeen(Renderer& renderer) { renderer.seenInFrame = Time::FrameCount(); }

void Renderers::Own(Material& material)
{
    // The list can run empty while the handler is still attached, so it is removed before it is
    // added and never runs twice.
    if (ownCopies.empty()) {
        Scenes::SceneLoaded.Remove(FreeUnused);
        Scenes::SceneLoaded.Add(FreeUnused);
    }
    ownCopies.push_back(&material);
}

void Renderer::OnEnable() { Renderers::Add(*this); }
void Renderer::OnDisable() { Renderers::Remove(*this); }

// The copy must not lose its materials when the source's own ones go.
void Renderer::OnCopied(const Component& source)
{
    // The copied slots still hold materials owned by the source. As their owner isn't this
    // renderer, OwnSlot copies them once more; shared materials stay shared.
    for (size_t slot = 0; slot < materials.size(); ++slot)
        if (materials[slot] && materials[slot]->owner == &source)
            OwnSlot(slot);
}

// One frame of slack, as this frame's cameras may not have drawn yet: marked in frame 10, it
// counts as visible in 10 and 11 but not in 12. Zero means never seen.
bool Renderer::IsVisible() const { return seenInFrame > 0 && seenInFrame >= Time::FrameCount() - 1; }

void Renderer::SharedMaterial(Material* value)
{
    if (materials.empty())
        materials.emplace_back();
    materials[0] = value;
}

Material* Renderer::OwnSlot(size_t slot)
{
    if (slot >= materials.size() || !materials[slot])
        return nullptr;
    Material* material = materials[slot];
    if (material->owner == this)
        return material;
    // A copy of a copy keeps its name, so the suffix doesn't pile up.
    const std::string& name = material->Name();
    Material* copy = Copy(material, name.ends_with(ownSuffix) ? name : name + std::string(ownSuffix));
    copy->owner = this;
    Renderers::Own(*copy);
    materials[slot] = copy;
    return copy;
}

Ref<Material> Renderer::OwnMaterial() { return OwnSlot(0); }

const std::vector<Ref<Material>>& Renderer::OwnMaterials()
{
    for (size_t slot = 0; slot < materials.size(); ++slot)
        OwnSlot(slot);
    return materials;
}

Bounds Renderer::Bounds() const { return LocalBounds().Transformed(transform->ToWorld()); }

Mesh* MeshRenderer::Mesh() const
{
    // Looked up again as long as there is none, so a holder that is added later is still found.
    if (!holder)
        holder = object->Get<MeshHolder>();
    return holder ? holder->SharedMesh() : nullptr;
}

Bounds MeshRenderer::LocalBounds() const
{
    const class Mesh* mesh = Mesh();
    return mesh ? mesh->Bounds() : engine::Bounds{};
}

void MeshRenderer::Show(DrawList& list) const
{
    if (const class Mesh* mesh = Mesh())
        list.Add(*mesh, transform->ToWorld(), materials);
}

}
