// Assets of the resources folder that are loaded at the first question and then kept, as static fields of
// whoever asks.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// One asset by its path.
template<class T>
class ObjectResourcesLoader
{
public:
    explicit ObjectResourcesLoader(std::string path) : path(std::move(path)) {}
    virtual ~ObjectResourcesLoader() = default;

    virtual T* Object()
    {
        if (!obj)
            obj = Resources::Load<T>(path);
        if (!obj)
            Log::Warning({}, "Failed to load {0} in Resources path: {1}", TypeOf<T>().name, path);
        return obj;
    }

protected:
    Ref<T> obj;

private:
    std::string path;
};

/// Settings by their path; where there is no such file they are all at their defaults.
template<class T>
class DataAssetResourcesLoader : public ObjectResourcesLoader<T>
{
public:
    using ObjectResourcesLoader<T>::ObjectResourcesLoader;

    T* Object() override
    {
        if (this->obj || ObjectResourcesLoader<T>::Object())
            return this->obj;
        this->obj = Create<T>(TypeOf<T>().name);
        Log::Warning(this->obj, "Dynamic {0} asset is created.", TypeOf<T>().name);
        return this->obj;
    }
};

/// All assets of a class in a folder and below it.
template<class T>
class ObjectsResourcesLoader
{
public:
    explicit ObjectsResourcesLoader(std::string path) : path(std::move(path)) {}

    const std::vector<Ref<T>>& Objects()
    {
        // Assets end with the run of the game, this list perhaps not.
        if (!objects || (!objects->empty() && !objects->front()))
            objects = Resources::LoadAll<T>(path);
        return *objects;
    }

private:
    std::string path;
    std::optional<std::vector<Ref<T>>> objects;
};

}
