// A card that is won stays won, whenever and however he leaves its result.
#include "framework/wiring/Messenger.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/medals/Medal.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/CardPilot.h"
#include <filesystem>
#include <set>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// Saves of their own, for those who come back to them.
class Saves
{
public:
    // Each test declares its Saves before the pilots that play in them, so every pilot is gone
    // before the folders are deleted.
    ~Saves() { std::filesystem::remove_all(root); }

    // Folders are numbered 1, 2 and so on under the root. With a path passed in, the new folder
    // starts as a full copy of that one, and what is played in it later leaves the source as it
    // was.
    std::string New(const std::string& copied = {})
    {
        const std::string folder = root + "/" + std::to_string(++count);
        std::filesystem::create_directories(folder);
        if (!copied.empty())
            std::filesystem::copy(copied, folder, std::filesystem::copy_options::recursive);
        return folder;
    }
    static StartUp In(const std::string& folder)
    {
        StartUp start = StartUp::Headless();
        start.dataFolder = folder;
        return start;
    }

private:
    // The process id keeps test processes that run side by side out of each other's folders, since
    // count starts at 0 in each of them.
    const std::string root = testing::TempDir() + "quillmoor-results-" + std::to_string(getpid());
    int count = 0;
};

/// All that a won card may change.
std::string Standing()
{
    const StoryPoints& points = CardPilot::Points();
    // Sorted, so the order in which records and props come back from a save can't make two
    // standings differ. Duplicates stay, so a card played twice or a second copy of a prop still
    // shows.
    std::multiset<std::string> things;
    for (const auto& record : CardPilot::Tale().PlayRecordStorage().Records())
        things.insert("\nplayed " + record->MissionDesign()->Name());
    for (GameEntity* prop : GameEntityStorage::All())
        if (prop && prop->CanBeSaved() && prop->IsPlaceable())
            things.insert("\n" + prop->Merchandise()->Name() + " " +
                ToText(prop->HashtagContainer()->GetUniqueHashtags()));
    std::string text = Strings::Format("time {0}, goal {1}, energy {2}, {3} to spend, creativity {4}",
        points.Time(), points.Goal(), points.Energy(), points.Prop(), points.Creativity());
    for (const std::string& thing : things)
        text += thing;
    return text;
}

std::string StandingIn(const std::string& folder)
{
    // A new pilot on the same folder reads only what got saved, not what the last one still had in
    // memory.
    CardPilot he("Morning", Saves::In(folder));
    EXPECT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    return Standing();
}

/// From his second day in the bedroom on.
void Win(CardPilot& he, std::string_view card)
{
    // A failed assertion leaves only this function. Callers that must stop as well wrap the call
    // in ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose(card));
    he.Wait(1);
    CardPilot::Card().ForceComplete();
}

}

TEST(Leaving, AResultKeepsTheCardWithAllThatItBrings)
{
    const LogRecorder log;
    Saves saves;
    const std::string secondDay = saves.New();
    {
        CardPilot he("Morning", Saves::In(secondDay));
        ASSERT_NO_FATAL_FAILURE(Win(he, "alarm"));
        ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::Deco), 60) && he.Shop());
    }
    const auto standingAfter = [&](float seconds, bool goesHome) {
        // Every run gets its own copy of the second day, so none builds on what an earlier one has
        // won.
        const std::string folder = saves.New(secondDay);
        {
            CardPilot he("Morning", Saves::In(folder));
            Win(he, "exercise");
            // The taps end at this moment or when decorating begins, whichever comes first. With 0
            // seconds he leaves at the very start of the result.
            const float leaveAt = he.Now() + seconds;
            he.TapUntil(
                PadButton::South, [&] { return he.Now() >= leaveAt || he.In(Phase::Deco)(); }, 60);
            // Without this, the end of the scope takes the pilot down in the middle of the result,
            // as when the player quits.
            if (goesHome) {
                EXPECT_TRUE(he.LeaveForHome());
            }
        }
        return StandingIn(folder);
    };
    const std::string toldToTheEnd = standingAfter(60, false);
    // Without this check, the comparisons below would also pass if no run kept the card at all.
    EXPECT_NE(toldToTheEnd.find("played exercise"), std::string::npos) << toldToTheEnd;
    // Five moments and two ways of leaving make ten runs, each held against the one that heard the
    // result out.
    for (const float seconds : {0.0f, 0.06f, 2.0f, 5.0f, 9.0f})
        for (const bool goesHome : {false, true})
            EXPECT_EQ(standingAfter(seconds, goesHome), toldToTheEnd)
                << (goesHome ? "home" : "quit") << " after " << seconds << " s";
    EXPECT_EQ(CardPilot::Complaints(log), "");
}

TEST(Leaving, TheLastResultLeavesTheStoryFinished)
{
    Saves saves;
    const std::string folder = saves.New();
    const auto medal = [] { return Assets::Find("medals/all/technically_up", TypeOf<Medal>())->As<Medal>(); };
    {
        CardPilot he("Morning", Saves::In(folder));
        ASSERT_NO_FATAL_FAILURE(Win(he, "alarm"));
        ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::Deco), 60));
        he.Points().Time(4), he.Points().Goal(7);
        ASSERT_NO_FATAL_FAILURE(Win(he, "good"));
        he.Wait(2);
        ASSERT_TRUE(he.In(Phase::MissionComplete)());
        // The medal is still locked while the last result shows, so the unlocking seen below has
        // to come from leaving here or from the next start.
        EXPECT_FALSE(medal()->IsUnlocked());
    }
    {
        CardPilot he("Home", Saves::In(folder));
        EXPECT_TRUE(Assets::Find("stories/aunt/story", TypeOf<Story>())->As<Story>()->IsUnlocked());
        EXPECT_TRUE(medal()->IsUnlocked());
    }
    // Both rounds use the same folder. The first must reach the ending and taps until it counts as
    // told; the second must not see it again, which holds only if that was saved.
    for (const bool isTold : {false, true}) {
        CardPilot he("Morning", Saves::In(folder));
        EXPECT_EQ(he.TapUntil(PadButton::South, he.In(Phase::Ending), 10), !isTold)
            << "he is still to be told how it ends, once";
        if (!isTold)
            he.TapUntil(
                PadButton::South, [] { return !CardPilot::Tale().EndingIsUntold(); }, 60);
    }
}

TEST(Leaving, ACardKeepsTheHatThatHeBoughtMeanwhile)
{
    Saves saves;
    const std::string folder = saves.New();
    const auto hat = [] {
        return Assets::Find("Global Merchandises/tea_cosy", TypeOf<Merchandise>())->As<Merchandise>();
    };
    int left = 0;
    {
        CardPilot he("Morning", Saves::In(folder));
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
        he.Points().Creativity(5);
        framework::SaveFileStorage::Active().Save();
        ASSERT_TRUE(he.Choose("alarm"));
        he.Wait(1);
        he.Points().Creativity(4); // A sticker that no save knows of yet.
        ASSERT_TRUE(hat()->Purchase());
        hat()->Equip();
        framework::Messenger::Broadcast("hat_changed");
        // Counted from the saved 5, not from the 4 he had when he paid: the unsaved sticker is
        // forgotten, the price of the hat is not. A hat for 2 would leave 3.
        left = 5 - hat()->Price();
    }
    for (const char* scene : {"Morning", "Aunt"}) {
        CardPilot he(scene, Saves::In(folder));
        he.Wait(1);
        EXPECT_TRUE(hat()->IsEquipedInSlot()) << scene;
        // Made a string so that the text is compared and not the pointers.
        if (scene == std::string("Morning")) {
            EXPECT_EQ(he.Points().Creativity(), left);
        }
    }
}
