/*
 * Repaints a prop from its default materials whenever its hashtags or its render parts change.
 * UpdateMaterials takes the applicable occurrences in order: PartsFor picks the parts, then
 * ChangeMaterialForRenderPart puts the hashtag's material on them, as it is or blended with theirs
 * by a creator, so each occurrence works on what the one before left. Those that made no visible
 * difference are gathered in unseen, from which Shows answers until the next repaint.
 */
#include "game/hashtags/looks/MaterialHashtagFunc.h"
#include "framework/wiring/Materials.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/ToyMaterialFactory.h"
#include "game/hashtags/looks/LightHashtagFunc.h"

namespace game {

static bool HasTexture(const Material* material)
{
    return material && (material->MainTexture() || GetEmissionTexture(material));
}

// A part without a material passes only None.
static bool CheckPartsFilter(const RenderPart& part, MaterialHashtag::PartsFilter filter)
{
    const Material* material = part.SharedMaterial();
    switch (filter) {
    case MaterialHashtag::PartsFilter::None:
        return true;
    case MaterialHashtag::PartsFilter::HasTexture:
        return HasTexture(material);
    case MaterialHashtag::PartsFilter::HasNoTexture:
        // Only the main picture counts here, so a part with nothing but an emission picture passes
        // both this filter and HasTexture.
        return material && !material->MainTexture();
    case MaterialHashtag::PartsFilter::HasNoEmissionTexture:
        return material && !GetEmissionTexture(material);
    }
    return false;
}

/// Whatever is wood has a picture of that name.
static std::string StuffOf(const RenderPart& part)
{
    const Texture* picture = part.SharedMaterial() ? part.SharedMaterial()->MainTexture() : nullptr;
    return picture ? picture->Name() : std::string();
}

static bool LookAlike(const Material* a, const Material* b)
{
    constexpr float tolerance = 0.1f; // An apple is as good as red.
    const auto areAlike = [](Color one, Color other) {
        // The channel that differs most decides, and alpha is ignored: (0.8, 0.1, 0.1) and (0.75,
        // 0.15, 0.1) are 0.05 apart and alike, while a green of 0.3 in the second would make them
        // differ.
        return std::max({std::abs(one.r - other.r), std::abs(one.g - other.g), std::abs(one.b - other.b)}) <
            tolerance;
    };
    // Two missing materials are alike; a missing one and a real one aren't.
    if (!a || !b || a == b)
        return a == b;
    // A property that both lack counts as the same, and one that only one has as different. Values
    // must match exactly, without the tolerance for colours.
    const auto isSame = [&](const char* name, auto valueOf) {
        return a->HasProperty(name) == b->HasProperty(name) &&
            (!a->HasProperty(name) || valueOf(*a, name) == valueOf(*b, name));
    };
    const auto texture = [](const Material& material, const char* name) { return material.Texture(name); };
    const auto number = [](const Material& material, const char* name) { return material.Float(name); };
    return areAlike(a->Color(), b->Color()) && areAlike(GetEmissionColor(a), GetEmissionColor(b)) &&
        isSame("_MainTex", texture) && isSame("_EmissionMap", texture) && isSame("_StickerMap", texture) &&
        isSame("_Shininess", number) && isSame("_Metallic", number);
}

/// A painted lamp glows in its paint, and lights the room as before.
static Color Tinted(Color old, Color paint)
{
    const Hsv hue = ToHsv(paint);
    // Only the brightness and alpha of the old colour survive: grey (0.5, 0.5, 0.5) under pure red
    // gives (0.5, 0, 0), and black stays black under any paint.
    return FromHsv({hue.h, hue.s, ToHsv(old).v}).WithAlpha(old.a);
}

Material* MaterialHashtagFunc::MaterialCreator::Create(
    const Material& sourceMaterial, const Material& destMaterial) const
{
    Material* result = DoCreate(sourceMaterial, destMaterial);
    // Comes after DoCreate, so the source's keywords and the configured ones end up on whatever
    // was done there. Keywords of the destination aren't carried over.
    for (const auto* keywords : {&sourceMaterial.Keywords(), &keywordsToEnable})
        for (const std::string& keyword : *keywords)
            result->EnableKeyword(keyword);
    return result;
}

Material* MaterialHashtagFunc::ComplexCreator::DoCreate(const Material& source, const Material& dest) const
{
    // Works on a copy, because other parts may share the source. A name in several lists gets the
    // value of the last loop that handles it.
    Material* result = Copy(&source);
    for (const std::string& name : useNotNullTextureNames)
        if (!source.Texture(name) && dest.Texture(name))
            result->Texture(name, dest.Texture(name));
    for (const std::string& name : replacedColorNames)
        result->Color(name, dest.Color(name));
    // Reads the old colour from the source, not from the result, so an earlier replacement doesn't
    // alter its brightness.
    for (const std::string& name : tintedColorNames)
        result->Color(name, Tinted(source.Color(name), dest.Color()));
    // Unlike the first loop this also takes over a missing texture, which removes the source's.
    for (const std::string& name : replacedTextureNames)
        result->Texture(name, dest.Texture(name));
    for (const std::string& name : replacedFloatNames)
        result->Float(name, dest.Float(name));
    return result;
}

Material* MaterialHashtagFunc::SetTextureMaterialCreator::DoCreate(
    const Material& source, const Material& dest) const
{
    Material* result = Copy(&source);
    if (dest.MainTexture())
        result->MainTexture(dest.MainTexture());
    // Glow colour and picture go together; a destination that glows without a picture leaves the
    // source's glow alone.
    if (GetEmissionTexture(&dest)) {
        SetEmissionTexture(result, GetEmissionTexture(&dest));
        SetEmissionColor(result, GetEmissionColor(&dest));
    }
    // Without a picture in the destination the source keeps its own tiling.
    if (HasTexture(&dest)) {
        result->MainTextureOffset(dest.MainTextureOffset());
        result->MainTextureScale(dest.MainTextureScale());
    }
    if (Texture* sticker = dest.Texture("_StickerMap"))
        ToyMaterialFactory::SetupStickerTexture(result, sticker, dest.Float("_StickerTiling"));
    return result;
}

ObjectRenderPartsInfo* MaterialHashtagFunc::MyRenderPartsInfo() const
{
    return MyEntity() ? MyEntity()->RenderPartsInfo() : nullptr;
}

void MaterialHashtagFunc::UpdateMaterials()
{
    ObjectRenderPartsInfo* renderParts = MyRenderPartsInfo();
    // A function that goes because it was replaced leaves the parts alone, while one that goes
    // otherwise still gets to the revert below. Having render parts also means that MyEntity() is
    // set, on which the end of this method relies.
    if (!renderParts || (IsDestroying() && IsReplaced()))
        return;
    // Without this, each repaint would blend with the result of the last one, and added coats
    // would pile up.
    renderParts->RevertToDefaultMaterials();
    unseen.clear();
    for (const auto& occurrence : GetApplicableHashtagInstances()) {
        bool isSeen = false;
        // Picked anew for each occurrence, so filters see the paint so far: a picture set by one
        // hashtag lets the part pass HasTexture for the next.
        for (const auto& part : PartsFor(*occurrence)) {
            const std::vector<Ref<Material>> before = part->SharedMaterials();
            ChangeMaterialForRenderPart(static_cast<MaterialHashtag&>(*occurrence->Hashtag()), *part);
            // One changed part is enough. A different number of materials counts even where the
            // first looks the same, and an occurrence without parts ends up unseen.
            isSeen |= part->SharedMaterials().size() != before.size() ||
                (!before.empty() && !LookAlike(before.front(), part->SharedMaterial()));
        }
        if (!isSeen)
            unseen.push_back(occurrence.get());
    }
    // A lamp's glow went with the old paint.
    if (auto* light = MyEntity()->TryGetHashtagFunction<LightHashtagFunc>())
        light->StartUpdateLight();
}

void MaterialHashtagFunc::LogRenderParts()
{
    if (ObjectRenderPartsInfo* renderParts = MyRenderPartsInfo())
        renderParts->LogInfo();
}

void MaterialHashtagFunc::OnEnable()
{
    HashtagFunction::OnEnable();
    // Remembered so that OnDisable unsubscribes from this same object, whatever
    // MyRenderPartsInfo() returns by then.
    if ((watchedParts = MyRenderPartsInfo()))
        watchedParts->PartsChanged.Add(this, &MaterialHashtagFunc::HandleMyRenderPartsChanged);
}

void MaterialHashtagFunc::OnDisable()
{
    HashtagFunction::OnDisable();
    if (watchedParts)
        watchedParts->PartsChanged.Remove(this, &MaterialHashtagFunc::HandleMyRenderPartsChanged);
}

void MaterialHashtagFunc::HandleMyRenderPartsChanged(ObjectRenderPartsInfo*)
{
    if (HasStarted() && !IsDestroying())
        UpdateMaterials();
}

bool MaterialHashtagFunc::Shows(const HashtagInstance& occurrence) const
{
    // Compares addresses only and never follows the stored pointers. An occurrence that no repaint
    // has handled counts as showing.
    return std::ranges::count(unseen, &occurrence) == 0;
}

MaterialHashtagFunc::Parts MaterialHashtagFunc::PartsFor(const HashtagInstance& occurrence) const
{
    const auto& hashtag = static_cast<MaterialHashtag&>(*occurrence.Hashtag());
    // Needs render parts to exist, which UpdateMaterials has checked before it calls this.
    const Parts& parts = MyRenderPartsInfo()->Parts();
    Parts candidates = parts;
    std::erase_if(
        candidates, [&](const auto& part) { return !CheckPartsFilter(*part, hashtag.partsFilter); });
    // Returns before the fallback, so a filter that nothing passes means no parts here.
    if (hashtag.targetType == MaterialHashtag::TargetType::All)
        return candidates;
    if (candidates.empty() && hashtag.fallbackToAllPartsIfFilterResultEmpty)
        candidates = parts;
    int index;
    // A saved choice replaces partIndex but counts in the same filtered list.
    const bool isChosen = MaterialHashtag::TryLoadOverridePartIndex(occurrence.Data().get(), index);
    if (!isChosen)
        index = hashtag.partIndex;
    // With 4 candidates -1 becomes 3 and -4 becomes 0, while -5 becomes -1 and so picks no part.
    if (index < 0)
        index += int(candidates.size());
    if (index < 0 || index >= std::ssize(candidates))
        return {};
    // A copy of the pointer, not a reference, as the erasing below moves the elements of
    // candidates.
    const std::shared_ptr<RenderPart> chosen = candidates[index];
    if (!hashtag.withItsLike || isChosen)
        return {chosen};
    const std::string stuff = StuffOf(*chosen);
    std::erase_if(candidates, [&](const auto& part) {
        // Parts without a picture never match by stuff. If the chosen part is the prop's first,
        // those painted with the main one come along too.
        const bool isAlike = (!stuff.empty() && StuffOf(*part) == stuff) ||
            (chosen == parts.front() && MyRenderPartsInfo()->IsPaintedWithMain(*part));
        return part != chosen && !isAlike;
    });
    return candidates;
}

void MaterialHashtagFunc::ChangeMaterialForRenderPart(MaterialHashtag& hashtag, RenderPart& part)
{
    Material *source = part.SharedMaterial(), *material = hashtag.Material();
    // Without a material from the hashtag the part stays as it is; without one on the part there
    // is nothing to blend, so the hashtag's goes on directly.
    const auto blend = [&](const MaterialCreator& creator) {
        if (material)
            part.SharedMaterial(source ? creator.Create(*source, *material) : material);
    };
    switch (hashtag.changeMethod) {
    case MaterialHashtag::ChangeMethod::Replace:
        return part.SharedMaterial(material);
    case MaterialHashtag::ChangeMethod::SmartReplace:
        return part.SharedMaterial(SmartReplacement(source, material));
    case MaterialHashtag::ChangeMethod::SetTextures:
        return blend(setTextureMaterialCreator);
    case MaterialHashtag::ChangeMethod::SetMaterialType:
        return blend(setMaterialTypeMaterialCreator);
    case MaterialHashtag::ChangeMethod::SetColor:
        return blend(setColorMaterialCreator);
    case MaterialHashtag::ChangeMethod::Add:
        return part.AddMaterial(material, true);
    }
}

Material* MaterialHashtagFunc::SmartReplacement(Material* source, Material* material)
{
    // With no pictures to keep, the hashtag's own material is used and no copy is made.
    if (!material || !HasTexture(source))
        return material;
    // Blends are kept under both names joined, "Wood" and "Red" giving "WoodRed", so later
    // repaints use them again instead of making new ones. This is a reference into the map, so
    // assigning to it stores the blend.
    Ref<Material>& made = smartReplaceMaterialDict[source->Name() + material->Name()];
    if (!made)
        made = smartReplaceMaterialCreator.Create(*source, *material);
    return made;
}

}
