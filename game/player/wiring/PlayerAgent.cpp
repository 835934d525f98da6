/*
 * Forwards simple commands from scenes to the player and his parts. Each command finds the player
 * through TargetPlayer, fetches the part it needs with Part, and passes both the method and its
 * arguments to Call, which skips a missing target. Nothing about the player is cached, so each
 * command acts on whoever is the target at that moment. Changes of sleepiness and scores are sent
 * as differences, and the parts apply their own limits to them.
 */
#include "game/player/PlayerFinder.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"

namespace game {

/// Lets scenes do things to the player. What he lacks the part for does nothing.
class PlayerAgent : public Component
{
    using Number = const Ref<NumberBehaviour>&;
    using ScoreType = PlayerScore::ScoreType;

public:
    PlayerSleeper::SleepnessChangeReasons sleepnessReason = PlayerSleeper::SleepnessChangeReasons::Chemical;
    // Mutable since const getters search through it.
    mutable PlayerFinder playerFinder;
    Ref<Player> targetPlayer;

    // An explicitly set player wins; without one, the finder searches on every call.
    Player* TargetPlayer() const { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    void TargetPlayer(Player* value) { targetPlayer = value; }

    // Like the other flags here, this reads false when there is no player.
    bool IsInvincible() const { return TargetPlayer() && TargetPlayer()->IsInvincible(); }
    void IsInvincible(bool value) { Call(TargetPlayer(), &Player::IsInvincible, value); }
    bool IsVisible() const { return TargetPlayer() && TargetPlayer()->IsVisible(); }
    void IsVisible(bool value) { Call(TargetPlayer(), &Player::IsVisible, value); }
    bool IsPhysical() const { return TargetPlayer() && TargetPlayer()->IsPhysical(); }
    void IsPhysical(bool value) { Call(TargetPlayer(), &Player::IsPhysical, value); }
    bool Controllable() const { return TargetPlayer() && TargetPlayer()->Controllable(); }
    void Controllable(bool value) { Call(TargetPlayer(), &Player::Controllable, value); }
    bool MuteVoice() const { return TargetPlayer() && TargetPlayer()->MuteVoice(); }
    void MuteVoice(bool value) { Call(TargetPlayer(), &Player::MuteVoice, value); }
    void InvincibleForTime(float seconds) { Call(TargetPlayer(), &Player::InvincibleForTime, seconds); }
    void RefreshingForTime(float seconds) { Call(TargetPlayer(), &Player::RefreshingForTime, seconds); }
    void Kill() { Call(TargetPlayer(), &Player::Kill); }

    // Only ever raises: at 1.5, a minimum of 3 asks for 1.5 more. At 4 it asks for 0, which still
    // raises the sleeper's SleepnessChangeApplied.
    void SetSleepnessMinTo(int sleepness)
    {
        SetSleepnessTo(std::max(Sleepness(), static_cast<float>(sleepness)));
    }
    // Sends the difference through ChangeSleepness, so scale, refusal and clamp all apply. Going
    // from 1 to 3 asks for 2 more, but with clampChangeAmountByInt on, one call ends at 2.
    void SetSleepnessTo(float sleepness) { ChangePlayerSleeper(sleepness - Sleepness()); }
    void ChangePlayerSleeper(float delta)
    {
        // The agent's own object is given as the source. The default reason, Chemical, isn't among
        // the default reasons of PlayerSleepnessChangeAppliedEventTrigger, so that one has to list
        // it to react.
        Call(Part(&Player::Sleeper), &PlayerSleeper::ChangeSleepness, delta, sleepnessReason, object);
    }
    void ChangePlayerSleeper(int delta) { ChangePlayerSleeper(static_cast<float>(delta)); }
    void Faint() { Call(Part(&Player::Fainter), &PlayerFainter::Faint); }

    void RechargeDash() { Call(Part(&Player::DashAction), &PlayerActionDash::RechargeDash); }
    void RechargeDash(float chargeEnergy)
    {
        Call(Part(&Player::DashAction), &PlayerActionDash::RechargeDash, chargeEnergy);
    }
    void RechargeEnergy() { Call(Part(&Player::Energy), &PlayerEnergy::RechargeEnergy); }
    void ChangeEnergyBy(float amount)
    {
        Call(Part(&Player::Energy), &PlayerEnergy::ChangeEnergyBy, amount, false);
    }
    void Tired() { ChangeEnergyBy(-1000); }

    // Adds one Happy point; no speed is set here.
    void BoostSpeed() { ChangeScoreHappy(1); }
    // A negative amount stops at 0 points. It doesn't pass through DamageScoreBy, so nothing is
    // spawned to be gathered again.
    void ChangeScoreHappy(int amount) { ChangeScore(ScoreType::Happy, amount); }
    void ChangeScoreHappy(Number amount) { ChangeScoreHappy(Whole(amount)); }
    // Wealth is the Prop score of PlayerScore.
    void ChangeScoreWealth(int amount) { ChangeScore(ScoreType::Prop, amount); }
    void ChangeScoreWealth(Number amount) { ChangeScoreWealth(Whole(amount)); }
    void ChangeScoreCreativity(int amount) { ChangeScore(ScoreType::Creativity, amount); }
    void ChangeScoreCreativity(Number amount) { ChangeScoreCreativity(Whole(amount)); }

    void DropAll() { Call(Part(&Player::ObjectsPicker), &PlayerObjectsPicker::DropAll); }
    void DetachAll() { DropAll(); }

    void TeleportTo(Transform* headTopWaypoint)
    {
        Call(Part(&Player::Teleporter), &PlayerTeleporter::TeleportTo, headTopWaypoint);
    }
    void TeleportToSpawnWaypoint()
    {
        Call(Part(&Player::Teleporter), &PlayerTeleporter::TeleportToSpawnWaypoint);
    }
    void TeleportToLastPlayerWaypoint()
    {
        Call(Part(&Player::Teleporter), &PlayerTeleporter::TeleportToLastPlayerWaypoint);
    }
    // Goes to the last player waypoint, unlike TeleportToSpawnWaypoint.
    void TeleportToSpawnPoint() { TeleportToLastPlayerWaypoint(); }
    void TeleportToIfInvisible(Transform* headTopWaypoint)
    {
        // Without a player IsVisible is false as well, but then TeleportTo finds no teleporter and
        // does nothing.
        if (!IsVisible())
            TeleportTo(headTopWaypoint);
    }
    void TeleportToSpawnWaypointIfInvisible()
    {
        if (!IsVisible())
            TeleportToSpawnWaypoint();
    }
    void TeleportToLastPlayerWaypointIfInvisible()
    {
        if (!IsVisible())
            TeleportToLastPlayerWaypoint();
    }

private:
    // Gives null both when there is no player and when he lacks the part, so Call needs just one
    // check.
    template<class T>
    T* Part(T* (Player::*part)() const) const
    {
        return TargetPlayer() ? (TargetPlayer()->*part)() : nullptr;
    }
    // The identity wrapper keeps the method out of type deduction: the target and the arguments
    // alone fix its signature, which is how the right overload of names such as RechargeDash or
    // IsVisible is picked. The arguments must therefore have exactly the parameter types, an int
    // won't do for a float, and the method must return void.
    template<class T, class... Arguments>
    static void Call(
        T* target, std::type_identity_t<void (T::*)(Arguments...)> operation, Arguments... arguments)
    {
        if (target)
            (target->*operation)(arguments...);
    }
    // Cuts towards zero, so 2.9 gives 2 and -2.9 gives -2. With no number it falls back to 0.
    static int Whole(Number number) { return TruncateToInt(NumberBehaviour::Get(number, 0)); }
    float Sleepness() const { return Part(&Player::Sleeper) ? Part(&Player::Sleeper)->Sleepness() : 0; }
    void ChangeScore(ScoreType type, int amount)
    {
        Call(Part(&Player::Score), &PlayerScore::ChangeScoreByType, type, amount);
    }

    // The casts choose among overloads; of the getter and setter pairs only the setters are
    // listed.
    DESCRIBE(PlayerAgent, Component, (sleepnessReason, playerFinder, targetPlayer),
        ((void(Player*))TargetPlayer, (void(bool))IsInvincible, (void(bool))IsVisible, (void(bool))IsPhysical,
            (void(bool))Controllable, (void(bool))MuteVoice, InvincibleForTime, RefreshingForTime, Kill,
            SetSleepnessMinTo, SetSleepnessTo, (void(float))ChangePlayerSleeper,
            (void(int))ChangePlayerSleeper, Faint, (void())RechargeDash, (void(float))RechargeDash,
            RechargeEnergy, ChangeEnergyBy, Tired, BoostSpeed, (void(int))ChangeScoreHappy,
            (void(Number))ChangeScoreHappy, (void(int))ChangeScoreWealth, (void(Number))ChangeScoreWealth,
            (void(int))ChangeScoreCreativity, (void(Number))ChangeScoreCreativity, DropAll, DetachAll,
            TeleportTo, TeleportToSpawnWaypoint, TeleportToLastPlayerWaypoint, TeleportToSpawnPoint,
            TeleportToIfInvisible, TeleportToSpawnWaypointIfInvisible,
            TeleportToLastPlayerWaypointIfInvisible))
};

}
