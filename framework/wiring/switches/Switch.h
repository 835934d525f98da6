#pragma once
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/switches/SwitchCondition.h"

namespace framework {

using SwitchConditions = std::vector<Ref<SwitchCondition>>;

/// Switches things on and off by conditions: those beside it on its object, unless a list says others.
class Switch : public Component
{
public:
    enum class LogicType
    {
        Or,
        And
    };
    enum class SwitchResult
    {
        None = -1,
        Fail,
        Met
    };
    enum class InitialSwitchTiming
    {
        Created,
        Start
    };

    /// What is switched on and off together.
    struct ControlTargets
    {
        std::vector<Ref<SceneObject>> sceneObjects;
        std::vector<Ref<Component>> behaviours;
        std::vector<Ref<TransitionManager>> transitions;
        BoundEvent<> triggerEvent; ///< Only when they are switched on.

        void UpdateControl(bool isOn) const;
        /// What it holds by name, a line for each kind of thing.
        std::string Description() const;

        DESCRIBE(ControlTargets, void, (sceneObjects, behaviours, transitions, triggerEvent), (Description))
    };

    LogicType logic = LogicType::And;
    /// In an editor, instead of what the conditions say.
    SwitchResult editorForceResult = SwitchResult::None;
    InitialSwitchTiming initialSwitchOn = InitialSwitchTiming::Created;
    ControlTargets onWhenMetCondition;
    ControlTargets onWhenFailCondition;
    bool getConditionsOnAwake = true;
    SwitchConditions conditions; ///< Counts when `getConditionsOnAwake` is off.

    /// No conditions are always met. All are asked, whatever the first ones say.
    static bool GetHasMetConditions(const SwitchConditions& conditions, LogicType logic);
    static SwitchConditions ConditionsOn(const SceneObject& object);

    bool HasMetCondition() const;
    const SwitchConditions& Conditions() const;

    void SwitchTargetsOnCondition() { SwitchTargetsOnCondition(HasMetCondition()); }
    void SwitchTargetsOnCondition(bool hasMetCondition);
    void SwitchTargetsOnMetCondition() { SwitchTargetsOnCondition(true); }
    void SwitchTargetsOnFailCondition() { SwitchTargetsOnCondition(false); }

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void OnConditionChanged(SwitchCondition* = nullptr);

    mutable std::optional<SwitchConditions> conditionsGetOnAwake;
    SwitchResult lastSwitchResult = SwitchResult::None;
    bool initialSwitchOnStartDone = false;

    DESCRIBE(Switch, Component,
        (logic, editorForceResult, initialSwitchOn, onWhenMetCondition, onWhenFailCondition,
            getConditionsOnAwake, conditions),
        (HasMetCondition, (void())SwitchTargetsOnCondition, (void(bool))SwitchTargetsOnCondition,
            SwitchTargetsOnMetCondition, SwitchTargetsOnFailCondition))
};
DESCRIBE_ENUM(Switch::LogicType, Or, And)
DESCRIBE_ENUM(Switch::SwitchResult, None, Fail, Met)
DESCRIBE_ENUM(Switch::InitialSwitchTiming, Created, Start)

}
