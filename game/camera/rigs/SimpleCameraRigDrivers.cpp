// What gives a simple rig its values.
#include "engine/ui/canvas/Canvas.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/values/StoredNumbers.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/rigs/SimpleCameraRig.h"

namespace game {

/// Lets the player nudge a simple rig a little; it drifts back when he lets go.
class SimpleCameraRigInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    // One value of the rig that input pushes away from its default and that drifts back without
    // input.
    struct CameraAxisSettings
    {
        SmoothFloat smoothValue{0.2f, 0.5f, 0, 999, 0}; ///< It rests at the default value.
        ClampRangeFloat valueRange{{-5, 5}};            ///< From there, at both ends of the input.
        bool invertValueRange = false;

        void Reset() { smoothValue.Value(smoothValue.defaultValue); }
        // Only an input of exactly 0 lets go.
        void UpdateByInput(float input) { input != 0 ? FollowByInput(input) : InertiaToDefaultValue(); }
        void FollowByInput(float input)
        {
            // Brings the input from -1..1 to 0..1: with a range of -5 to 5, an input of 0.5
            // becomes 0.75 and so a deviation of 2.5.
            const float deviation = valueRange.Lerp((input + 1) / 2);
            // Inverting mirrors the deviation and not the default: with a default of 10, 2.5 leads
            // to 7.5 instead of 12.5.
            smoothValue.FollowToTargetValue(
                smoothValue.defaultValue + (invertValueRange ? -deviation : deviation));
        }
        void InertiaToDefaultValue() { smoothValue.InertiaToDefaultValue(); }

        DESCRIBE(CameraAxisSettings, void, (smoothValue, valueRange, invertValueRange))
    };
    /// Unless the file says otherwise the one beside it, resting as it is written.
    Ref<SimpleCameraRig> cameraRig;
    CameraAxisSettings yawSettings, pitchSettings, distanceSettings;
    Ref<BoolBehaviour> invertRotateAxisX, invertRotateAxisY;

    bool HasInput() const { return hasInput; }
    // Lasts only until the next OnFrame, which sets it from the input.
    void HasInput(bool value) { hasInput = value; }
    bool InvertRotateAxisX() const { return BoolBehaviour::Get(invertRotateAxisX, false); }
    bool InvertRotateAxisY() const { return BoolBehaviour::Get(invertRotateAxisY, false); }
    int PlayerId() const { return 0; }
    // With an input method that uses the mouse, the axis counts only while the button is held, so
    // that merely moving the mouse doesn't turn the view.
    static float GetAxisCompatibleWithMouse(int playerId, std::string_view axisName)
    {
        const bool usesMouse = HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseMouse);
        return usesMouse && !Vinput::GetButton(playerId, "CamDeco") ? 0 : Vinput::GetAxis(playerId, axisName);
    }
    // Takes the present values of the rig as those to rest at. Once OnFrame has run, these include
    // the player's nudge, so write the wanted values into the rig before calling this again. The
    // smooth values themselves don't jump; they get there by following or drifting.
    void SetDefaultValuesByRig()
    {
        if (!cameraRig)
            return;
        yawSettings.smoothValue.defaultValue = cameraRig->yaw;
        pitchSettings.smoothValue.defaultValue = cameraRig->pitch;
        distanceSettings.smoothValue.defaultValue = cameraRig->distance;
    }

    void OnAuthored() override
    {
        if (!cameraRig)
            cameraRig = Get<SimpleCameraRig>();
        // Needs the rig, so it comes after the search for one.
        SetDefaultValuesByRig();
    }
    void OnEnable() override
    {
        // Starts at rest at once, without drifting back from where the last use ended.
        for (CameraAxisSettings* axis : {&yawSettings, &pitchSettings, &distanceSettings})
            axis->Reset();
    }
    void OnFrame() override
    {
        // The zoom has no part in the mouse rule above and is read directly.
        const Vec3 input{
            GetAxisCompatibleWithMouse(PlayerId(), "CamHorizontal") * (InvertRotateAxisX() ? -1.0f : 1),
            GetAxisCompatibleWithMouse(PlayerId(), "CamVertical") * (InvertRotateAxisY() ? -1.0f : 1),
            Vinput::GetAxis(PlayerId(), "CamZoom")};
        hasInput = input != Vec3::Zero;
        // The axes go on even without a rig, so they also come to rest then.
        yawSettings.UpdateByInput(input.x);
        pitchSettings.UpdateByInput(input.y);
        distanceSettings.UpdateByInput(input.z);
        if (!cameraRig)
            return;
        // Whole values, not changes: what others write into these three fields is lost in the next
        // frame unless the defaults are changed as well.
        cameraRig->yaw = yawSettings.smoothValue.Value();
        cameraRig->pitch = pitchSettings.smoothValue.Value();
        cameraRig->distance = distanceSettings.smoothValue.Value();
    }

private:
    bool hasInput = false;

    DESCRIBE(SimpleCameraRigInput, Component,
        (cameraRig, yawSettings, pitchSettings, distanceSettings, invertRotateAxisX, invertRotateAxisY),
        ((void(bool))HasInput, SetDefaultValuesByRig, PlayerId))
};

/// Toolbox: Has a simple rig show its focus where an element of the user interface is.
class SimpleCameraRigFocusViewportPointByRectTransform : public Component
{
public:
    Ref<SimpleCameraRig> simpleCameraRig; ///< Unless the file says otherwise, the one beside it.
    Ref<RectTransform> rectTransform;

    void OnAuthored() override { simpleCameraRig = Get<SimpleCameraRig>(); }
    void OnFrame() override
    {
        const Camera* camera = Camera::Main();
        if (!simpleCameraRig || !rectTransform || !camera)
            return;
        Canvas* canvas = Canvas::Above(*rectTransform->object);
        // A canvas with a viewer has its elements in the world, so their position must be
        // projected first. Without one the position is taken as a point of the screen already.
        const Camera* viewer = canvas ? canvas->Root().Viewer() : nullptr;
        const Vec3 point =
            viewer ? viewer->WorldToScreen(rectTransform->Position()) : rectTransform->Position();
        // The focus point is a share of the main camera's view, whichever camera draws the canvas;
        // the depth is dropped.
        simpleCameraRig->SetViewportFocusPoint(camera->ScreenToViewport(point).XY());
    }

    DESCRIBE(SimpleCameraRigFocusViewportPointByRectTransform, Component, (simpleCameraRig, rectTransform))
};

/// Toolbox: Is the player's own view in every frame, so that a change of view can begin from there.
class CopyGameCameraMovementRig : public SimpleCameraRig
{
public:
    // Replaces the OnFrame of the base, so it places the preview camera itself, and does so last
    // to show the values of this frame. While there is no game camera, the last copy stays.
    void OnFrame() override
    {
        if (const GameCameraMovement* movement = GameCameraMovement::Instance()) {
            // FocusPosition reads the transform, so the object itself has to move.
            transform->Position(movement->FocusPosition());
            yaw = movement->Yaw();
            pitch = movement->Pitch();
            distance = movement->Distance();
            fieldOfView = movement->FieldOfView();
            viewportFocusPoint = movement->ViewportFocusPoint();
        }
        PlacePreviewCamera();
    }

    DESCRIBE(CopyGameCameraMovementRig, SimpleCameraRig, ())
};

}
