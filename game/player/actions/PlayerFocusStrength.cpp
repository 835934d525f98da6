/*
 * Keeps the focus of limbs as elapsed time and shows it as a value from 0 to 1. An updater feeds a
 * focus from input, while the manager empties those it knows when the player is exhausted or can't
 * be controlled. Whoever asks for a missing focus gets 1, so it holds nothing back.
 */
#include "game/player/actions/PlayerFocusStrength.h"
#include "framework/values/NumberSync.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerBuffs.h"

namespace game {

void PlayerFocusStrength::OnCreate()
{
    if (const Player* player = GetAbove<Player>())
        buffs = player->Buffs();
}

float PlayerFocusStrength::FocusTime() const
{
    if (!buffs)
        return defaultFocusTime;
    // The default curve is flat at 1, so a speed boost changes nothing until the curve is set
    // otherwise.
    return defaultFocusTime *
        focusTimeScaleBySpeedBoostLevel.Evaluate(static_cast<float>(buffs->speedBoostLevel.Value()));
}

// The elapsed time may run past the focus time, but listeners hear just of changes in the clamped
// value. With a focus time of 1, going from 0.9 to 1.2 reports 0.1, and going on to 1.5 reports
// nothing.
void PlayerFocusStrength::SetFocusTimeElapsed(float value)
{
    const float before = ValueAsFloat();
    focusTimeElapsed = value;
    if (const float now = ValueAsFloat(); now != before)
        OnValueAsFloatChanged(now - before);
}

PlayerFocusStrength* PlayerFocusStrengthManager::GetFocusStrength(
    PlayerFocusStrengthType focusStrengthType) const
{
    return focusStrengthTypeDict.Get(focusStrengthType);
}

float PlayerFocusStrengthManager::GetFocusStrengthValue(PlayerFocusStrengthType focusStrengthType) const
{
    const PlayerFocusStrength* strength = GetFocusStrength(focusStrengthType);
    return strength ? strength->ValueAsFloat() : 1;
}

void PlayerFocusStrengthManager::OnFrame()
{
    if (!player)
        player = Get<Player>();
    if (!player || (player->Controllable() && !player->IsExhausted()))
        return;
    for (const auto& [type, strength] : focusStrengthTypeDict)
        if (strength)
            strength->LoseFocus();
}

void PlayerFocusStrengthUpdater::Update(bool hasInput, float dirInputLength)
{
    if (!focusStrength)
        return;
    switch (updateMethod) {
    case UpdateMethod::TimeElapse:
        // One frame without input loses all the time gathered so far.
        hasInput ? focusStrength->Focus(Time::Delta()) : focusStrength->LoseFocus();
        break;
    case UpdateMethod::DirInputToProgress:
        // With the default of 0.9, an input length of 0.45 gives 0.5. The inversed case runs from
        // 1 at no input down to 0 at 0.9.
        focusStrength->Progress(InverseLerp(0, dirLengthToMaxProgress, dirInputLength));
        break;
    case UpdateMethod::InversedDirInputToProgress:
        focusStrength->Progress(InverseLerp(dirLengthToMaxProgress, 0, dirInputLength));
        break;
    }
}

/// Toolbox: The focus of one of a player's limbs as a number.
class PlayerFocusStrengthNumberSync : public AgentNumberSyncBase<Player>
{
public:
    PlayerFocusStrengthType focusStrengthType = PlayerFocusStrengthType::Head;

    using AgentNumberSyncBase<Player>::MaxValueAsFloat, AgentNumberSyncBase<Player>::MinValueAsFloat;

    // The player has to be set before the base class is enabled; one already set is kept.
    void OnEnable() override
    {
        if (!Actor())
            Actor(GetAbove<Player>());
        AgentNumberSyncBase<Player>::OnEnable();
    }

protected:
    float SyncValue() const override
    {
        const Player* player = Actor();
        const PlayerFocusStrengthManager* manager = player ? player->FocusStrengthManager() : nullptr;
        return manager ? manager->GetFocusStrengthValue(focusStrengthType) : 1;
    }

private:
    DESCRIBE(PlayerFocusStrengthNumberSync, AgentNumberSyncBase<Player>, (focusStrengthType))
};

}
