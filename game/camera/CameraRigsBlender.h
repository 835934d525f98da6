#pragma once
#include "engine/rendering/Camera.h"
#include "framework/wiring/time/Easing.h"
#include "game/camera/CameraRig.h"

namespace game {

/// Blends the rigs in play after each frame and puts the camera where they want it, layer upon layer by their
/// priorities.
class CameraRigsBlender : public CameraRig
{
public:
    Ref<Camera> targetCamera; ///< Gets the field of view.
    std::vector<Ref<CameraRig>> cameraRigs;
    Ref<Transform> focusWaypoint; ///< Goes where the camera looks.
    // What came out last; a layer that isn't whole mixes with it.
    float yaw = 0;
    float pitch = 0;
    float distance = 10;
    Vec3 focusPosition;
    float fieldOfView = 25;
    Vec2 viewportFocusPoint{0.5f, 0.5f};

    float Yaw() const override { return yaw; }
    float Pitch() const override { return pitch; }
    float Distance() const override { return distance; }
    Vec3 FocusPosition() const override { return focusPosition; }
    float FieldOfView() const override { return fieldOfView; }
    Vec2 ViewportFocusPoint() const override { return viewportFocusPoint; }

    bool ContainsRig(const CameraRig* rig) const;
    void AddRig(CameraRig* rig);
    void RemoveRig(CameraRig* rig);
    /// Fades a rig in or out; whoever starts the work hosts it. It comes into play at once, and leaves at the
    /// end if its weight is 0.
    Routine TweenRig(Ref<CameraRig> rig, float targetWeight, float time, EaseType easeType);
    /// How many had a say last time.
    int BlendedRigsCount() const { return blendedRigsCount; }
    void BlendedRigsCount(int value) { blendedRigsCount = value; }

    void OnAfterFrame() override;

private:
    using Layer = std::span<const Ref<CameraRig>>;
    void BlendRigs();
    void BlendLayer(Layer layer);
    template<class T>
    void BlendValue(T& value, T (CameraRig::*wanted)() const, Layer layer, float totalWeight);

    int blendedRigsCount = 0;

    DESCRIBE(CameraRigsBlender, CameraRig,
        (targetCamera, cameraRigs, focusWaypoint, yaw, pitch, distance, focusPosition, fieldOfView,
            viewportFocusPoint),
        (AddRig, RemoveRig, (int() const)BlendedRigsCount))
};

}
