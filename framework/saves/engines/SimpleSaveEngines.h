// Save engines that need no service and are done within each call.
#pragma once
#include "framework/saves/engines/SaveEngine.h"

namespace framework {

/// Keeps saves among the preferences, under the names of their files.
class PreferencesSaveEngine : public SaveEngine
{
public:
    bool Available() const override { return true; }
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;

protected:
    static bool PreferencesSave(const std::string& key, const std::string& text);
    static std::optional<std::string> PreferencesLoad(const std::string& key);
    static bool PreferencesDelete(const std::string& key);

    DESCRIBE(PreferencesSaveEngine, SaveEngine, ())
};

/// Keeps saves in memory, until the game ends: the last resort.
class TempSaveEngine : public SaveEngine
{
public:
    bool Available() const override { return true; }
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;

private:
    std::map<std::string, std::string> dataStringDict;

    DESCRIBE(TempSaveEngine, SaveEngine, ())
};

}
