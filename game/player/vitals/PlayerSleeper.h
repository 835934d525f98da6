/*
 * Declares the component around the player's sleepiness, which is kept in a separate number that
 * may be absent and then reads as 0. ChangeSleepness applies the rules and raises both events. The
 * setters write the number directly, past the scale, the refusal and those events.
 */
#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// How sleepy the man is: every hurt makes it worse.
class PlayerSleeper : public Component
{
public:
    enum class SleepnessChangeReasons
    {
        Inside = -1,
        Physical = 0,
        Chemical = 1
    };
    enum class MaxSleepnessBehaviourTypes
    {
        Kill = 0,
        DoNothing = 1
    };
    struct SleepnessChangeEventData
    {
        // False when an increase was refused because he was invincible or had fainted.
        bool success = false;
        float amount = 0; ///< As it was asked for, an increase already scaled.
        SleepnessChangeReasons reason = SleepnessChangeReasons::Physical;
        Ref<SceneObject> source;
    };

    Ref<FloatBehaviour> sleepness;
    // Multiplies increases only, before they are clamped and reported.
    NumberScaler sleepnessIncreaseScale;
    MaxSleepnessBehaviourTypes maxSleepnessBehaviour = MaxSleepnessBehaviourTypes::Kill;
    bool clampChangeAmountByInt = true; ///< One change never passes a whole number.

    // The first is raised for every request, the second only when the whole part has changed: 2.2
    // to 2.7 raises just the first.
    Event<PlayerSleeper*, const SleepnessChangeEventData&> SleepnessChangeApplied, SleepnessAsIntChanged;

    /// Who is invincible or has fainted gets no sleepier.
    void ChangeSleepness(float amount, SleepnessChangeReasons reason, SceneObject* source);
    float Sleepness() const { return FloatBehaviour::Get(sleepness, 0.0f); }
    int SleepnessAsInt() const { return FloorToInt(Sleepness()); }
    // Drops the fraction: writing 3 at 2.7 gives exactly 3.
    void SleepnessAsInt(int value) { FloatBehaviour::Set(sleepness, static_cast<float>(value)); }
    float SleepnessProgress() const { return sleepness ? sleepness->Progress() : 0; }
    void SleepnessProgress(float value);
    float SleepnessDemicalPart() const { return Sleepness() - std::floor(Sleepness()); }
    void SleepnessDemicalPart(float value);

    void OnStart() override;

private:
    void OnSleepnessChanged(NumberBehaviour*, float);

    DESCRIBE(PlayerSleeper, Component,
        (sleepness, sleepnessIncreaseScale, maxSleepnessBehaviour, clampChangeAmountByInt),
        ((void(int))SleepnessAsInt, (void(float))SleepnessProgress, (void(float))SleepnessDemicalPart))
};
DESCRIBE_ENUM(PlayerSleeper::SleepnessChangeReasons, Inside, Physical, Chemical)
DESCRIBE_ENUM(PlayerSleeper::MaxSleepnessBehaviourTypes, Kill, DoNothing)

}
