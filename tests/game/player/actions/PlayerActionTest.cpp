/*
 * Follows an action through charge, start, end and cooldown by writing its events into a diary and
 * comparing the text. The fixture listens to the events; Charge begins a charge and lets it run,
 * and each test then calls Action or ChargeCancel itself. TakeDiary empties the diary, so each
 * comparison sees just what came since the last.
 */
#include "game/player/actions/PlayerAction.h"
#include "framework/values/StoredNumbers.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// An action that takes half a second after a charge of a whole one, and writes down what becomes of it.
class PlayerActionTest : public testing::Test
{
protected:
    PlayerActionTest()
    {
        game.Frames();
        action = game.Get<PlayerAction>("action");
        tokens = {action->Started.Add([this](PlayerAction*, float progress) { Write("started", progress); }),
            action->Ended.Add([this](PlayerAction*) { Write("ended"); }),
            action->ChargeStarted.Add([this](PlayerAction*) { Write("charging"); }),
            action->ChargeCanceled.Add([this](PlayerAction*) { Write("cancelled"); }),
            action->ChargeProgressUpdated.Add([this](PlayerAction*, float) { ++updates; })};
    }
    // A negative number means there is none to write. Numbers get one decimal, so a start at 0.55
    // reads "started(0.6)".
    void Write(const std::string& what, float number = -1)
    {
        diary += (diary.empty() ? "" : " ") + what + (number < 0 ? "" : Strings::Format("({0:0.0})", number));
    }
    std::string TakeDiary() { return std::exchange(diary, ""); }
    // Leaves the charge running at the end; 0.05 s are 3 frames of a sixtieth.
    void Charge(float seconds)
    {
        action->ChargeStart();
        game.Frames(RoundToInt(seconds * 60));
    }

    TestGame game{R"(
- name: man
  tag: Player
  components: [Player]
  children:
  - name: energy
    id: energy
    components: [{PlayerEnergy: {energy: $energy/FloatBehaviour}}, {FloatBehaviour: {currentValue: 1}}]
  - name: action
    id: action
    components:
    - PlayerActionEmpty: {chargeTime: 1, duration: 0.5}
    - FloatBehaviour: {maxValue: 1}
    - PlayerActionEnergy
)"};
    PlayerAction* action = nullptr;
    std::vector<EventToken> tokens;
    std::string diary;
    int updates = 0;
};

}

TEST_F(PlayerActionTest, TheLongerItIsChargedTheStrongerItGets)
{
    struct Case
    {
        float seconds, energy;
        const char* diary;
    };
    // A charge of 0.05 is too short and is cancelled, while 0.1 is enough but gives no energy.
    // From there energy grows evenly to 1: (0.55 - 0.1) / (1 - 0.1) = 0.5. A charge of 3 s stops
    // at full.
    for (const Case& c : {Case{0.05f, 0, "charging cancelled"}, Case{0.1f, 0, "charging started(0.1) ended"},
             Case{0.55f, 0.5f, "charging started(0.6) ended"}, Case{3, 1, "charging started(1.0) ended"}})
    {
        Charge(c.seconds);
        action->Action();
        EXPECT_NEAR(action->Energy(), c.energy, 0.02f) << c.seconds;
        // 31 frames are just over the half second of the action, so the next case starts from
        // rest.
        game.Frames(31);
        EXPECT_EQ(TakeDiary(), c.diary);
    }
    updates = 0;
    // With the limit at half, progress stops after 30 of the 60 frames, and so do the updates.
    action->maxChargeProgressScale.SetNumber("tired", 0.5f);
    Charge(1);
    EXPECT_NEAR(action->ChargeProgress(), 0.5f, 0.001f);
    EXPECT_NEAR(updates, 30, 1) << "a charge that grows no more is no news";

    // With no charge time there is no progress to work out, and the strength is full.
    action->ChargeTime(0);
    action->Action();
    EXPECT_EQ(action->Strength(), 1);
}

TEST_F(PlayerActionTest, CoolsDownUnlessItCanBeInterrupted)
{
    action->coolDownTime = game.Get<FloatBehaviour>("action");
    Charge(0.5f);
    action->Action();
    // Neither call may leave a mark while the action runs.
    action->ChargeStart();
    action->Action();
    EXPECT_EQ(TakeDiary(), "charging started(0.5)");
    game.Frames(36);
    // After 36 frames, or 0.6 s, the action has been over for 0.1 s of a cooldown of one second.
    EXPECT_NEAR(action->CoolDownProgress(), 0.1f, 0.03f);
    action->ChargeStart();
    EXPECT_FALSE(action->IsCharging());
    EXPECT_EQ(TakeDiary(), "ended");

    action->canInterrupt = true;
    action->ChargeTimeElapsed(0.5f);
    action->Action();
    // Breaking off a cooldown raises one more end before the new start, though the action itself
    // was over already.
    EXPECT_EQ(TakeDiary(), "ended started(0.5)");
    EXPECT_EQ(action->CoolDownProgress(), 0);
    game.Frames(100);
    TakeDiary();
    action->ChargeStart();
    // Sets the action running beside the charge, so that disabling has both to finish: first the
    // charge, then the action.
    action->IsDoingAction(true);
    action->Enabled(false);
    EXPECT_EQ(TakeDiary(), "charging cancelled ended");
}

TEST_F(PlayerActionTest, WithoutEnergyTheChargeStandsStill)
{
    Charge(1);
    EXPECT_NEAR(game.Get<FloatBehaviour>("energy")->Value(), 0.97f, 0.002f);
    game.Get<FloatBehaviour>("energy")->Value(0);
    // The first charge is still running and must go before a new one can start from nothing.
    action->ChargeCancel();
    Charge(1);
    EXPECT_NEAR(action->ChargeProgress(), 0.1f, 0.001f) << "so much is always possible";
}
