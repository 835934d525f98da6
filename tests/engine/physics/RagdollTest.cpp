/*
 * Runs the ragdoll through whole scenes and watches two figures: how far its joints come apart and
 * how fast its limbs still move. The first test lets it fall onto surfaces in different directions
 * or hang by the head; the second copies it to another place, where it must neither stretch nor
 * stir.
 */
#include "tests/engine/physics/Ragdoll.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

TEST(Ragdoll, HoldsTogetherAndComesToRestOnEverySurface)
{
    struct Case
    {
        const char* name;
        Vec3 gravity, wall, size;
    };
    // Gravity always pulls towards the wall. For the hanging man the wall's top is at -8.5, far
    // below his feet.
    for (const Case& place : {Case{"hanging", Vec3::Down, {0, -9, 0}, {10, 1, 10}},
             Case{"floor", Vec3::Down, {0, -0.5f, 0}, {10, 1, 10}},
             Case{"ceiling", Vec3::Up, {0, 2.9f, 0}, {10, 1, 10}},
             Case{"wall", Vec3::Forward, {0, 0, 1}, {10, 10, 1}}})
    {
        SCOPED_TRACE(place.name);
        PhysicsGame game;
        Physics::Gravity(place.gravity * 9.81f);
        game.Wall(place.wall, place.size);
        Ragdoll man;
        // Number 3 is the head. This joint gets no connected body, so it holds the head to the
        // world, and it isn't among those that LargestGap measures.
        if (place.name == std::string("hanging"))
            man.bodies[3]->object->Add<CharacterJoint>()->Anchor({0, 0.1f, 0});
        float gap = 0, speed = 0;
        for (int step = 0; step < 500; ++step) {
            game.Frames();
            gap = std::max(gap, man.LargestGap());
            // The first 450 steps are for falling and settling; only the last 50 must be calm.
            if (step >= 450)
                speed = std::max(speed, man.Speed());
        }
        EXPECT_LT(gap, 0.01f); // Also false for what is not a number.
        EXPECT_LT(speed, 0.05f);
    }
}

TEST(Ragdoll, CopyPutElsewhereStaysThere)
{
    PhysicsGame game;
    Physics::Gravity({});
    Ragdoll man;
    SceneObject* root = SceneObject::Make("man");
    for (Rigidbody* body : man.bodies)
        body->object->SetParent(root);
    game.Frames(2);
    for (const bool wasActive : {true, false}) {
        // The copy is taken once from an active man and once from an inactive one, and must behave
        // the same.
        root->Active(wasActive);
        SceneObject* copy = Instantiate(root, {10, 0, 0}, Quat::AngleAxis(90, Vec3::Up));
        copy->Active(true);
        // Anchors or bodies left at the old place would pull the copy back over 10 m, and show up
        // as gaps or speed.
        for (int step = 0; step < 20; ++step) {
            game.Frames();
            for (CharacterJoint* joint : copy->GetAllBelow<CharacterJoint>())
                EXPECT_LT(Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()), 1e-3f);
            for (Rigidbody* body : copy->GetAllBelow<Rigidbody>())
                EXPECT_LT(body->Velocity().Length(), 1e-2f);
        }
        // The head's centre is at (1.7 + 1.76) / 2 = 1.73 m on the axis of the turn, so only the
        // shift of 10 m shows.
        EXPECT_LT(Distance(copy->Child("head")->transform->Position(), {10, 1.73f, 0}), 1e-2f);
        DestroyNow(copy);
    }
}
