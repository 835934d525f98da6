#pragma once
#include "framework/saves/SaveData.h"

namespace framework {

enum class LocalizationLanguageTypes;
class SavableIntAsset;

/// What belongs to the player rather than to one game, and so outlives a new beginning: options, counters,
/// the language.
class SaveFileValuesProtector
{
public:
    std::vector<Ref<SavableIntAsset>> savableIntAssets;
    // Of the document in use.
    std::vector<std::string> intKeys;
    std::vector<std::string> floatKeys;
    std::vector<std::string> stringKeys;
    std::vector<std::string> jsonKeys;
    bool protectLocalizationLanguageOption = true;
    bool logInfo = false;

    void SaveProtectedValues();
    /// What was missing is there afterwards, as 0 or empty.
    void RestoreProtectedValues();

    DESCRIBE(SaveFileValuesProtector, void,
        (savableIntAssets, intKeys, floatKeys, stringKeys, jsonKeys, protectLocalizationLanguageOption,
            logInfo))

private:
    std::shared_ptr<SaveData> protectedSaveData;
    std::optional<LocalizationLanguageTypes> savedLanguageOption;
};

}
