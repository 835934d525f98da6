// What drives, watches and draws a walker.
#include "engine/rendering/DebugLines.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/saves/SavableAssets.h"
#include "game/locomotion/crawlers/CrawlerSphereCheckTail.h"
#include "game/locomotion/ground/GroundDetector.h"
#include "tests/game/locomotion/Drive.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PlayInput.h"
#include "tests/support/Wired.h"

using namespace game;

TEST(StickyWalkerTestInput, SidlesEverFasterAndScenesHearOfIt)
{
    Drive drive(Wired(Box("floor", {0, -0.5f, 0}, {99, 1, 99})),
        "RayCrawler, StickyWalkerTestInput: {stickyWalker: $walker/StickyWalker}, "
        "StickyWalkerSidewardAcclerator, "
        "StickyWalkerNumberSync: {numberType: SidewardStrength}, StickyWalkerEventTrigger: {walker: "
        "$walker/StickyWalker, "
        "onSidewardStart: [{target: $eavesdropper, call: Hear, value: start}], onSidewardEnd: [{target: "
        "$eavesdropper, call: Hear, value: end}]}");
    drive.From({}, Vec3::Forward);
    PlayInput("[{frame: 1, key: Q, state: down}, {frame: 201, key: Q, state: up}, {frame: 211, key: E, "
              "state: down}]");
    const std::tuple<int, float, float> cases[] = {{20, -1, -2}, {175, -1, -6}, {10, 0, 0}, {20, 1, 2}};
    for (const auto& [frames, wish, speed] : cases) {
        drive.game.Frames(frames);
        EXPECT_EQ(NumberOn("walker"), wish);
        EXPECT_NEAR(drive.walker.LocalVelocity().x, speed, 0.05f);
    }
    EXPECT_EQ(Overheard(), "start end start");
}

TEST(StickyWalkerTestInputScreenDir, TurnsTowardTheMouseBeforeItSetsOff)
{
    Drive drive(Box("floor", {0, -0.5f, 0}, {99, 1, 99}) +
            "- {name: camera, tag: Main Camera, position: [0, 20, 0], rotation: [90, 0, 0], components: "
            "[Camera, InputMethodDetector]}\n",
        "RayCrawler, StickyWalkerScreenDirTurner, StickyWalkerScreenDirTurnerNumberSync: {actor: "
        "$walker/StickyWalkerScreenDirTurner}, "
        "StickyWalkerTestInputScreenDir: {walker: $walker/StickyWalker, screenDirTurner: "
        "$walker/StickyWalkerScreenDirTurner, "
        "moveInputSource: InputButton, moveInputButtonName: Jump, thresholdDeltaFacingAngleToStopMove: 10}");
    InputMethodDetector::OverrideInputMethod(InputMethod::KeyboardMouse);
    drive.From({}, Vec3::Forward);
    PlayInput("[{frame: 1, move: [1900, 540]}, {frame: 2, mouse: 0, state: down}, {frame: 9, key: Space, "
              "state: down}]");
    drive.game.Frames(62);
    EXPECT_NEAR(NumberOn("walker"), 60, 3);
    EXPECT_LT(drive.crawler.GroundPoint().Length(), 0.01f);
    drive.game.Frames(180);
    EXPECT_GT(drive.crawler.GroundPoint().x, 2);
    EXPECT_LT(NumberOn("walker"), 3);
}

TEST(RayCrawlerPositionByRigidbody, PutsTheWalkerOntoWhatItsBallTouchesIfThatCanBeClimbed)
{
    for (const std::string tag : {"Untagged", "Unclimbable"}) {
        Drive drive(Box("ledge", {5, 2.5f, 0}, {2, 1, 2}, {}, "tag: " + tag + ",") +
            Box("floor", {0, -0.5f, 0}, {2, 1, 2}) +
            "- {name: ball, id: ball, position: [5, 3.6, 0], components: [Rigidbody, SphereCollider, "
            "RayCrawlerPositionByRigidbody: {stickyWalker: $walker/StickyWalker, sphereCollider: "
            "$ball/SphereCollider}]}\n");
        LogRecorder quiet;
        drive.walker.Enabled(false);
        drive.crawler.Enabled(false);
        drive.crawler.groundHitMask = {1};
        TestGame::Find("ball")->Layer(2); // Or it would leave no room above what it touches.
        drive.game.Frames(30);
        EXPECT_LT(
            Distance(drive.walker.transform->Position(), tag == "Untagged" ? Vec3{5, 3, 0} : Vec3()), 0.05f)
            << tag;
    }
}

TEST(RayCrawlerDebugger, DrawsTheWayUpTheWallAhead)
{
    Drive drive(room, "RayCrawler, RayCrawlerDebugger: {walker: $walker/StickyWalker, drawNormals: false}");
    drive.From({3, 0, 0}, Vec3::Right);
    drive.Go(1);
    DebugLines::areShown = true;
    drive.walker.object->Components().back()->OnFrame();
    ASSERT_FALSE(DebugLines::Strokes().empty());
    EXPECT_LT(Distance(DebugLines::Strokes().back().to, {4, 2, 0}), 0.15f);
}

TEST(GroundDetectorPositioner, LiesOnTheGroundThatIsFeltOrElseHangsBesideTheDetector)
{
    TestGame game(room + R"(
- {name: bell, id: bell, position: [0, 0, 3]}
- {name: detector, id: detector, components: [GroundDetectorByRayCast: {segments: 8}]}
- name: palm
  components: [GroundDetectorPositioner: {groundDetector: $detector/GroundDetectorByRayCast, lookUpTarget: $bell, groundNormalType: Closest, groundedOffsetToGroundPoint: [0, 0, 0.1]}]
)");
    const Transform& palm = *game.Find("palm")->transform;
    game.Find("detector")->transform->Position({0, 0.4f, 1});
    game.Frames(10);
    EXPECT_LT(Distance(palm.Position(), {0, 0.1f, 1}), 0.01f);
    EXPECT_LT(Angle(palm.Up(), Vec3::Forward), 1);
    game.Find("detector")->transform->Position({0, 2, 0});
    game.Frames(10);
    EXPECT_LT(Distance(palm.Position(), {0, 2, 0}), 0.01f);
}

TEST(PhysicsOptimizeOptions, FollowTheSaveAndDoNotOutliveTheRun)
{
    {
        AssetGame game({{"eager", "{$type: SavableIntAsset, defaultValue: 1}"}},
            "- {name: Options, components: [PhysicsOptimizeOptions: {ignoreDetectInterval: eager}]}\n");
        game.Frames();
        EXPECT_TRUE(GroundDetector::ignoreDetectInterval);
        EXPECT_FALSE(CrawlerSphereCheckTail::useOverlapSphereCommand);
    }
    TestGame next;
    EXPECT_FALSE(GroundDetector::ignoreDetectInterval);
}
