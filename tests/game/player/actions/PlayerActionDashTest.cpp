/*
 * Puts a dash through its phases in a small physics scene and checks speed, way and turning
 * against worked numbers. The helper Dash starts one at a chosen strength without waiting for the
 * charge, lets time pass and measures the way along z. The input object starts inactive, so the
 * dash does just what a test calls; the two button tests switch on or add an input.
 */
#include "framework/input/Vinput.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/actions/PlayerActionDashInput.h"
#include "tests/game/FramesOf.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// The man's walker on a wide floor, one picture for each physics step.
class PlayerActionDashTest : public testing::Test
{
protected:
    PlayerActionDashTest() { game.Frames(5); }

    /// How far he comes within some seconds of a dash of that strength.
    float Dash(float charge, float seconds)
    {
        const float start = walker->transform->Position().z;
        dash->ChargeStart();
        dash->ChargeProgress(charge);
        dash->Action();
        Seconds(seconds);
        return walker->transform->Position().z - start;
    }
    // Fifty frames make a second, to match the 0.02 s of FramesOf: 0.16 s are 8 frames.
    void Seconds(float seconds) { game.Frames(RoundToInt(seconds * 50)); }

    TestGame game{R"(
- {name: floor, position: [0, -0.5, 0], components: [{BoxCollider: {size: [100, 1, 100]}}]}
- name: man
  tag: Player
  components: [{Player: {inputs: [$input]}}]
  children:
  - {name: walker, position: [0, 0.01, 0], components: [RayCrawler, StickyWalker]}
  - {name: input, id: input, active: false, components: [{PlayerActionDashInput: {dash: $dash/PlayerActionDash}}]}
  - name: dash
    id: dash
    components: [{PlayerActionDash: {chargeTime: 1, phaseStart: {speedStrengthTweener: {from: 0, to: 1}}}}]
)",
        FramesOf(0.02)};
    // Both pointers are looked up in the scene, so they must be declared after game, which is
    // built first.
    StickyWalker* walker = game.Get<StickyWalker>("walker");
    PlayerActionDash* dash = game.Get<PlayerActionDash>("dash");
};

}

TEST_F(PlayerActionDashTest, GathersWayHoldsItAndComesToRest)
{
    struct Moment
    {
        float seconds, phase, speed, turning;
    };
    Dash(1, 0);
    float now = 0;
    // Speed gathers for 0.8 s, holds for 2.4 s and fades for 0.8 s. The whole part of the phase is
    // the stage, the fraction its progress: at 2 s it is 2 + (2 - 0.8) / 2.4 = 2.5.
    for (const Moment& m : {Moment{0.4f, 1.5f, 0.35f, 3.75f}, Moment{0.8f, 2, 0.7f, 3.75f},
             Moment{2, 2.5f, 0.7f, 3.75f}, Moment{3.6f, 3.5f, 0.45f, 3.75f}, Moment{4.04f, 0, 0, 1}})
    {
        // Runs just the time since the moment before, such as 2 - 0.8 = 1.2 s.
        Seconds(m.seconds - std::exchange(now, m.seconds));
        EXPECT_NEAR(dash->CurrentPhase(), m.phase, 0.04f) << m.seconds;
        EXPECT_NEAR(dash->CurrentMoveSpeed(), m.speed, 0.02f) << m.seconds;
        EXPECT_NEAR(walker->turnSpeedScaler.Value(), m.turning, 0.01f) << m.seconds;
    }
    EXPECT_FALSE(dash->IsDoingAction());
}

TEST_F(PlayerActionDashTest, GoesTheSameWayEachTime)
{
    const float far = Dash(1, 5);
    // The even rise over 0.8 s counts as 0.4 s at full speed: 0.7 * 2.8 + 0.45 * 0.8 = 2.32.
    EXPECT_NEAR(far, 0.7f * (0.4f + 2.4f) + 0.45f * 0.8f, 0.02f);
    EXPECT_NEAR(Dash(1, 5), far, 1e-4f);
    dash->ActionMinChargeTime(0);
    EXPECT_NEAR(Dash(0, 1), 0.4f * (0.05f + 0.3f) + 0.3f * 0.1f, 0.02f) << "the weakest takes half a second";
}

TEST_F(PlayerActionDashTest, CrawlsOnUntilHeBrakes)
{
    // A plain dash is over after 4 s; this one still holds its speed after 8, until the brake lets
    // the last 0.8 s run.
    dash->freezeAtPhaseStop = true;
    Dash(1, 8);
    EXPECT_TRUE(dash->IsDoingAction());
    EXPECT_NEAR(dash->CurrentMoveSpeed(), 0.7f, 0.001f);
    dash->BrakeInput(true);
    Seconds(0.9f);
    EXPECT_FALSE(dash->IsDoingAction());
    EXPECT_EQ(dash->CurrentMoveSpeed(), 0);
}

TEST_F(PlayerActionDashTest, ComesToRestSoftlyWhenStopped)
{
    Dash(1, 2);
    dash->StopAtion();
    // The action ends at once, while the speed fades over the next second.
    EXPECT_FALSE(dash->IsDoingAction());
    Seconds(0.5f);
    EXPECT_NEAR(dash->CurrentMoveSpeed(), 0.45f, 0.02f);
    Seconds(0.6f);
    EXPECT_EQ(dash->CurrentMoveSpeed(), 0);
    EXPECT_NEAR(walker->LocalVelocity().z, 0, 0.001f);
}

TEST_F(PlayerActionDashTest, AHitGivesNewStrength)
{
    float gained = 0;
    const auto token = dash->Recharged.Add([&](PlayerActionDash*, float energy) { gained += energy; });
    dash->RechargeDash();
    EXPECT_EQ(gained, 0) << "nothing goes on";
    Dash(1, 3);
    dash->RechargeDash();
    EXPECT_NEAR(dash->Progress(), 0.25f, 0.01f);
    dash->RechargeDash();
    EXPECT_NEAR(dash->Progress(), 0.2f, 0.01f) << "it never winds back further";
    EXPECT_NEAR(gained, 0.4f, 0.001f);
}

TEST_F(PlayerActionDashTest, AShortTapIsEnough)
{
    game.Find("input")->Active(true);
    Vinput::SetButton("Dash", true);
    Seconds(0.1f);
    Vinput::SetButton("Dash", false);
    // The button has been up since 0.1 s, yet at 0.26 s the charge still goes on; a tap is drawn
    // out to about 0.3 s.
    Seconds(0.16f);
    EXPECT_TRUE(dash->IsCharging());
    Seconds(0.1f);
    EXPECT_TRUE(dash->IsDoingAction());
    EXPECT_NEAR(dash->ChargeTimeElapsed(), 0.3f, 0.03f);

    walker->SidewardStrength(0.5f);
    game.Frames(2);
    EXPECT_FALSE(dash->IsDoingAction()) << "sideways there is no dash";
    walker->SidewardStrength(0);
    Vinput::SetButton("Dash", true);
    Seconds(0.1f);
    Vinput::SetAxis("Horizontal", 1);
    game.Frames();
    EXPECT_FALSE(dash->IsCharging());
}

TEST_F(PlayerActionDashTest, AButtonThatIsStillDownFromAMenuDoesNothing)
{
    DestroyNow(game.Get<PlayerActionDashInput>("input"));
    game.Find("man")->Add<PlayerActionDashInput>()->dash = dash;
    // The press comes before he can be controlled, so holding on must not count as a new one.
    Vinput::SetButton("Dash", true);
    Seconds(0.1f);
    game.Get<Player>("man")->Controllable(true);
    Seconds(0.5f);
    EXPECT_FALSE(dash->IsCharging());
    Vinput::SetButton("Dash", false);
    // The release needs a frame of its own to be seen before the next press.
    game.Frames();
    Vinput::SetButton("Dash", true);
    game.Frames(2);
    EXPECT_TRUE(dash->IsCharging());
}
