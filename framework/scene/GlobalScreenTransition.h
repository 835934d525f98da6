#pragma once
#include "framework/motion/transitions/ValueTransitionManager.h"

namespace framework {

/// A colour over the whole screen.
class ColorScreenTransition : public ValueTransitionManager
{
public:
    engine::Color color{0, 0, 0, 1};

    void OnGui() override;

protected:
    void OnProgressValueUpdated(float) override {}

    DESCRIBE(ColorScreenTransition, ValueTransitionManager, (color))
};

/// The one cover of the whole screen: in, it hides everything; out, nothing. It outlives scenes and doesn't
/// care about pauses. What one sees of it is a child: the transition that a scene offers under the tag
/// "GlobalScreenTransition", or else a plain colour.
class GlobalScreenTransition : public ValueTransitionManager
{
public:
    /// Made when it is first needed.
    static GlobalScreenTransition& Instance();
    /// Takes back what somebody changed for one transition.
    static void RestoreDefaultTransitionProperties();

    void SetChildColorScreenTransitionColor(Color color);

    void OnCreate() override;

protected:
    void OnProgressValueUpdated(float) override {}

private:
    struct TransitionProperties
    {
        float delayIn = 0, durationIn = 0.5f;
        float delayOut = 0.1f, durationOut = 0.5f;
        EaseType easeIn = EaseType::easeOutSine, easeOut = EaseType::easeInSine;

        static TransitionProperties Of(const ValueTransitionManager& transition);
        void SetTo(ValueTransitionManager& transition) const;
    };

    void FindChild();
    void HandleTransitionInTriggered(TransitionManager*, bool instant, StateTypes);
    void HandleTransitionOutTriggered(TransitionManager*, bool instant, StateTypes);

    static Ref<GlobalScreenTransition> instance;
    Ref<ValueTransitionManager> childTransition;
    TransitionProperties defaultTransitionProperties;

    DESCRIBE(GlobalScreenTransition, ValueTransitionManager, (), (SetChildColorScreenTransitionColor))
};

}
