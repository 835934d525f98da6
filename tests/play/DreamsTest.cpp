// Each boss, entered from a card and won with the gamepad alone.
#include "engine/system/Files.h"
#include "game/flow/GameDirector.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "tests/play/Dreamer.h"

using namespace game;

namespace {

using Phase = GameDirectorStateType;

class Sleeper : public Pilot
{
public:
    explicit Sleeper(const std::string& kind) : Pilot("dream_" + kind, Seeded()) {}
    ~Sleeper()
    {
        if (const char* path = std::getenv("WRITE_INPUT_SCRIPT"))
            Files::WriteText(Files::InWorkingFolder(path), Script());
    }

    static Condition In(Phase phase)
    {
        return
            [phase] { return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase; };
    }

    /// Wins the card, and waits until the boss lets him play.
    bool FallAsleep(size_t times = 1)
    {
        if (!TapUntil(PadButton::South, In(Phase::DoMission), 30))
            return false;
        Wait(2);
        StoryMission::BossPlayList& plays = GameMissionController::MissionInScene()->bossPlays;
        plays.resize(times, plays.front());
        home = RoomStorage::CurrentRoomInScene();
        Hold(PadButton::Up);
        Until([] { return RoomStorage::Instance()->IsChangingRoom(); }, 10);
        Hold(PadButton::Up, false);
        things = Things();
        return Until([] { return Boss::Instance() && Boss::Instance()->ReadyToPlay(); }, 20);
    }

    void ExpectTheHouseAsItWas()
    {
        ASSERT_TRUE(Until(In(Phase::MissionComplete), 15));
        Wait(1.5f);
        EXPECT_EQ(RoomStorage::CurrentRoomInScene(), home);
        EXPECT_EQ(RoomStorage::Instance()->Rooms().size(), 1u);
        EXPECT_FALSE(Boss::Instance());
        EXPECT_EQ(Things(), things);
        EXPECT_TRUE(IsInTheRoom(Head()));
    }

private:
    static std::vector<uint32_t> Things()
    {
        std::vector<uint32_t> ids;
        for (const Ref<GameEntity>& entity : GameEntityStorage::All())
            if (entity)
                ids.push_back(entity.Identity());
        std::ranges::sort(ids);
        return ids;
    }

    Ref<Room> home;
    std::vector<uint32_t> things;
};

/// But for that of a full count, and that no story knows the card.
void ExpectNoComplaints(const LogRecorder& log)
{
    for (const LogLine& line : log.Lines())
        EXPECT_TRUE(line.kind == LogKind::Info || line.message == "ReachedMax" ||
            line.message.find("(rehearse_") != std::string::npos)
            << line.message;
}

class Dreams : public testing::TestWithParam<const char*>
{
};

}

TEST_P(Dreams, AreWonWithThePadAndGiveTheHouseBack)
{
    LogRecorder log(LogRecorder::Loud);
    Sleeper he(GetParam());
    ASSERT_TRUE(he.FallAsleep());
    EXPECT_LT(Boss::Instance()->Progress(), 0.1f);
    ASSERT_TRUE(Dreamer(he).Win()) << "only " << Boss::Instance()->Progress();
    he.ExpectTheHouseAsItWas();
    EXPECT_FALSE(GameMissionController::MissionInScene()->HasGivenUp());
    ExpectNoComplaints(log);
}

TEST_P(Dreams, CanBePlayedTwiceInARowPausedAndGivenUp)
{
    LogRecorder log;
    Sleeper he(GetParam());
    ASSERT_TRUE(he.FallAsleep(2));
    const Ref<Boss> first = Boss::Instance();
    first->ForceComplete();
    ASSERT_TRUE(he.Until([&] { return !first && Boss::Instance() && Boss::Instance()->ReadyToPlay(); }, 30));
    he.Wait(2);

    he.Tap(PadButton::Start);
    const float pausedAt = Time::Now();
    he.Wait(2);
    EXPECT_EQ(Time::Now(), pausedAt);
    he.Tap(PadButton::Start);
    he.Wait(1);
    EXPECT_LT(Boss::Instance()->Progress(), 0.2f);

    for (const PadButton button : {PadButton::Back, PadButton::Right, PadButton::South})
        he.Tap(button);
    he.ExpectTheHouseAsItWas();
    EXPECT_TRUE(GameMissionController::MissionInScene()->HasGivenUp());
    ExpectNoComplaints(log);
}

INSTANTIATE_TEST_SUITE_P(, Dreams, testing::Values("collect", "drink", "eat", "ladder", "read", "social"),
    [](const auto& dream) { return dream.param; });
