/*
 * Moves its transform each frame to a point between the rigs' blended focus and what the camera
 * follows.
 */
#pragma once
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/GameCamera.h"

namespace game {

/// Stands where the picture is to be sharp.
class GameCameraDofFocusWaypoint : public Component
{
public:
    float targetWeightOnBlendedRigs = 0; ///< From the blended focus, 0, to the camera's target, 1.

    float TargetWeightOnBlendedRigs() const { return targetWeightOnBlendedRigs; }
    void TargetWeightOnBlendedRigs(float value) { targetWeightOnBlendedRigs = Clamp01(value); }

    void OnFrame() override
    {
        const GameCamera* camera = GameCamera::Instance();
        const CameraRigsBlender* blender = camera ? camera->RigsBlender() : nullptr;
        // Without a blender the waypoint stays where it last was.
        if (!blender)
            return;
        const GameCameraTargetController* controller = camera->TargetController();
        const Transform* target = controller ? controller->Target() : nullptr;
        // A single rig puts it right on the target, whatever the weight says. With more, a weight
        // of 0.25 puts it a quarter of the way from the blended focus to the target.
        const float weight = blender->BlendedRigsCount() == 1 ? 1 : targetWeightOnBlendedRigs;
        const Vec3 focus = blender->FocusPosition();
        // With no target, the blended focus alone decides.
        transform->Position(target ? Lerp(focus, target->Position(), weight) : focus);
    }

private:
    DESCRIBE(GameCameraDofFocusWaypoint, Component, (targetWeightOnBlendedRigs),
        ((void(float))TargetWeightOnBlendedRigs))
};

}
