// Small components that change what a renderer is painted with.
#include "engine/rendering/Renderer.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Crops the texture of a quad evenly, so that it fills the quad without being stretched.
class QuadTextureAspectRatioFitter : public Component
{
public:
    // The axes of the local scale that stand for the quad's width and height.
    Vector3Axis widthAxis{Vector3Axis::AxisTypes::X}, heightAxis{Vector3Axis::AxisTypes::Y};
    float quadDefaultAspectRatio = 1;   ///< At scale 1.
    std::string materialTextureName;    ///< Empty: the main texture.
    std::string scaleOffsetTextureName; ///< Empty: the same.
    bool useSharedMaterial = false;

    Material* TargetMaterial() const { return MaterialOf(Get<Renderer>(), useSharedMaterial); }
    void Fit()
    {
        Material* material = TargetMaterial();
        Texture* texture = GetTextureFallbackToMain(material, materialTextureName);
        const Vec3 scale = transform->LocalScale();
        // A quad scaled to 4 by 2 with a default of 1 gives 2. A height of 0 gives infinity or
        // NaN, which the next check stops before it reaches the material.
        const float aspect =
            quadDefaultAspectRatio * widthAxis.GetAxisValue(scale) / heightAxis.GetAxisValue(scale);
        if (!texture || !texture->As<Texture2D>() || !IsFinite(aspect))
            return;
        // OnAfterFrame calls this each frame, so the material is written only when the texture or
        // the shape has changed.
        if (texture == lastFitTexture && aspect == lastFitQuadAspectRatio)
            return;
        // How many times wider the quad is than the texture, in proportion; the side that would
        // stick out is cropped. A 2:1 quad with a square texture gives 2 and a tiling of (1, 0.5),
        // the whole width and half the height; a 1:2 quad gives 0.5 and (0.5, 1).
        const float wider = aspect / (texture->Size().x / texture->Size().y);
        const Vec2 tiling = wider > 1 ? Vec2{1, 1 / wider} : Vec2{wider, 1};
        const std::string& name =
            scaleOffsetTextureName.empty() ? materialTextureName : scaleOffsetTextureName;
        SetTextureScaleFallbackToMain(material, name, tiling);
        // Half of what is cut goes to each side, so the middle shows: a tiling of (1, 0.5) gives
        // an offset of (0, 0.25).
        SetTextureOffsetFallbackToMain(material, name, (Vec2::One - tiling) / 2);
        lastFitTexture = texture;
        lastFitQuadAspectRatio = aspect;
    }

    void OnAfterFrame() override { Fit(); }

private:
    Ref<Texture> lastFitTexture;
    float lastFitQuadAspectRatio = 0;

    DESCRIBE(QuadTextureAspectRatioFitter, Component,
        (widthAxis, heightAxis, quadDefaultAspectRatio, materialTextureName, scaleOffsetTextureName,
            useSharedMaterial),
        (Fit))
};

/// Toolbox: Lets scenes write a number that all shaders read.
class ShaderGlobalParamSetter : public Component
{
public:
    std::string paramName;

    // The value belongs to no single material: whoever writes the same name last sets it for all.
    void SetGlobalFloat(float value) { Shader::SetGlobal(paramName, value); }
    void SetGlobalFloat(NumberBehaviour* number) { SetGlobalFloat(NumberBehaviour::Get(number, 0)); }

    DESCRIBE(ShaderGlobalParamSetter, Component, (paramName),
        ((void(float))SetGlobalFloat, (void(NumberBehaviour*))SetGlobalFloat))
};

/// Toolbox: Lets another renderer, found by its name, share the own material of a source.
class TransferMaterialBetweenRenderers : public Component
{
public:
    Ref<Renderer> sourceRenderer;
    Ref<Transform> targetRendererRoot;
    std::string targetRendererName; ///< Empty: the root itself.

    Transform* TargetRendererRoot() const { return targetRendererRoot; }
    void TargetRendererRoot(Transform* value) { targetRendererRoot = value; }
    // Gives the target the very material that the source uses, so later changes to it show on
    // both. Without a source or a root it does nothing; a child or renderer that is not found is
    // only logged.
    void TransferMaterial()
    {
        if (!sourceRenderer || !targetRendererRoot)
            return;
        const Ref<Transform> target = targetRendererName.empty()
            ? targetRendererRoot.Get()
            : FindChildDeep(targetRendererRoot, targetRendererName);
        if (!target)
            Log::Warning(this, "Cannot find child named {0} in {1}", targetRendererName, targetRendererRoot);
        else if (Renderer* renderer = target->Get<Renderer>())
            renderer->SharedMaterial(sourceRenderer->OwnMaterial());
        else
            Log::Warning(this, "Cannot find Renderer on {0}", target);
    }

    DESCRIBE(TransferMaterialBetweenRenderers, Component,
        (sourceRenderer, targetRendererRoot, targetRendererName),
        ((void(Transform*))TargetRendererRoot, TransferMaterial))
};

/// Toolbox: Keeps a colour of one renderer the same as a colour of another.
class MaterialColorSync : public Component
{
public:
    Ref<MeshRenderer> myMeshRenderer;
    std::string myMaterialPropertyName = "_BaseColor";
    Ref<MeshRenderer> targetMeshRenderer;
    std::string targetMaterialPropertyName = "_BaseColor"; ///< Empty: the main colour.
    // Not used when targetMaterial is given. Out of range, no material is found and nothing is
    // synced.
    int targetMaterialIndex = 0;
    bool useTargetSharedMaterial = true;
    Ref<Material> targetMaterial; ///< None: that of the target renderer.

    // Both materials are looked up just once, so a renderer that gets another material later is
    // not followed.
    void OnStart() override
    {
        // The own material, so that the colour does not spread to other renderers that share the
        // original.
        if (myMeshRenderer)
            myMaterial = myMeshRenderer->OwnMaterial();
        if (!targetMeshRenderer || targetMaterial)
            return;
        const auto& materials = useTargetSharedMaterial ? targetMeshRenderer->SharedMaterials()
                                                        : targetMeshRenderer->OwnMaterials();
        if (targetMaterialIndex >= 0 && targetMaterialIndex < std::ssize(materials))
            targetMaterial = materials[targetMaterialIndex];
    }
    void OnFrame() override
    {
        // Copied each frame, so a colour that changes during play is followed.
        if (targetMaterial && myMaterial)
            myMaterial->Color(
                myMaterialPropertyName, GetColorFallbackToMain(targetMaterial, targetMaterialPropertyName));
    }

private:
    Ref<Material> myMaterial;

    DESCRIBE(MaterialColorSync, Component,
        (myMeshRenderer, myMaterialPropertyName, targetMeshRenderer, targetMaterialPropertyName,
            targetMaterialIndex, useTargetSharedMaterial, targetMaterial))
};

}
