/*
 * Evaluates curves and gradients from keys kept sorted by time. Whatever sets keys sorts them, and
 * Add inserts in place, because lookups search by halves and rely on that order. Curves blend
 * neighbouring keys with their tangents; gradients blend straight, with colour and opacity looked
 * up separately.
 */
#include "engine/maths/Curve.h"
#include <algorithm>

namespace engine {

namespace {

constexpr auto earlier = [](const auto& a, const auto& b) { return a.time < b.time; };

template<class Keys>
Keys InOrder(Keys keys)
{
    // Stable, so keys of equal time keep their given order, and the last of them counts from that
    // time on.
    std::stable_sort(keys.begin(), keys.end(), earlier);
    return keys;
}

/// The first key after a time.
template<class Keys>
auto After(const Keys& keys, float time)
{
    return std::upper_bound(
        keys.begin(), keys.end(), time, [](float at, const auto& key) { return at < key.time; });
}

/// Straight between keys, held outside.
template<class Keys, class Value>
Value Between(const Keys& keys, float time, Value std::ranges::range_value_t<Keys>::*value)
{
    // The next key is strictly later than the time and the one before is not, so the division
    // below never meets a zero length. Callers must rule out empty keys.
    const auto next = After(keys, time);
    if (next == keys.begin())
        return keys.front().*value;
    const auto& before = next[-1];
    if (next == keys.end())
        return before.*value;
    return LerpUnclamped(before.*value, (*next).*value, (time - before.time) / (next->time - before.time));
}

} // namespace

Curve::Curve(std::vector<Key> keys) : keys(InOrder(std::move(keys))) {}

Curve Curve::Linear(std::vector<Key> keys)
{
    Curve curve(std::move(keys));
    for (std::size_t i = 0; i < curve.keys.size(); ++i) {
        const auto slope = [&](std::size_t from) {
            const Key &a = curve.keys[from], &b = curve.keys[from + 1];
            // Two keys at one time form a jump, which has no slope to divide out.
            return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0.0f;
        };
        curve.keys[i].in = i > 0 ? slope(i - 1) : 0;
        curve.keys[i].out = i + 1 < curve.keys.size() ? slope(i) : 0;
    }
    return curve;
}

float Curve::Evaluate(float time) const
{
    if (keys.empty())
        return 0;
    const auto next = After(keys, time);
    if (next == keys.begin())
        return next->value;
    const Key& a = next[-1];
    // The end is tested first, since there is no next key to read there. An infinite tangent on
    // either side makes a step: the value holds until the next key.
    if (next == keys.end() || std::isinf(a.out) || std::isinf(next->in))
        return a.value;
    const float length = next->time - a.time;
    const float u = (time - a.time) / length, u2 = u * u, u3 = u2 * u;
    // Cubic Hermite blend. Tangents are slopes per unit of time while u runs from 0 to 1, hence
    // the factor length. Flat keys of 0 and 4 give 4 · (0.75 − 0.25) = 2 halfway.
    return a.value * (2 * u3 - 3 * u2 + 1) + length * a.out * (u3 - 2 * u2 + u) +
        next->value * (3 * u2 - 2 * u3) + length * next->in * (u3 - u2);
}

void Curve::Keys(std::vector<Key> value) { keys = InOrder(std::move(value)); }

int Curve::Add(Key key)
{
    const auto place = After(keys, key.time);
    // Taken before the insertion, which may invalidate the iterator.
    const int index = static_cast<int>(place - keys.begin());
    keys.insert(place, key);
    return index;
}

void Curve::Remove(int index) { keys.erase(keys.begin() + index); }

int Curve::Move(int index, float time)
{
    // Copied before removal. The new index counts without the old place: with keys at 0, 1 and 2,
    // moving the first to 1.5 returns 1.
    Key key = keys[index];
    key.time = time;
    Remove(index);
    return Add(key);
}

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas)
    : colorKeys(InOrder(std::move(colors))), alphaKeys(InOrder(std::move(alphas)))
{}

Color Gradient::Evaluate(float time) const
{
    const Color color = colorKeys.empty() ? Color::White : Between(colorKeys, time, &ColorKey::color);
    // Replaces whatever opacity the colour keys carry.
    return color.WithAlpha(alphaKeys.empty() ? 1 : Between(alphaKeys, time, &AlphaKey::alpha));
}

void Gradient::ColorKeys(std::vector<ColorKey> value) { colorKeys = InOrder(std::move(value)); }
void Gradient::AlphaKeys(std::vector<AlphaKey> value) { alphaKeys = InOrder(std::move(value)); }

} // namespace engine
