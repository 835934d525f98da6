/*
 * Builds small scenes from text, loads each into a TestGame and checks where layout components put
 * children or colliders. Transform layouts are judged by the children's local positions, collider
 * layouts mostly by casting rays at the walls that should result. Shelf writes the scene for the
 * transform cases and the ring, and Places turns the positions into text for failure messages.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/motion/shapes/TransformLayout.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// A shelf with a layout and some children, of which the component list may be given.
std::string Shelf(const std::string& layout, int children, const std::string& components = "")
{
    std::string scene = "- name: shelf\n  components: [" + layout + "]\n  children:\n";
    for (int i = 0; i < children; ++i)
        scene += "  - {name: cup, components: [" + components + "]}\n";
    return scene;
}

std::string Places(const SceneObject& shelf)
{
    std::string places;
    for (const SceneObject* child : shelf.Children())
        places += ToText(child->transform->LocalPosition()) + " ";
    return places;
}

}

TEST(TransformLayout, ArrangesChildrenWhenTheSceneIsRead)
{
    struct Case
    {
        const char* layout;
        int children;
        std::vector<Vec3> places;
    };
    // Centred layouts start half their span back: three children one apart begin at -(3 - 1) / 2 =
    // -1. The matrix of 2 by 1 is full after two children, so the third opens a new layer at z =
    // 3. An even ring of four steps by 360 / 4 = 90 degrees from +Z towards +X; the centred one
    // with 180 between two children runs from -90 to 90.
    const Case cases[] = {
        {"TransformLineLayout: {centered: true}", 3, {{-1, 0, 0}, {0, 0, 0}, {1, 0, 0}}},
        {"TransformLineLayout: {axis: Z, offset: 2}", 2, {{0, 0, 0}, {0, 0, 2}}},
        {"TransformGridLayout: {centeredX: true, centeredY: true}", 5,
            {{-1, -0.5f, 0}, {0, -0.5f, 0}, {1, -0.5f, 0}, {-1, 0.5f, 0}, {0, 0.5f, 0}}},
        {"TransformGridLayout: {plane: XZ, xElementsCount: 1}", 2, {{0, 0, 0}, {0, 0, 1}}},
        {"TransformMatrixLayout: {xElementsCount: 2, yElementsCount: 1, offsetZ: 3}", 3,
            {{0, 0, 0}, {1, 0, 0}, {0, 0, 3}}},
        {"TransformRingLayout: {centreOffset: 2}", 4, {{0, 0, 2}, {2, 0, 0}, {0, 0, -2}, {-2, 0, 0}}},
        {"TransformRingLayout: {centreOffset: 1, uniformDistribution: false, deltaAngle: 180, centered: "
         "true}",
            2, {{-1, 0, 0}, {1, 0, 0}}},
    };
    for (const Case& one : cases) {
        TestGame game(Shelf(one.layout, one.children));
        const SceneObject* shelf = game.Find("shelf");
        // No frame has run yet, so the places must come from loading alone.
        for (size_t i = 0; i < one.places.size(); ++i)
            EXPECT_EQ(shelf->Child(int(i))->transform->LocalPosition(), one.places[i])
                << one.layout << ": " << Places(*shelf);
        // With its default settings the layout is gone once the game runs; only the places remain.
        game.Frames();
        EXPECT_FALSE(shelf->Get<TransformLayout>());
    }
}

TEST(TransformLayout, KeepsOrderInTheGameIfItMay)
{
    TestGame game(Shelf("TransformLineLayout: {editModeOnly: false}", 3));
    const SceneObject* shelf = game.Find("shelf");
    // An inactive child takes no place, so the third child moves up to x = 1.
    shelf->Child(1)->Active(false);
    game.Frames();
    EXPECT_EQ(shelf->Child(2)->transform->LocalPosition().x, 1);
    // With the first child ignored as well, the third is the only one counted and lands at 0.
    shelf->Get<TransformLayout>()->ignoredTransforms = {shelf->Child(0)->transform};
    game.Frames();
    EXPECT_EQ(shelf->Child(2)->transform->LocalPosition().x, 0);
}

// A ball thrown at the middle of a wall meets it wherever it comes from.
TEST(ColliderLayout, ClosesRingsAndChains)
{
    const auto hits = [](Vec3 from, Vec3 direction) { return bool(Physics::Raycast(from, direction, 10)); };
    {
        TestGame game(
            Shelf("RingBoxesTubeCollider", 3, "BoxCollider, BoxCollider, BoxCollider, BoxCollider"));
        game.Frames();
        // The rays start inside the ring, 0.5 from its axis, so a gap between neighbouring boxes
        // shows up as a miss at that angle.
        for (int angle = 0; angle < 360; angle += 5) {
            const Vec3 outward = Quat::Euler(0, static_cast<float>(angle), 0) * Vec3::Forward;
            EXPECT_TRUE(hits(outward * 0.5f, outward)) << angle;
        }
        EXPECT_FALSE(hits({0, 3, 0}, Vec3::Down)) << "the hole";
    }
    TestGame game(R"(
- name: fence
  components: [PointsLineCollider: {localUpAxis: {axis: Y}, height: 1}]
  children:
  - {position: [2, 0, 0], components: [BoxCollider]}
  - {position: [2, 0, 2], components: [BoxCollider]}
- name: pile
  position: [0, 0, 20]
  components: [BoxColliderLineLayout]
  children:
  - {components: [BoxCollider]}
  - {components: [BoxCollider: {size: [1, 2, 1]}]}
  - {components: [BoxCollider]}
)");
    game.Frames();
    // The first rays cross the leg along X, the second the leg along Z. They are 10 long and end
    // before the pile at z = 20.
    for (float way = 0.05f; way < 2; way += 0.1f) {
        EXPECT_TRUE(hits({way, 0, -3}, Vec3::Forward)) << way;
        EXPECT_TRUE(hits({5, 0, way}, Vec3::Left)) << way;
    }
    EXPECT_TRUE(hits({2.09f, 0, -3}, Vec3::Forward)) << "the corner";
    EXPECT_FALSE(hits({2.5f, 0, -3}, Vec3::Forward));
    const SceneObject* pile = game.Find("pile");
    // Boxes 1, 2 and 1 high are stacked from y = 0, so their centres lie at 0.5, 1 + 1 = 2 and 3 +
    // 0.5 = 3.5.
    EXPECT_EQ(pile->Child(1)->transform->LocalPosition().y, 2);
    EXPECT_EQ(pile->Child(2)->transform->LocalPosition().y, 3.5f);
}
