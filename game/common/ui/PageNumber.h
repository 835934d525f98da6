#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// A number that is read as a page: its minimum is the first one, its maximum the last.
class PageNumber : public IntBehaviour
{
public:
    int PageCount() const { return MaxValue() - MinValue() + 1; }
    void PageCount(int value) { MaxValue(MinValue() + value - 1); }
    /// 0 for the first page.
    int ValueAsPageIndex() const { return Value() - MinValue(); }
    void GotoPrevPage() { Value(Value() - 1); }
    void GotoNextPage() { Value(Value() + 1); }
    /// Page 1 of 1.
    void Reset()
    {
        Value(1);
        MaxValue(1);
        MinValue(1);
    }

    void OnAuthored() override { minValue = maxValue = currentValue = 1; }

    DESCRIBE(PageNumber, IntBehaviour, (),
        ((void(int))PageCount, ValueAsPageIndex, GotoPrevPage, GotoNextPage, Reset))
};

}
