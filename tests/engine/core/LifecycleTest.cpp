/*
 * Pins down the order in which components hear Create, Enable, Start, Disable and Destroy, also
 * when a hook itself switches, moves or destroys things. A Recorder notes each hook as
 * "object.Hook" and runs the action stored under that same text. The tests load a small panel, run
 * frames, and compare the trace they take. Trace and actions are static, so Begin has to come
 * before the scene is made, and Take drops the opening hooks where they don't matter. The last
 * test counts frames instead, to show who takes part in a pass.
 */
#include "tests/support/Recorder.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class Lifecycle : public testing::Test
{
protected:
    // Comes before the test body, because making a TestGame already runs the first hooks.
    void SetUp() override { Recorder::Begin(); }
    static std::string Take() { return Recorder::Take(); }
};

// Child(0) is left, which is active, and Child(1) is right, which sleeps and so has had no Create
// until something switches it on.
const char* const panelWithParts = R"(
- name: panel
  components: [Recorder]
  children:
  - name: left
    components: [Recorder]
  - name: right
    active: false
    components: [Recorder]
)";

}

TEST_F(Lifecycle, WakesParentsFirstAndStartsInTheNextFrame)
{
    TestGame game(panelWithParts);
    // Loading alone runs Create and Enable, and a parent has both before its child has its first.
    // Start waits for a frame, and the second frame doesn't repeat it.
    EXPECT_EQ(Take(), "panel.Create panel.Enable left.Create left.Enable");
    game.Frames(2);
    EXPECT_EQ(Take(), "panel.Start left.Start");
    game.Find("right")->Active(true);
    game.Frames();
    EXPECT_EQ(Take(), "right.Create right.Enable right.Start");
    Scenes::End();
    // All Disables come before the first Destroy, so in Disable the whole tree is still there.
    EXPECT_EQ(Take(), "panel.Disable left.Disable right.Disable panel.Destroy left.Destroy right.Destroy");
}

// Each case changes something from within a hook; the trace shows that nobody hears a thing twice or never.
TEST_F(Lifecycle, HooksMaySwitchAnything)
{
    struct Case
    {
        // The key of the hook in which the action runs, such as "panel.Enable".
        const char* when;
        std::function<void(Recorder&)> action;
        const char* trace;
    };
    // Switching the object off in Create keeps its own Enable and the children from following,
    // while disabling only the component leaves the children to wake. Destroy waits for the end of
    // the frame, so left still wakes but is gone before its Start. DestroyNow takes left before it
    // woke, and it hears Destroy without ever having had Create. An exception ends just the hook
    // that threw it.
    const Case cases[] = {
        {"panel.Create", [](Recorder& self) { self.object->Active(false); }, "panel.Create"},
        {"panel.Create", [](Recorder& self) { self.Enabled(false); },
            "panel.Create left.Create left.Enable left.Start"},
        {"panel.Create", [](Recorder& self) { self.object->Child(0)->SetParent(nullptr); },
            "panel.Create panel.Enable left.Create left.Enable panel.Start left.Start"},
        {"panel.Enable",
            [](Recorder& self) {
                // Without this, the Enable caused by Active(true) would run the same action again,
                // and so on without end.
                Recorder::actions.clear();
                self.object->Active(false);
                self.object->Active(true);
            },
            "panel.Create panel.Enable panel.Disable panel.Enable left.Create left.Enable panel.Start "
            "left.Start"},
        {"panel.Enable", [](Recorder& self) { Destroy(self.object->Child(0)); },
            "panel.Create panel.Enable left.Create left.Enable panel.Start left.Disable left.Destroy"},
        {"panel.Enable", [](Recorder& self) { DestroyNow(self.object->Child(0)); },
            "panel.Create panel.Enable left.Destroy panel.Start"},
        {"panel.Enable", [](Recorder&) { throw std::runtime_error("ends this hook only"); },
            "panel.Create panel.Enable left.Create left.Enable panel.Start left.Start"},
        {"panel.Start", [](Recorder& self) { self.object->Child(1)->Active(true); },
            "panel.Create panel.Enable left.Create left.Enable panel.Start right.Create right.Enable "
            "left.Start "
            "right.Start"},
    };
    LogRecorder quiet;
    for (const Case& one : cases) {
        Recorder::Begin();
        // The action must be in place before the game is made, since Create and Enable run while
        // the scene loads.
        Recorder::actions[one.when] = one.action;
        TestGame game(panelWithParts);
        game.Frames(2);
        EXPECT_EQ(Take(), one.trace) << one.when;
    }
}

TEST_F(Lifecycle, WhatIsSwitchedOnAndOffAtOnceNeverStarts)
{
    TestGame game(panelWithParts);
    game.Frames();
    Take();
    // Create, Enable and Disable run at once, but Start is put off to the next frame, and by then
    // the object is off.
    game.Find("right")->Active(true);
    game.Find("right")->Active(false);
    game.Frames(2);
    EXPECT_EQ(Take(), "right.Create right.Enable right.Disable");
    // Create has been used up, while Start is still owed and comes with this second activation.
    game.Find("right")->Active(true);
    game.Frames();
    EXPECT_EQ(Take(), "right.Enable right.Start");
}

TEST_F(Lifecycle, NothingWakesOnWhatIsBeingDestroyed)
{
    // Wakes a sleeping child and adds a new one while the panel is on its way out. Neither may get
    // Create or Enable, yet both get Destroy along with the rest.
    Recorder::actions["panel.Disable"] = [](Recorder& self) {
        self.object->Child(1)->Active(true);
        SceneObject::Make("late", self.object)->Add<Recorder>();
    };
    TestGame game(panelWithParts);
    game.Frames();
    Take();
    Destroy(game.Find("panel"));
    // Destroy only marks the panel; it can be found until the frame has ended.
    EXPECT_TRUE(game.Find("panel"));
    game.Frames();
    EXPECT_FALSE(game.Find("panel"));
    EXPECT_EQ(Take(), "panel.Disable left.Disable panel.Destroy left.Destroy right.Destroy late.Destroy");
}

TEST_F(Lifecycle, LastHooksMayDoAnything)
{
    struct Case
    {
        const char* when;
        std::function<void(Recorder&)> action;
        const char* trace;
    };
    // Moving left out of the tree no longer saves it. A component added during the Destroy hooks
    // gets a Destroy of its own at the end, which is the second panel.Destroy. Destroying left
    // early brings its Destroy forward but doesn't repeat it, and destroying what is already going
    // does nothing more.
    const Case cases[] = {
        {"panel.Disable", [](Recorder& self) { self.object->Child(0)->SetParent(nullptr); },
            "panel.Disable left.Disable panel.Destroy left.Destroy right.Destroy"},
        {"left.Destroy", [](Recorder& self) { self.object->Parent()->Add<Recorder>(); },
            "panel.Disable left.Disable panel.Destroy left.Destroy right.Destroy panel.Destroy"},
        {"left.Disable", [](Recorder& self) { DestroyNow(&self); },
            "panel.Disable left.Disable left.Destroy panel.Destroy right.Destroy"},
        {"panel.Destroy",
            [](Recorder& self) {
                DestroyNow(self.object);
                DestroyNow(&self);
            },
            "panel.Disable left.Disable panel.Destroy left.Destroy right.Destroy"},
    };
    for (const Case& one : cases) {
        Recorder::Begin();
        TestGame game(panelWithParts);
        game.Frames();
        Take();
        // Set only after the opening frame, so that the action meets nothing but the destruction
        // below.
        Recorder::actions[one.when] = one.action;
        Destroy(game.Find("panel"));
        game.Frames();
        EXPECT_EQ(Take(), one.trace) << one.when;
        // No root may remain, not even left, which one case makes a root halfway through.
        EXPECT_TRUE(Scenes::Active().Roots().empty()) << one.when;
    }
}

// A component that goes alone may take its object along, and can't leave work behind.
TEST_F(Lifecycle, ComponentsMayGoAlone)
{
    // The object is destroyed from within a hook of its own component. In Disable the component's
    // Destroy is still to come and ends up last; in Destroy it has been noted already, and the
    // children follow it.
    const std::pair<const char*, const char*> cases[] = {
        {"panel.Disable", "panel.Disable left.Disable left.Destroy right.Destroy panel.Destroy"},
        {"panel.Destroy", "panel.Disable panel.Destroy left.Disable left.Destroy right.Destroy"}};
    for (auto [when, trace] : cases) {
        Recorder::Begin();
        TestGame game(panelWithParts);
        game.Frames();
        Take();
        LogRecorder quiet;
        RoutineHandle work;
        Recorder::actions[when] = [&](Recorder& self) {
            // The lambda has no captures, and must not get any: the lambda object dies at the end
            // of this statement, while the routine's frame lives on and would read captures from
            // it.
            work = self.StartRoutine("Wait", []() -> Routine { co_await NextFrame(); }());
            DestroyNow(self.object);
        };
        Destroy(game.Get<Recorder>("panel"));
        game.Frames();
        EXPECT_FALSE(work.IsRunning());
        EXPECT_EQ(Take(), trace);
        EXPECT_FALSE(game.Find("panel"));
    }
}

TEST_F(Lifecycle, PanelsMayHideThemselvesUntilTheyAreShown)
{
    // With the panel off in its own Create, the children stay untouched as well, and the first
    // frame adds nothing.
    Recorder::actions["panel.Create"] = [](Recorder& self) { self.object->Active(false); };
    TestGame game(panelWithParts);
    game.Frames();
    EXPECT_EQ(Take(), "panel.Create");
    // The panel doesn't get a second Create; left, which never woke, gets its first.
    game.Find("panel")->Active(true);
    game.Frames();
    EXPECT_EQ(Take(), "panel.Enable left.Create left.Enable panel.Start left.Start");
    // As a state machine does that leaves its states in order.
    Recorder::actions["panel.Disable"] = [](Recorder& self) {
        // The panel is already off at this point, so right only has its flag set and wakes with
        // the panel later. Left has its one Disable here or from the panel, never both.
        self.object->Child(0)->Active(false);
        self.object->Child(1)->Active(true);
    };
    game.Find("panel")->Active(false);
    EXPECT_EQ(Take(), "panel.Disable left.Disable");
    // Panel and left had their Start before, so only right starts now.
    game.Find("panel")->Active(true);
    game.Frames();
    EXPECT_EQ(Take(), "panel.Enable right.Create right.Enable right.Start");
}

TEST_F(Lifecycle, ComponentsAddedByCodeAreReadyOnReturn)
{
    TestGame game;
    SceneObject* object = SceneObject::Make("lamp");
    // Create and Enable have run by the time Add returns, so the caller can use the component
    // straight away.
    object->Add<Recorder>();
    EXPECT_EQ(Take(), "lamp.Create lamp.Enable");
    object->Active(false);
    Take();
    // On an inactive object the new component stays silent. Activation then gives a single Create,
    // for the newcomer, and an Enable for each of the two.
    object->Add<Recorder>();
    EXPECT_EQ(Take(), "");
    object->Active(true);
    EXPECT_EQ(Take(), "lamp.Create lamp.Enable lamp.Enable");
}

namespace {

/// Counts its frames, and switches a neighbour in one of them.
class Counter : public Component
{
public:
    int frames = 0;
    std::function<void()> inFrame;
    void OnFrame() override
    {
        // Counted before the callback, so that a frame in which it throws still counts.
        ++frames;
        if (inFrame)
            inFrame();
    }
    DESCRIBE(Counter, Component, (frames))
};

/// Runs before all ordinary ones.
class EarlyCounter : public Counter
{
public:
    // Lower numbers go first. It has to be below the order of a plain Counter for the test to
    // hold.
    static constexpr int runOrder = -10;
    DESCRIBE(EarlyCounter, Counter, ())
};

}

TEST_F(Lifecycle, PassesGoOverWhatWasOnWhenTheyBegan)
{
    TestGame game;
    // Made before the early one, so that only runOrder, not the order of creation, can put it
    // second.
    auto* late = SceneObject::Make("late")->Add<Counter>();
    auto* early = SceneObject::Make("early")->Add<EarlyCounter>();
    game.Frames();
    EXPECT_EQ(early->frames, 1);
    EXPECT_EQ(late->frames, 1);

    // Runs before late has had its turn. Being on again isn't enough: late has left this pass, and
    // its count stays at 1 until the next.
    early->inFrame = [&] {
        late->object->Active(false);
        late->object->Active(true);
    };
    game.Frames();
    EXPECT_EQ(late->frames, 1) << "switched off before its turn";
    early->inFrame = [&] { throw std::runtime_error("ends this call only"); };
    LogRecorder quiet;
    // Early throws before late's turn, and late must get its frame all the same.
    game.Frames();
    EXPECT_EQ(late->frames, 2);
}
