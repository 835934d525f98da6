/*
 * Copies the bounds and the value of one number onto another, each behind its own switch, and does
 * nothing while either number is missing.
 */
#include "framework/values/CopyNumberBehaviour.h"

namespace framework {

void CopyNumberBehaviour::Copy()
{
    NumberBehaviour* to = target;
    const NumberBehaviour* from = source;
    if (!to || !from)
        return;
    // Bounds go before the value, so that a target that clamps what is written to it does so
    // within its new range.
    if (copyMax)
        to->MaxValueAsFloat(from->MaxValueAsFloat());
    if (copyMin)
        to->MinValueAsFloat(from->MinValueAsFloat());
    if (copyValue)
        to->ValueAsFloat(from->ValueAsFloat());
}

}
