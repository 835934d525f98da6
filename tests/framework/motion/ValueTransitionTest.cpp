/*
 * Follows transitions that run a progress value between 0 (out) and 1 (in) and show it on objects:
 * scale, place, rotation, light, colour, alpha and sky. A WidgetTransitionManager owns the
 * progress and hands it to its widgets, its own and the bonus ones of other objects, while
 * managers such as MoveTransitionManager show it themselves. Most tests use frames of a tenth of a
 * second, so that progress after a number of frames can be worked out by hand; those with bodies
 * run at the usual frame length. Several also set the progress directly, without letting time
 * pass.
 */
#include "engine/rendering/Environment.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/motion/transitions/LookTransitions.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

using State = TransitionManager::StateTypes;

/// Real frames of a tenth of a second.
StartUp Tenths()
{
    StartUp startUp = StartUp::Headless();
    startUp.frameDelta = 0.1;
    return startUp;
}

/// Is out two metres below where it is in, wherever that is.
class SinkingTransition : public MoveTransitionManager
{
    // Worked out from posIn on every call, so the out place follows when posIn changes.
    Vec3 PositionOut() const override { return posIn + Vec3::Down * 2; }

    DESCRIBE(SinkingTransition, MoveTransitionManager, ())
};

// The scale follows the whole progress. The move has its own settings and only uses the half from
// 0.5 to 1, so it stands still at first.
const char* const card = R"(
- name: card
  components:
  - WidgetTransitionManager: {durationIn: 1, durationOut: 0.5, easeIn: linear, easeOut: linear}
  - ScaleTransitionWidget: {scaleIn: [2, 2, 2]}
  - MoveTransitionWidget: {posIn: [0, 4, 0], posOut: [0, 0, 0], overrideManagerParams: true,
      remapProgressRange: {min: 0.5, max: 1}, overrideEaseOut: easeInQuad}
)";

}

TEST(ValueTransition, GoesInAndTurnsRoundWhereItIs)
{
    TestGame game(card, Tenths());
    auto* card = game.Get<WidgetTransitionManager>("card");
    const Transform* transform = card->transform;
    game.Frames();
    EXPECT_EQ(card->State(), State::Out);
    EXPECT_EQ(transform->LocalScale(), Vec3::Zero);

    card->TransitionIn();
    EXPECT_EQ(card->ProgressValue(), 0);
    game.Frames(4);
    // Progress is 0.4, and 0.4 * 2 = 0.8.
    EXPECT_NEAR(transform->LocalScale().x, 0.8f, 1e-5f);
    EXPECT_EQ(transform->LocalPosition().y, 0) << "its part of the way is yet to come";
    game.Frames(2);
    // Progress 0.6 is a fifth of the way from 0.5 to 1, and a fifth of 4 is 0.8.
    EXPECT_NEAR(transform->LocalPosition().y, 0.8f, 1e-5f);

    card->TransitionOut();
    game.Frames(1);
    // The way back begins at 0.6 and takes the full 0.5 seconds for what is left. One frame is a
    // fifth of that, so 0.6 * 0.8 = 0.48 remains.
    EXPECT_NEAR(card->ProgressValue(), 0.48f, 1e-5f);
    game.Frames(3);
    EXPECT_EQ(card->State(), State::TransitionOut);
    game.Frames(1);
    EXPECT_EQ(card->State(), State::Out);
    EXPECT_FALSE(card->object->Active());

    card->TransitionIn();
    game.Frames(9);
    EXPECT_EQ(card->State(), State::TransitionIn);
    game.Frames(1);
    EXPECT_EQ(card->State(), State::In);
    card->TransitionOut();
    // Progress 0.75 is the middle of the move's range. On the way out the easing counts from the
    // in end, which leaves 1 - 0.25 of the 4.
    card->ProgressValue(0.75f);
    EXPECT_NEAR(transform->LocalPosition().y, 4 * 0.75f, 1e-5f) << "1 - 0.5 squared";
}

TEST(ValueTransition, NeverCompletesInsideTheCallUnlessAtOnce)
{
    TestGame game(card, Tenths());
    auto* card = game.Get<WidgetTransitionManager>("card");
    // A negative duration is kept as 0.
    card->DurationIn(-1);
    EXPECT_EQ(card->durationIn, 0);
    // Even a duration of 0 needs a frame to complete. Callers can therefore rely on TransitionIn
    // being seen first, unless they ask for it at once.
    card->TransitionIn();
    EXPECT_EQ(card->State(), State::TransitionIn);
    game.Frames();
    EXPECT_EQ(card->State(), State::In);
    card->TransitionOut(true);
    card->TransitionIn(true);
    EXPECT_EQ(card->State(), State::In);
    EXPECT_EQ(card->transform->LocalScale().x, 2);
}

// The way in ends while the way out still waits for its delay.
TEST(ValueTransition, OnlyEndsTheDirectionThatWasAskedFor)
{
    TestGame game(card, Tenths());
    auto* card = game.Get<WidgetTransitionManager>("card");
    card->TransitionIn();
    game.Frames(9);
    card->delayOut = 0.5f;
    card->TransitionOut();
    // The way in still runs during the delay and reaches 1 in these frames. As out has been asked
    // for since, this must not set the state to In.
    game.Frames(3);
    EXPECT_EQ(card->State(), State::TransitionOut);
    EXPECT_EQ(card->ProgressValue(), 1);
    game.Frames(3);
    EXPECT_LT(card->ProgressValue(), 1);
    // 11 frames after the request are more than the delay of 0.5 and the duration of 0.5 together.
    game.Frames(5);
    EXPECT_EQ(card->State(), State::Out);
}

TEST(ValueTransition, LeavesASharedStyleOnceItIsChanged)
{
    TestGame game(card, Tenths());
    auto* card = game.Get<WidgetTransitionManager>("card");
    auto* style = Create<ValueTransitionStyle>("slow", [](ValueTransitionStyle& it) { it.durationOut = 7; });
    card->style = style;
    // While a style is set, the durations are read from it and not from the manager's own fields.
    EXPECT_EQ(card->DurationOut(), 7);
    LogRecorder log;
    // The first change takes the style's values over into the manager and leaves the shared style
    // alone. The second finds no style any more, hence a single line in the log.
    card->DurationIn(3);
    card->EaseIn(EaseType::spring);
    EXPECT_EQ(log.Count(LogKind::Info), 1);
    EXPECT_EQ(card->DurationIn(), 3);
    EXPECT_EQ(card->DurationOut(), 7);
    EXPECT_EQ(style->durationIn, 0.8f);
}

TEST(ValueTransition, ShowsOnWidgetsOfOtherObjectsToo)
{
    TestGame game(std::string(card) + R"(
- name: lamp
  components:
  - Light: {intensity: 3}
  - LightTransitionWidget: {outIntensity: 0}
  - ColorTransitionWidget: {colorIn: "#FF0000", colorOut: "#0000FF"}
)",
        Tenths());
    auto* card = game.Get<WidgetTransitionManager>("card");
    auto* widget = game.Get<LightTransitionWidget>("lamp");
    const Light* light = game.Get<Light>("lamp");
    EXPECT_EQ(widget->inIntensity, 3) << "taken from the light";
    // A widget that joins takes on the manager's state in the same call: the card is out, so the
    // light goes to 0 and is disabled.
    card->AddBonusWidget(widget);
    EXPECT_FALSE(light->Enabled());
    card->TransitionIn(true);
    EXPECT_TRUE(light->Enabled());
    EXPECT_EQ(light->Intensity(), 3);
    // The card is in, so the new end shows at once, with no transition.
    widget->InIntensity(5);
    EXPECT_EQ(light->Intensity(), 5);
    // Once removed, the widget no longer hears of the way out, and the light keeps its 5.
    card->RemoveBonusWidget(widget);
    card->TransitionOut(true);
    EXPECT_EQ(light->Intensity(), 5);

    auto* color = game.Get<ColorTransitionWidget>("lamp");
    // A widget can also be driven by hand, without a manager: half way between red and blue.
    color->UpdateWidgetProgress(0.5f, true);
    EXPECT_EQ(light->Color(), (Color{0.5f, 0, 0.5f, 1}));
}

TEST(ValueTransition, LeavesToAnotherPlaceThanItCameFrom)
{
    TestGame game(R"(
- name: note
  components:
  - CanvasGroup
  - WidgetTransitionManager
  - RectMoveTransitionWidget: {anchorPosIn: [0, 0], anchorPosOut: [-100, 0],
      alternativeOutEnabled: true, alternativeAnchorPosOut: [100, 0]}
  - CanvasGroupAlphaTransitionWidget
)");
    auto* note = game.Get<WidgetTransitionManager>("note");
    // The cast isn't checked, so the object must really have a RectTransform.
    const auto& rect = static_cast<const RectTransform&>(*note->transform);
    for (int i = 0; i < 2; ++i) {
        note->TransitionIn(true);
        // From being in, progress 0 leads to the alternative place at 100. From there the way in
        // comes from -100 again, which makes -50 at one half. The second round shows that the two
        // places keep taking turns.
        note->ProgressValue(0);
        EXPECT_EQ(rect.AnchoredPosition().x, 100);
        EXPECT_EQ(game.Get<CanvasGroup>("note")->Alpha(), 0);
        note->ProgressValue(0.5f);
        EXPECT_EQ(rect.AnchoredPosition().x, -50);
        note->TransitionOut(true);
    }
}

TEST(ValueTransition, MovesBodiesThroughPhysics)
{
    TestGame game(R"(
- name: lift
  components:
  - Rigidbody: {kinematic: true}
  - BoxCollider
  - MoveTransitionManager: {posIn: [0, 3, 0], posOut: [0, 0, 0], outWhenAwake: false, durationOut: 1, easeOut: linear}
)");
    auto* lift = game.Get<MoveTransitionManager>("lift");
    lift->TransitionIn(true);
    game.Frames(3);
    EXPECT_NEAR(lift->transform->Position().y, 3, 1e-4f);
    lift->TransitionOut();
    // 30 frames are half a second, so half of the 3 metres are behind it and the speed is 3
    // downwards. The RigidbodyMover isn't in the scene text; the transition has added it.
    game.Frames(30);
    EXPECT_NEAR(lift->Get<RigidbodyMover>()->GetLastMovePointVelocity({}).y, -3, 1.6f);
    EXPECT_NEAR(lift->transform->Position().y, 1.5f, 0.15f);
}

TEST(ValueTransition, IsOutFromTheStartAlsoWithABody)
{
    // Doubled braces stand for single ones when formatted, so the body's line becomes {kinematic:
    // true} or {useGravity: false}. Both managers share one body, and neither may undo what the
    // other has set.
    for (const char* kind : {"kinematic: true", "useGravity: false"}) {
        TestGame game(Strings::Format(R"(
- name: flap
  components:
  - Rigidbody: {{{0}}}
  - MoveTransitionManager: {{posOut: [0, 2, 0], autoActivate: false}}
  - RotateTransitionManager: {{outEulerAngles: [0, 90, 0], autoActivate: false}}
)",
            kind));
        game.Frames(3);
        const Transform& flap = *game.Find("flap")->transform;
        EXPECT_LT(Distance(flap.Position(), {0, 2, 0}), 1e-4f) << kind;
        EXPECT_NEAR(flap.LocalEulers().y, 90, 0.01f) << kind;
    }
}

TEST(ValueTransition, FollowsEndsThatChangeOrAreWorkedOut)
{
    TestGame game(R"(
- {name: boat, components: [SinkingTransition: {posIn: [1, 5, 0]}]}
- {name: dial, id: dial, components: [RotateTransitionWidget: {outEulerAngles: [0, 0, 0]}]}
- name: panel
  components: [WidgetTransitionManager: {bonusWidgets: [$dial/RotateTransitionWidget]}, ScaleTransitionWidget]
)");
    EXPECT_EQ(game.Find("boat")->transform->LocalPosition(), (Vec3{1, 3, 0}));

    auto* panel = game.Get<WidgetTransitionManager>("panel");
    SceneObject* dial = game.Find("dial");
    for (const std::string end : {"Out", "In"}) {
        panel->Transit(end == "In", true);
        // Out gets (10, 20, 30) and In twice that, so that mixing up the ends would show.
        const Vec3 eulers = Vec3{10, 20, 30} * (end == "In" ? 2 : 1);
        // Builds names such as OutEulerAnglesX and sets one axis at a time. The panel stands at
        // the end being changed, so the dial must turn with it.
        for (int axis = 0; axis < 3; ++axis)
            Send(dial, end + "EulerAngles" + "XYZ"[axis], eulers[axis]);
        EXPECT_LT(Angle(dial->transform->LocalRotation(), Quat::Euler(eulers)), 0.1f) << end;
    }
    // Has to stop the test if it fails, as back() on an empty list is undefined. The bonus widget
    // comes after the panel's own.
    ASSERT_EQ(panel->AllWidgets().size(), 2u);
    EXPECT_EQ(panel->AllWidgets().back()->object, dial);
    panel->ignoreMyWidgets = true;
    EXPECT_EQ(panel->AllWidgets().size(), 1u);
}

TEST(ValueTransition, BlendsACopyOfTheSky)
{
    TestGame game(R"(
- {name: world, components: [Environment]}
- {name: probe, id: probe, components: [ReflectionProbe]}
- name: dusk
  components:
  - WidgetTransitionManager: {durationIn: 1, easeIn: linear}
  - EnvSkyboxMaterialTransitionWidget: {reflectionProbesToUpdate: [$probe]}
)",
        Tenths());
    Material* sky = Material::Make("Sky", "sky");
    // A value other than the widget's 1, so the blended copy and the original can be told apart.
    sky->Float("_Exposure", 7);
    Environment::Current()->Sky(sky);
    game.Frames();
    game.Get<TransitionManager>("dusk")->TransitionIn();
    game.Frames(2);
    // The widget still lists the probe while the transition goes on, and must pass over it without
    // logging anything.
    DestroyNow(game.Find("probe"));
    LogRecorder log;
    game.Frames(2);
    EXPECT_EQ(Environment::Current()->Sky()->Float("_Exposure"), 1) << "that of a sky that isn't named";
    EXPECT_EQ(sky->Float("_Exposure"), 7);
    EXPECT_TRUE(log.Lines().empty());
}
