/*
 * Ties bodies together with hinge, character and fixed joints, then moves, switches, scales,
 * overloads or tears them and checks that the anchors stay together and nobody is thrown about.
 * Bodies made by Box have no weight unless a test turns gravity on, so in most cases whatever
 * moves them comes from the test's own pushes, the joints or the contacts. Limits on the highest
 * speed over all steps catch a joint that closes a large error too violently, which the final pose
 * would not show. The random cases use fixed seeds and many copies side by side, so that one run
 * covers many angles.
 */
#include "engine/maths/Random.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

namespace {

// The distance between the two ends of a joint; zero while it holds exactly.
float Gap(const Joint& joint) { return Distance(joint.AnchorWorld(), joint.ConnectedAnchorWorld()); }

const char* const lidded = R"(
- name: chest
  scale: [2, 2, 2]
  components:
  - Rigidbody: {kinematic: true}
  - BoxCollider
  children:
  - name: lid
    position: [0, 0.6, 0]
    components:
    - Rigidbody: {mass: 0.5}
    - BoxCollider: {size: [1, 0.1, 1]}
    - HingeJoint: {connectedBody: $chest/Rigidbody, anchor: [0, 0, 0.5], axis: [1, 0, 0], useLimits: true, min: 0, max: 100}
  id: chest
)";

}

TEST(Joints, LidCountsItsAngleFromTheAuthoredPose)
{
    PhysicsGame game(lidded);
    SceneObject *chest = game.Find("chest"), *lid = game.Find("lid");
    auto* hinge = game.Get<HingeJoint>("lid");
    // Taken before anything is moved: the hinge must come back to this very place after the chest
    // was off.
    const Vec3 anchor = hinge->AnchorWorld();
    game.Frames(5);
    chest->Active(false);
    // Saved half open: turned about its hinge while nobody was there.
    lid->transform->RotateAround(anchor, Vec3::Right, 60);
    chest->Active(true);
    game.Frames(2);
    EXPECT_LT(Gap(*hinge), 0.002f);
    EXPECT_LT(Distance(hinge->AnchorWorld(), anchor), 0.002f);
    // Its weight shuts the lid, and it must go all the way back to the authored pose. Had the
    // hinge counted from the pose it woke up in, its lower limit of 0 would hold the lid at 60
    // degrees.
    game.Frames(200);
    EXPECT_NEAR(Angle(lid->transform->Rotation(), Quat()), 0, 2);
    // Thrown open hard enough to run into the upper limit of 100, where the widest angle must end.
    game.Get<Rigidbody>("lid")->AddTorque({40, 0, 0}, PushMode::Impulse);
    float widest = 0;
    for (int i = 0; i < 60; ++i) {
        game.Frames();
        widest = std::max(widest, Angle(lid->transform->Rotation(), Quat()));
    }
    EXPECT_NEAR(widest, 100, 5);
}

// What was saved is put in place, grown and half open, before anybody enters the room.
TEST(Joints, LidIsLoadedHalfOpenIntoARoomThatIsOff)
{
    PhysicsGame game(lidded);
    SceneObject *chest = game.Find("chest"), *lid = game.Find("lid");
    auto* hinge = game.Get<HingeJoint>("lid");
    chest->Active(false);
    chest->transform->LocalScale(Vec3::One);
    chest->transform->Position({4, 0, 0});
    Physics::SyncTransforms();
    // Read after the chest was scaled, moved and synced, so it is the place the hinge has to keep
    // from now on.
    const Vec3 anchor = hinge->AnchorWorld();
    lid->transform->RotateAround(anchor, Vec3::Right, 60);
    // The first visit begins with the lid 60 degrees open, the second with it shut. Both must end
    // at 0, so switching the chest off and on may not shift the angle that counts as shut.
    for (int visit = 0; visit < 2; ++visit) {
        chest->Active(true);
        game.Frames(200);
        EXPECT_LT(Distance(hinge->AnchorWorld(), anchor), 0.002f);
        EXPECT_NEAR(Angle(lid->transform->Rotation(), Quat()), 0, 2);
        chest->Active(false);
    }
}

TEST(Joints, NobodyIsPulledAfterABodyThatIsOff)
{
    PhysicsGame game;
    Rigidbody* limb = game.Box("limb", {});
    Rigidbody* other = game.Box("other", {2, 0, 0});
    auto* joint = limb->object->Add<CharacterJoint>();
    joint->ConnectedBody(other);
    joint->Projection(true);
    game.Frames();
    other->object->Active(false);
    // Six metres further off while it is switched off. If the joint were still at work, projection
    // would pull the limb along X.
    other->transform->Position({8, 0, 0});
    // The push goes along Z, so a drift along X can come only from the joint.
    limb->AddForce({0, 0, 1});
    game.Frames(3);
    EXPECT_NEAR(limb->Position().x, 0, 0.01f);
}

// A rug that a crab was glued to came up through whoever lay on it.
TEST(Joints, WhatIsPinnedStaysThoughItsJointIsTorn)
{
    PhysicsGame game;
    Rigidbody* rug = game.Box("rug", {});
    Rigidbody* crab = game.Box("crab", {2, 0, 0});
    rug->Kinematic(true);
    auto* joint = rug->object->Add<CharacterJoint>();
    joint->ConnectedBody(crab);
    joint->Projection(true);
    game.Frames();
    // The joint is now a metre too long. Projection may move the crab to mend that but not the
    // kinematic rug, whose position must stay exactly zero.
    crab->Position({3, 0, 0});
    game.Frames(3);
    EXPECT_EQ(rug->Position(), Vec3::Zero);
}

TEST(Joints, HeldPropMayGrowAndShrink)
{
    PhysicsGame game;
    Rigidbody* hand = game.Box("hand", {0, 2, 0}, Vec3::One * 0.1f);
    hand->Kinematic(true);
    Rigidbody* prop = game.Box("prop", {0, 1, 0}, Vec3::One * 0.4f);
    prop->UseGravity(true);
    auto* joint = prop->object->Add<CharacterJoint>();
    joint->ConnectedBody(hand);
    // The anchor is in the prop's own space and grows with it. At scale 2 the prop hangs 0.6 under
    // the hand, at y = 1.4; at scale 1 it hangs 0.3 under it, at 1.7.
    joint->Anchor({0, 0.3f, 0});
    joint->ConnectedAnchor({});
    for (const float scale : {2.0f, 1.0f}) {
        prop->transform->LocalScale(Vec3::One * scale);
        game.Frames(50);
        EXPECT_LT(Gap(*joint), 0.001f);
        EXPECT_NEAR(prop->Position().y, 2 - 0.3f * scale, 0.01f);
    }
}

TEST(Joints, HandPullsAHeavyPropWithoutJitter)
{
    PhysicsGame game;
    game.Wall({0, -0.5f, 0}, {40, 1, 10});
    Rigidbody* prop = game.Box("prop", {0, 0.5f, 0}, Vec3::One, 100);
    prop->UseGravity(true);
    Rigidbody* hand = game.Box("hand", {0.7f, 0.5f, 0}, Vec3::One * 0.1f, 3);
    auto* joint = hand->object->Add<CharacterJoint>();
    joint->ConnectedBody(prop);
    game.Frames(20);
    float gap = 0, jitter = 0;
    Vec3 last;
    for (int step = 0; step < 200; ++step) {
        // More than the friction of the prop, 0.6 * 9.81 * 100 = 589 N, so the two slide off
        // together.
        hand->AddForce({800, 0, 0});
        game.Frames();
        gap = std::max(gap, Gap(*joint));
        // From here on the speed should grow evenly. The pull less friction is 211 N on 103 kg,
        // about 2.05 m/s² or 0.041 m/s a step; jitter is the worst departure from that. The first
        // steps are left out, as the pair is still getting going.
        if (step > 20)
            jitter = std::max(jitter,
                std::abs(hand->Velocity().x - last.x - (800 / 103.0f - 0.6f * 9.81f * 100 / 103) * 0.02f));
        last = hand->Velocity();
    }
    EXPECT_GT(prop->Position().x, 1);
    EXPECT_LT(gap, 0.002f);
    EXPECT_LT(jitter, 0.01f);
}

TEST(Joints, MassScaleMakesAPropLighterToTheHand)
{
    // Hangs a prop with weight on a weightless hand of 2 kg and returns the hand's speed after 10
    // steps. It is negative, and more so for a heavier prop.
    const auto sink = [](float mass, float scale) {
        PhysicsGame game;
        Rigidbody* hand = game.Box("hand", {0, 1, 0}, Vec3::One * 0.1f, 2);
        Rigidbody* prop = game.Box("prop", {}, Vec3::One * 0.5f, mass);
        prop->UseGravity(true);
        auto* joint = prop->object->Add<CharacterJoint>();
        joint->ConnectedBody(hand);
        joint->Anchor({0, 1, 0});
        joint->ConnectedMassScale(scale);
        game.Frames(10);
        return hand->Velocity().y;
    };
    const float light = sink(5, 1), heavy = sink(20, 1), scaled = sink(20, 0.25f);
    // Both are negative, so this asks that the heavy prop pulls the hand down over a tenth faster
    // than the light one.
    EXPECT_LT(heavy, 1.1f * light);
    // 20 kg at a scale of 0.25 must feel like 5 kg.
    EXPECT_NEAR(scaled, light, 0.02f * std::abs(light));
}

// He would lift himself by his own luggage.
TEST(Joints, NobodyFliesOffByALighterThingPressedAgainstHim)
{
    PhysicsGame game;
    Rigidbody* chest = game.Box("chest", {}, Vec3::One * 0.4f, 5);
    Rigidbody* hand = game.Box("hand", {0.8f, 0, 0}, Vec3::One * 0.1f, 2);
    hand->object->Add<FixedJoint>()->ConnectedBody(chest);
    Rigidbody* thing = game.Box("thing", {0.4f, 0, 0}, Vec3::One * 0.4f, 8);
    Rigidbody* lid = game.Box("lid", {0.4f, 0.25f, 0}, {0.4f, 0.1f, 0.4f}, 4);
    lid->object->Add<FixedJoint>()->ConnectedBody(thing);
    auto* joint = thing->object->Add<CharacterJoint>();
    joint->ConnectedBody(hand);
    joint->ConnectedMassScale(0.25f);
    // The hand at 0.8 draws the thing's centre to 0.35, but two halves of 0.2 need 0.4 between the
    // centres. The joint therefore keeps pressing it against the chest that holds the hand.
    joint->Anchor({0.45f, 0, 0}); // So it should be 5 cm deep in the chest.
    joint->ConnectedAnchor({});
    game.Frames(100);
    // Nothing pulls from outside, so a chest that travels far is being driven by its own joints
    // and contacts.
    EXPECT_LT(chest->Position().Length(), 1);
}

TEST(Joints, OnlyLimbsFeelWhatIsHeavierForThem)
{
    const auto shoved = [](bool isLimb) {
        PhysicsGame game;
        Rigidbody* thing = game.Box("thing", {}, Vec3::One * 0.4f, 1);
        thing->MassScaleForLimbs(100);
        Rigidbody* pusher = game.Box("pusher", {-0.5f, 0, 0}, Vec3::One * 0.4f, 5);
        // A joint is what makes the pusher a limb. The chest it is tied to stands behind it, out
        // of the way.
        if (isLimb)
            pusher->object->Add<FixedJoint>()->ConnectedBody(game.Box("chest", {-1, 0, 0}, Vec3::One * 0.4f));
        pusher->Velocity({2, 0, 0});
        game.Frames(50);
        return thing->Position().x;
    };
    // Struck by the same 5 kg at 2 m/s, the thing must fly off from a free body but hardly budge
    // for a limb.
    EXPECT_GT(shoved(false), 1);
    EXPECT_LT(shoved(true), 0.1f);
}

TEST(Joints, LockedAndFreeAxes)
{
    PhysicsGame game;
    Rigidbody* post = game.Box("post", {});
    post->Kinematic(true);
    Rigidbody* arm = game.Box("arm", {2, 0, 0});
    auto* joint = arm->object->Add<CharacterJoint>();
    joint->ConnectedBody(post);
    joint->Anchor({-1, 0, 0});
    // With twist and first swing at zero, the second swing alone is free. The force along Z and
    // the torque about X below strain the locked axes, while the force along Y drives the free
    // one.
    joint->LowTwist({0});
    joint->HighTwist({0});
    joint->Swing1({0});
    joint->Swing2({180});
    for (int step = 0; step < 100; ++step) {
        arm->AddForce({0, 3, 3});
        arm->AddTorque({2, 0, 0});
        game.Frames();
        // Only about Z may it go round.
        EXPECT_LT(Angle(arm->Rotation() * Vec3::Forward, Vec3::Forward), 1);
    }
    EXPECT_GT(Angle(arm->Rotation() * Vec3::Right, Vec3::Right), 30);
    // A limit of exactly 0 must be read back as given.
    EXPECT_EQ(joint->Swing1().limit, 0);
}

TEST(Joints, WhatTurnsHalfRoundIsNotFlungAway)
{
    struct Case
    {
        const char* name;
        float twist, swing;
        float farthest; ///< In the end, from how it was tied.
    };
    // Twist and swing add up, so a narrow joint with 30 degrees of each may end up to 55 degrees
    // from its pose.
    for (const Case& limits : {Case{"as a hand holds", 175, 175, 180}, {"the twist alone", 175, 180, 180},
             {"the swings alone", 180, 175, 180}, {"narrow", 30, 30, 55}, {"locked", 0, 0, 0.5f}})
    {
        SCOPED_TRACE(limits.name);
        PhysicsGame game;
        RandomGenerator chance(1);
        std::vector<CharacterJoint*> joints;
        for (int i = 0; i < 400; ++i) {
            const Vec3 place = Vec3(i % 20, 0, i / 20) * 3, arm{0.3f, 0, 0};
            Rigidbody* hand = game.Box("hand", place, Vec3::One * 0.1f, 2);
            Rigidbody* thing = game.Box("thing", place + arm, Vec3::One * 0.3f);
            // The joint is made while both bodies still have the same rotation, and that is the
            // pose its limits count from. Turning the thing before this would leave nothing to
            // correct.
            auto* joint = joints.emplace_back(thing->object->Add<CharacterJoint>());
            joint->ConnectedBody(hand);
            joint->Anchor(-arm);
            joint->LowTwist({-limits.twist});
            joint->HighTwist({limits.twist});
            joint->Swing1({limits.swing});
            joint->Swing2({limits.swing});
            // Most are turned about an axis that lies nearly across that of the twist, and some exactly.
            Vec3 axis = chance.OnUnitSphere();
            // For i % 4 of 1, 2 and 3 the X part shrinks to a tenth, a hundredth and a thousandth;
            // for 0 it is exactly zero.
            axis.x = i % 4 ? axis.x * std::pow(0.1f, static_cast<float>(i % 4)) : 0;
            const Quat turn = Quat::AngleAxis(180, axis.Normalized());
            thing->Rotation(turn);
            // Turns the thing about the hand, not about itself: place + turn * arm less turn * arm
            // is place again, so the anchors still meet and only the angle is wrong.
            thing->Position(place + turn * arm);
        }
        float fastest = 0, gap = 0, farthest = 0;
        for (int step = 0; step < 100; ++step) {
            game.Frames();
            for (const CharacterJoint* joint : joints) {
                fastest = std::max({fastest, joint->Body()->Velocity().Length(),
                    joint->ConnectedBody()->Velocity().Length()});
                gap = std::max(gap, Gap(*joint));
            }
        }
        // Measured after the last step, since the start is half a turn off on purpose.
        for (const CharacterJoint* joint : joints)
            farthest =
                std::max(farthest, Angle(joint->Body()->Rotation(), joint->ConnectedBody()->Rotation()));
        EXPECT_LT(fastest, 2);
        EXPECT_LT(gap, 0.01f);
        EXPECT_LE(farthest, limits.farthest);
    }
}

// A leg may get caught across a thing that he drags along: it tears the knee open until one half slips off.
TEST(Joints, WhatIsTornOverAThingIsNotSlungOffIt)
{
    PhysicsGame game;
    RandomGenerator chance(1);
    std::vector<Rigidbody*> limbs;
    const auto limb = [&](Vec3 place, Quat turn, float mass) {
        auto* rod = SceneObject::Make("limb")->Add<CapsuleCollider>();
        rod->transform->PositionAndRotation(place, turn);
        rod->Radius(0.07f);
        rod->Height(0.3f);
        auto* body = limbs.emplace_back(rod->object->Add<Rigidbody>());
        body->Mass(mass);
        body->UseGravity(false);
        return body;
    };
    // Ties the upper end of one rod to a point on the other: 0.15 is that rod's upper end, as at
    // the knee, and -0.15 its lower end, as at the ankle.
    const auto join = [](Rigidbody* own, Rigidbody* other, float end) {
        auto* joint = own->object->Add<CharacterJoint>();
        joint->ConnectedBody(other);
        joint->Anchor({0, 0.15f, 0});
        joint->ConnectedAnchor({0, end, 0});
    };
    for (int i = 0; i < 400; ++i) {
        const Vec3 place = Vec3(i % 20, 0, i / 20) * 4;
        const Quat turn = Quat::Euler(chance.Range(-20.0f, 20.0f), 0, chance.Range(-20.0f, 20.0f));
        // The block's top is at 0.5. Upright, the upper ends of thigh and shin lie at 0.4 to 0.65,
        // so some start below the top and some above it.
        const float height = chance.Range(0.25f, 0.5f);
        game.Wall(place, {0.3f, 1, 1});
        // Thigh and shin start on opposite sides of a block 0.3 wide. Their ends should meet but
        // are 0.5 m apart, with the block in between.
        Rigidbody* thigh = limb(place + Vec3{-0.25f, height, 0}, turn, 2);
        Rigidbody* shin = limb(place + Vec3{0.25f, height, 0}, turn, 1.7f);
        Rigidbody* foot = limb(place + Vec3{0.25f, height - 0.3f, 0}, turn, 1);
        join(shin, thigh, 0.15f);
        join(foot, shin, -0.15f);
    }
    float fastest = 0;
    for (int step = 0; step < 100; ++step) {
        game.Frames();
        for (const Rigidbody* body : limbs)
            fastest = std::max(fastest, body->Velocity().Length());
    }
    EXPECT_LT(fastest, 8);
}

TEST(Joints, DestroyedOneLetsGoBeforeTheNextStep)
{
    PhysicsGame game;
    Rigidbody* lamp = game.Box("lamp", {0, 5, 0});
    lamp->UseGravity(true);
    // With no other body named, the joint holds the lamp to its place in the world.
    auto* joint = lamp->object->Add<FixedJoint>();
    game.Frames(20);
    EXPECT_NEAR(lamp->Position().y, 5, 1e-3f);
    Destroy(joint);
    game.Frames();
    // One step of falling gives 9.81 * 0.02 = 0.2 m/s, so a joint let go a step too late would
    // show here.
    EXPECT_LT(lamp->Velocity().y, -0.1f);
}

TEST(Joints, JoinedBodiesFallAsleepAndWakeTogether)
{
    PhysicsGame game;
    game.Wall({0, -0.5f, 0}, {20, 1, 20});
    Rigidbody* box = game.Box("box", {0, 0.5f, 0});
    Rigidbody* lid = game.Box("lid", {0, 1.05f, 0}, {1, 0.1f, 1});
    box->UseGravity(true);
    lid->UseGravity(true);
    lid->object->Add<HingeJoint>()->ConnectedBody(box);
    game.Frames(100);
    EXPECT_TRUE(box->IsSleeping());
    EXPECT_TRUE(lid->IsSleeping());
    // The lid alone is pushed, and far too weakly to lift it, yet the box must wake with it.
    lid->AddForce({0, 1, 0});
    game.Frames();
    EXPECT_FALSE(box->IsSleeping());
}
