/*
 * Changes the player's sleepiness, reports each request, and kills him at the maximum if so
 * configured. ChangeSleepness is the path for hurts and relief: it scales, refuses or clamps the
 * request, stores the result and only then raises its events. The kill hangs on the stored number
 * instead, so direct writes can trigger it too. Three small components build on this: one passes
 * matching changes on to scenes, one changes sleepiness over time, and one plays a sound when it
 * drops.
 */
#include "game/player/vitals/PlayerSleeper.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/values/Ranges.h"
#include "game/player/PlayerFinder.h"

namespace game {

void PlayerSleeper::SleepnessProgress(float value)
{
    if (sleepness)
        sleepness->Progress(value);
}

void PlayerSleeper::SleepnessDemicalPart(float value)
{
    // Stays below 1 so that the whole part is kept: at 2.5, a value of 1 gives 2.99, not 3.
    FloatBehaviour::Set(sleepness, std::floor(Sleepness()) + Clamp(value, 0, 0.99f));
}

void PlayerSleeper::ChangeSleepness(float amount, SleepnessChangeReasons reason, SceneObject* source)
{
    const float whole = std::floor(Sleepness());
    // Only increases are scaled; relief counts in full.
    if (amount > 0)
        amount *= sleepnessIncreaseScale.Value();
    const Player* player = Get<Player>();
    const bool isRefused = amount > 0 && player && (player->IsInvincible() || player->IsFainted());
    const SleepnessChangeEventData data{!isRefused, amount, reason, source};
    // The clamp holds the result between the old whole number and the next: 2.5 plus 1 ends at 3,
    // and 2.5 less 1 ends at 2.
    if (const float wanted = Sleepness() + amount; !isRefused)
        FloatBehaviour::Set(sleepness, clampChangeAmountByInt ? Clamp(wanted, whole, whole + 1) : wanted);
    // Raised for refused changes too, so listeners must look at success. It follows the write
    // because listeners such as PlayerScore read the new value.
    SleepnessChangeApplied.Raise(this, data);
    if (std::floor(Sleepness()) != whole)
        SleepnessAsIntChanged.Raise(this, data);
}

void PlayerSleeper::OnStart()
{
    if (sleepness)
        sleepness->ValueAsFloatChanged.Add(this, &PlayerSleeper::OnSleepnessChanged);
}

void PlayerSleeper::OnSleepnessChanged(NumberBehaviour*, float)
{
    // Subscribed only if sleepness was set at start, hence no check for it here.
    Player* player = Get<Player>();
    if (player && sleepness->ValueReachedMax() && maxSleepnessBehaviour == MaxSleepnessBehaviourTypes::Kill)
        player->Kill();
}

using Reasons = PlayerSleeper::SleepnessChangeReasons;

/// Toolbox: Tells scenes of certain changes of the player's sleepiness.
class PlayerSleepnessChangeAppliedEventTrigger : public Component
{
public:
    Ref<PlayerSleeper> playerSleeper; ///< None: the player's.
    std::vector<Reasons> reasons{Reasons::Physical};
    bool onlySuccess = false;
    // By default only drops get through: -2 does, an increase of 1 doesn't. The amount compared is
    // the requested one, before clamping.
    ClampRangeFloat amountRange{{-99, -1}};
    BoundEvent<> onApply;

    void OnEnable() override
    {
        // A sleeper found here is kept, so later enables don't search again.
        if (const Player* player = playerSleeper ? nullptr : PlayerFinder().Find(transform))
            playerSleeper = player->Sleeper();
        if (playerSleeper)
            playerSleeper->SleepnessChangeApplied.Add(
                this, &PlayerSleepnessChangeAppliedEventTrigger::OnChange);
    }
    void OnDisable() override
    {
        // Must still be the sleeper that OnEnable subscribed to, or the listener stays behind on
        // the old one.
        if (playerSleeper)
            playerSleeper->SleepnessChangeApplied.Remove(
                this, &PlayerSleepnessChangeAppliedEventTrigger::OnChange);
    }

private:
    void OnChange(PlayerSleeper*, const PlayerSleeper::SleepnessChangeEventData& data)
    {
        if ((data.success || !onlySuccess) && std::ranges::count(reasons, data.reason) &&
            amountRange.Contains(data.amount))
            onApply.Raise();
    }

    DESCRIBE(PlayerSleepnessChangeAppliedEventTrigger, Component,
        (playerSleeper, reasons, onlySuccess, amountRange, onApply))
};

/// Makes the player sleepier, or less so, for as long as it is enabled.
class PlayerSleepnessDurationChanger : public Component
{
public:
    float sleepnessPerSecond = 1;
    Reasons reason = Reasons::Inside;
    PlayerFinder playerFinder;

    void OnFrame() override
    {
        // Looks the player up anew each frame. At 0.02 seconds a frame, the default rate asks for
        // 0.02, and every such request raises SleepnessChangeApplied, even while refused.
        if (const Player* player = playerFinder.Find(transform); player && player->Sleeper())
            player->Sleeper()->ChangeSleepness(sleepnessPerSecond * Time::Delta(), reason, object);
    }

private:
    DESCRIBE(PlayerSleepnessDurationChanger, Component, (sleepnessPerSecond, reason, playerFinder))
};

/// Toolbox: Plays the sound beside it whenever its player gets less sleepy.
class VoiceByPlayerSleeper : public Component
{
public:
    using Requires = Classes<AudioClipSettingPlayer>;

    void OnStart() override
    {
        if (const Player* player = GetAbove<Player>();
            player && player->Sleeper() && player->Sleeper()->sleepness)
            player->Sleeper()->sleepness->ValueAsFloatChanged.Add(this, &VoiceByPlayerSleeper::OnChange);
    }

private:
    void OnChange(NumberBehaviour*, float amount)
    {
        // The subscription outlasts a disable, so this check is what keeps a disabled component
        // silent.
        if (amount < 0 && EnabledAndActive())
            Get<AudioClipSettingPlayer>()->PlayOneShot();
    }

    DESCRIBE(VoiceByPlayerSleeper, Component, ())
};

}
