/*
 * Checks assets whose values lie in the save: plain and ranged numbers, experience with levels,
 * and text. The first tests call the assets directly and follow the arithmetic of rounding,
 * clamping and wrapping. The last one loads assets and a scene from text, changes the assets, and
 * looks at what triggers, synced numbers and conditions make of it. A change of slot counts there
 * as a change of value, since every slot has values of its own.
 */
#include "framework/saves/SavableAssets.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "tests/support/AssetGame.h"

using namespace framework;

TEST(SavableAssets, NumbersRoundClampAndStartAnew)
{
    TestGame game;
    auto* coins = Create<SavableIntAsset>("coins", [](SavableIntAsset& asset) { asset.defaultValue = 1; });
    // Halves round to the even number: 2.5 adds 2 and 3.5 adds 4, so 1 becomes 3 and then 7.
    coins->Add(2.5f);
    coins->Add(3.5f);
    // An empty reference subtracts nothing.
    coins->Subtract(Ref<NumberBehaviour>());
    EXPECT_EQ(coins->Value(), 7);
    coins->NegateAsBool();
    EXPECT_EQ(coins->Value(), 0);
    // Setting a float cuts off the fraction, unlike Add: -2.7 becomes -2 and not -3.
    coins->ValueAsFloat(-2.7f);
    EXPECT_EQ(coins->Value(), -2);
    coins->UpdateMax(5);
    coins->UpdateMin(Ref<SavableIntAsset>());
    // 5 plus the largest int would overflow; the sum stops at the largest int.
    coins->Add(std::numeric_limits<int>::max());
    EXPECT_EQ(coins->Value(), std::numeric_limits<int>::max());
    coins->Delete();
    EXPECT_EQ(SavableIntAsset::Get(coins), 1);
    // Without an asset the caller's own default is the answer.
    EXPECT_EQ(SavableIntAsset::Get(nullptr, 4), 4);

    auto* volume = Create<SavableRangedIntAsset>("volume");
    volume->MaxValue(9);
    volume->Value(8);
    // The range 0 to 9 has ten values, so 8 + 3 = 11 wraps to 1. Going back, 1 - 10 = -9 wraps to
    // 1 again.
    volume->LoopAdd(3);
    EXPECT_EQ(volume->Value(), 1);
    volume->LoopAdd(-10);
    EXPECT_EQ(volume->Value(), 1);
    volume->UpdateMax(50);
    // Reading clamps to the range, while the stored value keeps the 50.
    EXPECT_EQ(volume->Value(), 9);
    EXPECT_EQ(volume->Savable().Value(), 50) << "stored as it came";
    // Setting a new maximum does write the clamped value back.
    volume->MaxValue(4);
    EXPECT_EQ(volume->Savable().Value(), 4);
    // 0.6 of the range 0 to 4 is 2.4, which becomes 2, and so the progress reads 2 / 4 = 0.5.
    volume->Progress(0.6f);
    EXPECT_EQ(volume->Value(), 2);
    EXPECT_EQ(volume->Progress(), 0.5f);
    // The minimum now lies above the maximum of 4. Looping and drawing a random value must survive
    // such a range.
    volume->MinValue(6);
    volume->LoopAdd(1);
    volume->Randomize();
    volume->Delete();
    // Delete resets the limits along with the value.
    EXPECT_EQ(volume->ToString(), "volume (0 ~ 100)");
}

TEST(SavableAssets, LevelsOfExperience)
{
    TestGame game;
    auto* exp = Create<SavableLevelExp>("exp", [](SavableLevelExp& asset) {
        asset.expByLevels = {100, 200, 300};
    });
    auto facts = [exp] {
        return Strings::Format("{0} {1}/{2} {3}", exp->LevelNumber(), exp->LevelExp(), exp->LevelExpMax(),
            exp->LevelExpProgress());
    };
    // Level 1 takes 100, so 250 leaves 150 of the 200 that level 2 takes.
    exp->ExpTotal(250);
    EXPECT_EQ(facts(), "2 150/200 0.75");
    // Counted from the start of level 2: 100 + 220 = 320 in total, which is 20 into level 3.
    exp->LevelExp(220);
    EXPECT_EQ(facts(), "3 20/300 0.06666667") << "what is too much goes into the next level";
    // Total 600 uses up the table. The level is then 4, one past its end, and still shows the last
    // entry's 300.
    exp->LevelUp();
    EXPECT_EQ(facts(), "4 0/300 0");
    // There is nothing above the last level, so the total stays at 600.
    exp->LevelUp();
    EXPECT_EQ(exp->ExpTotal(), 600);
    exp->LevelNumber(1);
    // Level 1 is the lowest, and going down from it changes nothing.
    exp->LevelDown();
    EXPECT_EQ(facts(), "1 0/100 0");
}

TEST(SavableAssets, ScenesHearShowAndAskThem)
{
    AssetGame game({{"coins", "$type: SavableIntAsset\nuseSaveEngine: SaveData"},
                       {"volume", "$type: SavableRangedIntAsset\ndefaultMaxValue: 10"},
                       {"exp", "$type: SavableLevelExp"}, {"player", "$type: SavableStringAsset"}},
        R"(
- name: Trigger
  components:
  - SavableIntAssetEventTrigger: {savableIntAsset: coins, onValueChange: [{target: $heard/IntBehaviour, call: Value, pass: true}],
      onValueAsBoolChange: [{target: $heard/BoolBehaviour, call: Value, pass: true}]}
- {name: Heard, id: heard, components: [IntBehaviour: {maxValue: 99}, BoolBehaviour: {}]}
- {name: Coins, components: [SavableIntAssetNumberSync: {savableIntAsset: coins}]}
- {name: Volume, components: [SavableRangedIntAssetNumberSync: {savableRangedIntAsset: volume}]}
- {name: Level, components: [SavableLevelExpNumberSync: {savableLevelExp: exp, numberType: LevelNumber}]}
- {name: IsRich, components: [SwitchConditionSavableInt: {savableIntAsset: coins, compareValue: 5}]}
- {name: IsWim, components: [SwitchConditionSavableString: {savableStringAsset: player, compareStrings: [Wim], switchOnValueChange: false}]}
)");
    const Ref<SavableIntAsset> coins =
        static_cast<SavableIntAsset*>(Assets::Find("coins", TypeOf<SavableIntAsset>()));
    const Ref<SavableStringAsset> player =
        static_cast<SavableStringAsset*>(Assets::Find("player", TypeOf<SavableStringAsset>()));
    const Ref<SavableLevelExp> exp =
        static_cast<SavableLevelExp*>(Assets::Find("exp", TypeOf<SavableLevelExp>()));
    auto* isRich = game.Get<SwitchCondition>("IsRich");
    auto* isWim = game.Get<SwitchCondition>("IsWim");
    // Ones count the changes of isRich and tens those of isWim, so a single number tells who
    // spoke.
    int changes = 0;
    const EventToken tokens[] = {isRich->ConditionChanged.Add([&](SwitchCondition*) { ++changes; }),
        isWim->ConditionChanged.Add([&](SwitchCondition*) { changes += 10; })};

    coins->Value(7);
    player->Value("Wim");
    // Only isRich spoke. The other condition has switchOnValueChange off, but still answers
    // correctly when asked below.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(game.Get<IntBehaviour>("Heard")->Value(), 7);
    EXPECT_TRUE(game.Get<BoolBehaviour>("Heard")->Value());
    EXPECT_TRUE(isRich->HasMetCondition() && isWim->HasMetCondition());
    SaveFileStorage::Active().ActiveSlotName("other");
    // The new slot has neither coins nor a player, and both conditions speak: 1 + 1 + 10.
    EXPECT_EQ(changes, 12) << "another slot, other values";
    EXPECT_FALSE(isRich->HasMetCondition() || isWim->HasMetCondition());

    auto* shownCoins = game.Get<NumberBehaviour>("Coins");
    coins->Value(5);
    // The synced number need not equal the asset's: 5 coins show as 1, and 0.5 written through it
    // arrives in the asset as 0.
    EXPECT_EQ(shownCoins->ValueAsFloat(), 1);
    shownCoins->ValueAsFloat(0.5f);
    EXPECT_EQ(coins->Value(), 0);
    auto* volume = game.Get<NumberBehaviour>("Volume");
    // Cut to the asset's maximum of 10. The sync can't change that maximum, so setting 3 leaves
    // the value at 10.
    volume->ValueAsFloat(12.5f);
    volume->MaxValueAsFloat(3);
    EXPECT_EQ(volume->ValueAsFloat(), 10);
    auto* level = game.Get<NumberBehaviour>("Level");
    EXPECT_EQ(level->MinValueAsFloat(), 1);
    EXPECT_EQ(level->MaxValueAsFloat(), 2);
    exp->LevelUp();
    EXPECT_EQ(level->ValueAsFloat(), 2);
}
