#pragma once
#include "framework/values/SmoothValues.h"
#include "framework/values/StoredNumbers.h"
#include "game/hashtags/HashtagFunction.h"

namespace game {

class ButtonHashtagFunc;
class GameEntityCollisionDetector;
class PlayerObjectPicker;

/// What a button is, and what it can switch.
class ButtonHashtagSettings : public DataAsset
{
public:
    Ref<Hashtag> buttonHashtag;
    HashtagList controllableHashtags; ///< By category.
    float coolDownTime = 1;           ///< Seconds in which the player can't switch it again.

    bool HasButtonIn(GameEntity* gameEntity) const;
    bool HasControllableHashtagsIn(GameEntity* gameEntity) const;
    ButtonHashtagFunc* FindButtonHashtagFuncIn(GameEntity* gameEntity) const;

    DESCRIBE(ButtonHashtagSettings, DataAsset, (buttonHashtag, controllableHashtags, coolDownTime))
};

/// Makes a prop a switch with a step for each hashtag. Bumping, kicking and picking it up step it up to the
/// top and down again. A new one is on; the step is saved with the prop.
class ButtonHashtagFunc : public HashtagFuncForSingle
{
public:
    Ref<ButtonHashtagSettings> settings;
    Ref<IntBehaviour> currentButtonStep;
    Ref<BoolBehaviour> isTurningOn;
    Ref<GameEntityCollisionDetector> entityCollisionDetector;
    Ref<BoolBehaviour> collisionSwitchEnabled;
    Ref<BoolBehaviour> hasControllableHashtags; ///< Is told whether the prop has anything to switch.
    SmoothFloat smoothProgress{0.2f, 0.1f, 1, 999, 0.001f};
    Ref<Transform> collisionWaypoint; ///< Is put where the button was pressed.

    ButtonHashtagSettings* Settings();
    int MaxButtonStepValue() const { return std::max(TagAmount(), 1); }
    int CurrentButtonStep() const { return IntBehaviour::Get(currentButtonStep, 0); }
    void CurrentButtonStep(int value);
    float RawProgress() const { return currentButtonStep ? currentButtonStep->Progress() : 0; }
    float Progress() const { return smoothProgress.Value(); }
    bool IsTurningOn() const { return BoolBehaviour::Get(isTurningOn, false); }
    void IsTurningOn(bool value) { BoolBehaviour::Set(isTurningOn.Get(), value); }
    bool CollisionSwitchEnabled() const { return BoolBehaviour::Get(collisionSwitchEnabled, false); }
    void CollisionSwitchEnabled(bool value) { BoolBehaviour::Set(collisionSwitchEnabled.Get(), value); }
    bool IsCoolingDown() { return Time::Now() - lastSwitchTime < Settings()->coolDownTime; }
    /// As if he had just switched it.
    void RestartCoolDown() { lastSwitchTime = Time::Now(); }

    // None of these waits for the cool-down.
    void SwitchButtonState();
    void ChangeButtonStepTo(int targetStepValue);
    void TurnOn() { ChangeButtonStepTo(MaxButtonStepValue()); }
    void TurnOff() { ChangeButtonStepTo(0); }
    void PositionCollisionWaypointAtEntityCenter();

    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void OnFunctionInfoChanged() override;
    void HandleHashtagChangedCompleted(bool infoHasChanged) override;
    void HandleCollisionDetected(const Contact& collision);
    void HandlePicked(GameEntity*, PlayerObjectPicker*);
    void UpdateProgress(bool instant);

    float lastSwitchTime = 0;

    DESCRIBE(ButtonHashtagFunc, HashtagFuncForSingle,
        (settings, currentButtonStep, isTurningOn, entityCollisionDetector, collisionSwitchEnabled,
            hasControllableHashtags, smoothProgress, collisionWaypoint),
        ((void(int))CurrentButtonStep, (void(bool))IsTurningOn, (void(bool))CollisionSwitchEnabled, Progress,
            SwitchButtonState, ChangeButtonStepTo, TurnOn, TurnOff, PositionCollisionWaypointAtEntityCenter,
            MaxButtonStepValue, RawProgress))
};

}
