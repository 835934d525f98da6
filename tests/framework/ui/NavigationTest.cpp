/*
 * Checks how links between widgets are made from their places or their order in the tree, and how
 * a scroll view follows the selection. The links are computed again as the game runs, so after a
 * widget is disabled or hidden a frame must pass before they are read.
 */
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Selectable.h"
#include "tests/engine/ui/UiGame.h"

using namespace engine;

namespace {

/// Where each way leads, as in "up=B down=C".
std::string Links(const char* name)
{
    const Navigation& links = TestGame::Get<Selectable>(name)->Navigation();
    std::string text;
    // The ways come in a fixed order and those that lead nowhere are left out, so a widget without
    // links gives an empty text.
    for (const auto& [way, to] :
        {std::pair{"up", links.up}, {"down", links.down}, {"left", links.left}, {"right", links.right}})
        if (to)
            text += (text.empty() ? "" : " ") + std::string(way) + "=" + to->Name();
    return text;
}

}

TEST(NavigationLinks, FollowPlacesAndTheTree)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas, AutoExplicitNavigationByDirections: {directionGroups: [
    {direction: Vertical, selectables: [$top/Button, $low/Button, $mid/Button]},
    {direction: Horizontal, selectables: [$mid/Button, $side/Button]}]}]
  children:
  - {name: Low, id: low, components: [RectTransform: {anchoredPosition: [0, 0]}, Button: {navigation: {mode: Explicit}}]}
  - {name: Mid, id: mid, components: [RectTransform: {anchoredPosition: [0, 100]}, Button: {navigation: {mode: Explicit}}]}
  - {name: Top, id: top, components: [RectTransform: {anchoredPosition: [0, 200]}, Button: {navigation: {mode: Explicit}}]}
  - {name: Side, id: side, components: [RectTransform: {anchoredPosition: [200, 100]}, Button: {navigation: {mode: Explicit}}]}
- name: List
  components: [Canvas, VerticalGroup: {reverse: true}, ChildrenAutoExplicitNavigation: {wrapAround: true, overrideLeft: $side/Button}]
  children: [{name: A, components: [Button]}, {name: B, components: [Button]}, {name: C, components: [Button]}]
)");
    // The group lists Top, Low, Mid, but the links follow the heights 200, 100 and 0. Mid is in
    // both groups and so gets links from each.
    EXPECT_EQ(Links("Mid"), "up=Top down=Low right=Side");
    EXPECT_EQ(Links("Top"), "down=Mid");
    TestGame::Get<Selectable>("Mid")->Interactable(false);
    game.Frames();
    // A disabled widget is skipped: its neighbours are joined across it, and its own links are
    // cleared.
    EXPECT_EQ(Links("Low"), "up=Top");
    EXPECT_EQ(Links("Mid"), "");
    // The reversed group puts B above A. A is the lowest, so the way down wraps around to C at the
    // other end.
    EXPECT_EQ(Links("A"), "up=B down=C left=Side");
    game.Find("C")->Active(false);
    game.Find("B")->Active(false);
    game.Frames();
    // Left alone, A does not wrap around to itself, but the override to the left stays.
    EXPECT_EQ(Links("A"), "left=Side");
}

TEST(Scrolling, KeepsTheSelectedWidgetInView)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: View
    components: [RectTransform: {sizeDelta: [100, 100]}, ScrollView: {content: $content/RectTransform}, ScrollRectKeepChildContentInView: {bleeding: [0, 5]}]
    children:
    - name: Content
      id: content
      components: [RectTransform: {anchorMin: [0.5, 1], anchorMax: [0.5, 1], pivot: [0.5, 1], anchoredPosition: [30, 0], sizeDelta: [120, 400]}]
      children:
      - {name: First, components: [RectTransform: {anchoredPosition: [0, 180], sizeDelta: [80, 20]}, Button]}
      - {name: Last, components: [RectTransform: {anchoredPosition: [0, -100], sizeDelta: [80, 20]}, Button]}
)");
    auto* view = game.Get<ScrollView>("View");
    EventSystem::Current()->Selected(game.Find("Last"));
    game.Frames();
    const Bounds last = game.Get<RectTransform>("Last")->BoundsIn(*view->Viewport());
    // The view is 100 high, so its lower edge is at -50, and the bleeding of 5 keeps the widget's
    // bottom at -45.
    EXPECT_NEAR(last.Min().y, -45, 0.1f);
    EventSystem::Current()->Selected(game.Find("First"));
    game.Frames();
    // First ends 10 below the top of the content, and the bleeding shows 5 of those. The other 5
    // stay hidden out of 300 that can be scrolled, which gives about 0.983 and not a full 1.
    EXPECT_NEAR(view->VerticalPosition(), 1, 0.02f);
    EXPECT_EQ(view->Content()->AnchoredPosition().x, 30) << "it only scrolls upright";
}
