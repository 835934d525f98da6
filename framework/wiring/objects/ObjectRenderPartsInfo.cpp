/*
 * Groups an object's renderers into parts and paints or restores them part by part. Refresh
 * divides them by material or by detail group and then sorts the parts; calls that go through
 * InitializeIfNotYet do this on first use. Each RenderPart reads its look from its first renderer
 * and writes to all of them. It keeps two lists in step, with a renderer and its default material
 * at the same index.
 */
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "engine/rendering/DetailGroup.h"
#include "engine/rendering/Renderers.h"
#include "engine/system/App.h"
#include "framework/wiring/maths/BoundsUtility.h"

namespace framework {

void RenderPart::AddRenderer(Renderer* renderer)
{
    if (!renderer)
        return;
    // Both lists must grow together, as RevertToDefaultMaterials pairs them by index.
    renderers.push_back(renderer);
    defaultMaterials.push_back(renderer->SharedMaterial());
}

bool RenderPart::Contains(const Renderer* renderer) const
{
    return std::find(renderers.begin(), renderers.end(), renderer) != renderers.end();
}

Material* RenderPart::SharedMaterial() const
{
    return MainRenderer() ? MainRenderer()->SharedMaterial() : nullptr;
}

void RenderPart::SharedMaterial(Material* value)
{
    // A null value empties the list instead of putting a null material in it.
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer && value)
            renderer->SharedMaterial(value);
        else if (renderer)
            renderer->SharedMaterials({});
}

const RenderPart::Materials& RenderPart::SharedMaterials() const
{
    static const Materials none;
    return MainRenderer() ? MainRenderer()->SharedMaterials() : none;
}

void RenderPart::SharedMaterials(const Materials& value)
{
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->SharedMaterials(value);
}

void RenderPart::AddMaterial(Material* material, bool asLast)
{
    if (!material)
        return;
    // Changes a copy of the main renderer's list and writes it to all, so lists that differed
    // become the same. Adding glow to {wood} gives {wood, glow} as last, else {glow, wood}.
    Materials materials = SharedMaterials();
    materials.insert(asLast ? materials.end() : materials.begin(), material);
    SharedMaterials(materials);
}

void RenderPart::RemoveMaterial(Material* material)
{
    // Only the first match is taken out; without one nothing is written.
    Materials materials = SharedMaterials();
    const auto found = std::find(materials.begin(), materials.end(), material);
    if (!material || found == materials.end())
        return;
    materials.erase(found);
    SharedMaterials(materials);
}

void RenderPart::UpdateDefaultMaterials()
{
    defaultMaterials.clear();
    // A renderer that is gone still gets an entry, so the indices stay in step.
    for (const Ref<Renderer>& renderer : renderers)
        defaultMaterials.push_back(renderer ? renderer->SharedMaterial() : nullptr);
}

void RenderPart::RevertToDefaultMaterials()
{
    // Each renderer goes back to one material at most, so further layers are dropped.
    for (size_t i = 0; i < renderers.size(); ++i)
        if (renderers[i])
            renderers[i]->SharedMaterials(defaultMaterials[i] ? Materials{defaultMaterials[i]} : Materials());
}

Bounds RenderPart::Bounds() const
{
    // The type needs its namespace because the method Bounds hides the name here.
    std::optional<engine::Bounds> bounds;
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            Unite(bounds, renderer->Bounds());
    return bounds.value_or(engine::Bounds());
}

float RenderPart::SumLocalBoundsVolume() const
{
    float volume = 0;
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer) {
            // A local box times its scale doesn't grow when the renderer is turned, as a world box
            // would. A box of 1 by 2 by 3 at a scale of (-1, 2, 1) counts 12.
            const Vec3 scale = renderer->transform->WorldScale();
            // A mirrored thing is as big as any other.
            volume +=
                BoundsUtility::GetVolume(renderer->LocalBounds()) * std::abs(scale.x * scale.y * scale.z);
        }
    return volume;
}

std::string RenderPart::ToString() const
{
    std::vector<std::string> names;
    for (const Ref<Renderer>& renderer : renderers)
        names.push_back(renderer ? renderer->Name() : "");
    return Strings::Join(names, ", ");
}

void RenderPart::LogInfo() const
{
    Log::Info({}, "{0} renderers, {1} Default Materials: {2}", renderers.size(), defaultMaterials.size(),
        defaultMaterials);
}

const std::vector<ObjectRenderPartsInfo::Part>& ObjectRenderPartsInfo::Parts()
{
    InitializeIfNotYet();
    return parts;
}

void ObjectRenderPartsInfo::InitializeIfNotYet()
{
    if (!initialized)
        Refresh();
}

void ObjectRenderPartsInfo::RootTransform(Transform* value)
{
    if (rootTransform == value)
        return;
    rootTransform = value;
    // Divides at once even before the first use, while SeperateMethod leaves that to the first
    // use.
    Refresh();
}

void ObjectRenderPartsInfo::SeperateMethod(SeperatePartMethod value)
{
    if (seperatePartMethod == value)
        return;
    seperatePartMethod = value;
    if (initialized)
        Refresh();
}

void ObjectRenderPartsInfo::Refresh()
{
    // The old value tells the first division, which may copy materials but raises no event, from
    // later ones, which raise it but copy nothing.
    const bool wasInitialized = std::exchange(initialized, true);
    // The new parts take what the renderers show at this moment as their defaults; earlier
    // defaults are lost.
    parts.clear();
    if (seperatePartMethod == SeperatePartMethod::LodGroup)
        DivideByDetailGroup();
    else
        DivideByMaterial();
    SortByBoundsVolume();
    if (wasInitialized)
        PartsChanged.Raise(this);
    else if (copySharedMaterialOnInit)
        CopySharedMaterials();
}

void ObjectRenderPartsInfo::DivideByMaterial()
{
    for (MeshRenderer* renderer : RootTransform()->GetAllBelow<MeshRenderer>(true)) {
        // Only the part's main renderer is compared. Renderers without a material end up together
        // in one part.
        const auto same = std::find_if(parts.begin(), parts.end(),
            [&](const Part& part) { return part->SharedMaterial() == renderer->SharedMaterial(); });
        if (same == parts.end())
            parts.push_back(std::make_shared<RenderPart>(renderer));
        else
            (*same)->AddRenderer(renderer);
    }
}

void ObjectRenderPartsInfo::DivideByDetailGroup()
{
    for (const DetailGroup* group : RootTransform()->GetAllBelow<DetailGroup>(true)) {
        // Slot i of each level goes to the same part: levels {body0, wheel0} and {body1, wheel1}
        // give the parts {body0, body1} and {wheel0, wheel1}. The offset keeps the slots of
        // different groups apart.
        const size_t first = parts.size();
        for (const DetailGroup::Level& level : group->levels)
            for (size_t i = 0; i < level.renderers.size(); ++i) {
                // An empty slot gets a part too, so the slots after it keep their number.
                if (parts.size() <= first + i)
                    parts.push_back(std::make_shared<RenderPart>());
                parts[first + i]->AddRenderer(level.renderers[i]);
            }
    }
    for (MeshRenderer* renderer : RootTransform()->GetAllBelow<MeshRenderer>(true))
        if (GetPartIndexForRenderer(renderer) < 0)
            parts.push_back(std::make_shared<RenderPart>(renderer));
}

void ObjectRenderPartsInfo::SortByBoundsVolume()
{
    struct Entry
    {
        size_t manualIndex;
        float volume;
        Part part;
    };
    std::vector<Entry> entries;
    for (const Part& part : parts) {
        // A part without a listed renderer gets the size of the list and so follows all listed
        // ones. With two listed, the part of the second gets 1 and unlisted parts get 2.
        const auto manual = std::find_if(manualSortRenderers.begin(), manualSortRenderers.end(),
            [&part](const Ref<MeshRenderer>& renderer) { return renderer && part->Contains(renderer); });
        entries.push_back({size_t(manual - manualSortRenderers.begin()), part->SumLocalBoundsVolume(), part});
    }
    // Volume decides only between equal places, the bigger first; parts that still tie keep the
    // order in which they were found.
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        return a.manualIndex != b.manualIndex ? a.manualIndex < b.manualIndex : a.volume > b.volume;
    });
    for (size_t i = 0; i < parts.size(); ++i)
        parts[i] = entries[i].part;
}

void ObjectRenderPartsInfo::CopySharedMaterials()
{
    if (!App::IsPlaying() || !object->Scene()) {
        Log::Warning(this, "Cancel CopySharedMaterialOnInit for invalid game states: playing {0}, scene {1}",
            App::IsPlaying(), bool(object->Scene()));
        return;
    }
    for (const Part& part : parts)
        if (const Material* source = part->SharedMaterial()) {
            // The copy goes to all renderers of the part and only then becomes their default, so
            // that a revert leads back to it and not to the shared source.
            Material* copy = Copy(source, source->Name() + "_copy");
            Renderers::Own(*copy);
            part->SharedMaterial(copy);
            part->UpdateDefaultMaterials();
        }
}

ObjectRenderPartsInfo::Part ObjectRenderPartsInfo::GetPartAt(int index)
{
    InitializeIfNotYet();
    return index >= 0 && index < static_cast<int>(parts.size()) ? parts[index] : nullptr;
}

// Looks at the parts as they stand and never divides the object: before the first division it
// gives -1, and DivideByDetailGroup asks it while parts are still being added.
int ObjectRenderPartsInfo::GetPartIndexForRenderer(const Renderer* renderer) const
{
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i]->Contains(renderer))
            return static_cast<int>(i);
    return -1;
}

bool ObjectRenderPartsInfo::IsPaintedWithMain(const RenderPart& part) const
{
    return std::ranges::any_of(
        paintedWithMain, [&](const Ref<MeshRenderer>& each) { return each && part.Contains(each); });
}

void ObjectRenderPartsInfo::SetMaterialForPart(Material* material, int partIndex)
{
    if (const Part part = GetPartAt(partIndex))
        part->SharedMaterial(material);
}

void ObjectRenderPartsInfo::AddPart(const Part& part)
{
    InitializeIfNotYet();
    if (!part || std::find(parts.begin(), parts.end(), part) != parts.end())
        return;
    // Goes to the end without sorting, so the other parts keep their indices.
    parts.push_back(part);
    PartsChanged.Raise(this);
}

void ObjectRenderPartsInfo::RemovePart(const Part& part)
{
    InitializeIfNotYet();
    // Parts behind it move down by one index; its renderers keep the materials they show.
    if (std::erase(parts, part) > 0)
        PartsChanged.Raise(this);
}

void ObjectRenderPartsInfo::RevertToDefaultMaterials()
{
    for (const Part& part : Parts())
        part->RevertToDefaultMaterials();
}

void ObjectRenderPartsInfo::UpdateDefaultMaterials()
{
    for (const Part& part : Parts())
        part->UpdateDefaultMaterials();
}

void ObjectRenderPartsInfo::LogInfo()
{
    // Parts divides the object if need be, so the loop below can read the field directly.
    Log::Info(this, "{0} parts.", Parts().size());
    for (const Part& part : parts)
        part->LogInfo();
}

}
