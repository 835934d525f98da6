#pragma once
#include "engine/data/Yaml.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <optional>

namespace engine {

class SceneObject;

/// Plays a written list of presses, moves and clicks in place of the real devices.
class InputScript
{
public:
    /// What is wrong in the file is added to the errors; such a script must not be played.
    static InputScript Load(const std::string& path, std::vector<std::string>& errors);
    static InputScript Read(std::string_view text, FileErrors& errors);

    /// Begins with the next frame, which is frame 1. From now on the real devices are ignored.
    static void Play(InputScript script);
    /// Whether there is anything left to do.
    static bool IsPlaying();

    /// Where an object's rectangle has its centre on the screen; set by the user interface.
    static inline std::optional<Vec2> (*centreOf)(SceneObject& object) = nullptr;

private:
    friend class ScriptPlayer;
    friend class ScriptReader;
    /// One line of the file, ready to be carried out.
    struct Step
    {
        int frame = 0;     ///< Counted from the first one; 0 if it goes by time.
        double second = 0; ///< Unscaled.
        int line = 0;
        std::function<std::string()> act; ///< Gives what went wrong, or nothing.
    };
    std::vector<Step> steps;
    std::string path;
};

}
