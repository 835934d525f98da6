#pragma once
#include "engine/input/InputMap.h"

namespace engine {

enum class ControllerType
{
    Keyboard,
    Mouse,
    Joystick
};

/// A device in somebody's hands. It stays valid when it is unplugged, and then does nothing.
class Controller
{
public:
    ControllerType type = ControllerType::Keyboard;
    std::string name;
    std::string hardwareName;
    std::string hardwareId;
    std::string typeId;
    bool isConnected = true;

    /// The low and the high motor of a pad, 0 to 1 each. They go on until they are changed.
    void Vibrate(float left, float right);
    void StopVibration() { Vibrate(0, 0); }
    float LeftMotor() const { return left; }
    float RightMotor() const { return right; }

private:
    float left = 0, right = 0;
};

/// One of those who play. Player 0 owns all devices, the others none.
class InputPlayer
{
public:
    explicit InputPlayer(int id = 0) : id(id) {}
    int Id() const { return id; }

    bool Held(std::string_view button) const;
    bool Down(std::string_view button) const;
    bool Up(std::string_view button) const;
    /// As the devices say it, not eased.
    float Axis(std::string_view axis) const;

    /// The device that was used last, or none.
    Controller* LastActive() const;
    const std::vector<Controller*>& Joysticks() const;

private:
    int id;
};

/// Tells who plays, and what the input map lets them do.
class InputPlayers
{
public:
    static bool IsReady();
    static const std::vector<InputPlayer>& All();
    static InputPlayer Find(int id) { return InputPlayer(id); }
    /// In the order of the input map.
    static const std::vector<InputBinding>& Actions();
};

DESCRIBE_ENUM(ControllerType, Keyboard, Mouse, Joystick)

}
