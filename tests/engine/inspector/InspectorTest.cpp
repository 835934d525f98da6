/*
 * Drives the inspector as a user would, with scripted clicks and typing, and checks both the
 * inspected component and what the game hears. The fixture loads a small scene with the inspector
 * open. Its helpers look up a text among the controls drawn in the last frame, click where it
 * stood and run enough frames for the click to work. InspectedLamp counts frames, presses and
 * drawings, so the tests can tell whether input or time got through to the game.
 */
#include "engine/inspector/Inspector.h"
#include "engine/inspector/Controls.h"
#include "engine/meshes/Mesh.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

struct Span
{
    float least = 0.25f, most = 1;

    float Width() const { return most - least; }
    // Keeps most from falling below least: setting least to 4 raises a most of 1 to 4.
    void OnEdited() { most = std::max(least, most); }

    DESCRIBE(Span, void, (least, most), (Width, OnEdited))
};

/// A lamp that tells what the game hears of the mouse and the keys.
class InspectedLamp : public Component
{
public:
    enum class Mood
    {
        Calm,
        Wild
    };

    float brightness = 2;
    Vec3 way{0, 1.5f, 0};
    Mood mood = Mood::Calm;
    std::vector<Span> spans{{}};
    Ref<Transform> target;
    Ref<Material> paint;
    // A press adds one per frame in which anything went down, however many keys that were.
    int frames = 0, presses = 0, flickers = 0, drawings = 0;
    bool isPicked = false;

    // Differs from the field only in its capital letter. The inspector writes the field through
    // it, so a typed 99 ends as 10.
    void Brightness(float value) { brightness = std::min(value, 10.0f); }
    void Flicker() { ++flickers; }
    void Flicker(int times) { flickers += times; }
    float Heat() const { return brightness * 100; }

    void OnFrame() override
    {
        ++frames;
        presses += Input::AnyDown();
    }
    void OnDrawGuides(bool isPickedNow) override
    {
        isPicked = isPickedNow;
        ++drawings;
    }

    // Flicker has two overloads, and the casts pick which one each entry means.
    DESCRIBE(InspectedLamp, Component, (brightness, way, mood, spans, target, paint),
        ((void(float))Brightness, (void())Flicker, (void(int))Flicker, Heat))
};
DESCRIBE_ENUM(InspectedLamp::Mood, Calm, Wild)

class InspectorTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Inspector::Begin();
        Inspector::Open(true);
        Scenes::Load(TestGame::Write("inspected", R"(
- {name: Eye, tag: Main Camera, position: [0, 0, -5], components: [Camera]}
- name: Shelf
  children:
  - name: Lamp
    components:
    - BoxCollider: {isTrigger: true}
    - InspectedLamp
- {name: Pane, position: [0, 0, 3], components: [BoxCollider]}
- {name: Ball, position: [0, 0, 6], components: [MeshHolder, MeshRenderer]}
- {name: Far away, position: [0, 50, 0], components: [Camera: {fieldOfView: 20}]}
)"));
        // The controls are found through the last drawn frame, so frames have to run before the
        // first click.
        game.Frames(2);
        lamp = game.Get<InspectedLamp>("Lamp");
    }

    static Vec2 PlaceOf(std::string_view text, int number = 0)
    {
        // The count goes down only on a matching text, so number 1 finds the second one. Controls
        // measure y from the top and the mouse from the bottom, hence the subtraction.
        for (const Controls::Said& said : Controls::LastFrame())
            if (said.text == text && number-- == 0)
                return {said.place.x + 5, static_cast<float>(Screen::Height()) - said.place.Center().y};
        // Marks the test as failed but goes on, so a place still has to be returned.
        ADD_FAILURE() << text << " isn't shown";
        return {};
    }
    static bool Says(std::string_view text)
    {
        return std::ranges::any_of(Controls::LastFrame(),
            [&](const Controls::Said& said) { return said.text.find(text) != std::string::npos; });
    }
    void Click(Vec2 place)
    {
        PlayInput(
            Strings::Format("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 2, mouse: 0}}", place.x, place.y));
        // The press comes in frame 2 and its release a frame later. The rest lets the inspector
        // react and draw anew, so that the next PlaceOf finds current texts.
        game.Frames(5);
    }
    void Click(std::string_view text, int number = 0) { Click(PlaceOf(text, number)); }
    void Type(std::string_view text)
    {
        PlayInput(Strings::Format("- {{frame: 1, type: \"{0}\"}}\n- {{frame: 2, key: Return}}", text));
        game.Frames(5);
    }

    TestGame game;
    InspectedLamp* lamp = nullptr;
};

}

TEST_F(InspectorTest, PicksWhatIsClickedAndThenWhatLiesBehindIt)
{
    const Vec2 middle{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
    game.Get<MeshHolder>("Ball")->SharedMesh(Mesh::BuiltIn("sphere"));
    game.Get<MeshRenderer>("Ball")->SharedMaterial(Material::Make("Lit"));
    // Ball lies farthest back at z = 6 but has a visible mesh. Pane is a bare collider and Lamp a
    // trigger. Clicking the same spot goes on to the next and after the third begins again.
    for (const char* name : {"Ball", "Pane", "Lamp", "Ball", "Pane", "Lamp"}) {
        Click(middle);
        EXPECT_EQ(Inspector::Picked(), game.Find(name)) << "seen, then solid, then only a trigger";
    }
    EXPECT_TRUE(lamp->isPicked);
    EXPECT_EQ(lamp->presses, 0) << "the game heard of it";

    Click("find a name or a class");
    Type("camera");
    Click("Far away");
    EXPECT_EQ(Inspector::Picked(), game.Find("Far away"));
    EXPECT_FALSE(lamp->isPicked);
}

TEST_F(InspectorTest, ChangesWhatIsWritten)
{
    Inspector::Pick(lamp->object);
    game.Frames(2);
    // These are line numbers in the written scene file, so adding a line above the lamp in SetUp
    // changes them.
    EXPECT_TRUE(Says("inspected.yaml:7"));
    Click("InspectedLamp");
    EXPECT_TRUE(Says("inspected.yaml:10"));
    // The order matters, as each row clicks a text left by the row before: 5.5 typed in the first
    // gives the read-out 5.5 * 100 = 550 and is itself clicked in the third. Rows without a
    // written text only click, some to unfold a list or a choice.
    const struct
    {
        const char *shown, *written;
        std::function<bool()> isRight;
    } cases[]{
        {"2", "5.5", [&] { return lamp->brightness == 5.5f; }},
        {"550", nullptr, [] { return true; }},                 // A read-out.
        {"5.5", "99", [&] { return lamp->brightness == 10; }}, // Through the operation of its name.
        {"[0, 1.5, 0]", "[1, 2, 3.25]", [&] { return lamp->way == Vec3(1, 2, 3.25f); }},
        {"[1, 2, 3.25]", "far",
            [&] { return lamp->way == Vec3(1, 2, 3.25f) && Says("expected a list of 3 numbers"); }},
        {"none", "Far away", [&] { return lamp->target == game.Find("Far away")->transform; }},
        {"Calm", nullptr, [] { return true; }},
        {"Wild", nullptr, [&] { return lamp->mood == InspectedLamp::Mood::Wild; }},
        {"1 entry", nullptr, [] { return true; }}, {"Span", nullptr, [] { return true; }},
        {"0.75", nullptr, [] { return true; }}, // A read-out of the record.
        {"0.25", "4", [&] { return lamp->spans[0].least == 4 && lamp->spans[0].most == 4; }}, // Corrected.
    };
    for (const auto& [shown, written, isRight] : cases) {
        SCOPED_TRACE(shown);
        Click(shown);
        if (written)
            Type(written);
        EXPECT_TRUE(isRight());
    }
    EXPECT_EQ(lamp->presses, 0) << "the game heard of it";
}

TEST_F(InspectorTest, OpensAssetsWhereTheyAreUsed)
{
    lamp->paint = Material::Make("Lit");
    Inspector::Pick(lamp->object);
    game.Frames(2);
    Click("InspectedLamp");
    EXPECT_FALSE(Says("renderQueue"));
    Click("open");
    EXPECT_TRUE(Says("renderQueue"));
}

// Three presses reach the game: Alt itself, the click while Alt is held, and W. The last click
// comes after Alt is up and stays with the inspector.
TEST_F(InspectorTest, LeavesKeysAndClicksWithAltToTheGame)
{
    PlayInput("- {frame: 1, key: LeftAlt, state: down}\n- {frame: 3, mouse: 0}\n"
              "- {frame: 6, key: LeftAlt, state: up}\n- {frame: 9, key: W}\n- {frame: 12, mouse: 0}");
    game.Frames(15);
    EXPECT_EQ(lamp->presses, 3);
}

TEST_F(InspectorTest, CallsOperations)
{
    Inspector::Pick(lamp->object);
    game.Frames(2);
    Click("InspectedLamp");
    Click("Flicker");
    EXPECT_EQ(lamp->flickers, 1);
    // The second Flicker takes a number, whose field lies 200 units to the right of its name.
    // Calling it with 20 adds to the one flicker before: 21.
    const Vec2 second = PlaceOf("Flicker", 1);
    Click(second + Vec2(200, 0));
    Type("20");
    Click(second);
    EXPECT_EQ(lamp->flickers, 21);
}

// F9 stops the game's frames and its clock while the inspector goes on drawing. Each F10 lets one
// frame through, so twenty frames with two presses advance the lamp by 2.
TEST_F(InspectorTest, StopsTimeAndGoesOnStepByStep)
{
    PlayInput("- {frame: 1, key: F9}\n- {frame: 3, key: W}");
    game.Frames(3);
    const int frames = lamp->frames;
    const float now = Time::Now();
    Inspector::Pick(lamp->object);
    game.Frames(20);
    EXPECT_EQ(lamp->frames, frames);
    EXPECT_EQ(Time::Now(), now);
    EXPECT_TRUE(lamp->isPicked) << "drawings go on";

    PlayInput("- {frame: 1, key: F10}\n- {frame: 5, key: F10}");
    game.Frames(20);
    EXPECT_EQ(lamp->frames, frames + 2);
    // W went down while time stood still and isn't delivered later with the steps.
    EXPECT_EQ(lamp->presses, 0);

    PlayInput("- {frame: 1, key: F12}\n- {frame: 5, key: W}");
    game.Frames(10);
    EXPECT_FALSE(Inspector::IsOpen());
    // F9 isn't pressed again, so it is closing with F12 that sets time going. Two of the frames
    // counted here are the single steps.
    EXPECT_GT(lamp->frames, frames + 8) << "closed, it lets the game go on";
    EXPECT_EQ(lamp->presses, 1);
    const int drawings = lamp->drawings;
    game.Frames(5);
    EXPECT_EQ(lamp->drawings, drawings);
}
