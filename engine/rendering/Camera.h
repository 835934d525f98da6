#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Matrix4.h"
#include "engine/rendering/Material.h"
#include "engine/types/Event.h"

namespace engine {

enum class CameraClear
{
    Sky,
    Color,
    DepthOnly,
    Nothing
};
DESCRIBE_ENUM(CameraClear, Sky, Color, DepthOnly, Nothing)

enum class Antialiasing
{
    None,
    Fxaa,
    Smaa,
    Taa
};
DESCRIBE_ENUM(Antialiasing, None, Fxaa, Smaa, Taa)

enum class AntialiasingQuality
{
    Low,
    Medium,
    High
};
DESCRIBE_ENUM(AntialiasingQuality, Low, Medium, High)

/// What lies in its frustum goes to the screen or into a texture. It looks along its own Z.
class Camera : public Component
{
public:
    static constexpr bool isBehaviour = false;

    int order = 0; ///< Later cameras draw over earlier ones.
    CameraClear clear = CameraClear::Sky;
    Color background{0.19f, 0.3f, 0.47f, 0};
    float fieldOfView = 60; ///< Degrees from the lower to the upper edge.
    float nearPlane = 0.1f, farPlane = 1000;
    bool isOrthographic = false;
    float orthographicSize = 5; ///< Half the height of what it sees.
    LayerMask cullingMask{~0u};
    std::vector<float> layerDistances; ///< How far it sees the things of each layer; 0 or none: all the way.
    Rect viewport{0, 0, 1, 1};         ///< Its part of the picture.
    float aspect = 0;                  ///< Width to height; 0: that of its pixels.
    Ref<Material> sky;                 ///< In place of the scene's.
    Ref<RenderTexture> target;
    std::vector<Ref<Camera>> overlays; ///< Drawn right after this one, in this order.

    /// Above the lowest level of quality one filter smooths the edges on the screen, whichever kind is named.
    Antialiasing antialiasing = Antialiasing::Fxaa;

    // Wishes that are kept for whoever asks. Depth is always at hand, and there is no occlusion culling.
    enum DepthTextures
    {
        Depth = 1,
        DepthNormals = 2
    };
    AntialiasingQuality antialiasingQuality = AntialiasingQuality::High;
    int depthTextures = 0; ///< Flags.
    int rendererIndex = 0;
    bool useOcclusionCulling = true;

    int Order() const { return order; }
    void Order(int value) { order = value; }
    CameraClear Clear() const { return clear; }
    void Clear(CameraClear value) { clear = value; }
    Color Background() const { return background; }
    void Background(Color value) { background = value; }
    float FieldOfView() const { return fieldOfView; }
    void FieldOfView(float value);
    float NearPlane() const { return nearPlane; }
    void NearPlane(float value);
    float FarPlane() const { return farPlane; }
    void FarPlane(float value);
    bool IsOrthographic() const { return isOrthographic; }
    void IsOrthographic(bool value) { isOrthographic = value; }
    float OrthographicSize() const { return orthographicSize; }
    void OrthographicSize(float value);
    LayerMask CullingMask() const { return cullingMask; }
    void CullingMask(LayerMask value) { cullingMask = value; }
    Rect Viewport() const { return viewport; }
    void Viewport(Rect value) { viewport = value; }
    float Aspect() const;
    void Aspect(float value);
    Material* Sky() const { return sky; }
    void Sky(Material* value) { sky = value; }
    RenderTexture* Target() const { return target; }
    void Target(RenderTexture* value) { target = value; }

    /// The first enabled one on an active object tagged "Main Camera", or none.
    static Camera* Main();
    /// The enabled ones on active objects, in the order in which they draw.
    static const std::vector<Camera*>& All();

    /// Before any camera chooses what it draws, so things can still move for it, and after it drew.
    static inline Event<Camera*> BeforeDrawing, AfterDrawing;

    /// Draws what it sees once, now, also while it is disabled.
    void Render();

    // What its pictures are drawn with. Written ones hold, in place of its transform and of what it sees at
    // which width, until they are reset.
    /// The view matrix: into its own space, where it looks along Z. One that mirrors makes mirrored pictures.
    Affine WorldToCamera() const;
    void WorldToCamera(const Affine& value);
    void ResetWorldToCamera() { ownView.reset(); }
    /// The projection matrix: from there into clip space, whose sides are at -1 and 1.
    Matrix4 Projection() const;
    void Projection(const Matrix4& value);
    void ResetProjection() { ownProjection.reset(); }
    /// The same, but what lies behind a plane of its own space isn't drawn, such as all that is behind a
    /// mirror.
    Matrix4 ObliqueProjection(const Plane& cut) const;

    /// Its part of the picture in pixels, from the lower left.
    Rect PixelRect() const;
    int PixelWidth() const { return static_cast<int>(PixelRect().width); }
    int PixelHeight() const { return static_cast<int>(PixelRect().height); }

    // Viewport points run from 0 to 1, screen points in pixels, both from the lower left; z is the depth
    // along the view, negative behind the camera.
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const { return ViewportToScreen(WorldToViewport(point)); }
    Vec3 ScreenToWorld(Vec3 point) const { return ViewportToWorld(ScreenToViewport(point)); }
    Vec3 ViewportToScreen(Vec3 point) const;
    Vec3 ScreenToViewport(Vec3 point) const;
    Vec3 WorldToLocal(Vec3 point) const;
    Vec3 LocalToWorld(Vec3 point) const;
    /// From the near plane on.
    Ray ViewportRay(Vec2 point) const;
    Ray ScreenRay(Vec2 point) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct View;
    Vec2 HalfSizeAt(float depth) const;

    std::optional<Affine> ownView;
    std::optional<Matrix4> ownProjection;

    DESCRIBE(Camera, Component,
        (order, clear, background, fieldOfView, nearPlane, farPlane, isOrthographic, orthographicSize,
            cullingMask, layerDistances, viewport, aspect, sky, target, overlays, antialiasing,
            antialiasingQuality, depthTextures, rendererIndex, useOcclusionCulling),
        ((void(int))Order, (void(CameraClear))Clear, (void(Color))Background, (void(float))FieldOfView,
            (void(float))NearPlane, (void(float))FarPlane, (void(bool))IsOrthographic,
            (void(float))OrthographicSize, (void(LayerMask))CullingMask, (void(Rect))Viewport,
            (void(float))Aspect, (void(Material*))Sky, (void(RenderTexture*))Target, Render))
};

}
