/*
 * Runs the jointed man from Man.h through physics steps of 0.02 seconds and measures how well his
 * body holds together. The tests let him rest, crawl, fall, teleport or load a pose, then compare
 * joint gaps, bone speeds and the distance from the rig with limits. Bones are picked by index, 0
 * for the head to 3 for the legs, so the checks depend on the order in which Man collects them.
 */
#include "game/locomotion/crawlers/CrawlerKeepUpWith.h"
#include "game/player/body/PlayerBodyPose.h"
#include "game/player/rig/PlayerBodyFollowRig.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "tests/game/player/Man.h"

using namespace game;

TEST(PlayerBody, LiesStillOnEverySurface)
{
    for (const Vec3 up : {Vec3::Up, Vec3::Right, Vec3::Back, Vec3::Down}) {
        SCOPED_TRACE(testing::Message() << up.x << ' ' << up.y << ' ' << up.z);
        Man man(up);
        float gap = 0, speed = 0;
        for (int step = 0; step < 500; ++step) {
            man.Frames();
            gap = std::max(gap, man.LargestGap());
            // The gap counts from the first step, the speed from step 51 on, once he has had about
            // a second to settle.
            if (step > 50)
                speed = std::max(speed, man.Speed());
        }
        EXPECT_LT(gap, 0.005f); // Also false for what is not a number.
        EXPECT_LT(speed, 0.05f);
        EXPECT_LT(man.FarthestFromRig(), 0.25f);
        // The surface passes through the origin, so the dot product is the bone's height above it:
        // 0.04 to 0.16 m, whichever way the surface faces.
        for (const Ref<Rigidbody>& bone : man.bones)
            EXPECT_NEAR(Dot(bone->WorldCentreOfMass(), up), 0.1f, 0.06f) << bone->object->Name();
    }
}

TEST(PlayerBody, FollowsTheRigUpTheWallAndOverTheCeiling)
{
    Man man(Vec3::Up, R"(
- {name: Wall, position: [0, 1.5, 2], components: [BoxCollider: {size: [20, 3, 1]}]}
- {name: Ceiling, position: [0, 3.5, 0], components: [BoxCollider: {size: [20, 1, 20]}]}
)");
    // The wall's near face is at z = 1.5 and the ceiling's underside at y = 3. Legs above 2.7 have
    // therefore reached the ceiling, and a head at z below 0.8 has come back from the wall along
    // it.
    man.Crawl();
    float gap = 0, away = 0, highest = 0;
    for (int step = 0; step < 500; ++step) {
        man.Frames();
        gap = std::max(gap, man.LargestGap());
        away = std::max(away, man.FarthestFromRig());
        highest = std::max(highest, man.bones[3]->Position().y);
    }
    EXPECT_LT(gap, 0.02f);
    EXPECT_LT(away, 0.5f);
    EXPECT_GT(highest, 2.7f);
    EXPECT_LT(man.bones[0]->Position().z, 0.8f);

    man.player->ClearMovement();
    man.Frames(75); // The last of the way takes him a second.
    EXPECT_LT(man.Speed(), 0.05f);
    EXPECT_GT(man.bones[0]->Position().y, 2.7f);
}

TEST(PlayerBody, FallsOffTheCeilingWhenExhaustedAndRollsOverLater)
{
    // He hangs under a ground that faces down at y = 0. The floor's top is at -2.5 + 0.5 = -2, so
    // a head below -1.7 lies on it.
    Man man(Vec3::Down,
        "- {name: Floor, position: [0, -2.5, 0], components: [BoxCollider: {size: [20, 1, 20]}]}");
    man.Frames(50);
    BoolBehaviour* exhausted = man.player->Energy()->isExhausted;
    exhausted->Value(true);
    man.Frames(25);
    // In half a second a free fall would take him about 1.2 m down, far past this limit.
    EXPECT_GT(man.bones[0]->Position().y, -0.3f) << "he lets go slowly";
    man.Frames(275);
    EXPECT_EQ(man.body->stickyStrengthScaler.Value(), 0);
    EXPECT_LT(man.bones[0]->Position().y, -1.7f);
    EXPECT_LT(man.Speed(), 0.05f);
    EXPECT_LT(Distance(man.walker->transform->Position(), man.bones[0]->Position()), 0.3f);

    // Reads the chest anew at each call, so the same lambda serves before and after he rolls over.
    const auto back = [&] { return man.bones[1]->transform->Up().y; };
    EXPECT_LT(back(), -0.9f) << "he lies on his back";
    exhausted->Value(false);
    man.Frames(10);
    EXPECT_TRUE(man.body->IsSticky());
    man.Crawl();
    man.Frames(150);
    EXPECT_GT(back(), 0.9f) << "he has rolled over";
    EXPECT_LT(man.FarthestFromRig(), 0.5f);
}

TEST(PlayerBodyStickyGravity, PullsStraightToTheGroundThatABoneClingsTo)
{
    struct Case
    {
        Vec3 normal;
        float stickiness;
        Vec3 pull;
    };
    const Vec3 slanted = Vec3{0.3f, -1, 0.1f}.Normalized();
    for (const Case& c : {Case{Vec3::Right, 1, Vec3::Left}, Case{Vec3::Down, 1, Vec3::Up},
             Case{slanted, 1, -slanted}, Case{slanted, 0, Vec3::Down}})
    {
        Man man(c.normal);
        man.Frames(60);
        // It still feels the ground that is there no more.
        for (GroundDetector* detector : man.body->GetAllBelow<GroundDetector>())
            detector->Enabled(false);
        man.Find("Ground")->Active(false);
        man.body->stickyStrengthScaler.AddNumber(c.stickiness);
        // He was at rest, so the velocity after a single step points where the pull does. At
        // stickiness 1 that is against the remembered normal, at 0 straight down, even for the
        // slanted ground.
        man.Frames();
        EXPECT_LT(Angle(man.bones[2]->Velocity(), c.pull), 2) << c.normal.x << ' ' << c.normal.y;
    }
}

TEST(PlayerBody, IsBackInShapeAfterATeleport)
{
    Man man;
    man.Frames(20);
    man.Crawl();
    man.Frames(50);
    const Quat rotation = Quat::Euler(0, 90, 0);
    man.walker->Crawler()->TeleportTo({5, 0, 0}, rotation, true);
    // The checks come before any further frame, so the teleport itself must have moved the bones.
    // Turned by 90 degrees, backwards is -x: the hip, 0.64 behind the head, lands at 5 - 0.64 =
    // 4.36.
    EXPECT_EQ(man.bones[0]->Position(), Vec3(5, 0.2f, 0));
    EXPECT_EQ(man.bones[2]->Position(), Vec3(4.36f, 0.16f, 0));
    EXPECT_EQ(man.bones[2]->Rotation(), rotation);
    EXPECT_EQ(man.Speed(), 0);
    EXPECT_LT(man.FarthestFromRig(), 0.05f);
}

TEST(PlayerBody, TakesUpASavedPose)
{
    Man man;
    man.Frames(50);
    const Ref<PlayerBodyPose> pose = Create<PlayerBodyPose>("pose");
    pose->isLocal = true;
    pose->SavePose();
    const Vec3 hip = man.bones[2]->Position();
    man.Crawl();
    man.Frames(50);
    man.player->ClearMovement();
    man.walker->Crawler()->TeleportTo({0, 0, 3}, {}, true);
    man.Frames(10);
    pose->LoadPose();
    // The pose was saved as local, so it is loaded around the walker's new place at z = 3. Taking
    // off the walker's position makes it comparable with the hip saved near the origin.
    EXPECT_LT(Distance(man.bones[2]->Position() - man.walker->transform->Position(), hip), 0.03f);
    EXPECT_EQ(man.Speed(), 0);
}

TEST(PlayerBodyFollowRig, LetsGoOfTheBonesWhileHeShovesHimselfAhead)
{
    Man man;
    man.Frames(50);
    auto* follow = man.Get<PlayerBodyFollowRig>("Man");
    const auto strength = [&] { return man.Get<RigidbodyAttractor>("Hip target")->strengthScale.Value(); };
    EXPECT_NEAR(strength(), follow->idleJointsFollowStrength, 0.02f);
    man.Crawl();
    man.Frames(50);
    // 0.7 is the walker's forwardSpeed in Man's scene, at which the curve is read for the dash.
    EXPECT_NEAR(strength(), follow->jointAttractorsScaleByDashSpeed.Evaluate(0.7f), 0.02f);
    man.player->ClearMovement();
    man.Frames(100);
    EXPECT_NEAR(strength(), follow->idleJointsFollowStrength, 0.02f);
}

// What the walker keeps up with lies ahead of the head, and so beyond the rug that the head lies on.
TEST(PlayerRigFollowBody, KeepsTheWalkerUprightBeyondTheEdgeOfARug)
{
    Man man(
        Vec3::Up, "- {name: Rug, position: [0, 0, -0.9], components: [BoxCollider: {size: [2, 0.06, 2]}]}");
    man.Frames();
    auto* keepUp = man.Get<CrawlerKeepUpWith>("Walker");
    // The rug ends at z = -0.9 + 1 = 0.1 and is 0.03 high. A target 0.3 ahead of the head is past
    // that edge, and targetRefPoint gets the same 0.3 to match it.
    keepUp->target = SceneObject::Make("Lead", man.bones[0]->object)->transform;
    keepUp->target->LocalPosition({0, 0, 0.3f});
    keepUp->targetRefPoint = {0, 0.2f, 0.3f};
    for (int step = 0; step < 100; ++step) {
        man.Frames();
        EXPECT_LT(Angle(man.walker->Crawler()->GroundNormal(), Vec3::Up), 1);
    }
}
