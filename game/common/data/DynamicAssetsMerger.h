#pragma once
#include "engine/text/Strings.h"
#include "game/Game.h"

namespace game {

/// An asset that can take in what another one of its class holds.
template<class T>
class IMerge
{
public:
    /// The other may be none.
    virtual void MergeWith(const T* other) = 0;

protected:
    ~IMerge() = default;
};

/// Makes one asset of those that were authored and those that added content brings. A field names it by a
/// class of its own:
///     struct Shops : DynamicAssetsMerger<Shop> { DESCRIBE(Shops, DynamicAssetsMerger, ()) };
template<class T>
class DynamicAssetsMerger
{
public:
    std::vector<Ref<T>> defaultAssets;

    /// Ask each time: any change destroys it. It is called like the first default asset, so saves know it.
    T* Instance() const
    {
        if (!instance)
            instance = Create<T>(InstanceName(), [this](T& merged) {
                for (const auto* assets : {&defaultAssets, &dynamicAssets})
                    for (T* asset : *assets)
                        merged.MergeWith(asset);
            });
        return instance;
    }
    void Add(T* asset)
    {
        if (std::ranges::count(dynamicAssets, asset, &Ref<T>::Get) > 0)
            return;
        dynamicAssets.push_back(asset);
        Refresh();
    }
    void Remove(T* asset)
    {
        if (std::erase_if(dynamicAssets, [asset](T* added) { return added == asset; }))
            Refresh();
    }
    void Refresh() { DestroyNow(std::exchange(instance, nullptr).Get()); }

    DESCRIBE(DynamicAssetsMerger, void, (defaultAssets))

private:
    std::string InstanceName() const
    {
        for (const T* asset : defaultAssets)
            if (asset)
                return asset->Name();
        return "dynamic_" + Strings::LowerCase(TypeOf<T>().name);
    }

    std::vector<Ref<T>> dynamicAssets;
    mutable Ref<T> instance;
};

}
