/*
 * Checks energy, fainting, sleepiness, score and buffs on a man made of little more than those
 * components. The tests drive him by direct calls and by virtual buttons, then let time pass and
 * read the values. The parts act on one another: a hurt raises sleepiness, reaching a whole number
 * that way makes him faint, and a hurt also costs him his stars.
 */
#include "framework/input/Vinput.h"
#include "game/player/vitals/PlayerBuffs.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// A player who has nothing but these, each as it comes.
struct Vitals : PropGame
{
    // The number after a component's name picks among those of the same type, counted from zero,
    // so the order here is part of the wiring. FloatBehaviour/2 is the third one, the delay of up
    // to 1. Another FloatBehaviour put before it would shift the references.
    Vitals()
        : PropGame(R"(
- name: Man
  id: man
  tag: Player
  components:
  - Player
  - FloatBehaviour: {currentValue: 2, maxValue: 2}
  - FloatBehaviour: {maxValue: 5}
  - FloatBehaviour: {maxValue: 1}
  - FloatBehaviour: {maxValue: 2}
  - BoolBehaviour
  - BoolBehaviour
  - IntBehaviour: {maxValue: 10}
  - IntBehaviour: {maxValue: 4}
  - PlayerEnergy: {energy: $man/FloatBehaviour, isExhausted: $man/BoolBehaviour, isIdleCharging: $man/BoolBehaviour/1}
  - PlayerEnergyExhaustedRecover
  - PlayerSleeper: {sleepness: $man/FloatBehaviour/1}
  - PlayerFainter: {faintPoints: $man/IntBehaviour, delayRecoverTimer: $man/FloatBehaviour/2, recoverInputTimes: $man/FloatBehaviour/3}
  - PlayerScore
  - PlayerBuffs: {speedBoostLevel: {level: $man/IntBehaviour/1}}
)")
    {
        // Lets the components start before a test uses them.
        Frames(2);
    }

    void Hold(const char* button, bool isDown)
    {
        Vinput::SetButton(0, button, isDown, true);
        Frames(2);
    }
    void Tap(const char* button)
    {
        Hold(button, true);
        Hold(button, false);
    }
    void Hurt(float amount)
    {
        man.Sleeper()->ChangeSleepness(amount, PlayerSleeper::SleepnessChangeReasons::Physical, nullptr);
    }

    // Members are initialized after the base class, so the scene is already loaded when the man is
    // looked up.
    Player& man = *Get<Player>("Man");
};

}

TEST(PlayerEnergy, ComesBackLateAndOnlyAFreshPressWakesHim)
{
    Vitals game;
    PlayerEnergy& energy = *game.man.Energy();
    game.man.IsInvincible(true);
    // While he is invincible the loss does nothing and the energy stays at 2. The same loss
    // afterwards stops at 0, not at -7.
    energy.LoseEnergy(9);
    EXPECT_EQ(energy.energy->Value(), 2);
    game.man.IsInvincible(false);
    energy.LoseEnergy(9);
    game.Seconds(4.5f);
    game.Tap("Dash");
    EXPECT_EQ(energy.energy->Value(), 0);
    EXPECT_TRUE(game.man.IsExhausted());

    // Dash goes down while he has no energy yet, so by the time some has come back it is an old
    // press. Letting go and tapping again makes the fresh one that ends the exhaustion.
    game.Hold("Sleep", true);
    game.Hold("Dash", true);
    game.Seconds(3);
    game.Hold("Sleep", false);
    EXPECT_GT(energy.energy->Value(), 0.05f);
    EXPECT_TRUE(game.man.IsExhausted()) << "by what was held already";
    game.Hold("Dash", false);
    game.Tap("Dash");
    EXPECT_FALSE(game.man.IsExhausted());

    const float progress = energy.energy->Progress();
    energy.energyScale.AddNumber(3);
    game.Frames();
    // The scale multiplies the maximum, 2 * 3 = 6, and the value grows along with it, so that the
    // progress stays the same.
    EXPECT_EQ(energy.energy->MaxValue(), 6);
    EXPECT_NEAR(energy.energy->Progress(), progress, 0.002f);
}

TEST(PlayerFainter, CountsShovesOnlyAfterItsDelayAndAHeldOneOnce)
{
    Vitals game;
    PlayerFainter& fainter = *game.man.Fainter();
    fainter.ExternalFaintPps(9999);
    game.Frames();
    // Even a rate of 9999 a second adds a single point in one frame, far from the maximum of 10.
    EXPECT_EQ(fainter.faintPoints->Value(), 1);
    game.Frames(2);
    EXPECT_EQ(fainter.faintPoints->Value(), 1) << "the rate lasts one frame";

    int faints = 0;
    const EventToken token = fainter.FaintStarted.Add([&](PlayerFainter*) { ++faints; });
    fainter.Faint();
    fainter.Faint();
    EXPECT_EQ(faints, 1);
    // Both taps fall within the delay of 1 s and count for nothing. Later the held axis counts
    // once however long it lasts, and the next tap is the second of the two inputs needed.
    game.Tap("Dash");
    game.Tap("Dash");
    game.Seconds(1);
    Vinput::SetAxis(0, "Horizontal", 1, true);
    game.Seconds(1);
    EXPECT_TRUE(game.man.IsFainted());
    game.Tap("Dash");
    EXPECT_FALSE(game.man.IsFainted());
}

TEST(PlayerFainter, KnowsWhatKnockedHimOutAndComesRoundByHimself)
{
    using enum PlayerSleeper::SleepnessChangeReasons;
    Vitals game;
    PlayerFainter& fainter = *game.man.Fainter();
    fainter.recoverPps = 0.5f; // Two shoves, after a second.
    game.Hurt(1);
    EXPECT_EQ(fainter.Reason(), Physical);
    // The delay of 1 s and two inputs at 0.5 a second make 1 + 2 / 0.5 = 5 s. He is still out at
    // 4.8 s and awake at 5.2 s.
    game.Seconds(4.8f);
    EXPECT_TRUE(game.man.IsFainted());
    game.Seconds(0.4f);
    EXPECT_FALSE(game.man.IsFainted());
    fainter.Faint();
    EXPECT_EQ(fainter.Reason(), Inside);
}

TEST(PlayerSleeper, StopsAtWholeNumbersWhereHeFaints)
{
    struct Case
    {
        float before, change, after;
        bool faints;
    };
    // A change stops at the first whole number that it would cross: 2.7 + 0.5 ends at 3, and 3.4 -
    // 1 ends at 3 too. He faints only on the way up, and at 5 he also dies.
    for (const Case& one : {Case{2.7f, 0.5f, 3, true}, {2.2f, 0.5f, 2.7f, false}, {3.4f, -1, 3, false},
             {3.4f, -0.2f, 3.2f, false}, {4.5f, 7, 5, true}})
    {
        SCOPED_TRACE(testing::Message() << one.before << " " << one.change);
        Vitals game;
        game.man.Sleeper()->sleepness->Value(one.before);
        game.Hurt(one.change);
        EXPECT_FLOAT_EQ(game.man.Sleeper()->Sleepness(), one.after);
        EXPECT_EQ(game.man.IsFainted(), one.faints);
        EXPECT_EQ(game.man.IsDead(), one.after == 5);
        // A further 0.1 must leave the fainted man where he is and move the others, for example
        // from 2.7 to 2.8.
        game.Hurt(0.1f);
        EXPECT_EQ(game.man.Sleeper()->Sleepness() == one.after, one.faints)
            << "who has fainted gets no sleepier";
    }
}

TEST(PlayerScore, StarsGiveEnergyAndAHurtKnocksThemOut)
{
    Vitals game;
    game.man.Energy()->LoseEnergy(1.9f);
    game.man.Score()->ChangeScoreByType(PlayerScore::ScoreType::Happy, 8);
    // He had 2 - 1.9 = 0.1 left, so eight stars gave 1.6, or 0.2 for each.
    EXPECT_NEAR(game.man.Energy()->energy->Value(), 1.7f, 0.001f);
    game.man.IsInvincible(true);
    game.Hurt(1);
    EXPECT_EQ(game.man.Score()->Happy(), 8);
    game.man.IsInvincible(false);
    game.Hurt(1);
    EXPECT_EQ(game.man.Score()->Happy(), 0);
}

TEST(PlayerBuffs, EnhancementsAddUpAndWearOffTogether)
{
    Vitals game;
    PlayerBuffs::BuffLevel& speed = game.man.Buffs()->speedBoostLevel;
    // This offset is lasting, unlike the enhancements: it is the 1 that remains at the end.
    speed.ValueOffsetter().AddNumber(1);
    speed.TempEnhance();
    game.Seconds(8);
    speed.TempEnhanceBy(0.5f);
    game.Seconds(8);
    EXPECT_EQ(speed.Value(), 2) << "halves go to the even number";
    // By now the first enhancement is 19 s old and the second 11 s. At 16 s they still counted, so
    // adding the second has kept the effect going.
    game.Seconds(3);
    EXPECT_EQ(speed.Value(), 1);
}
