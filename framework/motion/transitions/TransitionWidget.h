#pragma once
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Getters.h"

namespace framework {

/// Shows the progress of a manager by one property of its object: several make it fade, move and grow at
/// once.
class TransitionWidget : public Component
{
public:
    bool overrideManagerParams = false; ///< Only then the three below count.
    ClampRangeFloat remapProgressRange{
        {0, 1}}; ///< The part of the manager's way in which this one goes all of its own.
    EaseType overrideEaseIn = EaseType::linear; ///< On top of the manager's.
    EaseType overrideEaseOut = EaseType::linear;

    /// For managers.
    void UpdateWidgetProgress(float progress, bool isIn);
    /// Takes over how the object looks now, as what it is when in or when out.
    virtual void SaveStateProperties(bool isIn) = 0;

protected:
    virtual void UpdateTransitionProgress(float progress) = 0;
    void UpdateTransitionByLastProgress() { UpdateTransitionProgress(lastUpdateProgress); }
    /// Writes an end of the way, and shows at once what that changes.
    template<class T>
    void Change(T& end, std::type_identity_t<T> value)
    {
        if (end == value)
            return;
        end = value;
        UpdateTransitionByLastProgress();
    }

private:
    float lastUpdateProgress = 0;

    DESCRIBE(TransitionWidget, Component,
        (overrideManagerParams, remapProgressRange, overrideEaseIn, overrideEaseOut), (SaveStateProperties))
};

/// Comes and goes by the widgets on its object, and by some on others.
class WidgetTransitionManager : public ValueTransitionManager
{
public:
    bool ignoreMyWidgets = false;
    std::vector<Ref<TransitionWidget>> bonusWidgets;

    /// Those on its object now, unless they are ignored, and then the others.
    std::vector<Ref<TransitionWidget>> AllWidgets() const;
    void AddBonusWidget(TransitionWidget* widget);
    /// It stays as it looks.
    void RemoveBonusWidget(TransitionWidget* widget);

protected:
    void OnProgressValueUpdated(float progress) override;

private:
    ComponentsGetter<TransitionWidget> myWidgets;

    DESCRIBE(WidgetTransitionManager, ValueTransitionManager, (ignoreMyWidgets, bonusWidgets),
        (AddBonusWidget, RemoveBonusWidget, AllWidgets))
};

}
