/*
 * Checks when a button counts as clicked, whether by a direct call, a message or virtual input.
 * OnClicked tells the Clicked listeners at once, while IsClicked stays true only briefly, for
 * components that ask once a frame. Knob is the smallest usable button and counts the frames in
 * which it saw itself clicked.
 */
#include "framework/ui/buttons/GenericButton.h"
#include "framework/input/Vinput.h"

using namespace framework;

namespace {

class Knob : public GenericButton
{
public:
    bool interactable = true;
    int seen = 0; ///< How many frames saw it clicked.

    bool Interactable() const override { return interactable; }
    void Interactable(bool value) override { interactable = value; }
    void OnFrame() override { seen += IsClicked(); }

    DESCRIBE(Knob, GenericButton, (interactable))
};

}

TEST(GenericButton, TellsOfClicksWhileItCanBeUsed)
{
    TestGame game("- name: Knob\n  components: [Knob]\n");
    game.Frames(3);
    auto* knob = game.Get<Knob>("Knob");
    int clicks = 0;
    EventToken token = knob->Clicked.Add([&](GenericButton* button) {
        ++clicks;
        // Hiding the button from inside its own event is the hard case: the click is still pending
        // when its frames stop.
        button->object->Active(false);
    });
    knob->Interactable(false);
    Send(knob->object, "OnClicked");
    EXPECT_FALSE(knob->IsClicked());
    knob->Interactable(true);
    knob->OnClicked();
    knob->OnClicked();
    EXPECT_EQ(clicks, 2);
    EXPECT_TRUE(knob->IsClicked());

    // A button that its own click hid is not clicked when it comes back.
    game.Frames(5);
    knob->object->Active(true);
    game.Frames(2);
    EXPECT_EQ(knob->seen, 0);
    EXPECT_FALSE(knob->IsClicked());

    // Dropping the token ends the subscription, so this click no longer hides the button and a
    // frame can see it.
    token = {};
    knob->OnClicked();
    game.Frames();
    EXPECT_EQ(knob->seen, 1);
    EXPECT_FALSE(knob->IsClicked()) << "it is over within the next frame";
}

TEST(GenericButton, IsClickedByVirtualInput)
{
    TestGame game(R"(
- name: Knob
  components: [Knob, GenericButtonClickByVinput: {activeByUiInput: false}]
- name: Menu
  components: [Knob, GenericButtonClickByVinput: {triggerOnce: false}]
- name: Events
  active: false
  components: [EventSystem, InputModule]
)");
    int clicks = 0, menuClicks = 0;
    EventToken token = game.Get<Knob>("Knob")->Clicked.Add([&](GenericButton*) { ++clicks; });
    EventToken menuToken = game.Get<Knob>("Menu")->Clicked.Add([&](GenericButton*) { ++menuClicks; });
    auto press = [&] {
        // The button is held for two frames before it is let go, so a press that counted on every
        // frame down would give too many clicks.
        for (bool isDown : {true, true, false}) {
            Vinput::SetButton("Submit", isDown);
            game.Frames();
        }
    };
    press();
    press();
    EXPECT_EQ(clicks, 1);
    // Menu still follows the UI input, and the object with the input module is inactive, so its
    // presses are lost.
    EXPECT_EQ(menuClicks, 0);
    game.Find("Events")->Active(true);
    // Knob answers only once each time it is active. Switching it off and on lets it answer one of
    // the next two presses, while Menu, with triggerOnce off, answers both.
    game.Find("Knob")->Active(false);
    game.Find("Knob")->Active(true);
    press();
    press();
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(menuClicks, 2);
}
