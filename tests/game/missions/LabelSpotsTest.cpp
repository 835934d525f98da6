/*
 * Checks where a mission label ends up on the screen. The first test feeds LabelSpots::FindBest
 * hand-written rectangles through a LabelView while the prop itself stands out of sight; the
 * second measures the rectangles of two props in front of the camera. Both then take the returned
 * middle of the label and compare the area it would fill there with what it must keep clear of.
 */
#include "game/missions/hints/LabelSpots.h"
#include "engine/physics/Rigidbody.h"
#include "game/camera/sight/ScreenSpace.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// A label of 200 x 60 pixels, and a panel in the lower left corner of the screen.
struct Labelled : PropGame
{
    // With a size delta of zero the panel fills just its anchors: the left fifth of the screen's
    // width and the lower half of its height.
    Labelled()
        : PropGame(R"(
- {name: Eye, tag: Main Camera, position: [0, 1, -6], components: [Camera: {fieldOfView: 30}]}
- name: Screen
  layer: UI
  components: [Canvas]
  children: [{name: Panel, tag: Control, components: [RectTransform: {anchorMin: [0, 0], anchorMax: [0.2, 0.5], sizeDelta: [0, 0]}]}]
- {name: Label}
- {name: Words}
)")
    {
        Frames();
        view.label = Find("Label");
        view.size = {200, 60};
    }

    LabelView view;
};

}

TEST(LabelSpots, AreFreeAndNearAndNotLeftWithoutNeed)
{
    Labelled game;
    LabelView& view = game.view;
    view.thing = game.Prop("mug", {0, 0, -20}); // Behind the player: each case says where it is seen.
    const Rect cup{900, 500, 80, 80}, wardrobe{800, 200, 400, 700}, besidePanel{400, 300, 80, 80};
    // The cup's middle is (940, 540), so these two lie 90 pixels above and below it.
    const Vec2 above{940, 630}, below{940, 450};
    const struct
    {
        const char* told;
        Rect thing;
        Vec2 beyond; ///< Where it is if the screen doesn't show it.
        // Where the label is before the search; empty if it has no place yet that it could keep.
        std::optional<Vec2> now;
        Rect words;
        Rect expected; ///< Has the middle of the label.
    } cases[] = {
        {"beside a small thing", cup, {}, {}, {}, {720, 420, 440, 240}},
        {"where it is, though there are nearer ones", cup, {}, above + Vec2{30, 20}, {}, {969, 649, 2, 2}},
        {"off other words", cup, {}, above, {790, 580, 300, 100}, {720, 420, 440, 150}},
        {"not far from where it was", cup, {}, below, {990, 420, 60, 60}, {850, 430, 50, 40}},
        {"high up on a large thing", wardrobe, {}, {}, {}, {900, 700, 200, 200}},
        {"off the panel", besidePanel, {}, Vec2{280, 340}, {}, {385, 200, 300, 280}},
        {"at the edge nearest to a thing beyond it", {}, {2500, 700}, {}, {}, {1700, 650, 220, 100}},
        {"at that edge, but off the panel", {}, {-500, 300}, {}, {}, {100, 570, 150, 150}},
    };
    for (const auto& [told, thing, beyond, now, words, expected] : cases) {
        SCOPED_TRACE(told);
        // A rectangle without a width marks the cases beyond the screen: they take their target
        // from the table and have an arrow, while the others aim at the middle of the thing.
        view.isBeyond = thing.width == 0;
        view.own = thing;
        view.target = view.isBeyond ? beyond : thing.Center();
        view.arrow = view.isBeyond ? 76 : 0;
        ScreenSpace::PutWords(*game.Find("Words"), words);
        const Vec2 best = LabelSpots::FindBest(view, now);
        EXPECT_TRUE(expected.Contains(best)) << ToText(best);
        EXPECT_TRUE(ScreenSpace::IsFree(view.WithArrow(best)) && !view.At(best).Overlaps(words));
        // The wardrobe covers x 800 to 1200 and y 200 to 900, and the middle expected for it lies
        // within that, so there the label has to overlap its own thing. In the other cases it must
        // not.
        EXPECT_EQ(view.At(best).Overlaps(thing), thing == wardrobe);
    }
}

TEST(LabelSpots, SeemToNameNothingElse)
{
    Labelled game;
    LabelView& view = game.view;
    view.thing = game.Prop("duck", {0, 1, 0});
    GameEntity* mug = game.Prop("mug");
    for (const Vec3 aside : {Vec3{0, 0.3f, 0}, {0, -0.3f, 0}, {0.3f, 0, 0}, {-0.3f, 0, 0}}) {
        SCOPED_TRACE(ToText(aside));
        // Kinematic bodies don't fall, so both props are still where they were put when their
        // bounds are read.
        for (GameEntity* thing : {view.thing, mug})
            thing->Get<Rigidbody>()->Kinematic(true);
        mug->transform->Position(view.thing->transform->Position() + aside);
        game.Frames(2);
        view.own = *ScreenRects::Of(view.thing->GetBoundsSafely());
        view.target = view.own.Center();
        const Rect label = view.At(LabelSpots::FindBest(view, {})),
                   other = *ScreenRects::Of(mug->GetBoundsSafely());
        EXPECT_FALSE(label.Overlaps(other)) << ToText(label);
        // Keeping off the mug isn't enough: a label nearer to the mug than to the duck would seem
        // to name the mug.
        EXPECT_LT(ScreenRects::Gap(label, view.own), ScreenRects::Gap(label, other)) << ToText(label);
    }
}
