#pragma once
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Sight.h"
#include "game/Game.h"

namespace game {

/// Makes a flat renderer a planar mirror: before a camera draws it, a second one behind the glass draws what
/// is seen in it. The glass faces along its object's up axis.
class MirrorReflection : public Component, public SightHandler
{
public:
    std::string reflectionPropertyName = "_ReflectionTex";
    bool copyMaterial = true; ///< Else all who share its materials show this reflection.
    // What keeps the second picture cheap.
    bool disableShadows = true;
    bool ignoreOcclusionCulling = true;
    bool m_DisablePixelLights = true;
    int skipFrames = 0;
    int m_TextureSize = 256;
    float m_ClipPlaneOffset = 0.07f;
    LayerMask m_ReflectLayers{~0u};
    Ref<Camera> reflectionCameraTemplate;

    Event<MirrorReflection*> RenderStarted, RenderEnded;

    int TextureSize() const { return m_TextureSize; }
    void TextureSize(int value) { m_TextureSize = value; }
    void SwitchSkipFrames() { skipFrames = skipFrames < 1; }

    void OnBeforeDrawn(Camera* viewer) override;
    void OnDisable() override;

private:
    RenderTexture* ReflectionTexture();
    Camera& ReflectionCameraFor(Camera& viewer);
    void PlaceBehindGlass(Camera& mirrored, const Camera& viewer) const;
    void RenderCheaply(Camera& mirrored) const;

    static inline bool isInsideRendering = false; ///< A mirror that is seen in a mirror keeps its picture.
    std::vector<std::pair<Ref<Camera>, Ref<Camera>>> reflectionCameras; ///< Who looks, and who draws for it.
    Ref<RenderTexture> reflectionTexture;
    int skippedFrames = 0;
    Ref<Camera> shownTo;
    int shownInFrame = 0;
    bool wasWatched = false;

    DESCRIBE(MirrorReflection, Component,
        (reflectionPropertyName, copyMaterial, disableShadows, ignoreOcclusionCulling, m_DisablePixelLights,
            skipFrames, m_TextureSize, m_ClipPlaneOffset, m_ReflectLayers, reflectionCameraTemplate),
        ((void(int))TextureSize, SwitchSkipFrames))
};

}
