/*
 * Checks the lines that components draw to show authors where things are, by the box that encloses
 * them. The first test goes through a table of components and their boxes in the world, the second
 * looks at guides drawn in pixels over the interface.
 */
#include "tests/support/Guides.h"
#include "framework/Framework.h"

using namespace framework;

TEST(Guides, StandWhereTheirThingsAre)
{
    // Each row gives components and the two corners of the box. The colliders fit a thing at x =
    // 10 and twice its size: the sphere has its centre at 10 + 1 * 2 = 12 and a radius of 2, so it
    // spans 10 to 14. Distances of a ShakeSource are not scaled, 10 - 5 to 10 + 5, and the points
    // of the path stay as written.
    const GuidesOfThing things[] = {
        {"SphereCollider: {centre: [1, 0, 0], radius: 1}, DrawChildCollidersGizmos", {10, -2, -2}, {14, 2, 2},
            false},
        {"BoxCollider: {size: [1, 2, 3]}, DrawChildCollidersGizmos: {drawMethod: Solid}", {9, -2, -3},
            {11, 2, 3}, false},
        {"CapsuleCollider: {radius: 1, height: 4, direction: Z}, DrawChildCollidersGizmos", {8, -2, -4},
            {12, 2, 4}, false},
        {"CapsuleCollider: {radius: 1, height: 4, direction: X}, DrawChildCollidersGizmos: {drawMethod: "
         "Solid}",
            {6, -2, -2}, {14, 2, 2}, false},
        {"MoveTransitionManager: {posIn: [1, 0, 0], posOut: [0, 4, 0]}", {-0.5f, -0.5f, -0.5f},
            {1.5f, 4.5f, 0.5f}},
        {"ShakeSource: {settings3D: {minDistance: 1, maxDistance: 5}}", {5, -5, -5}, {15, 5, 5}},
        {"TemplateSpawnerForceCone: {pitchRange: {min: 0, max: 90}}", {9, -1, 0}, {11, 1, 1}},
        {"TemplateSpawnerPlacerCircle: {radius: 3}", {4, 0, -6}, {16, 0, 6}},
        {"TemplateSpawnerPlacerCube: {size: [1, 2, 3]}", {9, -2, -3}, {11, 2, 3}},
        {"BezierPathOfArrayPoints: {points: [[0, 0, 0], [1, 2, 3]]}", {0, 0, 0}, {1, 2, 3}},
        {"TubePart: {endPosition: [0, 0, 1], endRotation: [0, 90, 0]}", {9.9f, -0.1f, 1.9f},
            {11, 0.1f, 2.1f}},
        {"EnhancedCharacterController: {nearGroundDistance: 1}", {9.48f, -2.04f, -0.52f},
            {10.52f, 0.02f, 0.52f}},
    };
    for (const GuidesOfThing& thing : things)
        thing.Check();
}

// Half of a screen of 1280 times 720 pixels, over whatever lies there.
TEST(Guides, OfTheScreenLieOverTheInterface)
{
    TestGame game(
        "- {name: Menu, components: [Canvas, VirtualJoystick: {inputViewportArea: [0.5, 0, 0.5, 1]}]}\n");
    game.Frames();
    const std::optional<Bounds> box = GuidesOf(*game.Find("Menu"));
    ASSERT_TRUE(box);
    // The area starts at half the width and is half as wide, so it spans 640 to 1280 pixels.
    EXPECT_EQ(box->Min(), (Vec3{Screen::Width() / 2.0f, 0, 0}));
    EXPECT_EQ(box->Max(), (Vec3{float(Screen::Width()), float(Screen::Height()), 0}));
    EXPECT_TRUE(DebugLines::Faces().front().isOnScreen);
}
