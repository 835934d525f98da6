/*
 * Turns a YAML list of timed steps into closures and carries them out in place of real input.
 * While reading, ScriptReader picks an action for each entry, checks its keys and values and
 * stores a closure in the script. While playing, ScriptPlayer runs each closure once its frame or
 * time has come, logs what it complains about and drops the step. Most closures only add events to
 * Devices, so the rest of the engine sees them like real ones. The place of the pointer and the
 * set of connected pads are shared by all steps and cleared on a reset.
 */
#include "engine/input/InputScript.h"

#include "engine/core/Transform.h"
#include "engine/data/FieldReader.h"
#include "engine/frame/Frame.h"
#include "engine/input/Devices.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include <set>

namespace engine {

namespace {

// These names are what a script writes after `state`, hence the lower case.
enum class PressState
{
    tap,
    down,
    up
};
DESCRIBE_ENUM(PressState, tap, down, up)

// Where the script's own pointer is, so that it can tell how far it moved.
Vec2 pointer;
// Pads the script has connected so far; steps for others are reported.
std::set<int> pads;

// Going from (100, 50) to (130, 40) gives the amount (30, -10). Every move must come through here,
// or the next amount is wrong.
void MovePointer(Vec2 place)
{
    Devices::Add({.kind = DeviceEvent::MouseMove, .place = place, .amount = place - pointer});
    pointer = place;
}

// A tap passes both tests and so adds a press and a release in the same frame; down and up pass
// one each.
void Press(KeyCode code, PressState press, std::int64_t pad = 0)
{
    if (press != PressState::up)
        Devices::Add({.kind = DeviceEvent::Press, .code = code, .device = pad});
    if (press != PressState::down)
        Devices::Add({.kind = DeviceEvent::Release, .code = code, .device = pad});
}

// "Menu/Play" is an active object Play right below any active Menu.
SceneObject* FindObject(std::string_view path)
{
    // Climbs from the object to its parents while taking names off the end of the path. With
    // "Menu/Play", Play leaves "Menu/", the slash is dropped, and the parent has to be Menu, which
    // uses the path up.
    const auto matches = [path](SceneObject* object) {
        std::string_view rest = path;
        for (; object; object = object->Parent()) {
            if (!rest.ends_with(object->Name()))
                return false;
            rest.remove_suffix(object->Name().size());
            // What lies above doesn't matter, so a path may begin anywhere in the tree.
            if (rest.empty())
                return true;
            // The name was only the end of a longer one: an object Play leaves "Auto" of
            // "AutoPlay".
            if (!rest.ends_with('/'))
                return false;
            rest.remove_suffix(1);
        }
        // The top was reached with part of the path left over.
        return false;
    };
    // If several objects match, the first one found is taken.
    for (Transform* transform : Scenes::FindAll<Transform>())
        if (matches(transform->object))
            return transform->object;
    return nullptr;
}

// Looks the object up when the step is carried out, so it may appear long after the script was
// read. Gives the problem, or an empty string.
std::string Click(const std::string& path)
{
    SceneObject* object = FindObject(path);
    if (!object)
        return "there is no active object " + path;
    const std::optional<Vec2> centre = InputScript::centreOf ? InputScript::centreOf(*object) : std::nullopt;
    if (!centre)
        return path + " has no place on the screen";
    // The move has to come before the press, so that the press happens at the new place.
    MovePointer(*centre);
    Press(KeyCode::Mouse0, PressState::tap);
    return {};
}

// Callers add their event first, so this only reports an unknown pad and holds nothing back.
std::string WithPad(int pad)
{
    return pads.contains(pad) ? std::string() : "pad " + std::to_string(pad) + " isn't connected";
}

}

/// Makes steps of the entries of a script file.
class ScriptReader
{
public:
    ScriptReader(InputScript& script, FileErrors& errors) : script(script), errors(errors), fields(errors) {}

    // Adds one step to the script, or an error and no step if the entry has no valid time or no
    // known action.
    void Read(const YamlNode& entry)
    {
        if (!entry.IsMap())
            return errors.Add(entry, "a step is a mapping such as {frame: 10, key: Space}");
        InputScript::Step step;
        step.line = entry.line;
        if (!ReadTime(entry, step))
            return;
        // The first action of the table whose name is among the keys wins.
        for (const Action& action : actions) {
            if (!entry.Find(action.name))
                continue;
            CheckKeys(entry, action);
            // Values are read now and kept in the closure, so mistakes show up on loading and not
            // in the middle of playing. The step is stored even if its values had errors.
            step.act = (this->*action.read)(entry);
            script.steps.push_back(std::move(step));
            return;
        }
        errors.Add(entry, "the step does nothing that is known");
    }

private:
    using Act = std::function<std::string()>;
    // A kind of step: the key that selects it, the further keys it allows, and the method that
    // makes its closure.
    struct Action
    {
        std::string_view name;
        std::vector<std::string_view> others;
        Act (ScriptReader::*read)(const YamlNode&);
    };
    static const std::vector<Action> actions;

    /// The value of a key; without it, `missing` or an error.
    template<class T>
    T Get(const YamlNode& entry, std::string_view key, std::optional<T> missing = {})
    {
        // A required key that is missing gives T() besides the error, so reading goes on and finds
        // further mistakes in the same entry.
        T value = missing.value_or(T());
        if (const YamlNode* node = entry.Find(key))
            fields.ReadValue(valueType<T>, &value, *node);
        else if (!missing)
            Miss(entry, key);
        return value;
    }

    void Miss(const YamlNode& entry, std::string_view key);
    bool ReadTime(const YamlNode& entry, InputScript::Step& step)
    {
        const bool isByFrame = entry.Find("frame");
        // Equal means that both keys are there or neither is; exactly one is wanted.
        if (isByFrame == bool(entry.Find("at"))) {
            errors.Add(entry, "a step needs either a frame or a time: at");
            return false;
        }
        // Raised to at least 1, because 0 in a step means that it goes by time.
        if (isByFrame)
            step.frame = std::max(Get<int>(entry, "frame"), 1);
        else
            step.second = Get<float>(entry, "at");
        return true;
    }

    // Catches misspelt and misplaced keys: {frame: 5, key: A, button: South} reports that button
    // doesn't belong to key.
    void CheckKeys(const YamlNode& entry, const Action& action)
    {
        for (const YamlNode& child : entry.children)
            if (child.key != "frame" && child.key != "at" && child.key != action.name &&
                std::find(action.others.begin(), action.others.end(), child.key) == action.others.end())
                errors.Add(child, child.key + " doesn't belong to " + std::string(action.name));
    }

    Act Key(const YamlNode& entry)
    {
        const KeyCode code = Get<KeyCode>(entry, "key");
        const PressState press = Get<PressState>(entry, "state", PressState::tap);
        // Mouse and pad codes start at Mouse0, above all codes of the keyboard.
        if (code >= KeyCode::Mouse0)
            errors.Add(entry, "use mouse or pad for what isn't on the keyboard");
        // The comma runs Press, which gives nothing, and then returns the empty string that means
        // success. Other actions do the same.
        return [=] { return Press(code, press), std::string(); };
    }

    Act Mouse(const YamlNode& entry)
    {
        const int button = Get<int>(entry, "mouse");
        const PressState press = Get<PressState>(entry, "state", PressState::tap);
        // Beyond 6, MouseCode would give a number that KeyCode has no name for.
        if (button < 0 || button > 6)
            errors.Add(entry, "a mouse has the buttons 0 to 6");
        return [=] { return Press(MouseCode(button), press), std::string(); };
    }

    // An axis makes it a stick step, which needs a value; button and state are then not read.
    Act OfPad(const YamlNode& entry)
    {
        const int pad = Get<int>(entry, "pad");
        if (entry.Find("axis")) {
            const PadAxis axis = Get<PadAxis>(entry, "axis");
            const float value = Get<float>(entry, "value");
            return [=] {
                Devices::Add({.kind = DeviceEvent::Stick, .device = pad, .amount = {value, 0}, .axis = axis});
                return WithPad(pad);
            };
        }
        const PadButton button = Get<PadButton>(entry, "button");
        const PressState press = Get<PressState>(entry, "state", PressState::tap);
        return [=] {
            // The code is the same for every pad, 1100 for South; the device number tells them
            // apart.
            Press(CodeOf(button), press, pad);
            return WithPad(pad);
        };
    }

    Act Move(const YamlNode& entry)
    {
        return [place = Get<Vec2>(entry, "move")] { return MovePointer(place), std::string(); };
    }

    Act Scroll(const YamlNode& entry)
    {
        return [notches = Get<float>(entry, "scroll")] {
            Devices::Add({.kind = DeviceEvent::MouseWheel, .amount = {0, notches}});
            return std::string();
        };
    }

    Act Type(const YamlNode& entry)
    {
        return [text = Get<std::string>(entry, "type")] {
            Devices::Add({.kind = DeviceEvent::Text, .text = text});
            return std::string();
        };
    }

    Act OfTouch(const YamlNode& entry)
    {
        const int finger = Get<int>(entry, "touch");
        const TouchPhase phase = Get<TouchPhase>(entry, "phase");
        // Began and Moved can't do without a place. For other phases it is optional: Ended with a
        // pos adds a TouchMove to it and then the TouchEnd, without one only the TouchEnd.
        const bool isPlaced = entry.Find("pos") || phase == TouchPhase::Began || phase == TouchPhase::Moved;
        const Vec2 place = isPlaced ? Get<Vec2>(entry, "pos") : Vec2();
        return [=] {
            if (isPlaced)
                Devices::Add(
                    {.kind = phase == TouchPhase::Began ? DeviceEvent::TouchBegin : DeviceEvent::TouchMove,
                        .device = finger,
                        .place = place});
            if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled)
                Devices::Add(
                    {.kind = phase == TouchPhase::Ended ? DeviceEvent::TouchEnd : DeviceEvent::TouchCancel,
                        .device = finger});
            return std::string();
        };
    }

    Act Connect(const YamlNode& entry)
    {
        const int pad = Get<int>(entry, "connect");
        const PadType type = Get<PadType>(entry, "type", PadType::Xbox);
        return [=] {
            // Noted when the step is carried out, not when it is read, so a pad step that comes
            // too early is still reported.
            pads.insert(pad);
            Devices::Add({.kind = DeviceEvent::PadConnect,
                .device = pad,
                .text = "Gamepad",
                .padType = type,
                .padModel = ToText(type)});
            return std::string();
        };
    }

    Act Disconnect(const YamlNode& entry)
    {
        return [pad = Get<int>(entry, "disconnect")] {
            Devices::Add({.kind = DeviceEvent::PadDisconnect, .device = pad});
            // If nothing was erased, the pad isn't in the set, and WithPad gives the message for
            // that.
            return pads.erase(pad) ? std::string() : WithPad(pad);
        };
    }

    Act ClickOn(const YamlNode& entry)
    {
        return [path = Get<std::string>(entry, "click")] { return Click(path); };
    }

    Act Focus(const YamlNode& entry)
    {
        return [isOn = Get<bool>(entry, "focus")] {
            Devices::Add({.kind = DeviceEvent::Focus, .isOn = isOn});
            return std::string();
        };
    }

    Act Pause(const YamlNode& entry)
    {
        // Acts on the frame loop directly instead of adding an event, as do resizing and quitting
        // on their own targets.
        return [isOn = Get<bool>(entry, "pause")] { return FrameLoop::Pause(isOn), std::string(); };
    }

    Act Resize(const YamlNode& entry)
    {
        return [size = Get<Vec2Int>(entry, "resize")] {
            // Only the size changes; full screen or window stays as it is.
            Screen::SetResolution(size.x, size.y, Screen::IsFullScreen());
            return std::string();
        };
    }

    Act Quit(const YamlNode&)
    {
        return [] { return App::Quit(), std::string(); };
    }

    // Both belong to the caller and must outlive the reader.
    InputScript& script;
    FileErrors& errors;
    FieldReader fields;
};

void ScriptReader::Miss(const YamlNode& entry, std::string_view key)
{
    std::string message(key);
    message += " is missing";
    errors.Add(entry, message);
}

// The order matters: connect and disconnect also allow the key type, so they must stand before the
// action type. Otherwise {at: 1, connect: 0, type: PS5} would be taken for typed text.
const std::vector<ScriptReader::Action> ScriptReader::actions = {
    {"key", {"state"}, &ScriptReader::Key},
    {"mouse", {"state"}, &ScriptReader::Mouse},
    {"pad", {"button", "state", "axis", "value"}, &ScriptReader::OfPad},
    {"move", {}, &ScriptReader::Move},
    {"scroll", {}, &ScriptReader::Scroll},
    {"touch", {"phase", "pos"}, &ScriptReader::OfTouch},
    {"connect", {"type"}, &ScriptReader::Connect},
    {"disconnect", {"type"}, &ScriptReader::Disconnect},
    {"type", {}, &ScriptReader::Type},
    {"click", {}, &ScriptReader::ClickOn},
    {"focus", {}, &ScriptReader::Focus},
    {"pause", {}, &ScriptReader::Pause},
    {"resize", {}, &ScriptReader::Resize},
    {"quit", {}, &ScriptReader::Quit},
};

/// Carries out the steps of the running script as their time comes.
class ScriptPlayer
{
public:
    // Replaces a script that is still running. Both counters start over, so steps count from this
    // call and not from the start of the game.
    static void Play(InputScript newScript)
    {
        Devices::IsScripted(true);
        script = std::move(newScript);
        frame = 0;
        seconds = 0;
    }
    // Steps are dropped once carried out, so an empty list means that the script is done.
    static bool IsPlaying() { return !script.steps.empty(); }

    static void Advance()
    {
        if (!IsPlaying())
            return;
        // Counted before the steps are looked at, so a step with frame 1 runs in the first call
        // after Play.
        ++frame;
        seconds += Time::UnscaledDelta();
        // The sum of many frame lengths misses a round number by a hair.
        constexpr double tolerance = 1e-4;
        // Steps that are due together run in the order of the file, not of their times: if one
        // long frame covers both, `at: 2` written above `at: 1` goes first. An act must not start
        // another script, since the list is being changed here.
        std::erase_if(script.steps, [](const InputScript::Step& step) {
            if (step.frame ? step.frame > frame : step.second > seconds + tolerance)
                return false;
            // A step that fails is logged with its line and dropped all the same; it isn't tried
            // again.
            const std::string problem = step.act();
            if (!problem.empty())
                Log::Error({}, "{0}:{1}: {2}", script.path, step.line, problem);
            return true;
        });
    }

    // The counters can stay: without steps Advance doesn't touch them, and Play sets them anew.
    static void Reset()
    {
        script = {};
        pointer = {};
        pads.clear();
    }

private:
    static inline InputScript script;
    static inline int frame = 0;
    static inline double seconds = 0;
};

static ResetAtStart reset{ScriptPlayer::Reset};
// Before the devices' events become the state of the frame.
static const FrameWork play{Moment::Input, ScriptPlayer::Advance, -10};

InputScript InputScript::Load(const std::string& path, std::vector<std::string>& errors)
{
    FileErrors found(path);
    InputScript script;
    if (const auto file = Files::ReadText(Files::InWorkingFolder(path)))
        script = Read(file.content, found);
    else
        found.Add(1, file.message);
    // Added to what the caller has collected already, so one list can serve several files.
    errors.insert(errors.end(), found.Messages().begin(), found.Messages().end());
    return script;
}

InputScript InputScript::Read(std::string_view text, FileErrors& errors)
{
    InputScript script;
    // Kept for the messages of steps that fail while playing.
    script.path = errors.path;
    const YamlNode root = ReadYaml(text, errors);
    // An empty file is allowed and gives a script without steps.
    if (!root.IsList() && !root.IsEmpty())
        errors.Add(root, "an input script is a list of steps");
    ScriptReader reader(script, errors);
    for (const YamlNode& entry : root.children)
        reader.Read(entry);
    return script;
}

void InputScript::Play(InputScript script) { ScriptPlayer::Play(std::move(script)); }
bool InputScript::IsPlaying() { return ScriptPlayer::IsPlaying(); }

}
