#pragma once
#include "game/locomotion/ground/GroundDetector.h"
#include "game/player/actions/PlayerActionDash.h"

namespace game {

/// Charges the dash while its button is held and lets it go with the button, unless something speaks against
/// it. After a short tap it charges on until it is worth it.
class PlayerActionDashInput : public Component
{
public:
    /// Another move that gets in the way of the dash.
    struct ActionResponse
    {
        Ref<PlayerAction> action;
        bool cancelOnCharge = false;
        bool cancelOnDoing = true;

        bool Cancels() const
        {
            return action &&
                ((cancelOnCharge && action->IsCharging()) || (cancelOnDoing && action->IsDoingAction()));
        }

        DESCRIBE(ActionResponse, void, (action, cancelOnCharge, cancelOnDoing))
    };

    Ref<PlayerActionDash> dash;
    std::string buttonName = "Dash";
    float minChargeInputTime = 0.3f;
    std::string cancelAxisInputName = "Horizontal";
    Ref<GroundDetector> cancelByGrounDetector;
    float groundStrengthToCancel = 0.8f; ///< A weaker hold doesn't do for a dash.
    bool cancelChargeBySideward = true;
    bool cancelChargeByEnergyExhausted = false;
    std::vector<ActionResponse> actionResponses;
    bool stopActionBySideward = true;

    float MinChargeInputTimeScaled() const
    {
        return minChargeInputTime * (dash ? dash->chargeTimeScale.Value() : 1);
    }

    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    bool ShouldCancel(float sideward) const;
    bool ShouldCancelAndStop() const;
    void Charge();

    Ref<Player> player;
    bool isFromBefore = false; ///< The button came down for something else, before he could be steered.

    DESCRIBE(PlayerActionDashInput, Component,
        (dash, buttonName, minChargeInputTime, cancelAxisInputName, cancelByGrounDetector,
            groundStrengthToCancel, cancelChargeBySideward, cancelChargeByEnergyExhausted, actionResponses,
            stopActionBySideward),
        (MinChargeInputTimeScaled))
};

}
