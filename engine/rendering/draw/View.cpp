#include "engine/rendering/draw/View.h"
#include "engine/rendering/Camera.h"

namespace engine {

View View::Of(const Camera& camera, float aspect)
{
    const Quat rotation = camera.transform->Rotation();
    View view;
    view.eye = camera.transform->Position();
    view.right = rotation * Vec3::Right;
    view.up = rotation * Vec3::Up;
    view.forward = rotation * Vec3::Forward;
    view.isFlat = camera.isOrthographic;
    const float height =
        camera.isOrthographic ? camera.orthographicSize : std::tan(camera.fieldOfView * Radians / 2);
    view.half = {height * (camera.aspect > 0 ? camera.aspect : aspect), height};
    view.nearPlane = camera.isOrthographic ? camera.nearPlane : std::max(camera.nearPlane, 0.001f);
    view.farPlane = std::max(camera.farPlane, view.nearPlane + 0.01f);
    view.layers = camera.cullingMask.bits;
    view.layerDistances = camera.layerDistances;
    view.FindSides();
    return view;
}

Matrix4 View::ToClip() const
{
    const float n = nearPlane, f = farPlane;
    const Vec3 x = right / half.x, y = up / half.y;
    const Vec3 z = isFlat ? forward * (2 / (f - n)) : forward * ((f + n) / (f - n));
    const float shift = isFlat ? -(f + n) / (f - n) : -2 * f * n / (f - n);
    const Vec3 w = isFlat ? Vec3{} : forward;
    const Vec4 origin{-Dot(x, eye), -Dot(y, eye), -Dot(z, eye) + shift, isFlat ? 1 : -Dot(w, eye)};
    return {{Vec4{x.x, y.x, z.x, w.x}, Vec4{x.y, y.y, z.y, w.y}, Vec4{x.z, y.z, z.z, w.z}, origin}};
}

void View::FindSides()
{
    sides[0] = Plane::Through(eye + forward * nearPlane, forward);
    sides[1] = Plane::Through(eye + forward * farPlane, -forward);
    if (isFlat) {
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
    return distance <= 0 || Depth(box.center) - Dot(sizes[0], box.extents) <= distance;
}

bool View::Sees(const Bounds& box) const
{
    for (int i = 0; i < 6; ++i)
        if (sides[i].Height(box.center) < -Dot(sizes[i], box.extents))
            return false;
    return true;
}

}
