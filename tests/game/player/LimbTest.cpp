/*
 * Follows a hand from the player's input to the thing it reaches for. The first tests press a
 * stick and a button under a slanted camera and watch where the hand's target goes and how
 * strongly it attracts. The later ones feed LimbReach a swaying hand frame by frame, and ask
 * TopFinder whether a surface hit by a ray counts as a top of its own. The scene of the hand is
 * shared by all but the last.
 */
#include "framework/input/Vinput.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "tests/game/FramesOf.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

// A hand of the player on the floor, seen from above at a slant.
constexpr const char* hand = R"(
- {name: camera, tag: Main Camera, position: [0, 5, -5], rotation: [45, 0, 0], components: [Camera]}
- {name: floor, position: [0, -0.5, 0], components: [BoxCollider: {size: [9, 1, 9]}]}
- name: man
  tag: Player
  components: [Player: {inputs: [$steering]}]
  children:
  - name: hand
    id: hand
    position: [0, 0.15, 0]
    components: [Rigidbody: {kinematic: true}]
  - name: steering
    id: steering
    position: [0, 0.15, 0]
    components:
    - RigidbodyAttractor: {targetRigidbody: $hand/Rigidbody}
    - GroundDetectorByRayCast
    - RigidbodyAttractToDir: {groundDetector: $steering/GroundDetectorByRayCast}
    - BoolBehaviour
    - PlayerRigidbodyAttractToDirInput: {attractToDir: $steering/RigidbodyAttractToDir, hasInput: $steering/BoolBehaviour}
)";

// Sets the button and both axes again before each frame, so the input holds for the whole stretch.
void Press(TestGame& game, Vec2 stick, bool button, int frames = 1)
{
    for (int i = 0; i < frames; ++i) {
        Vinput::SetButton("Pick", button);
        Vinput::SetAxis("Horizontal", stick.x);
        Vinput::SetAxis("Vertical", stick.y);
        game.Frames();
    }
}

}

TEST(RigidbodyAttractToDir, LeadsTheHandAheadAndHoldsItThere)
{
    TestGame game(hand, FramesOf(0.1));
    auto* toDir = game.Get<RigidbodyAttractToDir>("steering");
    const Transform* target = toDir->transform;
    Press(game, {0, 1}, false, 3);
    // The stick alone moves nothing, since the attractor's strength stays 0 until the button is
    // down.
    EXPECT_EQ(toDir->Attractor()->strengthScale.Value(), 0) << "without the button the hand is free";

    Press(game, {0, 1}, true);
    EXPECT_EQ(toDir->Attractor()->strengthScale.Value(), 1);
    // The camera has no yaw, so pushing the stick up leads along +z. One frame of 0.1 seconds puts
    // the target about 0.11 ahead of the hand.
    EXPECT_NEAR(target->Position().z, 0.11f, 0.01f);
    EXPECT_NEAR(target->Position().x, 0, 0.01f);
    Press(game, {0, 1}, true, 10);
    const Vec3 held = target->Position();
    EXPECT_GT(held.z, 0.15f);
    EXPECT_NEAR(held.y, 0.15f, 0.05f);

    Press(game, {}, true, 3);
    // With the stick let go but the button down, the target stays exactly where it was.
    EXPECT_EQ(target->Position(), held);
    Press(game, {1, 0}, true);
    EXPECT_NEAR(target->Position().x, 0.11f, 0.02f) << "it starts near the hand on the new side";
    Press(game, {}, false, 2);
    // Letting go of the button as well brings the target back to the hand, ready for the next
    // press.
    EXPECT_EQ(target->Position(), game.Find("hand")->transform->Position());
}

TEST(RigidbodyAttractToDir, MapsTheScreenOntoTheSurfaceOrLeavesIt)
{
    TestGame game(hand);
    const RigidbodyAttractToDir::ScreenDirGroundMapper mapper;
    struct Case
    {
        const char* name;
        Vec2 input;
        Vec3 groundUp, direction;
    };
    // The camera looks down by 45 degrees, so its own up is (0, 0.707, 0.707). Without a ground
    // the stick's direction stays in the plane of the screen and comes out as just that.
    const float half = std::sqrt(0.5f);
    // An input of half strength still gives a direction of length 1. To the right of a wall on the
    // left there is only air, so that direction is kept rather than bent onto the wall.
    for (const Case& screen : {Case{"floor, away", {0, 1}, Vec3::Up, Vec3::Forward},
             Case{"floor, right", {0.5f, 0}, Vec3::Up, Vec3::Right},
             Case{"wall ahead, up", {0, 1}, Vec3::Back, Vec3::Up},
             Case{"ceiling from below, up", {0, 1}, Vec3::Down, Vec3::Forward},
             Case{"wall at the left, right is off it", {1, 0}, Vec3::Right, Vec3::Right},
             Case{"no ground", {0, 1}, Vec3::Zero, {0, half, half}}})
        EXPECT_LT(Distance(mapper.GetWorldDir(screen.input, {}, screen.groundUp), screen.direction), 0.02f)
            << screen.name;
}

// Caught at the edge of a counter, it used to go on until he gave up the mug in the sink.
TEST(LimbReach, HasHimCrawlNearerIfHisHandSwaysBeforeTheThingButNotAfterWhatRolls)
{
    for (const bool rolls : {false, true}) {
        TestGame game(std::string(hand) + R"(
- {name: mug, position: [0, 0.15, 0.6], components: [GameEntity, BoxCollider: {size: [0.2, 0.2, 0.2]}]}
)");
        GameEntity* mug = game.Get<GameEntity>("mug");
        const LimbDetour detour;
        LimbReach reach;
        reach.Forget();
        // The lambda keeps its own frame count, hence mutable, and the count runs on through both
        // loops. The hand swings by 0.08 around z = 0 while the near side of the resting mug is at
        // 0.5, so the gap goes back and forth between 0.42 and 0.58 without closing.
        auto sways = [&, frame = 0]() mutable {
            // Moves the mug 1 cm further each frame, 0.9 m over the first loop.
            if (rolls)
                mug->transform->Position(mug->transform->Position() + Vec3::Forward * 0.01f);
            const Vec3 place{0, 0.15f, 0.08f * std::sin(static_cast<float>(frame++) * 0.2f)};
            const Vec3 side = mug->transform->Position() + Vec3::Back * 0.1f;
            const SenseGameEntity::DistanceInfo goal{mug, {}, (side - place).LengthSquared(), place, side};
            reach.Update(
                {*game.Get<Player>("man"), place, 2, 0, detour}, {.thing = &goal, .isLeftToHim = true});
            game.Frames();
        };
        for (int frame = 0; frame < 90; ++frame)
            sways();
        // A gap that doesn't close marks the resting mug as out of reach, but a mug that rolls
        // away isn't held against the hand.
        EXPECT_EQ(reach.OutOfReach(), rolls ? nullptr : mug);
        // Stops as soon as the mug no longer counts as too far, and after 120 frames at the latest
        // so that a failure can't hang the test.
        for (int frame = 0; frame < 120 && reach.TooFar(); ++frame)
            sways();
        EXPECT_EQ(reach.TooFar(), nullptr) << "crawling hasn't helped, and the mug lies at his hand";
    }
}

// Along the floor his hand would bring things only as far as the hearth's edge.
TEST(TopFinder, WhoMeansTheHearthMeansNotTheFloorButWhoMeansTheRugDoes)
{
    TestGame game(R"(
- {name: hearth, position: [2, 0.09, 0], components: [GameEntity, BoxCollider: {size: [1, 0.18, 1]}]}
- {name: rug, position: [4, 0.02, 0], components: [GameEntity, BoxCollider: {size: [1, 0.04, 1]}]}
)");
    // The ray falls from a height of 1 onto the thing's top: 0.18 for the hearth, which counts,
    // and 0.04 for the rug, which doesn't.
    const auto topAt = [](float x) { return TopFinder::At(Physics::Raycast({x, 1, 0}, Vec3::Down)); };
    EXPECT_TRUE(topAt(2));
    EXPECT_FALSE(topAt(4));
}
