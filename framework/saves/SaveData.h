#pragma once
#include "engine/data/Json.h"
#include "framework/wiring/SerializableDictionary.h"

namespace framework {

/// A save document: numbers and texts by key, and whole records that stay alive and are written when the
/// document is. Documents may lie in documents.
class SaveData
{
public:
    struct IntDictionary : SerializableDictionary<std::string, int>
    {
        DESCRIBE(IntDictionary, SerializableDictionary, ())
    };
    struct FloatDictionary : SerializableDictionary<std::string, float>
    {
        DESCRIBE(FloatDictionary, SerializableDictionary, ())
    };
    struct StringDictionary : SerializableDictionary<std::string, std::string>
    {
        DESCRIBE(StringDictionary, SerializableDictionary, ())
    };

    IntDictionary ints;
    FloatDictionary floats;
    StringDictionary strings;
    StringDictionary jsonStrings; ///< The records as text, as they were when the document was last written.

    SaveData() = default;
    explicit SaveData(std::string_view json) { Json(json); }

    // One key may hold a value of each kind. What is missing reads as 0 or empty.
    int GetInt(std::string_view key) const { return ints.Get(key); }
    void SetInt(std::string_view key, int value) { ints.Set(key, value); }
    bool HasInt(std::string_view key) const { return ints.Has(key); }
    void DeleteInt(std::string_view key) { ints.Remove(key); }
    float GetFloat(std::string_view key) const { return floats.Get(key); }
    void SetFloat(std::string_view key, float value) { floats.Set(key, value); }
    bool HasFloat(std::string_view key) const { return floats.Has(key); }
    void DeleteFloat(std::string_view key) { floats.Remove(key); }
    std::string GetString(std::string_view key) const { return strings.Get(key); }
    void SetString(std::string_view key, std::string value) { strings.Set(key, std::move(value)); }
    bool HasString(std::string_view key) const { return strings.Has(key); }
    void DeleteString(std::string_view key) { strings.Remove(key); }
    /// The table of ints, floats or strings.
    template<class T>
    auto& Values()
    {
        if constexpr (std::is_same_v<T, int>)
            return ints;
        else if constexpr (std::is_same_v<T, float>)
            return floats;
        else
            return strings;
    }

    /// The living record under a key, or none. What is changed in it is saved with the document. Reading,
    /// clearing or reverting the document leaves it to those who hold it, so ask again each time.
    template<class T>
    std::shared_ptr<T> GetJsonObject(std::string_view key)
    {
        return std::static_pointer_cast<T>(GetJsonObject(key, TypeOf<T>()));
    }
    template<class T>
    void SetJsonObject(std::string_view key, std::shared_ptr<T> record)
    {
        const TypeInfo& type = record ? TypeOf<T>().Exact(record.get()) : TypeOf<T>();
        objects.Set(key, {&type, std::move(record)});
    }
    bool HasJsonObject(std::string_view key) const { return objects.Has(key) || jsonStrings.Has(key); }
    void DeleteJsonObject(std::string_view key);
    /// The record as it would be written now; empty if there is none.
    std::string JsonOf(std::string_view key) const;

    std::string Json() { return ToJson(*this); }
    /// Text that is no document changes nothing and throws a JsonError; so does no text, but without a word.
    void Json(std::string_view text);
    void Clear() { *this = {}; }
    /// As it was last read or written.
    bool IsEmpty() const;
    float SizeInKiloBytes() { return static_cast<float>(Json().size()) / 1024; }
    /// All it holds, for the log.
    std::string ToString() const;

    void OnBeforeSerialize();
    void OnAfterDeserialize();

    DESCRIBE(SaveData, void, (ints, floats, strings, jsonStrings))

private:
    struct Living
    {
        const TypeInfo* type = nullptr;
        std::shared_ptr<void> record;
    };
    std::shared_ptr<void> GetJsonObject(std::string_view key, const TypeInfo& type);

    Table<std::string, Living> objects;
};

}
