/*
 * Checks stories from the outside: points are set or cards are played, then the numbers, texts,
 * saved plays, screens and export lists that result are read back. Tests on PropGame use stories
 * loaded by name, whose points and flags carry over between the steps of a test, so the steps
 * depend on their order. Tests of plays use a CardTable with a few cards of their own and win them
 * one by one. Where a display is tested, its scene is written as YAML, and frames must run between
 * a change and the check of what it shows.
 */
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/saves/SaveFile.h"
#include "framework/values/StoredNumbers.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryTextExporters.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/added/GameVirtualDlcManager.h"
#include "game/stories/records/StoryPhotoRecordDisplayer.h"
#include "tests/game/stories/cards/CardTable.h"
#include "tests/support/PropGame.h"

namespace game {
namespace {

// Loads by path and dereferences at once, so the name must be that of an existing story. Tests
// call it again for the same name instead of keeping the reference, and count on meeting the same
// story with the points set before.
Story& StoryCalled(const std::string& name) { return *PropGame::Load<Story>("stories/" + name + "/story"); }

TEST(Story, ItsNumbersKeepToTheirLimitsAndToItself)
{
    PropGame game;
    Story& story = StoryCalled("marrow");
    StoryPoints& points = story.Points();
    int changes = 0;
    const EventToken token = story.Changed.Add([&](Story*) { ++changes; });
    EXPECT_TRUE(story.IsNewGame());
    // 9 is cut to the upper limit of 3. Setting 3 again changes nothing, so the listener has been
    // called once in total.
    points.Energy(9);
    EXPECT_EQ(points.Energy(), 3);
    points.Energy(3);
    EXPECT_EQ(changes, 1);

    // A time point is an hour on the clock that starts at 21:00, so 3 reads 00:00 and 7 reads
    // 04:00. 99 is held at the last hour, 11, which reads 08:00. Energy is not set in these rows:
    // it falls from 3 to 2 to 1 because later hours lower its upper limit.
    const struct
    {
        int time, energy;
        const char* clock;
    } hours[] = {{0, 3, "21:00"}, {3, 2, "00:00"}, {7, 1, "04:00"}, {99, 1, "08:00"}};
    for (const auto& hour : hours) {
        // Asked before the row's time is set, so it covers the state that the previous row left.
        // Only the last row brings the story to its end, which is checked after the loop.
        EXPECT_FALSE(story.NeedToPlayEnding());
        points.Time(hour.time);
        EXPECT_EQ(points.Energy(), hour.energy);
        EXPECT_EQ(story.Clock().TimePointsToTimeString(points.Time()), hour.clock);
    }
    EXPECT_TRUE(story.NeedToPlayEnding());
    // A second story still stands at hour 0, so the points belong to one story and are not shared.
    EXPECT_EQ(StoryCalled("attic").Points().Time(), 0);
    EXPECT_FALSE(StoryCalled("attic").IsUnlocked());

    points.Goal(5);
    // Once the ending has been played the goal is frozen: the 9 is ignored and 5 stays. Energy can
    // still change, and -9 is cut to its lower limit of -2. The same flag is what unlocks the next
    // story.
    story.HasPlayedEnding(true);
    points.Goal(9);
    points.Energy(-9);
    EXPECT_EQ(points.Goal(), 5);
    EXPECT_EQ(points.Energy(), -2);
    EXPECT_TRUE(StoryCalled("attic").IsUnlocked());
}

// Progress runs from 0 to 1, and its formula depends on the compare method. Time counts only
// towards the LessOrEqual ending, which could otherwise be reached at the very start with no
// points.
TEST(StoryEnding, IsReachedByItsGoalAndABadOneOnlyWhenTimeIsUp)
{
    using enum SimpleNumberCompareMethod;
    PropGame game;
    Story& story = StoryCalled("aunt");
    // With target 6 and maximum 10, a goal of 3 gives 3/6 = 0.5, 10 still counts as reached and 11
    // is past the maximum, so 0. For Equal, 9 misses by 3, and 1 - 3/6 = 0.5. For LessOrEqual, a
    // goal of 6 is low enough and progress follows time: a third at hour 3, whole at hour 9. A
    // goal of 7 is too high, so even hour 9 gives 0.
    const struct
    {
        SimpleNumberCompareMethod method;
        int goal, time;
        float progress;
    } cases[] = {{GreaterOrEqual, 3, 0, 0.5f}, {GreaterOrEqual, 10, 0, 1}, {GreaterOrEqual, 11, 0, 0},
        {Equal, 9, 0, 0.5f}, {Equal, 6, 0, 1}, {LessOrEqual, 6, 3, 1 / 3.0f}, {LessOrEqual, 6, 9, 1},
        {LessOrEqual, 7, 9, 0}};
    for (const auto& one : cases) {
        StoryEnding ending;
        ending.targetGoalPoints = 6;
        ending.maxGoalPoints = 10;
        ending.goalPointsCompareMethod = one.method;
        story.Points().Goal(one.goal);
        story.Points().Time(one.time);
        // The distance of the row from the start of the array is printed as its index when a check
        // fails.
        EXPECT_FLOAT_EQ(ending.GetUnlockProgressForStory(&story), one.progress) << &one - cases;
    }
}

TEST(StoryTexts, NameHimAndFollowHisEnergy)
{
    PropGame game;
    Story& story = StoryCalled("aunt");
    // Sets the energy first, because [e] is replaced by words that depend on it: nothing at 0, a
    // weak phrase at -2 and a strong one at 3.
    const auto told = [&](int energy) {
        story.Points().Energy(energy);
        return StoryTextFormatter::Format("[char] dusts[e].", &story, false);
    };
    EXPECT_EQ(told(0), "Osbert dusts.");
    EXPECT_NE(told(-2).find("somehow"), std::string::npos);
    EXPECT_NE(told(3).find("magnificently"), std::string::npos);
    // A name that looks like placeholders must come out as it was typed. This holds only if the
    // name is put in without being formatted a second time.
    story.Character().Name("{0} [char] [e]");
    EXPECT_EQ(told(0), "{0} [char] [e] dusts.");
    story.Character().Name("<b>Bob");
    EXPECT_EQ(told(0).find("<b>"), std::string::npos) << "would be obeyed";
    // An empty name falls back to the character's default, so a sentence is not left without its
    // subject.
    story.Character().Name("");
    EXPECT_EQ(told(0), "Osbert dusts.");
    // A full stop is added only where the text has no closing mark yet. The Chinese full stop
    // counts as one too, so the text doesn't get a second.
    EXPECT_EQ(StoryTextFormatter::ChildMissionStoryAppendEnding("Wave"), "Wave.");
    for (const char* whole : {"Wave!", "听。"})
        EXPECT_EQ(StoryTextFormatter::ChildMissionStoryAppendEnding(whole), whole);
}

TEST(AddedContent, ComesOnceIntoItsStoriesHoweverOftenItIsRefreshed)
{
    PropGame game;
    const auto sizes = [](const std::string& name) {
        Story& story = StoryCalled(name);
        return std::array{story.MissionDesignStorage()->missionDesigns.size(),
            story.PropShopMerchStorage()->Merchandises().size(),
            story.DecoShopMerchStorage()->Merchandises().size()};
    };
    // Measured before the manager exists, so whatever it adds, on being made or on Refresh, shows
    // up as a difference.
    const auto morning = sizes("morning"), marrow = sizes("marrow");
    auto* manager = SceneObject::Make("Packs")->Add<GameVirtualDlcManager>();
    for (int i = 0; i < 2; ++i) {
        manager->Refresh();
        EXPECT_EQ(sizes("morning"), morning);
        // The expected growth is the same in both rounds: two cards, three props and one
        // decoration over the first measure. If Refresh added its content again, the second round
        // would find twice as much. "morning" gets nothing and must keep its sizes.
        EXPECT_EQ(sizes("marrow"), (std::array{marrow[0] + 2, marrow[1] + 3, marrow[2] + 1}));
    }
}

// "doze" is only in the pack and not in the deck, so adding or removing the pack decides whether
// the story knows that card. CardTable puts these lines under `$assets`, which is why they are
// indented.
constexpr const char* restfulCards = R"(
  nap: {designsGroups: [templateDesign: children/wait]}
  yawn: {designsGroups: [templateDesign: children/wait]}
  doze: {designsGroups: [templateDesign: children/wait]}
  deck: {$type: StoryMissionDesignStorage, missionDesigns: [cards/nap, cards/yawn]}
  pack: {$type: StoryMissionDesignStorage, missionDesigns: [cards/doze]}
)";

// Lists the plays from the oldest to the newest with a space after each, so a name that occurs
// twice was played twice.
std::string PlayedCards()
{
    std::string names;
    for (const auto& record : CardTable::Tale().PlayRecordStorage().Records())
        names += record->MissionDesign()->Name() + " ";
    return names;
}

// A record whose card can't be found is hidden but not deleted. When the pack returns, "doze" is
// back between "nap" and "yawn", so its place in the order is kept as well.
TEST(StoryRecords, PlaysOfCardsThatAreAwayStayInTheSave)
{
    CardTable table(restfulCards);
    auto* pack = table.Load<StoryMissionDesignStorage>("cards/pack");
    DynamicStoryMissionDesignStorage& decks = table.Tale().DynamicMissionStorage();
    decks.Add(pack);
    table.Win("nap");
    table.Win("doze");
    decks.Remove(pack);
    table.Win("yawn");
    SaveData& save = *SaveFileStorage::Active().Data();
    // Writes the save out as JSON and reads it straight back while the pack is away. A record
    // dropped on either way would be missing when the pack returns.
    save.Json(save.Json());
    EXPECT_EQ(PlayedCards(), "nap yawn ");
    decks.Add(pack);
    EXPECT_EQ(PlayedCards(), "nap doze yawn ");
}

// The expected strings begin with the page at which the book opens, followed by the letters of its
// pages in order. It opens at the last page before the back one: "4FppEB" has five pages and opens
// at the fourth, the ending.
TEST(StoryRecords, TheBookKeepsTheStoryWholeAndOnlyTheLatestPlaysAfterIt)
{
    CardTable table(restfulCards, R"(
- name: Book
  active: false
  components:
  - StoryPlayRecordsDisplayer:
      pagesBeforeRecords: {pages: [$front]}
      recordPage: {pages: [$play]}
      endingPages: {pages: [$end]}
      freeModeRecordsTitlePages: {pages: [$after]}
      pagesAfterRecords: {pages: [$back]}
  children: [{name: F, id: front}, {name: p, id: play}, {name: E, id: end}, {name: A, id: after}, {name: B, id: back}]
)");
    SceneObject& book = *table.Find("Book");
    // Opens the book afresh so that it takes in the plays made since the last time, and closes it
    // again for the next call.
    const auto leafThrough = [&] {
        book.Active(true);
        // The scene lists no IntBehaviour for the book, so the page counter comes along with the
        // displayer.
        IntBehaviour& page = *book.Get<IntBehaviour>();
        std::string pages = ToText(page.Value());
        // Turning to a page shows the object that belongs to it and hides the others, so
        // collecting the names of the active children spells out the book.
        for (int i = 1; i <= page.MaxValue(); ++i) {
            page.Value(i);
            for (const SceneObject* child : book.Children())
                pages += child->ActiveInHierarchy() ? child->Name() : "";
        }
        book.Active(false);
        return pages;
    };
    EXPECT_EQ(leafThrough(), "1FB");
    table.Win("nap");
    EXPECT_EQ(leafThrough(), "2FpB");
    // Hour 10 is the last one of this story and its deck has no ending card, so the next win
    // counts as the ending and the E page follows it.
    table.Tale().Points().Time(10);
    table.Win("nap");
    EXPECT_EQ(leafThrough(), "4FppEB");

    // Seven plays after the ending, of which the latest five are kept. The first two naps drop
    // out, while the two plays of the story itself remain, which leaves 2 + 5 = 7 records and a
    // book of eleven pages.
    for (const char* card : {"nap", "nap", "yawn", "nap", "yawn", "yawn", "yawn"})
        table.Win(card);
    EXPECT_EQ(PlayedCards(), "nap nap yawn nap yawn yawn yawn ");
    EXPECT_EQ(leafThrough(), "10FppEApppppB");
}

// The screen starts inactive because its finder must not look for a story before one has been made
// current. The Step object is inactive too: switching it on later runs its command, which stands
// in for a press of a button.
TEST(StoryScreens, ShowTheStorysColourZonesCardsAndEvents)
{
    PropGame game(R"(
- name: Screen
  id: screen
  active: false
  components:
  - Canvas
  - StoryFinder: {onFound: [{target: $bar/StoryTimeBarBackground, call: Actor, pass: true}]}
  children:
  - name: Bar
    id: bar
    components:
    - UiImage: {kind: Filled}
    - StorySkinColorDisplayer
    - StoryTimeBarBackground: {bgSettings: [{bgImage: $bar/UiImage, maxEnergyPenalty: 1}]}
  - {name: Count, components: [StoryContentNumberSync: {numberType: AllMissionsCount}]}
  - {name: Cards, components: [TemplateSpawner: {template: $card}, AgentsSpawner, StoryMissionDesignAgentsSpawnerOfStory: {maxCount: 3}]}
  - name: Events
    id: events
    components:
    - TemplateSpawner: {template: $event}
    - AgentsSpawner
    - StoryEventAgentsSpawner
    - StoryEventThumbnailsController: {thumbnailsSpawner: $events/AgentsSpawner, loopDisplayHint: $hint}
  - {name: Hint, id: hint}
  - name: Elsewhere
    components: [SwitchConditionInStoryScene, Switch: {onWhenMetCondition: {sceneObjects: [$home]}}]
    children: [{name: At home, id: home}]
- {name: Card, id: card, components: [StoryMissionDesignSync]}
- name: Event
  id: event
  components:
  - BoolBehaviour
  - StoryEventThumbnail: {missionDetailForceVisible: $event/BoolBehaviour}
  - StoryEventInfoSync
- {template: house/fixtures/marrow}
- name: Step
  active: false
  components: [InstantCommand: {executeOnAwake: true, started: [{target: $events/StoryEventThumbnailsController, call: LoopDisplayMissionDetail, value: true}]}]
)");
    TempGameData::CurrentStory(&StoryCalled("marrow"));
    game.Frames(2);
    game.Find("Screen")->Active(true);
    game.Frames(2);
    const UiImage& bar = *game.Get<UiImage>("Bar");
    EXPECT_EQ(bar.Color(), StoryCalled("marrow").Skin().visual.mainColor);
    EXPECT_EQ(StoryCalled("marrow").Points().MaxEnergyPenalty(), -1);
    // The fill is a share of the story's eleven hours, so fill times 11 is the hour where the
    // coloured zone ends. Rounding takes out the float error, and one hour less is still inside.
    StoryCalled("marrow").Points().Time(RoundToInt(bar.FillAmount() * 11) - 1);
    EXPECT_EQ(StoryCalled("marrow").Points().MaxEnergyPenalty(), 0) << "the last hour before the zone ends";
    const size_t dealt = StoryCalled("marrow").MissionDesignStorage()->NormalStoryMissionDesigns().size();
    EXPECT_EQ(game.Get<NumberBehaviour>("Count")->ValueAsFloat(), dealt + 3)
        << "with the event and two endings";
    // More cards than three could be dealt, but the spawner's maxCount cuts them off.
    EXPECT_EQ(game.Find("Cards")->ChildCount(), 3);
    // The condition isn't met in this scene, so the switch keeps its object off.
    EXPECT_FALSE(game.Find("At home")->ActiveInHierarchy());

    ASSERT_EQ(game.Find("Events")->ChildCount(), 1);
    EXPECT_TRUE(game.Find("Hint")->ActiveInHierarchy());
    const BoolBehaviour& isOpen = *game.Find("Events")->Child(0)->Get<BoolBehaviour>();
    EXPECT_FALSE(isOpen.Value());
    // The event's detail is closed until the controller is told to loop through the details. The
    // thumbnail has to be spawned by then, which is why it is checked first.
    game.Find("Step")->Active(true);
    game.Frames(2);
    EXPECT_TRUE(isOpen.Value());
}

TEST(FormatTextByStory, ACopyKeepsTheTextThatItWasGivenBeforeItWoke)
{
    PropGame game("- {name: Line, components: [UiText: {text: old}, FormatTextByStory]}");
    game.Frames();
    // Copying an inactive object gives an inactive copy, so "new" is set before the copy's
    // components wake. The original woke with "old", and the copy must not bring that text back.
    game.Find("Line")->Active(false);
    SceneObject* copy = Instantiate(game.Find("Line"));
    copy->Get<UiText>()->Text("new");
    copy->Active(true);
    game.Frames();
    EXPECT_EQ(copy->Get<UiText>()->Text(), "new");
}

TEST(StoryPhotoRecordDisplayer, KeepsItsCaptionWhereThatCannotBeFilled)
{
    PropGame game(
        "- {name: Photo, id: photo, components: [UiText, GenericTextDisplayer, StoryPhotoRecordDisplayer: "
        "{entityTextDisplayer: $photo/GenericTextDisplayer, entityTextFormat: {defaultText: 'With {0}'}}]}");
    auto& photo = *game.Get<StoryPhotoRecordDisplayer>("Photo");
    const auto record = std::make_shared<StoryPhotoRecord>("duck", true);
    record->entities.Add(PropGame::Prop("duck"));
    photo.Actor(record);
    const std::string caption = photo.entityTextDisplayer->Text();
    EXPECT_TRUE(caption.starts_with("With ")) << caption;
    // Made after the good caption, so it records only what the bad format causes.
    const LogRecorder log;
    // There is no tenth argument to fill {9}, so formatting fails. The error is logged and the
    // last good caption stays, instead of an empty or raw text.
    photo.entityTextFormat.defaultText = "{9}";
    photo.UpdateDisplay();
    EXPECT_EQ(photo.entityTextDisplayer->Text(), caption);
    EXPECT_TRUE(log.Contains("Text format error: "));
}

// The position of a list in the order of priority is its identity here. A text wanted by several
// lists must end up in just one of them.
TEST(StoryTextExporters, EachTextGoesToOneList)
{
    PropGame game;
    auto& story = *Create<StoryLocalizationTextAssetsExporterSetter>("story");
    story.story = &StoryCalled("marrow");
    for (auto* exporter : {&story.plotExporter, &story.cardsExporter, &story.hashtagsExporter,
             &story.hintsExporter, &story.bossExporter, &story.merchExporter})
        *exporter = Create<LocalizationTextAssetsExporter>("list");
    story.extraStoryMissionDesigns = {PropGame::Load<StoryMissionDesign>("bosses/read/rehearsal")};
    story.SetExporters();
    auto& children = *Create<ChildMissionsLocalizationTextAssetsExporterSetter>("children");
    // The null entry checks that a story missing from the list is passed over.
    children.stories = {nullptr, story.story};
    // Naming the story's setter as the one with priority keeps texts that its lists hold out of
    // the children's list. The story's setter therefore runs first.
    children.highPrioritySetters = {&story};
    children.exporter = Create<LocalizationTextAssetsExporter>("list");
    children.SetExporters();

    auto lists = story.GetAllExportersByPriority();
    // Appended last, so the children's exporter has the highest index in the map below.
    lists.push_back(children.exporter);
    std::map<std::string, std::vector<int>> listsOf;
    for (int i = 0; i < std::ssize(lists); ++i)
        for (const auto& text :
            lists[i] ? lists[i]->textAssets : LocalizationTextAssetsExporter::TextAssets())
            listsOf[text->Name()].push_back(i);
    // Comparing with a vector of one index fails in three ways: for a text in no list, in two
    // lists, or twice in the same list.
    for (const auto& [text, list] :
        {std::pair("marrow_call", 0), {"good_conclusion", 0}, {"water_title", 1}, {"hashtag_watering", 3},
            {"who", 4}, {"slug", 5}, {"hashtag_gold", 5}, {"ms_flip", 6}, {"ms_bonk", 6}})
        EXPECT_EQ(listsOf[text], std::vector{list}) << text;
}

}
}
