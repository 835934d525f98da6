/*
 * Checks how rigs place things around the body: the joint chain that carries the walker, skin
 * bones that follow body parts, a head that yaws toward the camera, and distance limits looked up
 * by object name. The rig tests build a scene, run frames and read the result back, so the frame
 * counts belong to what they assert.
 */
#include "game/player/body/PlayerAnatomyOfEntities.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/rig/PlayerCaterpillarRig.h"
#include "tests/game/player/Man.h"

using namespace game;

TEST(PlayerCaterpillarRig, KnowsWhereTheTopOfTheHeadIs)
{
    Man man;
    PlayerCaterpillarRig* rig = man.player->CaterpillarRig();
    man.Frames(2);
    const auto& joints = rig->Joints();
    ASSERT_EQ(joints.size(), 4u);
    // Joints 0 and 2 lie 0.8 - 0.16 = 0.64 apart along the body, which is also how far back the
    // walker goes when joint 2 takes it.
    EXPECT_FLOAT_EQ(rig->GetJointDistanceToPlayerTop(joints[0]), 0.16f);
    EXPECT_FLOAT_EQ(rig->GetJointDistanceToPlayerTop(joints[2]), 0.8f);
    EXPECT_EQ(rig->GetJointDistanceToPlayerTop(nullptr), 0);
    EXPECT_LT(Distance(man.player->Position(), {0, 0, 0.16f}), 0.02f);
    // The walker is 0.16 behind the player's position. At a yaw of 90 degrees forward is +X, so
    // behind is -0.16 on X.
    EXPECT_EQ(rig->PlayerPositionToWalkerPosition({}, Quat::Euler(0, 90, 0), PlayerStateTypes::Idle),
        Vec3(-0.16f, 0, 0));
}

TEST(PlayerCaterpillarRig, HandsTheWalkerToAnotherJointAndTakesItBackLater)
{
    Man man;
    PlayerCaterpillarRig* rig = man.player->CaterpillarRig();
    const auto joints = rig->Joints();
    rig->rigSettingByPlayerStates = {{PlayerStateTypes::Refreshing, joints[2], 0.5f}};
    man.Frames(20);
    EXPECT_EQ(rig->CurrentWalkerJoint(), joints[0]);

    man.player->RefreshingForTime(1);
    man.Frames();
    EXPECT_EQ(rig->CurrentWalkerJoint(), joints[2]);
    EXPECT_EQ(joints[0]->MotionType(), PlayerCaterpillarJoint::MotionTypes::TailOfTarget);
    EXPECT_NEAR(man.walker->transform->Position().z, -0.64f, 0.05f);

    // Giving back is delayed: 20 frames after the stop joint 2 still has the walker, 27 frames
    // after the last stop it doesn't. Refreshing again in between calls the return off.
    man.player->StopRefreshing();
    man.Frames(20);
    EXPECT_EQ(rig->CurrentWalkerJoint(), joints[2]);
    man.player->RefreshingForTime(1);
    man.Frames(20);
    EXPECT_EQ(rig->CurrentWalkerJoint(), joints[2]) << "it is needed again, so it stays";
    man.player->StopRefreshing();
    man.Frames(27);
    EXPECT_EQ(rig->CurrentWalkerJoint(), joints[0]);
}

TEST(PlayerBodyPartRig, PutsBonesOfTheSkinWhereTheBodyIsParentsFirst)
{
    // The hand is listed before the arm, though Hand is a child of Arm in the skin. If Hand were
    // placed first, moving Arm would then drag it away from (2, 0, 1).
    TestGame game(R"(
- name: man
  components: [Player]
  children:
  - name: body
    components: [PlayerBodyPartRigsUpdater]
    children:
    - {name: hand, position: [2, 0, 0], components: [PlayerBodyPartRig: {rigBoneName: Hand, offset: [0, 0, 1]}]}
    - {name: arm, position: [1, 0, 0], rotation: [0, 90, 0], components: [PlayerBodyPartRig: {rigBoneName: Arm, bonusRotation: [0, -90, 0]}]}
  - {name: Arm, position: [9, 9, 9], children: [{name: Hand}]}
)");
    game.Frames();
    EXPECT_EQ(game.Find("Arm")->transform->Position(), Vec3(1, 0, 0));
    EXPECT_EQ(game.Find("Arm")->transform->Rotation(), Quat());
    EXPECT_EQ(game.Find("Hand")->transform->Position(), Vec3(2, 0, 1));
}

TEST(PlayerHeadYawToCamera, TurnsOnlyTheHeadOfAnotherFigure)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, position: [5, 1.6, 5], components: [Camera]}
- name: Hips
  children:
  - name: Spine
    children:
    - name: Neck
      position: [0, 1, 0]
      children: [{name: Head, id: head, position: [0, 0.3, 0]}]
- {name: Gaze, components: [PlayerHeadYawToCamera: {headBone: $head/Transform}]}
)");
    // The eye is 5 away on both X and Z, hence a yaw of 45 degrees. The many frames let the turn
    // finish.
    game.Frames(240);
    const Transform& head = *game.Find("Head")->transform;
    EXPECT_NEAR(head.Eulers().y, 45, 0.1f);
    EXPECT_EQ(head.Position(), Vec3(0, 1.3f, 0));
    EXPECT_EQ(game.Find("Neck")->transform->Rotation(), Quat());
}

TEST(PlayerAnatomyOfEntities, GoesByNames)
{
    TestGame game("- {name: Headphones for hands}\n- {name: left Hand}\n- {name: FOOT}\n- {name: hat}\n");
    const auto distance = [&](const char* x, const char* y) {
        return PlayerAnatomyOfEntities::GetMaxDistanceBetween(
            game.Find(x)->transform, game.Find(y)->transform);
    };
    // Case doesn't matter. The long name holds both head and hand but counts as a head: 1.6 from
    // the foot, where a hand gives 2. A name with no known part gives 999999.
    EXPECT_EQ(distance("left Hand", "FOOT"), 2);
    EXPECT_EQ(distance("FOOT", "Headphones for hands"), 1.6f);
    EXPECT_EQ(distance("FOOT", "FOOT"), 0);
    EXPECT_EQ(distance("FOOT", "hat"), 999999);
}
