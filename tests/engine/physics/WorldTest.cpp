/*
 * Plays one crowded scene twice, with falling boxes, joints, explosions and a body destroyed
 * midway, and demands the same poses bit for bit.
 */
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

// What was thrown once must fly the same way again, or "the first one reported wins" would mean nothing.
TEST(World, RepeatsItselfToTheBit)
{
    const auto play = [] {
        PhysicsGame game;
        game.Wall({0, -0.5f, 0}, {20, 1, 20});
        std::vector<Rigidbody*> bodies;
        for (int i = 0; i < 40; ++i) {
            Rigidbody* body =
                game.Box("box", {0.3f * (i % 3), 0.5f + 0.5f * i, 0.1f * (i % 4)}, {0.5f, 0.4f, 0.6f});
            body->UseGravity(true);
            bodies.push_back(body);
            if (i % 5 == 4)
                body->object->Add<CharacterJoint>()->ConnectedBody(bodies[i - 1]);
            if (i % 7 == 0)
                body->object->Add<SphereCollider>()->Centre({0, 0.3f, 0});
        }
        std::vector<std::pair<Vec3, Quat>> poses;
        for (int step = 0; step < 500; ++step) {
            // The explosions go to bodies 0, 2, 5, 7, 10, 12, 15, 17, 20 and 22, so never to
            // number 3, whose pointer is dead after step 200.
            if (step % 50 == 0)
                bodies[step / 20]->AddExplosion(20, {}, 5, PushMode::Impulse);
            // Body 4 is joined to this one, so a joint loses its partner as well.
            if (step == 200)
                DestroyNow(bodies[3]->object);
            game.Frames();
            for (size_t i = 0; i < bodies.size(); ++i)
                if (i != 3)
                    poses.emplace_back(bodies[i]->Position(), bodies[i]->Rotation());
        }
        return poses;
    };
    const auto first = play(), second = play();
    ASSERT_EQ(first.size(), second.size());
    // Compares bytes, so even 0 and -0 count as different.
    EXPECT_EQ(std::memcmp(first.data(), second.data(), first.size() * sizeof(first[0])), 0);
}
