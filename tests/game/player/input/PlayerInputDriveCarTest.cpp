/*
 * Steers a crawling man by stick, keys and mouse, and checks where he goes, how fast, and how
 * often his dash starts anew. The tests set the axes or a target, let frames pass and then read
 * the walker and the dash. The input turns a push into charge, brake and direction, and the dash
 * holds its speed until it is braked. The count of starts tells a dash that went on from one that
 * ended and began again.
 */
#include "game/player/input/PlayerInputDriveCar.h"
#include "engine/rendering/Camera.h"
#include "framework/input/Vinput.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/Player.h"
#include "game/player/input/MouseInputStates.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// The man's walker on a wide floor, seen from the near side.
class PlayerInputDriveCarTest : public testing::Test
{
protected:
    PlayerInputDriveCarTest() { game.Frames(5); }
    void Stick(Vec2 direction)
    {
        Vinput::SetAxis("Horizontal", direction.x, true);
        Vinput::SetAxis("Vertical", direction.y, true);
    }
    Vec3 Place() const { return walker->transform->Position(); }
    Vec3 Ahead() const { return walker->transform->Forward(); }
    void Seconds(float seconds) { game.Frames(RoundToInt(seconds * 60)); }

    // The camera stands at z = -12 and looks along z, so up on the stick is +z and right is +x.
    // The input method is fixed to Joystick here; the tests of keys and mouse change it. With
    // freezeAtPhaseStop the dash lasts as long as the stick is held.
    TestGame game{R"(
- {name: floor, position: [0, -0.5, 0], components: [{BoxCollider: {size: [100, 1, 100]}}]}
- {name: eye, tag: Main Camera, position: [0, 3, -12], rotation: [15, 0, 0], components: [Camera]}
- {name: input method, components: [{InputMethodDetector: {overrideInputMethod: Joystick}}]}
- name: man
  id: man
  tag: Player
  components: [Player]
  children:
  - name: walker
    id: walker
    position: [0, 0.01, 0]
    components: [RayCrawler, StickyWalker, StickyWalkerScreenDirTurner]
    children: [{name: skull, id: skull, components: [{Rigidbody: {kinematic: true}}]}]
  - {name: body, components: [{PlayerBody: {headRigidbody: $skull/Rigidbody}}]}
  - name: dash
    id: dash
    components:
    - PlayerActionDash:
        chargeTime: 1
        freezeAtPhaseStop: true
        phaseStart: {speedStrengthTweener: {from: 0, to: 1}}
  - name: head
    id: head
    components: [PlayerFocusStrength]
  - name: input
    components:
    - PlayerInputDriveCar:
        player: $man/Player
        walker: $walker/StickyWalker
        screenDirTurner: $walker/StickyWalkerScreenDirTurner
        focusStrengthUpdater: {focusStrength: $head/PlayerFocusStrength}
)"};
    StickyWalker* walker = game.Get<StickyWalker>("walker");
    PlayerActionDash* dash = game.Get<PlayerActionDash>("dash");
    int starts = 0;
    // Declared after dash and starts, as it needs the one and counts in the other.
    EventToken token = dash->Started.Add([this](PlayerAction*, float) { ++starts; });
};

}

TEST_F(PlayerInputDriveCarTest, TheFartherTheStickTheFasterHeCrawls)
{
    struct Case
    {
        float push, speed;
    };
    // The pushes go up and down, to show that he also slows without a new start. Speed grows
    // little at first: a push of 0.6 adds 0.048 to the least speed of 0.4, and the rest of the way
    // adds 0.252.
    for (const Case& c : {Case{0.1f, 0.4f}, Case{0.6f, 0.448f}, Case{0.3f, 0.404f}, Case{1, 0.7f}}) {
        Stick({0, c.push});
        // He gets 1.5 s to settle at the new speed before it is measured over 4 s.
        Seconds(1.5f);
        const float start = Place().z;
        Seconds(4);
        EXPECT_NEAR((Place().z - start) / 4, c.speed, 0.01f) << c.push;
    }
    EXPECT_NEAR(Place().x, 0, 0.01f);
    EXPECT_EQ(starts, 1) << "he never sets off anew";

    // A short rest brakes him, but a push within the 0.8 s of slowing down takes the same dash up
    // again.
    Stick({});
    Seconds(0.2f);
    EXPECT_TRUE(dash->BrakeInput());
    Stick({0, 1});
    Seconds(0.2f);
    EXPECT_FALSE(dash->BrakeInput());
    EXPECT_EQ(starts, 1);
    Stick({});
    Seconds(1);
    EXPECT_FALSE(dash->IsDoingAction());
    EXPECT_EQ(walker->LocalVelocity().z, 0);
}

TEST_F(PlayerInputDriveCarTest, ReversingHeComesToRestAndDragsHimselfRound)
{
    Stick({0, 1});
    Seconds(3);
    const Vec3 start = Place();
    // A thumb takes the stick through the middle.
    Stick({});
    // The stick rests for just two frames on its way through the middle, far too short for him to
    // stop by then.
    game.Frames(2);
    Stick({0, -1});
    Seconds(0.7f);
    EXPECT_EQ(dash->CurrentMoveSpeed(), 0) << "he lies and turns";
    // More than 0.5 sideways means he has turned over 30 degrees from +z while lying still.
    EXPECT_GT(Ahead().x, 0.5f);
    Seconds(2.3f);
    EXPECT_LT(Ahead().z, -0.999f);
    EXPECT_GT(dash->CurrentMoveSpeed(), 0.6f);
    EXPECT_LT(std::abs(Place().x - start.x), 0.5f) << "that is no bend of a car";
    // The old dash came to its end and a second one set off, instead of one dash that bends round.
    EXPECT_EQ(starts, 2);
}

TEST_F(PlayerInputDriveCarTest, KeysMayDriveHimLikeACar)
{
    game.Get<InputMethodDetector>("input method")->SetOverrideInputMethod(InputMethod::Keyboard);
    Stick({0, -1});
    Seconds(1);
    EXPECT_EQ(starts, 0) << "there is no way back";
    Stick({1, 0});
    Seconds(1);
    EXPECT_EQ(starts, 0);
    // A side key alone turns him on the spot, about 30 degrees in a second, since sin 30 is 0.5.
    EXPECT_NEAR(Ahead().x, 0.5f, 0.03f);
    Stick({0, 1});
    Seconds(3);
    // Up now means where he faces, not up the screen, so he also moves along x.
    EXPECT_GT(Place().x, 0.5f);
}

TEST_F(PlayerInputDriveCarTest, GoesWhereTheMouseSentHim)
{
    game.Get<InputMethodDetector>("input method")->SetOverrideInputMethod(InputMethod::KeyboardMouse);
    auto* input = game.Get<PlayerInputDriveCar>("input");
    const Vec3 target{2, 0, 1};
    input->SetMouseTargetPosition(target);
    // The input drops its target on arrival; 600 frames, or ten seconds, keep a walker that never
    // arrives from hanging the test.
    for (int i = 0; i < 600 && input->MouseTargetPositionEnabled(); ++i)
        game.Frames();
    EXPECT_LT(Distance(Place(), target), 0.25f);
    Seconds(2);
    EXPECT_FALSE(dash->IsDoingAction());

    const auto forward = [&](Vec3 to) {
        return input->dirByMouseCalculator.CalculateTargetForwardInput({}, to, Vec3::Up);
    };
    // Height is left out, and the 0.1 that remains on the ground is too near to give a direction.
    // A target 3 away gives a direction of length 1.
    EXPECT_EQ(forward({0.1f, 1, 0}), Vec3::Zero) << "right above him is nowhere";
    EXPECT_EQ(forward({3, 0, 0}), Vec3::Right);
}

TEST_F(PlayerInputDriveCarTest, GoesIntoARingThatIsAMereMark)
{
    const Vec3 place{2, 0, 1};
    SceneObject* mark = SceneObject::Make("mark");
    mark->transform->Position(place);
    mark->Add<MissionPlaceObjectDestination>();
    MoveInput tap;
    tap.playerInput = game.Get<PlayerInputDriveCar>("input");
    // Both points lie on the bare floor at y = 0, so the mark alone makes the difference.
    EXPECT_FALSE(tap.GoInto(Camera::Main()->WorldToScreen(-place).XY()));
    EXPECT_TRUE(tap.GoInto(Camera::Main()->WorldToScreen(place).XY()));
}
