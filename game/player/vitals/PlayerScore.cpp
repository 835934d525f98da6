/*
 * Keeps the player's four scores and takes Happy points from him when he is hurt or faints. Happy
 * lives in a savable number of its own or in the story's save, while the other three are read from
 * and written to the current story's points. OnStart hooks all four up to ScoreChanged and listens
 * to the sleeper and the fainter. Depending on scoreDamageMethod, one of their events leads to
 * DamageScore or to the LoseGradually routine, and both end in DamageScoreBy.
 */
#include "game/player/vitals/PlayerScore.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerFainter.h"
#include "game/stories/Story.h"
#include "game/stories/StoryPoints.h"

namespace game {

static StoryPoints& Points() { return TempGameData::CurrentStory()->Points(); }

// Made on first use and then kept, so happySaveLocation has to be set before anyone first asks for
// Happy; a later change of it has no effect.
SavableInt& PlayerScore::HappySavable() const
{
    if (!happySavable)
        happySavable = happySaveLocation == SaveLocation::SaveData
            ? TempGameData::CurrentStory()->Saver().GetChildInt("happy")
            : std::make_shared<SavableInt>("happy", 0, happySaveLocation);
    return *happySavable;
}

int PlayerScore::Prop() const { return Points().Prop(); }
void PlayerScore::Prop(int value) { Points().Prop(value); }
int PlayerScore::Creativity() const { return Points().Creativity(); }
void PlayerScore::Creativity(int value) { Points().Creativity(value); }
int PlayerScore::DreamCoin() const { return Points().DreamCoin(); }
void PlayerScore::DreamCoin(int value) { Points().DreamCoin(value); }

int PlayerScore::GetScoreByType(ScoreType type) const
{
    switch (type) {
    case ScoreType::Prop:
        return Prop();
    case ScoreType::Creativity:
        return Creativity();
    case ScoreType::DreamCoin:
        return DreamCoin();
    // Unlisted values read as Happy, whereas ChangeScoreByType ignores them.
    default:
        return Happy();
    }
}

void PlayerScore::ChangeScoreByType(ScoreType type, int amount)
{
    // Added up as double, since the sum of two large ints could overflow before the conversion.
    const int score = TruncateToInt(double(GetScoreByType(type)) + amount);
    switch (type) {
    case ScoreType::Happy:
        return Happy(score);
    case ScoreType::Prop:
        return Prop(score);
    case ScoreType::Creativity:
        return Creativity(score);
    case ScoreType::DreamCoin:
        return DreamCoin(score);
    }
}

void PlayerScore::DamageScore()
{
    DamageScoreBy(
        std::min(scoreLossBonusAmount + CeilToInt(scoreLossPercent * static_cast<float>(Happy())), Happy()));
}

void PlayerScore::DamageScoreBy(int damage)
{
    if (damage <= 0)
        return;
    if (scoreRemainSpawner) {
        if (const Room* room = RoomStorage::CurrentRoomInScene())
            scoreRemainSpawner->InstanceBaseParent(room->transform);
        scoreRemainSpawner->detachDepthFromBaseParent = 0;
        // Has to be read before the loss is subtracted, as the curve goes by what he owned. With
        // the default curve, losing all of 50 points spawns 0.3 * 50 = 15, and losing all of 3
        // spawns 3.
        const float share = damageScoreRemainPercentByScoreOwned.Evaluate(static_cast<float>(Happy()));
        scoreRemainSpawner->Spawn(
            damageScoreRemainRange.Clamp(RoundToInt(share * static_cast<float>(damage))));
    }
    Happy(Happy() - damage);
}

void PlayerScore::OnStart()
{
    // Generic because the events may differ in type. The listener gets only the old value and
    // reads the current one back through GetScoreByType.
    const auto pass = [this](auto& changed, ScoreType type) {
        subscriptions.push_back(
            changed.Add([this, type](auto*, int old) { OnScoreChanged(type, GetScoreByType(type), old); }));
    };
    pass(HappySavable().ValueChanged, ScoreType::Happy);
    pass(Points().PropChanged, ScoreType::Prop);
    pass(Points().CreativityChanged, ScoreType::Creativity);
    pass(Points().DreamCoinChanged, ScoreType::DreamCoin);
    const Player* player = GetAbove<Player>();
    if (player && player->Sleeper())
        player->Sleeper()->SleepnessChangeApplied.Add(this, &PlayerScore::OnSleepnessChangeApplied);
    if (player && player->Fainter()) {
        player->Fainter()->FaintStarted.Add(this, &PlayerScore::OnFaintStarted);
        player->Fainter()->FaintEnded.Add(this, &PlayerScore::OnFaintEnded);
    }
    if (scoreLossPercent != 0)
        Log::Warning(
            this, "Score loss percent = {0}, hit points calculation will be wrong!", scoreLossPercent);
}

// The sleeper raises this after storing the new value, so adding the amount once more asks whether
// another such hurt would stay below the maximum. With a maximum of 4 and hurts of 1, arriving at
// 2 costs points (3 < 4), but arriving at 3 doesn't.
void PlayerScore::OnSleepnessChangeApplied(
    PlayerSleeper* sleeper, const PlayerSleeper::SleepnessChangeEventData& data)
{
    // The last hurt but one leaves him his stars.
    const bool canTakeAnother =
        sleeper->sleepness && sleeper->Sleepness() + data.amount < sleeper->sleepness->MaxValue();
    if (data.success && data.amount > 0 && canTakeAnother &&
        scoreDamageMethod == ScoreDamageMethod::OneTimeOnDamage)
        DamageScore();
}

void PlayerScore::OnFaintStarted(PlayerFainter*)
{
    // Restarting by name begins again with the full delay and leaves one routine at most.
    if (scoreDamageMethod == ScoreDamageMethod::GraduallyWhileFainted)
        RestartRoutine("LoseGradually", LoseGradually());
}

void PlayerScore::OnFaintEnded(PlayerFainter*)
{
    StopRoutine("LoseGradually");
    if (scoreDamageMethod == ScoreDamageMethod::OneTimeOnFaintEnded)
        DamageScore();
}

// With the default times, 3 points go at 1, 2 and 3 seconds after the faint began. It ends by
// itself below 1 point, or earlier through OnFaintEnded.
Routine PlayerScore::LoseGradually()
{
    co_await Seconds(graduallyScoreDamageDelay);
    while (Happy() >= 1) {
        DamageScoreBy(1);
        co_await Seconds(graduallyScoreDamageInterval);
    }
}

}
