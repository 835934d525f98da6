#pragma once
#include "framework/Framework.h"

namespace framework {

/// Answers one question of yes or no, and says when the answer may have changed.
class SwitchCondition : public Component
{
public:
    Event<SwitchCondition*> ConditionChanged;

    virtual bool HasMetCondition() const = 0;
    /// For designers, in one line.
    virtual std::string ConditionDescription() const { return Type().name; }

protected:
    void OnConditionChanged() { ConditionChanged.Raise(this); }

    DESCRIBE(SwitchCondition, Component, (), (HasMetCondition, ConditionDescription))
};

}
