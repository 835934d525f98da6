// Hints that are shown only while they help.
#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace framework {
class TransitionManager;
}

namespace game {

/// A hint that knows whether it would help now. Its manager decides whether it is seen.
class DynamicTip : public Component
{
public:
    Ref<TransitionManager> transition;

    bool IsAvailable() const { return isAvailable; }
    void IsAvailable(bool value) { isAvailable = value; }
    /// When it last came to matter, in game time.
    float TimeStamp() const { return timeStamp; }
    void TimeStamp(float value) { timeStamp = value; }
    void SetIsVisible(bool value);

    /// Forgets what was learnt.
    virtual void Restart() = 0;
    /// Works out now whether it is available.
    virtual void ForceUpdate() = 0;

    void OnFrame() override { ForceUpdate(); }

private:
    bool isAvailable = false;
    float timeStamp = 0;

    DESCRIBE(DynamicTip, Component, (transition),
        ((void(bool))IsAvailable, (void(float))TimeStamp, SetIsVisible, Restart, ForceUpdate))
};

/// Shows of each group of tips the one that came to matter last. It can itself be a tip in another manager's
/// group.
class DynamicTipsManager : public DynamicTip
{
public:
    struct TipsGroup
    {
        std::vector<Ref<DynamicTip>> tips;

        /// Of equally recent ones the first; none if none is available.
        DynamicTip* AvailableTip() const;

        DESCRIBE(TipsGroup, void, (tips), (AvailableTip))
    };

    std::vector<TipsGroup> tipsGroups;
    bool forceInvisible = false;

    bool ForceInvisible() const { return forceInvisible; }
    void ForceInvisible(bool value) { forceInvisible = value; }
    void Restart() override;
    void ForceUpdate() override;

    DESCRIBE(DynamicTipsManager, DynamicTip, (tipsGroups, forceInvisible), ((void(bool))ForceInvisible))
};

/// A tip that comes with each press of an input, until the player has practised enough.
class DynamicTipByPressInputButton : public DynamicTip
{
public:
    static constexpr float longAgo = -1000;

    Ref<BoolBehaviour> hasInput;
    float minVisibleTime = 1;
    std::vector<Ref<DynamicTip>> parentTips; ///< If there are any, one of them must be available.

    virtual bool HasLearntAll() const = 0;
    virtual bool IgnoreInput() const { return false; }
    bool HasInputLastFrame() const { return hasInputLastFrame; }
    void HasInputLastFrame(bool value);
    float LastInputStartTime() const { return lastInputStartTime; }
    void ForceUpdate() override;

private:
    bool hasInputLastFrame = false;
    float lastInputStartTime = longAgo;

    DESCRIBE(DynamicTipByPressInputButton, DynamicTip, (hasInput, minVisibleTime, parentTips),
        (HasLearntAll, IgnoreInput, (bool() const)HasInputLastFrame, LastInputStartTime))
};

}
