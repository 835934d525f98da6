/*
 * Watches a lamp flicker, breaks it by a sent order and checks that it stays dark and tells its
 * listener.
 */
#include "tests/game/props/FlickeringLamp.h"
#include "tests/support/Wired.h"

using namespace game;

TEST(FlickeringLamp, FlickersUntilItIsBroken)
{
    TestGame game(Wired(R"(
- {name: Lamp, id: lamp, components: [Light, FlickeringLamp: {light: $lamp/Light, brightness: 2, onBroken: @broken}]})"));
    const Light* light = game.Get<Light>("Lamp");
    const auto flickers = [&] {
        bool wasDark = false, wasLit = false;
        // The window must be longer than one turn of 4 + 0.1 s, or the short dark could be missed.
        for (int i = 0; i < 300; ++i) { // five seconds
            game.Frames();
            (light->Intensity() > 0 ? wasLit : wasDark) = true;
        }
        return wasDark && wasLit;
    };
    EXPECT_TRUE(flickers());

    Order("Lamp", "Break");
    EXPECT_EQ(Overheard(), "broken");
    EXPECT_FALSE(flickers());
    EXPECT_EQ(light->Intensity(), 0);
}
