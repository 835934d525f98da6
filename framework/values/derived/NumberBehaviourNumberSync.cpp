/*
 * Gives out a bound, the progress or the width of the range of a watched number as its own value.
 * SyncValue reads it afresh at each call, through a loop guard because the watched number may lead
 * back to this one. The chosen type also decides the bounds that are reported.
 */
#include "framework/values/NumberSync.h"
#include "framework/values/derived/LoopGuard.h"

namespace framework {

/// One of the other readings of a number, as a number of its own.
class NumberBehaviourNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        MaxValue,
        MinValue,
        Progress,
        MaxMinRange
    };
    Ref<NumberBehaviour> numberBehaviour;
    NumberType numberType = NumberType::MaxValue;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override
    {
        switch (numberType) {
        case NumberType::Progress:
            return 1;
        case NumberType::MaxMinRange:
            return Unlimited;
        default:
            return SyncValue();
        }
    }
    float MinValueAsFloat() const override
    {
        // A copied bound is its own minimum and maximum: watching the maximum of a range from 2 to
        // 8 gives 8 for both. Progress and width start at 0.
        return numberType == NumberType::MaxValue || numberType == NumberType::MinValue ? SyncValue() : 0;
    }

protected:
    float SyncValue() const override
    {
        return loopGuard.Run(*this, [this] { return Read(); });
    }

private:
    float Read() const
    {
        const NumberBehaviour* number = numberBehaviour;
        if (!number)
            return 0;
        switch (numberType) {
        case NumberType::MaxValue:
            return number->MaxValueAsFloat();
        case NumberType::MinValue:
            return number->MinValueAsFloat();
        case NumberType::Progress:
            return number->Progress();
        default:
            // A range from 2 to 8 gives 6.
            return number->MaxValueAsFloat() - number->MinValueAsFloat();
        }
    }

    LoopGuard loopGuard;

    DESCRIBE(NumberBehaviourNumberSync, NumberBehaviourSyncBase, (numberBehaviour, numberType))
};
DESCRIBE_ENUM(NumberBehaviourNumberSync::NumberType, MaxValue, MinValue, Progress, MaxMinRange)

}
