/*
 * OnBeforeDrawn decides whether an earlier picture will still do. If not, it sets up a camera kept
 * for this viewer, draws into a square texture and hands that to the renderer's materials. One
 * texture serves all viewers, so a change of viewer forces a new picture. The texture is bound
 * after the drawing, on each pass, since a change of size replaces it.
 */
#include "game/common/graphics/MirrorReflection.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Rendering.h"
#include "engine/system/Clock.h"

namespace game {

// Taken out of the mask of each mirrored camera, whatever m_ReflectLayers says.
static constexpr uint32_t seeThroughLayer = 1 << 4;

static void CopyModes(const Camera& from, Camera& to)
{
    to.clear = from.clear;
    to.background = from.background;
    to.sky = from.sky;
    to.nearPlane = from.nearPlane;
    to.farPlane = from.farPlane;
    to.isOrthographic = from.isOrthographic;
    to.orthographicSize = from.orthographicSize;
    to.fieldOfView = from.fieldOfView;
    to.aspect = from.Aspect();
}

void MirrorReflection::OnBeforeDrawn(Camera* viewer)
{
    // Drawing the mirrored camera can lead back here for another mirror, and two that face each
    // other would never end.
    if (isInsideRendering)
        return;
    // What somebody else saw in it, or he himself some time ago, would look wrong, and blank what was never
    // drawn, as nobody looked.
    const bool isWatched = Rendering::isScreenWatched || Rendering::IsCaptureWaiting();
    const bool wasDrawn = std::exchange(wasWatched, isWatched) || !isWatched;
    const bool isUpToDate =
        reflectionTexture && wasDrawn && shownTo == viewer && Time::FrameCount() <= shownInFrame + 1;
    shownTo = viewer;
    shownInFrame = Time::FrameCount();
    // With skipFrames at 2, one frame in three is drawn: after a drawing the count goes 0, 1, 2,
    // and 2 < 2 fails. A picture that is out of date is redrawn at once, whatever the count.
    if (isUpToDate && skippedFrames++ < skipFrames)
        return;
    skippedFrames = 0;
    Renderer* renderer = Get<Renderer>();
    if (!Enabled() || !renderer || !renderer->Enabled() || !renderer->SharedMaterial() || !viewer)
        return;
    // Lowers the flag on every way out; left up, it would stop all mirrors, as they share it.
    struct Guard
    {
        Guard() { isInsideRendering = true; }
        ~Guard() { isInsideRendering = false; }
    } guard;
    RenderStarted.Raise(this);

    Camera& mirrored = ReflectionCameraFor(*viewer);
    CopyModes(*viewer, mirrored);
    mirrored.useOcclusionCulling = !ignoreOcclusionCulling;
    mirrored.cullingMask = {m_ReflectLayers.bits & ~seeThroughLayer};
    mirrored.target = ReflectionTexture();
    PlaceBehindGlass(mirrored, *viewer);
    RenderCheaply(mirrored);
    for (Material* material : copyMaterial ? renderer->OwnMaterials() : renderer->SharedMaterials())
        if (material && material->HasProperty(reflectionPropertyName))
            material->Texture(reflectionPropertyName, reflectionTexture);
    RenderEnded.Raise(this);
}

void MirrorReflection::OnDisable()
{
    DestroyNow(reflectionTexture);
    for (const auto& [viewer, mirrored] : std::exchange(reflectionCameras, {}))
        if (mirrored)
            Destroy(mirrored->object);
}

RenderTexture* MirrorReflection::ReflectionTexture()
{
    const int size = std::max(m_TextureSize, 1);
    if (!reflectionTexture || reflectionTexture->Width() != size) {
        DestroyNow(reflectionTexture);
        reflectionTexture = RenderTexture::Make(size, size);
        reflectionTexture->Name(Strings::Format("__MirrorReflection{0}", Id()));
    }
    return reflectionTexture;
}

Camera& MirrorReflection::ReflectionCameraFor(Camera& viewer)
{
    for (const auto& [known, mirrored] : reflectionCameras)
        if (known == &viewer && mirrored)
            return *mirrored;
    Camera* made = reflectionCameraTemplate ? Instantiate(reflectionCameraTemplate)
                                            : SceneObject::Make("")->Add<Camera>();
    // It draws only when RenderCheaply calls it, so it is switched off before its object, which
    // may come from an inactive template, is activated.
    made->Enabled(false);
    made->Name(Strings::Format("Mirror Refl Camera id{0} for {1}", Id(), viewer.Id()));
    made->object->Active(true);
    reflectionCameras.emplace_back(&viewer, made);
    return *made;
}

void MirrorReflection::PlaceBehindGlass(Camera& mirrored, const Camera& viewer) const
{
    // The plane lies m_ClipPlaneOffset in front of the glass. For glass at height 0 that faces up
    // and an offset of 0.07, an eye at height 2 is mirrored to 2 * 0.07 - 2 = -1.86.
    const Vec3 normal = transform->Up(), point = transform->Position() + normal * m_ClipPlaneOffset;
    const Affine reflection = MirrorAt(Plane::Through(point, normal));
    const Affine view = viewer.WorldToCamera() * reflection;
    const Vec3 angles = viewer.transform->Eulers();
    mirrored.transform->PositionAndRotation(
        reflection.Point(viewer.transform->Position()), Quat::Euler(0, angles.y, angles.z));
    mirrored.WorldToCamera(view);
    // The near plane is laid into the mirror plane, else things between the mirrored camera and
    // the glass would cover the picture.
    mirrored.Projection(
        viewer.ObliqueProjection(Plane::Through(view.Point(point), view.Vector(normal).Normalized())));
}

void MirrorReflection::RenderCheaply(Camera& mirrored) const
{
    // These settings are not the mirror's own, so they are put back after the drawing. Shadows can
    // only be switched off here: if they are off already, they stay off.
    const int lamps = Quality::LampsPerRenderer();
    const bool shadows = Quality::Shadows();
    Quality::LampsPerRenderer(m_DisablePixelLights ? 0 : lamps);
    Quality::Shadows(shadows && !disableShadows);
    mirrored.Render();
    Quality::LampsPerRenderer(lamps);
    Quality::Shadows(shadows);
}

}
