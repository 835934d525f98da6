/*
 * Turns a camera into a frustum and tests boxes against it. Of copies the camera's values, lets
 * the camera's own matrices replace them and ends with FindSides, which works out six planes that
 * face inward. Sees and Reaches rely on those planes, so FindSides has to run again after the eye,
 * axes, sizes or projection change.
 */
#include "engine/rendering/draw/View.h"
#include "engine/rendering/Camera.h"

namespace engine {

View View::Of(const Camera& camera, float aspect)
{
    const Quat rotation = camera.transform->Rotation();
    View view;
    view.isCameras = true;
    view.eye = camera.transform->Position();
    view.right = rotation * Vec3::Right;
    view.up = rotation * Vec3::Up;
    view.forward = rotation * Vec3::Forward;
    // The rows of a world-to-view matrix are the view's axes in the world, and the origin of its
    // inverse is the eye. A flipped axis makes the triple product negative.
    if (const auto& own = camera.ownView) {
        view.right = {own->x.x, own->y.x, own->z.x};
        view.up = {own->x.y, own->y.y, own->z.y};
        view.forward = {own->x.z, own->y.z, own->z.z};
        view.eye = own->Inverse().origin;
        view.isMirrored = Dot(Cross(view.right, view.up), view.forward) < 0;
    }
    view.isFlat = camera.isOrthographic;
    // In perspective this is half the height at distance 1: a field of 60 degrees gives tan(30
    // degrees), about 0.58.
    const float height =
        camera.isOrthographic ? camera.orthographicSize : std::tan(camera.fieldOfView * Radians / 2);
    view.half = {height * (camera.aspect > 0 ? camera.aspect : aspect), height};
    // A perspective near plane of 0 would map every depth to 1, and equal planes would make ToClip
    // divide by zero.
    view.nearPlane = camera.isOrthographic ? camera.nearPlane : std::max(camera.nearPlane, 0.001f);
    view.farPlane = std::max(camera.farPlane, view.nearPlane + 0.01f);
    view.layers = camera.cullingMask.bits;
    view.layerDistances = camera.layerDistances;
    if (camera.ownProjection) {
        view.projection = camera.ownProjection;
        view.half = {1 / view.projection->columns[0].x, 1 / view.projection->columns[1].y};
    }
    view.FindSides();
    return view;
}

Affine View::ToView() const
{
    return {{right.x, up.x, forward.x}, {right.y, up.y, forward.y}, {right.z, up.z, forward.z},
        {-Dot(right, eye), -Dot(up, eye), -Dot(forward, eye)}};
}

Matrix4 View::Projection() const
{
    if (projection)
        return *projection;
    View plain = *this;
    plain.eye = {};
    plain.right = Vec3::Right, plain.up = Vec3::Up, plain.forward = Vec3::Forward;
    return plain.ToClip();
}

Matrix4 View::ToClip() const
{
    if (projection)
        return *projection * ToView();
    const float n = nearPlane, f = farPlane;
    const Vec3 x = right / half.x, y = up / half.y;
    const Vec3 z = isFlat ? forward * (2 / (f - n)) : forward * ((f + n) / (f - n));
    const float shift = isFlat ? -(f + n) / (f - n) : -2 * f * n / (f - n);
    const Vec3 w = isFlat ? Vec3{} : forward;
    const Vec4 origin{-Dot(x, eye), -Dot(y, eye), -Dot(z, eye) + shift, isFlat ? 1 : -Dot(w, eye)};
    return {{Vec4{x.x, y.x, z.x, w.x}, Vec4{x.y, y.y, z.y, w.y}, Vec4{x.z, y.z, z.z, w.z}, origin}};
}

float View::PixelSizeAt(const Bounds& box) const
{
    // In perspective a half height of 0.5, a distance of 10 and 1000 pixels give 0.01.
    const float distance = isFlat ? 1 : std::sqrt(box.DistanceSquared(eye));
    return pixelsHigh > 0 ? 2 * half.y * distance / static_cast<float>(pixelsHigh) : 0;
}

void View::FindSides()
{
    sides[0] = Plane::Through(eye + forward * nearPlane, forward);
    sides[1] = Plane::Through(eye + forward * farPlane, -forward);
    // A point is inside where x, y and z lie between -w and w, so each sum or difference of rows
    // is a plane. The far plane stays as set above, because Reaches needs its normal to run along
    // forward.
    if (projection) {
        const Matrix4 toClip = ToClip();
        const Vec4 x = toClip.Row(0), y = toClip.Row(1), z = toClip.Row(2), w = toClip.Row(3);
        auto side = [](Vec4 v) { return Plane{v.XYZ(), v.w}; };
        sides[0] = side(w + z);
        sides[2] = side(w + x), sides[3] = side(w - x);
        sides[4] = side(w + y), sides[5] = side(w - y);
    } else if (isFlat) {
        sides[2] = Plane::Through(eye - right * half.x, right);
        sides[3] = Plane::Through(eye + right * half.x, -right);
        sides[4] = Plane::Through(eye - up * half.y, up);
        sides[5] = Plane::Through(eye + up * half.y, -up);
    } else {
        sides[2] = Plane::Through(eye, right + forward * half.x);
        sides[3] = Plane::Through(eye, -right + forward * half.x);
        sides[4] = Plane::Through(eye, up + forward * half.y);
        sides[5] = Plane::Through(eye, -up + forward * half.y);
    }
    for (int i = 0; i < 6; ++i)
        sizes[i] = {std::abs(sides[i].normal.x), std::abs(sides[i].normal.y), std::abs(sides[i].normal.z)};
}

bool View::Reaches(int layer, const Bounds& box) const
{
    const float distance = layer < static_cast<int>(layerDistances.size()) ? layerDistances[layer] : 0;
    // The box's nearest depth counts: with its centre at 50 and 2 of extent along forward, it
    // still shows at a limit of 49.
    return distance <= 0 || Depth(box.center) - Dot(sizes[1], box.extents) <= distance;
}

bool View::Sees(const Bounds& box) const
{
    // A box is outside once even its farthest corner along the normal lies behind one plane. One
    // that is just beyond an edge of the frustum may still pass.
    for (int i = 0; i < 6; ++i)
        if (sides[i].Height(box.center) < -Dot(sizes[i], box.extents))
            return false;
    return true;
}

}
