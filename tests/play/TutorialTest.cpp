// The first story from the title to its ending, played with the gamepad alone.
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "tests/play/Pilot.h"

using namespace game;

namespace {

using Phase = GameDirectorStateType;

class Morning : public Pilot
{
public:
    using Pilot::Pilot;
    ~Morning()
    {
        if (const char* path = std::getenv("WRITE_INPUT_SCRIPT"))
            Files::WriteText(Files::InWorkingFolder(path), Script());
    }

    static Condition In(Phase phase)
    {
        return
            [phase] { return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase; };
    }
    static Condition InScene(std::string name)
    {
        return [name] { return Scenes::Active().Name() == name; };
    }
    static StoryPoints& Points() { return TempGameData::CurrentStory()->Points(); }
    static bool IsDone()
    {
        return !In(Phase::DoMission)() || GameMissionController::MissionInScene()->Progress() >= 1;
    }

    /// From the cards through the casting to the play.
    bool Begin(std::string_view card)
    {
        const auto isLookedAt = [card] {
            const MissionElement* active = MissionWishList::Instance()->ActiveMissionElement();
            return active && active->StoryMissionDesign()->Name() == card;
        };
        if (!Until(In(Phase::MissionSelect), 10))
            return false;
        Wait(2);
        for (int i = 0; i < 12 && !isLookedAt(); ++i)
            Tap(i < 6 ? PadButton::Right : PadButton::Left);
        Say("chooses " + std::string(card));
        return isLookedAt() && TapUntil(PadButton::South, In(Phase::DoMission), 40);
    }
    /// Does a thing again and again until the card is won, then reads the result.
    bool Win(const std::function<void()>& deed, Phase next = Phase::Deco)
    {
        Say("plays");
        for (int tries = 0; tries < 4 && !Until([] { return !In(Phase::DoMission)(); }, IsDone() ? 4 : 0);
             ++tries)
            deed();
        if (!Until(In(Phase::MissionComplete), 5))
            return false;
        Say("has won");
        Wait(4);
        return TapUntil(PadButton::South, In(next), 60);
    }
    /// Buys what comes first, and looks for a place for it.
    bool Shop()
    {
        Wait(2);
        Say("shops");
        for (int i = 0; i < 30 && Points().Prop() > 0; ++i) {
            Tap(PadButton::South);
            Push(Direction(1.2f + static_cast<float>(i) * 2.4f));
            Wait(0.35f);
            Push({});
        }
        return TapUntil(PadButton::South, In(Phase::MissionSelect), 20);
    }
    void Say(const std::string& what) const { std::printf("%6.1f s: he %s\n", Now(), what.c_str()); }

    void StopThatRinging()
    {
        GameEntity* alarm = Prop("card_alarm");
        Crawl(
            At(At(alarm)() + Vec3(-1.2f, 0.4f, 0.3f)), [] { return Head().y > 2.9f || IsDone(); }, 40);
        Crawl(At(alarm), IsDone, 20);
    }
    static GameEntity* Cast() { return GameMissionController::MissionInScene()->KeyAchieverAt(0); }
    void BreakfastInBed()
    {
        Grab(Cast(), 60);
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
        Crawl(
            At({pendant().x, 4.5f, 3}), [] { return Head().y > 3.5f && Head().z < 2.3f; }, 60);
        Crawl(pendant, IsDone, 40);
    }
};

}

TEST(Tutorial, IsPlayedFromTheTitleToItsGoodEndingWithThePadAlone)
{
    LogRecorder log(LogRecorder::Loud);
    Morning he("Home");
    he.Wait(2);
    ASSERT_TRUE(he.TapUntil(PadButton::South, Morning::InScene("Morning"), 20));
    he.Wait(3);
    ASSERT_TRUE(he.TapUntil(PadButton::South, Morning::In(Phase::MissionSelect), 20));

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
        EXPECT_EQ(Morning::Points().Prop(), 2);
        ASSERT_TRUE(he.Shop());
    }

    ASSERT_TRUE(he.Begin("good"));
    ASSERT_TRUE(he.Win([&] { he.TouchThePendant(); }, Phase::Ending));
    he.Say("reads the end");
    he.Wait(3);
    ASSERT_TRUE(he.TapUntil(
        PadButton::South, [] { return !GameDirector::Instance(); }, 30));
    ASSERT_TRUE(he.Until(Morning::InScene("Home"), 10));
    he.Say("is home");
    he.Wait(8);

    Story* morning = Assets::Find("stories/morning/story", TypeOf<Story>())->As<Story>();
    EXPECT_TRUE(morning->LooksCompleted());
    EXPECT_TRUE(Assets::Find("stories/aunt/story", TypeOf<Story>())->As<Story>()->LooksUnlocked());
    EXPECT_EQ(log.Count(LogKind::Warning), 0);
    EXPECT_EQ(log.Count(LogKind::Error), 0);
}
