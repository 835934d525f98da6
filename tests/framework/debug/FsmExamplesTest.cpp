/*
 * Runs two example state machines side by side in one scene for 120 frames. Equal ends of their
 * time ranges pin how long the states last, so the outcome doesn't hang on chance. Queued mouse
 * and key input drives them, and colour, rotation and scale then tell what they have done.
 */
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "framework/Framework.h"
#include "tests/support/PlayInput.h"

using namespace framework;

TEST(FsmExamples, IdleAndAttackByTurns)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, position: [0, 0, -5], components: [Camera]}
- {name: Plain, components: [BoxCollider, FsmExample, FsmExampleIdleState, FsmExampleAttackState: {durationRange: [1, 1]}]}
- {name: Typed, components: [MeshRenderer, TypedFsmExample: {speed: 20, idleTimeRange: [1, 1], attackTimeRange: [0.5, 0.5]}]}
)");
    game.Get<MeshRenderer>("Typed")->SharedMaterial(Material::Make("Lit"));
    PlayInput(Strings::Format("- {{frame: 2, move: [{0}, {1}]}}\n- {{frame: 3, mouse: 0, state: down}}\n- "
                              "{{frame: 90, key: Space, state: down}}",
        Screen::Width() / 2, Screen::Height() / 2));
    game.Frames(75);
    EXPECT_EQ(game.Get<MeshRenderer>("Typed")->OwnMaterial()->Color(), Color(1, 0, 0, 1));
    // Goes on to frame 120, past the Space press queued for frame 90.
    game.Frames(45);
    EXPECT_NEAR(game.Find("Typed")->transform->LocalEulers().y, 10, 1);
    EXPECT_NEAR(game.Find("Plain")->transform->LocalEulers().y, 30, 1);
    EXPECT_FLOAT_EQ(game.Find("Plain")->transform->LocalScale().x, 1.1f) << "it was idle again for the jump";
}
