/*
 * Keeps living records by key and carries them to and from the preferences as texts. A text stays
 * in the shared document only until the next read or write, while a record stays there and is
 * written on pause or quit.
 */
#include "framework/saves/Savable.h"

namespace framework {

namespace {

SaveData objects;
const ResetAtStart forgetObjects{[] { objects.Clear(); }};

/// Texts were only asked about and may be out of date; but those that proved damaged exist nowhere else.
void DropTexts()
{
    for (const auto& [key, text] : objects.jsonStrings)
        if (key.ends_with("_damaged"))
            Preferences::SetString(key, text);
    objects.jsonStrings.Clear();
}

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
        // Without this the setter would go with its scene, and later changes would not be written
        // on pause or quit.
        KeepAcrossLoads(setter->object);
    }
    DropTexts();
    // A living record goes before the stored text, which may be older.
    if (!objects.HasJsonObject(key) && Preferences::Has(key))
        objects.jsonStrings.Set(key, Preferences::GetString(key));
    return objects;
}

void PreferencesJsonObjectSaver::DeleteJsonObject(std::string_view key)
{
    objects.DeleteJsonObject(key);
    // Needed as well, or the next `Read` would bring the record back from its text.
    Preferences::Delete(key);
}

void PreferencesJsonObjectSaver::SetJsonObjectsToPreferences()
{
    DropTexts();
    objects.OnBeforeSerialize();
    for (const auto& [key, text] : objects.jsonStrings)
        Preferences::SetString(key, text);
    objects.jsonStrings.Clear();
}

}
