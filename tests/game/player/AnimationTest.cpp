/*
 * Builds a walker and an animated body in one scene and jumps the crawl state to chosen points of
 * its cycle. The animation then sets a factor on the walker's forward speed, while the walker's
 * turn strength travels the other way, into a parameter of the animator.
 */
#include "engine/animation/Animator.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "tests/support/TestGame.h"

using namespace game;

TEST(PlayerAnimation, PacesTheWalkerByItsCycle)
{
    TestGame game(R"(
- name: man
  components: [Player]
  children:
  - {name: walker, id: walker, components: [RayCrawler, StickyWalker]}
  - name: body
    components: [Animator, PlayerBodyPartAnimator, PlayerAnimationWalkSpeed: {walker: $walker/StickyWalker}]
)");
    auto* walker = game.Get<StickyWalker>("walker");
    auto* animator = game.Get<Animator>("body");
    animator->Controller(Create<AnimationController>("crawl", [](AnimationController& crawl) {
        for (const char* name :
            {"ForwardStrength", "TurnStrength", "SidewardStrength", "ChargeDirection", "ChargeProgress"})
            crawl.parameters.push_back({name});
        crawl.parameters.push_back({"IsCharging", ParameterKind::Bool});
        crawl.layers.emplace_back().states.emplace_back().name = "Crawl";
    }));
    walker->ForwardStrength(0.5f);
    // Two whole cycles and 0.58 of a third give the same factor, 0.7, as plain 0.58 does further
    // down.
    animator->Play("Crawl", 0, 2.58f);
    game.Frames();
    EXPECT_NEAR(walker->forwardSpeedScaler.Value(), 0.7f * 0.5f, 0.001f);

    walker->TurnStrength(-2);
    animator->Play("Crawl", 0, 0.58f);
    game.Frames();
    EXPECT_EQ(animator->Float("TurnStrength"), -2);
    // A hard turn multiplies in 0.3: 0.3 * 0.7 * 0.5 = 0.105.
    EXPECT_NEAR(walker->forwardSpeedScaler.Value(), 0.3f * 0.7f * 0.5f, 0.001f);
}
