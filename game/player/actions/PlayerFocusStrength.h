#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace game {

class Player;
class PlayerBuffs;

enum class PlayerFocusStrengthType
{
    Head = 0,
    HandRight = 1,
    HandLeft = 2,
    FootRight = 3,
    FootLeft = 4
};
DESCRIBE_ENUM(PlayerFocusStrengthType, Head, HandRight, HandLeft, FootRight, FootLeft)

/// How far the man has put his mind to one of his limbs. It takes him a moment of steady steering.
class PlayerFocusStrength : public NumberBehaviour
{
public:
    float defaultFocusTime = 1;
    Curve focusTimeScaleBySpeedBoostLevel{{0, 1}, {2, 1}};

    float FocusTime() const;
    float ProgressUnclamped() const { return FocusTime() > 0 ? focusTimeElapsed / FocusTime() : 1; }
    bool HasGainedFocus() const { return ValueReachedMax(); }
    void Focus(float seconds) { SetFocusTimeElapsed(focusTimeElapsed + seconds); }
    void LoseFocus() { SetFocusTimeElapsed(0); }
    void SetFocusTimeElapsed(float value);

    float ValueAsFloat() const override { return Clamp01(ProgressUnclamped()); }
    void ValueAsFloat(float value) override { SetFocusTimeElapsed(Clamp01(value) * FocusTime()); }

    void OnCreate() override;

private:
    Ref<PlayerBuffs> buffs;
    float focusTimeElapsed = 0;

    DESCRIBE(PlayerFocusStrength, NumberBehaviour, (defaultFocusTime, focusTimeScaleBySpeedBoostLevel),
        (Focus, LoseFocus, SetFocusTimeElapsed, HasGainedFocus, FocusTime, ProgressUnclamped))
};

/// Knows the focus of each limb, and takes it away while the player can't do anything.
class PlayerFocusStrengthManager : public Component
{
public:
    struct FocusStrengthTypeDict
        : SerializableEnumKeyDictionary<PlayerFocusStrengthType, Ref<PlayerFocusStrength>>
    {
        DESCRIBE(FocusStrengthTypeDict, SerializableDictionary, ())
    };
    FocusStrengthTypeDict focusStrengthTypeDict;

    PlayerFocusStrength* GetFocusStrength(PlayerFocusStrengthType focusStrengthType) const;
    /// Full for a limb that needs no focus.
    float GetFocusStrengthValue(PlayerFocusStrengthType focusStrengthType) const;

    void OnFrame() override;

private:
    Ref<Player> player;

    DESCRIBE(PlayerFocusStrengthManager, Component, (focusStrengthTypeDict), (GetFocusStrengthValue))
};

/// Builds up the focus of the limb that some input steers. Without a focus to build up there is no need for
/// one.
struct PlayerFocusStrengthUpdater
{
    enum class UpdateMethod
    {
        TimeElapse = 0,
        DirInputToProgress = 1,
        InversedDirInputToProgress = 2
    };
    Ref<PlayerFocusStrength> focusStrength;
    UpdateMethod updateMethod = UpdateMethod::TimeElapse;
    float dirLengthToMaxProgress = 0.9f;

    /// Once per frame.
    void Update(bool hasInput, float dirInputLength);
    bool HasGainedFocus() const { return !focusStrength || focusStrength->HasGainedFocus(); }
    float FocusProgress() const { return focusStrength ? focusStrength->Progress() : 1; }

    DESCRIBE(PlayerFocusStrengthUpdater, void, (focusStrength, updateMethod, dirLengthToMaxProgress),
        (HasGainedFocus, FocusProgress))
};
DESCRIBE_ENUM(
    PlayerFocusStrengthUpdater::UpdateMethod, TimeElapse, DirInputToProgress, InversedDirInputToProgress)

}
