// What the stages of bosses are built of, where playing them doesn't get to.
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/TextMesh.h"
#include "engine/rendering/Texture.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/saves/Savable.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/CommandBehavior.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/BossCustomizePropTextureDisplayer.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/bosses/ladder/BossLadder.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/bosses/read/BossReadCharGroup.h"
#include "game/bosses/read/BossReadSettings.h"
#include "game/bosses/stage/GroupedButtonObject.h"
#include "game/bosses/targets/TargetUnitManager.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/support/PropGame.h"

using namespace game;

TEST(TargetUnitManager, SortsTargetsThatAreGoneLast)
{
    TestGame game(R"(
- name: Targets
  components: [TargetUnitManager]
  children:
  - {name: Gone, position: [0, 2, 0], components: [TargetUnit]}
  - {name: Low, position: [0, 1, 0], components: [TargetUnit]}
  - {name: High, position: [0, 3, 0], components: [TargetUnit]}
)");
    game.Frames();
    // Gone is destroyed after the manager has had frames to collect its targets, so its place in
    // the list stays but is empty.
    Destroy(game.Find("Gone"));
    game.Frames();
    auto& manager = *game.Get<TargetUnitManager>("Targets");
    for (const bool highestAtFirst : {true, false}) {
        manager.SortTargetsByHeight(highestAtFirst);
        // Gone hung between the other two, at 2. Whichever way the list is sorted, its empty place
        // must not get between High at 3 and Low at 1, so index 2 is checked both times.
        EXPECT_EQ(manager.Targets()[0]->Name(), highestAtFirst ? "High" : "Low");
        EXPECT_FALSE(manager.Targets()[2]);
    }
}

TEST(LadderController, AsksForEnoughCopiesAndForTheFewestOfNothing)
{
    // An apple counts as 0.6 long, and the target hangs at 3.
    for (const auto& [props, copies] : {std::pair{"", 2}, {"props/small/apple/0_apple", 16}}) {
        PropGame game(std::string(R"(
- name: Boss
  id: boss
  components:
  - MoveTransitionWidget
  - BossLadder: {settings: bosses/ladder/settings, ladderController: $boss/LadderController}
  - LadderController:
      bossLadder: $boss/BossLadder
      ladderEntitiesSpawner: $boss/BossLadderEntitiesSpawner
      targetRaiseWidget: $boss/MoveTransitionWidget
      ladderHeightMultiplierToTargetHeight: 3.1
      spawnTrunRange: {min: 2, max: 20}
  - BossLadderEntitiesSpawner: {spawnTimes: 7, targetMerchandises: [)") +
            props + "]}");
        game.Frames(3);
        // The controller replaces the 7 written in the scene. For apples the ladder should reach 3
        // times 3.1, which is 9.3, and 9.3 by 0.6 is 15.5, so 16 copies. Without a prop there is
        // no length to divide by, and the lower end of the range, 2, is taken.
        EXPECT_EQ(game.Get<BossLadderEntitiesSpawner>("Boss")->spawnTimes, copies);
    }
}

TEST(LadderCubeManager, FillsTheOtherSlotsWhenOneNamesNoKeyObject)
{
    // There is one key object, so index 5 names none and index 0 names the apple. The slots are
    // filled in the order of the indexes, and the bad one comes first to show that the rest are
    // still reached.
    PropGame game(R"(
- name: Cubes
  id: cubes
  components:
  - LadderCubeManager: {keyObjects: [props/small/apple/0_apple], targetKeyObjectIndexs: [5, 0]}
  - InstantCommand: {started: [{target: $cubes/LadderCubeManager, call: InitializeSlotsFromTargetMerchandises}]}
  children:
  - {name: First, components: [UiText: {text: UP}, LadderCube: {isSlotOfKeyObject: true}]}
  - {name: Second, components: [UiText, LadderCube: {isSlotOfKeyObject: true}]}
)");
    LogRecorder log;
    game.Get<CommandBehavior>("Cubes")->Execute();
    // The slot without a key object keeps the text that it had, and the warning is given once.
    EXPECT_EQ(game.Get<UiText>("First")->Text(), "UP");
    EXPECT_EQ(game.Get<UiText>("Second")->Text(), "apple");
    EXPECT_EQ(log.Count(LogKind::Warning), 1);
}

TEST(BossSocialBlocksSpawner, FillsTheStreetAndEndsWithoutBlocks)
{
    // The scene is the same both times except for the settings of the boss. Without them there is
    // nothing to lay out, and the spawner has to end with no child instead of failing.
    for (const auto& [settings, blocks] : {std::pair{"{settings: bosses/social/settings}", 3}, {"{}", 0}}) {
        PropGame game(std::string(R"(
- name: Boss
  id: boss
  components:
  - TemplateSpawner
  - BossSocialBlocksSpawner: {bossSocial: $boss/BossSocial, blockSpawner: $boss/TemplateSpawner}
  - BossSocial: )") +
            settings);
        game.Frames();
        EXPECT_EQ(game.Find("Boss")->ChildCount(), blocks);
    }
}

TEST(GroupedTextCharsSource, GoesOnFromWhateverWasSaved)
{
    // The text has four characters, with the blank shown as _, and there are three tiles. A saved
    // 7 is 3 in a round of four, which gives C, A, B and then 2. A saved -3 counts as 1 and gives
    // B, _, C. The next index is then stored as 4 and brought back into the round only when it is
    // read. The two extremes show that the index is brought into range before it is counted up.
    const struct
    {
        int saved;
        const char* shown;
        int next;
    } cases[] = {{0, "AB_", 3}, {7, "CAB", 2}, {-3, "B_C", 4}, {INT_MAX, "CAB", 2}, {INT_MIN, "AB_", 3}};
    for (const auto& [saved, shown, next] : cases) {
        const std::string tile =
            "  - {name: Tile, components: [TextMesh, GenericTextDisplayer, GroupedTextCharDisplayer]}\n";
        TestGame game("- name: Tiles\n  components: [GroupedTextCharsSource: {text: AB C}]\n  children:\n" +
            tile + tile + tile);
        // This is the key under which the source keeps its position. The value is set before the
        // frames in which the tiles fetch their characters.
        SavableInt index("default-next-char");
        index.Value(saved);
        game.Frames(2);
        std::string text;
        for (const TextMesh* mesh : game.Find("Tiles")->GetAllBelow<TextMesh>())
            text += mesh->Text();
        EXPECT_EQ(text, shown) << saved;
        EXPECT_EQ(index.Value(), next) << saved;
    }
}

TEST(GroupedButtonObject, TellsWhenAllThatWereActiveArePressed)
{
    TestGame game(R"(
- name: Row
  children:
  - {name: A, components: [GroupedButtonObject]}
  - {name: B, components: [GroupedButtonObject: {isLocked: true}]}
  - {name: C, active: false, components: [GroupedButtonObject]}
)");
    // C is inactive and doesn't count, so the group consists of A and B.
    auto &a = *game.Get<GroupedButtonObject>("A"), &b = *game.Get<GroupedButtonObject>("B");
    int told = 0;
    const EventToken listening = a.AllPressed.Add([&](GroupedButtonObject*) { ++told; });
    a.IsPressed(true);
    b.IsPressed(true);
    // Pressing B did nothing while it was locked, so one of two is pressed. Once unlocked it
    // completes the group, and the listener on A hears of it although B was pressed last.
    EXPECT_EQ(a.PressProgress(), 0.5f);
    b.IsLocked(false);
    b.IsPressed(true);
    EXPECT_EQ(told, 1);
}

TEST(WaterBallManager, LetsHimLeaveSomeAndFinishesOnce)
{
    PropGame game(R"(
- name: Cup
  id: cup
  position: [0, 1, 0]
  components:
  - FloatBehaviour
  - TemplateSpawner: {template: bosses/drink/drop, onInstantiate: [{target: $cup/WaterBallManager, call: WaterBallRegist, pass: true}]}
  - WaterBallManager:
      waterBallSpawner: $cup/TemplateSpawner
      consumeProgressSync: $cup/FloatBehaviour
      spawnTargetNum: 5
      spawnNumEachTurn: {min: 1, max: 1}
      validRemainCountPercentage: 0.5
)");
    auto& manager = *game.Get<WaterBallManager>("Cup");
    int finished = 0;
    const EventToken listening = manager.onConsumeFinished.Add([&] { ++finished; });
    manager.Initialize();
    game.Seconds(1);
    // Half of the 5 drops may be left over, which is 2.5 and becomes 2, so 3 have to be drunk.
    EXPECT_EQ(manager.TargetConsumeCount(), 3); // Two and a half rounds to the even number.
    for (int i = 0; i < 3; ++i) {
        // Checked before each drop, so the end may not be told after the first or the second.
        EXPECT_EQ(finished, 0);
        // A drop that has been drunk leaves the list within the time given below, so the first
        // entry is a fresh one each round.
        manager.waterBalls[0]->HasDrinked(true);
        game.Seconds(0.5f);
    }
    game.Seconds(1);
    // The drops that he was allowed to leave are cleared away at the end, and that must neither
    // tell the end again nor raise the progress above 3.
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(game.Get<FloatBehaviour>("Cup")->Value(), 3);
    EXPECT_EQ(manager.object->ChildCount(), 0);
}

TEST(BossReadCharGroup, CountsColumnsAndLinesAndShrinksWhatDoesNotFit)
{
    PropGame game("- template: bosses/read/paragraph");
    auto& group = *game.Get<BossReadCharGroup>("Paragraph");
    // The point is column and line of the B. A blank takes one column and a tab two. A carriage
    // return with a line feed is one line end, as is each of them alone.
    const std::pair<std::string, Vec2Int> cases[] = {
        {"A\tB", {3, 0}}, {"A B", {2, 0}}, {"A\r\nB", {0, 1}}, {"A\rB", {0, 1}}, {"A\n\nB", {0, 2}}};
    for (const auto& [text, point] : cases) {
        group.SetText(text);
        // Only A and B become characters of the group; blanks and line ends just move the place of
        // the next one.
        ASSERT_EQ(group.BossReadChars().size(), 2u);
        EXPECT_EQ(group.BossReadChars()[1]->ParagraphPoint(), point) << text;
    }
    // So many wide letters don't fit at full size. The group has to scale itself down until width
    // and height stay within their bounds.
    group.SetText(std::string(150, 'Z'));
    game.Frames(5);
    EXPECT_LT(group.transform->LocalScale().x, 0.7f);
    EXPECT_NEAR(group.RectSize().x, 7.3f, 1);
    EXPECT_LT(group.RectSize().y, 5.5f);
    EXPECT_FALSE(group.HasCompleted());
}

TEST(WaterBallRecycleTrigger, TakesDropsAwayAndLowersTheTargetOnlyForThoseThatCounted)
{
    PropGame game(R"(
- name: Cup
  id: cup
  position: [0, 1, 0]
  components:
  - TemplateSpawner: {template: bosses/drink/drop, onInstantiate: [{target: $cup/WaterBallManager, call: WaterBallRegist, pass: true}]}
  - WaterBallManager: {waterBallSpawner: $cup/TemplateSpawner, spawnTargetNum: 5, spawnNumEachTurn: {min: 1, max: 1}}
- {name: Drain, position: [20, 1, 0], components: [BoxCollider: {size: [2, 2, 2], isTrigger: true}, WaterBallRecycleTrigger: {manager: $cup/WaterBallManager}]}
- {template: bosses/drink/drop, name: Stranger, position: [0, 1, 4]}
- {template: props/small/apple, position: [0, 1, -4]}
)");
    auto& manager = *game.Get<WaterBallManager>("Cup");
    manager.Initialize();
    game.Seconds(1);
    // All 5 drops are there, but one may be left over with the default percentage, so the target
    // is 4.
    ASSERT_EQ(manager.TargetConsumeCount(), 4);
    // Held as Ref because two of the three are destroyed below and are asked afterwards whether
    // they still exist.
    const Ref<SceneObject> drop = manager.waterBalls[0]->object, stranger = game.Find("Stranger"),
                           apple = game.Find("Apple");
    // All three are put into the drain: a drop that the manager knows, one from the same template
    // that it was never told of, and an apple, which is no drop at all.
    for (const SceneObject* thing : {drop, stranger, apple})
        thing->transform->Position({20, 1, 0});
    game.Seconds(0.2f);
    EXPECT_FALSE(drop || stranger);
    EXPECT_TRUE(apple);
    EXPECT_EQ(manager.waterBalls.size(), 4u);
    // Two drops were taken away, but only the registered one lowers the numbers: 5 drops to 4, and
    // the target from 4 to 3.
    EXPECT_EQ(manager.TargetConsumeCount(), 3);
}

TEST(LadderUnit, FreesAndPinsThePropAboveIt)
{
    PropGame game(R"(
- template: props/middling/crate
  position: [0, 2, 0]
  components: [HashtagContainer: {defaultHashtags: [hashtags/fixed]}]
  children: [{name: Unit, components: [LadderUnit]}]
- {name: Stray, components: [LadderUnit]}
)");
    game.Frames(3);
    // The crate starts out pinned by its hashtag, so freeing it comes first; in the other order
    // the first step would change nothing.
    for (const auto& [operation, isPinned] :
        {std::pair{"SetFixedHashtagTempFree", false}, {"SetFixedHashtagFixed", true}})
    {
        Send(game.Find("Unit"), operation);
        // This unit has no prop above it and must put up with the same calls.
        Send(game.Find("Stray"), operation);
        EXPECT_EQ(game.Get<Rigidbody>("Crate")->Kinematic(), isPinned);
    }
}

TEST(PiecesOnClouds, LaysWhatHangsInTheAirLevelOnOneUntilItComesDown)
{
    PropGame game(R"(
- {name: Pieces, id: pieces, components: [BossLadderEntitiesSpawner]}
- {name: Clouds, components: [PiecesOnClouds: {pieces: $pieces/BossLadderEntitiesSpawner, cloud: models/dreams/cloud}]}
)");
    GameEntity *high = game.Prop("crate", {0, 2, 0}), *low = game.Prop("crate", {3, 0, 0});
    auto* fixed = game.Load<Hashtag>("hashtags/fixed");
    for (GameEntity* piece : {high, low}) {
        // The hashtag pins the crates where they are, so that the high one hangs in the air.
        piece->HashtagContainer()->AddHashtag(fixed);
        game.Get<BossLadderEntitiesSpawner>("Pieces")->AddSpawnedEntity(piece);
    }
    high->transform->Rotation(Quat::Euler(20, 0, 30));
    // Taken after the tilt, as the piece has to be levelled around the middle of its bounds.
    // Turning it about another point would shift it.
    const Vec3 middle = high->GetBoundsSafely().center;
    game.Seconds(2);
    // The up direction of the crate points straight up again, so the tilt about both axes is gone;
    // its heading is left open.
    EXPECT_NEAR((high->transform->Rotation() * Vec3::Up).y, 1, 1e-3f);
    EXPECT_LT(Distance(high->GetBoundsSafely().center, middle), 0.05f);
    // Both crates are pinned and known to the spawner, but the low one needs no cloud.
    ASSERT_EQ(game.Find("Clouds")->ChildCount(), 1);
    EXPECT_LT(game.Find("Clouds")->Child(0)->transform->Position().y, middle.y - 0.2f);

    // Without the hashtag the crate comes down, and its cloud must go instead of staying behind in
    // the air.
    high->HashtagContainer()->RemoveHashtag(fixed);
    game.Seconds(2);
    EXPECT_EQ(game.Find("Clouds")->ChildCount(), 0);
}

TEST(PiecesOnClouds, BringsToTheMiddleWhatIsLeftNearThePileAndNeverIntoAnother)
{
    // The top of the block is at 1.5, and it reaches 0.8 to each side. The first crate below sits
    // tilted in its edge, the second hangs beside it, and the third is 3 away from the pile.
    PropGame game(R"(
- {name: Block, position: [0, 1, 0], components: [BoxCollider: {size: [1.6, 1, 1.6]}]}
- {name: Pile, id: pile}
- {name: Pieces, id: pieces, components: [BossLadderEntitiesSpawner]}
- {name: Clouds, components: [PiecesOnClouds: {pieces: $pieces/BossLadderEntitiesSpawner, cloud: models/dreams/cloud, pile: $pile/Transform}]}
)");
    GameEntity *stuck = game.Prop("crate", {0.8f, 1.1f, 0}), *beside = game.Prop("crate", {0, 1.6f, 1.3f}),
               *far = game.Prop("crate", {0, 2, -3});
    for (GameEntity* piece : {stuck, beside, far}) {
        piece->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/fixed"));
        game.Get<BossLadderEntitiesSpawner>("Pieces")->AddSpawnedEntity(piece);
    }
    stuck->transform->Rotation(Quat::Euler(0, 0, 25));
    game.Seconds(4);
    const Bounds first = stuck->GetBoundsSafely(), second = beside->GetBoundsSafely();
    EXPECT_NEAR(first.Min().y, 1.5f, 0.03f) << "it lies on the block";
    // The first crate was brought from 0.8 to the middle of the pile, and it was lifted out of the
    // block on the way.
    EXPECT_LT(std::hypot(first.center.x, first.center.z), 0.1f);
    // The two crates must be apart by more than 0.6 along z or in height; one of the two is enough
    // to keep them from overlapping.
    EXPECT_GT(std::max(second.center.z - first.center.z, second.center.y - first.center.y), 0.6f);
    EXPECT_LT(second.center.z, 1.1f);
    EXPECT_NEAR(second.Min().y, first.Max().y, 0.05f) << "and the other on top of it";
    // The third is too far from the pile to be brought in, so it stays where it hangs and gets the
    // only cloud.
    EXPECT_NEAR(far->GetBoundsSafely().center.z, -3, 0.05f);
    EXPECT_EQ(game.Find("Clouds")->ChildCount(), 1) << "under what hangs in the air";
}

TEST(PiecesOnClouds, NeitherPressesHimDownNorHidesHimInACloud)
{
    PropGame game(R"(
- {name: Block, position: [0, 0.5, 0], components: [BoxCollider: {size: [3, 1, 3]}]}
- {template: player/man, position: [0, 1.2, 0]}
- {name: Pile, id: pile}
- {name: Pieces, id: pieces, components: [BossLadderEntitiesSpawner]}
- {name: Clouds, components: [PiecesOnClouds: {pieces: $pieces/BossLadderEntitiesSpawner, cloud: models/dreams/cloud, pile: $pile/Transform}]}
)");
    // Gives the man time to come to rest on the block, whose top is at 1, before a crate is hung
    // above him.
    game.Seconds(1);
    Player& man = *Player::Instance();
    GameEntity* piece = game.Prop("crate", {0, 2.4f, 0});
    piece->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/fixed"));
    game.Get<BossLadderEntitiesSpawner>("Pieces")->AddSpawnedEntity(piece);
    game.Seconds(3);
    // On the block the crate would have its bottom at 1. It has to stay higher while he is below,
    // and it gets no cloud, since he would stand in it.
    EXPECT_GT(piece->GetBoundsSafely().Min().y, 1.15f);
    EXPECT_EQ(game.Find("Clouds")->ChildCount(), 0);
    man.Get<PlayerTeleporter>()->TeleportTo({5, 0.1f, 5}, {});
    game.Seconds(2);
    // With the man out of the way the same crate comes down onto the block without being told.
    EXPECT_NEAR(piece->GetBoundsSafely().Min().y, 1, 0.03f);
}

TEST(BossLadderEntitiesSpawner, LaysCopiesOfAPropOfTheHouseInARingLargeEnoughAndUnpinned)
{
    PropGame game(R"(
- {template: props/small/apple, id: apple, position: [9, 1, 9], components: [HashtagContainer: {defaultHashtags: [hashtags/fixed]}]}
- name: Pieces
  id: pieces
  components:
  - BossLadderEntitiesSpawner: {targetEntities: [$apple/GameEntity], entityParent: $pieces/Transform, hashtagTypesToRemove: [hashtags/fixed], spawnTimes: 3}
)");
    game.Frames(3);
    auto& spawner = *game.Get<BossLadderEntitiesSpawner>("Pieces");
    spawner.CopySapwnFromTargets();
    // Checked before any time passes, because the copies are free to fall and roll afterwards. The
    // height is taken out, so only the distance from the centre counts, about 2.
    for (const GameEntity* piece : spawner.EntitiesSpawned())
        EXPECT_NEAR(ProjectOnPlane(piece->transform->Position(), Vec3::Up).Length(), 2, 0.55f);
    game.Seconds(1);
    ASSERT_EQ(spawner.object->ChildCount(), 3);
    for (GameEntity* piece : spawner.EntitiesSpawned()) {
        EXPECT_GT(piece->GetSizeRadius(), 0.29f);
        // The copies lose the hashtag that pins them, so physics moves them. The apple that they
        // were copied from must keep it, which the last check shows.
        EXPECT_FALSE(piece->Get<Rigidbody>()->Kinematic());
    }
    EXPECT_TRUE(game.Get<Rigidbody>("Apple")->Kinematic());
}

TEST(Boss, ByItselfGetsReadyHandsOutItsPropsAndCanBeEndedByTheScene)
{
    PropGame game(R"(
- name: Boss
  tag: Boss
  components:
  - BossSocial:
      settings: bosses/social/settings
      customizeProps: [merchandise: props/small/apple/0_apple, merchandise: props/large/wardrobe/2_wardrobe]
- name: Sign
  id: sign
  components:
  - UiText
  - LadderCube
  - BossCustomizePropSync: {index: 1, merchandise: [{target: $sign/LadderCube, call: TargetMerchandise, pass: true}]}
  - BossAgent
- {template: props/small/apple, components: [BossCustomizePropTextureDisplayer: {propIndex: 1}]}
)");
    game.Frames(5);
    const Boss& boss = *Boss::Instance();
    // Nobody has started the boss: it gets ready by itself within these frames, but is not
    // completed.
    EXPECT_TRUE(boss.ReadyToPlay());
    EXPECT_FALSE(boss.HasCompleted());
    // Index 1 is the second prop, the wardrobe. The sync passes it to the cube beside it, which
    // writes the name into the text.
    EXPECT_EQ(game.Get<UiText>("Sign")->Text(), "wardrobe");
    const Texture* grain = boss.customizeProps[1].Merchandise()->GetFirstTextureFromToyMaterials();
    // Without this check two missing textures would count as equal below.
    ASSERT_TRUE(grain);
    // The apple wears the texture of the wardrobe because its displayer names the same index.
    EXPECT_EQ(game.Get<GameEntity>("Apple")->RenderPartsInfo()->GetPartAt(0)->SharedMaterial()->MainTexture(),
        grain);

    // Sent to the sign and not to the boss: the BossAgent there has to pass it on.
    Send(game.Find("Sign"), "ForceComplete");
    game.Frames(2);
    EXPECT_TRUE(boss.HasFinishedEnding());
}

TEST(TargetUnitManager, AsksForAllButThreeAndIsNotHeldUpByThoseThatItCleared)
{
    PropGame game(R"(
- name: Targets
  id: targets
  components:
  - IntBehaviour
  - TargetUnitManager: {targetTemplate: bosses/ladder/marker, targetFinishedCount: $targets/IntBehaviour, maxFinishedCountBasedOnTargetCount: true}
  - TemplateSpawner: {template: props/small/apple, onInstantiate: [{target: $targets/TargetUnitManager, call: RegistNewTarget, pass: true}]}
)");
    auto& manager = *game.Get<TargetUnitManager>("Targets");
    game.Frames();
    // Each apple is registered with the manager as it is made, so five targets are known when the
    // maximum is set, and 5 less 3 makes 2.
    manager.Get<TemplateSpawner>()->Spawn(5);
    manager.SetMaxFinishedCountByTargetCount();
    std::string told;
    const EventToken full = manager.onTargetFinishedCountMax.Add([&] { told += "full "; });
    const EventToken all = manager.onCurrentTargetsFinished.Add([&] { told += "all "; });
    LogRecorder log;
    // Finishing target 3 a second time doesn't count, so nothing is told until 4 is finished as
    // the second one.
    for (const int index : {3, 3, 4}) {
        EXPECT_EQ(told, "");
        manager.Targets()[index]->IsFinished(true);
    }
    manager.ClearTargetsOnlyKeepFirst();
    game.Frames();
    EXPECT_EQ(manager.object->ChildCount(), 1);
    manager.Targets()[0]->IsFinished(true);
    // The first full came with target 4. Finishing the one that was kept goes beyond the maximum
    // and tells it again. Then comes all, because the targets cleared away unfinished are no
    // longer waited for.
    EXPECT_EQ(told, "full full all ");
}

TEST(BossReadChar, StaysReadThoughItWouldRecover)
{
    PropGame game;
    GameEntity* letter = game.Prop("block_red");
    letter->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/ticklish"));
    game.Frames(3);
    letter->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    // The damage comes first and takes the life down to 0. Only then is the character marked as
    // completed, which has to keep the life from growing back in the seconds that follow.
    letter->object->Add<BossReadChar>()->HasCompleted(true);
    game.Seconds(4);
    EXPECT_EQ(letter->HashtagStates().LifeProgress(), 0);
}

TEST(BossReadCharGroupCustomizer, MovesAParagraphAndSaysWhichPatternItsPlateWears)
{
    PropGame game("- template: bosses/read/paragraph");
    auto& group = *game.Get<BossReadCharGroup>("Paragraph");
    // Added to the template of the plate before the text is set, so that the plate made for the
    // text has a displayer to be set up.
    group.backgroundMerchandise->Template()->object->Add<BossCustomizePropTextureDisplayer>();
    BossReadCharGroupCustomizer customizer;
    customizer.overrideAlignment = BossReadCharGroupAlignment::TopRight;
    // The first value decides whether the displayer is enabled, the second is the index of its
    // prop.
    customizer.bgCustomizer = {false, 2};
    for (const bool overrideLayout : {false, true}) {
        customizer.overrideLayout = overrideLayout;
        customizer.Setup(group);
        // The alignment is filled in from the start, but it may be applied only when
        // overrideLayout is on, so the run without it comes first.
        EXPECT_EQ(group.alignment == BossReadCharGroupAlignment::TopRight, overrideLayout);
    }
    // The customizer ran before there was a text. Its choice has to be kept by the group and still
    // reach the plate that is looked up now.
    group.SetText(std::string("A"));
    const auto pattern = group.GetBelow<BossReadCharGroupBg>(true)->CustomizePropTextureDisplayer();
    ASSERT_TRUE(pattern);
    EXPECT_FALSE(pattern->Enabled());
    EXPECT_EQ(pattern->PropIndex(), 2);
}
