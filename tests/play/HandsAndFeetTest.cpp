#include "engine/data/Asset.h"
#include "engine/data/TreeReader.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "game/entities/GameEntity.h"
#include "game/entities/life/Life.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "tests/play/PlayGame.h"

using namespace engine;
using game::Player;

namespace {

/// The man alone in the room, lying in its middle with his head to the back wall.
struct Room : PlayGame
{
    Room() : PlayGame("playground")
    {
        ClearAway();
        PutMan({0, 0.01f, 0}, Vec3::Forward);
        Stick({});
        Seconds(1.5f);
    }

    static Player& Man() { return *Player::Instance(); }
    static game::PlayerObjectsPicker& Hands() { return *Man().ObjectsPicker(); }
    static Vec3 At(const Rigidbody* body) { return body->WorldCentreOfMass(); }
    static Vec3 Chest() { return At(Man().Body()->chestRigidbody); }
    static Vec3 RightHand() { return At(Man().Body()->handRightRigidbody); }

    Rigidbody* Put(const std::string& prop, Vec3 place)
    {
        auto* source = static_cast<Template*>(Assets::Find("props/" + prop, TypeOf<Template>()));
        SceneObject* made = Instantiate(source->Root());
        made->transform->Position(place);
        Seconds(0.7f);
        return made->Get<Rigidbody>();
    }

    /// The input is written as in a script: "key: E", "mouse: 0", "pad: 0, button: South".
    void Press(const std::string& input, const char* state = "down")
    {
        Play("- {frame: 1, " + input + ", state: " + state + "}");
        Frames(2);
    }
    void Hold(const std::string& input, float seconds)
    {
        Press(input);
        Seconds(seconds);
        Press(input, "up");
    }
    void PointAt(Vec3 point)
    {
        const Vec3 at = Camera::Main()->WorldToScreen(point);
        Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        Frames(2);
    }
    /// Gives the seconds that it took, or the most.
    template<class Done>
    float Until(const Done& isDone, float most)
    {
        const float start = Time::Now();
        while (!isDone() && Time::Now() - start < most)
            Frames();
        return Time::Now() - start;
    }
    bool Grab(const std::string& input, const Rigidbody* prop)
    {
        Press(input);
        Until([&] { return Hands().HasPicked(prop); }, 4);
        Seconds(0.3f);
        Press(input, "up");
        return Hands().HasPicked(prop);
    }
};

const std::string rightShoulder = "pad: 0, button: RightShoulder", south = "pad: 0, button: South";

}

TEST(Hands, GrabWhatLiesAnywhereAroundHisHead)
{
    for (const Vec3 place : {Vec3{0.9f, 0.2f, 0.3f}, {0.5f, 0.2f, 1}, {0, 0.2f, 0.9f}, {-0.4f, 0.2f, 0.8f},
             {1, 0.2f, -0.4f}, {1.4f, 0.2f, 0.5f}, {1.75f, 0.2f, 0.3f}, {0.5f, 0.2f, 1.55f},
             {-0.8f, 0.2f, 0.4f}, {1, 0.2f, -0.95f}})
    {
        SCOPED_TRACE(ToText(place));
        Room room;
        const Rigidbody* apple = room.Put("small/apple", place);
        EXPECT_TRUE(room.Grab(rightShoulder, apple));
        room.Seconds(1);
        EXPECT_LT(Distance(room.At(apple), room.RightHand()), 0.3f);
        EXPECT_LT(apple->Velocity().Length(), 0.1f) << "it jitters";
    }
}

TEST(Hands, CarryOneThingEachUpTheWallAndDropThemThere)
{
    Room room;
    const Rigidbody* apple = room.Put("small/apple", {0.9f, 0.2f, 0.4f});
    const Rigidbody* teddy = room.Put("middling/teddy", {-1, 0.3f, 0.4f});
    ASSERT_TRUE(room.Grab("key: E", apple));
    ASSERT_TRUE(room.Grab("key: Q", teddy));
    room.Press("key: W");
    float fastest = 0;
    const auto isUp = [&] {
        fastest = std::max(
            {fastest, apple->Velocity().Length(), room.Man().Body()->chestRigidbody->Velocity().Length()});
        return room.Chest().y > 2.3f;
    };
    const float seconds = room.Until(isUp, 15);
    room.Press("key: W", "up");
    EXPECT_LT(seconds, 11);
    EXPECT_LT(fastest, 4.5f) << "something is flung";
    room.Seconds(3);
    EXPECT_GT(room.Chest().y, 2) << "they pull him off the wall";
    EXPECT_GT(std::min(room.At(apple).y, room.At(teddy).y), 1.2f);
    room.Hold("key: E", 0.1f);
    room.Seconds(2);
    EXPECT_LT(room.At(apple).y, 0.3f);
    EXPECT_TRUE(room.Hands().HasPicked(teddy));
}

TEST(Hands, ReachWhereTheStickPointsOnFloorWallAndCeiling)
{
    for (const auto& [point, up] :
        {std::pair{Vec3{0, 0.01f, 0}, Vec3::Up}, {{0, 2, 2.99f}, Vec3::Back}, {{0, 3.99f, 0}, Vec3::Down}})
    {
        SCOPED_TRACE(ToText(up));
        Room room;
        room.PutMan(point, up == Vec3::Back ? Vec3::Up : up == Vec3::Up ? Vec3::Forward : Vec3::Back, up);
        room.Seconds(2);
        const Vec3 chest = room.Chest();
        room.Press(rightShoulder);
        float reached[2];
        for (const int side : {0, 1}) {
            room.Stick({side ? 1.0f : -1.0f, 0});
            room.Seconds(1);
            reached[side] = room.RightHand().x;
        }
        EXPECT_GT(reached[1] - reached[0], 0.9f);
        EXPECT_LT(Distance(room.Chest(), chest), 0.6f) << "he walks, or falls";
    }
}

TEST(Hands, TurnWhatTheyHold)
{
    Room room;
    const Rigidbody* block = room.Put("small/block_red", {0.9f, 0.3f, 0.4f});
    ASSERT_TRUE(room.Grab("key: E", block));
    room.Press("key: E");
    room.Seconds(1);
    const Quat before = block->Rotation();
    room.Hold("key: C", 0.7f);
    room.Seconds(0.5f);
    EXPECT_NEAR(Angle(block->Rotation(), before), 85, 15);
}

TEST(Hands, DragFurniture)
{
    Room room;
    room.PutMan({0, 0.01f, 0}, Vec3::Left);
    const Rigidbody* armchair = room.Put("large/armchair", {0.3f, 0, 1.6f});
    ASSERT_TRUE(room.Grab(rightShoulder, armchair));
    const Vec3 before = room.At(armchair);
    room.Stick({-0.7f, -0.7f});
    room.Seconds(5);
    EXPECT_GT(Distance(room.At(armchair), before), 0.8f);
    EXPECT_LT(room.At(armchair).y, before.y + 0.3f);
}

TEST(Hands, WorkWithTheMouseAlone)
{
    Room room;
    const Rigidbody* apple = room.Put("small/apple", {1.1f, 0.2f, 0.5f});
    room.PointAt(room.RightHand());
    room.Press("mouse: 0");
    room.PointAt(room.At(apple));
    room.Seconds(1.5f);
    room.Press("mouse: 0", "up");
    ASSERT_TRUE(room.Hands().HasPicked(apple));

    const Vec3 goal{-2, 0, 1.5f};
    room.PointAt(goal);
    room.Hold("mouse: 0", 0.1f);
    room.Seconds(7);
    EXPECT_LT(Distance(room.Man().Position(), goal), 0.6f);
    EXPECT_TRUE(room.Hands().HasPicked(apple));

    room.PointAt(room.RightHand());
    room.Hold("mouse: 0", 0.1f);
    EXPECT_FALSE(room.Hands().HasPicked(apple));

    room.Seconds(1);
    room.PointAt(room.At(room.Man().Body()->headRigidbody));
    room.Hold("mouse: 0", 1.5f);
    EXPECT_TRUE(room.Man().IsExhausted());
    room.Seconds(1);
    room.PointAt(Vec3::Zero);
    room.Hold("mouse: 0", 0.1f);
    EXPECT_FALSE(room.Man().IsExhausted());
}

TEST(Feet, SendTheBallAcrossTheRoomAndBarelyMoveTheSofa)
{
    for (const Vec3 place : {Vec3{1.1f, 0.3f, -1}, {0, 0.3f, -1.7f}, {-1.2f, 0.3f, 0}}) {
        SCOPED_TRACE(ToText(place));
        Room room;
        const Rigidbody* ball = room.Put("middling/ball", place);
        room.Press("key: F");
        const float seconds = room.Until(
            [&] { return Distance(room.At(ball), place) > 2.2f || ball->Velocity().Length() > 4; }, 4);
        EXPECT_LT(seconds, 3);
    }
    Room room;
    const Rigidbody* sofa = room.Put("large/sofa", {0, 0, -2});
    const Vec3 before = room.At(sofa);
    room.Hold("key: F", 2);
    EXPECT_LT(Distance(room.At(sofa), before), 0.3f);
}

TEST(Sneeze, HurtsWhatLivesOnEverySideOnce)
{
    Room room;
    std::vector<game::Life*> moths;
    for (const Vec3 side : {Vec3::Forward, Vec3::Back, Vec3::Left, Vec3::Right}) {
        SceneObject* moth = SceneObject::Make("Moth");
        moth->Layer(2); // No ground for the puffs.
        moth->transform->Position(room.Man().Position() + side * 1.3f + Vec3::Up * 0.3f);
        moth->Add<SphereCollider>()->Radius(0.1f);
        moth->Add<Rigidbody>()->Kinematic(true);
        moths.push_back(moth->Add<game::Life>());
    }
    room.Hold("key: X", 1);
    room.Seconds(1.5f);
    for (game::Life* moth : moths)
        EXPECT_EQ(moth->HitPoints()->MaxValue() - moth->HitPoints()->Value(), 1);
}

TEST(Tiredness, HeNodsOffFallsFromTheCeilingAndGetsGoingAgain)
{
    Room room;
    room.PutMan({0, 3.99f, 0}, Vec3::Forward, Vec3::Down);
    room.Seconds(1);
    room.Hold("key: Z", 0.1f);
    room.Seconds(1);
    EXPECT_FALSE(room.Man().IsExhausted()) << "a tap is enough";
    room.Hold("key: Z", 0.8f);
    EXPECT_TRUE(room.Man().IsExhausted());
    const float seconds = room.Until([&] { return room.Chest().y < 0.5f; }, 4);
    EXPECT_LT(seconds, 2.5f);
    room.Seconds(2);
    EXPECT_TRUE(room.Man().IsExhausted());
    EXPECT_FALSE(room.Man().IsFainted());
    const Vec3 landed = room.Chest();
    room.Hold("key: D", 4);
    EXPECT_GT(room.Chest().x - landed.x, 1);
}

TEST(Tiredness, ALungeIsWorthItsWaitButTakesHisBreathOrHisWits)
{
    Room room;
    room.PutMan({-2.5f, 0.01f, 0}, Vec3::Right);
    room.Seconds(1);
    const Vec3 start = room.Chest();
    room.Hold(south, 0.9f);
    room.Seconds(1.1f);
    EXPECT_GT(room.Chest().x - start.x, 1.9f) << "crawling is as fast";

    int lunges = 1;
    for (; lunges < 10 && !room.Man().IsExhausted(); ++lunges) {
        room.Hold(south, 0.4f);
        room.Seconds(0.7f);
    }
    EXPECT_LT(lunges, 8);

    room.Seconds(5);
    room.Hold(south, 5);
    ASSERT_TRUE(room.Man().IsFainted());
    room.Seconds(1.5f);
    for (int shove = 0; shove < 2; ++shove)
        room.Hold("key: W", 0.1f);
    EXPECT_TRUE(room.Man().Controllable());
}

TEST(Teleporter, FindsRoomForHimBesideWhatIsInTheWay)
{
    Room room;
    room.Man().Teleporter()->TeleportTo({2, 0, 1}, {});
    room.Seconds(1);
    EXPECT_LT(Distance(room.Man().Position(), {2, 0, 1}), 0.3f);
    room.Man().Teleporter()->TeleportTo({-3.9f, 0, 1}, {});
    room.Seconds(1);
    for (const Rigidbody* bone : room.Man().Body()->ChildRigidbodies())
        EXPECT_TRUE(room.IsInTheRoom(room.At(bone))) << bone->Name();
}
