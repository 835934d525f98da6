#pragma once
#include "framework/wiring/Events.h"
#include "game/props/sensing/Sense.h"

namespace game {

/// Chooses one of the things that a sensor senses, for others to look at or go for.
class SenseAim : public Component
{
public:
    Ref<Sense> sense;
    TransformEvent onTargetTransformChange;
    bool logInfo = false;

    SceneObject* AimTarget() const { return aimTarget; }
    void AimTarget(SceneObject* value);
    void Aim();

    void OnAuthored() override { sense = GetAbove<Sense>(); }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

protected:
    virtual SceneObject* GetAimTarget(Sense::Objects& sensed) = 0;

private:
    void OnSenseUpdated(Sense*) { Aim(); }

    Ref<SceneObject> aimTarget;

    DESCRIBE(
        SenseAim, Component, (sense, onTargetTransformChange, logInfo), (Aim, (void(SceneObject*))AimTarget))
};

}
