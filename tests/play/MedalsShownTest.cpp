// A medal is announced once, and seen in the book, also on another day.
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/pilots/MedalHunter.h"
#include <filesystem>
#include <unistd.h>

using namespace game;

namespace {

// Watches what the player sees of medals: the slip that announces one and the pages of the book.
// The tests mostly give points to the medals directly, then read the texts in the scene for some
// seconds to see which titles come, in what order and when. Announcements wait while something
// more important is on the screen and come afterwards, so a test usually checks for silence first
// and for the title next. The last test starts the game twice on one data folder, to show that
// medals are kept and not announced again.
class MedalReader : public MedalHunter
{
public:
    explicit MedalReader(const StartUp& startUp = Seeded()) : MedalHunter("Morning", LivedIn, startUp) {}

    /// The titles on the slips that come in that time.
    std::string Announced(float seconds)
    {
        std::string titles;
        std::string shown;
        // The condition always answers false, so the watching lasts the whole time that was asked
        // for.
        Until(
            [&] {
                // Looked up anew each time, as the text may come and go. A slip that is hidden
                // counts as showing nothing.
                const Ref<UiText> title = Find("Slip")->GetBelow<UiText>();
                const std::string now = title && title->object->ActiveInHierarchy() ? title->Text() : "";
                // A title counts only when it appears, not for as long as it stays. Seen as
                // nothing, One Trip, One Trip, nothing, it is added once.
                if (std::exchange(shown, now) != now && !now.empty())
                    titles += now + ". ";
                return false;
            },
            seconds);
        return titles;
    }
    static std::string Page()
    {
        std::string page;
        for (const UiText* text : Find("Leaves")->Parent()->GetAllBelow<UiText>())
            page += text->Text() + "\n";
        return page;
    }
    static bool Says(std::string_view words) { return Page().find(words) != std::string::npos; }
    /// Of the last thing of that name that is shown in the book.
    static std::string PlaceOf(std::string_view name)
    {
        Vec2 at;
        // Goes through all of them and keeps the last match. If nothing has that name, the place
        // stays as it was to begin with.
        Find("Leaves")->Parent()->EachBelow<RectTransform>(
            [&](RectTransform& rect) { at = rect.Name() == name ? ScreenRectOf(rect).Center() : at; });
        // Written as a list in brackets, which is how the scripts for mouse and touch take a
        // position.
        return Strings::Format("[{0}, {1}]", at.x, at.y);
    }
};

}

TEST(MedalsShown, EachIsAnnouncedOnceAndInTurnAlsoWhilePaused)
{
    MedalReader he;
    // Progress alone, short of the 25 that it needs, must not be announced.
    he.Named("sticky_fingers").ChangeProgressPointsBy(3);
    EXPECT_EQ(he.Announced(2), "");
    he.Tap(PadButton::Start);
    // Each gets more points than it can need, and one_trip gets them twice, though it may be
    // announced only once.
    for (const char* name : {"one_trip", "toy_shop", "one_trip", "sticky_fingers"})
        he.Named(name).ChangeProgressPointsBy(99);
    EXPECT_EQ(he.Announced(25), "One Trip. Toy Shop. Sticky Fingers. ");
    EXPECT_EQ(he.Announced(1), "") << "the last one has gone";
}

TEST(MedalsShown, NoneIsAnnouncedOverTheControls)
{
    MedalReader he;
    he.Tap(PadButton::Back);
    // Two tabs to the right of where the book opens are the controls.
    for (int tab = 0; tab < 2; ++tab) {
        he.Tap(PadButton::RightShoulder);
        he.Seconds(0.6f);
    }
    ASSERT_TRUE(he.Says("Nod off")) << he.Page();
    he.Named("one_trip").ChangeProgressPointsBy(99);
    // The medal is earned but has to wait; the slip comes when the book is closed.
    EXPECT_EQ(he.Announced(6), "");
    he.Tap(PadButton::East);
    EXPECT_EQ(he.Announced(6), "One Trip. ");
}

TEST(MedalsShown, NoneIsAnnouncedOverThePhotographOfAResult)
{
    MedalReader he;
    ASSERT_TRUE(he.Start("alarm"));
    he.Named("toy_shop").ChangeProgressPointsBy(99);
    // Just long enough to see the slip come, so that it is still up when the card is completed.
    EXPECT_EQ(he.Announced(1), "Toy Shop. ");
    GameMissionController::MissionInScene()->ForceComplete();
    ASSERT_TRUE(he.Until(he.In(GameDirectorStateType::MissionComplete), 10));
    he.Seconds(0.5f);
    EXPECT_FALSE(he.Find("Slip")->ActiveInHierarchy()) << "it makes way for the result";
    // Earned while the result is shown, so it is held back until the shop opens.
    he.Named("one_trip").ChangeProgressPointsBy(99);
    EXPECT_EQ(he.Announced(6), "");
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(GameDirectorStateType::Deco), 60));
    EXPECT_EQ(he.Announced(4), "One Trip. ");
}

TEST(MedalsShown, NoneIsAnnouncedOverATip)
{
    MedalReader he;
    ASSERT_TRUE(he.Start("alarm"));
    // Looked up on every call, so the text is the one on the screen at that moment.
    const auto tip = [&] { return he.Find("Tips")->GetBelow<UiText>(); };
    ASSERT_TRUE(he.Until(tip, 5));
    he.Named("toy_shop").ChangeProgressPointsBy(99);
    he.Seconds(1);
    const Rect slip = ScreenRectOf(*he.Find("Slip")->Get<RectTransform>());
    // Here both may be on the screen at once, as long as the slip doesn't cover the tip.
    EXPECT_FALSE(slip.Overlaps(ScreenRectOf(*tip()->Get<RectTransform>()))) << tip()->Text();
}

TEST(MedalsShown, TheBookShowsThemAllToEveryDevice)
{
    using Press = std::function<std::string(const char* object, const char* key, const char* button)>;
    // Each device turns the same step into a short input script and uses only its own argument:
    // the object to point at, the key, or the pad button.
    const std::pair<const char*, Press> devices[] = {
        {"pad",
            [](auto, auto, const char* button) {
                // Format needs doubled braces for a literal one; the scripts for mouse and fingers
                // are joined with + and have single braces.
                return Strings::Format(
                    "- {{frame: 1, connect: 0}}\n- {{frame: 2, pad: 0, button: {0}}}", button);
            }},
        {"keys",
            [](auto, const char* key, auto) { return Strings::Format("- {{frame: 1, key: {0}}}", key); }},
        {"mouse",
            [](const char* name, auto, auto) {
                return "- {frame: 1, move: " + MedalReader::PlaceOf(name) + "}\n- {frame: 8, mouse: 0}";
            }},
        {"fingers", [](const char* name, auto, auto) {
             return "- {frame: 1, touch: 0, phase: Began, pos: " + MedalReader::PlaceOf(name) +
                 "}\n- {frame: 4, touch: 0, phase: Ended}";
         }}};
    for (const auto& [device, press] : devices) {
        SCOPED_TRACE(device);
        MedalReader he;
        // The press function is captured by name, because a lambda can't capture a structured
        // binding by default before C++20.
        const auto use = [&, &press = press](const char* object, const char* key, const char* button) {
            he.Play(press(object, key, button));
            he.Seconds(0.6f);
        };
        // Two medals in progress and one unlocked, so that the book has to show both forms.
        he.Named("sticky_fingers").ProgressPoints(11);
        he.Named("money_for_nothing").ProgressPoints(7);
        he.Named("steady_now").IsUnlocked(true);
        he.Tap(PadButton::Back);
        use("Medals tab", "X", "RightShoulder");
        std::string book;
        for (const char* page : {"Page 1 / 3", "Page 2 / 3", "Page 3 / 3"}) {
            EXPECT_TRUE(he.Says(page)) << he.Page();
            book += he.Page();
            // Also pressed on the last page, where it must stay: the step back after the loop then
            // lands on page 2.
            use("On a page", "Right", "Right");
        }
        for (const Medal* medal : he.Medals()) {
            const std::string words = medal->title.ToString() + "\n" + medal->detail.ToString() + "\n";
            const std::string points =
                Strings::Format("{0} / {1}\n", medal->ProgressPoints(), medal->MaxProgressPoints());
            EXPECT_TRUE(medal->picture) << words;
            EXPECT_NE(book.find(words), std::string::npos) << words;
            // Both sides must agree: the line with the points follows the words exactly when the
            // medal isn't unlocked yet.
            EXPECT_EQ(book.find(words + points) == std::string::npos, medal->IsUnlocked()) << words;
        }
        use("Back a page", "Left", "Left");
        EXPECT_TRUE(he.Says("Page 2 / 3") && he.Says("7 / 30")) << he.Page();
        use("Story tab", "Z", "LeftShoulder");
        EXPECT_TRUE(he.Says("Osbert is going to get up") && !he.Says("7 / 30")) << he.Page();
    }
}

TEST(MedalsShown, TheBookKeepsUpBetweenTwoLooks)
{
    MedalReader he;
    // Opens the book, reads it and closes it again, so every look shows the page as it is filled
    // at that time.
    const auto look = [&] {
        he.Tap(PadButton::Back);
        he.Tap(PadButton::RightShoulder);
        const std::string page = he.Page();
        he.Tap(PadButton::East);
        he.Wait(0.5f);
        return page;
    };
    EXPECT_NE(look().find("0 / 10"), std::string::npos);
    he.Named("nothing_personal").ProgressPoints(4);
    EXPECT_NE(look().find("4 / 10"), std::string::npos);
    he.Named("nothing_personal").IsUnlocked(true);
    // An unlocked medal no longer shows its count, so no number of points out of 10 is left on the
    // page.
    EXPECT_EQ(look().find(" / 10"), std::string::npos);
}

TEST(MedalsShown, TheyOutlastLeavingAndQuittingInMidCardWithoutASecondAnnouncement)
{
    StartUp startUp = StartUp::Headless();
    // The process id keeps test runs that go on at the same time from sharing a folder.
    startUp.dataFolder = testing::TempDir() + "medals_shown_" + ToText(getpid());
    {
        MedalReader he(startUp);
        ASSERT_TRUE(he.Start("alarm"));
        he.Named("one_trip").IsUnlocked(true);
        // Points with an id count once for each id, which is tested below with the same apple
        // after the restart.
        he.Named("sticky_fingers").AddProgressPointByUniqueId("0_apple");
        he.Find("Leave for home")->Get<RoutineCommandBehavior>()->Execute();
        ASSERT_TRUE(he.Until(he.InScene("Home"), 10) && he.Enter());
        EXPECT_EQ(he.Earned(), "sticky_fingers:1 one_trip!");
        ASSERT_TRUE(he.Start("alarm"));
        // The block ends here in the middle of the card, which stands for quitting the game.
        he.Named("sticky_fingers").AddProgressPointByUniqueId("0_can");
    }
    {
        MedalReader he(startUp);
        EXPECT_FALSE(he.Prop("card_alarm")) << "the half-done card is forgotten";
        // This apple was counted before the restart, so the count stays at 2, one for the apple
        // and one for the can.
        he.Named("sticky_fingers").AddProgressPointByUniqueId("0_apple");
        // More points for a medal that is already unlocked must not bring its slip back.
        he.Named("one_trip").ChangeProgressPointsBy(1);
        EXPECT_EQ(he.Earned(), "sticky_fingers:2 one_trip!");
        EXPECT_EQ(he.Announced(3), "");
        HouseGame::Story().DeleteSaveData();
        EXPECT_EQ(he.Earned(), "sticky_fingers:2 one_trip!") << "they belong to no story";
    }
    std::filesystem::remove_all(startUp.dataFolder);
}
