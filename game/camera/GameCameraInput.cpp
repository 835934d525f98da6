/*
 * Turns the player's axes into yaw and pitch offsets and a target distance on the camera movement,
 * and eases the distance back to a soft limit once zooming has stopped.
 */
#include "game/camera/GameCameraInput.h"
#include "framework/input/Vinput.h"

namespace game {

float GameCameraInput::ZoomInput() const { return zoomEnabled ? Vinput::GetAxis(PlayerId(), "CamZoom") : 0; }

Vec2 GameCameraInput::GetAxisCompatibleWithMouse(int playerId) const
{
    // While this button is held, another pair of axes turns the camera.
    if (Vinput::GetButton(playerId, "CamCombo"))
        return Vinput::GetAxis2D(PlayerId(), "CamComboHorizontal", "CamComboVertical", false);
    return Vinput::GetAxis2D(PlayerId(), "CamHorizontal", "CamVertical", false);
}

void GameCameraInput::OnStart()
{
    if (!cameraMovement)
        return;
    // The offsets go in as numbers of their own and are changed in place later; OnDestroy has to
    // take the same two out again.
    cameraMovement->yawAxisSetting.angleOffseter.AddNumber(yawOffset);
    cameraMovement->pitchAxisSetting.angleOffseter.AddNumber(pitchOffset);
}

void GameCameraInput::OnDestroy()
{
    if (!cameraMovement)
        return;
    cameraMovement->yawAxisSetting.angleOffseter.RemoveNumber(yawOffset);
    cameraMovement->pitchAxisSetting.angleOffseter.RemoveNumber(pitchOffset);
}

void GameCameraInput::OnFrame()
{
    if (!cameraMovement)
        return;
    Vec2 input = GetAxisCompatibleWithMouse(PlayerId());
    if (InvertRotateAxisX())
        input.x = -input.x;
    if (InvertRotateAxisY())
        input.y = -input.y;
    Rotate(input);

    const float zoom = ZoomInput();
    cameraMovement->TargetDistance(cameraMovement->TargetDistance() - zoom * zoomSpeed * DeltaTime());
    // Comes after turning and zooming, so that a reset wins over them in the same frame.
    if (Vinput::GetButton(PlayerId(), "CamReset")) {
        cameraMovement->ResetDistance();
        cameraMovement->ResetRotation();
    }
    // The reset button alone doesn't count as input.
    hasInput = input.x != 0 || input.y != 0 || zoom != 0;
}

void GameCameraInput::Rotate(Vec2 input)
{
    float yawRate = -rotateSpeed * input.x;
    float pitchRate = rotateSpeed * input.y;
    // Stops the weaker turn: rates of 30 and 12 leave 30 and 0. At equal strength the pitch stays.
    if (limitRotateToSingleAxis)
        (std::abs(yawRate) > std::abs(pitchRate) ? pitchRate : yawRate) = 0;
    yawOffset->value += yawRate * DeltaTime();
    pitchOffset->value += pitchRate * DeltaTime();
    // Nothing piles up beyond the ranges, so that turning back works at once.
    yawOffset->value -= cameraMovement->yawAxisSetting.ClampedAngleOffset();
    pitchOffset->value -= cameraMovement->pitchAxisSetting.ClampedAngleOffset();
}

void GameCameraInputZoomRangeLimit::OnFrame()
{
    GameCameraMovement* rig = gameCameraInput ? gameCameraInput->CameraMovement() : nullptr;
    if (!rig)
        return;
    if (gameCameraInput->ZoomInput() != 0) {
        lastZoomInputTime = Time::RealTime();
        return;
    }
    const float idle = Time::RealTime() - lastZoomInputTime - resetDelay;
    const float way = LimitDistance() - rig->TargetDistance();
    // Goes on only if the limit is overstepped. With NoFurther and a limit of 12, a distance of 15
    // gives -3 times -1, which is above 0; a distance of 10 gives -2 and is left alone.
    if (idle < 0 || way * static_cast<float>(limitDirection) <= 0)
        return;
    // With the usual values, 1.3 seconds after the last zoom the way back runs at half speed. The
    // wait goes by real time but the step by game time.
    const float fade = resetSpeedFadeInTime > 0 ? Clamp01(idle / resetSpeedFadeInTime) : 1;
    rig->TargetDistance(
        MoveToward(rig->TargetDistance(), LimitDistance(), fade * resetSpeed * Time::Delta()));
}

}
