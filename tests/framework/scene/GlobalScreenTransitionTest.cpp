/*
 * Checks the one screen transition that all scenes share: a tagged object offers its look, buttons
 * reach it through their functions, and it survives a change of scene.
 */
#include "framework/scene/GlobalScreenTransition.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(GlobalScreenTransition, ShowsWhatTheSceneOffers)
{
    TestGame game(R"(
- name: cover
  tag: GlobalScreenTransition
  components: [ColorScreenTransition: {durationIn: 0.1, outWhenAwake: false, color: "#D8543F"}]
- name: buttons
  components: [GlobalScreenTransitionFunctions]
)");
    // With time stopped, the cover can only move if it runs on unscaled time.
    Time::Scale(0);
    game.Frames();
    Send(game.Find("buttons"), "TransitionIn");
    auto* cover = game.Get<ColorScreenTransition>("cover");
    auto& screen = GlobalScreenTransition::Instance();
    EXPECT_EQ(screen.DurationIn(), 0.1f);
    game.Frames(3);
    EXPECT_EQ(cover->ProgressValue(), screen.ProgressValue());
    EXPECT_GT(cover->ProgressValue(), 0);
    game.Frames(4);
    EXPECT_TRUE(screen.IsStateIn() && cover->IsStateIn());

    Send(game.Find("buttons"), "TintWhite");
    EXPECT_EQ(cover->color, Color(1, 1, 1, 1));
    Scenes::Load(TestGame::Write("next", "- {name: next, components: [GlobalScreenTransition]}"));
    game.Frames(2);
    EXPECT_TRUE(cover->IsStateIn()) << "it outlives its scene";
    // An instance exists already, so the one in the next scene gives way.
    EXPECT_FALSE(game.Get<GlobalScreenTransition>("next"));
}
