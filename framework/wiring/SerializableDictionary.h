#pragma once
#include "engine/system/App.h"
#include "framework/wiring/Table.h"

namespace framework {

/// A table that is stored as two lists. Code works with the table; the lists are as it was when it was last
/// read, written or changed by `SetKeyValue`. A record that holds one names it by a class of its own:
///     struct Prices : SerializableDictionary<std::string, int> { DESCRIBE(Prices, SerializableDictionary,
///     ()) };
template<class Key, class Value>
class SerializableDictionary : public Table<Key, Value>
{
public:
    using Dictionary = Table<Key, Value>;

    std::vector<Key> keys;
    std::vector<Value> values;

    /// Looks at the lists, as do the next two.
    bool IsEmpty() const { return keys.empty(); }
    /// The first key that has this value.
    bool TryGetKey(const Value& value, Key& key) const
    {
        const size_t place = std::find(values.begin(), values.end(), value) - values.begin();
        const bool found = place < std::min(keys.size(), values.size());
        key = found ? keys[place] : Key();
        return found;
    }
    /// For tools that edit the lists: what was only in the table is lost.
    void SetKeyValue(const typename Dictionary::Asked& key, Value value)
    {
        ValidateKeyValuePairs();
        const auto found = std::find(keys.begin(), keys.end(), key);
        if (found == keys.end()) {
            keys.emplace_back(key);
            values.push_back(std::move(value));
        } else {
            values[found - keys.begin()] = std::move(value);
        }
        UpdateDictionary();
    }

    /// Of a repeated key the last value counts; keys without a value, and none as a key, are left out.
    void UpdateDictionary()
    {
        this->Clear();
        this->Reserve(keys.size());
        for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) {
            if constexpr (requires { keys[i] == nullptr; })
                if (keys[i] == nullptr)
                    continue;
            this->Set(keys[i], values[i]);
        }
    }
    void FillKeyValuesByDictionary()
    {
        keys.clear();
        values.clear();
        keys.reserve(this->Count());
        values.reserve(this->Count());
        for (const auto& [key, value] : *this) {
            keys.push_back(key);
            values.push_back(value);
        }
    }
    void ValidateKeyValuePairs() { values.resize(keys.size()); }

    /// While a file is being authored the lists are what counts.
    void OnBeforeSerialize() { App::IsPlaying() ? FillKeyValuesByDictionary() : ValidateKeyValuePairs(); }
    void OnAfterDeserialize() { UpdateDictionary(); }

    DESCRIBE(SerializableDictionary, void, (keys, values))
};

/// The same by the values of an enumeration, which are stored as numbers.
template<class Key, class Value>
using SerializableEnumKeyDictionary = SerializableDictionary<Key, Value>;

/// The lists of a dictionary for the log, a line for each key.
template<class Named>
std::string Listing(const Named& dictionary)
{
    std::string text = TypeOf<Named>().name + " {\n";
    for (size_t i = 0; i < dictionary.keys.size(); ++i) {
        const bool hasValue = i < dictionary.values.size();
        text += (i ? "\n\t" : "\t") + ToText(dictionary.keys[i]) + ": " +
            ToText(hasValue ? dictionary.values[i] : typename decltype(dictionary.values)::value_type());
    }
    return text + "\n}";
}

}
