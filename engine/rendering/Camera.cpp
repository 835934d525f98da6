/*
 * Keeps the list of enabled cameras and turns a camera's settings into projections, pixel areas
 * and rays. OnEnable and OnDisable fill the list, which All sorts only when its order is off.
 * Points go from the world through the camera's own space and the viewport to the screen, or back:
 * HalfSizeAt scales the viewport step, PixelRect the screen step. These conversions read the
 * transform and lens settings, not ownView or ownProjection.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/View.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"

namespace engine {

static std::vector<Camera*> cameras;
static ResetAtStart reset{[] {
    Camera::BeforeDrawing.Clear();
    Camera::AfterDrawing.Clear();
}};

void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

const std::vector<Camera*>& Camera::All()
{
    auto isBefore = [](const Camera* a, const Camera* b) {
        return a->order != b->order ? a->order < b->order : a->Id() < b->Id();
    };
    // Ids break ties, as std::sort may swap equal cameras. Callers get the live list, so enabling
    // or disabling a camera while looping over it breaks the loop.
    if (!std::is_sorted(cameras.begin(), cameras.end(), isBefore))
        std::sort(cameras.begin(), cameras.end(), isBefore);
    return cameras;
}

Camera* Camera::Main()
{
    Camera* main = nullptr;
    // The list may be unsorted here, so the lowest id is sought among all; without a tagged camera
    // the result is null.
    for (Camera* camera : cameras)
        if ((!main || camera->Id() < main->Id()) && camera->object->HasTag("Main Camera"))
            main = camera;
    return main;
}

void Camera::FieldOfView(float value)
{
    // Towards 180 degrees the tangent in HalfSizeAt would grow without bound.
    if (IsGood(value, this, "the field of view"))
        fieldOfView = Clamp(value, 0.01f, 179);
}

void Camera::NearPlane(float value)
{
    if (IsGood(value, this, "the near plane"))
        nearPlane = value;
}

void Camera::FarPlane(float value)
{
    if (IsGood(value, this, "the far plane"))
        farPlane = value;
}

void Camera::OrthographicSize(float value)
{
    if (IsGood(value, this, "the size"))
        orthographicSize = value;
}

void Camera::Aspect(float value)
{
    if (IsGood(value, this, "the aspect"))
        aspect = value;
}

float Camera::Aspect() const
{
    if (aspect > 0)
        return aspect;
    const Rect pixels = PixelRect();
    return pixels.height > 0 && pixels.width > 0 ? pixels.width / pixels.height : 1;
}

void Camera::Render() { Drawing::DrawNow(*this); }

Affine Camera::WorldToCamera() const { return View::Of(*this, Aspect()).ToView(); }
Matrix4 Camera::Projection() const { return View::Of(*this, Aspect()).Projection(); }

void Camera::WorldToCamera(const Affine& value)
{
    // A NaN or infinity in any element carries into the sum, so one check covers them all.
    const Vec3 all = value.x + value.y + value.z + value.origin;
    if (IsGood(all.x + all.y + all.z, this, "the view"))
        ownView = value;
}

void Camera::Projection(const Matrix4& value)
{
    const auto& c = value.columns;
    const Vec4 all = c[0] + c[1] + c[2] + c[3];
    if (IsGood(all.x + all.y + all.z + all.w, this, "the projection"))
        ownProjection = value;
}

Matrix4 Camera::ObliqueProjection(const Plane& cut) const
{
    const View view = View::Of(*this, Aspect());
    Matrix4 result = view.Projection();
    // Oblique near-plane clipping (Lengyel): the frustum's far corner on the plane's side stays where it is
    // in depth, so that all else fits between.
    const Vec2 half = view.half * (view.isFlat ? 1 : view.farPlane);
    // Measured at the far corner that lies highest above the plane, which is given in the camera's
    // space.
    const float height =
        cut.Height({cut.normal.x < 0 ? -half.x : half.x, cut.normal.y < 0 ? -half.y : half.y, view.farPlane});
    // The whole far end lies behind the plane, and the scale would be infinite or negative.
    if (height <= 0)
        return result;
    const float scale = 2 * (view.isFlat ? 1 : view.farPlane) / height;
    // Depth plus w becomes the scaled height: 0 on the plane, which puts depth at -w, and 2w at
    // the corner, which keeps it at w.
    const Vec4 near = Vec4{cut.normal.x, cut.normal.y, cut.normal.z, cut.distance} * scale - result.Row(3);
    for (int i = 0; i < 4; ++i)
        result.columns[i].z = near[i];
    return result;
}

Rect Camera::PixelRect() const
{
    const float width = float(target ? target->Width() : Screen::Width());
    const float height = float(target ? target->Height() : Screen::Height());
    // Edges are clamped, not the size, so overhang is cut off: x -0.25 and width 0.5 on 800 pixels
    // give 0 to 200.
    const Vec2 min{Clamp01(viewport.x) * width, Clamp01(viewport.y) * height};
    const Vec2 max{
        Clamp01(viewport.x + viewport.width) * width, Clamp01(viewport.y + viewport.height) * height};
    return {min.x, min.y, std::max(max.x - min.x, 0.0f), std::max(max.y - min.y, 0.0f)};
}

Vec2 Camera::HalfSizeAt(float depth) const
{
    // Keeps WorldToViewport from dividing by zero. Behind a perspective camera the half sizes are
    // negative, which mirrors the point.
    if (std::abs(depth) < 1e-6f)
        depth = 1e-6f;
    const float height = isOrthographic ? orthographicSize : depth * std::tan(fieldOfView * Radians / 2);
    return {height * Aspect(), height};
}

Vec3 Camera::WorldToLocal(Vec3 point) const
{
    return transform->Rotation().Inverse() * (point - transform->Position());
}

Vec3 Camera::LocalToWorld(Vec3 point) const { return transform->Position() + transform->Rotation() * point; }

Vec3 Camera::WorldToViewport(Vec3 point) const
{
    const Vec3 local = WorldToLocal(point);
    // With 90 degrees and depth 10 the half height is 10, so a local y of 5 lands at 0.75.
    const Vec2 half = HalfSizeAt(local.z);
    return {0.5f + local.x / (2 * half.x), 0.5f + local.y / (2 * half.y), local.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const
{
    const Vec2 half = HalfSizeAt(point.z);
    return LocalToWorld({(point.x - 0.5f) * 2 * half.x, (point.y - 0.5f) * 2 * half.y, point.z});
}

Vec3 Camera::ViewportToScreen(Vec3 point) const
{
    const Rect pixels = PixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vec3 Camera::ScreenToViewport(Vec3 point) const
{
    const Rect pixels = PixelRect();
    return {(point.x - pixels.x) / std::max(pixels.width, 1e-6f),
        (point.y - pixels.y) / std::max(pixels.height, 1e-6f), point.z};
}

Ray Camera::ViewportRay(Vec2 point) const
{
    const Vec3 start = ViewportToWorld({point.x, point.y, nearPlane});
    const Vec3 way = isOrthographic ? transform->Forward() : start - transform->Position();
    // With a near plane of 0 the middle ray starts at the camera itself and has no direction of
    // its own.
    return {start, way.Length() > 0 ? way / way.Length() : transform->Forward()};
}

Ray Camera::ScreenRay(Vec2 point) const { return ViewportRay(ScreenToViewport({point.x, point.y, 0}).XY()); }

}
