// Each boss, entered from a card and won with the gamepad alone.
#include "engine/physics/Physics.h"
#include "engine/system/Files.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/bosses/eat/BossEat.h"
#include "game/bosses/ladder/BossLadder.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/bosses/read/BossReadCharGroup.h"
#include "game/bosses/targets/TargetUnit.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/props/Collectable.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "tests/play/Pilot.h"

using namespace game;

namespace {

using Phase = GameDirectorStateType;

class Dreamer : public Pilot
{
public:
    explicit Dreamer(const std::string& kind) : Pilot("dream_" + kind, Seeded()) {}
    ~Dreamer()
    {
        if (const char* path = std::getenv("WRITE_INPUT_SCRIPT"))
            Files::WriteText(Files::InWorkingFolder(path), Script());
    }

    static Condition In(Phase phase)
    {
        return
            [phase] { return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase; };
    }
    static bool HasWon() { return !Boss::Instance() || Boss::Instance()->HasCompleted(); }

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

    /// Does a deed again and again until the boss is beaten.
    void Play(void (Dreamer::*deed)(), float seconds)
    {
        const float start = Now();
        for (; !HasWon() && Now() < start + seconds; Step())
            (this->*deed)();
        std::printf("he played from %.0f s to %.0f s\n", start, Now());
        ASSERT_TRUE(HasWon()) << "only " << Boss::Instance()->Progress();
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

    void Collect()
    {
        Visit(Nearest<TargetUnit>([](auto& bunny) { return !bunny.IsFinished(); }));
    }
    void Read()
    {
        Visit(Nearest<BossReadChar>([](auto& letter) { return letter.EntityLifeProgress() > 0; }));
    }
    void Socialise()
    {
        Visit(Nearest<Collectable>([](auto& star) { return star.transform->Position().z < Head().z + 1; }));
    }
    void Drink()
    {
        GameEntity* bag = RoomStorage::CurrentRoomInScene()->GetAllBelow<GameEntity>().back();
        if (!Holds(bag))
            Grab(bag, 10);
        Visit(Nearest<WaterBall>([](auto& drop) { return !drop.HasDrinked() && !drop.IsTouching(); }));
    }
    void Eat()
    {
        const auto& boss = *Boss::Instance()->As<BossEat>();
        if (!Holds(boss.EaterEntity()))
            Grab(boss.EaterEntity(), 10);
        Visit(Nearest<GameEntity>([&](auto& crumb) {
            return crumb.transform->Position().y < 0.7f &&
                std::ranges::count(boss.ElementEntities(), &crumb, &Ref<GameEntity>::Get);
        }));
    }
    void Climb();

private:
    static Vec3 OnFloor(Vec3 place) { return {place.x, 0.2f, place.z}; }
    static std::vector<uint32_t> Things()
    {
        std::vector<uint32_t> ids;
        for (const Ref<GameEntity>& entity : GameEntityStorage::All())
            if (entity)
                ids.push_back(entity.Identity());
        std::ranges::sort(ids);
        return ids;
    }

    template<class T, class Wanted>
    static Component* Nearest(const Wanted& isWanted)
    {
        const auto distanceOf = [](const T* thing) { return Distance(thing->transform->Position(), Head()); };
        T* nearest = nullptr;
        for (T* thing : RoomStorage::CurrentRoomInScene()->GetAllBelow<T>())
            if (isWanted(*thing) && (!nearest || distanceOf(thing) < distanceOf(nearest)))
                nearest = thing;
        return nearest;
    }

    /// Crawls to the place on the floor below a thing, for a moment.
    void Visit(Ref<Component> thing)
    {
        if (!thing)
            return;
        const Vec3 place = OnFloor(thing->transform->Position());
        const Vec3 from = Head();
        Crawl(
            At(place), [&] { return HasWon() || Distance(OnFloor(Head()), place) < 0.15f; }, 0.8f);
        idleVisits = Distance(Head(), from) < 0.2f ? idleVisits + 1 : 0;
        if (idleVisits < 3)
            return;
        // What he is after lies under him, or something is in the way.
        Push(Direction(Now()));
        Until(HasWon, 1.5f);
    }

    int idleVisits = 0;
    Ref<Room> home;
    std::vector<uint32_t> things;
};

/// Carries a piece to the top of the pile, climbs it, and reaches up.
void Dreamer::Climb()
{
    const auto& boss = *Boss::Instance()->As<BossLadder>();
    const Vec3 sun = At(boss.TargetEntity())();
    const auto sideways = [](Vec3 a, Vec3 b) { return Distance(OnFloor(a), OnFloor(b)); };
    const auto top = [&] {
        Vec3 highest{sun.x, 1.4f, sun.z};
        for (GameEntity* piece : boss.ladderEntitiesSpawner->EntitiesSpawned())
            if (const Bounds box = piece->GetBoundsSafely(); !Holds(piece) && sideways(box.center, sun) < 1 &&
                box.Max().y > highest.y && box.Min().y < highest.y + 0.3f)
                highest = box.center + Vec3::Up * box.extents.y;
        return highest;
    };
    const auto goUp = [&](const Condition& isThere) {
        const auto nextStep = [&] { return Vec3(top().x, std::min(top().y, Head().y + 0.8f), top().z); };
        Crawl(nextStep, isThere, 20);
    };
    if (sun.y - top().y > 1.6f) {
        const auto liesAbout = [](GameEntity& prop) {
            return prop.IsPlaceable() && prop.transform->Position().y < 0.6f;
        };
        GameEntity* piece = Nearest<GameEntity>(liesAbout)->As<GameEntity>();
        CrawlTo(At(piece), 1, 20);
        Hold(PadButton::RightShoulder);
        Until([&] { return Holds(piece); }, 3);
        Wait(0.4f);
        Hold(PadButton::RightShoulder, false);
        if (Holds(piece)) {
            goUp([&] { return At(piece)().y > top().y + 0.2f && sideways(At(piece)(), sun) < 0.7f; });
            // It stays where it is let go, so he sets it down first.
            Hold(PadButton::RightShoulder);
            Wait(1.5f);
            Hold(PadButton::RightShoulder, false);
            Wait(0.1f);
        }
        Tap(PadButton::RightShoulder);
        Wait(0.5f);
    }
    goUp([&] { return Head().y > top().y && sideways(Head(), top()) < 0.4f; });
    Hold(PadButton::RightShoulder);
    Push({0, 1});
    Until(HasWon, 0.8f);
    Push({});
    Until(HasWon, 3);
    Hold(PadButton::RightShoulder, false);
    Wait(0.3f);
    if (!HasWon() && !Man().ObjectsPicker()->PickedGameEntities().empty())
        Tap(PadButton::RightShoulder);
}

/// But for that of a full count, and that no story knows the card.
void ExpectNoComplaints(const LogRecorder& log)
{
    for (const LogLine& line : log.Lines())
        EXPECT_TRUE(line.kind == LogKind::Info || line.message == "ReachedMax" ||
            line.message.find("(rehearse_") != std::string::npos)
            << line.message;
}

struct Dream
{
    const char* kind;
    void (Dreamer::*deed)();
};

class Dreams : public testing::TestWithParam<Dream>
{
};

}

TEST_P(Dreams, AreWonWithThePadAndGiveTheHouseBack)
{
    LogRecorder log(LogRecorder::Loud);
    Dreamer he(GetParam().kind);
    ASSERT_TRUE(he.FallAsleep());
    EXPECT_LT(Boss::Instance()->Progress(), 0.1f);
    ASSERT_NO_FATAL_FAILURE(he.Play(GetParam().deed, 400));
    he.ExpectTheHouseAsItWas();
    EXPECT_FALSE(GameMissionController::MissionInScene()->HasGivenUp());
    ExpectNoComplaints(log);
}

TEST_P(Dreams, CanBePlayedTwiceInARowPausedAndGivenUp)
{
    LogRecorder log;
    Dreamer he(GetParam().kind);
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

INSTANTIATE_TEST_SUITE_P(, Dreams,
    testing::Values(Dream{"collect", &Dreamer::Collect}, Dream{"drink", &Dreamer::Drink},
        Dream{"eat", &Dreamer::Eat}, Dream{"ladder", &Dreamer::Climb}, Dream{"read", &Dreamer::Read},
        Dream{"social", &Dreamer::Socialise}),
    [](const auto& dream) { return dream.param.kind; });
