#pragma once
#include "framework/Framework.h"

namespace framework {

/// A table that is saved as two lists, in the order in which its keys came. A record that holds one names it
/// by a class of its own: `struct Prices : SerializableDictionary<std::string, int> { DESCRIBE(Prices, ...)
/// };`
template<class Key, class Value>
class SerializableDictionary
{
    static constexpr bool isByText = std::is_same_v<Key, std::string>;
    using Asked = std::conditional_t<isByText, std::string_view, Key>;

public:
    std::vector<Key> keys;
    std::vector<Value> values;

    bool IsEmpty() const { return keys.empty(); }
    bool Has(const Asked& key) const { return places.contains(key); }
    const Value* Find(const Asked& key) const
    {
        auto found = places.find(key);
        return found == places.end() ? nullptr : &values[found->second];
    }
    Value* Find(const Asked& key)
    {
        return const_cast<Value*>(const_cast<const SerializableDictionary*>(this)->Find(key));
    }
    Value Get(const Asked& key, Value missing = {}) const
    {
        const Value* found = Find(key);
        return found ? *found : missing;
    }
    void Set(const Asked& key, Value value)
    {
        if (Value* found = Find(key)) {
            *found = std::move(value);
            return;
        }
        places.emplace(Key(key), keys.size());
        keys.emplace_back(key);
        values.push_back(std::move(value));
    }
    /// The last key takes the place of the one that goes.
    void Remove(const Asked& key)
    {
        auto found = places.find(key);
        if (found == places.end())
            return;
        const size_t place = found->second;
        places.erase(found);
        if (place + 1 < keys.size()) {
            keys[place] = std::move(keys.back());
            values[place] = std::move(values.back());
            places.find(keys[place])->second = place;
        }
        keys.pop_back();
        values.pop_back();
    }
    void Clear()
    {
        keys.clear();
        values.clear();
        places.clear();
    }
    /// The first key that has this value.
    bool TryGetKey(const Value& value, Key& key) const
    {
        const auto found = std::find(values.begin(), values.end(), value);
        key = found == values.end() ? Key() : keys[found - values.begin()];
        return found != values.end();
    }

    /// Mends lists of unequal length; of a repeated key the last value counts.
    void OnAfterDeserialize()
    {
        const std::vector<Key> readKeys = std::exchange(keys, {});
        std::vector<Value> readValues = std::exchange(values, {});
        places.clear();
        for (size_t i = 0; i < std::min(readKeys.size(), readValues.size()); ++i)
            Set(readKeys[i], std::move(readValues[i]));
    }

    DESCRIBE(SerializableDictionary, void, (keys, values))

private:
    struct TextHash
    {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<Key, size_t, std::conditional_t<isByText, TextHash, std::hash<Key>>, std::equal_to<>>
        places;
};

}
