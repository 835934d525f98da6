#pragma once
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Getters.h"
#include "game/camera/CameraRigsBlender.h"

namespace game {

class GameCameraFocusLockInBounds;
class GameCameraFocusSphereLazyZone;
class GameCameraInputZoomRangeLimit;
class GameCameraMovement;

/// Knows what the camera's focus follows.
class GameCameraTargetController : public Component
{
public:
    Ref<CopyTransformValues> targetConstraint; ///< The focus begins here.
    Ref<Transform> playerTarget;

    Transform* Target() const { return targetConstraint ? targetConstraint->Target() : nullptr; }
    void Target(Transform* value)
    {
        if (targetConstraint)
            targetConstraint->Target(value);
    }
    void SetTargetToPlayer() { Target(playerTarget); }

private:
    DESCRIBE(GameCameraTargetController, Component, (targetConstraint, playerTarget),
        ((void(Transform*))Target, SetTargetToPlayer))
};

/// Frees the focus of its bounds, softly, and binds it again.
class GameCameraBoundsController : public Component
{
public:
    Ref<GameCameraFocusLockInBounds> lockInBounds;
    Ref<GameCameraFocusSphereLazyZone> lazyZone;
    std::vector<Ref<Component>> laterLinks; ///< What moves the focus on from there, in that order.
    SmoothFloat smoothBoundsStrength{1, 1, 1, 3, 0};
    bool boundsEnabled = true;

    bool BoundsEnabled() const { return boundsEnabled; }
    void BoundsEnabled(bool value) { boundsEnabled = value; }
    void InstantApplyBoundsEnabled();
    /// Takes the focus at once where it would come to rest.
    void InstantUpdateBounds();
    /// Works out the focus for the view as it is turned now, and leaves him his lazy zone.
    void UpdateFocus();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    NumberStack::Number boundsStrengthScaler = NumberStack::MakeNumber("Bounds Controller Strength", 1);

    DESCRIBE(GameCameraBoundsController, Component,
        (lockInBounds, lazyZone, laterLinks, smoothBoundsStrength, boundsEnabled),
        ((void(bool))BoundsEnabled, InstantApplyBoundsEnabled, InstantUpdateBounds))
};

/// Everything about the game's camera: all others reach it through this one, above the main camera.
class GameCamera : public Component
{
public:
    Ref<SceneObject> input; ///< While it is active, the player turns the camera.
    Ref<GameCameraInputZoomRangeLimit> zoomNearLimiter, zoomFarLimiter;

    /// None if the main camera belongs to nobody.
    static GameCamera* Instance() { return instanceGetter.GetComponentInParent(Camera::Main()); }
    CameraRigsBlender* RigsBlender() const { return rigsBlender.GetComponentInChildren(this); }
    GameCameraMovement* Movement() const;
    GameCameraTargetController* TargetController() const { return Get<GameCameraTargetController>(); }
    GameCameraBoundsController* BoundsController() const { return Get<GameCameraBoundsController>(); }

    bool Controllable() const { return input && input->ActiveInHierarchy(); }
    void Controllable(bool value);
    bool HasControlInput() const;

    // Many may shift these, each under its own name.
    void SetZoomNearLimitOffset(float value, std::string_view sourceName);
    void SetZoomFarLimitOffset(float value, std::string_view sourceName);
    void SetDefaultDistanceOffset(float value, std::string_view sourceName);

private:
    static inline ComponentGetter<GameCamera> instanceGetter;
    mutable ComponentGetter<CameraRigsBlender> rigsBlender;
    mutable ComponentGetter<GameCameraMovement> movement;

    DESCRIBE(GameCamera, Component, (input, zoomNearLimiter, zoomFarLimiter),
        ((void(bool))Controllable, RigsBlender, Movement, TargetController, BoundsController,
            HasControlInput))
};

}
