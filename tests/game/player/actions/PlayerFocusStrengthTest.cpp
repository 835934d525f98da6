/*
 * Checks how steady steering builds up a focus strength, which the manager looks up by type and
 * the updater writes. The updater is called by hand once a frame, first in its default way, which
 * gathers over time, then in the one that takes the strength straight from the stick.
 */
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/Player.h"
#include "tests/support/TestGame.h"

using namespace game;

TEST(PlayerFocusStrength, GrowsWithSteadySteering)
{
    TestGame game(R"(
- name: man
  tag: Player
  components:
  - Player: {inputs: [$head]}
  - PlayerFocusStrengthManager: {focusStrengthTypeDict: {keys: [Head], values: [$head/PlayerFocusStrength]}}
  children:
  - {name: head, id: head, components: [PlayerFocusStrength]}
)");
    auto* manager = game.Get<PlayerFocusStrengthManager>("man");
    const auto head = [&] { return manager->GetFocusStrengthValue(PlayerFocusStrengthType::Head); };
    // HandLeft is not in the dictionary, and a type without an entry counts as full.
    EXPECT_EQ(manager->GetFocusStrengthValue(PlayerFocusStrengthType::HandLeft), 1) << "it needs none";

    PlayerFocusStrengthUpdater updater;
    // An updater without a strength to fill has nothing to wait for.
    EXPECT_TRUE(updater.HasGainedFocus());
    updater.focusStrength = game.Get<PlayerFocusStrength>("head");
    game.Frames();
    // A sixtieth is gained each frame, so 30 updates give 0.5.
    for (int i = 0; i < 60; ++i) {
        if (i == 30) {
            EXPECT_NEAR(head(), 0.5f, 0.001f);
            EXPECT_FALSE(updater.HasGainedFocus());
        }
        updater.Update(true, 1);
        game.Frames();
    }
    // One update more than sixty, as sixty rounded steps may add up to just under 1.
    updater.Update(true, 1);
    EXPECT_TRUE(updater.HasGainedFocus());
    updater.Update(false, 0);
    EXPECT_EQ(head(), 0);

    updater.updateMethod = PlayerFocusStrengthUpdater::UpdateMethod::DirInputToProgress;
    // One call is enough here: a push of 0.45 gives 0.5 at once.
    updater.Update(true, 0.45f);
    EXPECT_NEAR(head(), 0.5f, 0.001f);
    game.Get<Player>("man")->Controllable(false);
    game.Frames();
    EXPECT_EQ(head(), 0) << "nobody steers him";
}
