#pragma once
#include "framework/Framework.h"

namespace framework {

/// Gives its object one of several looks or poses: asked to, or by chance when it appears.
class Variator : public Component
{
public:
    enum class ApplyTiming
    {
        None,
        Created,
        Enabling
    };

    /// Base of what the kinds choose among.
    struct Variation
    {
        std::string name = "A"; ///< For designers.

        DESCRIBE(Variation, void, (name))
    };

    bool ignoreRandomAll = false;
    ApplyTiming applyOn = ApplyTiming::None;
    bool destroyOnAwake = true; ///< It isn't needed after its object was created.

    void RandomVariation();
    /// Nothing where there is no such variation.
    void ApplyVariationAt(int index);
    void ApplyVariationAt(float index) { ApplyVariationAt(TruncateToInt(index)); }
    /// A random variation of each variator on its object.
    void RandomAllVariators();

    void OnCreate() override;
    void OnEnable() override;

protected:
    virtual int VariationCount() const = 0;
    virtual void Apply(int index) = 0;

    DESCRIBE(Variator, Component, (ignoreRandomAll, applyOn, destroyOnAwake),
        (RandomVariation, (void(int))ApplyVariationAt, (void(float))ApplyVariationAt, RandomAllVariators))
};
DESCRIBE_ENUM(Variator::ApplyTiming, None, Created, Enabling)

/// Base of a kind, which only says what one of its variations does.
template<class Kind>
class VariatorOf : public Variator
{
public:
    std::vector<Kind> variations;

protected:
    virtual void Apply(const Kind& variation) = 0;

private:
    int VariationCount() const override { return static_cast<int>(variations.size()); }
    /// Several of a kind on one object share what the first one changes.
    void Apply(int index) override { Get<VariatorOf>()->Apply(variations[index]); }

    DESCRIBE(VariatorOf, Variator, (variations))
};

}
