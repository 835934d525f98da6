/*
 * Checks assets that choose or merge what is shown, and the widgets that lay out, page and place
 * it on the screen. The tests with sprites or saved values as assets describe them as text in an
 * AssetGame, the others run in a plain TestGame. Results are mostly gathered as a string with one
 * letter per step, so that a failure shows the whole sequence at once.
 */
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/saves/SavableAssets.h"
#include "game/common/data/DynamicAssetsMerger.h"
#include "game/common/data/GenericLockState.h"
#include "game/common/ui/PageNumber.h"
#include "tests/support/AssetGame.h"

using namespace game;

namespace {

class MergedWords : public DataAsset, public IMerge<MergedWords>
{
public:
    std::string words;

    // The conditional is worked out before the addition, so a null other adds an empty text.
    void MergeWith(const MergedWords* other) override { words += other ? other->words : ""; }

    DESCRIBE(MergedWords, DataAsset, (words))
};

// One asset with three sprites inside, addressed as sprites#a, sprites#b and sprites#c.
constexpr const char* threeSprites = "{$type: Sprite, $assets: {a: {}, b: {}, c: {}}}";

}

TEST(GenericLockState, IsNewUntilItWasSeenAlsoAfterARestart)
{
    TestGame game;
    using enum GenericLockState::StateType;
    GenericLockState lock(true, "hats_newly", SaveLocation::SaveData);
    EXPECT_EQ(lock.Current(), Locked);
    lock.IsUnlocked(true);
    EXPECT_EQ(lock.Current(), NewlyUnlocked);
    lock.IsNewly(false);
    // The same key stands for the same lock after a restart. That it had been seen was saved, so
    // unlocking it once more must not make it new again.
    GenericLockState again(true, "hats_newly", SaveLocation::SaveData);
    again.IsUnlocked(true);
    EXPECT_EQ(again.Current(), Unlocked);
}

TEST(DynamicAssetsMerger, MergesAnewAtEachChangeUnderTheSameName)
{
    TestGame game;
    const auto asset = [](const char* words) {
        return Create<MergedWords>(words, [=](MergedWords& made) { made.words = words; });
    };
    DynamicAssetsMerger<MergedWords> merger;
    // The null entry has to be passed over: the merged asset takes its name from the first real
    // one, a.
    merger.defaultAssets = {nullptr, asset("a"), asset("b")};
    const Ref<MergedWords> first = merger.Instance();
    MergedWords* added = asset("c");
    // Taking out what was never in changes nothing, so the instance made before must live on. A
    // real change destroys it, as the check after the two additions shows.
    merger.Remove(added);
    EXPECT_TRUE(first);
    merger.Add(added);
    // A second addition of the same asset must not count, or the words would be abcc, and one
    // removal would not bring back ab.
    merger.Add(added);
    EXPECT_FALSE(first);
    EXPECT_EQ(merger.Instance()->words, "abc");
    EXPECT_EQ(merger.Instance()->Name(), "a");
    merger.Remove(added);
    EXPECT_EQ(merger.Instance()->words, "ab");
}

TEST(SpriteBySavableDisplayer, ShowsTheSpriteOfTheFirstValueThatIsSet)
{
    AssetGame game(
        {{"sprites", threeSprites}, {"first", "$type: SavableIntAsset"}, {"second", "$type: SavableIntAsset"},
            {"cover",
                "{$type: SpriteBySavableDictionaryAsset, defaultSprite: sprites#a, spriteBySavableDict: "
                "{keys: [first, second], values: [sprites#b, sprites#c]}}"}},
        "- {name: cover, components: [UiImage, SpriteBySavableDisplayer: {spriteAsset: cover}]}");
    std::string shown = game.Get<UiImage>("cover")->Sprite()->Name();
    // With nothing set the default a shows. Setting second gives c, setting first as well gives b
    // because its key comes earlier, and clearing first leaves c again.
    for (const char* flag : {"second", "first", "first"}) {
        Assets::Find(flag, TypeOf<SavableIntAsset>())->As<SavableIntAsset>()->NegateAsBool();
        shown += game.Get<UiImage>("cover")->Sprite()->Name();
    }
    EXPECT_EQ(shown, "acbc");
}

TEST(SpritesSwapper, LoopsFromItsOffset)
{
    AssetGame game({{"sprites", threeSprites}},
        "- {name: flag, components: [UiImage, SpritesSwapper: {sprites: [sprites#a, sprites#b, sprites#c], "
        "startOffset: -1}]}");
    std::string shown;
    // Moves the readings, 30 frames apart, away from the moments at which the sprite changes. The
    // offset of -1 wraps round to the last sprite, so the row begins with c.
    game.Frames(10);
    for (int i = 0; i < 4; ++i, game.Frames(30))
        shown += game.Get<UiImage>("flag")->Sprite()->Name();
    EXPECT_EQ(shown, "cabc");
}

TEST(PageNumber, ItsActivatorShowsTheOpenPageOfWhicheverBookItHas)
{
    TestGame game(R"(
- {name: one, id: one, components: [PageNumber: {maxValue: 3}]}
- {name: two, components: [PageNumber: {maxValue: 2}]}
- {name: pages, components: [PageNumberChildActivator: {actor: $one/PageNumber}], children: [{name: a}, {name: b}, {name: c}]}
)");
    const auto open = [&] {
        // Collects every open page, so two pages open at once would show as two letters.
        std::string names;
        for (const SceneObject* page : game.Find("pages")->Children())
            names += page->Active() ? page->Name() : "";
        return names;
    };
    EXPECT_EQ(open(), "a");
    for (int i = 0; i < 5; ++i)
        game.Get<PageNumber>("one")->GotoNextPage();
    EXPECT_EQ(open(), "c");
    // The new book brings its own page: two starts at its first, and one step opens b, whatever
    // page the other book is on.
    Send(game.Find("pages"), "Actor", game.Get<PageNumber>("two"));
    game.Get<PageNumber>("two")->GotoNextPage();
    EXPECT_EQ(open(), "b");
}

TEST(FluidVerticalHorizontalLayout, RowsComeAndGoAndItemsKeepTheirOrder)
{
    TestGame game(R"(
- name: list
  components: [Canvas, VerticalGroup, FluidVerticalHorizontalLayout: {firstRowLayout: $row/HorizontalGroup}]
  children: [{name: row, id: row, components: [HorizontalGroup: {spacing: 10}]}]
)");
    for (const char* name : {"a", "b", "c", "W", "d"})
        SceneObject::Make(name, game.Find("row"))->BecomeRect()->SizeDelta({*name == 'W' ? 900.0f : 200, 50});
    const auto flow = [&] {
        game.Frames();
        std::string rows;
        for (const SceneObject* row : game.Find("list")->Children()) {
            for (const SceneObject* item : row->Children())
                rows += item->Name();
            // The bar is written for empty rows too. A row that outlived its items would therefore
            // show up in the second flow.
            rows += '|';
        }
        return rows;
    };
    EXPECT_EQ(flow(), "ab|c|W|d|");
    Discard(game.Find("a"));
    Discard(game.Find("W"));
    EXPECT_EQ(flow(), "bc|d|");
}

TEST(ScreenWidgets, CoverAndPointAtThingsOfTheWorld)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 0, -10], components: [Camera]}
- {name: man, tag: Player}
- {name: box, id: box, position: [-2, 0, 0], components: [BoxCollider: {size: [2, 1, 0.0001]}]}
- name: canvas
  components: [Canvas]
  children:
  - {name: cover, components: [RectMatchWorldBounds: {target: $box}]}
  - {name: arrow, components: [RectTransform, RotationByTwoTransform: {target: $box}]}
  - {name: veil, components: [RectTransform: {sizeDelta: [1000, 100]}, SetPivotByPoint: {targetTransform: $box}]}
  - {name: ground, components: [RectTransformSizeByChildren: {heightControlMethod: ControlByNegativeSide}],
     children: [{name: label, components: [RectTransform: {anchoredPosition: [50, 30], sizeDelta: [200, 100]}, UiImage]}]}
)");
    game.Frames(3);
    // The box is practically flat, so its front and back land on the same pixels, and two opposite
    // corners are enough to compare.
    const Rect covered = ScreenRectOf(*game.Get<RectTransform>("cover"));
    EXPECT_LT(Distance(covered.Min(), Camera::Main()->WorldToScreen({-3, -0.5f, 0}).XY()), 0.5f);
    EXPECT_LT(Distance(covered.Max(), Camera::Main()->WorldToScreen({-1, 0.5f, 0}).XY()), 0.5f);
    // The arrow points from the player at the origin to the box on his left, a quarter turn from
    // upright.
    EXPECT_NEAR(game.Find("arrow")->transform->Eulers().z, 90, 0.01f);
    // The label covers x -50 to 150 and y -20 to 80 round the middle of the ground. A size that is
    // even about the middle needs 2 * 150 = 300 across, and by the negative side alone 2 * 20 = 40
    // in height.
    EXPECT_LT(Distance(game.Get<RectTransform>("ground")->SizeDelta(), Vec2{300, 40}), 0.01f);

    const RectTransform& veil = *game.Get<RectTransform>("veil");
    const Rect before = ScreenRectOf(veil);
    Send(veil.object, "SetPivotByTarget");
    // Moving the pivot alone would drag the rectangle along. The position has to make up for it,
    // so that the corner stays while the pivot comes to lie on the box.
    EXPECT_LT(Distance(ScreenRectOf(veil).Min(), before.Min()), 0.01f);
    EXPECT_LT(Distance(veil.Position().XY(), covered.Center()), 0.5f);
}
