#pragma once
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/looks/MaterialHashtag.h"

namespace game {

/// Paints a prop: all its material hashtags in their order, each over the one before.
class MaterialHashtagFunc : public HashtagFuncForType<MaterialHashtag>
{
public:
    /// Makes a new material of a part's own (the source) and a hashtag's.
    class MaterialCreator
    {
    public:
        std::vector<std::string> keywordsToEnable;

        virtual ~MaterialCreator() = default;
        Material* Create(const Material& sourceMaterial, const Material& destMaterial) const;

        DESCRIBE(MaterialCreator, void, (keywordsToEnable))

    protected:
        virtual Material* DoCreate(const Material& sourceMaterial, const Material& destMaterial) const = 0;
    };

    /// Takes the properties that it names from the hashtag's material.
    class ComplexCreator : public MaterialCreator
    {
    public:
        std::vector<std::string> useNotNullTextureNames; ///< Only where the part has no such texture.
        std::vector<std::string> replacedColorNames, replacedTextureNames, replacedFloatNames;
        std::vector<std::string> tintedColorNames; ///< Take its main colour, as bright as they are.

        DESCRIBE(ComplexCreator, MaterialCreator,
            (useNotNullTextureNames, replacedColorNames, replacedTextureNames, replacedFloatNames,
                tintedColorNames))

    protected:
        Material* DoCreate(const Material& sourceMaterial, const Material& destMaterial) const override;
    };

    /// Takes whichever pictures the hashtag's material has.
    class SetTextureMaterialCreator : public MaterialCreator
    {
    public:
        DESCRIBE(SetTextureMaterialCreator, MaterialCreator, ())

    protected:
        Material* DoCreate(const Material& sourceMaterial, const Material& destMaterial) const override;
    };

    ComplexCreator smartReplaceMaterialCreator;
    SetTextureMaterialCreator setTextureMaterialCreator;
    ComplexCreator setMaterialTypeMaterialCreator;
    ComplexCreator setColorMaterialCreator;

    ObjectRenderPartsInfo* MyRenderPartsInfo() const;
    void UpdateMaterials();
    /// Not a second coat of the same, nor red on what is red by itself.
    bool Shows(const HashtagInstance& occurrence) const;
    void LogRenderParts();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnFunctionInfoChanged() override { UpdateMaterials(); }
    void HandleMyRenderPartsChanged(ObjectRenderPartsInfo*);
    using Parts = std::vector<std::shared_ptr<RenderPart>>;

    Parts PartsFor(const HashtagInstance& occurrence) const;
    void ChangeMaterialForRenderPart(MaterialHashtag& hashtag, RenderPart& part);
    Material* SmartReplacement(Material* source, Material* material);

    Ref<ObjectRenderPartsInfo> watchedParts;
    std::map<std::string, Ref<Material>> smartReplaceMaterialDict;
    std::vector<const HashtagInstance*> unseen;

    DESCRIBE(MaterialHashtagFunc, HashtagFuncForType<MaterialHashtag>,
        (smartReplaceMaterialCreator, setTextureMaterialCreator, setMaterialTypeMaterialCreator,
            setColorMaterialCreator),
        (UpdateMaterials, LogRenderParts))
};

}
