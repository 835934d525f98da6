// What connects the virtual input, the detector and the motors of pads with the input map and its players.
#include "engine/input/InputPlayers.h"
#include "framework/RunOrder.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/motion/shakes/ShakeSensor.h"
#include "framework/wiring/Table.h"

namespace framework {

/// Writes what the input map says into the virtual input: buttons and axes of the same names.
class VinputByDeviceMap : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    int playerId = 0;
    bool autoGetActionNames = false; ///< All there are, instead of the next two.
    std::vector<std::string> buttonNames;
    std::vector<std::string> axisNames;
    bool overrideValue = false;
    bool logInfo = false;

    /// From now on the first button is pressed by what presses the second one.
    void RemapButtons(const std::string& buttonName, const std::string& remapButtonName)
    {
        // An empty name on either side is ignored, so the table holds only complete pairs.
        if (!buttonName.empty() && !remapButtonName.empty())
            remapButtonsDict.Set(buttonName, remapButtonName);
    }
    void RemapButtonsCommaSeperated(const std::string& buttonNamesCommaSeperated)
    {
        if (buttonNamesCommaSeperated.empty())
            return;
        // "Jump,Fire" makes Jump read what Fire reads. Parts after the second are ignored.
        const std::vector<std::string> names = Strings::Split(buttonNamesCommaSeperated, ",");
        if (names.size() > 1)
            RemapButtons(names[0], names[1]);
        else
            Log::Warning(this, "Failed to split 2 button names from {0}", buttonNamesCommaSeperated);
    }
    void RemoveRemapButton(const std::string& buttonName) { remapButtonsDict.Remove(buttonName); }

    void OnStart() override
    {
        // The player is looked up only here, so playerId must be set before the start. If the
        // input players aren't ready by then, the component stays idle.
        if (InputPlayers::IsReady())
            player = InputPlayers::Find(playerId);
        if (autoGetActionNames)
            GetActionNames();
    }
    void OnFrame() override
    {
        if (!player)
            return;
        for (const std::string& name : buttonNames) {
            // Just one step is looked up, in one direction: with Jump set to Fire and Fire set to
            // Dash, Jump reads the action Fire, not Dash. Fire's own entry matters only for the
            // virtual button Fire.
            const std::string* remapped = remapButtonsDict.Find(name);
            // The virtual button keeps its own name; a remap changes only the action that is read.
            // The held state is written in each frame, so a release gets through as well.
            Vinput::SetButton(playerId, name, player->Held(remapped ? *remapped : name), overrideValue);
        }
        // Remaps concern buttons only; axes are read under their own names.
        for (const std::string& name : axisNames)
            Vinput::SetAxis(playerId, name, player->Axis(name), overrideValue);
    }

private:
    void GetActionNames()
    {
        // Names that were entered by hand are dropped, so the lists hold just what the input map
        // has.
        buttonNames.clear();
        axisNames.clear();
        // Whatever isn't a button counts as an axis.
        for (const InputBinding& action : InputPlayers::Actions())
            (action.kind == InputKind::Button ? buttonNames : axisNames).push_back(action.name);
        if (!logInfo)
            return;
        Log::Info(this, "{0} button names from the input map: {1}", buttonNames.size(), ToText(buttonNames));
        Log::Info(this, "{0} axis names from the input map: {1}", axisNames.size(), ToText(axisNames));
    }

    // Empty until OnStart finds the input players, and OnFrame does nothing while it is.
    std::optional<InputPlayer> player;
    Table<std::string, std::string> remapButtonsDict;

    DESCRIBE(VinputByDeviceMap, Component,
        (playerId, autoGetActionNames, buttonNames, axisNames, overrideValue, logInfo),
        (RemapButtonsCommaSeperated, RemoveRemapButton))
};

/// Goes by the controller that the player used last.
class InputMethodDetectorDeviceMapUpdater : public InputMethodDetectorUpdater
{
public:
    int playerId = 0;
    bool logInfo = false;

    InputMethodDetectorDeviceMapUpdater()
    {
        // Takes the place of the base's list, whose parts don't occur in these names: "Sony
        // DualShock 4", for one, contains neither "Wireless Controller" nor any other of them. A
        // controller that fits no entry is taken for a plain Joystick, unless the platform already
        // decides the kind.
        joystickTypeByNames = {
            {InputMethod::JoystickXbox, "XInput Gamepad"},
            {InputMethod::JoystickPS4, "Sony DualShock 4"},
            {InputMethod::JoystickPS5, "Sony DualSense"},
        };
    }
    // These three put the same question with different types. There is one last active controller,
    // so its type decides which of the times moves, and the other two stay as they are.
    void UpdateKeyboardTimestamp(float& timeStamp) override { Update(ControllerType::Keyboard, timeStamp); }
    void UpdateMouseTimestamp(float& timeStamp) override { Update(ControllerType::Mouse, timeStamp); }
    void UpdateJoystickTimestamp(float& timeStamp) override { Update(ControllerType::Joystick, timeStamp); }
    const std::string* GetCurrentJoystickName() override
    {
        // The type isn't checked here, so this may also be the name of a keyboard or mouse. The
        // detector asks for the name when the joystick time is the newest one.
        const Controller* controller = LastActive();
        if (!controller)
            return nullptr;
        if (logInfo)
            Log::Info(this,
                "Curernt joystick name = {0}, hardwareName = {1}, hardwareIdentifier = "
                "{2}, hardwareTypeGuid = {3}, id.controllerType = {4}",
                controller->name, controller->hardwareName, controller->hardwareId, controller->typeId,
                controller->type);
        // Points into the controller itself, so no copy is made and the caller must not keep it
        // longer than the controller lives.
        return &controller->name;
    }

private:
    Controller* LastActive() const { return InputPlayers::Find(playerId).LastActive(); }
    void Update(ControllerType type, float& timeStamp) const
    {
        const Controller* controller = LastActive();
        if (!controller || controller->type != type)
            return;
        // What counts is who was active last, not whether something is pressed right now, so the
        // time also moves on while the player rests.
        timeStamp = Time::RealTime();
        if (logInfo)
            Log::Info(this, "{0} {1} updated to {2}", type, "timeStamp", timeStamp);
    }

    DESCRIBE(InputMethodDetectorDeviceMapUpdater, InputMethodDetectorUpdater, (playerId, logInfo))
};

/// Drives the motors of the player's pads.
class DeviceMapGamepadVibrator : public GamepadVibrator
{
public:
    enum class VibrateTarget
    {
        LastActive,
        All
    };

    int playerId = 0;
    VibrateTarget vibrateTarget = VibrateTarget::LastActive;

    void VibrationIntensity(Vec2 value) override
    {
        if (!InputPlayers::IsReady())
            return;
        const InputPlayer player = InputPlayers::Find(playerId);
        // In this mode each pad of the player gets the same intensity, whichever was used last.
        if (vibrateTarget == VibrateTarget::All) {
            for (Controller* joystick : player.Joysticks())
                joystick->Vibrate(value.x, value.y);
            return;
        }
        Controller* target = player.LastActive();
        // A keyboard or mouse that was used last means no target, so changing over to it silences
        // the pad below.
        if (target && target->type != ControllerType::Joystick)
            target = nullptr;
        // The former pad gets no more intensities from here once the player has moved on, so it
        // must be stopped now. Going from pad A to pad B stops A and then drives B.
        if (lastVibrateActiveJoystick && lastVibrateActiveJoystick != target)
            lastVibrateActiveJoystick->StopVibration();
        if (target)
            target->Vibrate(value.x, value.y);
        // Stored even when null, so the former pad is stopped once and not again at each call.
        lastVibrateActiveJoystick = target;
    }

private:
    Controller* lastVibrateActiveJoystick = nullptr; ///< Controllers stay, also unplugged ones.

    DESCRIBE(DeviceMapGamepadVibrator, GamepadVibrator, (playerId, vibrateTarget))
};
DESCRIBE_ENUM(DeviceMapGamepadVibrator::VibrateTarget, LastActive, All)

}
