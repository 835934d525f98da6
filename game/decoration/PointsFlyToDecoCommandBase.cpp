/*
 * Exchanges dream coins for prop points at once in the story's data, then plays a flight and
 * counts the counter up to the new total. During this the copier that feeds the counter reads a
 * separate tweened number instead of the real one. The order is to hold the counter back, fly,
 * tween it, then reconnect the real count and save if wanted. Stopping the command reconnects it
 * too.
 */
#include "game/decoration/PointsFlyToDecoCommandBase.h"

#include "engine/core/RectTransform.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/motion/tweens/TweenFloatCommand.h"
#include "framework/saves/SavableAssets.h"
#include "framework/saves/SaveFile.h"
#include "framework/values/CopyNumberBehaviour.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryPoints.h"

namespace game {

void PointsFlyToDecoCommandBase::OnEnable()
{
    // Must happen while the copier still reads the real count; later its source is the tweened
    // number, and restoring would lead back to that.
    if (!realPropCount && propDisplayNumberCopier)
        realPropCount = propDisplayNumberCopier->source;
    RoutineCommandBehavior::OnEnable();
}

void PointsFlyToDecoCommandBase::SetupTweenPropCount(int propTweenAmount)
{
    if (!tweenPropCount || !realPropCount)
        return;
    // With a real count of 17 and 5 points in flight the counter shows 12.
    tweenPropCount->Value(RoundToInt(realPropCount->ValueAsFloat()) - propTweenAmount);
    if (propDisplayNumberCopier)
        propDisplayNumberCopier->source = tweenPropCount;
}

Routine PointsFlyToDecoCommandBase::WaitPropUiTransitionIn()
{
    // Ends at once without a transition, also if it disappears during the wait.
    while (propUiTransition && !propUiTransition->IsStateIn())
        co_await NextFrame();
}

Routine PointsFlyToDecoCommandBase::TweenPropCount()
{
    if (tweenPropCount && realPropCount && tweenPropCountCommand) {
        tweenPropCountCommand->TweenFrom(tweenPropCount->ValueAsFloat());
        tweenPropCountCommand->TweenTo(realPropCount->ValueAsFloat());
        tweenPropCountCommand->Execute();
        while (tweenPropCountCommand && tweenPropCountCommand->IsExecuting())
            co_await NextFrame();
    }
    // Reached even if the tween was skipped, so the counter is reconnected in either case.
    RestoreRealPropCountDisplay();
}

void PointsFlyToDecoCommandBase::RestoreRealPropCountDisplay()
{
    if (propDisplayNumberCopier && realPropCount)
        propDisplayNumberCopier->source = realPropCount;
}

/// Changes his dream coins into prop points, and shows them flying to the counter.
class DreamCoinsFlyToDecoCommand : public PointsFlyToDecoCommandBase
{
public:
    Ref<SavableRangedIntAsset> dreamCoinsToProp;
    Ref<IntBehaviour> flyerDreamCoinsCount, flyerPropsCount;
    Ref<TransitionManager> flyerTransition; ///< Its object is what flies.
    Ref<Transform> flyToWaypoint;
    float flyStartDelay = 0;
    std::vector<Ref<SceneObject>> sceneObjectsDeactiveInFly;
    Tweener flyProgressTweener;
    bool autoSaveAfterTween = true;

    /// Coins for one point.
    int DreamCoinsToProp() const { return SavableIntAsset::Get(dreamCoinsToProp, 1); }

    void OnStart() override
    {
        if (flyerTransition) {
            // Remembered before a flight moves it to another parent, so Fly() can put it back.
            defaultFlyerParent = flyerTransition->object->Parent();
            if (const RectTransform* rect = flyerTransition->Get<RectTransform>())
                defaultFlyerAnchoredPosition = rect->AnchoredPosition();
        }
        PointsFlyToDecoCommandBase::OnStart();
    }

private:
    Routine RoutineCommand() override;
    Routine Fly();

    static void SetSceneObjectsActive(const std::vector<Ref<SceneObject>>& objects, bool active)
    {
        for (SceneObject* each : objects)
            if (each)
                each->Active(active);
    }

    Ref<SceneObject> defaultFlyerParent;
    Vec2 defaultFlyerAnchoredPosition;

    DESCRIBE(DreamCoinsFlyToDecoCommand, PointsFlyToDecoCommandBase,
        (dreamCoinsToProp, flyerDreamCoinsCount, flyerPropsCount, flyerTransition, flyToWaypoint,
            flyStartDelay, sceneObjectsDeactiveInFly, flyProgressTweener, autoSaveAfterTween))
};

static void ShowCount(IntBehaviour* number, int count, int most)
{
    if (!number)
        return;
    number->MinValue(0);
    number->MaxValue(most);
    number->Value(count);
}

Routine DreamCoinsFlyToDecoCommand::RoutineCommand()
{
    StoryPoints& points = TempGameData::CurrentStory()->Points();
    const int owned = points.DreamCoin(), rate = DreamCoinsToProp();
    // Left before anything is spent, also if the coins don't make a single point.
    if (!flyerDreamCoinsCount || !flyerTransition || !flyToWaypoint || owned < rate)
        co_return;

    // Whole points only: 10 coins at a rate of 3 give 3 points, and 1 coin stays. A rate of 0
    // gives none and takes no coins.
    const int props = rate == 0 ? 0 : owned / rate;
    SetSceneObjectsActive(sceneObjectsDeactiveInFly, true);
    // Booked before the flight, so stopping the animation loses no points.
    points.Prop(points.Prop() + props);
    points.DreamCoin(owned - rate * props);
    SetupTweenPropCount(props);
    co_await NextFrame();

    // Once more, for a real count that lags a frame behind the story.
    SetupTweenPropCount(props);
    ShowCount(flyerDreamCoinsCount, rate * props, owned);
    ShowCount(flyerPropsCount, props, props);
    co_await WaitPropUiTransitionIn();
    co_await Fly();
    co_await TweenPropCount();
    if (autoSaveAfterTween)
        SaveFileStorage::Active().SaveInBackground();
}

Routine DreamCoinsFlyToDecoCommand::Fly()
{
    const Ref<SceneObject> flyer = flyerTransition->object;
    if (const Canvas* canvas = flyer->GetAbove<Canvas>())
        flyer->SetParent(canvas->object);
    co_await flyerTransition->TransitionInRoutine();
    co_await Seconds(flyStartDelay);
    // They are active through the fade-in and the delay, and vanish as the flight begins.
    SetSceneObjectsActive(sceneObjectsDeactiveInFly, false);

    const Vec3 start = flyer->transform->Position();
    // A fresh run from 0 to 1 that borrows only time and easing, so the configured tweener keeps
    // its state.
    Tweener flight(0, 1, flyProgressTweener.time, flyProgressTweener.easeType);
    while (!flight.IsCompleted()) {
        flight.TimeElapsed(flight.TimeElapsed() + Time::Delta());
        // The start is fixed but the waypoint is read each frame, so a moving goal is followed.
        flyer->transform->Position(Lerp(start, flyToWaypoint->Position(), flight.Value()));
        co_await NextFrame();
    }
    co_await flyerTransition->TransitionOutRoutine();
    // The parent comes first, because the anchored position is relative to it.
    flyer->SetParent(defaultFlyerParent.Get());
    if (RectTransform* rect = flyer->Get<RectTransform>())
        rect->AnchoredPosition(defaultFlyerAnchoredPosition);
}

}
