#pragma once
#include "game/Game.h"

namespace game {

/// A set of assets by their names: those listed, or all of a resources folder. A field names it by a class of
/// its own:
///     struct IdHashtagResources : IdResources<Hashtag> { DESCRIBE(IdHashtagResources, IdResources<Hashtag>,
///     ()) };
template<class T>
class IdResources
{
public:
    std::string path; ///< Empty: the listed objects.
    std::vector<Ref<T>> objects;

    IdResources() = default;
    explicit IdResources(std::string path) : path(std::move(path)) {}

    /// In the order in which their names came.
    const std::vector<Ref<T>>& Objects() const { return Index().assets; }
    int Count() const { return static_cast<int>(Objects().size()); }
    T* Find(std::string_view name) const
    {
        const auto found = Index().places.find(name);
        return found == index->places.end() ? nullptr : index->assets[found->second].Get();
    }
    /// An asset of the same name that is there already stays.
    void Add(T* asset)
    {
        if (asset && !Index().places.contains(asset->Name()))
            index->Set(asset);
    }
    /// Takes out whichever asset has that one's name.
    void Remove(T* asset)
    {
        if (asset)
            Index().Remove(asset->Name());
    }

    void OnBeforeSerialize()
    {
        if (!path.empty())
            objects.clear();
    }

    DESCRIBE(IdResources, void, (path, objects), (Count))

private:
    struct ByName
    {
        std::vector<Ref<T>> assets;
        std::map<std::string, size_t, std::less<>> places;

        void Set(T* asset)
        {
            const auto [entry, isNew] = places.try_emplace(asset->Name(), assets.size());
            if (isNew)
                assets.emplace_back();
            assets[entry->second] = asset;
        }
        void Remove(const std::string& name)
        {
            const auto removed = places.extract(name);
            if (!removed)
                return;
            assets.erase(assets.begin() + removed.mapped());
            for (auto& [other, place] : places)
                place -= place > removed.mapped();
        }
    };

    ByName& Index() const
    {
        if (!index) {
            index.emplace();
            for (const Ref<T>& asset : path.empty() ? objects : Resources::LoadAll<T>(path))
                if (asset)
                    index->Set(asset);
        }
        return *index;
    }

    mutable std::optional<ByName> index;
};

}
