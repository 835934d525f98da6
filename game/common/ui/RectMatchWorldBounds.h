#pragma once
#include "engine/rendering/Camera.h"
#include "framework/RunOrder.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/Game.h"

namespace game {

/// Makes its rectangle cover what the colliders of a thing in the world cover on the screen.
class RectMatchWorldBounds : public Component
{
public:
    static constexpr int runOrder = RunOrder::afterCamera;
    using Requires = Classes<RectTransform>;

    Ref<Camera> sourceCamera; ///< None: the main one.
    Ref<Transform> target;

    Camera* SourceCamera() const { return sourceCamera ? sourceCamera.Get() : Camera::Main(); }
    void SourceCamera(Camera* value) { sourceCamera = value; }
    Transform* Target() const { return target; }
    void Target(Transform* value);
    Camera* CanvasCamera() const;
    void UpdateRectTransform();

    void OnEnable() override { UpdateRectTransform(); }
    void OnAfterFrame() override { UpdateRectTransform(); }

private:
    std::optional<ObjectPhysicsInfo> physicsInfo;

    DESCRIBE(RectMatchWorldBounds, Component, (sourceCamera, target),
        ((void(Camera*))SourceCamera, (void(Transform*))Target, UpdateRectTransform, CanvasCamera))
};

}
