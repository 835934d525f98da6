/*
 * Holds the values of a camera rig as plain fields and answers the questions of CameraRig from
 * them. The focus is the position of the rig's own object, so moving that object moves the view.
 * In each frame the preview camera, if there is one, is placed by the same answers.
 */
#pragma once
#include "engine/rendering/Camera.h"
#include "framework/saves/SavableAssets.h"
#include "game/camera/CameraRig.h"

namespace game {

/// A view of its own object from an angle and a distance that are simply said: for menus, photos and
/// cut-scenes.
class SimpleCameraRig : public CameraRig
{
public:
    float yaw = 0;
    float pitch = 0;
    float distance = 10;
    float fieldOfView = 25;
    Ref<SavableIntAsset> fieldOfViewPercentage;
    Vec2 viewportFocusPoint{0.5f, 0.5f};
    Ref<Camera> previewCamera; ///< Is put where the rig wants it, in every frame.

    float Yaw() const override { return yaw; }
    float Pitch() const override { return pitch; }
    float Distance() const override { return distance; }
    Vec3 FocusPosition() const override { return transform->Position(); }
    // With fieldOfView at 25 and a percentage of 80 this gives 25 * 0.8 = 20.
    float FieldOfView() const override { return fieldOfView * FieldOfViewScale(); }
    float FieldOfViewScale() const
    {
        return static_cast<float>(SavableIntAsset::Get(fieldOfViewPercentage, 100)) / 100;
    }
    Vec2 ViewportFocusPoint() const override { return viewportFocusPoint; }

    void SetYaw(float value) { yaw = value; }
    void SetPitch(float value) { pitch = value; }
    void SetDistance(float value) { distance = value; }
    // Alone among these setters it limits its value. The range is that of the field itself, before
    // FieldOfViewScale is applied.
    void SetFieldOfView(float value) { fieldOfView = Clamp(value, 0, 180); }
    void SetViewportFocusPoint(Vec2 value) { viewportFocusPoint = value; }
    float ViewportFocusPointX() const { return viewportFocusPoint.x; }
    void ViewportFocusPointX(float value) { viewportFocusPoint.x = value; }
    float ViewportFocusPointY() const { return viewportFocusPoint.y; }
    void ViewportFocusPointY(float value) { viewportFocusPoint.y = value; }
    virtual void LogInfo() const;

    // A rig that overrides this has to call PlacePreviewCamera itself, or its preview camera stays
    // where it is.
    void OnFrame() override { PlacePreviewCamera(); }

protected:
    void PlacePreviewCamera();

    // The casts pick the setter where a getter has the same name.
    DESCRIBE(SimpleCameraRig, CameraRig,
        (yaw, pitch, distance, fieldOfView, fieldOfViewPercentage, viewportFocusPoint, previewCamera),
        (SetYaw, SetPitch, SetDistance, SetFieldOfView, SetViewportFocusPoint,
            (void(float))ViewportFocusPointX, (void(float))ViewportFocusPointY, LogInfo, FieldOfViewScale))
};

}
