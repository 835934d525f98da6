/*
 * Checks the shared state of virtual buttons and axes: how several writes in one frame combine,
 * how presses turn into down, held and up from frame to frame, and when that state ends. Most
 * writes come straight from the test, the last ones from provider components.
 */
#include "framework/input/Vinput.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(Vinput, WritersOfOneFrameAddUp)
{
    TestGame game;
    game.Frames();
    Vinput::SetButton("Jump", true);
    // A plain false doesn't undo another writer's true. Only the third argument, below, forces it.
    Vinput::SetButton("Jump", false);
    EXPECT_TRUE(Vinput::GetButtonDown("Jump") && Vinput::AnyButtonDown());
    Vinput::SetButton("Jump", false, true);
    EXPECT_FALSE(Vinput::GetButton("Jump"));
    Vinput::SetAxis(2, "Horizontal", 0.6f);
    Vinput::SetAxis(2, "Horizontal", 0.7f);
    Vinput::SetAxis(2, "Vertical", 1.3f);
    EXPECT_FLOAT_EQ(Vinput::GetAxis(2, "Horizontal"), 1.3f);
    EXPECT_EQ(Vinput::GetAxis("Horizontal"), 0);
    // Both axes stand at 1.3, so the vector is cut to length 1, about 0.71 for each part.
    EXPECT_FLOAT_EQ(Vinput::GetAxis2D(2, "Horizontal", "Vertical", true).x, std::sqrt(0.5f));

    game.Frames();
    // The sum starts from nothing in a new frame: 0.25, not 1.55.
    Vinput::SetAxis(2, "Horizontal", 0.25f);
    EXPECT_EQ(Vinput::GetAxis(2, "Horizontal"), 0.25f);
}

TEST(Vinput, APressIsDownInOneFrameAndEndsWithTheScene)
{
    TestGame game;
    game.Frames();
    Vinput::SetButton("Jump", true);
    game.Frames();
    Vinput::SetButton("Jump", true);
    EXPECT_TRUE(Vinput::GetButton("Jump") && !Vinput::GetButtonDown("Jump"));
    const std::string next = TestGame::Write("next", "- {name: next}");
    // A scene that is only added leaves the press alone; the load below replaces the scene and
    // ends it.
    Scenes::Load(next, LoadMode::Additive);
    game.Frames();
    EXPECT_TRUE(Vinput::GetButton("Jump"));
    Scenes::Load(next);
    game.Frames();
    EXPECT_TRUE(Vinput::GetButtonUp("Jump"));
}

TEST(Vinput, HearsKeysThroughItsProviders)
{
    TestGame game(R"(
- name: input
  components: [{VinputAxisByInput: {axisNames: [Vertical]}}, {VinputButtonByInput: {buttonNames: [Dash]}}]
)");
    PlayInput("- {frame: 1, key: W, state: down}\n- {frame: 1, key: Space, state: down}");
    game.Frames(60);
    EXPECT_EQ(Vinput::GetAxis("Vertical"), 1);
    EXPECT_TRUE(Vinput::GetButton("Dash"));
}
