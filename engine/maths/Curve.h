#pragma once
#include "engine/maths/Color.h"
#include <initializer_list>
#include <span>
#include <vector>

namespace engine {

/// A number that changes smoothly through keys, held outside them.
class Curve
{
public:
    /// A tangent is the slope with which the curve enters or leaves the key; an infinite one holds the value.
    struct Key
    {
        float time = 0, value = 0, in = 0, out = 0;

        friend constexpr bool operator==(const Key&, const Key&) = default;
    };

    Curve() = default;
    /// Keys in any order; those of time and value alone are flat.
    Curve(std::initializer_list<Key> keys) : Curve(std::vector<Key>(keys)) {}
    explicit Curve(std::vector<Key> keys);
    /// Straight lines between the keys, whose tangents don't matter.
    static Curve Linear(std::vector<Key> keys);

    float Evaluate(float time) const;

    std::span<const Key> Keys() const { return keys; }
    void Keys(std::vector<Key> value);
    /// Returns the index that the key got. Among equal times it comes last.
    int Add(Key key);
    void Remove(int index);
    /// Moves a key in time, with its value and tangents. Returns its new index.
    int Move(int index, float time);

    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> keys;
};

/// A colour that changes along 0 to 1, its opacity by keys of its own. Without keys opaque white.
class Gradient
{
public:
    struct ColorKey
    {
        Color color;
        float time = 0;
    };
    struct AlphaKey
    {
        float alpha = 1, time = 0;
    };

    Gradient() = default;
    Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas);

    Color Evaluate(float time) const;

    std::span<const ColorKey> ColorKeys() const { return colorKeys; }
    std::span<const AlphaKey> AlphaKeys() const { return alphaKeys; }
    void ColorKeys(std::vector<ColorKey> value);
    void AlphaKeys(std::vector<AlphaKey> value);

private:
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
};

} // namespace engine
