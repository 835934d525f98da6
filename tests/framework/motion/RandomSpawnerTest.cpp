/*
 * Checks weighted random spawning: the chances that follow from the weights, the spread over many
 * draws, and the event raised when a draw yields nothing.
 */
#include "framework/motion/spawning/TemplateRandomSpawner.h"

using namespace framework;

TEST(TemplateRandomSpawner, SpawnsByWeight)
{
    TestGame game(R"(
- name: Rare
  id: rare
- name: Common
  id: common
- name: Lottery
  components:
  - TemplateSpawner
  - TemplateRandomSpawner: {randomSpawns: [{template: $rare}, {template: $common, weight: 3, count: 2}, {weight: 0}]}
)");
    auto* lottery = game.Get<TemplateRandomSpawner>("Lottery");
    auto& spawns = lottery->randomSpawns;
    // The weights add up to 1 + 3 + 0 = 4, so the rare entry has a chance of 1 / 4.
    EXPECT_EQ(lottery->GetPossibilityOf(spawns[0]), 0.25f);
    EXPECT_EQ(lottery->GetPossibilityOf(spawns[2]), 0);
    EXPECT_EQ(lottery->GetPossibilityOf({}), 0);

    for (int i = 0; i < 400; ++i)
        lottery->SpawnRandomly();
    int rare = 0, common = 0;
    for (SceneObject* copy : lottery->object->Children())
        ++(copy->Name().starts_with("Rare") ? rare : common);
    // A draw makes one rare copy or two common ones, so this sum is exact and also proves that the
    // entry of weight 0 was not drawn.
    EXPECT_EQ(rare + common / 2, 400);
    // The standard deviation is about 8.7, so chance alone hardly ever strays by 40.
    EXPECT_NEAR(rare, 100, 40);

    int nothing = 0;
    EventToken token = lottery->onSpawnNothing.Add([&] { ++nothing; });
    for (auto& spawn : spawns)
        spawn.count = 0;
    lottery->SpawnRandomly();
    spawns.clear();
    lottery->SpawnRandomly();
    EXPECT_EQ(nothing, 2);
    EXPECT_EQ(lottery->object->ChildCount(), rare + common);
}
