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

static bool CheckPartsFilter(const RenderPart& part, MaterialHashtag::PartsFilter filter)
{
    const Material* material = part.SharedMaterial();
    switch (filter) {
    case MaterialHashtag::PartsFilter::None:
        return true;
    case MaterialHashtag::PartsFilter::HasTexture:
        return HasTexture(material);
    case MaterialHashtag::PartsFilter::HasNoTexture:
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

/// A painted lamp glows in its paint, and lights the room as before.
static Color Tinted(Color old, Color paint)
{
    const Hsv hue = ToHsv(paint);
    return FromHsv({hue.h, hue.s, ToHsv(old).v}).WithAlpha(old.a);
}

Material* MaterialHashtagFunc::MaterialCreator::Create(
    const Material& sourceMaterial, const Material& destMaterial) const
{
    Material* result = DoCreate(sourceMaterial, destMaterial);
    for (const auto* keywords : {&sourceMaterial.Keywords(), &keywordsToEnable})
        for (const std::string& keyword : *keywords)
            result->EnableKeyword(keyword);
    return result;
}

Material* MaterialHashtagFunc::ComplexCreator::DoCreate(const Material& source, const Material& dest) const
{
    Material* result = Copy(&source);
    for (const std::string& name : useNotNullTextureNames)
        if (!source.Texture(name) && dest.Texture(name))
            result->Texture(name, dest.Texture(name));
    for (const std::string& name : replacedColorNames)
        result->Color(name, dest.Color(name));
    for (const std::string& name : tintedColorNames)
        result->Color(name, Tinted(source.Color(name), dest.Color()));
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
    if (GetEmissionTexture(&dest)) {
        SetEmissionTexture(result, GetEmissionTexture(&dest));
        SetEmissionColor(result, GetEmissionColor(&dest));
    }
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
    if (!renderParts || (IsDestroying() && IsReplaced()))
        return;
    renderParts->RevertToDefaultMaterials();
    for (const auto& occurrence : GetApplicableHashtagInstances())
        Apply(*occurrence, renderParts->Parts());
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

void MaterialHashtagFunc::Apply(
    const HashtagInstance& occurrence, const std::vector<std::shared_ptr<RenderPart>>& parts)
{
    auto& hashtag = static_cast<MaterialHashtag&>(*occurrence.Hashtag());
    std::vector<std::shared_ptr<RenderPart>> candidates = parts;
    std::erase_if(
        candidates, [&](const auto& part) { return !CheckPartsFilter(*part, hashtag.partsFilter); });
    if (hashtag.targetType == MaterialHashtag::TargetType::All) {
        for (const auto& part : candidates)
            ChangeMaterialForRenderPart(hashtag, *part);
        return;
    }
    if (candidates.empty() && hashtag.fallbackToAllPartsIfFilterResultEmpty)
        candidates = parts;
    int index;
    const bool isChosen = MaterialHashtag::TryLoadOverridePartIndex(occurrence.Data().get(), index);
    if (!isChosen)
        index = hashtag.partIndex;
    if (index < 0)
        index += int(candidates.size());
    if (index < 0 || index >= std::ssize(candidates))
        return;
    const std::string stuff = StuffOf(*candidates[index]);
    for (const auto& part : candidates)
        if (part == candidates[index] ||
            (hashtag.withItsLike && !isChosen && !stuff.empty() && StuffOf(*part) == stuff))
            ChangeMaterialForRenderPart(hashtag, *part);
}

void MaterialHashtagFunc::ChangeMaterialForRenderPart(MaterialHashtag& hashtag, RenderPart& part)
{
    Material *source = part.SharedMaterial(), *material = hashtag.Material();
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
    if (!material || !HasTexture(source))
        return material;
    Ref<Material>& made = smartReplaceMaterialDict[source->Name() + material->Name()];
    if (!made)
        made = smartReplaceMaterialCreator.Create(*source, *material);
    return made;
}

}
