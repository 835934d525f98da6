/*
 * Keeps entries in a linked list for their order, and a hash index of list iterators for lookup by
 * key. List nodes never move, so the iterators, and for text keys the views into the stored keys,
 * hold until their entry is removed. Every change must keep both in step.
 */
#pragma once
#include "framework/Framework.h"
#include <list>

namespace framework {

/// Values by key, in the order in which the keys came.
template<class Key, class Value>
class Table
{
    static constexpr bool isByText = std::is_same_v<Key, std::string>;
    using Entries = std::list<std::pair<const Key, Value>>;

public:
    /// Texts are looked up without making a string of them.
    using Asked = std::conditional_t<isByText, std::string_view, Key>;

    Table() = default;
    // Entries are added afresh, since a copied index would still point into the other table.
    Table(const Table& other)
    {
        for (const auto& [key, value] : other)
            Set(key, value);
    }
    Table(Table&& other) noexcept { *this = std::move(other); }
    Table& operator=(const Table& other) { return *this = Table(other); }
    Table& operator=(Table&& other) noexcept
    {
        // Swapped lists keep their nodes, so the index stays right; the other table receives what
        // this one held.
        entries.swap(other.entries);
        places.swap(other.places);
        return *this;
    }

    int Count() const { return static_cast<int>(entries.size()); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }

    bool Has(const Asked& key) const { return places.contains(key); }
    const Value* Find(const Asked& key) const
    {
        const auto found = places.find(key);
        return found == places.end() ? nullptr : &found->second->second;
    }
    Value* Find(const Asked& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
    Value Get(const Asked& key, Value missing = {}) const
    {
        const Value* found = Find(key);
        return found ? *found : missing;
    }
    void Set(const Asked& key, Value value)
    {
        // A known key keeps its place: setting a, b, then a again leaves the order a, b.
        if (Value* found = Find(key)) {
            *found = std::move(value);
            return;
        }
        const auto place = entries.emplace(entries.end(), Key(key), std::move(value));
        // The index key comes from the stored entry, as the caller's text may not live on.
        places.emplace(place->first, place);
    }
    void Remove(const Asked& key)
    {
        const auto found = places.find(key);
        if (found == places.end())
            return;
        const auto place = found->second;
        // The index entry goes first, while the text it views still exists.
        places.erase(found);
        entries.erase(place);
    }
    void Clear()
    {
        places.clear();
        entries.clear();
    }
    void Reserve(size_t count) { places.reserve(count); }

private:
    struct Hash
    {
        size_t operator()(const Asked& key) const
        {
            if constexpr (requires { key.Identity(); })
                return key.Identity();
            else
                return std::hash<Asked>()(key);
        }
    };

    Entries entries;
    /// Texts are those of the entries.
    std::unordered_map<Asked, typename Entries::iterator, Hash> places;
};

}
