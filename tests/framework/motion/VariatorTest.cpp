/*
 * Loads objects with Variators, applies variations by index, at random, by message or as the
 * object appears, and reads the result from the transform, the child or the renderer. Tests that
 * call a variator themselves turn destroyOnAwake off, because it would otherwise be gone before
 * they get to it. Where a variation is drawn at random, the scene leaves just one possible result.
 * GetAll returns the variators in the order of the scene text, and the tests pick them by that
 * place.
 */
#include "framework/motion/variators/Variator.h"
#include "engine/rendering/Renderer.h"

using namespace framework;

TEST(Variator, AppliesWhatItIsAskedFor)
{
    TestGame game(R"(
- name: Prop
  components:
  - LocalTransformVariator:
      destroyOnAwake: false
      variations: [{localPosition: [1, 0, 0]}, {localPosition: [2, 0, 0], localEulerAngles: [0, 90, 0]}]
  - RotateVariator: {destroyOnAwake: false, ignoreRandomAll: true}
  - ChildActivationVariator: {destroyOnAwake: false, variations: [{child: $lid}]}
  children: [{name: Lid, id: lid}]
)");
    Transform* prop = game.Find("Prop")->transform;
    auto all = prop->GetAll<Variator>();
    auto* place = all[0];
    // The fraction is cut off towards zero: 1.9 picks the second variation and -0.5 the first. 5
    // is out of range and leaves the 1 of the case before it, so the order of the cases matters.
    const std::pair<float, float> cases[] = {{1.9f, 2}, {-0.5f, 1}, {5, 1}, {-1, 1}};
    for (const auto& [index, x] : cases) {
        place->ApplyVariationAt(index);
        EXPECT_EQ(prop->LocalPosition().x, x) << index;
    }

    // Turns add up; a child goes and comes back.
    all[1]->ApplyVariationAt(0);
    // Each call turns by 90 degrees from where the prop is, which makes 180.
    all[1]->ApplyVariationAt(0);
    EXPECT_NEAR(prop->LocalEulers().y, 180, 1e-3);
    all[2]->ApplyVariationAt(0);
    EXPECT_FALSE(game.Find("Lid")->Active());
    // Called on one variator, it reaches the others on the object too. The child variator has a
    // single variation, so the draw is certain to bring the lid back.
    place->RandomAllVariators();
    EXPECT_TRUE(game.Find("Lid")->Active());
}

TEST(Variator, ActsByItselfWhenItsObjectAppears)
{
    // Angles snap to multiples of the step: 80 to 100 with a step of 90 leaves only 90, and 20
    // with a step of 15 becomes 15.
    TestGame game(R"(
- name: Once
  components: [RotateRandomVariator: {applyOn: Created, variations: [{randomAngle: [80, 100], angleStep: 90}]}]
- name: Always
  components:
  - RotateRandomVariator:
      applyOn: Enabling
      destroyOnAwake: false
      variations: [{randomAngle: [20, 20], angleStep: 15}]
- name: Never
  components: [RotateRandomVariator]
)");
    auto angle = [&](const char* name) { return game.Find(name)->transform->LocalEulers().y; };
    game.Frames();
    EXPECT_NEAR(angle("Once"), 90, 1e-3);
    // It removes itself after its work, as destroyOnAwake is on unless a scene turns it off.
    EXPECT_EQ(game.Get<Variator>("Once"), nullptr);
    EXPECT_EQ(angle("Never"), 0);
    // Enabled a second time, it adds another 15 to the first.
    game.Find("Always")->Active(false);
    game.Find("Always")->Active(true);
    EXPECT_NEAR(angle("Always"), 30, 1e-3);
}

TEST(Variator, SeveralOfAKindShareWhatTheFirstChanges)
{
    TestGame game(R"(
- name: Box
  id: box
  components:
  - MeshHolder
  - MeshRenderer
  - MaterialVariator: {destroyOnAwake: false, renderers: [$box/MeshRenderer]}
  - MaterialVariator: {destroyOnAwake: false, variations: [{}]}
)");
    auto* renderer = game.Get<Renderer>("Box");
    renderer->SharedMaterial(Material::Make("Lit"));
    // The second variator names no renderers and uses those of the first. Its empty variation has
    // no material, so a null material proves that it reached the box.
    renderer->GetAll<Variator>()[1]->RandomVariation();
    EXPECT_EQ(renderer->SharedMaterial(), nullptr);
}

TEST(Variator, TakesOverTheChoiceOfAnotherByItsPlace)
{
    TestGame game(R"(
- {name: Lid, id: lid, components: [MeshHolder, MeshRenderer: {materials: [demos/theatre/materials#sky]}]}
- name: Box
  id: box
  components:
  - MeshHolder
  - MeshRenderer: {materials: [demos/theatre/materials#cream]}
  - MaterialVariator:
      destroyOnAwake: false
      renderers: [$lid/MeshRenderer]
      variations: [{material: demos/theatre/materials#teal}, {material: demos/theatre/materials#sky}]
  - MaterialVariator:
      destroyOnAwake: false
      renderers: [$box/MeshRenderer]
      variations: [{material: demos/theatre/materials#grass}, {material: demos/theatre/materials#velvet}]
)");
    // The lid wears sky, which has index 1 in the first list. The second variator takes over that
    // index, and in its own list it means velvet.
    Send(game.Find("Box"), "MigrateFromOther");
    EXPECT_EQ(game.Get<Renderer>("Box")->SharedMaterial()->Name(), "velvet");
    EXPECT_EQ(game.Get<Renderer>("Lid")->SharedMaterial()->Name(), "sky");
}

TEST(Variator, TellsToolsWhatItOffers)
{
    TestGame game(R"(
- {name: Lid, id: lid}
- {name: Plug, id: plug, active: false}
- name: Box
  components:
  - ChildActivationVariator: {destroyOnAwake: false, variations: [{name: "", child: $lid}, {child: $plug}, {name: ""}]}
  - RotateVariator: {destroyOnAwake: false, variations: [{name: "", rotation: [0, 45, 0]}]}
)");
    const std::vector<Variator*> variators = game.Find("Box")->GetAll<Variator>();
    // The mark tells whether the child is active. An empty name gives way to the child's name, to
    // null without a child, or to the rotation; an unnamed variation is called A.
    const std::tuple<int, int, const char*> cases[] = {
        {0, 0, "☑Lid"}, {0, 1, "☒A"}, {0, 2, "☒null"}, {1, 0, "(0, 45, 0)"}};
    for (const auto& [variator, index, name] : cases)
        EXPECT_EQ(variators[variator]->Variations()[index]->ButtonName(), name);
}
