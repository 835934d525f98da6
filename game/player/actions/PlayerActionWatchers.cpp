// What scenes put beside the player's actions.
#include "framework/values/NumberSync.h"
#include "game/player/Player.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/actions/PlayerActionLocator.h"
#include "game/player/vitals/PlayerEnergy.h"

namespace game {

/// Toolbox: An action that does nothing but take its time.
class PlayerActionEmpty : public PlayerAction
{
public:
    float duration = 1;

    // Watchers of the progress see no movement, however long the action lasts.
    float Progress() const override { return 0; }

protected:
    Routine DoAction() override
    {
        // Time is added after the wait, so each frame counts with its own length. A duration of 0
        // ends without waiting at all.
        for (float elapsed = 0; elapsed < duration; elapsed += Time::Delta())
            co_await NextFrame();
        OnActionEnded();
    }

private:
    DESCRIBE(PlayerActionEmpty, PlayerAction, (duration))
};

/// Makes the action beside it cost energy. Who has none left can't charge any further.
class PlayerActionEnergy : public Component
{
public:
    // Per second.
    float chargeActionEnergyPps = 0.03f;
    float chargeMaxEnergyPpsScale = 1; ///< Holding a full charge may cost more.
    float doActionEnergyPps = 0.01f;
    float minChargeProgressScale = 0.1f; ///< So much is always possible.
    bool isInstantAction = false;
    float energyWhenDoAction = 0.3f;

    void OnEnable() override
    {
        action = Get<PlayerAction>();
        if (!action)
            return;
        // The ceiling for the charge is handed over here and afterwards steered through
        // maxProgress->value alone.
        action->maxChargeProgressScale.AddNumber(maxProgress);
        // The price at the start comes on top of the cost per second, which OnFrame takes from
        // instant actions too.
        if (isInstantAction)
            action->Started.Add(this, &PlayerActionEnergy::OnActionStarted);
    }
    void OnDisable() override
    {
        if (action)
            action->Started.Remove(this, &PlayerActionEnergy::OnActionStarted);
    }
    void OnFrame() override
    {
        // Energy() also fills the field, which is why the code below and PayForCharge can use
        // energy without another check.
        if (!action || !Energy())
            return;
        // Charging is asked first, so a frame pays for the charge or for the action, not for both.
        // When neither runs, the ceiling goes back to 1 and the next charge starts unhindered.
        if (action->IsCharging())
            PayForCharge();
        else if (action->IsDoingAction())
            energy->Subtract(doActionEnergyPps * Time::Delta());
        else
            maxProgress->value = 1;
    }

private:
    // Looked up when first needed and tried again on later calls until the player and his energy
    // are there.
    FloatBehaviour* Energy()
    {
        if (!energy)
            if (const Player* player = action->MyPlayer(); player && player->Energy())
                energy = player->Energy()->energy;
        return energy;
    }
    void PayForCharge()
    {
        // At 0.03 per second a frame of 0.02 seconds costs 0.0006. With a scale of 2, holding a
        // full charge would cost 0.0012.
        const float scale = action->ChargeProgress() >= 1 ? chargeMaxEnergyPpsScale : 1;
        if (energy->Value() > 0)
            energy->Subtract(chargeActionEnergyPps * scale * Time::Delta());
        // Checked after paying, so the frame that uses up the last energy already sets the
        // ceiling. Run dry at a progress of 0.4, the charge is held at 0.4; run dry at 0.05, it
        // may still grow to 0.1.
        maxProgress->value =
            energy->Value() > 0 ? 1 : std::max(action->ChargeProgress(), minChargeProgressScale);
    }
    void OnActionStarted(PlayerAction*, float)
    {
        // The action may start before the first OnFrame, so the energy is looked up here as well.
        if (Energy())
            energy->Subtract(energyWhenDoAction);
    }

    Ref<PlayerAction> action;
    Ref<FloatBehaviour> energy;
    NumberStack::Number maxProgress = NumberStack::MakeNumber("Energy", 1);

    DESCRIBE(PlayerActionEnergy, Component,
        (chargeActionEnergyPps, chargeMaxEnergyPpsScale, doActionEnergyPps, minChargeProgressScale,
            isInstantAction, energyWhenDoAction))
};

/// Tells scenes what becomes of an action.
class PlayerActionEventTrigger : public PlayerActionLocator
{
public:
    BoundEvent<> onChargeStart, onChargeCancel, onChargeMax, onActionEnd;
    BoundEvent<float> onActionStart, onRecharge;

    // Adding and removing share the one list in Listen, so what is added here is also what
    // OnDisable takes away. A new event needs just one more line there.
    void OnEnable() override
    {
        Listen([](auto& event, auto... listener) { event.Add(listener...); });
    }
    void OnDisable() override
    {
        Listen([](auto& event, auto... listener) { event.Remove(listener...); });
    }

private:
    template<class Change>
    void Listen(const Change& change)
    {
        using Self = PlayerActionEventTrigger;
        // Without an action nothing is connected, and the search is not repeated until the
        // component is enabled or disabled again.
        PlayerAction* action = Action();
        if (!action)
            return;
        change(action->ChargeStarted, this, &Self::OnChargeStarted);
        change(action->ChargeCanceled, this, &Self::OnChargeCanceled);
        change(action->ChargeProgressUpdated, this, &Self::OnChargeProgressUpdated);
        // Recharged belongs to the dash; for other kinds of action the cast gives null and
        // onRecharge stays silent.
        if (auto* dash = dynamic_cast<PlayerActionDash*>(action))
            change(dash->Recharged, this, &Self::OnRecharged);
        change(action->Started, this, &Self::OnStarted);
        change(action->Ended, this, &Self::OnEnded);
    }
    void OnChargeStarted(PlayerAction*) { onChargeStart.Raise(); }
    void OnChargeCanceled(PlayerAction*) { onChargeCancel.Raise(); }
    // Nothing remembers that the maximum was reached: each update that reports 1 or more raises
    // onChargeMax again.
    void OnChargeProgressUpdated(PlayerAction*, float progress)
    {
        if (progress >= 1)
            onChargeMax.Raise();
    }
    void OnRecharged(PlayerActionDash*, float chargeEnergy) { onRecharge.Raise(chargeEnergy); }
    void OnStarted(PlayerAction*, float chargeProgress) { onActionStart.Raise(chargeProgress); }
    void OnEnded(PlayerAction*) { onActionEnd.Raise(); }

    DESCRIBE(PlayerActionEventTrigger, PlayerActionLocator,
        (onChargeStart, onChargeCancel, onChargeMax, onActionEnd, onActionStart, onRecharge))
};

/// A number of an action.
class PlayerActionNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberTypes
    {
        Progress = 0,
        ChargeProgress = 1,
        Strength = 2,
        IsCharging = 3
    };
    Ref<PlayerAction> action;
    PlayerActionTypes actionType = PlayerActionTypes::Dash;
    NumberTypes numberType = NumberTypes::Progress;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;

protected:
    float SyncValue() const override
    {
        // The search is kept in a mutable field because SyncValue is const. It is repeated on each
        // call until something is found, and an action set by hand goes before it.
        if (!action && !found)
            found = PlayerAction::FindAction(actionType, transform);
        const PlayerAction* of = action ? action : found;
        if (!of)
            return 0;
        switch (numberType) {
        case NumberTypes::Progress:
            return of->Progress();
        case NumberTypes::ChargeProgress:
            return of->ChargeProgress();
        case NumberTypes::Strength:
            return of->Strength();
        case NumberTypes::IsCharging:
            // Becomes 1 while charging and 0 otherwise.
            return of->IsCharging();
        }
        return 0;
    }

private:
    // Kept apart from action, so that a search result doesn't pass for a setting.
    mutable Ref<PlayerAction> found;

    DESCRIBE(PlayerActionNumberSync, NumberBehaviourSyncBase, (action, actionType, numberType))
};
DESCRIBE_ENUM(PlayerActionNumberSync::NumberTypes, Progress, ChargeProgress, Strength, IsCharging)

/// Toolbox: A number of the player's dash.
class PlayerActionDashNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        Speed = 0,
        Phase = 1,
        ChargeProgressWithoutInherit = 2,
        IsBraking = 3
    };
    NumberType numberType = NumberType::Speed;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // The range follows the chosen number: up to 99 for the speed, up to 4 for the phase and up to
    // 1 for the other two.
    float MaxValueAsFloat() const override
    {
        return numberType == NumberType::Speed ? 99 : numberType == NumberType::Phase ? 4 : 1;
    }

protected:
    float SyncValue() const override
    {
        // The cast is unchecked and relies on whatever is found under Dash being a
        // PlayerActionDash. The result is kept, so later calls skip the search.
        if (!dash)
            dash =
                static_cast<PlayerActionDash*>(PlayerAction::FindAction(PlayerActionTypes::Dash, transform));
        if (!dash)
            return 0;
        switch (numberType) {
        case NumberType::Speed:
            return dash->CurrentMoveSpeed();
        case NumberType::Phase:
            return dash->CurrentPhase();
        case NumberType::ChargeProgressWithoutInherit:
            return dash->ChargeProgressWithoutInherit();
        case NumberType::IsBraking:
            return BoolBehaviour::Get(dash->isBraking, false);
        }
        return 0;
    }

private:
    mutable Ref<PlayerActionDash> dash;

    DESCRIBE(PlayerActionDashNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(PlayerActionDashNumberSync::NumberType, Speed, Phase, ChargeProgressWithoutInherit, IsBraking)

}
