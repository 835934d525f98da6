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
        enum class DisplayStyles
        {
            None,
            Enabled,
            Disabled
        };
        std::string name = "A"; ///< For designers.

        virtual ~Variation() = default;
        /// How tools offer it: by its name, or else by what it brings, with a mark where it can be on or off.
        std::string ButtonName() const;
        virtual DisplayStyles DisplayStyle() const { return DisplayStyles::None; }
        virtual std::string GetEmptyNameFallback() const { return {}; }

        DESCRIBE(Variation, void, (name), (ButtonName, DisplayStyle))

    protected:
        static std::string NameOf(const EngineObject* thing) { return thing ? thing->Name() : "null"; }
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

    virtual std::vector<const Variation*> Variations() const = 0;

protected:
    virtual void Apply(int index) = 0;

    DESCRIBE(Variator, Component, (ignoreRandomAll, applyOn, destroyOnAwake),
        (RandomVariation, (void(int))ApplyVariationAt, (void(float))ApplyVariationAt, RandomAllVariators))
};
DESCRIBE_ENUM(Variator::ApplyTiming, None, Created, Enabling)
DESCRIBE_ENUM(Variator::Variation::DisplayStyles, None, Enabled, Disabled)

/// Toolbox: Base of a kind, which only says what one of its variations does.
template<class Kind>
class VariatorOf : public Variator
{
public:
    std::vector<Kind> variations;

    std::vector<const Variator::Variation*> Variations() const override
    {
        std::vector<const Variator::Variation*> all;
        for (const Kind& variation : variations)
            all.push_back(&variation);
        return all;
    }

protected:
    virtual void Apply(const Kind& variation) = 0;

private:
    /// Several of a kind on one object share what the first one changes.
    void Apply(int index) override { Get<VariatorOf>()->Apply(variations[index]); }

    DESCRIBE(VariatorOf, Variator, (variations))
};

}
