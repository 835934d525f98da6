#pragma once
#include "framework/saves/Savable.h"

namespace framework {

/// What was drawn lately, the latest last. It is saved.
struct WeightedRandomizerMemory
{
    std::vector<std::string> pastChoiceIdentifiers;

    /// Made of how the element reads, for those that have no identifier of their own.
    template<class T>
    static std::string AutoMemoryIdentifier(const T& element)
    {
        if constexpr (requires { element == nullptr; })
            if (element == nullptr)
                return "null";
        return ToText(element);
    }

    DESCRIBE(WeightedRandomizerMemory, void, (pastChoiceIdentifiers))
};

/// Where a randomizer remembers its choices, and how much it avoids them.
struct WeightedRandomizerMemorySettings
{
    std::string memoryKey; ///< Those with the same key share a memory; without one there is none.
    float pastChoiceWeightScale = 0.01f; ///< What is left of a weight after each remembered choice.
    SaveLocation saveMethod = SaveLocation::SaveData;
    bool logInfo = false;
    std::shared_ptr<SaveData> saveData; ///< A document of its own; given by code.

    bool UseMemory() const { return !memoryKey.empty(); }

    DESCRIBE(WeightedRandomizerMemorySettings, void, (memoryKey, pastChoiceWeightScale, saveMethod, logInfo),
        (UseMemory))
};

class WeightedRandomizerMemoryStorage
{
public:
    /// The first to ask for a key decides where its memory lies until the end of the program.
    static std::shared_ptr<WeightedRandomizerMemory> GetMemory(
        const WeightedRandomizerMemorySettings& settings);
};

}
