// Lookups that are done once and then remembered, as fields of whoever asks.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// One component near a given one; looked for until it is found.
template<class T>
class ComponentGetter
{
public:
    T* GetComponent(const Component* target)
    {
        return Find(target, [&] { return target->Get<T>(); });
    }
    T* GetComponentInChildren(const Component* target, bool includeInactive = false)
    {
        return Find(target, [&] { return target->GetBelow<T>(includeInactive); });
    }
    T* GetComponentInParent(const Component* target)
    {
        return Find(target, [&] { return target->GetAbove<T>(); });
    }
    void Refresh() { component = nullptr; }

private:
    template<class Search>
    T* Find(const Component* target, const Search& search)
    {
        if (!component && target)
            component = search();
        return component;
    }

    Ref<T> component;
};

/// The components on an object, or on it and all below; gathered at the first question, whatever is asked
/// later, until `Refresh`.
template<class T>
class ComponentsGetter
{
public:
    using List = std::vector<Ref<T>>;

    const List& GetComponents(const Component* target)
    {
        return Gather(target, [&] { return target->GetAll<T>(); });
    }
    const List& GetComponentsInChildren(const Component* target, bool includeInactive = false)
    {
        return Gather(target, [&] { return target->GetAllBelow<T>(includeInactive); });
    }
    void Refresh() { components.reset(); }

private:
    template<class Search>
    const List& Gather(const Component* target, const Search& search)
    {
        if (!components) {
            components.emplace();
            if (target)
                for (T* found : search())
                    components->push_back(found);
        }
        return *components;
    }

    std::optional<List> components;
};

/// A component that an object must have: it is added where it is missing.
template<class T>
class RequiredComponentGetter
{
public:
    /// Adds an `Added`, for a T that is abstract.
    template<class Added = T>
    T* GetComponent(SceneObject* target)
    {
        if (initialized || component || !target)
            return component;
        component = target->Get<T>();
        if (!component)
            component = target->Add<Added>();
        initialized = true;
        return component;
    }
    template<class Added = T>
    T* GetComponent(const Component* target)
    {
        return GetComponent<Added>(target ? target->object : nullptr);
    }

private:
    bool initialized = false;
    Ref<T> component;
};

}
