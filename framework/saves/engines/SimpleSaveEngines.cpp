/*
 * Two engines that finish each operation before the call returns, one on top of the preferences
 * and one on a map in memory. Both use the save file's name as key and report every end through
 * the base class, so listeners run inside the call.
 */
#include "framework/saves/engines/SimpleSaveEngines.h"
#include "engine/system/Preferences.h"
#include "framework/saves/SaveFile.h"

namespace framework {

bool PreferencesSaveEngine::PreferencesSave(const std::string& key, const std::string& text)
{
    Preferences::SetString(key, text);
    // The save counts as successful only if the flush does.
    return Preferences::Flush();
}

std::optional<std::string> PreferencesSaveEngine::PreferencesLoad(const std::string& key)
{
    return Preferences::Has(key) ? std::optional(Preferences::GetString(key)) : std::nullopt;
}

bool PreferencesSaveEngine::PreferencesDelete(const std::string& key)
{
    // Asked before the deletion, since afterwards there is no telling whether there was anything
    // to delete.
    const bool existed = Preferences::Has(key);
    Preferences::Delete(key);
    return existed;
}

void PreferencesSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    OnSaveStarted();
    // A null file is never written; the result is a failure with an empty message.
    OnSaveCompleted({saveFile, saveFile && PreferencesSave(saveFile->Name(), saveDataString), ""});
}

void PreferencesSaveEngine::Load(SaveFile* saveFile)
{
    // The optional keeps a missing key apart from a stored empty text, which loads successfully.
    const auto text = saveFile ? PreferencesLoad(saveFile->Name()) : std::nullopt;
    Result result{saveFile, true, ""};
    if (!text)
        result.FailWithMessage(Strings::Format("Preferences failed to load {0}", saveFile));
    OnLoadCompleted(result, text.value_or(""));
}

void PreferencesSaveEngine::Delete(SaveFile* saveFile)
{
    Result result{saveFile, true, ""};
    if (!saveFile || !PreferencesDelete(saveFile->Name()))
        result.FailWithMessage(Strings::Format("Preferences failed to delete {0}", saveFile));
    OnDeleteCompleted(result);
}

// A null file gets a key too, so the dictionary engine needs no null checks of its own.
static std::string KeyOf(const SaveFile* saveFile) { return saveFile ? saveFile->Name() : ""; }
static std::string MissingKey(const std::string& key)
{
    return "TempSaveEngine Dictionary doesn't has key: " + key;
}

void TempSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    OnSaveStarted();
    dataStringDict[KeyOf(saveFile)] = saveDataString;
    OnSaveCompleted({saveFile, true, ""});
}

void TempSaveEngine::Load(SaveFile* saveFile)
{
    // The text is handed to listeners as a copy, because one of them may save or delete this very
    // entry while the event runs.
    const auto found = dataStringDict.find(KeyOf(saveFile));
    if (found == dataStringDict.end())
        OnLoadCompleted({saveFile, false, MissingKey(KeyOf(saveFile))}, "");
    else
        OnLoadCompleted({saveFile, true, ""}, std::string(found->second));
}

void TempSaveEngine::Delete(SaveFile* saveFile)
{
    const bool existed = dataStringDict.erase(KeyOf(saveFile));
    OnDeleteCompleted({saveFile, existed, existed ? "" : MissingKey(KeyOf(saveFile))});
}

}
