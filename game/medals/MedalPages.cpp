/*
 * Spreads a list of medals over pages of columns times rows. Enabling sets the page count, then
 * listens for page turns and fills the columns; each turn fills them again.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/common/ui/PageNumber.h"
#include "game/medals/MedalsAgent.h"
#include <span>

namespace game {

/// Deals the medals out over as many pages as they need, and fills the columns with those of the open one.
class MedalPages : public Component
{
public:
    Ref<MedalsAgent> medalsAgent;
    Ref<PageNumber> pageNumber;
    std::vector<Ref<AgentsSpawner>> columns;
    int rows = 4; ///< In a column.

    void OnEnable() override
    {
        // Also keeps PerPage() from being a zero divisor below.
        if (!medalsAgent || !pageNumber || PerPage() < 1)
            return Log::Warning(this, "Medal pages need medals, a page number and room for a medal.");
        // Rounds up: with 8 places, 8 medals give 1 + 7 / 8 = 1 page and 9 give 2.
        pageNumber->PageCount(1 + (MedalCount() - 1) / PerPage());
        pageNumber->ValueChanged.Add(this, &MedalPages::OnPageTurned);
        Fill();
    }
    void OnDisable() override
    {
        if (pageNumber)
            pageNumber->ValueChanged.Remove(this, &MedalPages::OnPageTurned);
    }

private:
    int MedalCount() const { return static_cast<int>(medalsAgent->medals.size()); }
    int PerPage() const { return rows * static_cast<int>(columns.size()); }
    void OnPageTurned(IntBehaviour*, int) { Fill(); }
    void Fill()
    {
        int first = pageNumber->ValueAsPageIndex() * PerPage();
        for (const Ref<AgentsSpawner>& column : columns) {
            // With 10 medals in two columns of 4, the second page starts at 8: the first column
            // gets 2, the next 0 and is emptied. Advancing by count, not rows, keeps the start
            // within the list.
            const int count = Clamp(MedalCount() - first, 0, rows);
            column->SpawnOnlyDifference<Medal>(std::span(medalsAgent->medals).subspan(first, count));
            first += count;
        }
    }

    DESCRIBE(MedalPages, Component, (medalsAgent, pageNumber, columns, rows))
};

}
