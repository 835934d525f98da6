#pragma once
#include "engine/data/Json.h"
#include "framework/saves/SerializableDictionary.h"

namespace framework {

/// A save document: numbers and texts by key, and whole records that stay alive and are written when the
/// document is.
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
    StringDictionary jsonStrings;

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

    /// The living record under a key, or none. What is changed in it is saved with the document.
    template<class T>
    std::shared_ptr<T> GetJsonObject(std::string_view key)
    {
        return std::static_pointer_cast<T>(GetJsonObject(key, TypeOf<T>()));
    }
    template<class T>
    void SetJsonObject(std::string_view key, std::shared_ptr<T> record)
    {
        objects.insert_or_assign(std::string(key), Living{&TypeOf<T>(), std::move(record)});
    }
    bool HasJsonObject(std::string_view key) const { return objects.contains(key) || jsonStrings.Has(key); }
    void DeleteJsonObject(std::string_view key);

    std::string Json() { return ToJson(*this); }
    /// Also leaves the living records to those who hold them. Text that can't be read changes nothing and
    /// throws.
    void Json(std::string_view text);
    void Clear();
    bool IsEmpty();

    void OnBeforeSerialize();
    void OnAfterDeserialize();

    DESCRIBE(SaveData, void, (ints, floats, strings, jsonStrings))

private:
    struct Living
    {
        const TypeInfo* type;
        std::shared_ptr<void> record;
    };
    std::shared_ptr<void> GetJsonObject(std::string_view key, const TypeInfo& type);

    std::map<std::string, Living, std::less<>> objects;
};

}
