/*
 * Takes a snapshot of the stored props that pass the filter and hands one page of it at a time to
 * the AgentsSpawner. Gather renews the snapshot and the page count when this is enabled or the
 * filter changes; turning a page only runs Spawn on the list already held.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/GetOrAdd.h"
#include "game/common/ui/PageNumber.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"

namespace game {

/// Toolbox: Lists the props of the house page by page, as they were when it appeared.
class GameEntityFilterAgentsSpawner : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    enum class FilterType
    {
        Placeable = 0,
        WithStories = 1
    };

    FilterType filter = FilterType::Placeable;
    bool onlyPlaceables = true; ///< Of those with stories.
    int amountPerPage = 99999;
    Ref<PageNumber> pageNumber;

    FilterType Filter() const { return filter; }
    void Filter(FilterType value)
    {
        if (std::exchange(filter, value) != value)
            Gather();
    }
    int AmountPerPage() const { return std::max(amountPerPage, 1); }

    void Spawn()
    {
        const int count = static_cast<int>(filteredGameEntities.size());
        // Pages count from 1: page 3 at 10 per page starts at index 20. A page past the end is
        // clamped to the last prop, and an empty list gives an empty span.
        const int start = Clamp((Page().Value() - 1) * AmountPerPage(), 0, std::max(count - 1, 0));
        Get<AgentsSpawner>()->SpawnOnlyDifference<GameEntity>(
            std::span(filteredGameEntities).subspan(start, std::min(AmountPerPage(), count - start)));
    }

    void OnEnable() override
    {
        // Gather spawns by itself, so listening for page changes can wait until it is done.
        Gather();
        Page().ValueAsFloatChanged.Add(this, &GameEntityFilterAgentsSpawner::OnPageChanged);
    }
    void OnDisable() override
    {
        // Asks the field and not Page, which could add a PageNumber just to stop listening to it.
        if (pageNumber)
            pageNumber->ValueAsFloatChanged.Remove(this, &GameEntityFilterAgentsSpawner::OnPageChanged);
    }

private:
    PageNumber& Page() { return GetOrAdd<PageNumber>(pageNumber, *this); }
    void OnPageChanged(NumberBehaviour*, float) { Spawn(); }

    bool Passes(GameEntity& entity) const
    {
        if (filter == FilterType::Placeable)
            return entity.IsPlaceable();
        return (!onlyPlaceables || entity.IsPlaceable()) && !entity.GetPlayRecordsText().empty();
    }
    void Gather()
    {
        filteredGameEntities = GameEntityStorage::All();
        std::erase_if(
            filteredGameEntities, [&](const Ref<GameEntity>& entity) { return !entity || !Passes(*entity); });
        Page().MinValue(1);
        // Dividing as double lets a part of a page count: 25 props at 10 per page make 3 pages.
        Page().PageCount(CeilToInt(static_cast<double>(filteredGameEntities.size()) / AmountPerPage()));
        Spawn();
    }

    std::vector<Ref<GameEntity>> filteredGameEntities;

    DESCRIBE(GameEntityFilterAgentsSpawner, Component, (filter, onlyPlaceables, amountPerPage, pageNumber),
        ((void(FilterType))Filter, Spawn))
};
DESCRIBE_ENUM(GameEntityFilterAgentsSpawner::FilterType, Placeable, WithStories)

}
