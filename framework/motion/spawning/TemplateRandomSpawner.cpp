/*
 * Draws one entry of the list by its scaled weight and lends its template to a spawner, which
 * makes the copies. The randomizer is built anew for each draw or query, so changed weights count
 * at once.
 */
#include "framework/motion/spawning/TemplateRandomSpawner.h"
#include "framework/saves/random/WeightedRandomizer.h"

namespace framework {

namespace {

using RandomSpawn = TemplateRandomSpawner::RandomSpawn;

// The entries' addresses are the keys, so GetPossibilityOf needs a reference into randomSpawns
// itself, not a copy of an entry.
WeightedRandomizer<const RandomSpawn*> Randomizer(const std::vector<RandomSpawn>& spawns)
{
    WeightedRandomizer<const RandomSpawn*> randomizer;
    for (const RandomSpawn& spawn : spawns)
        randomizer.Add(&spawn, spawn.ScaledWeight());
    return randomizer;
}

}

void TemplateRandomSpawner::SpawnRandomly()
{
    const RandomSpawn* chosen = Randomizer(randomSpawns).GetRandomElement();
    if (!chosen || !chosen->HasTemplatesToSpawn()) {
        onSpawnNothing.Raise();
        return;
    }
    TemplateSpawner* spawner = chosen->overrideSpawner ? chosen->overrideSpawner : defaultSpawner;
    if (!spawner) {
        Log::Warning(this, "No defaultSpawner for {0}, spawn failed.", *this);
        return;
    }
    // The spawner keeps this template after the call.
    spawner->Template(chosen->template_);
    spawner->Spawn(chosen->count);
    onSpawnTemplates.Raise();
}

float TemplateRandomSpawner::GetPossibilityOf(const RandomSpawn& spawn) const
{
    return Randomizer(randomSpawns).GetPossibilityOf(&spawn);
}

void TemplateRandomSpawner::OnEnable()
{
    if (spawnOnAwake)
        SpawnRandomly();
}

}
