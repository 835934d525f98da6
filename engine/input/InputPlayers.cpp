/*
 * Answers questions about players from the shared input state and hands vibration down to the
 * pads. Player 0 gets what Input and Devices::state hold; any other id gets false, 0, null or an
 * empty list. Nothing is stored per player, so copies of an InputPlayer are interchangeable.
 */
#include "engine/input/InputPlayers.h"

#include "engine/input/Devices.h"
#include "engine/input/SdlDevices.h"

namespace engine {

void Controller::Vibrate(float newLeft, float newRight)
{
    if (type != ControllerType::Joystick || !isConnected || !IsFinite(newLeft) || !IsFinite(newRight))
        return;
    newLeft = Clamp01(newLeft);
    newRight = Clamp01(newRight);
    // An unchanged strength isn't sent again; SdlDevices renews running motors by itself.
    if (newLeft == left && newRight == right)
        return;
    left = newLeft;
    right = newRight;
    // A Controller doesn't know its device number, so its pad is found by comparing addresses.
    for (const auto& pad : Devices::state.pads)
        if (&pad->controller == this)
            SdlDevices::Rumble(pad->device, left, right);
}

bool InputPlayer::Held(std::string_view button) const { return id == 0 && Input::Button(button); }
bool InputPlayer::Down(std::string_view button) const { return id == 0 && Input::ButtonDown(button); }
bool InputPlayer::Up(std::string_view button) const { return id == 0 && Input::ButtonUp(button); }
float InputPlayer::Axis(std::string_view axis) const { return id == 0 ? Input::AxisRaw(axis) : 0; }

Controller* InputPlayer::LastActive() const { return id == 0 ? Devices::state.lastActive : nullptr; }
const std::vector<Controller*>& InputPlayer::Joysticks() const
{
    // Static, because a reference to it is handed out.
    static const std::vector<Controller*> none;
    return id == 0 ? Devices::state.joysticks : none;
}

bool InputPlayers::IsReady() { return InputMap::Current(); }
const std::vector<InputPlayer>& InputPlayers::All()
{
    static const std::vector<InputPlayer> all = {InputPlayer(0)};
    return all;
}
const std::vector<InputBinding>& InputPlayers::Actions()
{
    static const std::vector<InputBinding> none;
    const InputMap* map = InputMap::Current();
    return map ? map->bindings : none;
}

}
