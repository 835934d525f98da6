#pragma once
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/Game.h"

namespace framework {
class CopyNumberBehaviour;
class IntBehaviour;
class NumberBehaviour;
class TransitionManager;
class TweenFloatCommand;
}

namespace game {

/// Base of commands that let prop points fly to their counter, which shows the old count until they land.
class PointsFlyToDecoCommandBase : public RoutineCommandBehavior
{
public:
    Ref<CopyNumberBehaviour> propDisplayNumberCopier; ///< Feeds the counter.
    Ref<TransitionManager> propUiTransition;
    Ref<IntBehaviour> tweenPropCount;             ///< What the counter shows meanwhile.
    Ref<TweenFloatCommand> tweenPropCountCommand; ///< The scene binds it to that.
    Ref<NumberBehaviour> realPropCount;           ///< None: the copier's source.

    void OnEnable() override;

protected:
    /// The counter shows so many less than he has.
    void SetupTweenPropCount(int propTweenAmount);
    Routine WaitPropUiTransitionIn();
    /// It counts up to what he has.
    Routine TweenPropCount();
    void RestoreRealPropCountDisplay();
    void OnStopped() override { RestoreRealPropCountDisplay(); }

    DESCRIBE(PointsFlyToDecoCommandBase, RoutineCommandBehavior,
        (propDisplayNumberCopier, propUiTransition, tweenPropCount, tweenPropCountCommand, realPropCount))
};

}
