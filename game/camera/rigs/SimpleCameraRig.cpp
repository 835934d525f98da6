/*
 * Logs the values of a rig and, if there is a preview camera, gives it the rig's position,
 * rotation and field of view.
 */
#include "game/camera/rigs/SimpleCameraRig.h"

namespace game {

void SimpleCameraRig::LogInfo() const
{
    Log::Info(this, "Yaw = {0}, Pitch = {1}, Distance = {2}, FocusPosition = {3:f2}", Yaw(), Pitch(),
        Distance(), FocusPosition());
}

void SimpleCameraRig::PlacePreviewCamera()
{
    if (!previewCamera)
        return;
    previewCamera->transform->PositionAndRotation(CameraPosition(), CameraRotation());
    previewCamera->FieldOfView(FieldOfView());
}

}
