// The first story from the title to its ending, played with the gamepad alone.
#include "tests/pilots/StoryPilot.h"

using namespace game;

namespace {

using Phase = GameDirectorStateType;

// Each deed is the way to win one card, from the first move until IsDone. Its crawls and waits
// have limits, so a deed that fails simply returns, and it is Win in the test that reports it.
class Morning : public StoryPilot
{
public:
    using StoryPilot::StoryPilot;

    void StopThatRinging()
    {
        GameEntity* alarm = Prop("card_alarm");
        // The inner At gives a place, which is called for its position and moved by the offset. He
        // first climbs beside the alarm until his head is above 2.9, and only then makes for the
        // alarm itself.
        Crawl(
            At(At(alarm)() + Vec3(-1.2f, 0.4f, 0.3f)), [] { return Head().y > 2.9f || IsDone(); }, 40);
        Crawl(At(alarm), IsDone, 20);
    }
    // This asks the mission in the scene, so it can be used only while a card is being played.
    static GameEntity* Cast() { return GameMissionController::MissionInScene()->KeyAchieverAt(0); }
    void BreakfastInBed()
    {
        if (!Grab(Cast(), 60))
            return;
        Crawl(
            At(Prop("fixture_bed")), [this] { return IsDone(); }, 40);
        Wait(2);
    }
    void GetDressed()
    {
        Crawl(
            At(Cast()), [] { return (Head() - At(Cast())()).Length() < 1.2f; }, 40);
        Hold(PadButton::Up);
        Wait(2);
        Hold(PadButton::Up, false);
        const Ref<GameEntity> outfit = Cast();
        Crawl(At(outfit), IsDone, 25);
    }
    void RestHisEyes()
    {
        Crawl(
            At({Head().x, 4, 3}), [] { return Head().y > 3.1f; }, 40);
        Hold(PadButton::North);
        Until(IsDone, 6);
        Hold(PadButton::North, false);
    }
    void TouchThePendant()
    {
        const Place pendant = At(Prop("fixture_pendant"));
        // The first stretch takes only the x of the pendant and aims at height 9, to bring him up.
        // Once his head is above 3.5 and has come in to z below 2.5, he can head for the pendant.
        Crawl(
            At({pendant().x, 9, 2}), [] { return Head().y > 3.5f && Head().z < 2.5f; }, 60);
        Crawl(pendant, IsDone, 40);
    }
};

}

TEST(Tutorial, IsPlayedFromTheTitleToItsGoodEndingWithThePadAlone)
{
    // The recorder is made before the pilot, so that it also hears what is logged while the game
    // starts. The counts at the end cover the whole story.
    LogRecorder log(LogRecorder::Loud);
    Morning he("Home", Pilot::Seeded());
    ASSERT_TRUE(he.Enter());

    // The numbers are what the points should read right after that card is won and before the
    // shop. The order matters, as the days are played in one game.
    const struct
    {
        const char* card;
        void (Morning::*deed)();
        int goal, energy;
    } days[] = {{"alarm", &Morning::StopThatRinging, 3, 0}, {"breakfast", &Morning::BreakfastInBed, 5, -1},
        {"eyes", &Morning::RestHisEyes, 5, 1}, {"dress", &Morning::GetDressed, 8, 0}};
    for (const auto& day : days) {
        SCOPED_TRACE(day.card);
        ASSERT_TRUE(he.Begin(day.card));
        ASSERT_TRUE(he.Win([&] { (he.*day.deed)(); }));
        EXPECT_EQ(Morning::Points().Goal(), day.goal);
        EXPECT_EQ(Morning::Points().Energy(), day.energy);
        EXPECT_EQ(Morning::Points().Prop(), day.deed == &Morning::RestHisEyes ? 0 : 1);
        ASSERT_TRUE(he.Shop());
    }

    ASSERT_TRUE(he.Begin("good"));
    ASSERT_TRUE(he.Win([&] { he.TouchThePendant(); }, Phase::Ending));
    he.Say("reads the end");
    he.Wait(3);
    // The stopped time is the sign that the book is open. The taps on South go on until then, for
    // at most 30.
    ASSERT_TRUE(he.TapUntil(
        PadButton::South, [] { return Time::Scale() == 0; }, 30));
    he.Say("reads the book");
    he.Wait(3);
    ASSERT_TRUE(Morning::In(Phase::Ending)());
    he.Tap(PadButton::Left), he.Wait(2), he.Tap(PadButton::East);
    ASSERT_TRUE(he.Until(Morning::InScene("Home"), 10));
    he.Say("is home");
    he.Wait(8);

    Story* morning = Assets::Find("stories/morning/story", TypeOf<Story>())->As<Story>();
    EXPECT_TRUE(morning->LooksCompleted());
    EXPECT_TRUE(Assets::Find("stories/aunt/story", TypeOf<Story>())->As<Story>()->LooksUnlocked());
    EXPECT_EQ(log.Count(LogKind::Warning), 0);
    EXPECT_EQ(log.Count(LogKind::Error), 0);
}
