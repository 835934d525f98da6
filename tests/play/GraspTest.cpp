// Of what lies about him he takes what the player means, wherever he lies and whatever else lies there.
#include "engine/maths/Random.h"
#include "game/bosses/targets/TargetUnit.h"
#include "tests/pilots/EmptyRoom.h"

using namespace engine;

namespace {

/// He lies somewhere among some props, and the player means the first of them.
class LitteredRoom : public EmptyRoom
{
public:
    // One generator runs through the whole life of a room, so later layouts depend on all the
    // draws before them, and one draw more or less in Strew shifts them all.
    LitteredRoom(Controls controls, int seed) : EmptyRoom(controls), chance(seed) {}

    // Clears away the last props, lays him down anew and fills `things` with `count` props, of
    // which things[0] is the one the player means. If 200 draws don't yield enough free places,
    // all is thrown away, his own place too, and drawn again. With a count of 0 the loop never
    // runs, so the props go and he stays as he lies.
    void Strew(int count, bool isMeantBehindHim)
    {
        // The whole entity goes, not only the body, which may sit below it. This must come before
        // things.clear(), after which nothing here leads to them.
        for (const Rigidbody* thing : things)
            Destroy(thing->GetAbove<game::GameEntity>()->object);
        things.clear();
        std::vector<Vec3> places;
        while (std::ssize(places) < count) {
            places.clear();
            Lay({chance.Range(-2.4f, 2.4f), 0.01f, chance.Range(-1.7f, 1.5f)},
                Quat::Euler(0, chance.Range(0.0f, 360.0f), 0) * Vec3::Forward);
            for (int tries = 0; tries < 200 && std::ssize(places) < count; ++tries) {
                // Only the first place is bound to a side: within 100 degrees of straight ahead,
                // or, behind him, within 65 degrees of straight back, as 115 and 245 are 180 less
                // and plus 65. The others may lie in any direction.
                const float angle = !places.empty() ? chance.Range(0.0f, 360.0f)
                    : isMeantBehindHim              ? chance.Range(115.0f, 245.0f)
                                                    : chance.Range(-100.0f, 100.0f);
                const Vec3 place = Chest() +
                    Quat::Euler(0, angle, 0) * Man().Walker()->Crawler()->DirForward() *
                        chance.Range(0.75f, 1.5f);
                // What is meant must also lie near the hand that would go for it; else a miss
                // would say little about his choice.
                if (IsFree(place, places) &&
                    (!places.empty() || Distance(Hand(HandFor(place)), place) < 1.4f))
                    places.push_back(place);
            }
        }
        static constexpr const char* kinds[] = {"small/apple", "small/duck", "small/can", "small/mug",
            "small/block_red", "small/slipper", "small/bottle", "middling/teddy", "middling/ball",
            "middling/cushion", "middling/teapot"};
        // Places are walked in the order they were found, which is what makes things[0] the meant
        // one. The index into `kinds` stays within the array only as long as the integer Range
        // leaves out its upper bound.
        for (const Vec3 place : places)
            things.push_back(Put(kinds[chance.Range(0, static_cast<int>(std::size(kinds)))],
                {place.x, 0.35f, place.z}, chance.Range(0.0f, 360.0f)));
    }
    // Skips the reaching: the thing is set just above the palm and attached directly, and the
    // second after that lets it settle.
    void GiveTo(Button hand, Rigidbody* thing)
    {
        thing->Position(Hand(hand) + Vec3::Up * 0.25f);
        Frames(2);
        PickerOf(hand).attacher->Attach(thing);
        Seconds(1);
    }
    // Uses the hand that HandFor names, or the other if that one is full. Anything but things[0]
    // is a miss, an empty hand too. Both hands end empty, so a thing given before is dropped as
    // well.
    bool Take(bool isBrief)
    {
        const Button near = HandFor(At(things[0])), other = near == Right ? Left : Right;
        const bool hasIt =
            Reach(PickerOf(near).PickedRigidbody() ? other : near, things[0], isBrief) == things[0];
        Hands().DropAll();
        return hasIt;
    }

    /// While he is being steered there.
    bool TakeAtATap()
    {
        const Button near = HandFor(At(things[0]));
        const auto isFull = [&] { return PickerOf(near).PickedRigidbody(); };
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        Steer((seen(At(things[0])) - seen(Hand(near))).Normalized());
        Hold(near, 0.1f);
        Until(isFull, 0.5f);
        Steer({});
        Until(isFull, 3);
        const bool hasIt = isFull() == things[0];
        Hands().DropAll();
        return hasIt;
    }

    /// While he is being steered to the other side, where nothing lies.
    bool TakePushedAway()
    {
        const Button near = HandFor(At(things[0]));
        const auto isFull = [&] { return PickerOf(near).PickedRigidbody(); };
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        Steer((seen(Chest()) - seen(At(things[0]))).Normalized());
        Press(near);
        Until(isFull, 1.5f);
        Steer({});
        Release(near);
        // Whatever the hand holds counts here, unlike in TakeAtATap, so a wrong thing taken is
        // also held against him.
        const bool hasIt = isFull();
        Hands().DropAll();
        return hasIt;
    }

    /// An apple stands on a stool, and he isn't steered.
    const Rigidbody* TakeFromStool()
    {
        // Strew serves here to lay him down and to find a place in reach; its prop is then swapped
        // for the stool and the apple. The caller relies on their order: stool first, apple
        // second.
        Strew(1, false);
        const Vec3 place = At(things[0]);
        Destroy(things[0]->GetAbove<game::GameEntity>()->object);
        things = {Put("middling/stool", {place.x, 0, place.z})};
        things.push_back(Put("small/apple", {place.x, 0.8f, place.z}));
        const Button near = HandFor(At(things[1]));
        Hold(near, 2.5f);
        const Rigidbody* got = PickerOf(near).PickedRigidbody();
        Hands().DropAll();
        return got;
    }

    /// An apple lies beside a heavy thing, and the player pushes at the apple, up to twenty degrees off, or
    /// leaves it to him.
    const Rigidbody* TakeBeside(const std::string& furniture, bool isSteered)
    {
        Strew(1, false);
        const Vec3 place = At(things[0]);
        Destroy(things[0]->GetAbove<game::GameEntity>()->object);
        things = {Put("small/apple", place)};
        Vec3 beside;
        // Only his body and the walls are asked about, as the apple is at least 0.6 m off anyway.
        // The loop has no limit and relies on some direction being free.
        do {
            const Vec3 way = Quat::Euler(0, chance.Range(0.0f, 360.0f), 0) * Vec3::Forward;
            beside = place + way * chance.Range(0.6f, 0.9f);
        } while (!IsFree(beside, {}));
        things.push_back(Put(furniture, {beside.x, 0, beside.z}, chance.Range(0.0f, 360.0f)));
        const Button near = HandFor(At(things[0]));
        const auto isFull = [&] { return PickerOf(near).PickedRigidbody(); };
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        // Drawn once a try, so the player errs to the same side throughout, though the way itself
        // is taken anew each round as the hand moves.
        const Quat error = Quat::Euler(0, 0, chance.Range(-20.0f, 20.0f));
        Press(near);
        // Twelve rounds of at most 0.3 s make 3.6 s. Unsteered, the rounds only wait with the
        // button down.
        for (int i = 0; i < 12 && !isFull(); ++i) {
            const Vec2 way = (seen(At(things[0])) - seen(Hand(near))).Normalized();
            if (isSteered)
                Steer((error * Vec3(way.x, way.y, 0)).XY());
            Until(isFull, 0.3f);
        }
        Steer({});
        Release(near);
        const Rigidbody* got = isFull();
        Hands().DropAll();
        return got;
    }

    /// The other hand holds the second of two things.
    const Rigidbody* TakeWithOtherHandFull()
    {
        Strew(2, false);
        const Button near = HandFor(At(things[0]));
        GiveTo(near == Right ? Left : Right, things[1]);
        Hold(near, 2.5f);
        const Rigidbody* got = PickerOf(near).PickedRigidbody();
        Hands().DropAll();
        return got;
    }

    // The next Strew destroys these bodies, so a result has to be compared with these pointers
    // before that.
    std::vector<Rigidbody*> things;

private:
    // Looks down on the floor and ignores height. Places keep 0.62 m apart: of (0, 0) and (0.5,
    // 0.3), which are 0.58 m apart, the second is refused. From each of his bodies 0.42 m is
    // enough.
    static bool IsFree(Vec3 place, const std::vector<Vec3>& taken)
    {
        const auto isNear = [place](Vec3 other, float distance) {
            return Vec2(other.x - place.x, other.z - place.z).Length() < distance;
        };
        return std::abs(place.x) < 3.6f && std::abs(place.z) < 2.6f &&
            std::ranges::none_of(taken, [&](Vec3 other) { return isNear(other, 0.62f); }) &&
            std::ranges::none_of(Man().GetAllBelow<Rigidbody>(),
                [&](const Rigidbody* part) { return isNear(At(part), 0.42f); });
    }

    RandomGenerator chance;
};

}

TEST(Grasp, TakesWhatThePlayerMeans)
{
    struct Row
    {
        const char* name;
        std::vector<Controls> controls;
        bool isBrief;
        int least; ///< Of 24.
        bool isBehindHim = false, isOtherHandFull = false;
    };
    const std::vector<Controls> pushed{Controls::Pad, Controls::Keys}, dragged{Controls::Mouse};
    for (const Row& row : {
             Row{"steered to", pushed, false, 21},
             {"with the other hand full", pushed, false, 21, false, true},
             {"steered to for a moment", pushed, true, 21},
             {"behind him", pushed, false, 19, true},
             {"dragged to", dragged, false, 22},
             {"dragged to and let go of", dragged, true, 21},
         })
    {
        // Two ways of steering get 12 tries each and a single one gets 24, so `least` counts
        // against 24 in every row. A list whose size doesn't divide 24 would break that.
        const int tries = 24 / static_cast<int>(row.controls.size());
        int taken = 0;
        for (const Controls controls : row.controls) {
            LitteredRoom room(controls, PlayGame::Seeded().seed.value_or(1));
            for (int i = 0; i < tries; ++i) {
                // The fourth thing goes into the other hand, so three lie about him as in the
                // other rows.
                room.Strew(row.isOtherHandFull ? 4 : 3, row.isBehindHim);
                if (row.isOtherHandFull)
                    room.GiveTo(room.HandFor(room.At(room.things[0])) == room.Right ? room.Left : room.Right,
                        room.things[3]);
                taken += room.Take(row.isBrief);
            }
        }
        std::printf("%s: %d of 24\n", row.name, taken);
        EXPECT_GE(taken, row.least) << row.name;
    }
}

/// Of 24 tries, each among so many new things, by pad and by keys.
static int Taken(int things, bool (LitteredRoom::*tries)())
{
    int taken = 0;
    for (const Controls controls : {Controls::Pad, Controls::Keys}) {
        LitteredRoom room(controls, PlayGame::Seeded().seed.value_or(1));
        for (int i = 0; i < 12; ++i) {
            room.Strew(things, false);
            taken += (room.*tries)();
        }
    }
    return taken;
}

TEST(Grasp, TakesWhatThePlayerSteersAtWhenHeTaps)
{
    const int taken = Taken(3, &LitteredRoom::TakeAtATap);
    std::printf("at a tap: %d of 24\n", taken);
    EXPECT_GE(taken, 20);
}

TEST(Grasp, LeavesAloneWhatThePlayerSteersAwayFrom)
{
    const int taken = Taken(1, &LitteredRoom::TakePushedAway);
    std::printf("steered away from it: %d of 24\n", taken);
    EXPECT_LE(taken, 4);
}

TEST(Grasp, TakesWhatStandsOnAStoolRatherThanTheStool)
{
    LitteredRoom room(Controls::Pad, PlayGame::Seeded().seed.value_or(1));
    int apples = 0, stools = 0;
    for (int i = 0; i < 12; ++i) {
        const Rigidbody* got = room.TakeFromStool();
        // A try that ends with neither adds to neither count, so 9 apples leave 3 tries for the
        // stool and the empty hand together.
        stools += got == room.things[0];
        apples += got == room.things[1];
    }
    std::printf("from a stool: %d apples, the stool itself %d of 12\n", apples, stools);
    EXPECT_GE(apples, 9);
    EXPECT_LE(stools, 2);
}

TEST(Grasp, TakesWhatLiesBesideFurnitureRatherThanThat)
{
    constexpr std::array furniture{"middling/stool", "middling/crate", "large/armchair"};
    int apples = 0;
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const bool isSteered : {true, false}) {
            LitteredRoom room(controls, PlayGame::Seeded().seed.value_or(1));
            // Four combinations of 24 tries make 96, and i % 3 gives each piece of furniture eight
            // tries in each.
            for (int i = 0; i < 24; ++i)
                apples += room.TakeBeside(furniture[i % 3], isSteered) == room.things[0];
        }
    std::printf("beside furniture: %d of 96\n", apples);
    EXPECT_GE(apples, 66);
}

TEST(Grasp, LeftToHimselfLeavesTheOtherHandWhatItHolds)
{
    LitteredRoom room(Controls::Pad, PlayGame::Seeded().seed.value_or(1));
    int taken = 0;
    for (int i = 0; i < 12; ++i)
        taken += room.TakeWithOtherHandFull() == room.things[0];
    std::printf("left to himself with the other hand full: %d of 12\n", taken);
    EXPECT_GE(taken, 11);
}

TEST(Grasp, GoesForWhatHeHasToFetchInADreamRatherThanWhatHeLiesBeside)
{
    LitteredRoom room(Controls::Pad, 1);
    for (const float side : {-0.3f, 0.0f, 0.3f}) {
        room.Lay({0, 0.01f, 0}, Vec3::Forward);
        const Vec3 hand = room.Hand();
        const auto lay = [&](const char* kind, Vec3 way) {
            room.things.push_back(room.Put(kind, {hand.x + way.x, 0.35f, hand.z + way.z}, 0));
            return room.things.back();
        };
        Rigidbody* sun = lay("small/apple", {side, 0, 0.65f});
        // The block lies nearer to the hand than the apple, 0.25 m ahead against 0.65 m, so
        // nearness alone would choose it.
        lay("small/block_red", {0.1f - side, 0, 0.25f});
        auto* target = sun->object->Add<game::TargetUnit>();
        target->CurrentFinishMethod(game::TargetUnit::FinishMethods::ByPick);
        target->Initialize();
        room.Seconds(0.5f);
        room.Hold(room.Right, 2);
        EXPECT_EQ(room.PickerOf(room.Right).PickedRigidbody(), sun) << side;
        room.Strew(0, false);
    }
}

// By the time the button was up it had left the pointer, and he only went there.
TEST(Grasp, TakesWhatIsClickedThoughItRollsOn)
{
    int taken = 0;
    for (int i = 0; i < 12; ++i) {
        EmptyRoom room(Controls::Mouse);
        const float side = i % 2 ? 1.0f : -1.0f;
        Rigidbody* thing = room.Put(std::array{"small/apple", "small/can", "small/duck"}[i % 3],
            {side * (1 + 0.1f * static_cast<float>(i)), 0.3f, 1});
        room.PointAt(room.At(thing));
        // It rolls toward the middle while the pointer stays: in the 0.15 s of the click it gets
        // up to about 0.22 m away.
        thing->Velocity({-side * 1.5f, 0, 0});
        room.Hold("mouse: 0", 0.15f);
        taken += room.Until([&] { return room.Hands().HasPicked(thing); }, 8);
    }
    std::printf("clicked as it rolls: %d of 12\n", taken);
    EXPECT_GE(taken, 11);
}
