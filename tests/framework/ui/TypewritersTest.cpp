/*
 * Checks two typewriters: one that types whatever a displayer is given, and one that is told to
 * type and can be hurried. The first test writes text changes, starts and stops into one string,
 * so that their order is checked along with their content.
 */
#include "framework/ui/displays/Typewriters.h"

using namespace framework;

namespace {

// One letter each three frames.
const std::string effect = R"(
- name: Text
  components: [UiText: {text: old}, GenericTextDisplayer, TextDisplayerEffectTypewriter: {charsPerSecond: 20}]
)";

}

TEST(Typewriter, TypesWhatTheDisplayerIsGiven)
{
    TestGame game(effect);
    game.Frames();
    auto* displayer = game.Get<TextDisplayer>("Text");
    auto* typewriter = game.Get<TextDisplayerEffectTypewriter>("Text");
    std::string shown;
    EventToken each = displayer->TextChanged.Add([&](TextDisplayer*) { shown += displayer->Text() + "|"; });
    EventToken started = typewriter->onStarted.Add([&] { shown += "<"; });
    EventToken stopped = typewriter->onStopped.Add([&] { shown += ">"; });

    // The smiley takes four bytes but counts as one letter. Three letters need 9 frames, and the
    // 12 that run leave time for the stop.
    displayer->Text("a\U0001F600b");
    EXPECT_EQ(displayer->Text(), "");
    game.Frames(3);
    EXPECT_EQ(displayer->Text(), "a");
    game.Frames(9);
    // The empty text is told twice before the first letter.
    EXPECT_EQ(shown, "<||a|a\U0001F600|a\U0001F600b|>");

    // Another text halfway begins anew.
    displayer->Text("one");
    game.Frames(7);
    EXPECT_EQ(displayer->Text(), "on");
    shown.clear();
    // The abandoned text tells no stop, so the record holds one start and one stop, both of the
    // new text.
    displayer->Text("it");
    game.Frames(20);
    EXPECT_EQ(shown, "<||i|it|>");

    // Where nobody watches, all is there at once.
    shown.clear();
    displayer->object->Active(false);
    displayer->Text("hidden");
    EXPECT_EQ(displayer->Text(), "hidden");
    displayer->object->Active(true);
    // An empty text has nothing to type, so it starts and stops within the call.
    displayer->Text("");
    EXPECT_EQ(shown, "hidden||<>");

    Time::Scale(0);
    displayer->Text("ab");
    game.Frames(20);
    EXPECT_EQ(displayer->Text(), "");
    // The flag switches typing to unscaled time, so the next text appears although the scale is
    // still 0.
    typewriter->ignoreTimeScale = true;
    displayer->Text("cd");
    game.Frames(20);
    EXPECT_EQ(displayer->Text(), "cd");
}

TEST(Typewriter, CanBeHurried)
{
    TestGame game("- name: Text\n  components: [UiText, TypeWriterTextDisplayer]\n");
    auto* typewriter = game.Get<TypeWriterTextDisplayer>("Text");
    int completed = 0;
    EventToken token = typewriter->TypewritingCompleted.Add([&](TypeWriterTextDisplayer*) { ++completed; });
    typewriter->TypewriteText("A long story");
    game.Frames(8);
    EXPECT_TRUE(typewriter->IsTypewriting());
    EXPECT_LT(game.Get<UiText>("Text")->Text().size(), 5u);
    typewriter->CompleteTypewriting();
    // The extra frames would reveal typing that goes on after the hurry, or an end that is told
    // twice.
    game.Frames(60);
    EXPECT_EQ(game.Get<UiText>("Text")->Text(), "A long story");
    EXPECT_FALSE(typewriter->IsTypewriting());
    EXPECT_EQ(completed, 1);
}
