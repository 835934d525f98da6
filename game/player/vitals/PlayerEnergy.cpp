/*
 * Keeps the player's energy from frame to frame and settles when he is exhausted and when he
 * wakes. Movement, rest, score and damage all change the energy through ChangeEnergyBy, which
 * minds the limits and invincibility. A frame fits the maximum, charges for movement, credits rest
 * and only then looks for exhaustion. Exhaustion stays on even when energy returns, so a second
 * component watches the player's input and ends it.
 */
#include "game/player/vitals/PlayerEnergy.h"
#include "framework/input/Vinput.h"
#include "game/entities/life/LifeDamager.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/input/PlayerInputDriveCar.h"

namespace game {

float PlayerEnergy::CurrentIdleChargeDelay() const
{
    return energy && energy->ValueReachedMin() ? exhaustedIdleChargeDelay : idleChargeDelay;
}

// A loss needs energy above its minimum and a player who isn't protected. A gain needs only room
// below the maximum, so invincibility doesn't hold it back.
void PlayerEnergy::ChangeEnergyBy(float amount, bool ignoreInvincible)
{
    if (!energy)
        return;
    const bool isProtected = player && player->IsInvincible() && !ignoreInvincible;
    if (amount > 0 ? !energy->ValueReachedMax() : !energy->ValueReachedMin() && !isProtected)
        energy->Add(amount);
}

// Clears both flags whatever the energy is. At 0 or below, the next UpdateIsExhausted would set
// them again, so a caller should first make sure that some energy is there.
void PlayerEnergy::RecoverFromExhausted()
{
    BoolBehaviour::Set(isDeeplyExhausted, false);
    BoolBehaviour::Set(isExhausted, false);
}

// How deep he sinks is settled once, on becoming exhausted: landing on exactly 0 is a nap,
// dropping from 0.1 to -0.2 is deep. The early return keeps later losses from changing that.
void PlayerEnergy::UpdateIsExhausted()
{
    if (!energy || IsExhausted() || energy->Value() > 0)
        return;
    BoolBehaviour::Set(isExhausted, true);
    if (energy->Value() < 0)
        BoolBehaviour::Set(isDeeplyExhausted, true);
}

// One list of events serves both adding and removing, so that the two stay matched. It reads
// `player`, which OnEnable therefore looks up first.
template<class Change>
void PlayerEnergy::Listen(const Change& change)
{
    if (energy)
        change(energy->ValueAsFloatChanged, &PlayerEnergy::OnEnergyChanged);
    if (player && player->Score())
        change(player->Score()->ScoreChanged, &PlayerEnergy::OnScoreChanged);
    for (const Ref<LifeDamager>& damager : energyChargeLifeDamagers)
        if (damager)
            change(damager->DamageApplied, &PlayerEnergy::OnDamageApplied);
}

void PlayerEnergy::OnCreate()
{
    // Taken before any scaling. Scaling the current maximum instead would compound from frame to
    // frame.
    if (energy)
        defaultMaxEnergy = energy->MaxValue();
}

void PlayerEnergy::OnEnable()
{
    player = GetAbove<Player>();
    Listen([this](auto& event, auto handler) { event.Add(this, handler); });
}

void PlayerEnergy::OnDisable()
{
    Listen([this](auto& event, auto handler) { event.Remove(this, handler); });
}

void PlayerEnergy::OnFrame()
{
    if (!energy)
        return;
    ScaleMaximum();
    PayForMoving();
    Rest(RestFactor());
    UpdateIsExhausted();
}

void PlayerEnergy::ScaleMaximum()
{
    const float maximum = energyScale.Value() * defaultMaxEnergy;
    if (maximum == energy->MaxValue())
        return;
    // Keeps the filled share, not the amount: with a minimum of 0 and a scale of 1.5, 1 of 2
    // becomes 1.5 of 3.
    const float progress = energy->Progress();
    energy->MaxValue(maximum);
    energy->Progress(progress);
}

void PlayerEnergy::PayForMoving()
{
    const StickyWalker* walker = player ? player->Walker() : nullptr;
    if (!walker)
        return;
    // A dash costs by how hard he turns, other movement by how hard he goes sideways, to either
    // side alike. Strength 0.5 at the default 0.05 costs 0.025 points a second.
    const float cost = player->IsDashing() ? std::abs(walker->TurnStrength()) * dashTurningPps
                                           : std::abs(walker->SidewardStrength()) * rollEnergyPps;
    if (cost != 0)
        ChangeEnergyBy(-cost * Time::Delta());
}

bool PlayerEnergy::HasCancelInput() const
{
    const int id = player ? player->Id() : 0;
    return std::ranges::any_of(cancelRechargeInputAxises,
               [id](const auto& name) { return Vinput::GetAxis(id, name) != 0; }) ||
        std::ranges::any_of(
            cancelRechargeInputButtons, [id](const auto& name) { return Vinput::GetButton(id, name); });
}

// The share of the full idle charge that he earns right now. Under NoEnergyLost he may move, so
// long as no loss is more recent than energyLostDelayToIdle, and cancelling input matters only
// while he is exhausted. Under the other type such input always ends the rest.
float PlayerEnergy::RestFactor() const
{
    if (idleType == IdleType::NoEnergyLost) {
        const bool hasJustLost = Time::Now() - lastEnergyLostTime < energyLostDelayToIdle;
        return hasJustLost || (IsExhausted() && HasCancelInput()) ? 0 : 1;
    }
    if (!player || HasCancelInput())
        return 0;
    if (player->IsIdle())
        return 1;
    const bool turns = player->Walker() && player->Walker()->TurnStrength() != 0;
    return player->IsDashing() && !turns ? std::max(noTurningDashChargeScale, 0.0f) : 0;
}

void PlayerEnergy::Rest(float factor)
{
    const bool rests = !energy->ValueReachedMax() && idleChargeMaxPps > 0 && factor > 0;
    // Only the change from not resting to resting sets the start, so a single frame without rest
    // makes him wait out the delay again.
    if (!std::exchange(isResting, rests) && rests)
        lastIdleChargeStartTime = Time::Now();
    // Negative during the delay, which the clamp turns into strength 0. With a delay of 1 and a
    // fade-in of 2, strength is 0.5 two seconds into the rest and 1 after three. The delay is
    // asked for each frame, so once energy leaves its minimum the shorter one applies and strength
    // can jump.
    const float charging = Time::Now() - lastIdleChargeStartTime - CurrentIdleChargeDelay();
    const float strength = rests && idleChargeFadeInTime != 0 ? Clamp01(charging / idleChargeFadeInTime) : 0;
    // On from the first frame of rest, even while the delay still holds strength at 0.
    BoolBehaviour::Set(isIdleCharging, rests);
    FloatBehaviour::Set(idleChargeStrength, strength);
    if (strength > 0 && (energyChargeWhenFainted || !player || !player->IsFainted()))
        ChangeEnergyBy(factor * strength * idleChargeMaxPps * Time::Delta());
}

void PlayerEnergy::OnEnergyChanged(NumberBehaviour*, float amount)
{
    // RestFactor measures from this time under NoEnergyLost.
    if (amount < 0)
        lastEnergyLostTime = Time::Now();
}

// Only gains in score count: 3 points of either type bring 0.6 energy at the defaults, and losing
// score costs none.
void PlayerEnergy::OnScoreChanged(PlayerScore*, PlayerScore::ScoreType type, int change)
{
    if (change > 0 && type == PlayerScore::ScoreType::Prop)
        ChangeEnergyBy(energyChargePerWealth * static_cast<float>(change));
    else if (change > 0 && type == PlayerScore::ScoreType::Happy)
        ChangeEnergyBy(energyChargePerHappy * static_cast<float>(change));
}

void PlayerEnergy::OnDamageApplied(LifeDamager*, Life*, float amount, bool success)
{
    if (success && amount > 0)
        ChangeEnergyBy(energyChargePerLifeDamage * amount);
}

/// Wakes the exhausted man when the player stirs him, once he has some energy again.
class PlayerEnergyExhaustedRecover : public Component
{
public:
    std::vector<std::string> disableRecoverButtonNames{"Sleep"};
    std::vector<std::string> recoverButtonNames{"Dash"}, recoverAxisNames{"Horizontal"};
    Ref<PlayerInputDriveCar> driver; ///< That he is sent somewhere wakes him too.

    bool IsRecoverEnabled() const { return isRecoverEnabled; }
    void IsRecoverEnabled(bool value)
    {
        // Notes the time only when recovery goes from disabled to enabled, since setting it every
        // frame would make held input look stale.
        if (!std::exchange(isRecoverEnabled, value) && value)
            recoverEnabledTime = Time::Now();
    }

    void OnFrame() override
    {
        const Player* player = playerGetter.GetComponentInParent(this);
        PlayerEnergy* energy = energyGetter.GetComponent(this);
        if (!player || !energy || !energy->energy)
            return;
        const int id = player->Id();
        const auto isHeld = [id](const std::string& name) { return Vinput::GetButton(id, name); };
        const auto isPushed = [id](const std::string& name) { return Vinput::GetAxis(id, name) != 0; };
        IsRecoverEnabled(std::ranges::none_of(disableRecoverButtonNames, isHeld));
        const bool hasInput = std::ranges::any_of(recoverButtonNames, isHeld) ||
            std::ranges::any_of(recoverAxisNames, isPushed);
        // Moves on each frame without input and stands still while input is held, so it marks when
        // the present input began.
        if (!hasInput)
            lastHasNoRecoverInputTime = Time::Now();
        // What was held while he nodded off doesn't wake him.
        const bool isFresh = recoverEnabledTime <= lastHasNoRecoverInputTime;
        const bool isStirred = (hasInput && isFresh) || (driver && driver->IsSent());
        // Waiting for energy above 0 keeps him from being marked exhausted again straight away.
        // Being sent somewhere skips the test for fresh input, but not this one or the disabling
        // buttons.
        if (isStirred && isRecoverEnabled && energy->IsExhausted() && energy->energy->Value() > 0)
            energy->RecoverFromExhausted();
    }

private:
    ComponentGetter<Player> playerGetter;
    ComponentGetter<PlayerEnergy> energyGetter;
    bool isRecoverEnabled = true;
    float recoverEnabledTime = -1, lastHasNoRecoverInputTime = 0;

    DESCRIBE(PlayerEnergyExhaustedRecover, Component,
        (disableRecoverButtonNames, recoverButtonNames, recoverAxisNames, driver),
        ((void(bool))IsRecoverEnabled))
};

}
