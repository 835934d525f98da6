// What transitions, tweens, shakes and variators do to the things that they drive.
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/core/RectTransform.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "framework/motion/shakes/ShakeSensor.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/motion/variators/Variator.h"
#include "tests/support/AssetGame.h"
#include "tests/support/Wired.h"

using namespace framework;

namespace {

// Looked up at the moment of reading, because a transition may have given the renderer a material
// of its own in place of the one set by the test.
Material& DrivenMaterial() { return *TestGame::Get<Renderer>("Driven")->SharedMaterial(); }
RectTransform& DrivenRect() { return *TestGame::Get<RectTransform>("Driven"); }

}

// Each case starts a scene with one driving component, sets the progress to 0.25 and reads the
// driven value. The expected number is out + (in - out) * 0.25, so swapped ends or a bent curve
// would show.
TEST(TransitionKinds, ShowAQuarterOfTheWayAsAQuarter)
{
    const auto told = [] {
        const std::string all = Overheard();
        // Takes the last number told. With no space in the text rfind gives npos, and npos + 1
        // wraps to 0, so the whole text is read.
        return std::stof(all.substr(all.rfind(' ') + 1));
    };
    // The widgets only work beside a manager that passes its progress on to them, so this goes in
    // front of their cases. The kinds that are managers themselves do without it.
    const std::string widgets = "WidgetTransitionManager: {outWhenAwake: false}, ";
    // CC is 204 of 255, or 0.8, so a quarter of the way from black is 0.2.
    const std::string greys = "{colors: [[0, '#000000'], [1, '#CCCCCC']], alphas: [[0, 1]]}";
    const struct
    {
        // Pasted into the component list of Driven as it stands, so an entry may hold several
        // components.
        std::string components;
        // Called only after the progress has been set, so it finds the objects of the scene that
        // is running then.
        std::function<float()> read;
        // Where an entry names both ends, the sum can be followed: red from 0.2 to 1 gives 0.2 +
        // 0.8 / 4 = 0.4, a width from 10 to 50 gives 20, and a number from 2 to 6 gives 3. Where
        // an end is left out, the number also pins down its default.
        float expected;
    } cases[] = {
        {widgets + "EnvColorTransitionWidget: {gradient: " + greys + "}",
            [] { return Environment::Current()->AmbientSky().r; }, 0.2f},
        {widgets +
                "EnvLightingColorsTransitionWidget: {inColors: {groundColor: [1, 0, 0, 1]}, outColors: "
                "{groundColor: [0.2, 0, 0, 1]}}",
            [] { return Environment::Current()->AmbientGround().r; }, 0.4f},
        {widgets + "EnvLightingIntensityTransitionWidget: {inIntensityMultiplier: 2}",
            [] { return Environment::Current()->AmbientIntensity(); }, 0.5f},
        {widgets + "EnvReflectionIntensityTransitionWidget",
            [] { return Environment::Current()->ReflectionIntensity(); }, 0.25f},
        {widgets + "MaterialFloatTransitionWidget: {outValue: 1, inValue: 0}",
            [] { return DrivenMaterial().Float("_Cutoff"); }, 0.75f},
        {widgets + "MaterialVector2TransitionWidget: {inValue: [4, 8]}",
            [] { return DrivenMaterial().MainTextureScale().y; }, 2},
        {widgets + "MaterialVector2TransitionWidget: {operation: SetTextureOffset}",
            [] { return DrivenMaterial().MainTextureOffset().x; }, 0.25f},
        {widgets + "ColorGradientTransitionWidget: {gradient: " + greys + "}",
            [] { return DrivenMaterial().Color().g; }, 0.2f},
        {widgets + "RectSizeTransitionWidget: {sizeDeltaIn: [50, 0], sizeDeltaOut: [10, 0]}",
            [] { return DrivenRect().SizeDelta().x; }, 20},
        {widgets + "FloatTransitionWidget: {outValue: 2, inValue: 6, onValueUpdate: @value}", told, 3},
        {"GenericValueTransitionManager: {outWhenAwake: false, inValue: -4, onValueUpdate: @value}", told,
            -1},
        {"UvTransitionManager: {outWhenAwake: false}", [] { return DrivenMaterial().MainTextureOffset().x; },
            0.75f},
        {"RectMoveTransitionManager: {outWhenAwake: false, anchorPosOut: [0, 80]}",
            [] { return DrivenRect().AnchoredPosition().y; }, 60},
        {"LerpsTransition: {outWhenAwake: false}, LerpVector2: {to: [8, 0], onValueChange: [{target: "
         "$driven/RectTransform, call: SizeDelta, pass: true}]}",
            [] { return DrivenRect().SizeDelta().x; }, 2},
        {"UvTransitionManager: {outWhenAwake: false}, TransitionManagerProgressSync: {valueTransition: "
         "$driven/UvTransitionManager}",
            [] { return NumberOn("Driven"); }, 0.25f},
    };
    for (const auto& [components, read, expected] : cases) {
        SCOPED_TRACE(components);
        // Driven starts inactive so that its material can be put in place before its components
        // wake.
        TestGame game(
            Wired("- {name: Driven, id: driven, active: false, components: [RectTransform, MeshRenderer, " +
                components + "]}\n"));
        // Leaves the whole test, not just this case, since the lookups below need a running scene.
        ASSERT_TRUE(game.hasBegun);
        Material* shared = Material::Make("Lit");
        game.Get<Renderer>("Driven")->SharedMaterial(shared);
        // Must come after the material is set: the components should wake with the one that is
        // checked for changes below.
        game.Find("Driven")->Active(true);
        // No frame passes between this and the reading, so the value has to reach its target at
        // once.
        game.Get<ValueTransitionManager>("Driven")->ProgressValue(0.25f);
        EXPECT_NEAR(read(), expected, 0.01f);
        EXPECT_EQ(shared->Float("_Cutoff"), 0) << "others who show the material are left alone";
        EXPECT_EQ(shared->MainTextureOffset(), Vec2());
    }
}

TEST(AudioTransitionManager, PlaysFromTheFirstMomentInUntilTheLastOut)
{
    TestGame game(
        "- {name: Hum, components: [AudioSource: {clip: sounds/lullaby, loop: true, playOnEnable: false}, "
        "AudioTransitionManager: {autoActivate: false, autoControl: AutoPlayStop, inAudioSetting: {volume: "
        "0.5}}]}\n");
    const AudioSource& hum = *game.Get<AudioSource>("Hum");
    EXPECT_FALSE(hum.IsPlaying());
    // The same checks serve both directions. Midway the sound plays at a volume between the ends;
    // afterwards it plays on at 0.5 or has stopped at 0. Going out, it must therefore not stop
    // before the fade is over.
    for (const bool isIn : {true, false}) {
        Order("Hum", "IsStateIn", isIn);
        game.Frames(15);
        EXPECT_TRUE(hum.IsPlaying());
        EXPECT_TRUE(hum.Volume() > 0 && hum.Volume() < 0.5f) << hum.Volume();
        game.Frames(45);
        EXPECT_EQ(hum.IsPlaying(), isIn);
        EXPECT_EQ(hum.Volume(), isIn ? 0.5f : 0);
    }
}

TEST(TransitionManagerSfx, SoundsForWhatTakesTimeAlsoWhenThatHidesIt)
{
    TestGame game(R"(
- name: Drawer
  components:
  - WidgetTransitionManager: {durationIn: 0.5}
  - TransitionManagerSfx: {inSoundDelay: 0.2, inSound: {defaultClip: sounds/pat_1}, outCompletedSound: {defaultClip: sounds/pat_2}}
)");
    // Changes made at once should be silent. The 20 frames after each are longer than the sound
    // delay of 0.2 s (12 frames), so a sound that was merely waiting would turn up in the history.
    for (const char* atOnce : {"TransitionIn", "TransitionOut"}) {
        Order("Drawer", atOnce, true);
        game.Frames(20);
    }
    Order("Drawer", "TransitionIn", false);
    // Six frames are 0.1 s, half of the delay, so nothing may have sounded yet.
    game.Frames(6);
    EXPECT_TRUE(Audio::History().empty());
    // Takes the way in to 36 frames, past its 0.5 s, so the way out starts from a finished state.
    game.Frames(30);
    Order("Drawer", "TransitionOut", false);
    game.Frames(40);
    // Stops the test on a wrong count, because the next lines index into the history.
    ASSERT_EQ(Audio::History().size(), 2u);
    EXPECT_EQ(Audio::History()[0].clip->Name(), "pat_1");
    EXPECT_EQ(Audio::History()[1].clip->Name(), "pat_2");
}

TEST(CurvePlayerFloat, FollowsThePlayerBesideItAndStaysAtTheEnd)
{
    TestGame game(Wired("- {name: Dial, components: [CurvePlayer: {time: 0.5}, CurvePlayerFloat: {valueFrom: "
                        "10, valueTo: 40, onValueUpdate: @value}]}\n"));
    // The curve takes 30 frames for 30 units, one unit a frame. After 15 frames it is at 10 + 15 =
    // 25, and the extra frame below adds about one, which the tolerance of 2 allows. The second
    // entry is read long after the end.
    for (const auto& [frames, value] : {std::pair{15, 25.0f}, {60, 40}}) {
        game.Frames(frames);
        // Throws away what was told so far, so that the text read below comes from a single frame.
        // If the player went quiet at its end, that text would have no number and stof would
        // throw.
        Overheard();
        game.Frames();
        EXPECT_NEAR(std::stof(Overheard()), value, 2);
    }
}

TEST(Shakers, FlashTellAndSlowTheGameUntilTheyGo)
{
    TestGame game(Wired(R"(
- name: Bell
  components:
  - Light
  - ShakeSensor
  - ColorShaker: {colorDefault: [1, 1, 1, 1]}
  - FloatShaker: {valueRange: {min: 0, max: 10}, onShakeFloat: @value}
  - TimeFreezeShaker
)"));
    game.Frames();
    // Keeps the sensor from sending shakes of its own beside the one given here.
    game.Get<ShakeSensor>("Bell")->Enabled(false);
    Overheard();
    // The shake has a length of 0.5 (0.3 and 0.4 at right angles). The number is halfway from 0 to
    // 10, so 5, and time slows to 1 - 0.5, while the light loses only the 0.3 along x.
    for (Shaker* shaker : game.Find("Bell")->GetAll<Shaker>())
        shaker->Shake({0.3f, 0.4f, 0});
    game.Frames();
    EXPECT_NEAR(game.Get<Light>("Bell")->Color().r, 0.7f, 0.001f) << "by the sideward part alone";
    EXPECT_EQ(Overheard(), "5");
    EXPECT_NEAR(Time::Scale(), 0.5f, 0.001f);
    // Taking the object away in mid-shake must give the game its normal speed back, or everything
    // after it would run slowly.
    game.Find("Bell")->Active(false);
    game.Frames();
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(MeshVariator, ChangesWhatIsSeenAndWhatIsTouched)
{
    TestGame game(R"(
- name: Pebble
  components:
  - MeshHolder: {mesh: common/shapes/cube}
  - MeshCollider
  - MeshVariator: {destroyOnAwake: false, bonusTargetMeshFilter: [$shadow/MeshHolder], variations: [{mesh: common/shapes/cube}, {mesh: common/shapes/sphere}]}
- {name: Shadow, id: shadow, components: [MeshHolder]}
)");
    // The sphere comes first, so both steps are real changes away from the mesh that was there.
    for (const int index : {1, 0}) {
        game.Get<Variator>("Pebble")->ApplyVariationAt(index);
        game.Frames(2);
        EXPECT_EQ(game.Get<MeshHolder>("Pebble")->SharedMesh()->Name(), index ? "sphere" : "cube");
        EXPECT_EQ(game.Get<MeshHolder>("Shadow")->SharedMesh(), game.Get<MeshHolder>("Pebble")->SharedMesh());
        // The point 0.45, 0.45 lies 0.64 from the middle: inside a cube that reaches 0.5 to each
        // side, but outside a sphere of radius 0.5. The ray thus tells which shape the collider
        // really has.
        EXPECT_EQ(bool(Physics::Raycast({0.45f, 3, 0.45f}, Vec3::Down, 9)), index == 0) << "at a corner";
    }
}

TEST(LocalRotationCopier, TakesOverSingleAngles)
{
    TestGame game(R"(
- {name: Left, id: left}
- {name: Right, rotation: [0, 0, 5], components: [LocalRotationCopier: {source: $left, axisX: Copy, axisY: Opposite, offset: [0, 90, 0]}]}
)");
    game.Find("Left")->transform->LocalEulers({10, 20, 30});
    game.Frames();
    // X is copied as 10, Y is -20 + 90 = 70, and Z is not named in the scene, so it keeps its own
    // 5.
    EXPECT_LT(Distance(game.Find("Right")->transform->LocalEulers(), {10, 70, 5}), 0.01f);
}

TEST(RingBoxesCylinderCollider, IsRoundFromEverySide)
{
    TestGame game(R"(
- name: Drum
  components: [RingBoxesCylinderCollider: {radius: 1, height: 2, twoBoxesPerChild: true, childAlignment: Bottom}]
  children: [{components: [BoxCollider, BoxCollider]}, {components: [BoxCollider, BoxCollider]}, {components: [BoxCollider, BoxCollider]}]
)");
    game.Frames(2);
    // Steps of 7 degrees do not divide the circle evenly, so the rays meet the faces at differing
    // spots, near their middles as well as their edges.
    for (float yaw = 0; yaw < 360; yaw += 7) {
        const Vec3 side = Quat::Euler(0, yaw, 0) * Vec3::Forward;
        // The ray starts 3 from the axis, so the surface must lie between 0.955 and 1.005 from it.
        // At a height of 1.9 it also shows that the drum stands on its origin, as one centred
        // there would end at 1.
        EXPECT_NEAR(Physics::Raycast(side * 3 + Vec3::Up * 1.9f, -side, 9).distance, 2.02f, 0.025f) << yaw;
    }
}

TEST(AnimationSampleVariator, FreezesItsTargetAtAMomentOfAClip)
{
    AssetGame game({{"dusk", "$type: AnimationClip"}}, R"(
- name: Lamp
  components: [AnimationSampleVariator: {destroyOnAwake: false, variations: [{clip: dusk, normalizedTime: 0.25}, {}]}]
  children: [{name: Shade, components: [Animator, MeshRenderer]}]
)");
    auto* dusk = Assets::Find("dusk", TypeOf<AnimationClip>())->As<AnimationClip>();
    // The clip is filled in after the scene has been read; the variation sees it because both use
    // the same clip object. A quarter of 2 seconds is 0.5, where a line from 1 down to 0 is at
    // 0.75.
    dusk->length = 2;
    dusk->curves = {{"", "Material", "_Color.g", Curve::Linear({{0, 1}, {2, 0}})}};
    game.Get<Renderer>("Shade")->SharedMaterial(Material::Make("Lit"));
    // The second variation has no clip, and applying it must leave the colour as the first one set
    // it.
    for (const int index : {0, 1}) {
        game.Get<Variator>("Lamp")->ApplyVariationAt(index);
        EXPECT_NEAR(game.Get<Renderer>("Shade")->SharedMaterial()->Color().g, 0.75f, 0.001f);
    }
}

TEST(SmbDelaySetTrigger, LeavesItsStateAfterAWhile)
{
    TestGame game("- {name: Cat, components: [Animator]}\n");
    Animator& cat = *game.Get<Animator>("Cat");
    cat.Controller(Create<AnimationController>("cat", [](AnimationController& controller) {
        controller.parameters = {{"", ParameterKind::Trigger, 0}};
        AnimationLayer& layer = controller.layers.emplace_back();
        layer.states.resize(2);
        layer.states[0].name = "Idle";
        layer.states[1].name = "Yawn";
        // Made through its type name, so no header of its own is needed. The test never raises the
        // trigger itself; the change of state has to come from this behaviour.
        layer.states[0].behaviours = {
            std::static_pointer_cast<StateBehaviour>(Types::Find("SmbDelaySetTrigger")->createShared())};
        layer.transitions = {{"Idle", "Yawn", "Tire", 9, -1, {{"", ConditionTest::True, 0}}}};
    }));
    // Still idle after 175 frames (2.9 s) and leaving after 305 (5.1 s), so the default delay must
    // lie between the two.
    game.Frames(175);
    EXPECT_FALSE(cat.IsInTransition(0));
    game.Frames(130);
    EXPECT_TRUE(cat.IsInTransition(0));
}
