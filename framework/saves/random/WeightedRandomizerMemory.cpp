/*
 * Hands out a memory by key. Settings with a SaveData of their own bypass the map and wrap that
 * document on each call, while the others share one entry per key.
 */
#include "framework/saves/random/WeightedRandomizerMemory.h"

namespace framework {

namespace {

using Memory = SavableJsonObject<WeightedRandomizerMemory>;

std::map<std::string, Memory> memories;
const ResetAtStart forget{[] { memories.clear(); }};

}

std::shared_ptr<WeightedRandomizerMemory> WeightedRandomizerMemoryStorage::GetMemory(
    const WeightedRandomizerMemorySettings& settings)
{
    const std::string key = "wrnd-" + settings.memoryKey;
    if (settings.saveData)
        return Memory(key, settings.saveData).ValueNotNull();
    return memories.try_emplace(key, key, settings.saveMethod).first->second.ValueNotNull();
}

}
