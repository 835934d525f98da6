/*
 * Checks ui components in small games built from scene text: a button that asks for a second
 * click, a slider tied to a stored number, and a canvas group that opens with the transition of
 * its panel. The tests drive them by played clicks or direct calls, let frames pass where a
 * behaviour takes time, and then read the components or the log.
 */
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/ui/buttons/ButtonExtended.h"
#include "framework/ui/menus/WidgetStates.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

TEST(ButtonExtended, IsClickedTwiceToConfirm)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Sell
    components: [UiImage, Button, ButtonExtended, UiIsPressingNumberSync, GenericButtonClickConfirmer: {
        onConfirmStart: [{target: $diary, call: Log, value: start}],
        onConfirmStop: [{target: $diary, call: Log, value: stop}],
        onConfirmedClick: [{target: $diary, call: Log, value: sold}]}]
- {name: Diary, id: diary, components: [DebugFunctions]}
)");
    LogRecorder log;
    // Empties the log after joining its messages, so an expectation sees what was logged since the
    // last one and nothing older.
    auto said = [&log] {
        std::string text;
        for (const LogLine& line : log.Lines())
            text += line.message + " ";
        log.Clear();
        return text;
    };
    // 30 frames are too few for the confirmation to lapse, so the next click still sells. The
    // third click opens a new one, which runs out within 70 frames.
    game.Play("- {frame: 1, click: Sell}\n", 30);
    EXPECT_EQ(said(), "start ");
    game.Play("- {frame: 1, click: Sell}\n", 5);
    EXPECT_EQ(said(), "sold stop ");
    game.Play("- {frame: 1, click: Sell}\n", 70);
    EXPECT_EQ(said(), "start stop ") << "too late";

    auto* button = game.Get<ButtonExtended>("Sell");
    auto* pressing = game.Get<UiIsPressingNumberSync>("Sell");
    // A simulated click also counts as pressing for a short while: the number is still 1 after
    // five frames and 0 after ten.
    button->SimulateButtonClick();
    EXPECT_EQ(said(), "start ");
    game.Frames(5);
    EXPECT_EQ(pressing->ValueAsFloat(), 1);
    game.Frames(5);
    EXPECT_EQ(pressing->ValueAsFloat(), 0);
    // The confirmation begun above is still open, so a click that got through here would show in
    // the log.
    button->Interactable(false);
    button->SimulateButtonClick();
    EXPECT_EQ(said(), "");
}

TEST(NumberBehaviourSlider, GoesWithItsNumber)
{
    UiGame game(R"(
- {name: Count, id: count, components: [IntBehaviour: {maxValue: 10, currentValue: 2}]}
- {name: Canvas, components: [Canvas], children: [{name: Slider, components: [
    UiImage, Slider, NumberBehaviourSlider: {actor: $count/IntBehaviour}]}]}
)");
    auto* slider = game.Get<Slider>("Slider");
    auto* count = game.Get<IntBehaviour>("Count");
    EXPECT_EQ(slider->Maximum(), 10);
    EXPECT_EQ(slider->Value(), 2);
    // The number holds whole values and takes 3. Its answer must not pull the slider back from
    // 3.4.
    slider->Value(3.4f);
    EXPECT_EQ(count->Value(), 3);
    EXPECT_EQ(slider->Value(), 3.4f);
    count->Value(7);
    EXPECT_EQ(slider->Value(), 7);
    slider->object->Active(false);
    count->Value(1);
    EXPECT_EQ(slider->Value(), 7);
}

TEST(CanvasGroupInteractableByTransition, OpensWhenThePanelIsThere)
{
    UiGame game(R"(
- name: Panel
  components: [Canvas, CanvasGroup, CanvasGroupAlphaTransitionManager: {durationIn: 0.2, delayOut: 0.1, autoActivate: false},
    CanvasGroupInteractableByTransition]
)");
    auto* group = game.Get<CanvasGroup>("Panel");
    auto* transition = game.Get<TransitionManager>("Panel");
    transition->TransitionIn();
    // Six frames fall within the fade in of 0.2 seconds, sixteen lie past it.
    game.Frames(6);
    EXPECT_FALSE(group->Interactable());
    game.Frames(10);
    EXPECT_TRUE(group->Interactable());
    transition->TransitionOut();
    // The fade out waits 0.1 seconds, and the group stays usable during that delay.
    game.Frames(2);
    EXPECT_TRUE(group->Interactable());
    game.Frames(8);
    EXPECT_FALSE(group->Interactable());
}
