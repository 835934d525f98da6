/*
 * Reads and writes numbers that may be missing, and tests floats for subclasses before they store
 * them.
 */
#include "framework/values/NumberBehaviour.h"

namespace framework {

void NumberBehaviour::SetValue(const Ref<NumberBehaviour>& other)
{
    if (other)
        ValueAsFloat(other->ValueAsFloat());
}

float NumberBehaviour::Get(const NumberBehaviour* number, float fallback)
{
    return number ? number->ValueAsFloat() : fallback;
}

void NumberBehaviour::Set(NumberBehaviour* number, float value)
{
    if (number)
        number->ValueAsFloat(value);
}

bool NumberBehaviour::Accepts(float value) const
{
    // NaN is the one float that doesn't equal itself, so it alone fails here; infinities pass.
    if (value == value)
        return true;
    Log::Warning(this, "a value that is no number was refused");
    return false;
}

}
