#include "engine/physics/Collider.h"
#include "game/locomotion/ground/GroundDetectorByRayCast.h"
#include "game/locomotion/ground/GroundDetectorGravity.h"
#include "game/locomotion/ground/GroundDetectorGroup.h"
#include "tests/game/locomotion/Drive.h"

using namespace game;

TEST(GroundDetector, FeelsWhatIsNear)
{
    const std::string wall = Box("wall", {5.5f, 0, 0}, {1, 100, 100});
    const std::string crate = R"(
- {name: crate, id: crate, position: [0, -1.1, 0], components: [BoxCollider: {}, Rigidbody: {useGravity: false}]}
)";
    struct Case
    {
        const char* what;
        std::string scene, settings;
        Vec3 from;
        float strength, distance;
        Vec3 axis; ///< Which way it feels is up.
    };
    const Vec3 half = Vec3(-1, 1, 0).Normalized();
    const Case cases[] = {{"nothing", "", "", {}, 0, 1.1f, Vec3::Up},
        {"a wall half way", wall, "", {4.25f, 0, 0}, 0.5f, 0.75f, half},
        {"a wall close by", wall, "", {4.6f, 0, 0}, 1, 0.4f, Vec3::Left},
        {"a wall that it ignores", wall, ", ignoredTags: [Untagged]", {4.6f, 0, 0}, 0, 1.1f, Vec3::Up},
        {"a crate", crate, "", {0, 0, 0}, 0.8f, 0.6f, Vec3::Up},
        {"a crate that it ignores", crate, ", ignoredRigidbodies: [$crate/Rigidbody]", {0, 0, 0}, 0, 1.1f,
            Vec3::Up}};
    for (const Case& one : cases)
        for (const char* kind : {"GroundDetectorByRayCast", "GroundDetectorBySphereCast"})
            for (bool isBatched : {true, false}) {
                TestGame game(Strings::Format("- {{name: detector, position: [{0}, {1}, {2}], components: "
                                              "[{3}: {{segments: 8{4}}}]}}\n",
                                  one.from.x, one.from.y, one.from.z, kind, one.settings) +
                    one.scene);
                GroundDetectorByRayCast::useRaycastCommand = isBatched;
                game.Frames(3);
                const GroundDetector& detector = *TestGame::Get<GroundDetector>("detector");
                EXPECT_NEAR(detector.GroundStrength(), one.strength, 0.01f) << one.what << kind << isBatched;
                EXPECT_NEAR(detector.GroundDistance(), one.distance, 0.01f) << one.what << kind << isBatched;
                EXPECT_LT(Angle(detector.GravityAxis(), one.axis), 1) << one.what << kind << isBatched;
            }
}

TEST(GroundDetector, PrefersGoodGround)
{
    // Beside a wall, with a loose crate right below.
    TestGame game(Box("wall", {1.1f, 0, 0}, {1, 100, 100}) + R"(
- {name: crate, position: [0, -0.9, 0], components: [BoxCollider: {}, Rigidbody: {useGravity: false, mass: 5}]}
- {name: fair, components: [GroundDetectorByRayCast: {}]}
- {name: choosy, components: [GroundDetectorByRayCast: {preferGoodGround: true}]}
)");
    game.Frames(3);
    const GroundDetector& choosy = *TestGame::Get<GroundDetector>("choosy");
    EXPECT_GT(TestGame::Get<GroundDetector>("fair")->GroundNormal().y, 0.3f);
    EXPECT_LT(choosy.GroundNormal().y, 0.2f);
    // It still is the closest thing.
    EXPECT_EQ(choosy.ClosestGroundCollider()->Name(), "crate");
}

TEST(GroundDetector, KeepsWhatItKnewWhereNothingIs)
{
    TestGame game(Box("wall", {1, 0, 0}, {1, 100, 100}) + R"(
- {name: detector, components: [GroundDetectorByRayCast: {}]}
)");
    game.Frames(3);
    GroundDetector& detector = *TestGame::Get<GroundDetector>("detector");
    EXPECT_EQ(detector.ClosestGroundPoint(), Vec3(0.5f, 0, 0));
    Destroy(TestGame::Find("wall"));
    game.Frames(3);
    EXPECT_EQ(detector.ClosestGroundPoint(), Vec3(0.5f, 0, 0));
    EXPECT_EQ(detector.GroundStrength(), 0);

    detector.Enabled(false);
    detector.OverrideDetectionResult(0.5f, Vec3::Right, {0, 0, 1}, nullptr);
    EXPECT_NEAR(detector.GroundStrength(), 0.5f, 1e-5f);
    EXPECT_EQ(detector.GravityAxis(), Vec3(1, 1, 0).Normalized());
}

TEST(GroundDetectorGravity, HoldsThingsOnTheCeiling)
{
    TestGame game(room + R"(
- name: lamp
  position: [0, 3.7, 0]
  components:
  - BoxCollider: {size: [0.4, 0.4, 0.4]}
  - Rigidbody: {useGravity: false}
  - GroundDetectorByRayCast: {}
  - GroundDetectorGravity: {}
- {name: fallen, position: [2, 2, 0], components: [SphereCollider: {radius: 0.2}, Rigidbody: {useGravity: false}, GroundDetectorByRayCast: {}, GroundDetectorGravity: {}]}
)");
    game.Frames(300);
    EXPECT_NEAR(TestGame::Find("lamp")->transform->Position().y, 3.8f, 0.01f);
    EXPECT_NEAR(TestGame::Find("fallen")->transform->Position().y, 0.2f, 0.01f);
    // It rests as long as nothing moves.
    EXPECT_FALSE(TestGame::Get<GroundDetector>("lamp")->Enabled());
}

TEST(GroundDetectorGroup, BlendsBetweenItsDetectors)
{
    TestGame game(R"(
- name: body
  components: [GroundDetectorGroup: {}]
  children:
  - {name: left, position: [-0.5, 0, 0], components: [GroundDetectorByRayCast: {enabled: false}]}
  - {name: right, position: [0.5, 0, 0], components: [GroundDetectorByRayCast: {enabled: false}]}
)");
    game.Frames();
    GroundDetectorGroup& group = *TestGame::Get<GroundDetectorGroup>("body");
    TestGame::Get<GroundDetector>("left")->OverrideDetectionResult(1, Vec3::Right, {}, nullptr);
    TestGame::Get<GroundDetector>("right")->OverrideDetectionResult(0);
    struct Case
    {
        float x, strength;
        Vec3 normal;
    };
    for (const Case& one : {Case{0, 0.5f, {0.5f, 0.5f, 0}}, Case{-0.5f, 1, Vec3::Right},
             Case{-0.25f, 0.75f, {0.75f, 0.25f, 0}}, Case{9, 0, Vec3::Up}})
    {
        const GroundDetectorGroup::Info info = group.GetGroundDetectorInfoAt({one.x, 0, 0});
        EXPECT_NEAR(info.groundStrength, one.strength, 1e-4f) << one.x;
        EXPECT_EQ(info.groundNormal, one.normal) << one.x;
    }
}
