#pragma once
#include "game/player/actions/PlayerAction.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

class LifeDamageTrigger;

/// The man's sneeze: a moment after it is let go, a burst of bullets crawls away from him.
class PlayerActionShock : public PlayerAction
{
public:
    float duration = 0.2f; ///< Until the burst.
    Ref<TemplateSpawner> bulletSpawner;
    Curve bulletsByStrength{{0.2f, 6}, {1, 16}};
    bool bulletsDamageLifeMutiTimes = false; ///< Else one burst hurts each life once.
    Ref<LifeDamageTrigger> downDamageTrigger;
    Curve downDamageByStrength{{0.2f, 1}, {1, 4}};

    float Progress() const override { return duration > 0 ? timeElapsed / duration : 1; }
    bool InverseChargeProgress() const override { return true; }

protected:
    Routine DoAction() override;

private:
    void SpawnBullets();

    float timeElapsed = 0;

    DESCRIBE(PlayerActionShock, PlayerAction,
        (duration, bulletSpawner, bulletsByStrength, bulletsDamageLifeMutiTimes, downDamageTrigger,
            downDamageByStrength))
};

}
