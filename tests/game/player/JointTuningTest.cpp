/*
 * Loads an arm jointed to a fixed post and checks the components that tune the joint while the
 * game runs. One test scales limits and masses and reads them back from the joint, the other lets
 * the stabilizer turn the arm and looks at where it ends.
 */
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
    // Twist limits take both factors, 60 * 0.5 * 0.5 = 15, and swing limits the total alone, 50 *
    // 0.5 = 25. Bounciness stays at 0.3.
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
    // The limit returns to its first value even after it was 0, so scaling starts from the
    // original limits and not from the last scaled ones.
    EXPECT_EQ(joint->Swing2().limit, 0.5f);
}

TEST(JointTuning, SteadiesABoneTheWayOfItsNeighbour)
{
    const Quat post = Quat::Euler(0, 30, 0), twisted = Quat::Euler(-40, 0, 0);
    struct Case
    {
        float strength, axisStrength;
        Quat end;
    };
    // Either strength at 0 leaves the arm twisted. With both at 1 it settles in the post's
    // rotation, not in the unrotated pose it was loaded in.
    for (const Case& c : {Case{0, 1, twisted}, Case{1, 1, post}, Case{1, 0, twisted}}) {
        TestGame game(arm);
        auto* stabilizer = game.Get<CharacterJointSwingStabilizer>("arm");
        stabilizer->strengthScale.AddNumber(c.strength);
        stabilizer->stabilizeAxisStrengthScale.AddNumber(c.axisStrength);
        stabilizer->MyRigidbody()->Rotation(twisted);
        game.Frames(60);
        EXPECT_NEAR(Angle(stabilizer->MyRigidbody()->Rotation(), c.end), 0, 2)
            << c.strength << ' ' << c.axisStrength;
    }
}
