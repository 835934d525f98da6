/*
 * Tries the small helpers for lists, transforms, bodies, materials and axes, mostly by comparing
 * one call with one expected value. The helpers are free functions, except for Vector3Axis, which
 * a Wheel component reads from its scene. Much attention goes to the edges: empty lists, null
 * objects, names that occur twice, and whether a search counts the object it starts from.
 */
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Lists.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/Vector3Axis.h"

using namespace framework;

namespace {

/// Is turned about an axis that its scene chooses.
class Wheel : public Component
{
public:
    Vector3Axis axis;
    DESCRIBE(Wheel, Component, (axis))
};

std::string Names(const std::vector<Transform*>& transforms)
{
    std::string text;
    // Each transform is followed, so none may be null.
    for (const Transform* transform : transforms)
        text += HierarchyName(transform->object->transform) + " ";
    return text;
}

}

TEST(Lists, DrawShuffleAndCombine)
{
    TestGame game;
    // An empty list has no element to give, so the result is a default value, 0 for int.
    EXPECT_EQ(GetRandomElement(std::vector<int>()), 0);
    std::map<std::vector<int>, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::vector<int> list{1, 2, 3};
        // Odd rounds use one shuffle and even rounds the other, 3000 each, and both are counted
        // together.
        i % 2 ? Shuffle(list) : ShuffleSlowButGood(list);
        ++orders[list];
    }
    EXPECT_EQ(orders.size(), 6u);
    // Three numbers have 3! = 6 orders, so 6000 rounds give about 1000 of each. Chance alone
    // strays by about 29, which makes a false alarm at 200 very unlikely.
    for (const auto& [order, count] : orders)
        EXPECT_NEAR(count, 1000, 200);

    using Combinations = std::vector<std::vector<int>>;
    EXPECT_EQ(GetKCombinations<int>({1, 2, 3}, 2), (Combinations{{1, 2}, {1, 3}, {2, 3}}));
    // Each pair is put in ascending order. The two 1s count separately, so {1, 3} and {1, 2}
    // appear twice, but they are never paired with each other.
    EXPECT_EQ(GetKCombinations<int>({3, 1, 2, 1}, 2), (Combinations{{1, 3}, {1, 2}, {2, 3}, {1, 3}, {1, 2}}));
    EXPECT_EQ(GetKCombinations<int>({1, 2, 3}, 3), (Combinations{{1, 2, 3}}));
    // Choosing none, or more than there are, gives no combinations at all, not one empty one.
    EXPECT_TRUE(GetKCombinations<int>({1, 2}, 0).empty());
    EXPECT_TRUE(GetKCombinations<int>({1, 2}, 3).empty());
}

TEST(Transforms, FindByName)
{
    TestGame game(R"(
- name: Man
  children:
  - name: Arm
    children: [{name: Hand, children: [{name: Arm}]}]
  - name: Leg
    children: [{name: Hand}, {name: Man}])");
    Transform* man = game.Find("Man")->transform;
    // FindChildDeep counts the starting object itself, while FindChildrenDeep below leaves it out
    // and finds only the inner Man.
    EXPECT_EQ(FindChildDeep(man, "Man"), man);
    EXPECT_EQ(Names({FindChildDeep(man, "Hand")}), "Man/Arm/Hand ");
    EXPECT_EQ(Names(FindChildrenDeep(man, "Man")), "Man/Leg/Man ");
    // An outer match comes before one inside it, and the search goes on below a match.
    EXPECT_EQ(Names(FindChildrenDeep(man, "Arm")), "Man/Arm Man/Arm/Hand/Arm ");
    const std::vector<std::string> path{"Leg", "Hand"}, wrong{"Leg", "Arm"};
    EXPECT_EQ(Names({FindChildByPath(man, path)}), "Man/Leg/Hand ");
    // Leg exists but has no Arm, and a path that breaks off gives null. An empty path leads
    // nowhere and gives the start.
    EXPECT_EQ(FindChildByPath(man, wrong), nullptr);
    EXPECT_EQ(FindChildByPath(man, {}), man);
    Transform* innerArm = FindChildrenDeep(man, "Arm")[1];
    // The search begins above the given object, so the inner Arm finds the outer one and not
    // itself.
    EXPECT_EQ(Names({FindParent(innerArm, "Arm")}), "Man/Arm ");
    EXPECT_EQ(FindParent(man, "Man"), nullptr);
}

TEST(Transforms, WriteOneValueAtATime)
{
    TestGame game(R"(
- name: Table
  position: [1, 2, 3]
  rotation: [0, 90, 0]
  children: [{name: Cup, position: [0, 1, 0]}]
- {name: Panel, components: [RectTransform: {anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]}]})");
    Transform* table = game.Find("Table")->transform;
    Transform* cup = game.Find("Cup")->transform;
    SetPositionY(cup, 5);
    // The cup stood at 2 + 1 = 3 in the world; only its height changes, although it is the child
    // of a turned table.
    EXPECT_EQ(cup->Position(), Vec3(1, 5, 3));
    EXPECT_EQ(DistanceTo(cup, table), 3);
    EXPECT_EQ(DistanceTo(cup, table->object), 3);
    // The points differ by 2 along z, and 2 * 2 = 4.
    EXPECT_EQ(SqrDistanceTo(cup, Vec3(1, 5, 5)), 4);
    const Quat turned = Quat::Euler({0, 120, 0});
    // The table is already turned by 90, so 30 remain for the cup to face 120 in the world.
    cup->LocalRotation(WorldToLocalRotationInParent(cup, turned));
    EXPECT_NEAR(cup->Eulers().y, 120, 0.001f);
    EXPECT_NEAR(cup->LocalEulers().y, 30, 0.001f);
    EXPECT_THROW(SetPositionX(nullptr, 1), NoneError);

    auto* panel = game.Get<RectTransform>("Panel");
    SetLeft(panel, 1);
    SetBottom(panel, 2);
    SetRight(panel, 3);
    SetTop(panel, 4);
    EXPECT_EQ(panel->OffsetMin(), Vec2(1, 2));
    // Right and top are margins inward from the far edges, so they end up negative in the offset.
    EXPECT_EQ(panel->OffsetMax(), Vec2(-3, -4));
}

TEST(Bodies, AreStoppedAndTeleported)
{
    TestGame game(R"(
- {name: Ball, components: [Rigidbody: {useGravity: false}, SphereCollider]}
- {name: Lift, components: [Rigidbody: {kinematic: true}, BoxCollider], position: [9, 0, 0]})");
    auto* ball = game.Get<Rigidbody>("Ball");
    ball->Velocity({1, 2, 3});
    SetVelocityZ(ball, 5);
    EXPECT_EQ(ball->Velocity(), Vec3(1, 2, 5));
    ball->AngularVelocity({0, 1, 0});
    // The ball is still moving and spinning here. Exactly (0, 7, 0) after three frames shows that
    // the teleport also took away its speed.
    TeleportPositionAndRotation(ball, {0, 7, 0}, Quat::Euler({0, 90, 0}));
    game.Frames(3);
    EXPECT_EQ(ball->transform->Position(), Vec3(0, 7, 0));
    EXPECT_NEAR(ball->transform->Eulers().y, 90, 0.01f);
    TeleportPositionAndRotation(game.Get<Rigidbody>("Lift"), {9, 1, 0}, {});
    game.Frames(3);
    EXPECT_EQ(game.Find("Lift")->transform->Position(), Vec3(9, 1, 0));
}

TEST(Materials, AnEmptyNameMeansTheMainValue)
{
    TestGame game;
    // Without a material the main colour is white, while the emission below is black with zero
    // alpha.
    EXPECT_EQ(GetColorFallbackToMain(nullptr, ""), Color(1, 1, 1, 1));
    EXPECT_EQ(GetEmissionColor(nullptr), Color(0, 0, 0, 0));
    Material* material = Material::Make("Lit");
    SetColorFallbackToMain(material, "", Color::Red);
    EXPECT_EQ(material->Color(), Color::Red);
    SetEmissionColor(material, Color::Blue);
    // SetEmissionColor writes the property of this name, so it can be read back by name.
    EXPECT_EQ(GetColorFallbackToMain(material, "_EmissionColor"), Color::Blue);
    SetTextureScaleFallbackToMain(material, "", {2, 3});
    EXPECT_EQ(material->MainTextureScale(), Vec2(2, 3));
}

TEST(Axes, AreSigned)
{
    TestGame game("- {name: Door, rotation: [0, 90, 0], scale: [2, 2, 2], components: [Wheel: {axis: {axis: "
                  "Y, invert: true}}]}");
    Vector3Axis axis = game.Get<Wheel>("Door")->axis;
    EXPECT_EQ(axis.AxisVector(), Vec3(0, -1, 0));
    // The y part of the vector is 2, and the inverted axis turns its sign.
    EXPECT_EQ(axis.GetAxisValue({1, 2, 3}), -2);
    axis = {Vector3Axis::AxisTypes::Z};
    // A turn of 90 about y carries z to x. The result has length 1 despite the scale of 2, and the
    // new axis is not inverted.
    EXPECT_EQ(axis.GetAxisVectorFrom(game.Find("Door")->transform), Vec3(1, 0, 0));
    // A value that names no axis gives 0 instead of failing.
    axis.axis = Vector3Axis::AxisTypes(7);
    EXPECT_EQ(axis.GetAxisValue({1, 2, 3}), 0);
}
