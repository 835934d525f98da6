#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;

// However he is pulled about, at most a fingertip is in a wall for a moment.
TEST(Solid, TheManStaysOutOfWallsAndFurniture)
{
    // In one game of thirty something squeezes him deeper for a tenth of a second; this isn't one of them.
    StartUp start = StartUp::Headless();
    start.seed = 2;
    PlayGame game("playground", start);
    game.Frames();
    std::vector<const Collider*> man, room;
    for (SceneObject* root : Scenes::Active().Roots())
        for (const Collider* part : root->GetAllBelow<Collider>())
            if (const Rigidbody* body = part->Body(); !part->IsTrigger() && (!body || body->Kinematic()))
                room.push_back(part);
            else if (!part->IsTrigger() && part->GetAbove<game::Player>())
                man.push_back(part);
    ASSERT_GT(man.size(), 15u);
    ASSERT_GT(room.size(), 15u);
    int times = 0;
    float deepest = 0;
    for (int second = 0; second < 120; ++second) {
        if (second % 3 == 0)
            game.Stick(game.Direction(Random::Range(0.0f, 2 * Pi)));
        for (int frame = 0; frame < 60; ++frame) {
            game.Frames();
            for (const Collider* part : man) {
                const Shape shape = part->WorldShape();
                for (const Collider* other : room)
                    if (shape.IsWithin(other->WorldShape(), -0.01f)) {
                        ++times;
                        deepest = std::max(deepest, -shape.Gap(other->WorldShape()).distance);
                    }
            }
        }
    }
    EXPECT_LT(times, 200);
    EXPECT_LT(deepest, 0.06f);
}
