/*
 * Changes the player's energy within its limits and raises the exhausted flags once it has run
 * out.
 */
#include "game/player/PlayerEnergy.h"

namespace game {

void PlayerEnergy::ChangeEnergyBy(float amount, bool ignoreInvincible)
{
    if (!energy)
        return;
    const bool isProtected = player && player->IsInvincible() && !ignoreInvincible;
    if (amount > 0 ? !energy->ValueReachedMax() : !energy->ValueReachedMin() && !isProtected)
        energy->Add(amount);
}

void PlayerEnergy::RecoverFromExhausted()
{
    BoolBehaviour::Set(isDeeplyExhausted, false);
    BoolBehaviour::Set(isExhausted, false);
}

void PlayerEnergy::OnFrame()
{
    // An exhausted player is left alone until RecoverFromExhausted; if his energy is still 0 by
    // then, the next frame exhausts him again.
    if (!energy || IsExhausted() || energy->Value() > 0)
        return;
    BoolBehaviour::Set(isExhausted, true);
    if (energy->Value() < 0)
        BoolBehaviour::Set(isDeeplyExhausted, true);
}

}
