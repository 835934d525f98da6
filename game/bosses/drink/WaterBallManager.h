/*
 * Declares the manager that pours and counts the balls, and the teleporter that keeps them in
 * range. A caller sets colours and amounts and then calls Initialize; the spawner's event hands
 * over the balls, and from then on the list of registered balls is what both classes work from.
 * Progress comes out through consumeProgressSync, the events and the read-only touch states. The
 * counters are private, and the balls change them only through Consume and Recycle.
 */
#pragma once
#include "engine/core/Component.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace framework {
class NumberBehaviour;
class TemplateSpawner;
class WidgetTransitionManager;
}

namespace game {

class WaterBall;
class WaterBallRangeTeleporter;

/// Pours the drops of the drink boss, colours them, and counts those that he has drunk.
class WaterBallManager : public Component
{
public:
    BoundEvent<> onInitializeStart, onInitalizeDone, onConsumeFinished;
    // Three pairs: for touching at all, for balls that can't be drunk, and for those that can.
    // UpdateTouches raises them in this order within a frame.
    BoundEvent<> onTouchingStart, onTouchingStop, onTouchingUnDrinkableStart, onTouchingUnDrinkableStop,
        onTouchingDrinkableStart, onTouchingDrinkableStop;
    std::vector<Ref<WaterBall>> waterBalls;  ///< Registered, and not yet consumed.
    // A share from 0 to 1. At 0 the whole list must be drunk; at 1 the target is zero, and OnFrame
    // doesn't finish by itself.
    float validRemainCountPercentage = 0.2f; ///< The share that he may leave.
    // Gets the target as its maximum and the count as its value in each frame, so what others
    // write to it doesn't last.
    Ref<NumberBehaviour> consumeProgressSync;
    // Drawn anew for each ball in SetAllVanish, in seconds.
    RandomRangeFloat vanishDelay{{0.05f, 0.3f}};
    Ref<WidgetTransitionManager> spawnFxColorTran;
    bool isDrinkableByTint = false;
    Color baseColor, tinterColor, tintTargetColor;
    Ref<TemplateSpawner> waterBallSpawner; ///< Its event must call `WaterBallRegist`.
    // The number of balls to ask the spawner for; the last wave may go over it.
    float spawnTargetNum = 250;
    // The wait after a wave, in seconds. With waves of 2 to 4, the default 250 take between 63 and
    // 125 waves, so the pouring lasts from about 3 to 19 seconds.
    RandomRangeFloat spawnTurnInterval{{0.05f, 0.15f}};
    RandomRangeInt spawnNumEachTurn{{2, 4}};
    Ref<WaterBallRangeTeleporter> rangeTeleporter;

    /// Begins to pour.
    void Initialize();
    void WaterBallRegist(Transform* spawned);
    void TinterRegist(Transform*) {}
    /// It counts only once all are poured.
    void Consume(WaterBall* ball);
    /// Forgets one that is lost, so that he needn't drink it.
    void Recycle(WaterBall* ball);
    // The balls drain away after their delays, whereas DeadAllBall ends them at once.
    void SetAllVanish();
    void DeadAllBall();

    Color BaseColor() const { return baseColor; }
    // A new colour reaches the listed balls immediately, and later ones as they register. The
    // three colour setters share Recolor for this.
    void BaseColor(Color value) { Recolor(baseColor, value); }
    Color TinterColor() const { return tinterColor; }
    void TinterColor(Color value) { Recolor(tinterColor, value); }
    Color TintTargetColor() const { return tintTargetColor; }
    void TintTargetColor(Color value) { Recolor(tintTargetColor, value); }
    void UpdateWaterBallsColor();

    bool IsInitializeDone() const { return isInitializeDone; }
    // Marks the end of the pouring. From then on Consume counts and Recycle lowers the target;
    // onInitalizeDone is raised only as it switches on.
    void IsInitializeDone(bool value);
    bool IsConsumeFinish() const { return isConsumeFinish; }
    // Switching it on makes the remaining balls vanish before onConsumeFinished is raised.
    void IsConsumeFinish(bool value);
    int TargetConsumeCount() const { return targetConsumeCount; }
    // While the pouring goes on, the next wave replaces this value; one set afterwards stays, less
    // what Recycle takes off.
    void TargetConsumeCount(int value) { targetConsumeCount = value; }
    bool IsDrinkableByTint() const { return isDrinkableByTint; }
    // Reaches balls that register from now on; those already listed keep what they have.
    void IsDrinkableByTint(bool value) { isDrinkableByTint = value; }
    float SpawnTargetNum() const { return spawnTargetNum; }
    // The pouring compares with this before each wave, so a change takes effect while it runs.
    void SpawnTargetNum(float value) { spawnTargetNum = value; }
    bool HasBallTouchingByPlayer() const { return hasBallTouchingByPlayer; }
    bool HasUnDrinkableBallTouchingByPlayer() const { return hasUnDrinkableBallTouchingByPlayer; }
    bool HasDrinkableBallTouchingByPlayer() const { return hasDrinkableBallTouchingByPlayer; }

    void OnFrame() override;

private:
    Routine Pour();
    void Recolor(Color& color, Color value);
    void Paint(WaterBall& ball) const;
    void UpdateTouches();

    // The target of 10 stands until the first wave has registered. It can't be met before then, as
    // nothing counts during the first pouring.
    int currentConsumeCount = 0, targetConsumeCount = 10;
    bool isInitializeDone = false, isConsumeFinish = false;
    bool hasBallTouchingByPlayer = false, hasUnDrinkableBallTouchingByPlayer = false,
         hasDrinkableBallTouchingByPlayer = false;

    DESCRIBE(WaterBallManager, Component,
        (onInitializeStart, onInitalizeDone, onConsumeFinished, onTouchingStart, onTouchingStop,
            onTouchingUnDrinkableStart, onTouchingUnDrinkableStop, onTouchingDrinkableStart,
            onTouchingDrinkableStop, waterBalls, validRemainCountPercentage, consumeProgressSync, vanishDelay,
            spawnFxColorTran, isDrinkableByTint, baseColor, tinterColor, tintTargetColor, waterBallSpawner,
            spawnTargetNum, spawnTurnInterval, spawnNumEachTurn, rangeTeleporter),
        (Initialize, WaterBallRegist, TinterRegist, SetAllVanish, DeadAllBall, (void(Color))BaseColor,
            (void(Color))TinterColor, (void(Color))TintTargetColor, UpdateWaterBallsColor,
            (void(bool))IsDrinkableByTint, (void(float))SpawnTargetNum, (bool() const)IsInitializeDone,
            (bool() const)IsConsumeFinish, (int() const)TargetConsumeCount, HasBallTouchingByPlayer,
            HasUnDrinkableBallTouchingByPlayer, HasDrinkableBallTouchingByPlayer))
};

/// Brings the drops back that have rolled too far.
class WaterBallRangeTeleporter : public Component
{
public:
    Ref<WaterBallManager> manager;
    // Measured from this object's position to the ball's, in world units. At the default of zero,
    // a ball anywhere but at the very centre counts as a stray.
    float raidus = 0;
    Ref<Transform> teleportToWayPoint;
    // Added to the ball's velocity in world axes, whatever way the way point is turned.
    Vec3 velocityAfterTeleorted;
    float updatePerSeconds = 1; ///< Seconds between two checks.

    void Check();

    void OnFrame() override;
    void OnDrawGuides(bool isPicked) override;

private:
    float lastCheckElapsed = 0;

    DESCRIBE(WaterBallRangeTeleporter, Component,
        (manager, raidus, teleportToWayPoint, velocityAfterTeleorted, updatePerSeconds), (Check))
};

}
