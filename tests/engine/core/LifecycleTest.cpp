#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::string trace;

/// Writes down its hooks as "name.Hook", and does what the test wants inside them.
class Recorder : public Component
{
public:
    static inline std::map<std::string, std::function<void(Recorder&)>> actions;
    float number = 0;

    void Note(const char* hook)
    {
        const std::string entry = Name() + "." + hook;
        trace += (trace.empty() ? "" : " ") + entry;
        if (auto action = actions.find(entry); action != actions.end())
            action->second(*this);
    }
    void OnCreate() override { Note("Create"); }
    void OnEnable() override { Note("Enable"); }
    void OnStart() override { Note("Start"); }
    void OnDisable() override { Note("Disable"); }
    void OnDestroy() override { Note("Destroy"); }

    DESCRIBE(Recorder, Component, (number))
};

class Lifecycle : public testing::Test
{
protected:
    void SetUp() override
    {
        trace.clear();
        Recorder::actions.clear();
    }
    static std::string Take() { return std::exchange(trace, {}); }
};

const char* const panelWithParts = R"(
- name: panel
  components: [Recorder]
  children:
  - name: left
    components: [Recorder]
  - name: right
    active: false
    components: [Recorder]
)";

}

TEST_F(Lifecycle, WakesParentsFirstAndStartsInTheNextFrame)
{
    TestGame game(panelWithParts);
    EXPECT_EQ(Take(), "panel.Create panel.Enable left.Create left.Enable");
    game.Frames(2);
    EXPECT_EQ(Take(), "panel.Start left.Start");
    game.Find("right")->Active(true);
    game.Frames();
    EXPECT_EQ(Take(), "right.Create right.Enable right.Start");
    Scenes::End();
    EXPECT_EQ(Take(), "panel.Disable left.Disable right.Disable panel.Destroy left.Destroy right.Destroy");
}

TEST_F(Lifecycle, PanelThatHidesItselfIsShownLater)
{
    Recorder::actions["panel.Create"] = [](Recorder& self) { self.object->Active(false); };
    TestGame game(panelWithParts);
    EXPECT_EQ(Take(), "panel.Create");
    game.Frames();
    game.Find("panel")->Active(true);
    EXPECT_EQ(Take(), "panel.Enable left.Create left.Enable");
}
