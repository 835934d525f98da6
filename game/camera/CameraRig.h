#pragma once
#include "framework/RunOrder.h"
#include "game/camera/sight/Eye.h"

namespace game {

/// A wish how the scene should be looked at. The camera itself is never moved: all rigs in play are blended.
class CameraRig : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraRigs;

    float weight = 1; ///< Its share among rigs of the same priority, 0 to 1.
    int priority = 0; ///< Higher ones lie over lower ones.

    float Weight() const { return weight; }
    void Weight(float value) { weight = Clamp01(value); }
    int Priority() const { return priority; }
    void Priority(int value) { priority = value; }
    /// By priority; 1 if there is no other.
    virtual int CompareTo(const CameraRig* other) const;

    // Degrees.
    virtual float Yaw() const = 0;
    virtual float Pitch() const = 0;
    /// From the focus to the camera.
    virtual float Distance() const = 0;
    virtual Vec3 FocusPosition() const = 0;
    /// From the lower to the upper edge, in degrees.
    virtual float FieldOfView() const = 0;
    /// Where on the screen the focus is to be seen; 0.5, 0.5 is the centre.
    virtual Vec2 ViewportFocusPoint() const = 0;

    Quat CameraRotation() const { return Quat::Euler(Pitch(), Yaw(), 0); }
    Vec3 CameraPosition() const;
    /// What the screen would show from there.
    Eye Sight() const;
    // As the camera sees it: X right, Y up, Z ahead.
    Vec3 InverseTransformPoint(Vec3 worldPoint) const
    {
        return CameraRotation().Inverse() * (worldPoint - CameraPosition());
    }
    Vec3 TransformPoint(Vec3 localPoint) const { return CameraRotation() * localPoint + CameraPosition(); }

private:
    DESCRIBE(CameraRig, Component, (weight, priority),
        ((void(float))Weight, (void(int))Priority, Yaw, Pitch, Distance, FocusPosition, FieldOfView,
            ViewportFocusPoint, CameraRotation))
};

}
