#include "framework/values/Ranges.h"
#include "game/common/ui/PageNumber.h"

namespace game {

/// Toolbox: A book with tabs, each with its own pages, and with two bookmarks.
class Notebook : public Component
{
public:
    struct Tab
    {
        Ref<PageNumber> pageNumber;

        DESCRIBE(Tab, void, (pageNumber))
    };
    struct Bookmark
    {
        int tabNumber = 0;
        ClampRangeInt pageNumberRange;

        DESCRIBE(Bookmark, void, (tabNumber, pageNumberRange))
    };

    Ref<PageNumber> tabsPageNumber;
    std::vector<Tab> tabs;
    Bookmark latestStoryBookmark, characterControlsBookmark;

    /// The nearest one for a number that none has.
    const Tab* GetTab(int tabNumber) const
    {
        return tabs.empty() ? nullptr : &tabs[Clamp(tabNumber, 0, static_cast<int>(tabs.size()) - 1)];
    }
    void Goto(int tabNumber, int pageNumber)
    {
        IntBehaviour::Set(tabsPageNumber, tabNumber);
        IntBehaviour::Set(PagesOf(tabNumber), pageNumber);
    }
    /// A page of the bookmark that is open already stays so.
    void Goto(const Bookmark& bookmark)
    {
        const PageNumber* pages = PagesOf(bookmark.tabNumber);
        const bool isOpen = tabsPageNumber && tabsPageNumber->Value() == bookmark.tabNumber && pages &&
            bookmark.pageNumberRange.Contains(pages->Value());
        if (!isOpen)
            Goto(bookmark.tabNumber, bookmark.pageNumberRange.min);
    }
    void GotoLatestStory() { Goto(latestStoryBookmark); }
    void GotoCharacterControls() { Goto(characterControlsBookmark); }

private:
    PageNumber* PagesOf(int tabNumber) const
    {
        return tabs.empty() ? nullptr : GetTab(tabNumber)->pageNumber.Get();
    }

    DESCRIBE(Notebook, Component, (tabsPageNumber, tabs, latestStoryBookmark, characterControlsBookmark),
        (GotoLatestStory, GotoCharacterControls))
};

}
