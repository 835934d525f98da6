// The way from the title into the first story, by the keys.
#pragma once
#include "engine/data/Yaml.h"
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/system/StartUp.h"
#include "game/flow/GameDirector.h"
#include "game/flow/PreloaderSceneController.h"

namespace game::FirstStory {

constexpr double frame = 1.0 / 60;

inline void Frames(int count)
{
    for (int i = 0; i < count; ++i)
        FrameLoop::Run(frame);
}

inline void Press(const std::string& step)
{
    FileErrors errors("script");
    // The step is spliced into a mapping after the frame, so it may hold several entries: "key: D,
    // state: down" is read as {frame: 1, key: D, state: down}.
    InputScript::Play(InputScript::Read("- {frame: 1, " + step + "}", errors));
}

inline bool PressReturnUntil(const std::function<bool()>& isThere)
{
    // Gives up after 3600 frames, which is a minute of game time. The goal is checked before each
    // press, so Return isn't pressed again once it is reached.
    for (int i = 0; i < 3600 && !isThere(); ++i) {
        if (i % 30 == 0)
            Press("key: Return");
        FrameLoop::Run(frame);
    }
    return isThere();
}

inline bool PressReturnUntil(GameDirectorStateType phase)
{
    return PressReturnUntil(
        [phase] { return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase; });
}

/// Up to the frame in which its box is pressed.
inline bool Choose(const StartUp& start = StartUp::Headless())
{
    Scenes::End();
    start.Begin();
    // The title counts as left as soon as the preloader names another scene, which may be before
    // that scene has begun.
    return Scenes::Begin("Home") &&
        PressReturnUntil([] { return PreloaderSceneController::SceneName() != "Home"; });
}

inline bool BeginMission(const StartUp& start = StartUp::Headless())
{
    return Choose(start) && PressReturnUntil(GameDirectorStateType::DoMission);
}

}
