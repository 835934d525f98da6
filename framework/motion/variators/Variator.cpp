/*
 * Chooses variations for any kind, by chance, by index or for all variators on an object, each way
 * ending in the kind's Apply; an empty list is left alone.
 */
#include "framework/motion/variators/Variator.h"

namespace framework {

std::string Variator::Variation::ButtonName() const
{
    const DisplayStyles style = DisplayStyle();
    const char* mark = style == DisplayStyles::Enabled ? "☑" : style == DisplayStyles::Disabled ? "☒" : "";
    return mark + (name.empty() ? GetEmptyNameFallback() : name);
}

void Variator::RandomVariation()
{
    if (const auto count = static_cast<int>(Variations().size()))
        Apply(Random::Range(0, count));
}

void Variator::ApplyVariationAt(int index)
{
    if (index >= 0 && index < std::ssize(Variations()))
        Apply(index);
}

void Variator::RandomAllVariators()
{
    for (Variator* variator : GetAll<Variator>())
        if (!variator->ignoreRandomAll)
            variator->RandomVariation();
}

void Variator::OnCreate()
{
    if (applyOn == ApplyTiming::Created)
        RandomVariation();
    // Comes after the choice above and whatever applyOn says, so a variator that is needed later
    // must have destroyOnAwake off.
    if (destroyOnAwake)
        Destroy(this);
}

void Variator::OnEnable()
{
    if (applyOn == ApplyTiming::Enabling)
        RandomVariation();
}

}
