/*
 * Loads, replaces, keeps and unloads scenes while a game runs. TestGame::Write stores a text as a
 * scene and gives back the path under which it can be loaded. Loading and unloading are requests
 * carried out by the frame loop, so the tests run a frame between asking and checking. Recorder
 * traces show in which order the old things go and the new ones come, and handles and scene values
 * taken beforehand show what has survived.
 */
#include "tests/support/Recorder.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Loads a room beside the scene, hides it and moves one thing out, as changing rooms does.
class RoomChanger : public Component
{
public:
    // Static, so that the test can set the path before the routine starts and read the result
    // afterwards.
    static inline std::string path, trace;

    Routine Change()
    {
        const bool isThere = co_await Scenes::LoadAsync(path, LoadMode::Additive);
        trace = isThere ? "there" : "missing";
        if (!isThere)
            co_return;
        // Hides the room in the same step in which it arrived, ahead of its Start hooks.
        for (SceneObject* root : Scenes::ByName(path).Roots())
            root->Active(false);
        co_await NextFrame();
        trace += " next";
    }

    DESCRIBE(RoomChanger, Component, ())
};

}

TEST(SceneLoading, ReplacesAllButWhatIsKept)
{
    Recorder::Begin();
    TestGame game("- {name: old, components: [Recorder]}");
    SceneObject* kept = SceneObject::Make("kept");
    // Moves the object to the scene of kept things, which loading in place of the others doesn't
    // touch.
    KeepAcrossLoads(kept);
    kept->Add<Recorder>();
    const Scene first = Scenes::Active();
    Recorder::Take();

    Scenes::Load(TestGame::Write("second", "- {name: new, components: [Recorder]}"));
    // Load has only asked so far; the old scene is active until the frame.
    EXPECT_EQ(Scenes::Active(), first);
    game.Frames();
    // The old scene is gone completely before the new one wakes. The starts come last, with the
    // kept object first, as it was there earlier.
    EXPECT_EQ(Recorder::Take(), "old.Disable old.Destroy new.Create new.Enable kept.Start new.Start");
    EXPECT_NE(Scenes::Active(), first);
    EXPECT_FALSE(first.IsLoaded());
    EXPECT_EQ(kept->Scene(), Scenes::Kept());
    // The scene of kept objects isn't counted.
    EXPECT_EQ(Scenes::Count(), 1);

    Scenes::Load(Scenes::Active().Name());
    const Scene second = Scenes::Active();
    game.Frames();
    EXPECT_NE(Scenes::Active(), second) << "the same file again is another scene";
}

TEST(SceneLoading, BrokenOrMissingScenesChangeNothing)
{
    TestGame game("- {name: old}");
    LogRecorder log;
    // Both mistakes must be reported, so reading goes on after the first. The misspelled key has
    // to stay as it is, because the expected message quotes it, and the expected line numbers are
    // two higher than the lines in this string.
    auto broken = Scenes::LoadAsync(
        TestGame::Write("broken", "- name: a\n  componets: [Recorder]\n- {name: b, layer: Nowhere}"));
    auto missing = Scenes::LoadAsync("Nowhere");
    game.Frames();
    // A failed load also counts as done, so whoever waits for it isn't held up for ever.
    EXPECT_TRUE(broken->IsDone() && broken->Failed() && missing->IsDone() && missing->Failed());
    EXPECT_TRUE(game.Find("old"));
    EXPECT_TRUE(log.Contains("broken.yaml:4: an object has no componets"));
    EXPECT_TRUE(log.Contains("broken.yaml:5: there is no layer"));
    EXPECT_TRUE(log.Contains("Nowhere"));
}

TEST(SceneLoading, WaitsForLeaveToGoOn)
{
    TestGame game("- {name: old}");
    auto load = Scenes::LoadAsync(TestGame::Write("second", "- {name: new}"));
    // Has to come before the next frame, which could otherwise finish the load. Progress then
    // stands at 0.9, with the old scene still in place.
    load->AllowActivation(false);
    game.Frames(3);
    EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
    EXPECT_TRUE(game.Find("old"));
    load->AllowActivation(true);
    game.Frames();
    EXPECT_TRUE(load->IsDone());
    EXPECT_TRUE(game.Find("new"));
}

TEST(SceneLoading, RoutinesGoOnBeforeAnythingStarts)
{
    Recorder::Begin();
    TestGame game("- {name: changer, components: [RoomChanger]}");
    // Must be set before StartRoutine, which runs Change at once as far as the load and so reads
    // the path.
    RoomChanger::path = TestGame::Write("room", "- {name: wall, components: [Recorder]}");
    auto* changer = game.Get<RoomChanger>("changer");
    changer->StartRoutine("Change", changer->Change());
    game.Frames(3);
    EXPECT_EQ(RoomChanger::trace, "there next");
    // There is no wall.Start: the routine goes on right after the load and hides the wall before
    // the starts of that frame.
    EXPECT_EQ(Recorder::Take(), "wall.Create wall.Enable wall.Disable");
    Scenes::Unload(Scenes::ByName(RoomChanger::path));
    game.Frames();
    // The wall was hidden before, so it has had its Disable and gets only Destroy.
    EXPECT_EQ(Recorder::Take(), "wall.Destroy");
}

TEST(SceneLoading, ObjectsMadeBeforeTheFirstSceneJoinIt)
{
    Scenes::End();
    // Begins the engine without a scene, which a TestGame wouldn't allow: it brings one along.
    // Objects made in this gap are active at once.
    StartUp::Headless().Begin();
    SceneObject* early = SceneObject::Make("early");
    SceneObject* keeper = SceneObject::Make("keeper");
    KeepAcrossLoads(keeper);
    EXPECT_TRUE(early->ActiveInHierarchy());
    // The scene is empty, so what it holds afterwards came from before it. The early object moves
    // into it, while the keeper stays with the kept ones.
    ASSERT_TRUE(Scenes::Begin(TestGame::Write("first", "")));
    EXPECT_EQ(early->Scene(), Scenes::Active());
    EXPECT_EQ(keeper->Scene(), Scenes::Kept());
    FrameLoop::Quit();
}

TEST(SceneLoading, KeptObjectsStayWithWhatTheyHold)
{
    Recorder::Begin();
    TestGame game("- {name: shelf}");
    SceneObject* kept = SceneObject::Make("kept");
    KeepAcrossLoads(kept);
    SceneObject* part = SceneObject::Make("part", kept);
    // Without a parent the part becomes a root of the scene it was in, which is the kept one and
    // not the active one.
    part->SetParent(nullptr);
    EXPECT_EQ(part->Scene(), Scenes::Kept()) << "a root of where it was";
    Ref<SceneObject> lent = SceneObject::Make("lent", game.Find("shelf"));
    LogRecorder log;
    // Lent has a parent, and only roots can be kept. The call warns and changes nothing, so lent
    // goes with its shelf in the next load.
    KeepAcrossLoads(lent);
    EXPECT_EQ(log.Count(LogKind::Warning), 1);

    Scenes::Load(TestGame::Write("second", ""));
    game.Frames();
    EXPECT_EQ(part->Scene(), Scenes::Kept());
    EXPECT_FALSE(lent) << "went with the shelf it lay on";

    // What the last ones make as they go must not live on into another run.
    Recorder::actions["kept.Destroy"] = [](Recorder&) { SceneObject::Make("late")->Add<Recorder>(); };
    kept->Add<Recorder>();
    Recorder::Take();
    Scenes::End();
    // End goes on until nothing is left: the late object wakes normally during the clean-up, and
    // is then taken down as well before End returns.
    EXPECT_EQ(
        Recorder::Take(), "kept.Disable kept.Destroy late.Create late.Enable late.Disable late.Destroy");
}

TEST(SceneLoading, UnloadingSparesWhatWasMovedOut)
{
    TestGame game("- {name: hand}");
    const std::string path = TestGame::Write("room", "- {name: ball}\n- {name: wall}");
    Scenes::Load(path, LoadMode::Additive);
    game.Frames();
    const Scene room = Scenes::ByName(path);
    // Both handles are taken before the ball moves, since moving it changes the room's list of
    // roots.
    Ref<SceneObject> ball = room.Roots()[0], wall = room.Roots()[1];
    // Under a parent from another scene the ball belongs to that scene, so unloading the room
    // takes only the wall.
    ball->SetParent(game.Find("hand"));
    Scenes::Unload(room);
    game.Frames();
    EXPECT_TRUE(ball);
    EXPECT_FALSE(wall);
}
