// What a console is told of the real game, and what the game does when an activity is launched there.
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/flow/TempGameData.h"
#include "game/stores/consoles/PS5NetworkProxy.h"
#include "game/stories/Story.h"
#include "tests/pilots/StoryPilot.h"
#include <thread>

using namespace game;

namespace {

// Stands in for the console and writes what is posted as one line of text: the name, the values
// after it and a full stop, as in "start progress_morning. ".
struct ScriptedConsole : ConsoleEventService
{
    bool hasStarted = true;
    std::string posts;

    bool HasStarted() const override { return hasStarted; }
    void Post(const std::string& name, const Properties& properties) override
    {
        posts += name;
        // Names of properties are dropped, and "unavailable" is left out with its values, so the
        // expected texts stay short.
        for (const auto& [property, values] : properties)
            if (property != "unavailable")
                for (const std::string& value : values)
                    posts += " " + value;
        posts += ". ";
    }
};

class ConsolePlayer : public StoryPilot
{
public:
    // The member console is built before this body runs, so the service handed over is never null.
    ConsolePlayer() : StoryPilot("Preloader", Seeded()) { ConsoleEventService::Instance(console); }

    // Empties the text as it returns it, although it is const: the pointer is constant, the
    // console behind it is not. Each call gives what has come since the last one.
    std::string Posts() const { return std::exchange(console->posts, {}); }
    static void Launch(const std::string& activity)
    {
        // The news comes in on a thread other than the game's. The join makes sure it has been
        // delivered before the test goes on.
        std::thread(PS5NetworkProxy::OnLaunchActivityIntentNotified, activity).join();
    }
    // Plays one card from wherever South leads to the cards, and ends in the phase given. A card
    // not won is completed without force.
    bool Finish(std::string_view card, bool wins = true, Phase next = Phase::Deco)
    {
        Points().Prop(0);
        if (!TapUntil(PadButton::South, In(Phase::MissionSelect), 20) || !Begin(card))
            return false;
        Wait(1);
        Hold(PadButton::North);
        Wait(card == "eyes" ? 2 : 0);
        Hold(PadButton::North, false);
        wins ? GameMissionController::MissionInScene()->ForceComplete()
             : GameMissionController::Instance()->CompleteCurrentMission();
        return Until(In(Phase::MissionComplete), 20) && TapUntil(PadButton::South, In(next), 60);
    }
    bool GoHome()
    {
        Find("Leave for home")->Get<RoutineCommandBehavior>()->Execute();
        // The comma waits a second after the arrival and still yields true; without the arrival
        // there is no wait.
        return Until(InScene("Home"), 10) && (Wait(1), true);
    }

    const std::shared_ptr<ScriptedConsole> console = std::make_shared<ScriptedConsole>();
};

}

TEST(Console, HearsOfAStoryFromTheTitleToItsEndingAndOfAVisitAfterwards)
{
    LogRecorder log(LogRecorder::Loud);
    ConsolePlayer he;
    // Nothing may be posted before the service has started, even with the title already up.
    he.console->hasStarted = false;
    he.Wait(5);
    ASSERT_TRUE(he.InScene("Home")());
    EXPECT_EQ(he.Posts(), "");
    he.console->hasStarted = true;
    // Each pass lasts a second and reads in its middle, so a post falls well inside its own pass.
    // The four empty ones show that nothing follows.
    for (const char* post :
        {"terminate. ", "availability Full progress_morning. ", "start progress_morning. ", "", "", "", ""})
    {
        he.Wait(0.5f);
        EXPECT_EQ(he.Posts(), post) << "one a second";
        he.Wait(0.5f);
    }

    ASSERT_TRUE(he.Enter());
    EXPECT_EQ(he.Posts(), "start progress_morning. start morning_1. ");
    ASSERT_TRUE(he.Finish("alarm"));
    EXPECT_EQ(he.Posts(), "chore. start progress_morning. end morning_1 Completed. start morning_2. ");
    ASSERT_TRUE(he.Finish("dress", false));
    // A card that was not won moves no activity on.
    EXPECT_EQ(he.Posts(), "");
    ASSERT_TRUE(he.Finish("eyes"));
    // Read in place, without emptying: the message calls Posts only on failure. The text goes on
    // growing until it is thrown away before the last card.
    EXPECT_TRUE(
        he.console->posts.starts_with("nap. rest. ") && he.console->posts.ends_with("start morning_3. "))
        << he.Posts();
    ASSERT_TRUE(he.Finish("breakfast") && he.Finish("exercise"));
    EXPECT_TRUE(he.console->posts.ends_with("end morning_4 Completed. start morning_5. ")) << he.Posts();
    he.Posts();
    he.Points().Goal(8);
    // The last card leads to the ending and not back to Deco.
    ASSERT_TRUE(he.Finish("good", true, ConsolePlayer::Phase::Ending));
    he.Wait(2);
    EXPECT_EQ(he.Posts(), "end progress_morning Completed. availability Delta open_morning. ");
    ASSERT_TRUE(he.TapUntil(
        PadButton::South, [] { return !TempGameData::CurrentStory()->EndingIsUntold(); }, 60));
    ASSERT_TRUE(he.GoHome());
    EXPECT_EQ(he.Posts(), "end progress_morning Completed. availability Full open_morning progress_aunt. ");

    he.Launch("open_morning");
    ASSERT_TRUE(he.Until(he.In(ConsolePlayer::Phase::Deco), 20));
    // Launched from within the other story, which must therefore be reported as abandoned before
    // the new one starts.
    he.Launch("progress_aunt");
    ASSERT_TRUE(he.Until(he.InScene("Aunt"), 20));
    he.Wait(1);
    EXPECT_EQ(he.Posts(),
        "start open_morning. end open_morning Abandoned. availability Full open_morning progress_aunt. "
        "start progress_aunt. start aunt_1. ");
    // The intent is cleared once used, or it would be carried out again.
    EXPECT_EQ(PS5NetworkProxy::LastLaunchActivityIntentActivityId(), "");
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(Console, ALaunchOpensOnlyAStoryThatCanBePlayedAndSparesTheOneInPlay)
{
    ConsolePlayer he;
    he.Wait(2);
    // None of these may lead away from Home. The visit to Morning becomes available only after its
    // ending, which this player has not seen.
    for (const char* activity : {"nonsense", "progress_attic", "open_morning"}) {
        he.Launch(activity);
        EXPECT_FALSE(he.Until(std::not_fn(he.InScene("Home")), 2)) << activity;
    }
    he.Launch("progress_morning");
    ASSERT_TRUE(he.Until(he.InScene("Morning"), 10));
    he.Wait(3);
    he.Launch("progress_morning");
    // Starting the story anew would leave the scene for a moment, and that would be noticed here.
    EXPECT_FALSE(he.Until(std::not_fn(he.InScene("Morning")), 3));
    ASSERT_TRUE(he.GoHome());
    EXPECT_FALSE(he.Until(std::not_fn(he.InScene("Home")), 3)) << "that launch was dealt with";
}
