/*
 * Makes each of six heavy props appear over each of seven small ones, at three sideways offsets,
 * and fails if after any of the next 30 frames the heavy one is moving at 5 units a second or
 * more.
 */
#include "tests/support/PropGame.h"

using namespace game;

// As when a card brings a thing, or a sticker makes one grow.
TEST(Squeeze, FurnitureThatAppearsOverSmallThingsIsNotShotOff)
{
    PropGame game;
    for (const char* heavy : {"lamp", "television", "plant", "stool", "crate", "deckchair"})
        for (const char* light : {"sock", "apple", "duck", "plate", "teddy", "slipper", "mug"})
            for (const float aside : {0.0f, 0.1f, 0.25f}) {
                const GameEntity* small = game.Prop(light, {aside, 0, 0});
                game.Frames(30);
                const Rigidbody* body = game.Prop(heavy)->Get<Rigidbody>();
                float fastest = 0;
                for (int i = 0; i < 30; ++i) {
                    game.Frames();
                    fastest = std::max(fastest, body->Velocity().Length());
                }
                EXPECT_LT(fastest, 5) << heavy << " over " << light << ", " << aside << " aside";
                // One game serves all 126 pairings, so both things must go before the next pair is
                // made.
                Destroy(small->object);
                Destroy(body->object);
                game.Frames();
            }
}
