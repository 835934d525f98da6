/*
 * Passes the progress of one manager on to many widgets, each of which may reshape it before
 * showing it. The manager walks the widgets on its own object and then the bonus ones, telling
 * each the progress and the direction. Changing the bonus list shows the current progress again at
 * once.
 */
#include "framework/motion/transitions/TransitionWidget.h"

namespace framework {

void TransitionWidget::UpdateWidgetProgress(float progress, bool isIn)
{
    if (overrideManagerParams) {
        progress = remapProgressRange.InverseLerp(progress);
        // Going out, progress falls from 1 to 0, so 1 - progress is the part of the way already
        // gone. With easeOutCubic, a remapped 0.5 becomes 0.875 coming in and 0.125 going out.
        if (isIn && overrideEaseIn != EaseType::linear)
            progress = Ease(overrideEaseIn, 0, 1, progress);
        else if (!isIn && overrideEaseOut != EaseType::linear)
            progress = Ease(overrideEaseOut, 1, 0, 1 - progress);
    }
    // Kept after remapping and easing, so a changed end can be shown again without asking the
    // manager.
    lastUpdateProgress = progress;
    UpdateTransitionProgress(progress);
}

std::vector<Ref<TransitionWidget>> WidgetTransitionManager::AllWidgets() const
{
    std::vector<Ref<TransitionWidget>> all;
    if (!ignoreMyWidgets)
        std::ranges::copy(GetAll<TransitionWidget>(), std::back_inserter(all));
    all.insert(all.end(), bonusWidgets.begin(), bonusWidgets.end());
    return all;
}

void WidgetTransitionManager::AddBonusWidget(TransitionWidget* widget)
{
    if (!widget || std::find(bonusWidgets.begin(), bonusWidgets.end(), widget) != bonusWidgets.end())
        return;
    bonusWidgets.push_back(widget);
    UpdateByCurrentProgress();
}

void WidgetTransitionManager::RemoveBonusWidget(TransitionWidget* widget)
{
    if (widget && std::erase(bonusWidgets, widget))
        UpdateByCurrentProgress();
}

void WidgetTransitionManager::OnProgressValueUpdated(float progress)
{
    const bool isIn = IsInOrTransitionIn();
    if (!ignoreMyWidgets)
        for (const Ref<TransitionWidget>& widget : myWidgets.GetComponents(this))
            if (widget)
                widget->UpdateWidgetProgress(progress, isIn);
    // What a widget does may change the list.
    for (size_t i = 0; i < bonusWidgets.size(); ++i)
        if (TransitionWidget* widget = bonusWidgets[i])
            widget->UpdateWidgetProgress(progress, isIn);
}

}
