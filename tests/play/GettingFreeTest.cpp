// Nothing but the walls of the room holds him, or any part of him, for more than eight seconds of trying.
// GETTING_FREE_SEEDS=20 traps him more often.
#include "engine/physics/Collider.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/pilots/CardPilot.h"
#include "tests/pilots/Struggle.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// Shared by the general struggle, the shut door and the gap beside the fridge, so a change here
// moves all three limits.
constexpr float mostSeconds = 8;

// How many seeds the tests go through: one if the variable isn't set. Text that is no number
// counts as 0, and then the loops that run just up to this number try nothing.
int Seeds()
{
    const char* asked = std::getenv("GETTING_FREE_SEEDS");
    return asked ? std::atoi(asked) : 1;
}

/// A room of the house without a story, and a player who only wants to get away.
class Trap : public Pilot
{
public:
    // The seed goes both to the game and to the dice of the test, so a trial that fails can be
    // played again from its number. The room is changed only if he doesn't wake in the wanted one.
    Trap(const std::string& room, int seed) : Pilot("toys", SeededWith(seed)), chance(seed)
    {
        Wait(1);
        if (RoomStorage::CurrentRoomInScene()->Name() != room) {
            RoomStorage::Instance()->StartRoom(room);
            Until([] { return !RoomStorage::Instance()->IsChangingRoom(); }, 5);
            Wait(0.5f);
        }
    }

    float Yaw() { return chance.Range(0.0f, 360.0f); }
    /// On the floor, lying any way; gives the place.
    Vec3 LieDown()
    {
        // The place given back is the one he was put at, not where he has settled a second later;
        // a caller puts furniture right onto it or measures from it.
        const Vec3 place{chance.Range(-0.5f, 2.0f), 0.02f, chance.Range(-1.0f, 0.5f)};
        PutMan(place, Quat::Euler(0, Yaw(), 0) * Vec3::Forward);
        Wait(1);
        return place;
    }
    /// Nothing is left on one side of the room, from so far off its middle.
    void ClearSide(float side, float from)
    {
        // "side" is 1 or -1 and mirrors the room: ClearSide(1, -1.5) takes what lies beyond x =
        // -1.5 to the right, and ClearSide(-1, 0.5) what lies left of x = -0.5. What has no body
        // of its own stays, and so does what hangs at a height of 2 or more.
        for (GameEntity* prop : RoomStorage::CurrentRoomInScene()->object->GetAllBelow<GameEntity>())
            if (const Vec3 at = prop->GetBoundsSafely().center;
                prop->Get<Rigidbody>() && at.x * side > from && at.y < 2)
                Destroy(prop->object);
        Wait(0.1f);
    }
    /// Whatever is in the way.
    static GameEntity* Put(const std::string& prop, Vec3 place, float yaw)
    {
        // Made from the template of its merchandise, as a thing that is bought would be. It gets
        // its place and its room before Initialize, so that it starts up where it belongs.
        GameEntity* made = PropGame::Load<GameEntity>(prop)->Merchandise()->InstantiateTemplate();
        made->transform->PositionAndRotation(place, Quat::Euler(0, yaw, 0));
        made->object->SetParent(RoomStorage::CurrentRoomInScene()->object);
        made->Initialize();
        return made;
    }

    /// An arm between its legs, or his chest.
    GameEntity* PutStoolOnHim()
    {
        PutMan({0, 0.02f, 0}, Vec3::Forward);
        Wait(1);
        GameEntity* stool = Put("props/middling/stool", {}, 0);
        // Turned by 90 degrees about x the stool lies on its side, and the random yaw then decides
        // how its legs come to lie about his head. It is put there after he has settled, so that
        // it starts out within him.
        stool->transform->PositionAndRotation(
            Pilot::Head() + Vec3{chance.Range(-0.2f, 0.2f), 0, -0.15f}, Quat::Euler(90, Yaw(), 0));
        Wait(0.5f);
        return stool;
    }

    /// One way after another, and looks how long a part of him stays in one place at most.
    void TryToGetAway(float seconds = 15)
    {
        // The whole struggle happens while this object is built; afterwards it tells the longest
        // time a part stayed put and what that part was held by.
        const Struggle struggle(*this, chance, seconds);
        EXPECT_LT(struggle.longest, mostSeconds) << struggle.held;
        for (const Rigidbody* bone : Man().Body()->ChildRigidbodies()) {
            const Vec3 at = bone->WorldCentreOfMass();
            // Getting free by slipping through a wall or the floor must not count. Each bone's
            // centre has to be within the room, with a little tolerance beyond its walls.
            EXPECT_TRUE(std::abs(at.x) < 4.6f && at.y > -0.05f && at.y < 4.05f && std::abs(at.z) < 3.05f)
                << bone->Name() << " at " << ToText(at);
        }
    }

    // Open to the tests, which draw their own places from it. Each draw shifts the ones after it,
    // so an added call changes what a given seed stands for.
    RandomGenerator chance;

private:
    // Static, because it is called before the base class has been built. It keeps the other
    // start-up settings and replaces just the seed.
    static StartUp SeededWith(int seed)
    {
        StartUp start = Seeded();
        start.seed = seed;
        return start;
    }
};

TEST(GettingFree, FromFurnitureThatComesBackAroundHim)
{
    // Each thing gets a new game, so nothing from the trial before lies about.
    for (int seed = 0; seed < Seeds(); ++seed)
        for (const char* name :
            {"deckchair", "sofa", "armchair", "bed", "wardrobe", "fridge", "table", "television", "steps"})
        {
            SCOPED_TRACE(Strings::Format("{0}, seed {1}", name, seed));
            Trap trap("Lounge", seed);
            // LieDown is an argument here, so he has already lain at that place for a second when
            // Put makes the furniture around him.
            trap.Put(std::string("props/large/") + name, trap.LieDown(), trap.Yaw());
            trap.Wait(0.5f);
            trap.TryToGetAway();
        }
}

TEST(GettingFree, FromWhatGrowsOnHim)
{
    for (int seed = 0; seed < Seeds(); ++seed)
        for (const char* name : {"house/fixtures/marrow", "props/large/table", "props/large/armchair",
                 "props/middling/stool", "props/middling/plant", "props/middling/crate"})
        {
            SCOPED_TRACE(Strings::Format("{0}, seed {1}", name, seed));
            Trap trap("Lounge", seed);
            const Vec3 place = trap.LieDown();
            // The thing starts exactly one metre from where he was put, as 0.8 and 0.6 are the
            // sides of a right triangle with that hypotenuse. It stands there for a second before
            // it grows toward him.
            GameEntity* prop = trap.Put(name, place + Vec3{0.8f, 0, 0.6f}, trap.Yaw());
            trap.Wait(1);
            prop->HashtagContainer()->SetSelfTagAmount(PropGame::Load<Hashtag>("hashtags/bigger"), 10);
            trap.TryToGetAway();
        }
}

TEST(GettingFree, SoonFromUnderWhatHeIsToLeaveInItsPlace)
{
    Trap trap("Lounge", 1);
    // From x = -1.5 rightward the floor is emptied, or other furniture could stop him and be
    // mistaken for the crate.
    trap.ClearSide(1, -1.5f);
    int soon = 0;
    for (int i = 0; i < 12; ++i) {
        // Steps of 77 degrees never repeat within the twelve tries, so he lies differently each
        // time.
        trap.PutMan({0.8f, 0.02f, -0.3f}, Quat::Euler(0, 77.0f * static_cast<float>(i), 0) * Vec3::Forward);
        trap.Wait(1);
        const PlayerBody& body = *Pilot::Man().Body();
        // By turns the crate lands on his head, in even tries, and on his right hand, in odd ones.
        const Vec3 part = (i % 2 ? body.handRightRigidbody : body.headRigidbody)->WorldCentreOfMass();
        GameEntity* crate = trap.Put("props/middling/crate", part + Vec3{0.12f, 0.15f, 0}, 0);
        crate->GetBelow<Rigidbody>()->MassScaleForLimbs(100);
        trap.Wait(2);
        // Measured after the crate has lain on him for two seconds, since it may have shoved him.
        const Vec3 from = body.chestRigidbody->WorldCentreOfMass();
        const auto isAway = [&](const Rigidbody* bone) {
            return Distance(bone->WorldCentreOfMass(), from) > 0.9f;
        };
        // The division is one of whole numbers: tries 0 to 2 push at 0 degrees, 3 to 5 at 90, 6 to
        // 8 at 180 and 9 to 11 at 270. Each way is thus tried with the crate on his head and on
        // his hand.
        trap.Push(Pilot::Direction(static_cast<float>(i / 3) * Pi / 2));
        // Every bone has to be more than 0.9 from where his chest was, so one limb left under the
        // crate makes the try fail.
        soon += trap.Until([&] { return std::ranges::all_of(body.ChildRigidbodies(), isAway); }, 4.2f);
        trap.Push({});
        // Otherwise the crates of earlier tries would pile up where he is laid next.
        Destroy(crate->object);
    }
    EXPECT_GE(soon, 9) << "of 12";
}

TEST(GettingFree, FromAShutDoorThatHisLegIsIn)
{
    CardPilot he("Morning");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("alarm"));
    RandomGenerator chance(1);
    // Nine positions in one game. The door's wall is at x = 4, so he starts at 3.7, 3.5 or 3.3
    // with his head away from it, and his legs reach back to the door.
    for (const float fromDoor : {0.3f, 0.5f, 0.7f})
        for (const float along : {0.0f, 0.3f, 0.6f}) {
            SCOPED_TRACE(Strings::Format("{0} from the door, {1} along it", fromDoor, along));
            he.PutMan({4 - fromDoor, 0.03f, along}, Vec3::Left);
            const Struggle struggle(he, chance, 12);
            EXPECT_LT(struggle.longest, mostSeconds) << struggle.held;
        }
}

// Steered by somebody who only pushes where he is to go.
TEST(GettingFree, FromBetweenTheShyLampAndTheSofa)
{
    CardPilot he("Aunt");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("dust"));
    RoomStorage::Instance()->StartRoom("Lounge");
    he.Wait(2);
    int out = 0;
    // Two goals with four directions to lie in make the eight tries. He starts from the same spot
    // each time, and only the yaw and the goal differ.
    for (const Vec3 goal : {Vec3{-0.3f, 0, 0}, Vec3{-2.3f, 0, -0.8f}})
        for (const float yaw : {45, 90, 180, 270}) {
            he.PutMan({-2.3f, 0.02f, 1.45f}, Quat::Euler(0, yaw, 0) * Vec3::Forward);
            he.Wait(0.7f);
            // The condition also steers: each time Until asks, the push is aimed anew from his
            // head to the goal. It has no memory of what he is stuck at, so getting round things
            // is left to him.
            const auto isThere = [&] {
                const Vec3 way = goal - he.Head();
                he.Push(Vec2{way.x, way.z}.Normalized());
                return Vec2{way.x, way.z}.Length() < 0.4f;
            };
            out += he.Until(isThere, 10);
            he.Push({});
        }
    EXPECT_GE(out, 7) << "of 8";
}

TEST(GettingFree, FromNarrowGapsAnywhereInTheHouse)
{
    // A box a little smaller than the room, so that neither his head nor his legs start out in a
    // wall.
    const auto isInside = [](Vec3 at) {
        return std::abs(at.x) < 3.8f && at.y > 0.1f && at.y < 3.8f && std::abs(at.z) < 2.8f;
    };
    for (int seed = 0; seed < Seeds(); ++seed)
        for (const char* room : {"Bedroom", "Lounge", "Kitchen", "Attic"}) {
            Trap trap(room, seed);
            for (int tries = 0; tries < 6; ++tries) {
                // On something that stands or hangs there, his limbs in whatever is beside it.
                Hit ground;
                Vec3 ahead;
                // Draws until everything fits: a ray of 1.5 from a random point must hit something
                // with a body, which bare walls don't have, and both the point 0.6 ahead of the
                // hit and the one a metre behind it must be inside the room. "ahead" is laid flat
                // on the surface, so he lies along it, be it a slope or an underside.
                do {
                    const Vec3 from{trap.chance.Range(-3.5f, 3.5f), trap.chance.Range(0.3f, 3.0f),
                        trap.chance.Range(-2.0f, 2.5f)};
                    ground = Physics::Raycast(
                        from, trap.chance.InsideUnitSphere(), 1.5f, {trap.Ground().groundHitMask});
                    ahead = ProjectOnPlane(trap.chance.InsideUnitSphere(), ground.normal).Normalized();
                } while (!ground || !ground.body || !isInside(ground.point + ahead * 0.6f) ||
                    !isInside(ground.point - ahead));
                SCOPED_TRACE(Strings::Format(
                    "{0}, seed {1}, {2} at {3}", room, seed, ground.body->Name(), ground.point));
                // The surface's normal goes along, as the ground may be a wall cupboard or a
                // ceiling lamp and not level.
                trap.PutMan(ground.point, ahead, ground.normal);
                trap.TryToGetAway();
            }
        }
}

// Beside a bed, his head in the corner and in a stool. His hand gets hold of either and pulls at it.
TEST(GettingFree, HoweverHisHandHoldsOnToWhatHeIsCaughtIn)
{
    // By default six seeds, 40 to 45, in each room. Odd ones use the right corner, even ones the
    // left, and "side" mirrors every x below.
    for (const char* room : {"Lounge", "Kitchen"})
        for (int seed = 40; seed < 45 + Seeds(); ++seed) {
            SCOPED_TRACE(Strings::Format("{0}, seed {1}", room, seed));
            Trap trap(room, seed);
            const float side = seed % 2 ? 1 : -1;
            trap.ClearSide(side, 1);
            trap.Put("props/large/bed", {side * 2.8f, 0.02f, 2.2f}, -90 * side);
            trap.PutMan({side * trap.chance.Range(2.6f, 3.4f), 0.02f, trap.chance.Range(0.8f, 1.3f)},
                Quat::Euler(0, trap.chance.Range(-30.0f, 30.0f), 0) * Vec3{side, 0, 0});
            trap.Wait(1.5f);
            trap.Put("props/middling/stool", Pilot::Head() + Vec3::Down * 0.15f, trap.Yaw());
            trap.Wait(1);
            trap.Hold(PadButton::RightShoulder);
            // For twelve seconds the stick goes round at five radians a second, a full turn in
            // about 1.3 seconds, so that the held thing is pulled every way and can wedge him in.
            for (const float end = trap.Now() + 12; trap.Now() < end; trap.Wait(0.05f))
                trap.Push(Pilot::Direction(trap.Now() * 5));
            trap.Hold(PadButton::RightShoulder, false);

            // Measured only after the button is up again. From here he is pushed to the middle of
            // the room, and his head must get 0.7 away within 4.5 seconds.
            const Vec3 start = Pilot::Head();
            trap.Push({-side, 0});
            EXPECT_TRUE(trap.Until([&] { return Distance(Pilot::Head(), start) > 0.7f; }, 4.5f));
        }
}

// It stands in a corner, from where he can't drag it every way.
TEST(GettingFree, FromFurnitureThatHisHandHolds)
{
    // One more than Seeds(), so that even by default both corners are tried: seed 0 on the left
    // and seed 1 on the right.
    for (int seed = 0; seed < 1 + Seeds(); ++seed)
        for (const char* name : {"bed", "sofa", "wardrobe", "fridge"}) {
            SCOPED_TRACE(Strings::Format("{0}, seed {1}", name, seed));
            Trap trap("Kitchen", seed);
            const float side = seed % 2 ? 1 : -1;
            trap.ClearSide(side, 0.5f);
            GameEntity* thing =
                trap.Put(std::string("props/large/") + name, {side * 2.7f, 0.02f, 2.1f}, -90 * side);
            const Bounds box = thing->GetBoundsSafely();
            // Placed by the bounds of the thing as it stands, 0.7 before its near side, so that
            // pieces of different depth are all within his reach.
            trap.PutMan({box.center.x + trap.chance.Range(-0.3f, 0.3f), 0.02f, box.Min().z - 0.7f},
                Quat::Euler(0, trap.chance.Range(-60.0f, 60.0f), 0) * Vec3::Forward);
            trap.Wait(1);
            trap.Hold(PadButton::RightShoulder);
            // Checked by itself, for without a hold the rest of the trial would show nothing.
            EXPECT_TRUE(trap.Until([&] { return trap.Holds(thing); }, 4));
            trap.Hold(PadButton::RightShoulder, false);
            trap.Wait(0.5f);
            const Vec3 start = Pilot::Head();
            trap.Push(Pilot::Direction(trap.chance.Range(0.0f, 2 * Pi)));
            EXPECT_TRUE(trap.Until([&] { return Distance(Pilot::Head(), start) > 1; }, 10));
        }
}

// However he lies there, a mug and a cushion are caught as well.
TEST(GettingFree, FromBetweenAFridgeAndAWallWithBothHandsFull)
{
    int caught = 0;
    for (const float gap : {0.55f, 0.62f}) {
        Trap trap("Kitchen", 0);
        trap.ClearSide(1, 0);
        // Half the fridge's width. For a gap of 0.55 to the wall at x = 4 its middle is at 2.975
        // and its side at 3.45, and he is put in the middle of the gap at 3.725.
        constexpr float half = 0.475f;
        trap.Put("props/large/fridge", {4 - gap - half, 0, 2.55f}, 0);
        GameEntity *mug = trap.Put("props/small/mug", {}, 0),
                   *cushion = trap.Put("props/middling/cushion", {}, 0);
        PlayerObjectsPicker& hands = *Pilot::Man().ObjectsPicker();
        const PlayerBody& body = *Pilot::Man().Body();
        // The thing is moved to the palm before it is attached; from farther off the joint would
        // have to drag it through fridge and wall.
        const auto give = [](GameEntity* thing, const PlayerObjectPicker& hand, const Rigidbody& palm) {
            thing->Get<Rigidbody>()->Position(palm.Position());
            hand.attacher->Attach(thing->Get<Rigidbody>());
        };
        // Three depths with eight directions in two gaps make 48 tries. Both hands are emptied
        // before he is moved, or he would tear the things along.
        for (const float z : {2.25f, 2.4f, 2.6f})
            for (int yaw = 0; yaw < 360; yaw += 45) {
                hands.DropAll();
                trap.PutMan({4 - gap / 2, 0.02f, z}, Quat::Euler(0, yaw, 0) * Vec3::Forward);
                trap.Wait(0.7f);
                give(cushion, *hands.handRightPicker, *body.handRightRigidbody);
                give(mug, *hands.handLeftPicker, *body.handLeftRigidbody);
                trap.Wait(0.3f);
                trap.Push({0, -1});
                // He is out when his head is before the fridge or has climbed well above the
                // floor; the push is always toward smaller z. Tries that reach neither within the
                // limit are counted.
                const auto isOut = [] { return Pilot::Head().z < 1.95f || Pilot::Head().y > 1.7f; };
                caught += !trap.Until(isOut, mostSeconds);
                trap.Push({});
            }
    }
    EXPECT_LE(caught, 4) << "of 48";
}

TEST(GettingFree, AnArmThatReachesForAThingFromWhatLiesRoundIt)
{
    for (const bool isRight : {true, false}) {
        // Between him and the apple, its legs about his arm. He doesn't reach for it itself.
        Trap trap("Lounge", 0);
        // The apple, the stool and the arm share this z. He faces +x and so has his right hand on
        // the side of smaller z, which is why he lies 0.47 to one side or the other of that line,
        // according to the arm.
        const float z = isRight ? -1.8f : -1.6f;
        GameEntity* apple = trap.Put("props/small/apple", {3.88f, 0.12f, z}, 0);
        GameEntity* stool = trap.Put("props/middling/stool", {}, 0);
        stool->transform->PositionAndRotation({3.14f, 0.25f, z}, Quat::Euler(0, 0, -90));
        for (Collider* part : stool->GetAllBelow<Collider>())
            part->object->Tag("");
        trap.Wait(0.3f);
        trap.PutMan({3, 0.02f, z + (isRight ? 0.47f : -0.47f)}, Vec3::Right);
        trap.Wait(1);
        trap.Hold(isRight ? PadButton::RightShoulder : PadButton::LeftShoulder);
        EXPECT_TRUE(trap.Until([&] { return trap.Holds(apple); }, 4));
    }
}

// It would come along through the whole room.
TEST(GettingFree, FromAStoolThatNoHandHolds)
{
    // Once he shakes it off by himself, and once he is told to by a tap. Told, he gets 0.6 seconds
    // for it and not two.
    for (const bool isTold : {false, true}) {
        int left = 0;
        for (const char* room : {"Bedroom", "Kitchen"})
            for (int seed = 0; seed < 6; ++seed) {
                Trap trap(room, seed);
                GameEntity* stool = trap.PutStoolOnHim();
                if (isTold)
                    trap.Tap(PadButton::LeftShoulder);
                // Away from it, or he would just push it.
                const Vec3 chest = Pilot::Man().Body()->chestRigidbody->WorldCentreOfMass(),
                           away = chest - stool->GetBoundsSafely().center;
                trap.Push(Vec2{away.x, away.z}.Normalized());
                trap.Wait(isTold ? 0.6f : 2.0f); // It may still fall off his back.
                // He goes on pushing away while this is measured. If the stool moves less than
                // 0.35 in the next 1.5 seconds, it was left behind; if it still hung on him, it
                // would have come along.
                const Vec3 place = stool->GetBoundsSafely().center;
                trap.Wait(1.5f);
                left += Distance(stool->GetBoundsSafely().center, place) < 0.35f;
            }
        EXPECT_GE(left, 11) << "of 12, " << (isTold ? "by a tap" : "by itself");
    }
}

TEST(GettingFree, FromAStoolThatWouldStickInHimAsHeLiesStill)
{
    for (int seed = 0; seed < 6; ++seed) {
        SCOPED_TRACE(seed);
        Trap trap("Kitchen", seed);
        const GameEntity* stool = trap.PutStoolOnHim();
        trap.Tap(PadButton::LeftShoulder);
        trap.Wait(2);
        // Compares every collider of his with every one of the stool. Triggers aren't solid and
        // may overlap, and the negative distance lets solid parts touch or press into each other
        // by up to three centimetres.
        for (const Rigidbody* bone : Pilot::Man().Body()->ChildRigidbodies())
            for (const Collider* own : bone->Colliders())
                for (const Collider* part : stool->GetAllBelow<Collider>())
                    EXPECT_TRUE(part->IsTrigger() || !own->WorldShape().IsWithin(part->WorldShape(), -0.03f))
                        << bone->Name();
    }
}

TEST(GettingFree, FromTheAtticWhateverStandsOnItsHatch)
{
    for (const char* name : {"bed", "sofa", "armchair", "wardrobe"}) {
        SCOPED_TRACE(name);
        Trap trap("Attic", 0);
        Vec3 hatch;
        // The hatch is looked for among the room's own children, so that one of another room isn't
        // taken for it.
        for (const SceneObject* each : RoomStorage::CurrentRoomInScene()->object->Children())
            if (each->Name() == "Hatch") // The bedroom has a toy of that name.
                hatch = each->transform->Position();
        trap.Put(std::string("props/large/") + name, hatch + Vec3::Up * 0.02f, 90);
        trap.PutMan({-0.5f, 0.02f, -1}, Vec3::Forward);
        trap.Wait(1);
        // Falling or crawling through counts alike: the current room is all that is asked, within
        // a minute.
        const auto isOut = [] { return RoomStorage::CurrentRoomInScene()->Name() != "Attic"; };
        EXPECT_TRUE(trap.Crawl(trap.At(hatch), isOut, 60));
    }
}

}
