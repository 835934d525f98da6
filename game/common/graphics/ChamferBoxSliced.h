/*
 * Converts between the size of a rounded box and the scales that produce it. Along X and Z the own
 * scale is left alone and the centre is stretched to fill what the borders leave; along Y the own
 * scale is set instead. Sizes include the scale of this object but not that of its parents.
 */
#pragma once
#include "framework/wiring/Transforms.h"
#include "game/Game.h"

namespace game {

/// Sizes a rounded box whose centre stretches along X and Z while its borders keep their width.
class ChamferBoxSliced : public Component
{
public:
    // At scale 1.
    float centerUnscaledSize = 0.1f;
    float borderUnscaledSize = 0.1f;
    Ref<Transform> center;

    float SizeX() const { return SizeAlong(0); }
    void SizeX(float value) { SizeAlong(0, value); }
    /// The height scales the whole box.
    float SizeY() const { return UnscaledHeight() * transform->LocalScale().y; }
    // With the default sizes the unscaled height is 0.1 + 2 * 0.1 = 0.3, so a height of 0.6 sets a
    // scale of 2.
    void SizeY(float value) { SetLocalScaleY(transform, value / std::max(UnscaledHeight(), minAxisValue)); }
    float SizeZ() const { return SizeAlong(2); }
    void SizeZ(float value) { SizeAlong(2, value); }
    Vec3 Size() const { return {SizeX(), SizeY(), SizeZ()}; }
    void Size(Vec3 value)
    {
        SizeX(value.x);
        SizeY(value.y);
        SizeZ(value.z);
    }
    float CenterSizeX() const { return CenterSizeAlong(0); }
    void CenterSizeX(float value) { StretchCenter(0, Unscaled(0, value)); }
    float CenterSizeZ() const { return CenterSizeAlong(2); }
    void CenterSizeZ(float value) { StretchCenter(2, Unscaled(2, value)); }

private:
    static constexpr float minAxisValue = 0.00001f;

    float UnscaledHeight() const { return centerUnscaledSize + 2 * borderUnscaledSize; }
    float Unscaled(int axis, float size) const
    {
        // The lower limit keeps a box that is scaled to zero from causing a division by zero.
        return size / std::max(transform->LocalScale()[axis], minAxisValue);
    }
    float CenterSizeAlong(int axis) const
    {
        // Without a centre object the centre counts as unstretched.
        return centerUnscaledSize * (center ? center->LocalScale()[axis] : 1) * transform->LocalScale()[axis];
    }
    float SizeAlong(int axis) const
    {
        return CenterSizeAlong(axis) + 2 * borderUnscaledSize * transform->LocalScale()[axis];
    }
    void SizeAlong(int axis, float size)
    {
        // By default at scale 1, a size of 0.5 leaves 0.3 for the centre, which is then scaled by
        // 3. Sizes below the two borders stop at a centre of 0, so asking for 0.1 reads back as
        // 0.2.
        StretchCenter(axis, std::max(Unscaled(axis, size) - 2 * borderUnscaledSize, 0.0f));
    }
    void StretchCenter(int axis, float unscaledSize)
    {
        // Needs a centerUnscaledSize other than 0. The other two axes of the centre keep their
        // scale.
        if (center)
            center->LocalScale(With(center->LocalScale(), axis, unscaledSize / centerUnscaledSize));
    }

    DESCRIBE(ChamferBoxSliced, Component, (centerUnscaledSize, borderUnscaledSize, center),
        ((void(float))SizeX, (void(float))SizeY, (void(float))SizeZ, (void(Vec3))Size,
            (void(float))CenterSizeX, (void(float))CenterSizeZ))
};

}
