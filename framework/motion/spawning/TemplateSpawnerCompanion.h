/*
 * Ties a component to a spawner's Spawned event for as long as it is enabled, and leaves the work
 * on each copy to OnSpawned. To swap templateSpawner, disable the companion first, since OnDisable
 * unsubscribes from whichever spawner is set then.
 */
#pragma once
#include "framework/motion/spawning/TemplateSpawner.h"

namespace framework {

/// Base of those that do something to each copy that a spawner makes.
class TemplateSpawnerCompanion : public Component
{
public:
    Ref<TemplateSpawner> templateSpawner;

    void OnEnable() override
    {
        if (templateSpawner)
            templateSpawner->Spawned.Add(this, &TemplateSpawnerCompanion::OnSpawned);
    }
    void OnDisable() override
    {
        if (templateSpawner)
            templateSpawner->Spawned.Remove(this, &TemplateSpawnerCompanion::OnSpawned);
    }
    void OnAuthored() override { templateSpawner = GetAbove<TemplateSpawner>(); }

protected:
    virtual void OnSpawned(TemplateSpawner* spawner, SceneObject* instance) = 0;

    DESCRIBE(TemplateSpawnerCompanion, Component, (templateSpawner))
};

}
