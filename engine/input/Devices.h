// What lies between the devices and what the game reads. Inside the input folder, for tests, and for what
// stands above the game.
#pragma once
#include "engine/input/Input.h"
#include "engine/input/InputPlayers.h"

#include <bitset>

namespace engine {

/// Something that a device did. Real devices and scripts speak alike.
struct DeviceEvent
{
    enum Kind
    {
        Press,
        Release,
        Repeat,     ///< The system presses a held key again, for typing.
        Text,       ///< Belongs to the press before it.
        MouseMove,  ///< `place` is where it is now, `amount` how far it went.
        MouseWheel, ///< `amount` in notches.
        TouchBegin,
        TouchMove,
        TouchEnd,
        TouchCancel,
        Stick, ///< `axis` of a pad goes to `amount.x`; up is positive.
        PadConnect,
        PadDisconnect,
        Focus ///< Won or lost, by `isOn`.
    };

    Kind kind;
    KeyCode code = KeyCode::None;
    std::int64_t device = 0; ///< The finger's or the pad's number with whoever reports it.
    Vec2 place{}, amount{};
    PadAxis axis = PadAxis::None;
    std::string text{}; ///< Typed; or the pad's name.
    PadType padType = PadType::Other;
    std::string padModel{};
    bool isOn = false;
};

/// A connected pad and what it says.
struct Pad
{
    Controller controller;
    std::string plainName; ///< As the list of connected joysticks has it.
    std::int64_t device = 0;
    std::array<float, 7> axes{}; ///< By `PadAxis`.
    std::uint32_t held = 0;      ///< By `PadButton`.

    Vec2 Stick(PadAxis horizontal) const;
};

constexpr int codePlaces = 540;

/// What the current frame reads.
struct DeviceState
{
    std::bitset<codePlaces> held, before, repeated;
    std::bitset<codePlaces> claimed; ///< Pressed, but not for the game.

    Vec2 mousePosition, mouseMovement, mouseWheel;
    bool isWheelClaimed = false;
    bool isCursorVisible = true;

    std::vector<Touch> touches;
    std::vector<std::int64_t> touchDevices; ///< Of each touch.
    bool touchesActAsMouse = true;
    std::optional<std::int64_t> mouseFinger; ///< The one that holds the left button.

    std::string text;
    bool isEditingText = false;

    std::vector<std::unique_ptr<Pad>> pads; ///< Unplugged ones too.
    std::vector<Controller*> joysticks;
    std::vector<std::string> joystickNames;
    Controller* lastActive = nullptr;
};

/// Turns the queue of device events into the state of each frame.
class Devices
{
public:
    static void Add(DeviceEvent event);
    /// Hears of each event first; the game never does of those that it keeps by giving true.
    static inline bool (*keeps)(const DeviceEvent& event) = nullptr;
    /// The real ones are shut out while a script plays.
    static bool IsScripted();
    static void IsScripted(bool value);

    /// From now on the frame reads what has happened since the last call.
    static void BeginFrame();

    /// Where a code lies in the sets of the state, or -1 if nothing has that code.
    static int PlaceOf(KeyCode code);

    static inline DeviceState state;
    static void ClaimKeys();
    /// A connected one, or none.
    static Pad* FindPad(std::int64_t device);

private:
    /// Carries it out, or leaves it to the next frame.
    static void Do(DeviceEvent event);
    /// False if it must wait.
    static bool Take(const DeviceEvent& event);
    static bool SetHeld(const DeviceEvent& event, bool isHeld);
    static bool MoveMouse(const DeviceEvent& event);
    static bool BeginTouch(const DeviceEvent& event);
    static bool ChangeTouch(const DeviceEvent& event);
    static void MoveStick(const DeviceEvent& event);
    static void Connect(const DeviceEvent& event);
    static bool Disconnect(const DeviceEvent& event);
    static void ListJoysticks();
    static void SetFocus(bool hasFocus);
    /// What lets go of everything that is held or about to be.
    static std::vector<DeviceEvent> Releases();
};

}
