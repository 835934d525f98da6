// Each medal is earned by what it says, and nothing else is earned by that: those for what he does with his
// body.
#include "game/hashtags/HashtagContainer.h"
#include "game/player/PlayerTeleporter.h"
#include "tests/pilots/MedalHunter.h"
#include "tests/pilots/Stagehand.h"

using namespace game;

namespace {

// Drives the body itself, with hands, feet, crawling, falling and sleeping, and checks after each
// feat which medals have been earned and how far the others have come. The tests share a pilot who
// lies in the bedroom in the middle of a card, and his helpers repeat a clumsy action until it
// works, so that a fumble doesn't fail a test. Things are made for one feat and mostly destroyed
// after it, so they don't get in the way of the next. Many tests first do something that must not
// count and then what must.
const char* const oddments[] = {"apple", "ball", "block_blue", "block_green", "block_red", "block_yellow",
    "book_single", "books", "bottle", "can", "cushion", "duck", "mug", "plate", "sock", "ladle", "cabbage",
    "mushroom", "teapot", "trumpet", "globe", "radio", "bucket", "stool", "box"};

/// In the middle of a card that won't be won by accident, on the floor of the bedroom.
class Athlete : public MedalHunter
{
public:
    Athlete() : MedalHunter("Aunt")
    {
        // Cleared before the card starts, so that only what a test makes can be grabbed or kicked.
        EmptyTheHouse();
        EXPECT_TRUE(Start("low"));
        Lie();
    }

    void Lie(Vec3 place = {0.8f, 0, -1}, Vec3 forward = Vec3::Right, Vec3 up = Vec3::Up)
    {
        // The small step goes along up, away from the surface he lies against, so it also works
        // for a wall or the ceiling.
        PutMan(place + up * 0.05f, forward, up);
        Wait(1);
    }
    /// Both hands are free afterwards.
    void LetGo()
    {
        Man().ObjectsPicker()->DropAll();
        Wait(0.2f);
    }
    /// It is handed to him as often as he fumbles it.
    bool Take(GameEntity* prop, PadButton hand)
    {
        const bool isLeft = hand == PadButton::LeftShoulder;
        const Rigidbody* palm = isLeft ? Man().Body()->handLeftRigidbody : Man().Body()->handRightRigidbody;
        const auto isInHand = [&] {
            // The pickers are indexed by the flag: 0 is the right hand and 1 is the left.
            return Man().ObjectsPicker()->ObjectPickers()[isLeft]->PickedGameEntity() == prop;
        };
        for (int tries = 0; tries < 5 && !isInHand(); ++tries) {
            // Something he already holds isn't moved, which is how one thing gets into both hands:
            // the second hand reaches for it where it is.
            if (!Holds(prop))
                Stagehand::Move(prop, palm->Position() + Vec3{0.4f, 0.3f, isLeft ? 0.3f : -0.3f});
            Hold(hand);
            Until(isInHand, 3);
            Wait(0.3f);
            Hold(hand, false);
            Wait(0.1f);
        }
        // Asked again after the button is released, so a thing that slipped away at the last
        // moment counts as not taken.
        return isInHand();
    }
    bool Kick(std::string_view name)
    {
        const Ref<GameEntity> prop = HouseGame::Prop(name, {});
        // Faster than 1.5 counts as flying, so a mere nudge isn't taken for a kick.
        const auto flies = [&] { return Stagehand::Body(prop).Velocity().Length() > 1.5f; };
        bool hasFlown = false;
        for (int tries = 0; tries < 5 && !hasFlown; ++tries) {
            // Thing and man are both put back before each try, since the last one may have moved
            // either.
            Stagehand::Move(prop, {-1, 0.3f, -1.3f});
            Lie();
            Axis(PadAxis::RightTrigger, 1);
            hasFlown = Until(flies, 3);
            Wait(0.3f);
            Axis(PadAxis::RightTrigger, 0);
        }
        Destroy(prop->object);
        return hasFlown;
    }
    /// Between the bedroom and the lounge.
    bool CrawlThroughTheDoor()
    {
        const RoomStorage& house = HouseGame::Rooms();
        const int from = house.CurrentRoomIndex();
        // From room 0 he crawls to the right, from any other to the left, so calling this again
        // and again goes back and forth between the two rooms.
        const bool hasLeft = Crawl(
            At(Vec3{from == 0 ? 5.0f : -5.0f, 0, 0}), [&] { return house.CurrentRoomIndex() != from; }, 60);
        // Waits out the change as well, so that the caller can act in the new room at once.
        return hasLeft && Until([&] { return !house.IsChangingRoom(); }, 10);
    }
    /// One nap, in which so many twinkling things come to lie on his head, one after the other.
    void DreamOf(int coins)
    {
        Lie();
        Hold(PadButton::North);
        // Nothing may be dropped on him before he is really asleep.
        EXPECT_TRUE(Until([] { return Man().IsExhausted(); }, 5));
        for (int i = 0; i < coins; ++i) {
            const Ref<GameEntity> sock = HouseGame::Prop("sock", Head() + Vec3::Up * 0.3f);
            sock->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/twinkle"));
            // One sock at a time, each gone before the next comes, so that each is a separate
            // thing on his head.
            Wait(1.5f);
            Destroy(sock->object);
        }
        Hold(PadButton::North, false);
        Wait(1);
        // Waking takes some movement, so he pushes until he is no longer exhausted and then lets
        // go of the stick.
        Push(Direction(0));
        EXPECT_TRUE(Until([] { return !Man().IsExhausted(); }, 10));
        Push({});
        for (int i = 0; i < coins; ++i)
            if (const Ref<SceneObject> coin = Find("Dream coin (copy)")) {
                // A coin is collected by bringing it to his head. The reference turns null when
                // the coin is destroyed, which ends the wait.
                coin->transform->Position(Head());
                EXPECT_TRUE(Until([&] { return !coin; }, 10));
            }
    }
};

}

TEST(MedalsInPlay, StickyFingersTakesTwentyFiveDifferentThings)
{
    Athlete he;
    int taken = 0;
    for (const char* name : oddments) {
        // The first thing is made twice, and taking its twin must not add a point.
        for (int twin = 0; twin < (taken == 0 ? 2 : 1); ++twin) {
            const Ref<GameEntity> prop = HouseGame::Prop(name, {});
            ASSERT_TRUE(he.Take(prop, PadButton::RightShoulder)) << name;
            he.LetGo();
            Destroy(prop->object);
            he.Lie();
        }
        ++taken;
        // The list has exactly 25 names, so the last one completes the medal.
        ASSERT_EQ(he.Earned(), "sticky_fingers" + (taken < 25 ? ":" + ToText(taken) : "!")) << name;
    }
}

TEST(MedalsInPlay, NothingPersonalTakesTenDifferentKicks)
{
    Athlete he;
    // The same kind is kicked again as the first of the loop and must still count as one.
    ASSERT_TRUE(he.Kick(oddments[0]));
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(he.Kick(oddments[i])) << oddments[i];
        ASSERT_EQ(he.Earned(), "nothing_personal" + (i < 9 ? ":" + ToText(i + 1) : "!")) << oddments[i];
    }
}

TEST(MedalsInPlay, OneTripAndRemovalsTakeTwoThingsAndNotOneInBothHands)
{
    Athlete he;
    const Ref<GameEntity> cushion = HouseGame::Prop("cushion", {});
    // One cushion in both hands is a single thing, so going through the door with it earns neither
    // one_trip nor removals.
    ASSERT_TRUE(he.Take(cushion, PadButton::RightShoulder) && he.Take(cushion, PadButton::LeftShoulder));
    ASSERT_TRUE(he.CrawlThroughTheDoor());
    EXPECT_EQ(he.Earned(), "sticky_fingers:1 restless:1");

    he.LetGo();
    Destroy(cushion->object);
    he.Lie({-2, 0, 0}, Vec3::Left);
    ASSERT_TRUE(he.Take(HouseGame::Prop("apple", {}), PadButton::RightShoulder));
    ASSERT_TRUE(he.Take(HouseGame::Prop("sock", {}), PadButton::LeftShoulder));
    // Two different things in his hands are enough for one_trip; removals comes only once he has
    // carried them through the door.
    EXPECT_EQ(he.Earned(), "sticky_fingers:3 one_trip! restless:1");
    ASSERT_TRUE(he.CrawlThroughTheDoor());
    EXPECT_EQ(he.Earned(), "sticky_fingers:3 one_trip! removals! restless:2");
}

TEST(MedalsInPlay, RestlessCountsTheRoomsOfOneCard)
{
    Athlete he;
    // Four rooms in the first card. If they were added to the five in the next, the medal would be
    // complete too early.
    for (int i = 0; i < 4; ++i)
        ASSERT_TRUE(he.CrawlThroughTheDoor());
    ASSERT_TRUE(he.GiveUp());
    // Eight changes of room with no card in play, which must not count.
    for (const int room : {1, 2, 3, 2, 1, 2, 1, 0})
        he.GoTo(room);
    ASSERT_TRUE(he.Start("low"));
    for (int i = 0; i < 5; ++i)
        ASSERT_TRUE(he.CrawlThroughTheDoor());
    EXPECT_EQ(he.Earned(), "restless:5");
    ASSERT_TRUE(he.CrawlThroughTheDoor());
    EXPECT_EQ(he.Earned(), "restless!");
}

TEST(MedalsInPlay, DroppingOffIsOneFallAsleepFromTheCeiling)
{
    Athlete he;
    // Wakes him first, so that he is awake when he is put in place and falls asleep there. Returns
    // the points of the medal so far.
    const auto nodOffAt = [&](Vec3 place, Vec3 forward, Vec3 up) {
        he.Push(he.Direction(0));
        he.Until([&] { return !he.Man().IsExhausted(); }, 10);
        he.Push({});
        he.Lie(place, forward, up);
        he.Hold(PadButton::North);
        he.Wait(4);
        he.Hold(PadButton::North, false);
        he.Wait(0.5f);
        return he.Named("dropping_off").ProgressPoints();
    };
    he.Lie({1.5f, 3.3f, -1});
    he.Wait(3);
    EXPECT_EQ(he.Earned(), "") << "he fell awake";
    for (int i = 0; i < 3; ++i)
        EXPECT_LT(nodOffAt({2, 1.4f, 3}, Vec3::Up, Vec3::Back), 3) << "short falls don't add up";
    // Face and feet turned so that he lies against the ceiling, with a drop long enough to do it
    // in one go.
    nodOffAt({2, 4, -1}, Vec3::Forward, Vec3::Down);
    EXPECT_EQ(he.Earned(), "dropping_off!");
}

TEST(MedalsInPlay, NeitherSnoringNorBeingPutSomewhereLowerIsAFall)
{
    MedalHunter he("Morning");
    ASSERT_TRUE(he.Start("alarm"));
    he.Hold(PadButton::North);
    he.Wait(2);
    he.Hold(PadButton::North, false);
    // Long enough for a great deal of snoring while he lies asleep.
    he.Wait(180);
    // Up to 3.3 and then down to 0.1 at once: a big loss of height while asleep, but by teleport
    // and not by falling.
    for (const float height : {3.3f, 0.1f}) {
        he.Man().Teleporter()->TeleportTo({0, height, -1}, Quat());
        he.Wait(0.1f);
    }
    ASSERT_TRUE(he.Man().IsExhausted());
    EXPECT_EQ(he.Earned(), "");
}

TEST(MedalsInPlay, DreamCoinsCountByTheNapByTheCardAndInAll)
{
    Athlete he;
    he.DreamOf(1);
    he.DreamOf(1);
    // Two naps with one coin each: 2 in all, 2 in this card, but never more than 1 in a nap.
    EXPECT_EQ(he.Earned(), "money_for_nothing:2 clean_sweep:2 two_in_the_bed:1");
    ASSERT_TRUE(he.GiveUp() && he.Start("low"));
    he.DreamOf(2);
    // The new card has its own two coins, so clean_sweep stays at 2 as the best card, while the
    // total goes on to 4 and the nap with two completes its medal.
    EXPECT_EQ(he.Earned(), "money_for_nothing:4 clean_sweep:2 two_in_the_bed!");
    // One short of the 30 it takes. The next coin is also the third of this card, so it completes
    // both medals.
    he.Named("money_for_nothing").ProgressPoints(29);
    he.DreamOf(1);
    EXPECT_EQ(he.Earned(), "money_for_nothing! clean_sweep! two_in_the_bed!");
}
