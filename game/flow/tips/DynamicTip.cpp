/*
 * Decides which hint of each group is seen. A manager's update refreshes its tips, keeps of each
 * group the available one with the latest time stamp, hides the rest, and takes on the latest
 * stamp and availability itself, so managers can nest. Tips for a pressed input stamp themselves
 * with the moment the press began.
 */
#include "game/flow/tips/DynamicTip.h"
#include "framework/wiring/TransitionManager.h"

namespace game {

static constexpr float noTime = std::numeric_limits<float>::lowest();

void DynamicTip::SetIsVisible(bool value)
{
    if (transition)
        transition->IsStateIn(value);
}

DynamicTip* DynamicTipsManager::TipsGroup::AvailableTip() const
{
    DynamicTip* best = nullptr;
    for (DynamicTip* tip : tips) {
        if (!tip)
            continue;
        tip->ForceUpdate();
        // noTime lies far below longAgo (-1000), so even a tip with that stamp is chosen when no
        // other is available.
        if (tip->IsAvailable() && tip->TimeStamp() > (best ? best->TimeStamp() : noTime))
            best = tip;
    }
    return best;
}

void DynamicTipsManager::Restart()
{
    for (const TipsGroup& group : tipsGroups)
        for (DynamicTip* tip : group.tips)
            if (tip)
                tip->Restart();
}

void DynamicTipsManager::ForceUpdate()
{
    float latest = noTime;
    bool any = false;
    for (const TipsGroup& group : tipsGroups) {
        const DynamicTip* chosen = group.AvailableTip();
        if (chosen) {
            any = true;
            latest = std::max(latest, chosen->TimeStamp());
        }
        for (DynamicTip* tip : group.tips)
            if (tip)
                tip->SetIsVisible(!forceInvisible && tip == chosen);
    }
    TimeStamp(latest);
    IsAvailable(any);
}

void DynamicTipByPressInputButton::HasInputLastFrame(bool value)
{
    if (!std::exchange(hasInputLastFrame, value) && value)
        lastInputStartTime = Time::Now();
}

void DynamicTipByPressInputButton::ForceUpdate()
{
    HasInputLastFrame(BoolBehaviour::Get(hasInput, false));
    TimeStamp(lastInputStartTime);

    const auto isAvailable = [](DynamicTip* parent) {
        if (parent)
            parent->ForceUpdate();
        return parent && parent->IsAvailable();
    };
    if ((!parentTips.empty() && std::ranges::none_of(parentTips, isAvailable)) || HasLearntAll())
        return IsAvailable(false);
    if (IgnoreInput()) {
        // Without this, what is left of minVisibleTime could bring the tip back once input is no
        // longer ignored.
        lastInputStartTime = longAgo;
        return IsAvailable(false);
    }
    // With a minVisibleTime of 1, a press at 10.0 that ends at 10.2 keeps the tip available until
    // 11.0.
    IsAvailable(hasInputLastFrame || Time::Now() - lastInputStartTime < minVisibleTime);
}

}
