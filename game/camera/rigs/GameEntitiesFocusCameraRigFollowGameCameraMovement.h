/*
 * Once a frame, in OnAfterFrame, hands the turn and the zoom of the game camera on to the focus
 * rig on the same object. Pitch and yaw go straight into the fields of the rig, while the zoom
 * progress passes through curves that give the bleeding of the focus area and the weights of the
 * entities. Each half has its own switch, and what is switched off keeps the values it had last.
 */
#pragma once
#include "game/camera/GameCameraMovement.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"

namespace game {

/// Toolbox: Lets the player turn and zoom the focus rig beside it as he does his own view.
class GameEntitiesFocusCameraRigFollowGameCameraMovement : public Component
{
public:
    bool useGameCameraRotation = true;
    bool zoomControlByGameCam = true;
    Curve xBleedingByGameCamDistanceProgress{{0, 1.5f}};
    Curve yBleedingByGameCamDistanceProgress{{0, 1.5f}};
    bool zoomInToFocusFirstEntity = false; ///< The others weigh what the next curve says.
    Curve notFirstEntityWeightByGameCamDistanceProgress{{0, 1}};

    bool ZoomInToFocusFirstEntity() const { return zoomInToFocusFirstEntity; }
    void ZoomInToFocusFirstEntity(bool value) { zoomInToFocusFirstEntity = value; }
    GameEntitiesFocusCameraRig* EntitiesFocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }

    void OnAfterFrame() override
    {
        const GameCameraMovement* movement = GameCameraMovement::Instance();
        GameEntitiesFocusCameraRig* rig = EntitiesFocusCameraRig();
        // Without a game camera or a rig nothing is written, so the rig stays as it was.
        if (!movement || !rig)
            return;
        if (useGameCameraRotation) {
            rig->pitch = movement->Pitch();
            rig->yaw = movement->Yaw();
        }
        if (zoomControlByGameCam)
            Zoom(*rig, movement->DistanceProgress());
    }

private:
    void Zoom(GameEntitiesFocusCameraRig& rig, float progress) const
    {
        // The setters raise anything below -0.99 to that, whatever the curve says.
        rig.SetFocusAreaBleedingX(xBleedingByGameCamDistanceProgress.Evaluate(progress));
        rig.SetFocusAreaBleedingY(yBleedingByGameCamDistanceProgress.Evaluate(progress));
        // With the switch off, 1 is still written, which undoes weights that the curve lowered
        // earlier.
        const float weight =
            zoomInToFocusFirstEntity ? notFirstEntityWeightByGameCamDistanceProgress.Evaluate(progress) : 1;
        // Begins at 1, so the first entity keeps its own weight; weights set by hand for the
        // others are overwritten here.
        for (int i = 1; i < std::ssize(rig.gameEntities); ++i)
            rig.SetWeightAt(i, weight);
    }

    DESCRIBE(GameEntitiesFocusCameraRigFollowGameCameraMovement, Component,
        (useGameCameraRotation, zoomControlByGameCam, xBleedingByGameCamDistanceProgress,
            yBleedingByGameCamDistanceProgress, zoomInToFocusFirstEntity,
            notFirstEntityWeightByGameCamDistanceProgress),
        ((void(bool))ZoomInToFocusFirstEntity))
};

}
