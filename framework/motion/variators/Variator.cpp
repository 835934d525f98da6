#include "framework/motion/variators/Variator.h"

namespace framework {

void Variator::RandomVariation()
{
    if (const int count = VariationCount())
        Apply(Random::Range(0, count));
}

void Variator::ApplyVariationAt(int index)
{
    if (index >= 0 && index < VariationCount())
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
    if (destroyOnAwake)
        Destroy(this);
}

void Variator::OnEnable()
{
    if (applyOn == ApplyTiming::Enabling)
        RandomVariation();
}

}
