/*
 * Checks rays, casts, overlaps, body sweeps and batched queries against small scenes written as
 * text, whose surfaces lie at distances that can be worked out by hand. Several tests load the
 * same row of things along X, and Names flattens a result into one string, so that a single
 * comparison covers what was found, how often and in which order. The queries are static calls
 * that work on the scene of the game the test has built, so the game comes first in each test.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Takes lists of hits as well as lists or arrays of collider pointers. An entry without a collider
// must not get in here, as the name is read through the pointer unchecked.
std::string Names(const auto& found)
{
    std::string names;
    for (const auto& one : found) {
        // The parameter is a template, so for a plain pointer this is simply false and the other
        // branch is compiled.
        if constexpr (requires { one.collider; })
            names += one.collider->Name() + " ";
        else
            names += one->Name() + " ";
    }
    return names;
}

/// Things in a row along X, a metre apart.
const char* const row = R"(
- name: near
  position: [1, 0, 0]
  components: [BoxCollider: {size: [0.5, 0.5, 0.5]}]
- name: prop
  position: [2, 0, 0]
  components: [Rigidbody: {useGravity: false}, SphereCollider: {radius: 0.25}]
- name: zone
  position: [3, 0, 0]
  components: [SphereCollider: {radius: 0.25, isTrigger: true}]
- name: ghost
  position: [4, 0, 0]
  layer: Ignore Raycast
  components: [SphereCollider: {radius: 0.25}]
- name: water
  position: [5, 0, 0]
  layer: Water
  components: [CapsuleCollider: {radius: 0.25, height: 1}]
- name: off
  position: [6, 0, 0]
  active: false
  components: [BoxCollider]
- name: far
  position: [7, 0, 0]
  components: [BoxCollider, SphereCollider]
)";

}

TEST(Queries, FindWhatIsAskedForNearestFirst)
{
    struct Case
    {
        const char* name;
        QueryOptions options;
        float length;
        // The expected names, each followed by a space as Names writes them. "far" stands there
        // twice because it has two colliders, and each gives its own hit.
        const char* found;
    };
    // The Water layer is bit 4, so this mask leaves nothing but the capsule at 5 m.
    const LayerMask all{~0u}, water{1u << 4};
    // The ball of prop begins at 2 - 0.25 = 1.75 m. A ray of 1.7495 m still finds it and one of
    // 1.74 m does not, so a ray may end half a millimetre short of a surface and count as
    // touching.
    const Case cases[] = {
        {"usual", {}, Unlimited, "near prop water far far "},
        {"all layers", {.mask = all}, Unlimited, "near prop ghost water far far "},
        {"triggers", {.triggers = true}, Unlimited, "near prop zone water far far "},
        {"one layer", {.mask = water, .triggers = true}, Unlimited, "water "},
        {"short", {}, 1.8f, "near prop "},
        {"ending at the surface", {}, 1.7495f, "near prop "},
        {"ending before it", {}, 1.74f, "near "},
        {"no length", {}, 0, ""},
        {"backward", {}, -5, ""},
    };
    TestGame game(row);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        // Deliberately not of length one: lengths and distances must still be in metres, not in
        // multiples of this vector.
        const Vec3 way = Vec3::Right * 30;
        const std::vector<Hit> rays = Physics::RaycastAll({}, way, test.length, test.options);
        EXPECT_EQ(Names(rays), test.found);
        // The front of a ball of 1 cm runs 1 cm ahead of its centre, so a path shorter by that
        // much reaches exactly as far as the ray.
        EXPECT_EQ(Names(Physics::CastAll(Shape::Sphere({}, 0.01f), way, test.length - 0.01f, test.options)),
            test.found);
        const Hit first = Physics::Raycast({}, way, test.length, test.options);
        EXPECT_EQ(bool(first), !rays.empty());
        if (first) {
            EXPECT_EQ(first.collider, rays[0].collider);
            EXPECT_EQ(first.distance, rays[0].distance);
            EXPECT_EQ(first.point, Vec3::Right * first.distance);
        }
        // Room for fewer hits than many cases have: the nearest must be kept and the count must
        // not exceed the array.
        Hit two[2];
        const int count = Physics::RaycastInto(two, {}, way, test.length, test.options);
        ASSERT_EQ(count, std::min<int>(rays.size(), 2));
        for (int i = 0; i < count; ++i)
            EXPECT_EQ(two[i].collider, rays[i].collider);
    }
    // Starts in the gap between near, which ends at 1.25, and prop, which begins at 1.75.
    const Hit prop = Physics::Raycast({1.5f, 0, 0}, Vec3::Right);
    EXPECT_EQ(prop.body, game.Get<Rigidbody>("prop"));
    EXPECT_EQ(prop.normal, Vec3::Left);
    // Without a direction there is nothing to hit.
    EXPECT_FALSE(Physics::Raycast({}, {}));
}

TEST(Queries, OverlapsCountFromAMillimetre)
{
    TestGame game(row);
    // Both neighbours are 0.25 m from this centre. A radius of 0.26 reaches 1 cm into each, while
    // 0.2505 reaches in by half a millimetre, which is still no overlap.
    EXPECT_EQ(Names(Physics::OverlapSphere({1.5f, 0, 0}, 0.26f)), "near prop ");
    EXPECT_EQ(Names(Physics::OverlapSphere({1.5f, 0, 0}, 0.2505f)), "");
    EXPECT_EQ(Names(Physics::OverlapBox({4, 0, 0}, {9, 0.1f, 0.1f})), "near prop water far far ");
    EXPECT_EQ(
        Names(Physics::OverlapCapsule({1, 0, 0}, {3, 0, 0}, 0.1f, {.triggers = true})), "near prop zone ");
    // The water capsule is 1 m high around y = 0, so its top at 0.5 lies in this small box.
    EXPECT_TRUE(Physics::AnyInBox({5, 0.5f, 0}, {0.1f, 0.1f, 0.1f}));
    // Between water, which ends at 5.25, and far, which begins at 6.5, there is only the inactive
    // box, and that must not count.
    EXPECT_FALSE(Physics::AnyInSphere({6, 0, 0}, 0.4f));
    // The lower end reaches down to 1 - 0.6 = 0.4, below the top of the box of far at 0.5.
    EXPECT_TRUE(Physics::AnyInCapsule({7, 2, 0}, {7, 1, 0}, 0.6f));
    // Five colliders lie in the box, but only as many as fit are written and counted.
    Collider* two[2];
    EXPECT_EQ(Physics::OverlapInto(two, Shape::Box({4, 0, 0}, {9, 0.1f, 0.1f})), 2);
    EXPECT_EQ(Names(two), "near prop ");
}

// No frame runs between a change and the next ray, so each query must take in pending changes of
// transforms, bodies and colliders by itself.
TEST(Queries, SeeWhatWasJustChanged)
{
    TestGame game(row);
    // Gives the name and the distance in whole centimetres, or an empty string when nothing is
    // hit.
    const auto first = [] {
        const Hit hit = Physics::Raycast({}, Vec3::Right);
        return hit ? hit.collider->Name() + " " + std::to_string(int(std::round(hit.distance * 100))) : "";
    };
    EXPECT_EQ(first(), "near 75");
    Collider* near = game.Get<Collider>("near");
    // Twice as wide, the box reaches from 0.5 to 1.5 instead of from 0.75 to 1.25.
    near->transform->LocalScale({2, 1, 1});
    EXPECT_EQ(first(), "near 50");
    near->transform->Position({1, 5, 0});
    EXPECT_EQ(first(), "prop 175");
    game.Get<Rigidbody>("prop")->Position({3, 0, 0});
    EXPECT_EQ(first(), "prop 275");
    near->transform->Position({1, 0, 0});
    near->Enabled(false);
    EXPECT_EQ(first(), "prop 275");
    near->Enabled(true);
    // It kept the doubled width while it was off, hence 50 and not 75.
    EXPECT_EQ(first(), "near 50");
    near->IsTrigger(true);
    EXPECT_EQ(first(), "prop 275");
    DestroyNow(game.Find("prop"));
    EXPECT_EQ(first(), "water 475");
    // The collider is added at the origin, where the ray starts, and moved afterwards. The answer
    // 2 - 0.5 = 1.5 m shows that the later place counts.
    SceneObject::Make("new")->Add<SphereCollider>()->transform->Position({2, 0, 0});
    EXPECT_EQ(first(), "new 150");
}

TEST(Queries, CollidersKnowTheirPlaceAlsoWhenSwitchedOff)
{
    TestGame game(row);
    for (const char* name : {"near", "off", "zone"}) {
        SCOPED_TRACE(name);
        Collider* collider = game.Get<Collider>(name);
        // The first round asks the collider as the scene made it, the second after Enabled(false)
        // at the end of the round. Bounds and closest point must be the same.
        for (int i = 0; i < 2; ++i) {
            collider->transform->Position({0, 4, 0});
            EXPECT_EQ(collider->Bounds().center, Vec3(0, 4, 0));
            const float half = collider->Bounds().extents.y;
            EXPECT_EQ(collider->ClosestPoint({0, 9, 0}), Vec3(0, 4 + half, 0));
            // A point inside the collider is its own closest point.
            EXPECT_EQ(collider->ClosestPoint({0, 4.1f, 0}), Vec3(0, 4.1f, 0));
            collider->Enabled(false);
        }
    }
}

// A crawler looks for room above the ground it is about to reach, from 5 cm behind the surface.
TEST(Queries, HeadRoomAboveThinThings)
{
    struct Case
    {
        const char* ground;
        float top;
        bool isFree;
    };
    TestGame game(R"(
- name: floor
  position: [0, -0.5, 0]
  components: [BoxCollider: {size: [20, 1, 20]}]
- name: board
  position: [1, 0.015, 0]
  components: [BoxCollider: {size: [0.5, 0.03, 0.5]}]
- name: rug
  position: [2, 0.005, 0]
  components: [BoxCollider: {size: [0.5, 0.01, 0.5]}]
- name: shelf
  position: [3, 0.02, 0]
  components: [BoxCollider: {size: [0.5, 0.02, 0.5]}]
)");
    // The order matters: case number i is probed at x = i, where the scene has the thing in
    // question. The last case stands on the floor below the shelf.
    const Case cases[] = {
        {"floor", 0, true}, {"board", 0.03f, true}, {"rug", 0.01f, true}, {"floor", 0, false}};
    for (int i = 0; i < 4; ++i) {
        const Case& test = cases[i];
        const Collider* ground = game.Get<Collider>(test.ground);
        bool isFree = true;
        for (const Hit& hit : Physics::RaycastAll({float(i), test.top - 0.05f, 0}, Vec3::Up, 1))
            isFree &= hit.collider == ground || hit.point.y < test.top - 0.001f;
        EXPECT_EQ(isFree, test.isFree) << i << " " << test.ground;
    }
}

TEST(Queries, BodySweepsWithAllItsColliders)
{
    TestGame game(R"(
- name: prop
  components: [Rigidbody: {useGravity: false}, BoxCollider]
  children:
  - name: arm
    position: [0, 1.1, 0]
    components: [SphereCollider: {radius: 0.5, isTrigger: true}]
- name: neighbour
  position: [1.01, 0, 0]
  components: [BoxCollider]
- name: lamp
  position: [2, 1.1, 0]
  components: [Rigidbody: {useGravity: false}, SphereCollider: {radius: 0.5}]
- name: zone
  position: [0, 0, 2]
  components: [BoxCollider: {isTrigger: true}]
- name: ghost
  layer: Ignore Raycast
  position: [0, 0, 4]
  components: [BoxCollider]
- name: resting on
  position: [0, -0.9995, 0]
  components: [BoxCollider]
- name: stuck in
  position: [-0.9, 0, 0]
  components: [BoxCollider]
)");
    const Rigidbody* prop = game.Get<Rigidbody>("prop");
    const std::vector<Hit> right = prop->SweepAll(Vec3::Right, 5);
    // The box of prop meets neighbour after 1.01 - 1 = 0.01 m. Only the arm is high enough for
    // lamp, and meets it after 2 - 0.5 - 0.5 = 1 m, so a trigger of the moving body sweeps along.
    EXPECT_EQ(Names(right), "neighbour lamp ");
    EXPECT_NEAR(right[0].distance, 0.01f, 1e-3f);
    EXPECT_NEAR(right[1].distance, 1, 1e-3f);
    EXPECT_EQ(prop->Sweep(Vec3::Right, 5).collider, right[0].collider);
    EXPECT_FALSE(prop->Sweep(Vec3::Right, 0.005f));
    // A thing that prop is already stuck in by 10 cm is not reported, or the body could never be
    // swept out of it.
    EXPECT_FALSE(prop->Sweep(Vec3::Left, 5));
    // The arm above belongs to the body itself and so is no obstacle.
    EXPECT_FALSE(prop->Sweep(Vec3::Up, 5));
    // The trigger at 2 m is passed over, but the layer Ignore Raycast doesn't hide a thing from a
    // sweep.
    EXPECT_EQ(Names(prop->SweepAll(Vec3::Forward, 5)), "ghost ");
    // This one overlaps by only half a millimetre, as things at rest do, so it counts as touched
    // and not as stuck in.
    EXPECT_EQ(Names(prop->SweepAll(Vec3::Down, 0.1f)), "resting on ");
}

TEST(Queries, BatchesEqualDirectCalls)
{
    TestGame game(row);
    std::vector<RayCommand> rays;
    std::vector<SphereCommand> spheres;
    for (int i = 0; i < 40; ++i) {
        // Heights up to 0.7 m, lengths from 0 to 9.75 m and triggers in every other command give
        // empty, partly filled and full results.
        rays.push_back({{0, (i % 8) * 0.1f, 0}, Vec3::Right, i * 0.25f, {.triggers = i % 2 == 0}});
        spheres.push_back({{i * 0.25f, 0, 0}, 0.6f, {.triggers = i % 2 == 0}});
    }
    constexpr int slots = 3;
    // Every command owns a run of slots: the results of command i begin at i * slots.
    std::vector<Hit> hits(rays.size() * slots);
    std::vector<Collider*> found(spheres.size() * slots);
    // The results may be read only after Wait has returned.
    Physics::RaycastBatch(rays, slots, hits, 4).Wait();
    Physics::OverlapSphereBatch(spheres, slots, found, 4).Wait();
    for (std::size_t i = 0; i < rays.size(); ++i) {
        std::vector<Hit> direct =
            Physics::RaycastAll(rays[i].origin, rays[i].direction, rays[i].length, rays[i].options);
        // Brings the direct answer to the size of a batch answer: what is too much is cut off, and
        // what is missing becomes an empty hit.
        direct.resize(slots);
        std::vector<Collider*> inside =
            Physics::OverlapSphere(spheres[i].centre, spheres[i].radius, spheres[i].options);
        inside.resize(slots);
        for (int slot = 0; slot < slots; ++slot) {
            EXPECT_EQ(hits[i * slots + slot].collider, direct[slot].collider);
            EXPECT_EQ(found[i * slots + slot], inside[slot]);
            // The first empty slot marks the end of a ray's hits. It has been compared by now, and
            // the slots behind it are not looked at.
            if (!direct[slot])
                break;
        }
    }
}

TEST(Queries, RefuseWhatIsNotFinite)
{
    TestGame game(row);
    const float nan = std::numeric_limits<float>::quiet_NaN(),
                infinity = std::numeric_limits<float>::infinity();
    LogRecorder log;
    EXPECT_FALSE(Physics::Raycast({nan, 0, 0}, Vec3::Right));
    EXPECT_FALSE(Physics::Raycast({}, {infinity, 0, 0}));
    EXPECT_FALSE(Physics::Raycast({}, Vec3::Right, nan));
    EXPECT_FALSE(Physics::SphereCast({}, nan, Vec3::Right));
    EXPECT_FALSE(Physics::AnyInSphere({0, infinity, 0}, 1));
    // One warning for each of the five calls above.
    EXPECT_EQ(log.Count(LogKind::Warning), 5);
    // An infinite length is a legal one, unlike an infinite place or direction.
    EXPECT_TRUE(Physics::Raycast({}, Vec3::Right, infinity));
}
