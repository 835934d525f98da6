/*
 * Checks components that help to build scenes. Some remove themselves or stay idle once the game
 * runs, others fill their empty fields from what is around them or do so on command. The tests
 * build a small scene from text, run it or send a command, and read the outcome back, often as
 * text through a path of object, component and field. Tables of cases get a new game for each row,
 * so that no row sees what another has left. The last tests check helpers for mirroring, textures,
 * conditions and baked meshes.
 */
#include "engine/core/Watch.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/App.h"
#include "framework/motion/shapes/CombineMeshForMaterial.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/scene/authoring/MirrorColliders.h"
#include "framework/scene/authoring/TexturesCompositor.h"
#include "framework/scene/authoring/VisibleByMultiProperties.h"
#include "tests/support/Wired.h"

using namespace framework;

TEST(Authoring, WhatOnlyAnEditorNeedsIsGoneInTheGame)
{
    TestGame game(R"(
- name: Crate
  components: [EditorComment, PropertiesShortcut, MirrorColliders, TemplateEditorDuplicator, TemplateInstancesCategorizer,
    BoxColliderByPoints, ChamferCubeCollider, ChamferPlaneCollider, PositionByTube]
- name: Sorted
  active: false
  components: [TemplateInstancesCategorizer]
  children: [{name: Lamps, position: [1, 2, 3], children: [{name: Lamp, position: [1, 0, 0]}]}]
)");
    game.Frames(2);
    // Crate lists nine components, so a count of 1 means that they are gone after two frames.
    EXPECT_EQ(game.Find("Crate")->Components().size(), 1u);
    // Sorted is inactive and has kept its component, which therefore still takes the command.
    // Lamps goes back to the origin and its offset moves into Lamp, 1 + 1 = 2 along x, so that
    // Lamp stays where it was in the world.
    Send(game.Find("Sorted"), "ResetCategoryTransform");
    EXPECT_EQ(game.Find("Lamp")->transform->LocalPosition(), (Vec3{2, 2, 3}));
    EXPECT_EQ(game.Find("Lamp")->transform->Position(), (Vec3{2, 2, 3}));
}

TEST(Authoring, WhatAnEditorHasStoredIsReadAndChangesNothing)
{
    TestGame game(R"(
- {name: Lid, id: lid}
- name: Crate
  position: [1, 2, 3]
  components:
  - DrawChildCollidersGizmos: {drawMethod: Solid, includeChildren: false}
  - TemplateEditorSpawner: {template: $lid}
  - ChildrenTransformer: {childrenDepth: 2}
  - SyncCameraWithSceneView: {syncFov: true, smoothTime: 0.1}
  - ChildTemplateVariator: {applyOn: Created, variations: [{name: Open, childTemplate: $lid, exclusive: false}]}
  - ReplaceVariator: {applyOn: Enabling, variations: [{name: Only a lid, template: $lid}]}
)");
    // The game must begin at all first: these components have stored fields that the scene reader
    // has to accept.
    ASSERT_TRUE(game.hasBegun);
    game.Frames(2);
    // Only Lid and Crate are there. Neither the spawner nor the two variators have made anything
    // from the lid, though their settings name moments to act at.
    EXPECT_EQ(Scenes::Active().Roots().size(), 2u);
    EXPECT_EQ(game.Find("Crate")->ChildCount(), 0);
    EXPECT_EQ(game.Find("Crate")->transform->Position(), (Vec3{1, 2, 3}));
}

TEST(Authoring, WhatIsNewTakesWhatItFindsAround)
{
    // A row gives the components of Thing, the field to read and the text expected there. Without
    // a command beside it the state gets a SequenceCommand, with a WaitTimeCommand there it takes
    // that one. What the scene sets stays: posFull keeps its zeros while posEmpty takes the
    // position of Thing.
    const struct
    {
        const char *components, *path, *value;
    } cases[] = {
        {"GoFsmCommandState", "GoFsmCommandState.stateCommand", "Thing (SequenceCommand)"},
        {"GoFsmCommandState, WaitTimeCommand", "GoFsmCommandState.stateCommand", "Thing (WaitTimeCommand)"},
        {"GoFsmTransitionState", "GoFsmTransitionState.stateTransition", "Thing (SimpleTransitionManager)"},
        {"AudioFadePlayer", "AudioFadePlayer.isPlaying", "Thing (BoolBehaviour)"},
        {"MoveProgressBar: {posFull: [0, 0, 0]}", "MoveProgressBar.posEmpty", "(1, 2, 3)"},
        {"MoveProgressBar: {posFull: [0, 0, 0]}", "MoveProgressBar.posFull", "(0, 0, 0)"},
        {"ScrollRectAgent, ScrollView", "ScrollRectAgent.actor", "Thing (ScrollView)"},
        {"EnvLightingIntensityTransitionWidget", "EnvLightingIntensityTransitionWidget.inIntensityMultiplier",
            "7"},
        {"EnvLightingColorsTransitionWidget", "EnvLightingColorsTransitionWidget.inColors.groundColor",
            "(0, 1, 0, 1)"},
        {"CapsuleController: {slopeLimit: 30}, CharacterMotorJumper",
            "CharacterMotorJumper.slopeLimitForJump", "30"},
    };
    // Thing is never activated, so its fields must be filled without that. The ambient values
    // below are what the two lighting widgets are to pick up.
    for (const auto& [components, path, value] : cases) {
        TestGame game("- {name: Thing, active: false, position: [1, 2, 3], components: [" +
            std::string(components) +
            "]}\nenvironment: {ambientIntensity: 7, ambientGround: [0, 1, 0, 1]}\n");
        EXPECT_EQ(ReadPath("Thing/" + std::string(path)), value) << components;
    }
}

TEST(Authoring, CommandsOfAnEditorCanBeCalled)
{
    // A row adds the command to send before the field is read. SortKeyPoints puts start, with 1,
    // ahead of end, with 2, although the scene lists them the other way round.
    const struct
    {
        const char *components, *command, *path, *value;
    } cases[] = {
        {"MoveProgressBar: {posFull: [0, 0, 0]}", "SetPositionFull", "MoveProgressBar.posFull", "(1, 2, 3)"},
        {"NumberBehaviourKeyPointsEvaluator: {keyPoints: [[end, 2, 0], [start, 1, 0]]}", "SortKeyPoints",
            "NumberBehaviourKeyPointsEvaluator.keyPoints.0.name", "start"},
        {"LerpVector3", "ReadToValue", "LerpVector3.to", "(1, 2, 3)"},
        {"LerpFloat: {type: FloatBehaviour}, FloatBehaviour: {currentValue: 0.5}", "ReadFromValue",
            "LerpFloat.from", "0.5"},
        {"LerpFloat: {type: AudioVolume}, AudioSource: {volume: 0.25}", "ReadToValue", "LerpFloat.to",
            "0.25"},
    };
    for (const auto& [components, command, path, value] : cases) {
        TestGame game("- {name: Thing, active: false, position: [1, 2, 3], components: [" +
            std::string(components) + "]}\n");
        Order("Thing", command);
        EXPECT_EQ(ReadPath("Thing/" + std::string(path)), value) << components;
    }
}

TEST(Authoring, AMaterialsValueIsOnlyTakenWhileNothingPlays)
{
    TestGame game("- {name: Pane, components: [MeshHolder, MeshRenderer, MaterialFloatTransitionWidget]}\n");
    Material* glass = Create<Material>("glass");
    glass->Float("_Cutoff", 0.25f);
    game.Get<Renderer>("Pane")->SharedMaterial(glass);
    // The round with play on must come first. It finds the widget's 1 untouched, while the other
    // round takes 0.25 from the material and would leave that behind.
    for (const bool isPlaying : {true, false}) {
        App::IsPlaying(isPlaying);
        game.Get<TransitionWidget>("Pane")->SaveStateProperties(true);
        // Play is switched on again before reading, which also leaves the global flag on for the
        // tests that follow.
        App::IsPlaying(true);
        EXPECT_EQ(ReadPath("Pane/MaterialFloatTransitionWidget.inValue"), isPlaying ? "1" : "0.25");
    }
}

TEST(MirrorAxis, MirrorsPointsAndTurnsBoxes)
{
    // Mirroring comes before turning. In the second row 1, 2, 3 becomes 1, -2, 3 by y, then the
    // turn about x swaps y and z to 1, 3, -2. A size has no sign to flip, and its turns follow one
    // another: in the last row 1, 2, 3 becomes 1, 3, 2, then 2, 3, 1, then 3, 2, 1.
    const struct
    {
        MirrorColliders::MirrorAxis axis;
        Vec3 way, size;
    } cases[] = {{{.x = true}, {-1, 2, 3}, {1, 2, 3}},
        {{.y = true, .xAxisRotate = true}, {1, 3, -2}, {1, 3, 2}},
        {{.xAxisRotate = true, .yAxisRotate = true}, {3, 3, 1}, {2, 3, 1}},
        {{.xAxisRotate = true, .yAxisRotate = true, .zAxisRotate = true}, {2, 1, 1}, {3, 2, 1}}};
    // A centre away from the origin shows that only the offset is mirrored: 11 along x becomes 9
    // in the first row, not -11.
    const Vec3 center{10, 20, 30};
    for (const auto& [axis, way, size] : cases) {
        EXPECT_EQ(axis.MirrorPoint(center + Vec3{1, 2, 3}, center), center + way);
        EXPECT_EQ(axis.GetBoxSizeAfterAxisRotation({1, 2, 3}), size);
    }
}

TEST(TexturesCompositor, TakesColoursFromOneAndOpacityFromTheOther)
{
    TestGame game;
    auto* compositor = Create<TexturesCompositor>();
    compositor->rgb = Texture2D::Make(Image{2, 1, 3, {1, 2, 3, 4, 5, 6}});
    // The two images differ in shape, 2 by 1 and 1 by 2, but hold two pixels each. These are
    // paired in order, so the opacities 7 and 8 follow the first and second colour.
    compositor->alpha = Texture2D::Make(Image{1, 2, 4, {0, 0, 0, 7, 0, 0, 0, 8}});
    EXPECT_EQ(compositor->Composite()->Level().pixels, (std::vector<uint8_t>{1, 2, 3, 7, 4, 5, 6, 8}));
    // A single pixel cannot give opacity to two, so there is no result.
    compositor->alpha = Texture2D::Make(1, 1);
    EXPECT_FALSE(compositor->Composite());
}

TEST(VisibleByMultiProperties, SkipsWhatHasNoOperator)
{
    LogRecorder log;
    VisibleByMultiProperties visible({"mode==1, 2.5", "size", "amount!=0", "==1", "!=4"});
    // The flag is true for == and false for !=, and a comma separates several values, here 1 and
    // 2.5. A bare name such as size is left out.
    EXPECT_EQ(visible.PropertyVisibilities(),
        (std::vector<VisibleByMultiProperties::PropertyVisibility>{
            {"mode", {1, 2.5f}, true}, {"amount", {0}, false}, {"", {4}, false}}));
    EXPECT_EQ(log.Count(LogKind::Warning), 3);
}

TEST(CombineMeshForMaterialManager, KnowsWhetherABakedMeshIsSeen)
{
    TestGame game("- {name: All, components: [CombineMeshForMaterialManager], children: [{name: One, "
                  "components: [CombineMeshForMaterial]}]}");
    const auto* manager = game.Get<CombineMeshForMaterialManager>("All");
    EXPECT_FALSE(manager->HasBakedAndVisibleCombiner());
    // The scene gives One neither a mesh holder nor a renderer, they came along with its combiner.
    // The manager needs both a mesh in the one and the other enabled, and the object itself stays
    // active throughout.
    game.Get<MeshHolder>("One")->SharedMesh(Mesh::BuiltIn("cube"));
    EXPECT_TRUE(manager->HasBakedAndVisibleCombiner());
    game.Get<MeshRenderer>("One")->Enabled(false);
    EXPECT_FALSE(manager->HasBakedAndVisibleCombiner());
}
