/*
 * Turns a page number into one visible page. The order of the book is built anew from the stored
 * plays and the story's completion whenever the range or the display is updated, so no list is
 * kept that could grow stale. A change of the number leads to the same display update, which looks
 * up the open entry, hands its play to the agents and hides the other sequences. The range has to
 * be refreshed before the number is moved to the end, since the end is read from it.
 */
#include "framework/values/StoredNumbers.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

/// The book of the current story: some pages in front, one for each play, the ending, the plays after it, and
/// some pages behind. One page object shows whichever play is open.
class StoryPlayRecordsDisplayer : public Component
{
public:
    struct PageSequence
    {
        std::vector<Ref<SceneObject>> pages;

        int Count() const { return static_cast<int>(pages.size()); }
        // An index outside the list hides them all, which HideAll relies on. An empty reference is
        // skipped but still takes up a page number.
        void ShowPageAt(int pageIndex) const
        {
            for (int i = 0; i < Count(); ++i)
                if (pages[i])
                    pages[i]->Active(i == pageIndex);
        }
        void HideAll() const { ShowPageAt(-1); }

        DESCRIBE(PageSequence, void, (pages))
    };

    PageSequence pagesBeforeRecords;
    PageSequence recordPage;
    Ref<SceneObject> recordDisplayer; ///< The agents below it get the play; it is off without one.
    PageSequence endingPages;         ///< Once the story is completed.
    PageSequence freeModeRecordsTitlePages;
    PageSequence pagesAfterRecords;
    Ref<IntBehaviour> pageNumber; ///< From 1.
    bool gotoLastRecordPageOnAwake = true;

    IntBehaviour& PageNumber()
    {
        // Made on first use if the scene has bound none, so that callers can count on a reference.
        if (!pageNumber)
            pageNumber = object->Add<IntBehaviour>();
        return *pageNumber;
    }
    void UpdatePageNumberRange()
    {
        // At least 1, so that the maximum doesn't fall below the minimum in a book without pages.
        PageNumber().MaxValue(std::max(static_cast<int>(Pages().size()), 1));
        PageNumber().MinValue(1);
    }
    void UpdateDisplay();
    void AddPageAfterRecords(SceneObject* page)
    {
        if (!page)
            return;
        pagesAfterRecords.pages.push_back(page);
        UpdatePageNumberRange();
        UpdateDisplay();
    }

    void OnEnable() override
    {
        UpdatePageNumberRange();
        // Steps back over the pages behind: with 2 in front, 3 plays and 1 behind, the maximum is
        // 6 and page 5, the last play, opens. In a completed story without later plays this lands
        // on the last ending page, if there is one.
        if (gotoLastRecordPageOnAwake)
            PageNumber().Value(
                Storage().Records().empty() ? 1 : PageNumber().MaxValue() - pagesAfterRecords.Count());
        // Called directly because the listener is added only afterwards, and the number may not
        // have changed at all.
        UpdateDisplay();
        turns = PageNumber().ValueChanged.Add([this](IntBehaviour*, int) { UpdateDisplay(); });
    }
    void OnDisable() override { turns.reset(); }

private:
    struct Page
    {
        // Points into the component itself, so that UpdateDisplay can tell the sequences apart by
        // address.
        const PageSequence* sequence;
        int index = 0;
        std::shared_ptr<StoryPlayRecord> record{};
    };

    static StoryPlayRecordStorage& Storage() { return TempGameData::CurrentStory()->PlayRecordStorage(); }
    std::vector<Page> Pages() const;

    EventToken turns;

    DESCRIBE(StoryPlayRecordsDisplayer, Component,
        (pagesBeforeRecords, recordPage, recordDisplayer, endingPages, freeModeRecordsTitlePages,
            pagesAfterRecords, pageNumber, gotoLastRecordPageOnAwake),
        (UpdatePageNumberRange, UpdateDisplay, AddPageAfterRecords))
};

std::vector<StoryPlayRecordsDisplayer::Page> StoryPlayRecordsDisplayer::Pages() const
{
    std::vector<Page> pages;
    auto addPages = [&](const PageSequence& sequence) {
        for (int i = 0; i < sequence.Count(); ++i)
            pages.push_back({&sequence, i});
    };
    auto addRecords = [&](std::span<const std::shared_ptr<StoryPlayRecord>> records) {
        for (const auto& record : records)
            pages.push_back({&recordPage, 0, record});
    };
    const int freeCount = Storage().FreeModeRecordsCount();
    const std::span records(Storage().Records());
    addPages(pagesBeforeRecords);
    // The count must not exceed the number of plays, or the subtraction would wrap round. Of 7
    // plays with 2 after the ending, the first 5 go here and the last 2 further down.
    addRecords(records.first(records.size() - freeCount));
    if (TempGameData::CurrentStory()->IsCompleted())
        addPages(endingPages);
    if (freeCount > 0)
        addPages(freeModeRecordsTitlePages);
    addRecords(records.last(freeCount));
    addPages(pagesAfterRecords);
    return pages;
}

void StoryPlayRecordsDisplayer::UpdateDisplay()
{
    const std::vector<Page> pages = Pages();
    // Unsigned, so that a number below 1 becomes a huge index and fails the same check as one that
    // is too high.
    const size_t index = PageNumber().Value() - 1;
    // The fallback is the record page without a play: the page shows, but its displayer is turned
    // off.
    const Page open = index < pages.size() ? pages[index] : Page{&recordPage};
    if (recordDisplayer && open.sequence == &recordPage) {
        IAgent<std::shared_ptr<StoryPlayRecord>>::SetActorToChildren(recordDisplayer, open.record, true);
        recordDisplayer->Active(bool(open.record));
    }
    for (const PageSequence* sequence :
        {&pagesBeforeRecords, &recordPage, &endingPages, &freeModeRecordsTitlePages, &pagesAfterRecords})
        sequence->ShowPageAt(sequence == open.sequence ? open.index : -1);
}

}
