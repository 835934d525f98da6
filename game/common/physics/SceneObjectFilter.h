#pragma once
#include "game/Game.h"

namespace game {

/// Says which objects count for the component beside it.
class SceneObjectFilter : public Component
{
public:
    bool inverseResult = false;

    bool IsValid(const SceneObject* target) const { return IsValidInNormal(target) != inverseResult; }

protected:
    virtual bool IsValidInNormal(const SceneObject* target) const = 0;

    DESCRIBE(SceneObjectFilter, Component, (inverseResult))
};

/// Toolbox: Accepts objects with one of its tags; without tags, all.
class SceneObjectTagFilter : public SceneObjectFilter
{
public:
    std::vector<std::string> tags{"Player"};

protected:
    bool IsValidInNormal(const SceneObject* target) const override
    {
        return tags.empty() || (target && std::ranges::count(tags, target->Tag()) > 0);
    }

    DESCRIBE(SceneObjectTagFilter, SceneObjectFilter, (tags))
};

/// All filters on one object, as a field of whoever asks them.
class SceneObjectFiltersContainer
{
public:
    bool active = true; ///< Else everything is accepted.
    Ref<SceneObject> filtersRoot;
    std::vector<Ref<SceneObjectFilter>> filters;

    SceneObject* FiltersRoot() const { return filtersRoot; }
    void FiltersRoot(SceneObject* value)
    {
        if (value == filtersRoot)
            return;
        filtersRoot = value;
        filters.clear();
        if (value)
            for (SceneObjectFilter* filter : value->GetAll<SceneObjectFilter>())
                filters.push_back(filter);
    }
    bool IsValid(const SceneObject* target, SceneObject* root)
    {
        FiltersRoot(root);
        return !active || std::ranges::all_of(filters, [target](const SceneObjectFilter* filter) {
            return !filter || filter->IsValid(target);
        });
    }

    DESCRIBE(SceneObjectFiltersContainer, void, (active, filtersRoot, filters))
};

}
