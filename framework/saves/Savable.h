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

/// A value that is saved under a key. It is never remembered here, so it follows the save in use; and only
/// what differs from the default is stored.
template<class T>
class Savable
{
public:
    /// With the value it had before.
    Event<Savable*, T> ValueChanged;

    explicit Savable(
        std::string saveKey, T defaultValue = {}, SaveLocation saveLocation = SaveLocation::SaveData)
        : saveKey(std::move(saveKey)), defaultValue(std::move(defaultValue)), saveLocation(saveLocation)
    {}
    /// In a document of its own; none means the save in use.
    Savable(std::string saveKey, T defaultValue, std::shared_ptr<SaveData> saveData)
        : Savable(std::move(saveKey), std::move(defaultValue))
    {
        this->saveData = std::move(saveData);
    }
    virtual ~Savable() = default;

    T Value() const { return HasBeenSaved() ? Load(saveKey) : defaultValue; }
    void Value(const T& value)
    {
        T old = Value();
        if (old == value)
            return;
        if (value == defaultValue)
            Delete(saveKey);
        else
            Save(saveKey, value);
        ValueChanged.Raise(this, std::move(old));
    }
    bool HasBeenSaved() const { return HasBeenSavedWithKey(saveKey); }
    void Delete()
    {
        T old = Value();
        Delete(saveKey);
        ValueChanged.Raise(this, std::move(old));
    }

protected:
    virtual bool HasBeenSavedWithKey(const std::string& key) const = 0;
    virtual T Load(const std::string& key) const = 0;
    virtual void Save(const std::string& key, const T& value) = 0;
    virtual void Delete(const std::string& key) = 0;

    /// The document it lies in; none for the preferences.
    SaveData* Data() const
    {
        static SaveData runtimeTempSaveData;
        static const ResetAtStart forget{[] { runtimeTempSaveData.Clear(); }};
        switch (saveLocation) {
        case SaveLocation::Runtime:
            return &runtimeTempSaveData;
        case SaveLocation::Preferences:
            return nullptr;
        default:
            return saveData ? saveData.get() : SaveFileStorage::Active().Data().get();
        }
    }

private:
    std::string saveKey;
    T defaultValue;
    SaveLocation saveLocation;
    std::shared_ptr<SaveData> saveData;
};

/// One that lies as a plain value in its document, or as a living record.
template<class T>
class SavableValue : public Savable<T>
{
public:
    using Savable<T>::Savable, Savable<T>::Value, Savable<T>::Delete;

    void UpdateMax(const T& value) { Value(std::max(Value(), value)); }
    void UpdateMin(const T& value) { Value(std::min(Value(), value)); }

protected:
    bool HasBeenSavedWithKey(const std::string& key) const override
    {
        return SavedForm<T>::Has(this->Data(), key);
    }
    T Load(const std::string& key) const override { return SavedForm<T>::Load(this->Data(), key); }
    void Save(const std::string& key, const T& value) override
    {
        SavedForm<T>::Save(this->Data(), key, value);
    }
    void Delete(const std::string& key) override { SavedForm<T>::Delete(this->Data(), key); }
};
using SavableInt = SavableValue<int>;
using SavableFloat = SavableValue<float>;
using SavableBool = SavableValue<bool>;
using SavableString = SavableValue<std::string>;
template<class T>
using SavableEnum = SavableValue<T>;

/// A whole record that is saved under a key. It is changed in place and needs no further call.
template<class T>
class SavableJsonObject : public SavableValue<std::shared_ptr<T>>
{
    using Base = SavableValue<std::shared_ptr<T>>;

public:
    explicit SavableJsonObject(std::string saveKey, SaveLocation saveLocation = SaveLocation::SaveData)
        : Base(std::move(saveKey), nullptr, saveLocation)
    {}
    SavableJsonObject(std::string saveKey, std::shared_ptr<SaveData> saveData)
        : Base(std::move(saveKey), nullptr, std::move(saveData))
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

/// A date that is saved under a key; 9 May 1985 until then, if it has no default.
class SavableDateTime : public SavableString
{
public:
    using SavableString::SavableString;
    SavableDateTime(std::string saveKey, SaveLocation saveLocation)
        : SavableString(std::move(saveKey), "", saveLocation)
    {}
    SavableDateTime(std::string saveKey, std::shared_ptr<SaveData> saveData)
        : SavableString(std::move(saveKey), "", std::move(saveData))
    {}
    template<class Place = SaveLocation>
    SavableDateTime(
        std::string saveKey, const engine::DateTime& defaultDate, Place place = SaveLocation::SaveData)
        : SavableString(std::move(saveKey), defaultDate.ToBinaryText(), std::move(place))
    {}

    engine::DateTime DateTime() const
    {
        return DateTime::FromBinaryText(Value()).value_or(engine::DateTime(1985, 5, 9));
    }
    void DateTime(const engine::DateTime& value) { Value(value.ToBinaryText()); }
};

/// Lets scenes write the preferences to the disk.
class PreferencesAgent : public Component
{
public:
    void Save() { Preferences::Flush(); }

    DESCRIBE(PreferencesAgent, Component, (), (Save))
};

}
