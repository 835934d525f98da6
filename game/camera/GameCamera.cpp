/*
 * Passes requests on to the parts of the camera that are set, ignores them where a part is absent,
 * and lets the focus bounds loosen and tighten over time. While it is enabled,
 * GameCameraBoundsController has one shared number in both the lock and the lazy zone, and OnFrame
 * writes a smoothed strength into it. InstantApplyBoundsEnabled and InstantUpdateBounds skip the
 * waiting.
 */
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraFocus.h"
#include "game/camera/GameCameraInput.h"
#include "game/camera/GameCameraMovement.h"

namespace game {

GameCameraMovement* GameCamera::Movement() const { return movement.GetComponentInChildren(this); }

void GameCamera::Controllable(bool value)
{
    if (input)
        input->Active(value);
}

bool GameCamera::HasControlInput() const
{
    const GameCameraInput* control = input ? input->Get<GameCameraInput>().Get() : nullptr;
    return control && control->HasInput();
}

void GameCamera::SetZoomNearLimitOffset(float value, std::string_view sourceName)
{
    if (zoomNearLimiter)
        zoomNearLimiter->limitDistanceOffsetter.SetNumber(sourceName, value);
}

void GameCamera::SetZoomFarLimitOffset(float value, std::string_view sourceName)
{
    if (zoomFarLimiter)
        zoomFarLimiter->limitDistanceOffsetter.SetNumber(sourceName, value);
}

void GameCamera::SetDefaultDistanceOffset(float value, std::string_view sourceName)
{
    if (GameCameraMovement* rig = Movement())
        rig->defaultDistanceOffsetter.SetNumber(sourceName, value);
}

void GameCameraBoundsController::OnEnable()
{
    if (lockInBounds)
        lockInBounds->strengthScaler.AddNumber(boundsStrengthScaler);
    if (lazyZone)
        lazyZone->radiusScaler.AddNumber(boundsStrengthScaler);
}

void GameCameraBoundsController::OnDisable()
{
    if (lockInBounds)
        lockInBounds->strengthScaler.RemoveNumber(boundsStrengthScaler);
    if (lazyZone)
        lazyZone->radiusScaler.RemoveNumber(boundsStrengthScaler);
}

void GameCameraBoundsController::OnFrame()
{
    if (boundsEnabled)
        smoothBoundsStrength.InertiaToValue(1);
    else
        smoothBoundsStrength.FollowToTargetValue(0);
    boundsStrengthScaler->value = smoothBoundsStrength.Value();
}

void GameCameraBoundsController::InstantApplyBoundsEnabled()
{
    // Both are set to 1 or 0: the smoother so that OnFrame doesn't go on from the old value, the
    // scaler so that the change holds before the next OnFrame.
    smoothBoundsStrength.Value(boundsEnabled);
    boundsStrengthScaler->value = boundsEnabled;
}

void GameCameraBoundsController::InstantUpdateBounds()
{
    if (lazyZone)
        lazyZone->CenterToRawFocus();
    UpdateFocus();
}

void GameCameraBoundsController::UpdateFocus()
{
    // Run by hand in this order, since each link moves the focus on from where the one before left
    // it. The lazy zone isn't run.
    if (lockInBounds)
        lockInBounds->OnFrame();
    for (const auto& link : laterLinks)
        if (link)
            link->OnFrame();
}

}
