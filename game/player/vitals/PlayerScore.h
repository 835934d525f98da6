/*
 * Declares the component that holds the player's scores, the settings for losing Happy points, and
 * one event for changes of any score. Reads and writes go through the paired getters and setters,
 * or by ScoreType. The stored values announce their own changes, which OnScoreChanged turns into
 * ScoreChanged, so code that sets a score needn't raise anything.
 */
#pragma once
#include "framework/saves/Savable.h"
#include "framework/values/Ranges.h"
#include "game/player/vitals/PlayerSleeper.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

class PlayerFainter;

/// The player's purse: his own stars, and the points of the story. A hurt knocks stars out of him.
class PlayerScore : public Component
{
public:
    enum class ScoreType
    {
        Happy = 0,
        Prop = 1,
        Creativity = 2,
        DreamCoin = 3
    };
    // Chooses the one moment at which a hurt costs points: when it lands, when the faint is over,
    // or bit by bit during the faint.
    enum class ScoreDamageMethod
    {
        OneTimeOnDamage = 0,
        OneTimeOnFaintEnded = 1,
        GraduallyWhileFainted = 2
    };

    ScoreDamageMethod scoreDamageMethod = ScoreDamageMethod::OneTimeOnDamage;
    float graduallyScoreDamageDelay = 1;
    float graduallyScoreDamageInterval = 1;
    float scoreLossPercent = 1; ///< 1 is all.
    // Points lost on top of the percentage; the sum is still capped at what he has.
    int scoreLossBonusAmount = 0;
    /// How much of a loss lies about to be gathered again, by what he had.
    Curve damageScoreRemainPercentByScoreOwned{{3, 1}, {50, 0.3f}};
    // Bounds the number of spawned leftovers, not the loss itself: losing 200 points at a share of
    // 1 still spawns only 50.
    ClampRangeInt damageScoreRemainRange{{0, 50}};
    Ref<TemplateSpawner> scoreRemainSpawner;
    SaveLocation happySaveLocation = SaveLocation::Runtime; ///< With `SaveData`, each story has its own.

    /// With the new score less the old one.
    Event<PlayerScore*, ScoreType, int> ScoreChanged;

    int Happy() const { return HappySavable().Value(); }
    // Happy can't go below 0: a write of -2 stores 0. The other setters hand their value to the
    // story's points as it is.
    void Happy(int value) { HappySavable().Value(std::max(value, 0)); }
    int Prop() const;
    void Prop(int value);
    int Creativity() const;
    void Creativity(int value);
    int DreamCoin() const;
    void DreamCoin(int value);
    int GetScoreByType(ScoreType type) const;
    void ChangeScoreByType(ScoreType type, int amount);
    // Subtracts as double, so that two far-apart ints don't overflow. Going from 10 to 7 raises
    // -3.
    void OnScoreChanged(ScoreType type, int current, int old)
    {
        ScoreChanged.Raise(this, type, TruncateToInt(double(current) - old));
    }

    void DamageScore();
    void DamageScoreBy(int damage);

    void OnStart() override;

private:
    SavableInt& HappySavable() const;
    Routine LoseGradually();
    void OnSleepnessChangeApplied(
        PlayerSleeper* sleeper, const PlayerSleeper::SleepnessChangeEventData& data);
    void OnFaintStarted(PlayerFainter*);
    void OnFaintEnded(PlayerFainter*);

    // Mutable because even the const getter may have to create it. Empty until HappySavable is
    // first called.
    mutable std::shared_ptr<SavableInt> happySavable;
    std::vector<EventToken> subscriptions;

    // The casts pick the setter out of each getter and setter pair of the same name.
    DESCRIBE(PlayerScore, Component,
        (scoreDamageMethod, graduallyScoreDamageDelay, graduallyScoreDamageInterval, scoreLossPercent,
            scoreLossBonusAmount, damageScoreRemainPercentByScoreOwned, damageScoreRemainRange,
            scoreRemainSpawner, happySaveLocation),
        ((void(int))Happy, (void(int))Prop, (void(int))Creativity, (void(int))DreamCoin, DamageScore,
            DamageScoreBy))
};
DESCRIBE_ENUM(PlayerScore::ScoreType, Happy, Prop, Creativity, DreamCoin)
DESCRIBE_ENUM(PlayerScore::ScoreDamageMethod, OneTimeOnDamage, OneTimeOnFaintEnded, GraduallyWhileFainted)

}
