#include "framework/saves/Savable.h"

namespace framework {

namespace {

SaveData objects;
const ResetAtStart forgetObjects{[] { objects.Clear(); }};

/// Writes the records of the preferences in time.
class PreferencesSetter : public Component
{
public:
    void OnAppPause(bool) override { PreferencesJsonObjectSaver::SetJsonObjectsToPreferences(); }
    void OnAppQuit() override { PreferencesJsonObjectSaver::SetJsonObjectsToPreferences(); }

    DESCRIBE(PreferencesSetter, Component, ())
};
Ref<PreferencesSetter> setter;

}

SaveData& PreferencesJsonObjectSaver::Read(std::string_view key)
{
    if (!setter) {
        setter = SceneObject::Make("PreferencesSetter")->Add<PreferencesSetter>();
        KeepAcrossLoads(setter->object);
    }
    if (!objects.HasJsonObject(key) && Preferences::Has(key))
        objects.jsonStrings.Set(key, Preferences::GetString(key));
    return objects;
}

void PreferencesJsonObjectSaver::DeleteJsonObject(std::string_view key)
{
    objects.DeleteJsonObject(key);
    Preferences::Delete(key);
}

void PreferencesJsonObjectSaver::SetJsonObjectsToPreferences()
{
    objects.OnBeforeSerialize();
    for (const auto& [key, text] : objects.jsonStrings)
        Preferences::SetString(key, text);
}

}
