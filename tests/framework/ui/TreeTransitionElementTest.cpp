/*
 * Checks menus whose panels form a tree, and the components that keep, sound or hide the selection
 * of widgets. The tree tests build five panels with Panel, move with Goto and Back, and compare
 * State, which joins the shown panels and the path of active children. Panels change within the
 * call, while the selection is read after a frame. The later tests switch the input method, since
 * what gets selected, coloured or heard depends on it.
 */
#include "framework/ui/menus/TreeTransitionElement.h"
#include "engine/audio/Audio.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/ui/menus/KeepChildSelectablesSelected.h"
#include "framework/ui/menus/SelectableSound.h"
#include "framework/ui/menus/Selection.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

namespace {

// Root has the panels A and B; A1 lies below A, and B1 below B.
std::string Panel(const std::string& name, const std::string& parent, const std::string& more = "")
{
    // Every panel selects its own button on arrival, and "more" adds fields inside the braces of
    // the element. The panels are not nested as objects. Their tree exists only through parent, so
    // a child can be shown while its parent is hidden.
    return "- name: " + name + "\n  id: " + name +
        "\n  components: [RectTransform, SimpleTransitionManager, " +
        "TreeTransitionElement: {parent: " + parent + ", gotoSelected: $" + name + "Button" + more + "}]\n" +
        "  children:\n  - {name: " + name + "Button, id: " + name + "Button, components: [Button]}\n";
}
const std::string tree = Panel("Root", "none") + Panel("A", "$Root") + Panel("B", "$Root") +
    Panel("A1", "$A", ", backSelected: $AButton") + Panel("B1", "$B");

// Looks in the running game, so the reference must not outlive that game.
TreeTransitionElement& Element(const char* name) { return *TestGame::Get<TreeTransitionElement>(name); }

/// The panels that are shown, then the way from the root to the current one.
std::string State()
{
    // The two halves are gathered independently, activity from the objects and the path from the
    // elements, so a mismatch between them shows up in the string.
    std::string text;
    for (const char* name : {"Root", "A", "B", "A1", "B1"})
        if (TestGame::Find(name)->ActiveInHierarchy())
            text += std::string(name) + " ";
    text += "|";
    for (const TreeTransitionElement* next = &Element("Root"); next; next = next->ActiveChild())
        text += " " + next->object->Name();
    return text;
}

}

TEST(TreeTransitionElement, ShowsOneBranchOfTheTree)
{
    UiGame game(tree);
    // Nothing is shown before the first Goto, though the path already begins at Root.
    EXPECT_EQ(State(), "| Root");
    // Going straight to a grandchild also enters A in the path, but A itself is not shown.
    Element("A1").Goto();
    EXPECT_EQ(State(), "A1 | Root A A1");
    Element("B1").Goto();
    EXPECT_EQ(State(), "B1 | Root B B1");
    Element("A").Goto();
    EXPECT_EQ(State(), "A | Root A");
    // Leaving a branch must clear its memory. Otherwise B would still lead to B1 when the path is
    // followed through it.
    EXPECT_FALSE(Element("B").ActiveChild());
    game.Frames();
    EXPECT_EQ(UiGame::Selected(), "AButton");

    Element("A1").Goto();
    game.Frames();
    EXPECT_EQ(UiGame::Selected(), "A1Button");
    Element("A1").Back();
    EXPECT_EQ(State(), "A | Root A");
    game.Frames();
    EXPECT_EQ(UiGame::Selected(), "AButton");
    Element("A").Back();
    EXPECT_EQ(State(), "Root | Root");
    LogRecorder log;
    // The root has nowhere to go back to, which is logged.
    Element("Root").Back();
    EXPECT_TRUE(log.Contains("Root Back failed: No parent"));
}

TEST(TreeTransitionElement, StaysBehindItsChildrenIfItShould)
{
    UiGame game(tree);
    // With this flag a panel stays visible while one of its descendants is the current one.
    Element("A").activeInChildren = true;
    int goes = 0;
    const EventToken token = Element("A").onGoto.Add([&] { ++goes; });
    Element("A1").Goto();
    EXPECT_EQ(State(), "A A1 | Root A A1");
    // A is still visible below A1, so going to it is no new arrival and onGoto stays silent. It
    // was silent too when A1 brought A along.
    Element("A").Goto();
    EXPECT_EQ(goes, 0) << "it is shown already";
    Element("A1").Back();
    EXPECT_EQ(State(), "A | Root A");
    Element("A1").Goto();
    // The flag holds only within the branch: going to B hides both A1 and A.
    Element("B").Goto();
    EXPECT_EQ(State(), "B | Root B");
}

TEST(TreeTransitionElement, SelectsNothingForMouseAndFingers)
{
    UiGame game(tree + "- {name: Input, components: [InputMethodDetector: {overrideInputMethod: Touch}]}\n");
    Element("A").Goto();
    game.Frames(2);
    EXPECT_EQ(UiGame::Selected(), "");
    // With touch the element does not even name an object to select, so nothing can light up
    // later.
    EXPECT_FALSE(Element("A").SelectedSceneObjectAfterIn());
}

TEST(TreeTransitionElement, WithoutATransitionIsAnErrorThatTheGameSurvives)
{
    UiGame game("- {name: Panel, components: [TreeTransitionElement]}");
    LogRecorder log;
    // The panel lacks a SimpleTransitionManager. Going to it logs an error, and the following
    // frame shows that the game still runs.
    Send(game.Find("Panel"), "Goto");
    game.Frames();
    EXPECT_TRUE(log.Contains("TransitionManager"));
}

TEST(KeepChildSelectablesSelected, LeavesPlayersOfGamepadsNeverWithoutSelection)
{
    UiGame game(R"(
- name: Page
  components: [Canvas, KeepChildSelectablesSelected: {defaultChildSelectable: $second/Button}]
  children:
  - {name: First, components: [RectTransform: {anchoredPosition: [0, 200]}, UiImage, Button, SelectableSound]}
  - {name: Second, id: second, components: [UiImage, Button, SelectableSound]}
- name: Dialog
  active: false
  components: [Canvas, KeepChildSelectablesSelected]
  children:
  - {name: Still, components: [UiImage, Button: {navigation: {mode: None}}]}
  - {name: Yes, components: [UiImage, Button]}
- {name: Input, components: [InputMethodDetector: {overrideInputMethod: JoystickXbox}]}
)");
    auto* first = game.Get<SelectableSound>("First");
    auto* second = game.Get<SelectableSound>("Second");
    // 800 samples at 8000 a second make a clip of a tenth of a second.
    for (auto* sound : {first, second})
        sound->select.clipSetting.defaultClip = AudioClip::Make("click", std::vector<float>(800), 1, 8000);
    game.Frames();
    // The default child is selected, although First stands before it in the scene.
    EXPECT_EQ(UiGame::Selected(), "Second");
    Select(first->object);
    game.Frames();

    game.Find("Dialog")->Active(true);
    game.Frames(2);
    // Still comes first but has no navigation, so the keeper passes over it and takes Yes.
    EXPECT_EQ(UiGame::Selected(), "Yes") << "the latest keeper wins";
    // Selecting something outside the dialog lasts no longer than a frame, as the newer keeper
    // takes the selection back.
    Select(first->object);
    game.Frames();
    EXPECT_EQ(UiGame::Selected(), "Yes");
    game.Find("Dialog")->Active(false);
    game.Frames(2);
    EXPECT_EQ(UiGame::Selected(), "First") << "what was selected last comes back";

    // The remembered widget is gone from view, so the page falls back to its default.
    first->object->Active(false);
    game.Frames(2);
    EXPECT_EQ(UiGame::Selected(), "Second");
    // The method changes before the selection is cleared. With a gamepad the keeper would select a
    // widget again.
    game.Get<InputMethodDetector>("Input")->SetOverrideInputMethod(InputMethod::Mouse);
    Select(nullptr);
    game.Frames(2);
    EXPECT_EQ(UiGame::Selected(), "");
    // The two sounds come from the two calls that select First. Choices of the keepers, such as
    // Second at the start, stay silent.
    EXPECT_EQ(Audio::History().size(), 2u) << "only what was selected on purpose is heard";
}

TEST(SelectableSound, IsMuteForSelectionsThatNobodyAskedFor)
{
    UiGame game(R"(
- name: Menu
  components: [Canvas]
  children:
  - {name: Play, components: [UiImage, Button, SelectableSound]}
  - {name: Quit, components: [UiImage, Button, AudioSource, SelectableSound: {createAudioInstance: true}]}
)");
    auto played = [] { return Audio::History().size(); };
    for (const char* name : {"Play", "Quit"})
        for (auto* setting :
            {&game.Get<SelectableSound>(name)->select, &game.Get<SelectableSound>(name)->submit})
            setting->clipSetting.defaultClip = AudioClip::Make("click", std::vector<float>(800), 1, 8000);
    // The second argument marks a selection that nobody asked for, so no sound is played. Quit is
    // then selected without it and sounds.
    Select(game.Find("Play"), true);
    EXPECT_EQ(played(), 0u);
    Select(game.Find("Quit"));
    EXPECT_EQ(played(), 1u);
    Notifications::Send<SubmitHandler>(game.Find("Quit"));
    // The button vanishes right after it is pressed. Its sound plays on an object of its own and
    // therefore goes on, and that object is removed once the short clip is over.
    game.Find("Quit")->Active(false);
    ASSERT_EQ(played(), 2u);
    EXPECT_EQ(Audio::History().back().object->Name(), "SelectableSound Audio Instance");
    EXPECT_TRUE(Audio::History().back().object->ActiveInHierarchy());
    game.Frames(20);
    EXPECT_FALSE(game.Find("SelectableSound Audio Instance"));
}

TEST(SelectableAdaptToPointerInteraction, HidesSelectionsFromFingers)
{
    UiGame game(R"(
- {name: Input, components: [InputMethodDetector: {overrideInputMethod: Touch}]}
- name: Menu
  components: [Canvas]
  children: [{name: Play, components: [UiImage, Button: {colors: {selected: "#FF0000"}}, SelectableSound, SelectableAdaptToPointerInteraction]}]
)");
    auto* button = game.Get<Selectable>("Play");
    auto* sound = game.Get<SelectableSound>("Play");
    // For fingers the selected colour equals the normal one and the sound is mute. The joystick
    // brings the red from the scene and the sound back, without a frame between.
    EXPECT_EQ(button->Colors().selected, button->Colors().normal);
    EXPECT_TRUE(sound->MuteSelect());
    InputMethodDetector::OverrideInputJoystick();
    EXPECT_EQ(button->Colors().selected, Color(1, 0, 0, 1));
    EXPECT_FALSE(sound->MuteSelect());
}

TEST(SelectOnPointerEnter, WaitsInVainForAWidgetThatAQuickClickHasPutToUse)
{
    UiGame game(R"(
- name: Table
  components: [Canvas]
  children:
  - name: Card
    id: card
    components:
    - UiImage
    - Button: {onClick: [{target: $card/Button, call: Interactable, value: false}, {target: $card/EventSystemAgent, call: SetSelectedSceneObject, value: none}]}
    - EventSystemAgent
    - SelectOnPointerEnter: {restTime: 0.1}
)");
    // The pointer rests from frame 1 and clicks in frame 2, before the 0.1 seconds are over. The
    // click disables the button and clears the selection, so the end of the wait finds nothing to
    // select.
    game.Play("- {frame: 1, move: [960, 540]}\n- {frame: 2, mouse: 0}", 30);
    EXPECT_EQ(UiGame::Selected(), "");
    // The pointer has not left, so the selection is made up for as soon as the button can be used
    // again.
    game.Get<Selectable>("Card")->Interactable(true);
    game.Frames();
    EXPECT_EQ(UiGame::Selected(), "Card");
}
