/*
 * Exposes values of the player as numbers, with one component for amounts and flags and another
 * for counts. In both, a type setting picks the value, SyncValue reads it afresh from the player
 * found at that moment, and the limits depend on the same setting. A missing player or part yields
 * a fallback, not an error. A new type needs its enum entry, its case in the switch, suitable
 * limits, and its name in DESCRIBE_ENUM.
 */
#include "framework/values/NumberSync.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"

namespace game {

/// One of the player's amounts or flags as a number.
class PlayerNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberTypes
    {
        SidewardStrength = 0,
        DashSpeed = 1,
        FaintRecoverTimer = 2,
        IsInvincible = 3,
        Energy = 4,
        TurnStrength = 5,
        EnergyScale = 6,
        IsExhausted = 7,
        IsDeeplyExhausted = 8,
        FaintRecoverInputProgress = 10,
        IsHoldingStill = 11,
        IsRelaxed = 12,
        HasHandAction = 13,
        HasFootAction = 14,
        IsVisible = 15,
        Controllable = 16,
        IsAsleep = 17 ///< As is seen: left alone, he dozes off too.
    };
    using enum NumberTypes;

    NumberTypes numberType = SidewardStrength;
    mutable PlayerFinder playerFinder;

    Player* MyPlayer() const { return playerFinder.Find(transform); }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // The recovery timer and the energy take their maximum from the stored number, or 99 without
    // one. Dash speed has 999, and all other types have 1.
    float MaxValueAsFloat() const override
    {
        if (numberType == FaintRecoverTimer || numberType == Energy)
            return StoredNumber() ? StoredNumber()->MaxValue() : 99;
        return numberType == DashSpeed ? 999 : 1;
    }
    // Values with a direction run equally far below zero: -1 for the two strengths, -999 for dash
    // speed.
    float MinValueAsFloat() const override
    {
        return numberType == SidewardStrength || numberType == TurnStrength || numberType == DashSpeed
            ? -MaxValueAsFloat()
            : 0;
    }

protected:
    // Without a player everything reads 0 except EnergyScale, which reads 1 so that multiplying by
    // it changes nothing.
    float SyncValue() const override { return MyPlayer() ? ValueOf(*MyPlayer()) : numberType == EnergyScale; }

private:
    // Meant for Energy, FaintRecoverTimer and FaintRecoverInputProgress only. Any other type would
    // end up with recoverInputTimes, so check numberType before calling.
    const FloatBehaviour* StoredNumber() const
    {
        const Player* player = MyPlayer();
        if (numberType == Energy)
            return player && player->Energy() ? player->Energy()->energy.Get() : nullptr;
        if (!player || !player->Fainter())
            return nullptr;
        return numberType == FaintRecoverTimer ? player->Fainter()->delayRecoverTimer
                                               : player->Fainter()->recoverInputTimes;
    }
    // Flags turn into 1 or 0. A missing part gives 0, or 1 for the energy scale.
    float ValueOf(const Player& player) const
    {
        switch (numberType) {
        case SidewardStrength:
            return player.Walker() ? player.Walker()->SidewardStrength() : 0;
        case TurnStrength:
            return player.Walker() ? player.Walker()->TurnStrength() : 0;
        case DashSpeed:
            return player.DashAction() ? player.DashAction()->CurrentMoveSpeed() : 0;
        case FaintRecoverTimer:
        case Energy:
            return FloatBehaviour::Get(StoredNumber(), 0.0f);
        case FaintRecoverInputProgress:
            // The share of the needed inputs, not their number, which fits the maximum of 1.
            return StoredNumber() ? StoredNumber()->Progress() : 0;
        case EnergyScale:
            return player.Energy() ? player.Energy()->energyScale.Value() : 1;
        case IsInvincible:
            return player.IsInvincible();
        case IsExhausted:
            return player.IsExhausted();
        case IsDeeplyExhausted:
            return player.Energy() && player.Energy()->IsDeeplyExhausted();
        case IsHoldingStill:
            return player.IsHoldingStill();
        case IsRelaxed:
            return player.IsRelaxed();
        case HasHandAction:
            return player.ObjectsPicker() && player.ObjectsPicker()->HasAction();
        case HasFootAction:
            return player.FeetController() && player.FeetController()->HasAction();
        case IsVisible:
            return player.IsVisible();
        case Controllable:
            return player.Controllable();
        case IsAsleep:
            // Exhaustion alone is enough; otherwise the face decides, and without a face he counts
            // as awake.
            return player.IsExhausted() ||
                (player.Face() && BoolBehaviour::Get(player.Face()->isSnoozing, false));
        }
        // Reached only if numberType holds a value without an enumerator, such as 9.
        return 0;
    }

    DESCRIBE(PlayerNumberSync, NumberBehaviourSyncBase, (numberType, playerFinder))
};
DESCRIBE_ENUM(PlayerNumberSync::NumberTypes, SidewardStrength, DashSpeed, FaintRecoverTimer, IsInvincible,
    Energy, TurnStrength, EnergyScale, IsExhausted, IsDeeplyExhausted, FaintRecoverInputProgress,
    IsHoldingStill, IsRelaxed, HasHandAction, HasFootAction, IsVisible, Controllable, IsAsleep)

/// One of the player's counts as a number.
class PlayerIntNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class PlayerIntTypes
    {
        SleepnessAsInt = 0,
        FaintPoints = 10,
        ScoreHappy = 20,
        ScoreProp = 30,
        ScoreCreativity = 40,
        ScoreDreamCoin = 50,
        PlayerId = 100
    };
    using enum PlayerIntTypes;

    PlayerIntTypes intType = SleepnessAsInt;
    Ref<Player> targetPlayer;
    mutable PlayerFinder playerFinder;

    // A set player goes before the finder, which is asked anew on each call.
    Player* TargetPlayer() const { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    void TargetPlayer(Player* value) { targetPlayer = value; }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // The maximum of a stored number is cut to a whole one, as the value is whole too: 4.5 becomes
    // 4. Scores are practically unbounded; as a float, INT_MAX rounds up to 2147483648.
    float MaxValueAsFloat() const override
    {
        if (intType == SleepnessAsInt || intType == FaintPoints)
            return StoredNumber() ? std::trunc(StoredNumber()->MaxValueAsFloat()) : 1;
        return intType == PlayerId ? 99 : static_cast<float>(INT_MAX);
    }

protected:
    // A float holds whole numbers exactly only up to 16777216; larger scores come out rounded.
    float SyncValue() const override { return static_cast<float>(Count()); }

private:
    // Anything but FaintPoints gets the sleepiness number, so only SleepnessAsInt and FaintPoints
    // should ask.
    const NumberBehaviour* StoredNumber() const
    {
        const Player* player = TargetPlayer();
        if (intType == FaintPoints)
            return player && player->Fainter() ? player->Fainter()->faintPoints.Get() : nullptr;
        return player && player->Sleeper() ? player->Sleeper()->sleepness.Get() : nullptr;
    }
    int Count() const
    {
        const Player* player = TargetPlayer();
        const PlayerScore* score = player ? player->Score() : nullptr;
        switch (intType) {
        case SleepnessAsInt:
        case FaintPoints:
            // Rounds down like PlayerSleeper::SleepnessAsInt, so both agree: 2.9 gives 2.
            return FloorToInt(NumberBehaviour::Get(StoredNumber(), 0));
        case ScoreHappy:
            return score ? score->Happy() : 0;
        case ScoreProp:
            return score ? score->Prop() : 0;
        case ScoreCreativity:
            return score ? score->Creativity() : 0;
        case ScoreDreamCoin:
            return score ? score->DreamCoin() : 0;
        case PlayerId:
            // Without a player the id reads -1, while the other types read 0.
            return player ? player->Id() : -1;
        }
        return 0;
    }

    DESCRIBE(PlayerIntNumberSync, NumberBehaviourSyncBase, (intType, targetPlayer, playerFinder),
        ((void(Player*))TargetPlayer))
};
DESCRIBE_ENUM(PlayerIntNumberSync::PlayerIntTypes, SleepnessAsInt, FaintPoints, ScoreHappy, ScoreProp,
    ScoreCreativity, ScoreDreamCoin, PlayerId)

}
