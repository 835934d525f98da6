#pragma once
#include "engine/maths/Matrix4.h"
#include <span>

namespace engine {

class Camera;

/// A frustum: what is drawn from one point into one render target, or into one side of a shadow map.
struct View
{
    Vec3 eye, right = Vec3::Right, up = Vec3::Up, forward = Vec3::Forward;
    /// Half of what it sees: at distance 1, or at any distance in an orthographic view.
    Vec2 half{1, 1};
    float nearPlane = 0.1f, farPlane = 100;
    bool isFlat = false;
    int pixelsHigh = 0; ///< Without it things are drawn in all their detail.
    uint32_t layers = ~0u;
    std::span<const float> layerDistances; ///< The camera's own.
    std::optional<Matrix4> projection;     ///< In place of what follows from the values above.
    bool isMirrored = false;
    bool isCameras = false; ///< What it shows counts as seen.

    /// The aspect is that of the pixels, unless the camera has one of its own.
    static View Of(const Camera& camera, float aspect);

    Affine ToView() const;
    Matrix4 Projection() const;
    Matrix4 ToClip() const;
    float Depth(Vec3 point) const { return Dot(point - eye, forward); }
    /// How large a pixel is where the box comes nearest.
    float PixelSizeAt(const Bounds& box) const;
    /// Works out the frustum planes for `Sees`, once all else is set.
    void FindSides();
    bool Sees(const Bounds& box) const;
    /// Whether things of that layer are still shown at this distance.
    bool Reaches(int layer, const Bounds& box) const;

private:
    std::array<Plane, 6> sides;
    std::array<Vec3, 6> sizes; ///< Of the normals, axis by axis.
};

}
