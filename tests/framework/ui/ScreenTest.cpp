/*
 * Checks what follows the screen and the quality level: screen numbers, the far clip of cameras
 * and the remembered screen size. Platform and screen are fixed in a StartUp before a game is
 * built from it. Some values are worked out when asked for, while components such as
 * ScreenNumberSync need a frame to catch up.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/Quality.h"
#include "engine/system/Preferences.h"
#include "framework/values/ScreenNumberSync.h"

using namespace framework;

namespace {

// Both sets of facts are replaced by fresh ones, so only the given values differ from the
// defaults. A density of 0 means that the screen does not tell it.
StartUp Machine(Platform platform, float dotsPerInch)
{
    StartUp start = StartUp::Headless();
    start.device = DeviceFacts();
    start.device->platform = platform;
    start.screen = ScreenFacts();
    start.screen->dotsPerInch = dotsPerInch;
    return start;
}

}

TEST(ScreenNumbers, FollowTheScreen)
{
    TestGame game(R"(
- {name: width, components: [ScreenNumberSync: {numberType: Width}]}
- {name: safe, components: [ScreenNumberSync: {numberType: SafeAreaWidthPercentage}]})",
        Machine(Platform::Android, 400));
    EXPECT_EQ(game.Get<ScreenNumberSync>("safe")->Progress(), 1);
    EXPECT_EQ(ScreenNumberSync::Dpi(), 400);
    ScreenFacts half = Screen::Facts();
    half.width = 960;
    Screen::Facts(half);
    // Half the pixels on the same glass means half the density, 400 * 960 / 1920 = 200. The width
    // in inches stays 960 / 200 = 4.8.
    EXPECT_EQ(ScreenNumberSync::Dpi(), 200) << "the glass is as wide as before";
    EXPECT_FLOAT_EQ(ScreenNumberSync::ScreenIncheWidth(), 4.8f);
    game.Frames();
    EXPECT_EQ(game.Get<ScreenNumberSync>("width")->ValueAsFloat(), 960);
}

TEST(ScreenNumbers, GuessTheDotsOfUnknownScreens)
{
    for (const auto& [platform, dpi] :
        {std::pair<Platform, float>{Platform::Android, 300}, {Platform::PS5, 60}, {Platform::Linux, 100}})
    {
        TestGame game("", Machine(platform, 0));
        EXPECT_EQ(ScreenNumberSync::Dpi(), dpi);
    }
}

TEST(CameraFarClip, FollowsTheQualityForAllOrForSomeLayers)
{
    TestGame game("- {name: Whole, components: [Camera: {farPlane: 80}, CameraFarClipByQualityLevel: "
                  "{farClipByQualityLevels: [20]}]}\n"
                  "- {name: Parts, components: [Camera: {farPlane: 80}, CameraFarClipByQualityLevel: "
                  "{farClipByQualityLevels: [20], setLayerCullDistances: true, excludedLayers: [5, 99]}]}\n");
    const Camera* whole = game.Get<Camera>("Whole");
    const Camera* parts = game.Get<Camera>("Parts");
    // The list has an entry for level 0 only, so level 1 falls back to the camera's own 80. With
    // setLayerCullDistances the far plane stays and the layers get the distance instead, except
    // the excluded layer 5, which keeps 0.
    for (const auto& [level, distance] : {std::pair{0, 20.0f}, {1, 80.0f}}) {
        Quality::Level(level);
        EXPECT_EQ(whole->FarPlane(), distance);
        EXPECT_EQ(parts->FarPlane(), 80);
        EXPECT_EQ(parts->layerDistances.at(0), distance);
        EXPECT_EQ(parts->layerDistances.at(5), 0);
    }
}

TEST(RememberScreenSize, NeverAsksForMoreThanTheDisplayHas)
{
    TestGame game;
    // The largest int would overflow in careless arithmetic. Both sizes must be stored before the
    // component is added, as it reads them on starting.
    Preferences::SetInt("screen_width", 2147483647);
    Preferences::SetInt("screen_height", 16000);
    SceneObject::Make("Options")->Add(*Types::Find("RememberScreenSize"));
    game.Frames(2);
    EXPECT_EQ(Screen::Width(), Screen::Display().width);
    EXPECT_EQ(Screen::Height(), Screen::Display().height);
}
