#pragma once
#include "engine/data/Asset.h"
#include "engine/input/KeyCode.h"

namespace engine {

enum class InputKind
{
    Axis,
    Button
};
enum class MouseValue
{
    None,
    X,
    Y,
    Wheel
};

/// A named button or axis, and all that moves it.
struct InputBinding
{
    std::string name;
    InputKind kind = InputKind::Axis;
    std::vector<KeyCode> keys, negativeKeys; ///< Of keyboard and mouse.
    std::vector<PadButton> buttons, negativeButtons;
    PadAxis stick = PadAxis::None;
    MouseValue mouse = MouseValue::None;
    float scale = 1;              ///< Of the mouse value.
    bool perSecond = false;       ///< The mouse value is a speed, not a way.
    KeyCode with = KeyCode::None; ///< The mouse only counts while this is held.

    bool IsHeld() const;
    bool WasHeld() const; ///< In the frame before.
    /// What keys alone say: -1, 0 or 1.
    float Keys() const;
    float Pads() const;
    float Mouse() const;

    DESCRIBE(InputBinding, void,
        (name, kind, keys, negativeKeys, buttons, negativeButtons, stick, mouse, scale, perSecond, with))
};

/// Which keys and pad controls the game's names stand for.
class InputMap : public DataAsset
{
public:
    std::vector<InputBinding> bindings;

    /// The game's own: `input_map` among the resources; none if it is missing.
    static const InputMap* Current();
    /// None, with a warning the first time, if there is no such name.
    static const InputBinding* Find(std::string_view name);
    /// What keys say, eased: it takes a third of a second from rest to full.
    static float EasedKeys(const InputBinding& binding);

    DESCRIBE(InputMap, DataAsset, (bindings))
};

DESCRIBE_ENUM(InputKind, Axis, Button)
DESCRIBE_ENUM(MouseValue, None, X, Y, Wheel)

}
