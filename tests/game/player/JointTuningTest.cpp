#include "game/player/body/JointTuning.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

// An arm that hangs on a post and was swung up by 40 degrees since.
constexpr const char* arm = R"(
- {name: post, id: post, rotation: [0, 30, 0], components: [Rigidbody: {kinematic: true}]}
- name: arm
  components:
  - Rigidbody: {useGravity: false}
  - BoxCollider: {size: [0.1, 0.1, 0.6], centre: [0, 0, 0.3]}
  - CharacterJoint: {connectedBody: $post/Rigidbody, lowTwist: {limit: -60, bounciness: 0.3}, highTwist: {limit: 60}, swing1: {limit: 50}, swing2: {limit: 0.5}}
  - CharacterJointLimitsScaler
  - CharacterJointSwingStabilizer
  - JointMassScaler
)";

}

TEST(JointTuning, ScalesLimitsAndMasses)
{
    TestGame game(arm);
    const auto* joint = game.Get<CharacterJoint>("arm");
    auto* limits = game.Get<CharacterJointLimitsScaler>("arm");
    limits->totalScale.AddNumber(0.5f);
    limits->twistScale.AddNumber(0.5f);
    game.Get<JointMassScaler>("arm")->connectedMassScale.AddNumber(3);
    game.Frames();
    EXPECT_EQ(joint->LowTwist(), (JointLimit{-15, 0.3f}));
    EXPECT_EQ(joint->HighTwist().limit, 15);
    EXPECT_EQ(joint->Swing1().limit, 25);
    EXPECT_EQ(joint->Swing2().limit, 0.25f);
    EXPECT_EQ(joint->ConnectedMassScale(), 3);

    limits->totalScale.AddNumber(0.2f);
    game.Frames();
    EXPECT_EQ(joint->Swing2().limit, 0) << "nearly locked is locked";
    limits->totalScale.Clear();
    game.Frames();
    EXPECT_EQ(joint->Swing2().limit, 0.5f);
}

TEST(JointTuning, SteadiesABoneTowardHowItHung)
{
    for (const float strength : {0.0f, 1.0f}) {
        TestGame game(arm);
        const auto* stabilizer = game.Get<CharacterJointSwingStabilizer>("arm");
        game.Get<CharacterJointSwingStabilizer>("arm")->strengthScale.AddNumber(strength);
        const Quat swung = Quat::Euler(-40, 0, 0);
        stabilizer->MyRigidbody()->Rotation(swung);
        game.Frames(60);
        EXPECT_NEAR(Angle(stabilizer->MyRigidbody()->Rotation(), strength > 0 ? Quat() : swung), 0, 2)
            << strength;
    }
}
