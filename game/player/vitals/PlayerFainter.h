#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/player/vitals/PlayerSleeper.h"

namespace game {

class Player;
class PlayerAction;

/// Knocks the man silly when he strains for too long or gets hurt, and lets the player shake him awake again.
class PlayerFainter : public Component
{
public:
    using BasicEventHandler = Event<PlayerFainter*>;
    using Reasons = PlayerSleeper::SleepnessChangeReasons;

    Ref<IntBehaviour> faintPoints; ///< At their maximum he has fainted.
    bool stopFaintChargeOnRefreshing = true;
    std::vector<Ref<PlayerAction>> faintChargeActions;
    // Points per second.
    float actionChargeFaintPps = 1;
    float sideWalkFaintPps = 1;
    float faintRecoverPps = 2;
    bool canRecoverFromFaint = true;
    Ref<FloatBehaviour> delayRecoverTimer; ///< Input counts once it is full.
    std::vector<std::string> recoverButtonNames{"Dash"}, recoverAxisNames{"Horizontal"};
    Ref<FloatBehaviour> recoverInputTimes; ///< He comes round once it is full.
    float recoverPps = 0;                  ///< By so much it fills by itself.
    BoundEvent<> onRecover;

    BasicEventHandler FaintStarted, FaintRecoverReady, FaintEnded;

    bool IsFainted() const { return faintPoints && faintPoints->ValueReachedMax(); }
    /// What knocked him out; `Inside` where he strained himself.
    Reasons Reason() const { return reason; }
    void Faint();
    void RecoverFromFaint();
    bool CanRecoverFromFaint() const { return canRecoverFromFaint; }
    void CanRecoverFromFaint(bool value) { canRecoverFromFaint = value; }
    /// Counts for this frame only.
    float ExternalFaintPps() const { return externalFaintPps; }
    void ExternalFaintPps(float value) { externalFaintPps = value; }

    void OnAuthored() override;
    void OnEnable() override;
    void OnAfterFrame() override;
    void OnDisable() override;

private:
    float CurrentFaintPps() const;
    void GatherPoints();
    void WaitForRecovery();
    void OnSleepnessAsIntChanged(PlayerSleeper*, const PlayerSleeper::SleepnessChangeEventData& data);
    void OnFaintPointsChanged(IntBehaviour*, int);

    Ref<Player> player;
    Reasons reason = Reasons::Inside;
    float faintPointProgress = 0, externalFaintPps = 0;
    bool hasRecoverAxisInputLastFrame = false;

    DESCRIBE(PlayerFainter, Component,
        (faintPoints, stopFaintChargeOnRefreshing, faintChargeActions, actionChargeFaintPps, sideWalkFaintPps,
            faintRecoverPps, canRecoverFromFaint, delayRecoverTimer, recoverButtonNames, recoverAxisNames,
            recoverInputTimes, recoverPps, onRecover),
        (Faint, RecoverFromFaint, IsFainted, Reason, (void(bool))CanRecoverFromFaint,
            (void(float))ExternalFaintPps))
};

}
