#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;

/// Draws the camera a little toward its object, if that has the tag "CameraPointOfInterest".
class CameraPointOfInterest : public Component
{
public:
    float radius = 0.5f; ///< Distances count from a ball of this size.
    float weight = 1;

    float Radius() const { return radius; }
    void Radius(float value) { radius = value; }
    float Weight() const { return weight; }
    void Weight(float value) { weight = value; }

    DESCRIBE(CameraPointOfInterest, Component, (radius, weight), ((void(float))Radius, (void(float))Weight))
};

/// Hangs a point of interest on a thing, as large as that looks.
class CameraPointOfInterestBuilder : public Component
{
public:
    Ref<Transform> target;
    Ref<SceneObject> pointTemplate;
    float weight = 1;

    void Build() { Build(target.Get()); }
    void Build(Transform* thing);
    void Build(GameEntity* targetEntity);

    DESCRIBE(CameraPointOfInterestBuilder, Component, (target, pointTemplate, weight),
        ((void())Build, (void(Transform*))Build, (void(GameEntity*))Build))
};

}
