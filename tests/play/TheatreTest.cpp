/*
 * Lets the scene "theatre" run with no input and compares what its objects show at chosen moments
 * with the course of the piece. The first test follows one performance from the typed title to the
 * applause, so its waits add up and changing one shifts all the checks after it. The second starts
 * a new game for each moment, switches the piece off and on there, and expects the same end as
 * from an undisturbed run.
 */
#include "engine/rendering/TextMesh.h"
#include "framework/ui/displays/ProgressBar.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/states/GoFsmState.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;
using namespace framework;

TEST(Theatre, PlaysItsPieceByItself)
{
    PlayGame game("theatre");
    ASSERT_TRUE(game.hasBegun);
    const auto* title = game.Get<TextMesh>("Title");
    const auto* count = game.Get<TextMesh>("Count");
    const auto* curtain = game.Get<TransitionManager>("Curtain");
    const Transform* half = game.Find("Left half")->transform;
    const auto* sun = game.Get<ProgressBar>("Sun");
    const Transform* duck = game.Find("Duck")->transform;
    const Transform* teddy = game.Find("Teddy")->transform;
    const Transform* seat = game.Find("Camera")->transform;
    const SceneObject* stageLight = game.Find("Stage light");
    const SceneObject* roomLight = game.Find("Room light");
    const std::string wholeTitle = "The Duck and the Bear";

    game.Seconds(0.5f);
    EXPECT_EQ(half->LocalScale().x, 1);
    EXPECT_TRUE(roomLight->Active() && !stageLight->Active());
    // The title is typed out bit by bit. After half a second it must hold 4 to 9 characters, and
    // these must be the beginning of the whole title.
    EXPECT_GT(title->Text().size(), 3u);
    EXPECT_LT(title->Text().size(), 10u);
    EXPECT_TRUE(wholeTitle.starts_with(title->Text()));

    game.Seconds(4);
    EXPECT_EQ(title->Text(), wholeTitle);
    EXPECT_TRUE(curtain->IsStateOut());
    // The width of a half tells how the curtain stands: an x scale of exactly 1 is closed, and
    // below 0.3 is drawn aside.
    EXPECT_LT(half->LocalScale().x, 0.3f);
    EXPECT_TRUE(stageLight->Active() && !roomLight->Active());
    EXPECT_EQ(count->Text(), "0");

    // He falls, and the whole house shakes. Then the duck hops, and each hop lifts the sun.
    float shake = 0, hop = 0;
    std::string counted = count->Text();
    const Transform* body = game.Find("Hopping")->transform;
    // Shake and hop last only moments, so each frame is looked at and the largest values are kept.
    // A single look at the end would find the camera at rest.
    for (int frame = 0; frame < 360; ++frame) {
        game.Frames();
        shake = std::max(shake, seat->LocalPosition().Length());
        hop = std::max(hop, body->LocalPosition().y);
        // A number is added only when it differs from the last one noted. Starting from "0", the
        // result "0123" therefore shows that none was skipped and that the count never went back.
        if (!counted.ends_with(count->Text()))
            counted += count->Text();
    }
    EXPECT_NEAR(teddy->Position().y, 1.07f, 0.001f);
    EXPECT_GT(shake, 0.03f);
    EXPECT_EQ(seat->LocalPosition(), Vec3::Zero);
    EXPECT_GT(hop, 0.25f);
    EXPECT_EQ(counted, "0123");

    game.Seconds(9.5f);
    EXPECT_TRUE(game.Get<GoFsmState>("Applause")->IsCurrent());
    EXPECT_EQ(title->Text(), "The End");
    EXPECT_TRUE(curtain->IsStateIn());
    EXPECT_EQ(half->LocalScale().x, 1);
    EXPECT_TRUE(roomLight->Active() && !stageLight->Active());
    EXPECT_NEAR(sun->CurrentProgress(), 1, 0.001f);
    EXPECT_LT(duck->Position().z, curtain->transform->Position().z);
    EXPECT_TRUE(game.Find("Rainbow")->Active());
}

TEST(Theatre, BeginsAgainWhereverItWasCutOff)
{
    for (float moment : {1.0f, 3.0f, 6.8f, 9.0f, 16.0f}) {
        SCOPED_TRACE(moment);
        PlayGame game("theatre");
        game.Seconds(moment);
        game.Find("Piece")->Active(false);
        game.Seconds(0.5f);
        EXPECT_TRUE(game.Find("Room light")->Active());
        game.Find("Piece")->Active(true);
        game.Seconds(20);
        EXPECT_EQ(game.Get<TextMesh>("Title")->Text(), "The End");
        EXPECT_EQ(game.Get<TextMesh>("Count")->Text(), "3");
        EXPECT_TRUE(game.Get<TransitionManager>("Curtain")->IsStateIn());
        EXPECT_EQ(game.Find("Right half")->transform->LocalScale().x, 1);
        EXPECT_EQ(game.Find("Waddling")->transform->LocalEulers(), Vec3::Zero);
    }
}
