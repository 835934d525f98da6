#pragma once
#include "framework/wiring/states/Fsm.h"

namespace framework {

class GoFsmController;

/// A state of a `GoFsmController`. Its object, with all that lies below it, is active while the state is the
/// current one.
class GoFsmState : public Component, public IFsmState<GoFsmController, int>
{
public:
    Event<GoFsmState*> Began, Ended;

    int StateId() const override { return static_cast<int>(Id()); }
    /// Until a controller has taken it on: the nearest one above.
    GoFsmController* Owner() const override;
    void Owner(GoFsmController* value) override;
    bool IsCurrent() const;
    void Goto();

    virtual void Initialize();
    void BeginState(int previousState) override;
    void EndState(int newState) override;

protected:
    void OnBegan() { Began.Raise(this); }
    void OnEnded() { Ended.Raise(this); }

private:
    mutable Ref<GoFsmController> owner;

    DESCRIBE(GoFsmState, Component, (), (IsCurrent, Goto, (void(GoFsmController*))Owner))
};

}
