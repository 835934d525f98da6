// The aids for tuning, rigging and trying out, which no story's scene has.
#include "engine/input/InputScript.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/ReflectionProbe.h"
#include "engine/system/Screen.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Button.h"
#include "framework/input/ShakeClips.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"
#include "tests/support/AssetGame.h"

using namespace game;

namespace {

// Reaches an operation by its name as text, so the tests need no header for the component that
// answers.
void Order(const char* name, const char* operation)
{
    Send(TestGame::Find(name), operation, Reach::Object, true);
}

}

// The stool comes first and is a Prop too, but has no light, so the panel must pass over it. The
// lamp's light sits on a child: the height is read from the lamp, the rest from the bulb.
TEST(EasyDebugGameEntityLight, ItsButtonsTuneTheFirstPropThatHasALight)
{
    TestGame game(R"(
- {name: Stool, tag: Prop, components: [GameEntity]}
- name: Lamp
  tag: Prop
  components: [GameEntity]
  children: [{name: Bulb, components: [Light: {kind: Point, range: 4, intensity: 1, shadows: Soft}]}]
- {name: Panel, components: [EasyDebugGameEntityLight]}
)");
    // Plays a real mouse press: the pointer moves in frame 1 and the button goes down in frame 2,
    // with five frames run so that the script is through before the next click. Columns are 110
    // apart from x 160, rows 40 apart from 15 below the screen's height, so click(1, 1) lands at x
    // 270 and at the height less 55.
    const auto click = [&game](int row, int button) {
        FileErrors errors("script");
        InputScript::Play(
            InputScript::Read(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 2, mouse: 0}}",
                                  160 + 110 * button, Screen::Height() - 15 - 40 * row),
                errors));
        game.Frames(5);
    };
    // Of the five clicks just one is in the second column, and of the numbers just one goes down:
    // the range, from 4 to 3.5. The height rises from 0 to 0.5 and the intensity from 1 to 1.25.
    click(0, 0), click(1, 1), click(2, 0), click(3, 0), click(4, 0);
    const Light* light = game.Get<Light>("Bulb");
    EXPECT_FLOAT_EQ(game.Find("Lamp")->transform->Position().y, 0.5f);
    EXPECT_FLOAT_EQ(light->Range(), 3.5f);
    EXPECT_FLOAT_EQ(light->Intensity(), 1.25f);
    EXPECT_EQ(light->Kind(), LightKind::Spot);
    EXPECT_EQ(light->OuterAngle(), 120);
    EXPECT_EQ(ToText(light->Shadows()), "None");
}

// One shared number stands for the length of whichever clip is shown. Showing bump has to load its
// 1 into the number, or adding 3 would not make 4. Showing fall has to load its 2 before anything
// is written back, or fall would take over the 4.
TEST(GamepadShakeClipsAdjuster, TunesOnlyTheClipThatIsShown)
{
    TestGame game(R"(
- {name: Length, id: length, components: [FloatBehaviour: {maxValue: 9}]}
- name: Tuner
  id: tuner
  components: [UiText, GenericTextDisplayer, GamepadShakeClipsAdjuster: {clipNameDisplayer: $tuner/GenericTextDisplayer, length: $length}]
)");
    auto *bump = Create<GamepadShakeClip>("vibration_soft_bump"), *fall = Create<GamepadShakeClip>("fall");
    bump->Length(1), fall->Length(2);
    game.Frames();
    const auto show = [&](GamepadShakeClip* clip) {
        Send(game.Find("Tuner"), "ActiveClip", clip, Reach::Object, true);
    };

    show(bump);
    // The part before the first underscore is dropped and the underscores turn into spaces, which
    // is why the text begins with a space.
    EXPECT_EQ(game.Get<UiText>("Tuner")->Text(), " soft bump");
    game.Get<FloatBehaviour>("Length")->Add(3);
    game.Frames();
    show(fall);
    game.Frames();
    EXPECT_EQ(bump->Length(), 4);
    EXPECT_EQ(fall->Length(), 2);
    show(nullptr);
    EXPECT_EQ(game.Get<UiText>("Tuner")->Text(), "None");
}

// The controller starts disabled, so in each pass the first SwitchEnabled turns it on and the
// second turns it off. Turning it on moves the selection to the tool's button, and turning it off
// returns it to whatever was selected before.
TEST(GmToolsJoystickController, LendsTheSelectionToTheToolsAndGivesItBack)
{
    TestGame game(R"(
- {name: Events, components: [EventSystem, InputModule]}
- name: Canvas
  components: [Canvas]
  children:
  - {name: Play, components: [UiImage, Button]}
  - {name: Tools, tag: GmTool, children: [{name: Cheat, components: [UiImage, Button: {navigation: {mode: None}}]}]}
- name: Pad
  id: pad
  components: [KeepChildSelectablesSelected: {enabled: false}, GmToolsJoystickController: {enabled: false, keepSelected: $pad}]
)");
    game.Frames();
    EventSystem& events = *EventSystem::Current();
    // The pass with false has to come last: it leaves Play inactive, and a further pass would
    // begin by selecting it. With Play gone there is nothing to give back, so the selection ends
    // up null.
    for (const bool isStillThere : {true, false}) {
        events.Selected(game.Find("Play"));
        Order("Pad", "SwitchEnabled");
        game.Frames(2);
        EXPECT_EQ(events.Selected(), game.Find("Cheat"));
        game.Find("Play")->Active(isStillThere);
        Order("Pad", "SwitchEnabled");
        game.Frames(2);
        EXPECT_EQ(events.Selected(), isStillThere ? game.Find("Play") : nullptr);
        // The button was set up without navigation and must be found that way again once the tools
        // are off.
        EXPECT_EQ(game.Get<Button>("Cheat")->Navigation().mode, NavigationMode::None);
    }
}

// The number has no value of its own in the scene, so the 12 can come only from the settings
// asset. After that the direction turns round: a 7 put into the number must arrive in the same
// asset within a frame.
TEST(RenderTuning, NumbersBeginAsTheSettingsAreAndThenRuleThem)
{
    AssetGame game({{"settings/rendering", "{$type: RenderSettings, shadowDistance: 12}"}}, R"(
- {name: Distance, id: distance, components: [FloatBehaviour: {maxValue: 99}]}
- name: Adjuster
  components: [RenderPipelineAdjuster: {pipelineAsset: settings/rendering, shadowDistance: $distance, allRenderFeatureSettings: [{}]}]
- {name: Probe, id: probe, components: [ReflectionProbe, ReflectionProbeAgent: {actor: $probe}]}
)");
    game.Frames();
    const RenderSettings& settings =
        *Assets::Find("settings/rendering", TypeOf<RenderSettings>())->As<RenderSettings>();
    auto* distance = game.Get<FloatBehaviour>("Distance");
    EXPECT_EQ(distance->Value(), 12);
    distance->Value(7);
    game.Frames();
    EXPECT_EQ(settings.shadowDistance, 7);

    Order("Probe", "SetTypeToRealtime");
    EXPECT_EQ(game.Get<ReflectionProbe>("Probe")->Mode(), ReflectionProbeMode::Realtime);
}

// By order, the inactive Tail does not count, so the first bone of Short is paired with Arm and
// turns to 20, not 10. Leg has no partner left and is passed over.
TEST(Skeletons, APoseGoesByOrderOrByNameAndLeavesOutWhatIsOff)
{
    TestGame game(R"(
- name: Model
  id: model
  children:
  - {name: Tail, active: false, rotation: [0, 10, 0]}
  - {name: Arm, position: [1, 0, 0], rotation: [0, 20, 0]}
  - {name: Leg, position: [2, 0, 0], rotation: [0, 30, 0]}
- {name: Short, id: short, components: [BonePoseCopy: {from: $model, to: $short}], children: [name: Bone]}
- name: Named
  components: [ChildTransformParameterSync: {targetRoot: $model, syncByName: true}]
  children: [name: Leg, name: Leg]
)");
    Order("Short", "Copy");
    EXPECT_NEAR(game.Find("Bone")->transform->Eulers().y, 20, 0.01f);
    // A pose copy takes the rotation alone: Arm stands at x 1, yet the bone stays at 0.
    EXPECT_EQ(game.Find("Bone")->transform->Position().x, 0);
    Order("Named", "SyncTransform");
    // By name, the first child takes Leg's x of 2, where going by order would have given it Arm's
    // 1. The second child of the same name gets nothing and stays at 0.
    EXPECT_EQ(game.Find("Named")->Child(0)->transform->Position().x, 2);
    EXPECT_EQ(game.Find("Named")->Child(1)->transform->Position().x, 0);
}

// Both spheres start in the same place, so unless their collision is ignored the kinematic rider
// would shove the walker off its course. At 1 unit a second, 60 frames bring the walker to x 1.
// The rider is allowed a wider error, since it follows.
TEST(Skeletons, AFollowerRidesInsideItsWalkerWithoutPushingIt)
{
    TestGame game(R"(
- {name: Walker, id: walker, components: [Rigidbody: {useGravity: false}, SphereCollider]}
- name: Rider
  id: rider
  components:
  - Rigidbody: {kinematic: true}
  - SphereCollider
  - TestRigidbodyFollowWalker: {walkerRigidbody: $walker, targetRigidbody: $rider, walkerIgnoreCollisionColliders: [$rider]}
)");
    game.Get<Rigidbody>("Walker")->Velocity({1, 0, 0});
    game.Frames(60);
    EXPECT_NEAR(game.Get<Rigidbody>("Walker")->Position().x, 1, 0.05f);
    EXPECT_NEAR(game.Get<Rigidbody>("Rider")->Position().x, 1, 0.1f);
}
