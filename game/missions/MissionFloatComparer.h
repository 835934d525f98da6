#pragma once
#include "game/Game.h"

namespace game {

enum class SimpleNumberCompareMethod
{
    GreaterOrEqual = 0,
    Equal = 1,
    LessOrEqual = 2
};
DESCRIBE_ENUM(SimpleNumberCompareMethod, GreaterOrEqual, Equal, LessOrEqual)

/// Turns the comparison of a measured number with a target into progress.
namespace MissionFloatComparer {

/// 1 at the edge of the error range and 0 a progress range away from it; not clamped.
float GetMissionProgress(SimpleNumberCompareMethod compareMethod, float value, float compareValue,
    float errorRange, float progressRange);
/// Its width spans the values that complete the comparison.
Rect GetCompleteValueRangeInRect(
    SimpleNumberCompareMethod compareMethod, float compareValue, float errorRange);
/// Whether no value completes both; ranges that only touch conflict.
bool HasConflictBetweenCompares(SimpleNumberCompareMethod xCompareMethod, float xCompareValue,
    float xErrorRange, SimpleNumberCompareMethod yCompareMethod, float yCompareValue, float yErrorRange);

}

}
