/*
 * Orders the destruction of the target, at creation if there is no delay and otherwise at start,
 * then disables itself. Target and delay are read at that moment, so they have to be set before.
 */
#pragma once
#include "framework/Framework.h"

namespace framework {

/// Destroys an object; its own if none is named.
class AutoDestruct : public Component
{
public:
    Ref<SceneObject> target;
    float delay = 3;

    SceneObject* Target() const { return target ? target.Get() : object; }
    void Target(SceneObject* value) { target = value; }
    Transform* TargetTransform() const { return Target()->transform; }
    void TargetTransform(Transform* value) { target = value ? value->object : nullptr; }
    float Delay() const { return delay; }
    void Delay(float value) { delay = value; }

    void Destruct()
    {
        if (delay > 0)
            Destroy(Target(), delay);
        else
            Destroy(Target());
        Enabled(false);
    }

    void OnCreate() override
    {
        // A disabled component waits here, so that it can be enabled later and act from OnStart.
        if (delay <= 0 && Enabled())
            Destruct();
    }
    void OnStart() override { Destruct(); }

private:
    DESCRIBE(AutoDestruct, Component, (target, delay),
        ((void(SceneObject*))Target, (void(Transform*))TargetTransform, (void(float))Delay, Destruct))
};

}
