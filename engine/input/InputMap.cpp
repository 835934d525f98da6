/*
 * Works out what named bindings say from the held places, the pads and the mouse of the current
 * frame, without claimed presses. `Current` loads the map when it is first needed, and `Find`
 * looks up a binding in it. Once a frame `Ease` moves a stored value for each binding toward its
 * keys, and `EasedKeys` reads it back by the binding's place in the map.
 */
#include "engine/input/InputMap.h"

#include "engine/frame/Frame.h"
#include "engine/input/Devices.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include <set>

namespace engine {

namespace {

constexpr float easePerSecond = 3;
constexpr float deadZone = 0.2f;

Ref<InputMap> map;
bool isLookedFor = false;
std::vector<float> eased; ///< By place in the map.
std::set<std::string, std::less<>> unknownNames;

ResetAtStart reset{[] {
    map = nullptr;
    isLookedFor = false;
    eased.clear();
    unknownNames.clear();
}};

void Ease()
{
    const InputMap* current = InputMap::Current();
    if (!current)
        return;
    eased.resize(current->bindings.size());
    for (size_t i = 0; i < eased.size(); ++i) {
        const float target = current->bindings[i].Keys();
        // When the direction turns round, easing starts from the middle: at 0.5 with a target of
        // -1 and a frame of 0.1 seconds, the value goes to -0.3, not 0.2. Letting go has target 0
        // and eases out from where it was.
        const float start = eased[i] * target < 0 ? 0 : eased[i];
        eased[i] = MoveToward(start, target, easePerSecond * Time::UnscaledDelta());
    }
}

// After the user interface has said which presses are its own.
const FrameWork ease{Moment::UiEvents, Ease, 1000};

bool Is(const std::bitset<codePlaces>& held, KeyCode code)
{
    const int place = Devices::PlaceOf(code);
    return place >= 0 && held[place] && !Devices::state.claimed[place];
}
bool IsAny(const std::bitset<codePlaces>& held, const std::vector<KeyCode>& keys,
    const std::vector<PadButton>& buttons)
{
    return std::any_of(keys.begin(), keys.end(), [&](KeyCode key) { return Is(held, key); }) ||
        std::any_of(
            buttons.begin(), buttons.end(), [&](PadButton button) { return Is(held, CodeOf(button)); });
}

// Sticks never rest exactly in the middle.
Vec2 WithoutDeadZone(Vec2 stick)
{
    const float length = stick.Length();
    return length <= deadZone ? Vec2()
                              : stick * (std::min((length - deadZone) / (1 - deadZone), 1.0f) / length);
}

float StickValue(const Pad& pad, PadAxis axis)
{
    switch (axis) {
    case PadAxis::None:
        return 0;
    case PadAxis::LeftX:
    case PadAxis::LeftY:
        // The dead zone is applied to the whole stick before one axis is picked, so a slight tilt
        // to the side still counts while the stick is pushed far up.
        return WithoutDeadZone(pad.Stick(PadAxis::LeftX))[axis == PadAxis::LeftY];
    case PadAxis::RightX:
    case PadAxis::RightY:
        return WithoutDeadZone(pad.Stick(PadAxis::RightX))[axis == PadAxis::RightY];
    default:
        return pad.axes[int(axis)];
    }
}

}

bool InputBinding::IsHeld() const { return IsAny(Devices::state.held, keys, buttons); }
bool InputBinding::WasHeld() const { return IsAny(Devices::state.before, keys, buttons); }

float InputBinding::Keys() const
{
    // Keys for both directions cancel out, so the result is -1, 0 or 1.
    return float(IsAny(Devices::state.held, keys, {})) - float(IsAny(Devices::state.held, negativeKeys, {}));
}

float InputBinding::Pads() const
{
    float value = float(IsAny(Devices::state.held, {}, buttons)) -
        float(IsAny(Devices::state.held, {}, negativeButtons));
    // Unplugged pads are in the list too, but `Disconnect` has set their axes to 0. The sum may
    // pass 1; `Input` clamps it.
    for (const auto& pad : Devices::state.pads)
        value += StickValue(*pad, stick);
    return value;
}

float InputBinding::Mouse() const
{
    if (mouse == MouseValue::None || (with != KeyCode::None && !Is(Devices::state.held, with)))
        return 0;
    const DeviceState& state = Devices::state;
    const float value = mouse == MouseValue::X ? state.mouseMovement.x
        : mouse == MouseValue::Y               ? state.mouseMovement.y
        : state.isWheelClaimed                 ? 0
                                               : state.mouseWheel.y;
    if (!perSecond)
        return value * scale;
    // Turns the way of this frame into a speed: 10 pixels at scale 1 in 0.02 seconds give 500. A
    // frame without time gives 0 instead of a division by zero.
    return Time::UnscaledDelta() > 0 ? value * scale / Time::UnscaledDelta() : 0;
}

const InputMap* InputMap::Current()
{
    // Tries to load only once until the next reset, so a missing map is reported once and not at
    // every query.
    if (!map && !std::exchange(isLookedFor, true)) {
        map = Resources::Load<InputMap>("input_map");
        if (!map)
            Log::Error(
                LogContext("Input"), "There is no input_map among the resources, so no named input works");
    }
    return map;
}

const InputBinding* InputMap::Find(std::string_view name)
{
    const InputMap* current = Current();
    if (!current)
        return nullptr;
    for (const InputBinding& binding : current->bindings)
        if (binding.name == name)
            return &binding;
    // Games ask every frame, so each unknown name is warned about just once.
    if (!unknownNames.contains(name)) {
        unknownNames.emplace(name);
        Log::Warning(LogContext("Input"), "The input map has no \"{0}\"", name);
    }
    return nullptr;
}

float InputMap::EasedKeys(const InputBinding& binding)
{
    // The binding must be an element of the current map, not a copy, since its address gives its
    // place. Before `Ease` has first run there is no value yet, and 0 is given.
    const size_t place = &binding - map->bindings.data();
    return place < eased.size() ? eased[place] : 0;
}

}
