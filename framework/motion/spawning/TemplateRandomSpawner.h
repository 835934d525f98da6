#pragma once
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/NumberStack.h"

namespace framework {

/// Toolbox: Spawns one of several templates by chance, through other spawners.
class TemplateRandomSpawner : public Component
{
public:
    struct RandomSpawn
    {
        Ref<SceneObject> template_;
        int count = 1;
        float weight = 1;
        NumberScaler weightScale;
        Ref<TemplateSpawner> overrideSpawner; ///< None: the default one.

        float Weight() const { return weight; }
        void Weight(float value) { weight = std::max(value, 0.0f); }
        float ScaledWeight() const { return weight * weightScale.Value(); }
        bool HasTemplatesToSpawn() const { return template_ && count > 0; }

        DESCRIBE(RandomSpawn, void, (template_, count, weight, weightScale, overrideSpawner),
            (ScaledWeight, HasTemplatesToSpawn))
    };

    Ref<TemplateSpawner> defaultSpawner;
    std::vector<RandomSpawn> randomSpawns{1};
    bool spawnOnAwake = false; ///< Whenever it is enabled.
    BoundEvent<> onSpawnTemplates;
    BoundEvent<> onSpawnNothing;

    void SpawnRandomly();
    /// How likely an entry of the list is, 0 to 1.
    float GetPossibilityOf(const RandomSpawn& spawn) const;

    void OnEnable() override;
    void OnAuthored() override { defaultSpawner = Get<TemplateSpawner>(); }

private:
    DESCRIBE(TemplateRandomSpawner, Component,
        (defaultSpawner, randomSpawns, spawnOnAwake, onSpawnTemplates, onSpawnNothing), (SpawnRandomly))
};

}
