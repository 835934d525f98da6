/*
 * Checks what renderers and materials answer between and after frames. Bounds must follow the
 * transform at the moment of asking, whether the object is enabled, inactive or in a template.
 * Materials are shared until a renderer asks for its own, and from then on changes stay with that
 * renderer. Detail groups pick which renderers are visible by their size on screen, and a material
 * answers for the properties that its shader declares.
 */
#include "engine/data/TreeReader.h"
#include "engine/rendering/DetailGroup.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

TEST(Renderer, BoxIsRightWheneverAsked)
{
    TestGame game(R"(
- name: Parent
  scale: [2, 2, 2]
  children:
  - {name: Thing, position: [1, 0, 0], components: [MeshHolder, MeshRenderer]}
)");
    auto* renderer = TestGame::Get<MeshRenderer>("Thing");
    auto size = [&] { return renderer->Bounds().Size(); };
    EXPECT_EQ(size(), Vec3::Zero);
    // The parent's scale doubles the local position: 1 * 2 = 2.
    EXPECT_EQ(renderer->Bounds().center, Vec3(2, 0, 0)) << "without a mesh at the object's place";
    renderer->Get<MeshHolder>()->SharedMesh(Mesh::BuiltIn("cube"));

    EXPECT_EQ(size(), Vec3(2, 2, 2)) << "scaled by the parent";
    renderer->Enabled(false);
    renderer->transform->Position({5, 0, 0});
    EXPECT_EQ(renderer->Bounds().center, Vec3(5, 0, 0)) << "disabled, just moved";
    renderer->object->Active(false);
    renderer->transform->LocalEulers({0, 45, 0});
    // A square of side 2 turned by 45 degrees is as wide as its diagonal, 2 * 1.414214 = 2.828427,
    // while the height stays 2.
    EXPECT_LT(Distance(size(), Vec3(2.828427f, 2, 2.828427f)), 1e-4f) << "inactive, turned";

    SceneObject* inTemplate = TreeCopy::Build(*renderer->object, nullptr, TreeCopy::Where::Template);
    // The copy has no parent, so the 2 of the old one no longer counts and the size is 3 rather
    // than 6.
    inTemplate->transform->LocalScale({3, 3, 3});
    inTemplate->transform->LocalEulers({});
    EXPECT_EQ(inTemplate->Get<MeshRenderer>()->Bounds().Size(), Vec3(3, 3, 3)) << "template";
    Create<Template>("owner")->Root(inTemplate);
}

TEST(Renderer, OwnMaterialsAreItsOwn)
{
    PictureGame game;
    Material* shared = PictureGame::Plain(Color::Red);
    shared->Name("Paint");
    // The same material fills both slots, so that it shows whether only the first is replaced.
    MeshRenderer* a = PictureGame::MakeThing("cube", {}, {shared, shared});
    MeshRenderer* b = PictureGame::MakeThing("cube", {}, {shared});
    shared->Color(Color::Green);
    EXPECT_EQ(b->SharedMaterial()->Color(), Color::Green);

    // The first call puts a copy into the first slot; later calls find it there and return the
    // same one.
    Material* own = a->OwnMaterial();
    EXPECT_EQ(own->Name(), "Paint (own)");
    EXPECT_EQ(a->OwnMaterial(), own);
    EXPECT_EQ(a->SharedMaterial(), own);
    EXPECT_EQ(a->SharedMaterials()[1], shared) << "the other slots stay";
    own->Color(Color::Blue);
    EXPECT_EQ(shared->Color(), Color::Green);

    // A copied object mustn't lose its look with the source, nor share it.
    MeshRenderer* copy = Instantiate(a);
    EXPECT_NE(copy->SharedMaterial(), own);
    EXPECT_EQ(copy->SharedMaterial()->Color(), Color::Blue);
    EXPECT_EQ(copy->SharedMaterials()[1], shared);

    // What another renderer still shows outlives its maker and a change of scene.
    SceneObject* kept = SceneObject::Make("Kept");
    KeepAcrossLoads(kept);
    // This renderer only borrows the material that the first one made, and has to keep it alive
    // once that one is gone with its scene.
    kept->Add<MeshRenderer>()->SharedMaterial(own);
    // Nothing else shows this one, and the reference doesn't keep it alive, so it must be empty
    // after the load.
    Ref<Material> unused = copy->SharedMaterial();
    Scenes::Load(TestGame::Write("next", ""));
    game.Frames(2);
    EXPECT_EQ(kept->Get<MeshRenderer>()->SharedMaterial(), own);
    EXPECT_FALSE(unused);
}

TEST(Renderer, DetailFollowsSizeOnScreen)
{
    PictureGame game;
    Camera* camera = PictureGame::MakeCamera();
    MeshRenderer* fine = PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(Color::Red)});
    MeshRenderer* coarse = PictureGame::MakeThing("cube", {}, {PictureGame::Plain(Color::Red)});
    auto* group = fine->object->Add<DetailGroup>();
    // Each level has the least share of the picture's height at which it shows. Things one unit
    // high fill 1 / 4 = 0.25 at an orthographic size of 2, 1 / 40 = 0.025 at 20 and 1 / 400 =
    // 0.0025 at 200, which gives the first level, the second and none. An empty entry among the
    // renderers must do no harm.
    group->levels = {{0.2f, {fine, nullptr}}, {0.01f, {coarse}}};
    auto expect = [&](bool isFine, bool isCoarse, const char* when) {
        game.Frames(2);
        EXPECT_EQ(fine->IsVisible(), isFine) << when;
        EXPECT_EQ(coarse->IsVisible(), isCoarse) << when;
    };
    camera->OrthographicSize(2);
    expect(true, false, "near");
    camera->OrthographicSize(20);
    expect(false, true, "far");
    camera->OrthographicSize(200);
    expect(false, false, "farther");
    group->RecomputeBounds();
    // For one frame the group has a renderer without size; it mustn't stay hidden once the scale
    // is back.
    fine->transform->LocalScale(Vec3::Zero);
    game.Frames(1);
    fine->transform->LocalScale(Vec3::One);
    camera->OrthographicSize(20);
    expect(false, true, "grown from nothing");
    group->Force(0);
    expect(true, false, "forced");
    // The group hides a renderer without touching its switch, which belongs to the game.
    EXPECT_TRUE(coarse->Enabled());
}

TEST(Material, KnowsWhatItsShaderDeclares)
{
    TestGame game;
    LogRecorder log;
    Material* toy = Material::Make("Toy");
    EXPECT_TRUE(toy->HasProperty("_StickerMap"));
    EXPECT_EQ(toy->Float("_Shininess"), 0.5f);
    toy->Color("_BaseColor", {2, 0.5f, 0, 3});
    EXPECT_EQ(toy->Color("_Color"), Color(2, 0.5f, 0, 3)) << "one value of two names, nothing clamped";
    EXPECT_EQ(toy->MainTexture(), nullptr);

    // Writing an undeclared property many times stores nothing and warns once, so that a game
    // doing it each frame doesn't flood the log.
    for (int i = 0; i < 3; ++i)
        toy->Float("_Opacity", 0.5f);
    EXPECT_EQ(toy->Float("_Opacity"), 0);
    EXPECT_EQ(log.Count(LogKind::Warning), 1);
    toy->EnableKeyword("_ANYTHING");
    Material* copy = Copy(toy);
    EXPECT_EQ(copy->Keywords(), toy->Keywords());
    EXPECT_EQ(copy->Color(), toy->Color());
}

}
}
