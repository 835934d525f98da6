/*
 * Checks how the renderers below an object are divided into parts, and how materials are put on a
 * whole part and taken back. Describe shows grouping and order in one text, Materials shows what a
 * single renderer wears. Parts are formed by material, or by the levels of a DetailGroup if the
 * component is told so, and come out biggest first unless renderers are named by hand.
 */
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"

using namespace framework;

namespace {

// Brackets enclose one part each, so the text tells both which renderers belong together and in
// which order the parts stand.
std::string Describe(ObjectRenderPartsInfo& info)
{
    std::string text;
    for (const auto& part : info.Parts())
        text += "[" + part->ToString() + "] ";
    return text;
}

// An empty slot reads "none", while a renderer without any slots gives an empty text; the two must
// stay distinct.
std::string Materials(const Renderer* renderer)
{
    std::string text;
    for (const Ref<Material>& material : renderer->SharedMaterials())
        text += (text.empty() ? "" : " ") + (material ? material->Name() : "none");
    return text;
}

// Leg and hidden share a material and so make one part, although hidden is inactive. The seat is
// mirrored by its scale of -3, and its size must still come out as a positive 3.
const std::string chair = R"(
- name: chair
  id: chair
  children:
  - {name: leg, components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer: {materials: [common/materials/enamel]}]}
  - {name: seat, scale: [-3, 1, 1], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer: {materials: [common/materials/star]}]}
  - {name: hidden, active: false, components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer: {materials: [common/materials/enamel]}]}
)";

}

TEST(RenderParts, AreDividedByMaterialBiggestFirst)
{
    TestGame game(chair);
    auto* info = game.Find("chair")->Add<ObjectRenderPartsInfo>();
    EXPECT_EQ(Describe(*info), "[seat] [leg, hidden] ");
    const auto* leg = game.Get<MeshRenderer>("leg");
    EXPECT_EQ(info->GetPartIndexForRenderer(leg), 1);
    // There are two parts, so index 2 is past the end and yields null.
    EXPECT_FALSE(info->GetPartAt(2));
    EXPECT_EQ(info->GetPartAt(0)->Bounds().Size(), Vec3(3, 1, 1));

    int changes = 0;
    const EventToken token = info->PartsChanged.Add([&](ObjectRenderPartsInfo*) { ++changes; });
    // Naming one renderer moves its whole part to the front, ahead of the bigger seat. The order
    // changes with Refresh.
    info->manualSortRenderers = {game.Get<MeshRenderer>("hidden")};
    info->Refresh();
    EXPECT_EQ(Describe(*info), "[leg, hidden] [seat] ");
    EXPECT_EQ(changes, 1);
    const auto lamp = std::make_shared<RenderPart>();
    info->AddPart(lamp);
    // Adding a part that is already there does nothing and reports no change, so the count goes
    // from 1 to 2 and not to 3.
    info->AddPart(lamp);
    EXPECT_EQ(changes, 2);
    info->RemovePart(lamp);
    EXPECT_EQ(changes, 3);
}

TEST(RenderParts, ArePaintedAsAWholeAndTakenBack)
{
    TestGame game(chair);
    auto* info = game.Find("chair")->Add<ObjectRenderPartsInfo>();
    const auto* leg = game.Get<MeshRenderer>("leg");
    const auto* hidden = game.Get<MeshRenderer>("hidden");
    Material* red = Material::Make("Lit", "red");
    const auto part = info->GetPartAt(1);
    // The added material goes in front of the present one on every renderer of the part, which is
    // why hidden is checked here and leg later on.
    part->AddMaterial(red, false);
    EXPECT_EQ(Materials(hidden), "red enamel");
    part->RemoveMaterial(red);
    EXPECT_EQ(Materials(hidden), "enamel");
    // The 1 is an index, so this is the second part, that of the leg. Index 5 in the next call
    // does not exist and is ignored.
    info->SetMaterialForPart1(red);
    info->SetMaterialForPart(red, 5);
    EXPECT_EQ(Materials(leg), "red");
    // Null leaves the renderer with no materials at all, not with one empty slot.
    part->SharedMaterial(nullptr);
    EXPECT_EQ(Materials(leg), "");
    info->RevertToDefaultMaterials();
    EXPECT_EQ(Materials(leg), "enamel");
}

TEST(RenderParts, MayHaveMaterialsOfTheirOwn)
{
    // The text of the chair ends inside its children; the appended line is indented to belong to
    // the chair itself again.
    TestGame game(chair + "  components: [ObjectRenderPartsInfo: {copySharedMaterialOnInit: true}]\n");
    auto* info = game.Get<ObjectRenderPartsInfo>("chair");
    const auto* leg = game.Get<MeshRenderer>("leg");
    EXPECT_EQ(Materials(leg), "enamel_copy");
    info->SetMaterialForPart1(nullptr);
    // Reverting leads back to the copy made at the start, not to the shared enamel it was copied
    // from.
    info->RevertToDefaultMaterials();
    EXPECT_EQ(Materials(leg), "enamel_copy");
    // Renderers that shared a material share the copy as well. With a copy for each, they would no
    // longer belong to the same material.
    EXPECT_EQ(leg->SharedMaterial(), game.Get<MeshRenderer>("hidden")->SharedMaterial());
}

TEST(RenderParts, HoldAllLevelsOfDetail)
{
    // Only the z scale differs between the renderers, and it decides the order of the parts: 5, 2,
    // 1.
    const auto renderer = [](const std::string& name, const char* scale) {
        return "  - {name: " + name + ", id: " + name + ", scale: [1, 1, " + scale +
            "], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]}\n";
    };
    // Renderers at the same place in each level form one part, so crown goes with plainCrown and
    // stem with plainStem. The nest is in no level and gets a part of its own.
    TestGame game("- name: tree\n  children:\n" + renderer("stem", "2") + renderer("crown", "5") +
        renderer("plainStem", "2") + renderer("plainCrown", "5") + renderer("nest", "1") + R"(
  components:
  - DetailGroup: {levels: [{height: 0.5, renderers: [$stem/MeshRenderer, $crown/MeshRenderer]},
      {renderers: [$plainStem/MeshRenderer, $plainCrown/MeshRenderer]}]}
  - ObjectRenderPartsInfo: {seperatePartMethod: LodGroup})");
    EXPECT_EQ(
        Describe(*game.Get<ObjectRenderPartsInfo>("tree")), "[crown, plainCrown] [stem, plainStem] [nest] ");
}
