#pragma once
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <numbers>
#include <type_traits>

namespace engine {

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float Radians = Pi / 180; ///< degrees × Radians gives radians
inline constexpr float Degrees = 180 / Pi; ///< radians × Degrees gives degrees
/// Stands for "never" and "no limit".
inline constexpr float Unlimited = std::numeric_limits<float>::max();

/// To the nearest whole number, halves to the even one.
inline float Round(float value) { return std::nearbyint(value); }
inline double Round(double value) { return std::nearbyint(value); }
/// Toward zero.
inline float Truncate(float value) { return std::trunc(value); }
inline double Truncate(double value) { return std::trunc(value); }
inline float Floor(float value) { return std::floor(value); }
inline double Floor(double value) { return std::floor(value); }
inline float Ceil(float value) { return std::ceil(value); }
inline double Ceil(double value) { return std::ceil(value); }

/// The whole part of a number. Too large ones end at the largest or smallest integer; infinities give the
/// smallest, which no index or minimum accepts; not-a-number gives 0.
template<std::integral Int = int>
constexpr Int TruncateTo(double value)
{
    constexpr Int smallest = std::numeric_limits<Int>::min();
    constexpr Int largest = std::numeric_limits<Int>::max();
    constexpr double beyond = 2.0 * static_cast<double>(largest / 2 + 1);
    if (value < beyond && value > static_cast<double>(smallest))
        return static_cast<Int>(value);
    if (value != value)
        return 0;
    return value > std::numeric_limits<double>::max() || value < beyond ? smallest : largest;
}

constexpr int TruncateToInt(double value) { return TruncateTo<int>(value); }
inline int RoundToInt(double value) { return TruncateToInt(Round(value)); }
inline int FloorToInt(double value) { return TruncateToInt(Floor(value)); }
inline int CeilToInt(double value) { return TruncateToInt(Ceil(value)); }

/// 1 for zero and above, else −1.
constexpr float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }

/// Unlike std::clamp also safe with low above high.
template<class Number>
requires std::is_arithmetic_v<Number>
constexpr Number Clamp(Number value, std::type_identity_t<Number> low, std::type_identity_t<Number> high)
{
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
/// How far value is from a to b, 0 to 1; 0 when both are equal.
constexpr float InverseLerp(float a, float b, float value)
{
    return a == b ? 0.0f : Clamp01((value - a) / (b - a));
}
constexpr float MoveToward(float current, float target, float maxStep)
{
    const float way = target - current;
    if ((way < 0 ? -way : way) <= maxStep)
        return target;
    return current + Sign(way) * maxStep;
}

/// Wraps a value into 0 to length.
inline float Repeat(float value, float length)
{
    return length == 0 ? 0.0f : Clamp(value - std::floor(value / length) * length, 0, length);
}
/// Runs from 0 to length and back again.
inline float PingPong(float value, float length)
{
    return length - std::abs(Repeat(value, length * 2) - length);
}

/// The short way from one angle to another, above −180 up to 180 degrees.
inline float DeltaAngle(float from, float to)
{
    const float way = Repeat(to - from, 360);
    return way > 180 ? way - 360 : way;
}
inline float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }
inline float MoveTowardAngle(float current, float target, float maxStep)
{
    const float way = DeltaAngle(current, target);
    return std::abs(way) <= maxStep ? target : current + Sign(way) * maxStep;
}

/// The numbers of one step of critically damped smoothing, whatever is smoothed.
struct DampStep
{
    float seconds, smoothTime, omega, decay;

    constexpr DampStep(float smoothTime, float seconds)
        : seconds(seconds),
          smoothTime(smoothTime > 0.0001f ? smoothTime : 0.0001f),
          omega(2 / this->smoothTime)
    {
        const float x = omega * seconds;
        decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    }

    /// From `change` beyond the target to what is left of it.
    template<class Value>
    constexpr Value Apply(Value change, Value& velocity) const
    {
        const Value step = (velocity + change * omega) * seconds;
        velocity = (velocity - step * omega) * decay;
        return (change + step) * decay;
    }
};

/// Follows a target softly and without overshoot, in about smoothTime. The caller keeps the velocity.
/// Vectors have the same in Vector.h.
constexpr float SmoothDamp(
    float current, float target, float& velocity, float smoothTime, float seconds, float maxSpeed = Unlimited)
{
    if (seconds <= 0)
        return current;
    const DampStep step(smoothTime, seconds);
    const float reach = maxSpeed * step.smoothTime;
    const float change = Clamp(current - target, -reach, reach);
    const float result = current - change + step.Apply(change, velocity);
    if ((target > current) != (result > target))
        return result;
    velocity = 0;
    return target;
}

/// Goes the short way round; the result is continuous, so it may leave 0 to 360.
inline float SmoothDampAngle(
    float current, float target, float& velocity, float smoothTime, float seconds, float maxSpeed = Unlimited)
{
    return SmoothDamp(
        current, current + DeltaAngle(current, target), velocity, smoothTime, seconds, maxSpeed);
}

} // namespace engine
