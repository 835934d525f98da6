// Single values that are saved.
#pragma once
#include "engine/system/Preferences.h"
#include "engine/system/Reset.h"
#include "engine/text/DateTime.h"
#include "framework/saves/SaveFile.h"

namespace framework {

enum class SaveLocation
{
    Runtime = -1,    ///< Kept in memory, and never written.
    Preferences = 0, ///< Belongs to the machine rather than to a save.
    SaveData = 1     ///< The save in use, or a document that was named.
};
DESCRIBE_ENUM(SaveLocation, Runtime, Preferences, SaveData)

/// Living records that belong to the preferences. They are written when the game is paused, goes on or ends.
class PreferencesJsonObjectSaver
{
public:
    template<class T>
    static std::shared_ptr<T> GetJsonObject(std::string_view key)
    {
        return Read(key).GetJsonObject<T>(key);
    }
    template<class T>
    static void SetJsonObject(std::string_view key, std::shared_ptr<T> record)
    {
        Read(key).SetJsonObject(key, std::move(record));
    }
    static bool HasJsonObject(std::string_view key) { return Read(key).HasJsonObject(key); }
    static void DeleteJsonObject(std::string_view key);
    static void SetJsonObjectsToPreferences();

private:
    static SaveData& Read(std::string_view key);
};

/// How values of a kind lie in a document, or in the preferences when there is none.
template<class T>
struct SavedForm
{
    using Stored = std::conditional_t<std::is_same_v<T, bool> || std::is_enum_v<T>, int, T>;

    static bool Has(SaveData* data, const std::string& key)
    {
        return data ? data->Values<Stored>().Has(key) : Preferences::Has(key);
    }
    static T Load(SaveData* data, const std::string& key)
    {
        const Stored stored = data ? data->Values<Stored>().Get(key) : FromPreferences(key, Stored());
        if constexpr (std::is_same_v<T, bool>)
            return stored > 0;
        else
            return static_cast<T>(stored);
    }
    static void Save(SaveData* data, const std::string& key, const T& value)
    {
        if (data)
            data->Values<Stored>().Set(key, static_cast<Stored>(value));
        else
            ToPreferences(key, static_cast<Stored>(value));
    }
    static void Delete(SaveData* data, const std::string& key)
    {
        data ? data->Values<Stored>().Remove(key) : Preferences::Delete(key);
    }

private:
    static int FromPreferences(const std::string& key, int) { return Preferences::GetInt(key); }
    static float FromPreferences(const std::string& key, float) { return Preferences::GetFloat(key); }
    static std::string FromPreferences(const std::string& key, const std::string&)
    {
        return Preferences::GetString(key);
    }
    static void ToPreferences(const std::string& key, int value) { Preferences::SetInt(key, value); }
    static void ToPreferences(const std::string& key, float value) { Preferences::SetFloat(key, value); }
    static void ToPreferences(const std::string& key, const std::string& value)
    {
        Preferences::SetString(key, value);
    }
};
template<class T>
struct SavedForm<std::shared_ptr<T>>
{
    static bool Has(SaveData* data, const std::string& key)
    {
        return data ? data->HasJsonObject(key) : PreferencesJsonObjectSaver::HasJsonObject(key);
    }
    static std::shared_ptr<T> Load(SaveData* data, const std::string& key)
    {
        return data ? data->GetJsonObject<T>(key) : PreferencesJsonObjectSaver::GetJsonObject<T>(key);
    }
    static void Save(SaveData* data, const std::string& key, const std::shared_ptr<T>& value)
    {
        data ? data->SetJsonObject(key, value) : PreferencesJsonObjectSaver::SetJsonObject(key, value);
    }
    static void Delete(SaveData* data, const std::string& key)
    {
        data ? data->DeleteJsonObject(key) : PreferencesJsonObjectSaver::DeleteJsonObject(key);
    }
};

/// A value that is saved under a key. It follows the save in use, and only what differs from the default is
/// stored.
template<class T>
class Savable
{
public:
    /// With the value it had before.
    Event<Savable*, T> ValueChanged;

    explicit Savable(std::string key, T defaultValue = {}, SaveLocation location = SaveLocation::SaveData)
        : key(std::move(key)), defaultValue(std::move(defaultValue)), location(location)
    {}
    /// In a document of its own; none means the save in use.
    Savable(std::string key, T defaultValue, std::shared_ptr<SaveData> data)
        : Savable(std::move(key), std::move(defaultValue))
    {
        this->data = std::move(data);
    }

    T Value() const { return HasBeenSaved() ? SavedForm<T>::Load(Data(), key) : defaultValue; }
    void Value(const T& value)
    {
        T old = Value();
        if (old == value)
            return;
        if (value == defaultValue)
            SavedForm<T>::Delete(Data(), key);
        else
            SavedForm<T>::Save(Data(), key, value);
        ValueChanged.Raise(this, std::move(old));
    }
    bool HasBeenSaved() const { return SavedForm<T>::Has(Data(), key); }
    void Delete()
    {
        T old = Value();
        SavedForm<T>::Delete(Data(), key);
        ValueChanged.Raise(this, std::move(old));
    }

    void UpdateMax(const T& value) { Value(std::max(Value(), value)); }
    void UpdateMin(const T& value) { Value(std::min(Value(), value)); }

private:
    SaveData* Data() const
    {
        static SaveData runtimeData;
        static const ResetAtStart forget{[] { runtimeData.Clear(); }};
        switch (location) {
        case SaveLocation::Runtime:
            return &runtimeData;
        case SaveLocation::Preferences:
            return nullptr;
        default:
            return data ? data.get() : SaveFileStorage::Active().Data().get();
        }
    }

    std::string key;
    T defaultValue;
    SaveLocation location;
    std::shared_ptr<SaveData> data;
};
using SavableInt = Savable<int>;
using SavableFloat = Savable<float>;
using SavableBool = Savable<bool>;
using SavableString = Savable<std::string>;
template<class T>
using SavableEnum = Savable<T>;

/// A whole record that is saved under a key. It is changed in place and needs no further call.
template<class T>
class SavableJsonObject : public Savable<std::shared_ptr<T>>
{
    using Base = Savable<std::shared_ptr<T>>;

public:
    explicit SavableJsonObject(std::string key, SaveLocation location = SaveLocation::SaveData)
        : Base(std::move(key), nullptr, location)
    {}
    SavableJsonObject(std::string key, std::shared_ptr<SaveData> data)
        : Base(std::move(key), nullptr, std::move(data))
    {}

    /// Made when there is none.
    std::shared_ptr<T> ValueNotNull()
    {
        std::shared_ptr<T> value = this->Value();
        if (!value)
            this->Value(value = std::make_shared<T>());
        return value;
    }
};

/// A date that is saved under a key; 9 May 1985 until then.
class SavableDateTime : public SavableString
{
public:
    using Savable::Savable;

    engine::DateTime DateTime() const
    {
        return DateTime::FromBinaryText(Value()).value_or(engine::DateTime(1985, 5, 9));
    }
    void DateTime(const engine::DateTime& value) { Value(value.ToBinaryText()); }
};

}
