/*
 * Turns the progress of a transition into an opacity and shows it through temporary materials.
 * Progress runs through UpdateTransitionProgress to DitherOpacity, which switches every override
 * between own and dithering materials. The overrides are built from the render parts in OnStart or
 * when another set of parts is given, and are undone on destruction.
 */
#pragma once
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/Game.h"

namespace game {

/// Fades a solid object by screen-door transparency. While it is not whole, dithering copies stand in for its
/// materials.
class DitherTransitionWidget : public TransitionWidget
{
public:
    struct DitherMaterialSettings
    {
        // Copied once for each material that is replaced, so the template itself is not written
        // to.
        Ref<Material> materialTemplate;
        std::string opacityPropertyName = "_Opacity";
        // What the copies take over from the object's own materials.
        std::vector<std::string> syncColorNames{"_Color"};
        std::vector<std::string> syncFloatNames;
        std::vector<std::string> syncTextureNames{"_MainTex"};

        void CopyProperties(const Material& source, Material& copy) const;

        DESCRIBE(DitherMaterialSettings, void,
            (materialTemplate, opacityPropertyName, syncColorNames, syncFloatNames, syncTextureNames))
    };
    float opacityIn = 1;
    // Opacity at progress 0, as opacityIn is at progress 1. The blend is not clamped: with the
    // defaults, an overshoot to 1.1 gives 1.1, which still counts as whole.
    float opacityOut = 0;
    DitherMaterialSettings ditherMaterialSettings;
    Ref<ObjectRenderPartsInfo> renderPartsInfo;

    ObjectRenderPartsInfo* RenderPartsInfo() const { return renderPartsInfo; }
    void RenderPartsInfo(ObjectRenderPartsInfo* value);
    float DitherOpacity() const { return ditherOpacity; }
    void DitherOpacity(float value);

    void SaveStateProperties(bool) override {}

    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override { ClearOverrides(); }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        DitherOpacity(LerpUnclamped(opacityOut, opacityIn, progress));
    }

private:
    // Remembers which material a copy stands for, so that changes can be carried over every frame.
    struct DitherMaterialOverride
    {
        Ref<Material> sourceMaterial, ditherMaterial;
    };
    struct DitherRenderPartOverride
    {
        ObjectRenderPartsInfo::Part renderPart;
        // True from the swap until the way back. It keeps either step from running twice in a row.
        bool useDitherMaterials = false;
        std::vector<DitherMaterialOverride> materialOverrides = {};
        // Filled only while the copies are in use; handed back to the part afterwards.
        RenderPart::Materials backupSharedMaterials = {};

        void UseDitherMaterials(const DitherMaterialSettings& settings);
        void UseOwnMaterials();
    };

    void RebuildOverrides();
    void ClearOverrides();

    float ditherOpacity = 1;
    std::vector<DitherRenderPartOverride> ditherRenderPartOverrides;

    DESCRIBE(DitherTransitionWidget, TransitionWidget,
        (opacityIn, opacityOut, ditherMaterialSettings, renderPartsInfo),
        ((void(ObjectRenderPartsInfo*))RenderPartsInfo, (void(float))DitherOpacity))
};

}
