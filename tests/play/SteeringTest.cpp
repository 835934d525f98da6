// What a player means by the stick or by a click, at many places of the house.
#include "engine/physics/Collider.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/pilots/EmptyRoom.h"
#include "tests/pilots/FurnishedRoom.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// Takes a point in the world and goes through the same device events as a real mouse, so whatever
// lies under the pointer gets the click. The point is projected with the camera as it stands at
// the call, so the view has to be settled by then.
void Click(Pilot& he, Vec3 place)
{
    const Vec2 seen = Camera::Main()->WorldToScreen(place).XY();
    // The amount is the way from the last mouse position, so that position and movement of the
    // event agree.
    Devices::Add({.kind = DeviceEvent::MouseMove, .place = seen, .amount = seen - Input::MousePosition()});
    // The move gets a step of its own, so the pointer is already there when the button goes down.
    he.Step();
    Devices::Add({.kind = DeviceEvent::Press, .code = MouseCode(0)});
    he.Wait(0.1f);
    Devices::Add({.kind = DeviceEvent::Release, .code = MouseCode(0)});
    he.Step();
}

/// The house without a story. He is laid anywhere and steered from there.
class Steered : public Pilot
{
public:
    // Only loads the scene and lets it settle for a second. The room itself is started by the
    // first Lay.
    explicit Steered(const std::string& room) : Pilot("toys", Seeded()), room(room) { Wait(1); }

    static std::string RoomNow() { return RoomStorage::CurrentRoomInScene()->Name(); }
    static bool IsChangingRoom() { return RoomStorage::Instance()->IsChangingRoom(); }
    static Vec3 Chest() { return Man().Body()->chestRigidbody->WorldCentreOfMass(); }
    // Both halves are needed: a low chest alone would also do for someone at the foot of a wall,
    // and level ground alone for someone on top of the furniture. A normal of 0.7 allows a slope
    // of about 45 degrees.
    static bool IsOnFloor() { return Chest().y < 0.5f && Ground().GroundNormal().y > 0.7f; }

    // Makes a fresh start for each trial within one game. The vector up points away from the
    // surface he lies on, so Vec3::Down puts him on a ceiling and Vec3::Left on the wall to the
    // right.
    void Lay(Vec3 place, Vec3 ahead, Vec3 up = Vec3::Up)
    {
        // The stick is let go first, or the push of the last trial would steer him through all the
        // waits below.
        Push({});
        // The doorway trials end as soon as a change of room begins. It has to be over before the
        // name of the room is compared, and then he is fetched back from next door.
        Until([] { return !IsChangingRoom(); }, 5);
        if (RoomNow() != room) {
            RoomStorage::Instance()->StartRoom(room);
            Until([&] { return RoomNow() == room && !IsChangingRoom(); }, 5);
        }
        // Two centimetres off the surface, along its normal: on a ceiling at 4 m he starts at 3.98
        // m.
        PutMan(place + up * 0.02f, ahead, up);
        Wait(1.2f);
    }
    // Gives the game time that passed, and no failure when the condition is never met: the result
    // is then about the time allowed. Callers tell the two apart by comparing it with a limit.
    float SecondsUntil(const Condition& condition, float allowed)
    {
        const float start = Now();
        Until(condition, allowed);
        return Now() - start;
    }

private:
    const std::string room;
};

}

// Measures the time that a post costs him against crawling the same way freely: three posts, two
// directions and five offsets make 30 trials.
TEST(Steering, HePassesAPostRatherThanClimbIt)
{
    struct Post
    {
        const char* room;
        Vec3 foot, up;
    };
    // He needs 3.1 s for 2.2 m with nothing in the way. A trial of 4.2 s has thus lost 1.1 s and
    // counts as quick; one of 7 s has lost 3.9 s, which is slow but still allowed.
    constexpr float way = 2.2f, atFullSpeed = 3.1f;
    int quick = 0;
    for (const Post& post : {Post{"Lounge", {-2.3f, 0, 1.15f}, Vec3::Up}, // It shrinks from him.
             {"Lounge", {-1.3f, 4, 0}, Vec3::Down}, {"Bedroom", {-0.9f, 4, 0.3f}, Vec3::Down}})
    {
        Steered game(post.room);
        for (const float yaw : {-90.0f, 90.0f})
            for (const float aside : {-0.2f, -0.1f, 0.0f, 0.1f, 0.2f}) {
                SCOPED_TRACE(Strings::Format("{0}, {1} degrees, {2:0.0} m aside", post.room, yaw, aside));
                const Vec3 ahead = Quat::Euler(0, yaw, 0) * Vec3::Forward;
                // He starts 1.3 m before the post, so 2.2 m bring him some 0.9 m past it. The
                // offset may run along Forward because both directions run along x.
                game.Lay(post.foot - ahead * 1.3f + Vec3::Forward * aside, ahead, post.up);
                const Vec3 start = game.Chest();
                game.Push(StickFor(ahead));
                // If he never gets past, this is about 20 - 3.1 = 16.9 s, which fails the limit of
                // each trial as well as the count.
                const float lost =
                    game.SecondsUntil([&] { return Dot(game.Chest() - start, ahead) > way; }, 20) -
                    atFullSpeed;
                quick += lost < 1.2f;
                EXPECT_LT(lost, 4);
            }
    }
    EXPECT_GE(quick, 28) << "of 30";
}

// Seven ways past the furniture, each from both sides, make 14 trials. He has to be quick and also
// stay low.
TEST(Steering, HePassesFurnitureRatherThanClimbIt)
{
    struct Way
    {
        const char* thing;
        float yaw, aside;
    };
    constexpr float allowed = 6;
    int passed = 0;
    for (const Way& way : {Way{"armchair", 20, 0}, {"armchair", 20, 0.3f}, {"armchair", 200, -0.3f},
             {"armchair", 110, 0.6f}, {"bed", 180, 0.7f}, {"bed", 180, 1}, {"bed", 180, -0.9f}})
        for (const float side : {-1.0f, 1.0f}) {
            TrialRoom room;
            room.Put(std::string("props/large/") + way.thing, {}, way.yaw);
            // For side 1 he starts at x = -1.8 and heads for +x. The 3 m asked for below bring him
            // to 1.2, well beyond the middle of the thing.
            room.Enter({-side * 1.8f, 0, way.aside}, 90 * side);
            const float start = room.Chest().x;
            float highest = 0;
            room.Push({side, 0});
            // The highest point is followed on the way, as he could climb over the thing and be
            // down again by the end.
            const float seconds = room.SecondsUntil([&] { return (room.Chest().x - start) * side > 3; },
                allowed, [&] { highest = std::max(highest, room.Chest().y); });
            passed += seconds <= allowed && highest < 0.62f;
        }
    EXPECT_GE(passed, 12) << "of 14";
}

// Between the pedal bin and the wall he used to go up both.
TEST(Steering, FromBehindTheBinHeCrawlsOutTowardTheViewer)
{
    Steered game("Kitchen");
    // Three places along x, two along z and three directions make 18 trials.
    int out = 0;
    for (const float x : {3.2f, 3.5f, 3.7f})
        for (const float z : {-0.7f, -0.2f})
            for (const float yaw : {0.0f, 90.0f, 180.0f}) {
                game.Lay({x, 0, z}, Quat::Euler(0, yaw, 0) * Vec3::Forward);
                game.Push({0, -1});
                // The stick points at the viewer, which is toward falling z. Someone who gets
                // there on top of something or on a wall doesn't count. When time runs out the
                // result is about 4, hence the strict comparison.
                out += game.SecondsUntil([&] { return game.Chest().z < -2 && game.IsOnFloor(); }, 4) < 4;
            }
    EXPECT_GE(out, 15) << "of 18";
}

// Times only the climb down, from the moment when some part of him is well below the mattress
// until all of him is. How long he takes to reach the edge doesn't count.
TEST(Steering, OutOfBedHeIsOnTheFloorInAMoment)
{
    Steered game("Bedroom");
    // Head, chest and both feet stand for the whole body: the lowest tells that he has begun to
    // leave the bed, the highest that nothing of him is left on it.
    const auto heights = [&] {
        const PlayerBody& body = *game.Man().Body();
        std::vector<float> all;
        for (const Rigidbody* bone : {body.headRigidbody.Get(), body.chestRigidbody.Get(),
                 body.footLeftRigidbody.Get(), body.footRightRigidbody.Get()})
            all.push_back(bone->WorldCentreOfMass().y);
        return all;
    };
    constexpr float mattress = 0.62f;
    float seconds = 0;
    for (const Vec2 way : {Vec2{1, 0}, {0, -1}, {0.9f, -0.4f}})
        for (const float yaw : {0.0f, 130.0f, 250.0f}) {
            game.Lay({-2.6f, 0.65f, 2.1f}, Quat::Euler(0, yaw, 0) * Vec3::Forward);
            game.Push(way);
            // Without this moment there is nothing to measure from, so a trial in which he stays
            // in bed for 8 s ends the test.
            ASSERT_TRUE(game.Until([&] { return std::ranges::min(heights()) < mattress - 0.15f; }, 8));
            // Three ways and three directions make nine trials, so a ninth of each adds up to the
            // average. One trial that runs out of time adds 8 / 9 = 0.89 s and nearly uses up the
            // limit alone.
            seconds += game.SecondsUntil([&] { return std::ranges::max(heights()) < mattress; }, 8) / 9;
        }
    EXPECT_LT(seconds, 1) << "on average he hangs off it for so long";
}

// He used to climb its legs from inside, and went to and fro under the top.
TEST(Steering, HeGetsOutFromBelowATableTheWayHeIsSteered)
{
    int out = 0;
    for (const int yaw : {0, 90, 180, 270})
        for (const int turn : {0, 90, 180, 270})
            for (const float x : {-0.4f, 0.0f, 0.4f}) {
                // He faces yaw but is steered toward yaw + turn. With 90 and 90 he faces +x and is
                // steered toward 180 degrees, which is -z, so he has to turn below the table.
                const float way = static_cast<float>(yaw + turn) * Radians;
                const Vec3 ahead{std::sin(way), 0, std::cos(way)};
                TrialRoom room;
                room.Put("props/large/table", {});
                room.Enter({x, 0, 0}, static_cast<float>(yaw));
                room.Push({ahead.x, ahead.z});
                // The table stands at the origin, so this is his distance from its middle along
                // the way he is steered. The low chest rules out that he got there over the top.
                out += room.SecondsUntil([&] { return Dot(room.Chest(), ahead) > 1.4f; }, 6) <= 6 &&
                    room.Chest().y < 0.5f;
            }
    EXPECT_GE(out, 34) << "of 48";
}

// He used to climb a leg that he met from the side, and went back under the top.
TEST(Steering, HeGetsAlongATablePastItsLegs)
{
    int past = 0;
    for (const float side : {-1.0f, 1.0f})
        for (const float x : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})
            for (const float z : {-0.5f, -0.2f, 0.45f, 0.9f}) {
                TrialRoom room;
                room.Put("props/large/table", {});
                // He faces -z and is steered along x, so each trial begins with a turn to the
                // side.
                room.Enter({x, 0, z}, 180);
                const float start = room.Chest().x;
                room.Push({side, 0});
                // The way is measured from where he starts, so it is equally long from each of the
                // five places along the table.
                past += room.SecondsUntil([&] { return (room.Chest().x - start) * side > 1.8f; }, 7) <= 7;
            }
    EXPECT_GE(past, 30) << "of 40";
}

// He crawls at the stool from six directions with the teddy in his hand. Only a shove of more than
// 0.4 m counts, so brushing against the stool is allowed.
TEST(Steering, TheStoolThatTheTeddyIsToSitOnStaysWhereItIsWhenHeComesNear)
{
    int shoved = 0;
    for (const float yaw : {0.0f, 60.0f, 120.0f, 180.0f, 240.0f, 300.0f}) {
        Insister he("Aunt");
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("talk"));
        he.Wait(1);
        // The order of the card's objectives matters here: the first is achieved by the teddy, the
        // second by the stool.
        const auto objectives = CardPilot::Card().Missions()[0]->Objectives();
        GameEntity *teddy = objectives[0]->AchieverEntity(), *stool = objectives[1]->AchieverEntity();
        const Vec3 ahead = Quat::Euler(0, yaw, 0) * Vec3::Forward, place{0.2f, 0.3f, -0.2f};
        Stagehand::Move(stool, place);
        // The stool's place is brought down to the floor, from {0.2, 0.3, -0.2} to {0.2, 0, -0.2},
        // and he starts 1.5 m before it, facing it.
        he.PutMan(ProjectOnPlane(place, Vec3::Up) - ahead * 1.5f, ahead);
        he.Wait(1);
        PlayerObjectPicker& hand = *he.Man().ObjectsPicker()->handRightPicker;
        Stagehand::Move(teddy, he.Man().Body()->handRightRigidbody->Position() + Vec3::Up * 0.3f);
        // Attached directly instead of being grabbed, so that the trial doesn't hang on whether he
        // gets hold of it.
        hand.attacher->Attach(&Stagehand::Body(teddy));
        he.Wait(0.5f);
        // Taken only now, when the stool has settled and he already holds the teddy, so that the
        // measure covers only what the push does.
        const Vec3 before = stool->GetBoundsSafely().center;
        he.Push(StickFor(ahead));
        he.Wait(4);
        shoved += Distance(stool->GetBoundsSafely().center, before) > 0.4f;
    }
    EXPECT_LE(shoved, 1) << "of 6";
}

// Compares him with himself: the same crawl with the same thing in hand, once with the key let go
// and once with it held down.
TEST(Steering, HeGetsOnThoughAFullHandsKeyIsHeldAllTheTime)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const char* thing : {"small/apple", "middling/cushion", "middling/stool"}) {
            float ways[2];
            for (const bool isHeld : {false, true}) {
                EmptyRoom room(controls);
                room.Lay({-2.4f, 0.01f, 0}, Vec3::Right);
                // He lies facing +x, so this is 35 cm ahead of his hand, within reach of the grab
                // that follows.
                const Rigidbody* held = room.Put(thing, room.Hand() + Vec3{0.35f, 0.1f, 0});
                ASSERT_TRUE(room.Grab(room.Right, held));
                // The hand is already full, so this press isn't what picked the thing up. It stays
                // down for the whole crawl.
                if (isHeld)
                    room.Press(room.Right);
                const float start = room.Chest().x;
                room.Steer({1, 0});
                room.Seconds(6);
                ways[isHeld] = room.Chest().x - start;
                // Had he lost the thing on the way, the distance would be that of an empty hand
                // and prove nothing.
                EXPECT_TRUE(room.Hands().HasPicked(held));
            }
            // Index 0 is the crawl without the key and 1 the one with it. If he gets 5 m without,
            // he has to get more than 4 m with it.
            EXPECT_GT(ways[1], 0.8f * ways[0]) << thing;
        }
}

TEST(Steering, HeGetsThroughADoorwayThatHeWouldMissByAShoulder)
{
    int through = 0;
    for (const auto& [room, side] : {std::pair{"Bedroom", 1.0f}, {"Lounge", 1}, {"Kitchen", -1}}) {
        Steered game(room);
        for (const float turn : {0.0f, 20.0f})
            for (const float aside : {-1.0f, -0.75f, 0.0f, 0.75f, 1.0f}) {
                const Vec3 ahead = Quat::Euler(0, 90 * side + turn, 0) * Vec3::Forward;
                // The doorways are at x = 4 or -4. He starts 1.7 m back from a point up to 1 m
                // beside the middle of the opening, so going straight on he would meet the wall's
                // plane there.
                game.Lay(Vec3{4 * side, 0, aside} - ahead * 1.7f, ahead);
                game.Push(StickFor(ahead));
                // Three doorways, two angles and five offsets make 30 trials. It is enough that
                // the change of room begins, as the next Lay waits for its end.
                through += game.Until([&] { return game.IsChangingRoom(); }, 4);
            }
    }
    EXPECT_GE(through, 27) << "of 30";
}

// A key points up to 22 degrees past it: he crossed before the opening and went up the wall beyond.
TEST(Steering, HeGetsThroughADoorwayThatAKeyLeadsToAtASlant)
{
    // The step between the directions that keys can give, 45 degrees.
    constexpr float eighth = Pi / 4;
    int through = 0;
    for (const auto& [room, side] :
        {std::pair{"Bedroom", 1.0f}, {"Lounge", -1}, {"Lounge", 1}, {"Kitchen", -1}}) {
        Steered game(room);
        for (const float turn : {-15.0f, 15.0f})
            for (const float distance : {2.6f, 2.7f, 2.8f, 2.9f, 3.0f}) {
                const Vec3 ahead = Quat::Euler(0, 90 * side + turn, 0) * Vec3::Forward;
                game.Lay(Vec3{4 * side, 0, 0} - ahead * distance, ahead);
                const Vec2 way = StickFor(ahead);
                // Turns the stick into the nearest of eight directions, measured clockwise from
                // straight up. A stick at 105 degrees is 2.33 eighths, which rounds to 2, so he is
                // steered at 90.
                game.Push(game.Direction(std::round(std::atan2(way.x, way.y) / eighth) * eighth));
                through += game.Until([&] { return game.IsChangingRoom(); }, 5);
            }
    }
    std::printf("by keys at a slant: %d of 40\n", through);
    EXPECT_GE(through, 38);
}

// Whoever clicks there or pushes on means to get out.
TEST(Steering, HeGetsThroughADoorwayWhateverStandsInIt)
{
    for (const bool isSent : {false, true})
        for (const char* name : {"middling/stool", "middling/crate", "large/armchair"})
            for (const float depth : {-0.3f, 0.3f}) {
                SCOPED_TRACE(
                    Strings::Format("{0} by {1}, {2} m deep", name, isSent ? "click" : "stick", depth));
                // Each trial has a game of its own, so nothing that he shoved aside earlier is
                // left in the doorway.
                Steered game("Bedroom");
                GameEntity* thing = PropGame::Load<GameEntity>(std::string("props/") + name)
                                        ->Merchandise()
                                        ->InstantiateTemplate();
                thing->object->SetParent(RoomStorage::CurrentRoomInScene()->object);
                thing->Initialize();
                const Vec3 size = thing->GetBoundsSafely().extents;
                // The extents are half sizes, so the far side of the thing comes to lie at x = 4 +
                // depth: 0.3 m short of the wall's plane or 0.3 m beyond it. Its underside is 2 cm
                // above the floor.
                Stagehand::Move(thing, {4 - size.x + depth, size.y + 0.02f, 0});
                game.Lay({1, 0, 0.2f}, Vec3::Right);
                if (isSent)
                    Click(game, {3.98f, 1.9f, 0.3f});
                else
                    game.Push(StickFor(Vec3::Right));
                // He is given 20 s although 9 is the limit, so that a slow trial reports the time
                // it took.
                EXPECT_LT(game.SecondsUntil([&] { return game.IsChangingRoom(); }, 20), 9);
            }
}

// He carries the box that the card's first objective is about and is sent through by a click, from
// four places across the doorway. All four have to succeed.
TEST(Steering, SentThroughADoorwayWithWhatTheCardNeedsHeDoesntStopInIt)
{
    Insister he("Marrow");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::MovingDay) && he.Choose("sheep"));
    GameEntity* box = CardPilot::Card().Missions()[0]->Objectives()[0]->AchieverEntity();
    for (const float z : {-0.7f, -0.4f, 0.0f, 0.4f}) {
        he.PutMan({2.7f, 0.02f, z}, Vec3::Right);
        he.Wait(1);
        Stagehand::Move(box, he.Man().Body()->handRightRigidbody->Position() + Vec3{0.4f, 0.1f, 0});
        he.Man().ObjectsPicker()->handRightPicker->attacher->Attach(&Stagehand::Body(box));
        he.Wait(0.5f);
        Click(he, {3.98f, 1.5f, 0.3f});
        EXPECT_TRUE(he.Until([] { return RoomStorage::Instance()->IsChangingRoom(); }, 8))
            << ToText(he.Head());
        // The change of room has only begun here. It gets time to end before he is sent back for
        // the next start.
        he.Wait(3);
        RoomStorage::Instance()->StartRoom("Bedroom");
        he.Wait(3);
        // Empties his hand, as the next round attaches the box to it anew.
        he.Man().ObjectsPicker()->DropAll();
    }
}

TEST(Steering, AKeyThatPointsAtADoorwayLeadsThroughItHoweverTheCameraIsTurned)
{
    int through = 0;
    for (const auto& [room, side] : {std::pair{"Bedroom", 1.0f}, {"Kitchen", -1}}) {
        Steered game(room);
        for (const float turn : {-1.0f, 1.0f})
            for (const float aside : {-0.8f, 0.0f, 0.8f}) {
                game.Lay({side * 1.6f, 0, aside}, Vec3::Forward);
                game.Axis(PadAxis::RightX, turn);
                // The sideways part of the view grows past 0.4 when the camera is turned by at
                // least 23 degrees. The stick to the side then no longer points straight at the
                // doorway.
                game.Until([] { return std::abs(Camera::Main()->transform->Forward().x) > 0.4f; }, 3);
                // The camera's stick is let go before he is steered, or the view would go on
                // turning under him.
                game.Axis(PadAxis::RightX, 0);
                game.Push({side, 0});
                through += game.Until([&] { return game.IsChangingRoom(); }, 5.5f);
            }
    }
    EXPECT_GE(through, 11) << "of 12";
}

TEST(Steering, WhoLiesInAChairGetsOffItTheWayHeIsSteered)
{
    int off = 0;
    for (const char* chair : {"armchair", "sofa"})
        for (const int yaw : {0, 90, 180, 270})
            for (const int turn : {-45, 0, 45}) {
                TrialRoom room;
                room.Put(std::string("props/large/") + chair, {0, 0, 0.5f}, static_cast<float>(yaw + 15));
                const Vec3 front = Quat::Euler(0, static_cast<float>(yaw + 15), 0) * Vec3::Forward;
                // He is dropped from 1.1 m, 35 cm in front of the chair's middle, and faces 215
                // degrees away from its front, so he lies neither along nor straight across it.
                room.Enter(Vec3{0, 1.1f, 0.5f} + front * 0.35f, static_cast<float>(yaw + 230));
                // The chair's front is at yaw + 15, so he is steered between 60 degrees to one
                // side of it and 30 to the other: -45 - 15 = -60 and 45 - 15 = 30.
                const float way = static_cast<float>(yaw + turn) * Radians;
                room.Push({std::sin(way), std::cos(way)});
                // The ground he holds on to has to be the floor as well, as his chest can be this
                // low while he still clings to the side of the chair.
                const auto isOff = [&] {
                    return room.Chest().y < 0.5f && room.Ground().GroundPoint().y < 0.1f;
                };
                off += room.SecondsUntil(isOff, 3) <= 3;
            }
    std::printf("off %d of 24\n", off);
    EXPECT_GE(off, 22) << "of 24";
}

TEST(Steering, WhoLiesInADeckchairGetsOverItsBack)
{
    int over = 0;
    // The chair faces roughly -x at all these angles, so the push toward +x leads over its back.
    for (const float yaw : {240.0f, 255.0f, 265.0f, 300.0f})
        for (const float aside : {-0.25f, 0.0f, 0.25f}) {
            TrialRoom room;
            room.Put("props/large/deckchair", {}, yaw);
            room.Enter(Vec3{0, 0.9f, aside} + Quat::Euler(0, yaw, 0) * Vec3::Forward * 0.25f, 90);
            room.Push({1, 0});
            over += room.SecondsUntil([&] { return room.Chest().x > 1.2f && room.Chest().y < 0.5f; }, 6) <= 6;
        }
    EXPECT_GE(over, 10) << "of 12";
}

// The stick that points away from a wall has to bring him down it, though on the wall itself the
// screen offers no such direction. Three rooms, two walls and two heights make 12 trials.
TEST(Steering, WhatLedHimUpASideWallLeadsHimDownAgain)
{
    int back = 0;
    for (const char* room : {"Bedroom", "Lounge", "Kitchen"}) {
        Steered game(room);
        for (const float side : {-1.0f, 1.0f})
            for (const float height : {0.9f, 1.5f}) {
                game.Lay({side * 2.9f, 0, 1.6f}, {side, 0, 0});
                game.Push({side, 0});
                game.Until([&] { return game.Chest().y > height; }, 12);
                game.Push({});
                // The stick rests in the middle for a moment, as a thumb does in crossing over.
                // What led him up has to outlast that.
                game.Wait(0.1f);
                game.Push({-side, 0});
                back += game.Until([] { return Steered::IsOnFloor(); }, 3);
            }
    }
    EXPECT_GE(back, 11) << "of 12";

    // Once he has been steered otherwise there, the screen counts: he gets deeper along the wall.
    TrialRoom room;
    room.Enter({2.9f, 0, -1.5f}, 90);
    // Up the wall for 3 s, along it for 0.6 s, then away from it for 3 s. The short push in
    // between is what changes the meaning of the last one.
    for (const auto& [stick, seconds] : {std::pair{Vec2{1, 0}, 3.0f}, {{0, 1}, 0.6f}, {{-1, 0}, 3}}) {
        room.Push(stick);
        room.Seconds(seconds);
    }
    // He started at z = -1.5, so he has got deeper, and the height below shows that he is still on
    // the wall.
    EXPECT_GT(room.Chest().z, 0);
    EXPECT_GT(room.Chest().y, 1);
}

TEST(Steering, HeKeepsHisAngleUpAWall)
{
    for (const float degrees : {-50.0f, -25.0f, 0.0f, 35.0f}) {
        TrialRoom room;
        room.Enter({0, 0, 1}, 0);
        room.Push({std::sin(degrees * Radians), std::cos(degrees * Radians)});
        // Waits until he holds on to the far wall, whose normal points at the viewer, so that the
        // floor and the bend between them don't count in the angle.
        room.SecondsUntil([&] { return room.Ground().GroundNormal().z < -0.95f; }, 8);
        const Vec3 start = room.Chest();
        room.Seconds(1.5f);
        const Vec3 way = room.Chest() - start;
        // Measured from straight up, just as the stick is: a stick at 35 degrees has to give a way
        // up the wall between 25 and 45.
        EXPECT_NEAR(std::atan2(way.x, way.y) * Degrees, degrees, 10);
    }
}

TEST(Steering, SentDownFromAnywhereHeLiesWhereHeWasSentOnHisBelly)
{
    struct Start
    {
        Vec3 place, ahead, up;
    };
    // Three starts on the ceiling and two on walls, each with two goals, make ten trials. All ten
    // have to succeed.
    const Start starts[] = {{{1.5f, 4, 1}, Vec3::Right, Vec3::Down}, {{0, 4, 1.5f}, Vec3::Left, Vec3::Down},
        {{2.4f, 4, -1}, Vec3::Back, Vec3::Down}, {{4, 2.7f, 1.8f}, Vec3::Up, Vec3::Left},
        {{-1.2f, 2.9f, 3}, Vec3::Up, Vec3::Back}};
    Steered game("Kitchen");
    const auto* input = game.Get<PlayerInputDriveCar>("Input");
    int there = 0;
    for (const Start& start : starts)
        for (const Vec3 goal : {Vec3{-1.5f, 0, 0}, {1.6f, 0, 0.6f}}) {
            game.Lay(start.place, start.ahead, start.up);
            // Goes through a copy, as destroying things can change the list. An entry may also be
            // gone by the time its turn comes.
            for (const Ref<GameEntity>& thing : std::vector(GameEntityStorage::ActiveAll()))
                if (thing && thing->Name().starts_with("Crust")) // From the bread bin: a click would take it.
                    Destroy(thing->object);
            Click(game, goal);
            // The target is given up when he arrives or stops trying. Which of the two it was
            // shows in his distance from the goal.
            game.Until([&] { return !input->MouseTargetPositionEnabled(); }, 25);
            game.Wait(1);
            // The front of his chest points down to within about 53 degrees.
            const bool liesOnBelly = game.Man().Body()->chestRigidbody->transform->Forward().y < -0.6f;
            there += liesOnBelly && game.IsOnFloor() && Distance(game.Head(), goal) < 0.7f;
        }
    EXPECT_GE(there, 10);
}

TEST(Steering, SentDownThePlaceOfASwitchHeLeavesTheLightAlone)
{
    int flicks = 0;
    for (const auto& [room, switchAt] : {std::pair{"Bedroom", 1.85f}, {"Kitchen", -1.9f}}) {
        Steered game(room);
        const auto* input = game.Get<PlayerInputDriveCar>("Input");
        for (const float aside : {-0.7f, 0.0f, 0.7f}) {
            // He hangs on the back wall, above the switch or 0.7 m to either side of it, with his
            // head down.
            game.Lay({switchAt + aside, 3.2f, 3}, Vec3::Down, Vec3::Back);
            // Looked up after Lay, which may only then have brought the room in.
            const ButtonHashtagFunc* light = game.Find("Switch")->GetBelow<ButtonHashtagFunc>();
            game.Wait(2);
            const int before = light->CurrentButtonStep();
            // The goal is on the floor straight out from the switch, so the shortest way down
            // leads past it.
            const Vec3 goal{switchAt, 0, 0.9f};
            Click(game, goal);
            game.Until([&] { return !input->MouseTargetPositionEnabled(); }, 15);
            flicks += light->CurrentButtonStep() != before;
            EXPECT_LT(Distance(game.Head(), goal), 0.8f);
        }
    }
    EXPECT_LE(flicks, 1) << "of 6";
}
