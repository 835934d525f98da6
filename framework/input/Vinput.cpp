/*
 * Keeps the named buttons and axes of each player in one table, where an entry appears at its
 * first use, even if that is a read. Each write is stamped with the frame count, which decides
 * whether the next one is merged with it or starts afresh. Writers have to write in every frame,
 * even without a change, because ButtonDown stays true until a write in a later frame.
 */
#include "framework/input/Vinput.h"
#include "engine/system/Reset.h"

namespace framework {

namespace {

struct TextHash : std::hash<std::string_view>
{
    using is_transparent = void;
};
template<class T>
using ByName = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

struct InputData
{
    ByName<VinputAxis> axes;
    ByName<VinputButton> buttons;
};
// References into these maps stay valid while other entries are added, so ButtonOf and AxisOf can
// hand them out; clearing ends them.
std::unordered_map<int, InputData> players; // By player id.

ResetAtStart reset{[] { players.clear(); }};

void OnSceneLoaded(Scene, LoadMode mode)
{
    if (mode == LoadMode::Single)
        Vinput::ResetAllInputValues();
}
const StartUpWork listen{StartUpWork::BeforeFirstScene, [] {
                             Scenes::SceneLoaded.Remove(&OnSceneLoaded);
                             Scenes::SceneLoaded.Add(&OnSceneLoaded);
                         }};

template<class T>
T& Find(ByName<T>& entries, std::string_view name)
{
    auto found = entries.find(name);
    return found != entries.end() ? found->second : entries[std::string(name)];
}

}

void VinputButton::Button(bool value)
{
    // Only the first write of a frame moves the old state on. If a held button is written false
    // and then true in one frame, a second move would make it look newly pressed.
    if (!HasBeenSetThisFrame())
        buttonLastFrame = button;
    button = value;
    lastSetFrameCount = Time::FrameCount();
}

void VinputAxis::AxisValue(float value)
{
    axisValue = value;
    lastSetFrameCount = Time::FrameCount();
}

VinputButton& Vinput::ButtonOf(int playerId, std::string_view name)
{
    return Find(players[playerId].buttons, name);
}
VinputAxis& Vinput::AxisOf(int playerId, std::string_view name) { return Find(players[playerId].axes, name); }

bool Vinput::AnyButtonDown()
{
    for (const auto& [id, player] : players)
        for (const auto& [name, button] : player.buttons)
            if (button.ButtonDown())
                return true;
    return false;
}

Vec2 Vinput::GetAxis2D(int playerId, std::string_view x, std::string_view y, bool clampLength1)
{
    const Vec2 value{GetAxis(playerId, x), GetAxis(playerId, y)};
    const float length = value.Length();
    return clampLength1 && length > 1 ? value / length : value;
}

void Vinput::SetButton(int playerId, std::string_view name, bool value, bool overrideValue)
{
    VinputButton& button = ButtonOf(playerId, name);
    // Only a press of this frame counts. Without that test, the press of the last frame would keep
    // the button held for good.
    const bool isHeldByOther = !overrideValue && button.HasBeenSetThisFrame() && button.Button();
    button.Button(value || isHeldByOther);
}

void Vinput::SetAxis(int playerId, std::string_view name, float value, bool overrideValue)
{
    VinputAxis& axis = AxisOf(playerId, name);
    const bool isAdded = !overrideValue && axis.HasBeenSetInThisFrame();
    // The sum isn't limited: 0.75 and 0.5 give 1.25.
    axis.AxisValue(isAdded ? axis.AxisValue() + value : value);
}

void Vinput::ResetAllInputValues()
{
    // Goes through the setters, so the reset counts as a write of this frame and a button held
    // until now reads as ButtonUp.
    for (auto& [id, player] : players) {
        for (auto& [name, axis] : player.axes)
            axis.AxisValue(0);
        for (auto& [name, button] : player.buttons)
            button.Button(false);
    }
}

}
