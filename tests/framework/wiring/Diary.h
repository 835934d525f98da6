#pragma once
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/support/TestGame.h"

namespace framework {

/// Where scenes write down what happens, with the number of the frame.
class Diary : public Component
{
public:
    std::string text;
    int begun = 0;
    void Note(const std::string& what)
    {
        text += Strings::Format("{0}{1} {2}", text.empty() ? "" : ", ", Time::FrameCount() - begun, what);
    }
    void Begin() { begun = Time::FrameCount(); }
    std::string Take()
    {
        Begin();
        return std::exchange(text, {});
    }

    void Number(float value) { Note(ToText(value)); }

    DESCRIBE(Diary, Component, (), (Note, Number))
};

/// Executes the command "play" of a scene and gives what the diary says after some frames.
inline std::string Play(
    const std::string& scene, int frames, const std::function<void(TestGame&)>& meanwhile = {})
{
    TestGame game("- {name: diary, id: diary, components: [Diary]}\n" + scene);
    game.Frames();
    auto* diary = game.Get<Diary>("diary");
    diary->Begin();
    game.Get<RoutineCommandBehavior>("play")->Execute();
    if (meanwhile)
        meanwhile(game);
    game.Frames(frames);
    return diary->Take();
}

}
