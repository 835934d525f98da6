/*
 * Checks the states that a player reports: idle, refreshing, invincible and exhausted, and how
 * players are numbered and found. Most tests load the same small man, change one wish or timer,
 * run frames and compare both the state and the events told about it. With frames of a tenth of a
 * second, the timed tests can stop just before and just after a change. The last test lets a
 * number follow these states.
 */
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/FloatValueByPlayerStates.h"
#include "game/player/PlayerFinder.h"
#include "game/player/Players.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "tests/game/FramesOf.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

// Ends with a line break at the left margin, so that tests can append further objects to it.
constexpr const char* man = R"(
- name: man
  tag: Player
  components: [Player: {inputs: [$input]}, PlayerEnergy: {energy: $energy/FloatBehaviour, isExhausted: $energy/BoolBehaviour}]
  children:
  - {name: input, id: input}
  - {name: walker, components: [RayCrawler, StickyWalker]}
  - {name: energy, id: energy, components: [FloatBehaviour: {currentValue: 1}, BoolBehaviour]}
)";

}

TEST(Player, IsIdleUnlessHeDoesSomething)
{
    TestGame game(man);
    auto* player = game.Get<Player>("man");
    StickyWalker* walker = player->Walker();
    int changes = 0;
    const EventToken token = player->PlayerStateIdleChanged.Add([&](Player*) { ++changes; });

    struct Case
    {
        float turn, sideward;
        bool isIdle;
    };
    // The limits lie between 0.5 and 0.51 for turning and between 0.15 and 0.16 for moving
    // sideways, whatever the sign.
    for (const Case& wish : {Case{0, 0, true}, Case{0.5f, 0, true}, Case{-0.51f, 0, false},
             Case{0, 0.15f, true}, Case{0, -0.16f, false}})
    {
        walker->TurnStrength(wish.turn);
        walker->SidewardStrength(wish.sideward);
        game.Frames();
        EXPECT_EQ(player->IsIdle(), wish.isIdle) << wish.turn << ' ' << wish.sideward;
    }
    // The five cases give idle, idle, busy, idle, busy. The first frame already counts as a
    // change, the second case as none, which makes four.
    EXPECT_EQ(changes, 4);

    player->Controllable(false);
    game.Frames();
    EXPECT_TRUE(player->IsIdle());
    player->Controllable(true);
    player->ClearMovement();
    // More than the 1 he has, so he is exhausted, and that isn't idle even though he wants no
    // movement.
    player->Energy()->LoseEnergy(2);
    game.Frames(2);
    EXPECT_TRUE(player->IsExhausted());
    EXPECT_FALSE(player->IsIdle());
    player->Energy()->RecoverFromExhausted();
}

TEST(Player, TellsOfIdlenessAgainAfterRefreshing)
{
    TestGame game(man, FramesOf(0.1));
    auto* player = game.Get<Player>("man");
    game.Frames();
    std::vector<bool> told;
    const EventToken token =
        player->PlayerStateIdleChanged.Add([&](Player* changed) { told.push_back(changed->IsIdle()); });
    // After two frames 0.2 of the 0.35 seconds are over: he isn't idle, yet nobody is told. Four
    // more frames end it, and the event comes once although he was idle before as well.
    player->RefreshingForTime(0.35f);
    game.Frames(2);
    EXPECT_FALSE(player->IsIdle());
    EXPECT_TRUE(told.empty());
    game.Frames(4);
    EXPECT_EQ(told, std::vector<bool>{true});
}

TEST(Player, IsInvincibleForTheLastTimeAskedFor)
{
    TestGame game(man, FramesOf(0.1));
    auto* player = game.Get<Player>("man");
    std::vector<bool> told;
    const EventToken token =
        player->InvincibleStateChanged.Add([&](Player* changed) { told.push_back(changed->IsInvincible()); });
    player->InvincibleForTime(2);
    game.Frames(10);
    // Asked after 1 second, this replaces the rest of the 2 seconds, so it ends at 1.5. He is
    // still invincible at 1.4 and no longer at 1.7, and the second request raises no event of its
    // own.
    player->InvincibleForTime(0.5f);
    game.Frames(4);
    EXPECT_TRUE(player->IsInvincible());
    player->Energy()->LoseEnergy(1);
    // The loss of energy is ignored while he is invincible.
    EXPECT_EQ(player->Energy()->energy->Value(), 1);
    game.Frames(3);
    EXPECT_EQ(told, (std::vector{true, false}));
}

TEST(Players, AreThoseOfTheActiveScene)
{
    TestGame game(std::string(man) + "- {name: second, tag: Player, components: [Player]}\n");
    auto* first = game.Get<Player>("man");
    auto* second = game.Get<Player>("second");
    EXPECT_EQ(Player::Instance(), first);
    EXPECT_EQ(first->Id(), 0);
    EXPECT_EQ(second->Id(), 1);
    EXPECT_FALSE(Players::AllDead());
    Players::IsInvincible(true);
    EXPECT_TRUE(second->IsInvincible());

    PlayerFinder finder;
    finder.playerId = 1;
    // A transform inside a player decides before playerId does; the id serves when there is none
    // to go by.
    EXPECT_EQ(finder.Find(first->Walker()->transform), first);
    EXPECT_EQ(finder.Find(nullptr), second);

    second->object->Active(false);
    // An inactive player has no place among the players, hence -1.
    EXPECT_EQ(second->Id(), -1);
    Scenes::Load(game.Write("other", "- {name: third, tag: Player, components: [Player]}\n"));
    game.Frames();
    // Loading the other scene leaves neither of the first two in the list.
    EXPECT_EQ(Players::Instances().size(), 1u);
    EXPECT_EQ(Player::Instance(), game.Get<Player>("third"));
}

TEST(FloatValueByPlayerStates, GoesToWhatTheFirstStateSays)
{
    TestGame game(std::string(man) + R"(
- name: number
  components:
  - FloatValueByPlayerStates: {maxValue: 5, valueByStates: [{state: Invincible, value: 3}, {state: Idle, value: 1}]}
)",
        FramesOf(0.1));
    auto* player = game.Get<Player>("man");
    const auto* number = game.Get<FloatValueByPlayerStates>("number");
    game.Frames();
    // The value glides to its goal, so one frame isn't enough to reach 1.
    EXPECT_LT(number->Value(), 0.9f);
    game.Frames(10);
    EXPECT_NEAR(number->Value(), 1, 0.01f);
    player->IsInvincible(true);
    game.Frames(15);
    // He is idle and invincible at once, and the state listed first wins, hence 3 and not 1.
    EXPECT_NEAR(number->Value(), 3, 0.01f);
    player->IsInvincible(false);
    // A turn of 1 is past the idle limit, so neither state applies and the value sinks to 0.
    player->Walker()->TurnStrength(1);
    game.Frames(20);
    EXPECT_NEAR(number->Value(), 0, 0.01f);
}
