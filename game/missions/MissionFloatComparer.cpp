/*
 * Measures how far a number is from meeting a comparison, and tells whether two comparisons
 * exclude each other by laying their accepted values out as rectangles and testing these for
 * overlap.
 */
#include "game/missions/MissionFloatComparer.h"
#include "framework/wiring/maths/MathAddons.h"

namespace game::MissionFloatComparer {

using enum SimpleNumberCompareMethod;

float GetMissionProgress(SimpleNumberCompareMethod compareMethod, float value, float compareValue,
    float errorRange, float progressRange)
{
    // Equal is approached from the side the value is on: with target 10, error 1 and progress
    // range 4, 7 and 13 both give 0.5.
    if (compareMethod == Equal)
        compareMethod = value > compareValue ? LessOrEqual : GreaterOrEqual;
    const float low = compareValue - errorRange, high = compareValue + errorRange;
    if (compareMethod == GreaterOrEqual)
        return MathAddons::InverseLerpUnclamped(low - progressRange, low, value);
    if (compareMethod != LessOrEqual)
        return 0;
    // Mirrored, so that a progress range of 0 completes below the target and not above it.
    return MathAddons::InverseLerpUnclamped(-high - progressRange, -high, -value);
}

Rect GetCompleteValueRangeInRect(
    SimpleNumberCompareMethod compareMethod, float compareValue, float errorRange)
{
    constexpr float unbounded = 9999, height = 0.1f;
    switch (compareMethod) {
    case GreaterOrEqual:
        return {compareValue - errorRange, 0, unbounded, height};
    case Equal:
        // Centred on 0, unlike the others, yet the heights still meet, so the widths alone decide
        // an overlap.
        return {compareValue - errorRange, -height / 2, 2 * errorRange, height};
    case LessOrEqual:
        return {compareValue + errorRange - unbounded, 0, unbounded, height};
    }
    return {0, 0, 0, height};
}

bool HasConflictBetweenCompares(SimpleNumberCompareMethod xCompareMethod, float xCompareValue,
    float xErrorRange, SimpleNumberCompareMethod yCompareMethod, float yCompareValue, float yErrorRange)
{
    // With no error range, at least 5 and at most 3 don't overlap and hence conflict.
    return !GetCompleteValueRangeInRect(xCompareMethod, xCompareValue, xErrorRange)
                .Overlaps(GetCompleteValueRangeInRect(yCompareMethod, yCompareValue, yErrorRange));
}

}
