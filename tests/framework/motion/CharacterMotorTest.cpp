/*
 * Puts a character into small scenes built from text, lets frames pass and compares where he is,
 * how fast he goes and what he reports with worked-out numbers. CapsuleGame joins a ground,
 * further objects and the modules under test into one scene and lets him settle before the test
 * body starts. The tests then steer him through Walk, through a module's own methods or by moving
 * the things around him. A frame counts as a sixtieth of a second, and the expected distances and
 * times rest on that.
 */
#include "engine/core/Send.h"
#include "framework/motion/characters/CharacterMotorJumper.h"
#include "framework/motion/characters/CharacterMotorPushForce.h"
#include "tests/support/AssetGame.h"

namespace framework {
namespace {

// The box is one metre thick with its centre at -0.5, so its top runs through the object's origin
// and stays there at any tilt. Text given as more lands inside the braces before the components
// and must end in a comma, as "tag: Pushable," does.
std::string Slope(float degrees, const std::string& more = "")
{
    return Strings::Format("- {{name: ground, rotation: [{0}, 0, 0], {1} components: [BoxCollider: {{centre: "
                           "[0, -0.5, 0], size: [60, 1, 60]}}]}}\n",
        degrees, more);
}

class PushedDoor : public Component
{
public:
    Vec3 force;

    // Found by its name, which is why DESCRIBE lists it. A door that is never pushed keeps the
    // zero force that the test compares with.
    void OnPushByCharacterMotor(const CharacterMotorPushMessageBroadcaster::PushInfo& push)
    {
        force = push.force;
    }

    DESCRIBE(PushedDoor, Component, (), (OnPushByCharacterMotor))
};

/// A character two metres tall who has come down on the ground at the origin. A slope falls along Z.
struct CapsuleGame
{
    AssetGame game;
    // Must stay declared after game: members are set up in this order, and the reference is looked
    // up in the scene that game has just started.
    EnhancedCharacterController& character;

    // The modules go unquoted into the component list, so one string can hold several, with their
    // settings. Steeper ground needs a greater height, or he would start inside it: with a rounded
    // end of radius 0.5 his centre stands 0.5 + 0.5 / cos(50°) = 1.28 above a slope of 50 degrees,
    // hence 1.35 there.
    CapsuleGame(const std::string& modules, const std::string& objects = Slope(0), float height = 1.05f)
        : game({{"resources/Char Motor/Rigid Infos/Pushable", "$type: CharMotorRigidInfo\n"},
                   {"resources/input_map", "$type: InputMap\n"}},
              objects +
                  Strings::Format("- {{name: hero, position: [0, {0}, 0], components: [CapsuleController: "
                                  "{{slopeLimit: 70}}, EnhancedCharacterController, {1}]}}\n",
                      height, modules)),
          character(*TestGame::Get<EnhancedCharacterController>("hero"))
    {
        game.Frames(20);
    }

    Vec3 Place() const { return character.transform->Position(); }
    // Needs a CharacterMotorForwardWalker among the modules, since the lookup is not checked. The
    // direction is given anew before each frame, and each runs after it, so it sees the result of
    // that frame. The strength is still 1 on return.
    void Walk(
        Vec3 direction, int frames, const std::function<void()>& each = [] {})
    {
        CharacterMotorForwardWalker& walker = *character.Get<CharacterMotorForwardWalker>();
        for (walker.ForwardStrength(1); frames-- > 0; each()) {
            walker.TargetForward(direction);
            game.Frames();
        }
    }
};

TEST(EnhancedCharacterController, TellsOfGroundsInOrderAndKeepsAllThroughAPause)
{
    // The two boxes meet at z = 1 with their tops level, so he can step from a to b without
    // falling. Box b ends at z = 3.
    CapsuleGame play("CharacterMotorForwardWalker",
        "- {name: a, position: [0, -0.5, 0], components: [BoxCollider: {size: [2, 1, 2]}]}\n"
        "- {name: b, position: [0, -0.5, 2], components: [BoxCollider: {size: [2, 1, 2]}]}\n");
    EnhancedCharacterController& hero = play.character;
    std::string heard;
    std::vector<EventToken> ears;
    // The listeners are added after he has settled, so the first landing is not heard. The lambdas
    // copy their pair, because the list is gone after the loop.
    for (const auto& ear : {std::pair{&hero.Grounded, "lands"}, {&hero.Floated, "floats"},
             {&hero.GroundEntered, "+"}, {&hero.GroundExited, "-"}})
        ears.push_back(ear.first->Add([&heard, ear](EnhancedCharacterController*, Collider* ground) {
            heard += ear.second + ground->Name() + " ";
        }));
    hero.TeleportTo({0, 1.3f, 0});
    play.game.Frames(30);
    play.Walk(Vec3::Forward, 12);
    const Vec3 velocity = hero.Velocity();
    // With no game time passing, the velocity must stay as it was and no ground may be reported as
    // lost or found.
    Time::Scale(0);
    play.game.Frames(3);
    EXPECT_EQ(hero.Velocity(), velocity);
    Time::Scale(1);
    play.Walk(Vec3::Forward, 60);
    // The teleport lifts him off a and he lands on it again; then he crosses to b, which gives no
    // "floats" or "lands", and walks off its far end. A ground's exit comes before "floats", and
    // its entry before "lands".
    EXPECT_EQ(heard, "-a floatsa +a landsa -a +b -b floatsb ");
}

TEST(CharacterMotorForwardWalker, BrakesToTurnRoundAndSlidesAlongWalls)
{
    CapsuleGame play("CharacterMotorForwardWalker",
        Slope(0) + "- {name: wall, position: [3, 1, 0], components: [BoxCollider: {size: [1, 4, 60]}]}\n");
    play.Walk(Vec3::Forward, 30);
    EXPECT_NEAR(play.character.Velocity().z, 5, 0.01f);
    // Two frames are enough to stop him but not to get him going the other way, so he brakes
    // before he turns.
    play.Walk(Vec3::Back, 2);
    EXPECT_LT(play.character.Velocity().Length(), 0.01f);
    play.Walk(Vec3::Back, 30);
    EXPECT_NEAR(play.character.Velocity().z, -5, 0.01f);
    EXPECT_LT(Angle(play.character.transform->Forward(), Vec3::Back), 0.1f);
    play.Walk({1, 0, -1}, 90);
    // The wall's near face is at 3 - 0.5 = 2.5. His radius of 0.5 and a gap of 0.02 leave his
    // centre at 1.98, while the part of his walk along the wall goes on.
    EXPECT_NEAR(play.Place().x, 1.98f, 0.02f);
    EXPECT_LT(play.character.Velocity().z, -0.5f);
}

TEST(CharacterMotorJumper, ReachesTheHeightThatTheButtonAsksFor)
{
    for (const auto& [isHeld, height] : {std::pair{true, 2.4f}, {false, 1.2f}}) {
        CapsuleGame play("CharacterMotorJumper");
        CharacterMotorJumper& jumper = *play.character.Get<CharacterMotorJumper>();
        const float start = play.Place().y;
        jumper.Jump();
        // Set before a frame has passed, so the whole rise is made with the button in this state.
        jumper.IsHoldingJump(isHeld);
        std::string why;
        EXPECT_FALSE(jumper.CanJump(why));
        EXPECT_EQ(why, "Is Jumping");
        float peak = 0;
        for (int i = 0; i < 120; ++i, play.game.Frames())
            peak = std::max(peak, play.Place().y - start);
        EXPECT_NEAR(peak, height, 0.07f);
        EXPECT_TRUE(jumper.CanJump());

        // In the air without having jumped, he may still jump after 6 frames (0.1 s) but no longer
        // after 12 (0.2 s).
        play.character.TeleportTo({0, 20, 0});
        play.game.Frames(6);
        EXPECT_TRUE(jumper.CanJump());
        play.game.Frames(6);
        EXPECT_FALSE(jumper.CanJump());
    }
}

TEST(CharacterMotorSlopes, HeSlidesDownSteepOnesAndClingsToGentleOnes)
{
    for (const auto& [slope, slides] : {std::pair{30.0f, false}, {50.0f, true}}) {
        CapsuleGame play("CharacterMotorSlopeSlider", Slope(slope), 1.35f);
        // Two seconds let a slide reach its steady speed before the next second is measured.
        play.game.Frames(120);
        const Vec3 before = play.Place();
        play.game.Frames(60);
        const float way = Distance(before, play.Place());
        EXPECT_TRUE(slides ? way > 2.5f && way < 3.6f : way < 0.3f) << slope << ": " << way;
    }
    for (const bool isClamped : {true, false}) {
        CapsuleGame play(
            std::string("CharacterMotorForwardWalker") + (isClamped ? ", CharacterMotorGroundClamp" : ""),
            Slope(30), 1.15f);
        int inTheAir = 0;
        play.Walk(Vec3::Forward, 90, [&] { inTheAir += !play.character.IsGrounded(); });
        // Checks both ways: with the clamp he never leaves the ground, and without it he must lose
        // it at least once, or the scene would prove nothing.
        EXPECT_EQ(inTheAir == 0, isClamped) << inTheAir;
    }
}

TEST(CharacterMotorDepenetration, WhatMovesIntoHimPutsHimAside)
{
    for (const char* module : {"CharacterMotorPushByColliders", "CharacterMotorRigidbodySafePositioner",
             "CharacterMotorPushByColliders, CharacterMotorRigidbodySafePositioner"})
    {
        CapsuleGame play(module,
            Slope(0) +
                "- {name: wall, position: [0, 1.5, 1.2], components: [Rigidbody: {kinematic: true}, "
                "BoxCollider: {size: [4, 2.8, 1]}]}\n");
        Rigidbody& wall = *play.game.Get<Rigidbody>("wall");
        // The wall creeps from z = 1.2 to 0, which takes its near face from 0.7 to -0.5. With his
        // radius of 0.5 he must end near z = -1.
        for (int i = 1; i <= 120; ++i, play.game.Frames())
            wall.MovePosition({0, 1.5f, 1.2f - 0.01f * float(i)});
        EXPECT_LT(Distance(play.Place(), {0, 1.02f, -1}), 0.08f) << module << ToText(play.Place());
    }
}

TEST(CharacterMotorPushForce, MovesOnlyWhatHasARigidInfo)
{
    for (const char* tag : {"Pushable", "Untagged"}) {
        CapsuleGame play("CharacterMotorForwardWalker, CharacterMotorPushForce",
            Slope(0) +
                Strings::Format(
                    "- {{name: crate, tag: {0}, position: [0, 0.75, 2.1], components: [Rigidbody, "
                    "BoxCollider: {{size: [3, 1.5, 3]}}]}}\n",
                    tag));
        play.Walk(Vec3::Forward, 120);
        // CapsuleGame makes a rigid info for Pushable alone. The crate starts at 2.1, so passing
        // 2.5 means a real shove; the std::string makes this compare the text, not the pointers.
        EXPECT_EQ(play.game.Find("crate")->transform->Position().z > 2.5f, tag == std::string("Pushable"))
            << play.Place().z;
    }
}

TEST(CharacterMotorPushMessageBroadcaster, TellsOnlyBodiesWithItsTags)
{
    for (const std::string tag : {"Pushable", "Untagged"}) {
        CapsuleGame play("CharacterMotorForwardWalker, CharacterMotorPushMessageBroadcaster",
            Slope(0) + "- {name: door, tag: " + tag +
                ", position: [0, 1, 2], components: [Rigidbody: {kinematic: true}, BoxCollider: {size: [3, "
                "2, 1]}, PushedDoor]}\n");
        play.Walk(Vec3::Forward, 60);
        EXPECT_EQ(TestGame::Get<PushedDoor>("door")->force, tag == "Pushable" ? Vec3::Forward : Vec3::Zero);
    }
}

TEST(CharacterMotorAccelerator, AKnockCarriesHimUntilTheGroundHasWornItOff)
{
    CapsuleGame play("CharacterMotorAccelerator: {drag: 0, groundFrictionAcceleration: 2}");
    // An acceleration of 120 for one frame gives 120 / 60 = 2 metres a second. Friction of 2 wears
    // that off in one second, over 2 * 2 / (2 * 2) = 1 metre.
    Send(play.character.object, "ApplyAcceleration", Vec3::Right * 120);
    play.game.Frames(90);
    EXPECT_NEAR(play.Place().x, 1, 0.05f);
    EXPECT_LT(play.character.Velocity().Length(), 0.01f);
}

TEST(CharacterMotorApplyMoveLayerSwapper, HeIsOnAnotherLayerBetweenMovesAndStillStands)
{
    CapsuleGame play("CharacterMotorApplyMoveLayerSwapper: {notApplyMoveLayer: 2}");
    EXPECT_EQ(play.character.object->Layer(), 2);
    EXPECT_TRUE(play.character.IsGrounded());
}

TEST(CharacterMotorForwardWalker, KnowsHowLongItsLastTurnTook)
{
    CapsuleGame play("CharacterMotorForwardWalker");
    const auto& turning = play.character.Get<CharacterMotorForwardWalker>()->FaceTurningInfo();
    int frames = 0;
    // The turn is timed from outside by counting the frames in which it is under way; 60 frames
    // leave room for it to end.
    play.Walk(Vec3::Right, 60, [&] { frames += turning.IsTurning(); });
    EXPECT_GT(frames, 1);
    EXPECT_NEAR(turning.LastTurnTime(), float(frames) / 60, 0.001f);
}

TEST(CharacterMotorMovingPlatformer, CarriesTurnsAndThrows)
{
    CapsuleGame play("CharacterMotorMovingPlatformer, CharacterMotorJumper", Slope(0, "tag: Pushable,"));
    Transform& platform = *play.game.Find("ground")->transform;
    for (int i = 1; i <= 60; ++i, play.game.Frames())
        platform.PositionAndRotation({float(i) / 30, float(i) / 60, 0}, Quat::Euler(0, float(i), 0));
    // He stands on the pivot, so the turn does not shift him: he is carried to x = 2 and up by 1
    // from his resting height of 1.02.
    EXPECT_LT(Distance(play.Place(), {2, 2.02f, 0}), 0.03f);
    EXPECT_NEAR(Angle(play.character.Forward(), Vec3::Forward), 60, 1);

    play.character.Get<CharacterMotorJumper>()->Jump();
    // One more step keeps the platform moving at 1/30 a frame, or 2 metres a second, as he takes
    // off. Half a second in the air then carries him from x = 2 to 3.
    platform.Position(platform.Position() + Vec3::Right / 30);
    play.game.Frames(30);
    EXPECT_NEAR(play.Place().x, 3, 0.1f);
}

}
}
