/*
 * Carries chosen values across a clearing or reverting of the save document. SaveProtectedValues
 * copies them into a document of its own, and RestoreProtectedValues writes them back once the
 * caller has replaced the contents, so the two must be called in that order around the change. The
 * language option is kept apart, through SavedLanguageOption.
 */
#include "framework/saves/SaveFileValuesProtector.h"
#include "framework/saves/SavableAssets.h"
#include "framework/saves/SavedLanguageOption.h"

namespace framework {

void SaveFileValuesProtector::SaveProtectedValues()
{
    // Made anew each time, so nothing from an earlier round is restored.
    protectedSaveData = std::make_shared<SaveData>();
    for (SavableIntAsset* asset : savableIntAssets)
        if (asset)
            protectedSaveData->SetInt(asset->Name(), asset->Value());
    const std::shared_ptr<SaveData> data = SaveFileStorage::Active().Data();
    // Assets and keys share one table, so a key that equals an asset's name replaces that asset's
    // value here.
    for (const std::string& key : intKeys)
        protectedSaveData->SetInt(key, data->GetInt(key));
    for (const std::string& key : floatKeys)
        protectedSaveData->SetFloat(key, data->GetFloat(key));
    for (const std::string& key : stringKeys)
        protectedSaveData->SetString(key, data->GetString(key));
    // Kept as plain text, so the types of the stored objects needn't be known.
    for (const std::string& key : jsonKeys)
        protectedSaveData->jsonStrings.Set(key, data->JsonOf(key));
    if (logInfo)
        Log::Info(
            {}, "{0}: {1} = {2}", "SaveProtectedValues", "protectedSaveData", protectedSaveData->ToString());

    // Emptied first, or a language from an earlier round could come back after the option was
    // switched off.
    savedLanguageOption.reset();
    if (protectLocalizationLanguageOption)
        savedLanguageOption = SavedLanguageOption::read();
    if (savedLanguageOption && logInfo)
        Log::Info({}, "{0}: Localization language = {1}", "SaveProtectedValues",
            SavedLanguageOption::name(*savedLanguageOption));
}

void SaveFileValuesProtector::RestoreProtectedValues()
{
    if (protectedSaveData) {
        for (SavableIntAsset* asset : savableIntAssets)
            if (asset)
                asset->Value(protectedSaveData->GetInt(asset->Name()));
        // Fetched again because clearing the root also removes its slots; the document fetched
        // earlier may no longer belong to it.
        const std::shared_ptr<SaveData> data = SaveFileStorage::Active().Data();
        for (const std::string& key : intKeys)
            data->SetInt(key, protectedSaveData->GetInt(key));
        for (const std::string& key : floatKeys)
            data->SetFloat(key, protectedSaveData->GetFloat(key));
        for (const std::string& key : stringKeys)
            data->SetString(key, protectedSaveData->GetString(key));
        // Empty text is skipped, so an object that was missing isn't added, whereas missing
        // numbers come back as 0.
        for (const std::string& key : jsonKeys)
            if (const std::string text = protectedSaveData->jsonStrings.Get(key); !text.empty())
                data->jsonStrings.Set(key, text);
        if (logInfo)
            Log::Info({}, "{0} after restoring values by keys: {1}", "activeSaveFileData", data->ToString());
    } else {
        Log::Warning("protectedSaveData is null! Cannot restore protected values by keys.");
    }
    if (!protectLocalizationLanguageOption || !savedLanguageOption)
        return;
    if (logInfo)
        Log::Info(
            {}, "Localization language restored to {0}", SavedLanguageOption::name(*savedLanguageOption));
    SavedLanguageOption::write(*savedLanguageOption);
}

}
