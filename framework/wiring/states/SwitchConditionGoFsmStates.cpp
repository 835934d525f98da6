/*
 * Tells whether a machine's current state is among listed states or has a listed name, or the
 * opposite when negated. `HasMetCondition` works this out afresh on each call; while enabled, the
 * component listens to `StateChange` and answers it with `OnConditionChanged`. Reading and
 * subscribing both go through `FiniteStateMachine`, so either may set the machine up and enter its
 * default state.
 */
#include "framework/wiring/states/GoFsmController.h"
#include "framework/wiring/switches/SwitchCondition.h"

namespace framework {

/// Whether a state machine is in one of some states, given one by one or by their names.
class SwitchConditionGoFsmStates : public SwitchCondition
{
public:
    bool negateResult = false;
    Ref<GoFsmController> fsmController;
    std::vector<Ref<GoFsmState>> states;
    std::vector<std::string> stateNames;

    GoFsmController* FsmController() const { return fsmController; }
    void FsmController(GoFsmController* value)
    {
        if (value == FsmController())
            return;
        // Needs the old controller still in the field, since that is where the subscription is.
        Unsubscribe();
        fsmController = value;
        if (Enabled())
            Subscribe();
        // Another controller can change the result without any `StateChange`.
        OnConditionChanged();
    }
    void SetFsmControllerByTransform(Transform* targetTransform)
    {
        if (targetTransform)
            FsmController(targetTransform->Get<GoFsmController>());
    }

    bool HasMetCondition() const override
    {
        // Decided before the negation: with no controller or nothing listed the result is false,
        // even when `negateResult` is set.
        if (!fsmController || (states.empty() && stateNames.empty()))
            return false;
        // The machine hands out the state interface; the cast gets back to the component, which
        // the list holds and which has a name. With no current state this is null and counts as
        // not listed.
        const auto* current =
            dynamic_cast<const GoFsmState*>(fsmController->FiniteStateMachine().CurrentState());
        const bool isListed = current &&
            (std::find(states.begin(), states.end(), current) != states.end() ||
                std::find(stateNames.begin(), stateNames.end(), current->Name()) != stateNames.end());
        // Works as an exclusive or: a listed state gives true, or false when negated; an unlisted
        // one gives false, or true when negated.
        return isListed != negateResult;
    }
    std::string ConditionDescription() const override
    {
        if (!fsmController)
            return "未指定FSM Controller，永远为false!";
        if (states.empty() && stateNames.empty())
            return Strings::Format("{0} 未指定任何状态，永远为false！", fsmController);
        std::vector<std::string> names;
        for (const Ref<GoFsmState>& state : states)
            names.push_back(state ? state->Name() : "");
        names.insert(names.end(), stateNames.begin(), stateNames.end());
        return Strings::Format("{0} {1}处于以下状态: {2}", fsmController, negateResult ? "【未】" : "",
            Strings::Join(names, ", "));
    }

    void OnAuthored() override
    {
        fsmController = GetBelow<GoFsmController>(true);
        if (!fsmController)
            fsmController = GetAbove<GoFsmController>();
    }
    void OnEnable() override
    {
        // State changes during the disabled time went unheard, so the condition reports once on
        // enabling.
        OnConditionChanged();
        // The `FsmController` setter may have subscribed already, and this keeps it to one
        // subscription.
        Unsubscribe();
        Subscribe();
    }
    void OnDisable() override { Unsubscribe(); }

private:
    void Subscribe()
    {
        // The machine raises `StateChange` after it has taken on the new state, so
        // `HasMetCondition` sees that one when called from the handler.
        if (fsmController)
            fsmController->FiniteStateMachine().StateChange.Add(
                this, &SwitchConditionGoFsmStates::OnStateChanged);
    }
    void Unsubscribe()
    {
        if (fsmController)
            fsmController->FiniteStateMachine().StateChange.Remove(
                this, &SwitchConditionGoFsmStates::OnStateChanged);
    }
    void OnStateChanged(int, int) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionGoFsmStates, SwitchCondition, (negateResult, fsmController, states, stateNames),
        ((void(GoFsmController*))FsmController, SetFsmControllerByTransform))
};

}
