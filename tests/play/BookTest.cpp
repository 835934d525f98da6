/*
 * Wins cards by force and reads the book in the game as plain text, to check that its pages follow
 * what was played. Reader's Win brings a card to its end and taps on to the phase that the caller
 * names, while Page gathers the texts below the book for Says to search. Pages are turned with the
 * pad, so what a check sees depends on the presses before it. One test starts the game twice on
 * the same data folder, to see that the pages outlast a restart.
 */
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/StoryPilot.h"
#include <filesystem>
#include <unistd.h>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// Somebody who wins the morning's cards without moving, and reads about it.
class Reader : public StoryPilot
{
public:
    explicit Reader(const StartUp& startUp) : StoryPilot("Morning", startUp) {}

    // False as soon as a step fails, so that wins can be chained with && and the first failure
    // stops the rest.
    bool Win(std::string_view card, Phase next = Phase::Deco)
    {
        Points().Prop(0);
        if (!TapUntil(PadButton::South, In(Phase::MissionSelect), 20) || !Begin(card))
            return false;
        GameMissionController::MissionInScene()->ForceComplete();
        Wait(4);
        // The comma lets him wait one more second only if the phase was reached, and makes the
        // whole expression true then.
        return TapUntil(PadButton::South, In(next), 60) && (Wait(1), true);
    }

    // Needs a scene that has Leaves with a parent, as both are followed at once.
    static SceneObject& Book() { return *Find("Leaves")->Parent(); }
    /// All that can be read, a line for each text.
    static std::string Page()
    {
        std::string page;
        for (const UiText* text : Book().GetAllBelow<UiText>())
            page += text->Text() + "\n";
        return page;
    }
    static bool Says(std::string_view words) { return Page().find(words) != std::string::npos; }
    static bool ShowsPoints()
    {
        return std::ranges::any_of(Book().GetAllBelow<UiImage>(),
            [](const UiImage* image) { return image->sprite && image->sprite->Name() == "prop"; });
    }
};

}

TEST(Book, TellsEachPlayWithItsPhotoAndCastAlsoAfterARestart)
{
    LogRecorder log(LogRecorder::Loud);
    StartUp startUp = StartUp::Headless();
    // The process number keeps test runs that go on side by side out of each other's folder.
    startUp.dataFolder = testing::TempDir() + "book_" + ToText(getpid());
    std::string breakfast;
    {
        // The braces end this game before the next one opens the same folder.
        Reader he(startUp);
        ASSERT_TRUE(he.Win("alarm") && he.Win("breakfast"));
        he.Tap(PadButton::Down);
        he.Tap(PadButton::Down);
        const Ref<UiText> career = he.Find("Career (copy)")->GetBelow<UiText>();
        ASSERT_TRUE(career);
        EXPECT_TRUE(
            career->Text().ends_with("breakfast apple") && career->Text().find('[') == std::string::npos)
            << career->Text();
        he.Tap(PadButton::Up);
        he.Tap(PadButton::Up);

        he.Tap(PadButton::Back);
        breakfast = he.Page();
        // One page comes before the cards, so two cards won make three pages, and the book opens
        // at the latest.
        EXPECT_TRUE(he.Says("Page 3 / 3") && he.Says("Breakfast in Bed") && he.Says("07:10")) << breakfast;
        EXPECT_TRUE(he.Says("breakfast apple") && he.Says("no will. Osbert took")) << breakfast;

        he.Tap(PadButton::Left);
        EXPECT_TRUE(he.Says("Page 2 / 3") && he.Says("Stop That Ringing")) << he.Page();
        // The page before must not show what belongs to the card after it.
        EXPECT_FALSE(he.Says("breakfast ")) << he.Page();
        he.Tap(PadButton::Left);
        he.Tap(PadButton::Left);
        EXPECT_TRUE(he.Says("Page 1 / 3") && he.Says("Osbert is going to get up")) << he.Page();
        he.Tap(PadButton::RightShoulder);
        he.Tap(PadButton::RightShoulder);
        EXPECT_FALSE(he.Says("Page"));

        he.Tap(PadButton::South);
        he.Tap(PadButton::East);
        he.Wait(0.5f);
        EXPECT_FALSE(he.Book().ActiveInHierarchy());
        EXPECT_EQ(Time::Scale(), 1);
        // Win set the points to 0 before breakfast, which brought 1. Had the South press above
        // reached the shop behind the book, fewer would be left.
        EXPECT_EQ(TempGameData::CurrentStory()->Points().Prop(), 1) << "he bought behind the book";
    }
    {
        Reader he(startUp);
        ASSERT_TRUE(he.Until(he.In(Phase::Deco), 10));
        he.Wait(1);
        he.Tap(PadButton::Back);
        // Compares the whole text with that of the first game, so a single changed word after
        // loading fails here.
        EXPECT_EQ(he.Page(), breakfast);
        const Ref<RawImage> photo = he.Book().GetBelow<RawImage>();
        EXPECT_TRUE(photo && photo->Texture());
        he.Tap(PadButton::East);

        ASSERT_TRUE(he.Win("exercise") && he.Win("dress") && he.Win("good", Phase::Ending));
        he.Tap(PadButton::Start);
        he.Tap(PadButton::Down);
        he.Tap(PadButton::South);
        // Three more cards make six pages, and the ending adds the seventh.
        EXPECT_TRUE(he.Says("Page 7 / 7") && he.Says("Nobody had said how far.")) << he.Page();
        EXPECT_TRUE(he.Says("7 or more\n6 or less")) << he.Page();
        he.Tap(PadButton::Left);
        EXPECT_TRUE(he.Says("Page 6 / 7") && he.Says("Nobody had said how far.")) << he.Page();
    }
    // Only after both games are gone, since they work in this folder.
    std::filesystem::remove_all(startUp.dataFolder);
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(Book, OffersToTurnThePageWhereThereIsAnother)
{
    Reader he(StartUp::Headless());
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::MissionSelect), 20));
    he.Tap(PadButton::Back);
    // Before the first card there is just the one page, so nothing to turn to. The shoulder button
    // then leads to another part of the book, which counts its own three pages.
    EXPECT_TRUE(he.Says("Page 1 / 1") && !he.Says("Turn the page")) << he.Page();
    he.Tap(PadButton::RightShoulder);
    EXPECT_TRUE(he.Says("Page 1 / 3") && he.Says("Turn the page")) << he.Page();
    he.Tap(PadButton::East);
    ASSERT_TRUE(he.Win("alarm"));
    he.Tap(PadButton::Back);
    EXPECT_TRUE(he.Says("Page 2 / 2") && he.Says("Turn the page")) << he.Page();
}

TEST(Book, TellsOfThePointThatAChoreWonAndOfNoneForARest)
{
    Reader he(StartUp::Headless());
    ASSERT_TRUE(he.Win("alarm") && he.Win("exercise", Phase::MissionSelect));
    he.Tap(PadButton::Back);
    EXPECT_TRUE(he.Says("Page 3 / 3")) << he.Page();
    // The book opens at the rest, which came last. One page to the left is the chore, with the
    // sprite of its point.
    EXPECT_FALSE(he.ShowsPoints());
    he.Tap(PadButton::Left);
    EXPECT_TRUE(he.ShowsPoints());
}

TEST(Book, HasAPhotographOfThePlayersOwnFromTheSecondCardOn)
{
    Reader he(Pilot::Seeded());
    const auto photographs = [&he](std::string_view card) {
        he.Points().Prop(0);
        // EXPECT and not ASSERT, because a failed ASSERT returns without a value, which a lambda
        // that gives back a number can't do.
        EXPECT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::MissionSelect), 20) && he.Begin(card));
        he.Wait(1);
        he.Tap(PadButton::LeftStick), he.Wait(0.5f), he.Tap(PadButton::LeftStick);
        GameMissionController::MissionInScene()->ForceComplete();
        he.Wait(4);
        EXPECT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::Deco), 60));
        const auto& record = TempGameData::CurrentStory()->PlayRecordStorage().Records().back();
        // Counts the free photographs in the newest record alone, so that the first card can't add
        // to the number of the second.
        return record->GetPhotoRecordsByCategory(PhotoCategory::Free).size();
    };
    EXPECT_EQ(photographs("alarm"), 0);
    EXPECT_EQ(photographs("breakfast"), 1) << "the last one";
    he.Wait(1);
    he.Tap(PadButton::Back);
    const auto own = he.Book().GetAllBelow<RawImage>();
    // One picture more than the player's own is on the page, and his comes last.
    EXPECT_TRUE(own.size() == 2 && own.back()->Texture());
}
