#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// A radius sensor with hysteresis: it keeps the list of the objects of some kind that are near.
class Sense : public Component
{
public:
    using Objects = std::vector<Ref<SceneObject>>;
    using SensedSceneObjectEventHandler = Event<Sense*, SceneObject*>;

    Ref<IntBehaviour> syncSensedCount;
    float radius = 5;
    float exitBonusRadius = 0; ///< So much farther something must go to be lost again.
    Color myGizmoColor = Color::Red;

    Event<Sense*> SenseUpdated;
    SensedSceneObjectEventHandler Entered, Exited; ///< What was destroyed exits as none.

    float Radius() const { return radius; }
    void Radius(float value) { radius = std::max(value, 0.0f); }
    float ExitBonusRadius() const { return exitBonusRadius; }
    void ExitBonusRadius(float value) { exitBonusRadius = std::max(value, 0.0f); }
    float ExitRadius() const { return radius + exitBonusRadius; }
    /// In the order in which they came, unless an aimer has sorted them.
    Objects& SensedSceneObjects() { return sensedSceneObjects; }
    const Objects& SensedSceneObjects() const { return sensedSceneObjects; }

    void OnEnable() override;
    void OnFrame() override;
    void OnDrawGuides(bool isPicked) override;

protected:
    /// Adds all that could be sensed, however far away.
    virtual void FindSceneObjectsToSense(Objects& found) const = 0;

private:
    bool IsSensed(const Ref<SceneObject>& other) const;
    void Enter(const Ref<SceneObject>& other);
    void Exit(const Ref<SceneObject>& other);
    void OnSenseUpdated();

    Objects sensedSceneObjects, candidates, lost;

    DESCRIBE(Sense, Component, (syncSensedCount, radius, exitBonusRadius, myGizmoColor),
        ((void(float))Radius, (void(float))ExitBonusRadius, ExitRadius))
};

}
