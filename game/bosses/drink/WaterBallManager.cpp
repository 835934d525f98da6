/*
 * Pours balls in waves, keeps a list of them, and finishes once enough have been consumed. Pour
 * spawns and works out the target from the list, WaterBallRegist fills the list, and Consume and
 * Recycle take balls out, the one raising the count and the other lowering the target. OnFrame
 * derives the touch states from the list, publishes the progress and compares count with target.
 * The range teleporter below walks the same list and sends strays back; it sleeps until the
 * pouring has settled.
 */
#include "game/bosses/drink/WaterBallManager.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/motion/transitions/LookTransitions.h"
#include "framework/values/NumberBehaviour.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerScore.h"

namespace game {

namespace {

// The cap on the target: with a fifth left over, it takes hold above 625 balls.
constexpr int mostToConsume = 500;
constexpr float settlingTime = 1.5f;

// Raises an event only if the state has changed, so that UpdateTouches can call it in each frame.
void Announce(bool& state, bool value, const BoundEvent<>& onStart, const BoundEvent<>& onStop)
{
    if (std::exchange(state, value) != value)
        (value ? onStart : onStop).Raise();
}

}

void WaterBallManager::Initialize()
{
    // Balls on their way in may be out of range, so the check rests until Pour switches it on
    // again.
    if (rangeTeleporter)
        rangeTeleporter->object->Active(false);
    if (!waterBallSpawner)
        return;
    if (auto* widget = spawnFxColorTran ? spawnFxColorTran->Get<ColorTransitionWidget>().Get() : nullptr) {
        widget->ColorIn(baseColor);
        spawnFxColorTran->TransitionIn(true);
    }
    RestartRoutine("Pour", Pour());
}

Routine WaterBallManager::Pour()
{
    onInitializeStart.Raise();
    waterBalls.clear();
    // Counts the balls asked for, not those registered. The last wave may go past the goal: 249
    // poured and a wave of 4 make 253.
    for (float poured = 0; poured < spawnTargetNum;) {
        const int wave = spawnNumEachTurn.RandomValue();
        waterBallSpawner->Spawn(wave);
        poured += static_cast<float>(wave);
        co_await Seconds(spawnTurnInterval.RandomValue());
        // Worked out after the wait, which gives the wave time to register. With 250 balls and 0.2
        // to remain, the target is 250 - 50 = 200. As the list is counted anew after each wave,
        // balls lost during the pouring need no correction.
        if (const int count = static_cast<int>(waterBalls.size()); count > 0)
            targetConsumeCount = Clamp(
                count - RoundToInt(validRemainCountPercentage * static_cast<float>(count)), 0, mostToConsume);
    }
    IsInitializeDone(true);
    co_await Seconds(settlingTime);
    if (rangeTeleporter)
        rangeTeleporter->object->Active(true);
}

void WaterBallManager::IsInitializeDone(bool value)
{
    if (!std::exchange(isInitializeDone, value) && value)
        onInitalizeDone.Raise();
}

void WaterBallManager::WaterBallRegist(Transform* spawned)
{
    WaterBall* ball = spawned ? spawned->GetBelow<WaterBall>().Get() : nullptr;
    if (!ball)
        return;
    // Lets the ball report its death to this manager.
    ball->manager = this;
    Paint(*ball);
    // Only adds the option: a ball that had it switched on by itself keeps it.
    ball->isDrinkableByTint |= isDrinkableByTint;
    // The same ball may be registered twice. It is painted again, but listed once, or it would
    // count double in the target.
    if (!std::ranges::count(waterBalls, ball, &Ref<WaterBall>::Get))
        waterBalls.push_back(ball);
}

void WaterBallManager::Consume(WaterBall* ball)
{
    // Being struck off the list is what makes a ball count, so a second call for the same ball
    // does nothing. Once the goal is reached, further deaths neither count nor score.
    if (isConsumeFinish || !ball || !std::erase(waterBalls, ball))
        return;
    // Adds 1, or 0 while the pouring goes on; the score below rises in either case.
    currentConsumeCount += isInitializeDone;
    if (const Player* player = Player::Instance(); player && player->Score())
        player->Score()->ChangeScoreByType(PlayerScore::ScoreType::Happy, 1);
}

void WaterBallManager::Recycle(WaterBall* ball)
{
    // Before the pouring is done, Pour derives the target from the list itself, and lowering it
    // here would take the ball off twice. Afterwards a target of 200 becomes 199.
    if (std::erase(waterBalls, ball) && isInitializeDone)
        --targetConsumeCount;
}

void WaterBallManager::IsConsumeFinish(bool value)
{
    // Goes on only when the flag turns from off to on.
    if (std::exchange(isConsumeFinish, value) || !value)
        return;
    // The flag is set by now, so the balls that die from this vanishing are turned away by
    // Consume.
    SetAllVanish();
    onConsumeFinished.Raise();
}

void WaterBallManager::SetAllVanish()
{
    // Each ball draws its own delay, so they go one after another rather than at a stroke.
    for (WaterBall* ball : waterBalls)
        if (ball)
            ball->Vanish(vanishDelay.RandomValue());
}

void WaterBallManager::DeadAllBall()
{
    // Walks a copy, because IsDead leads to Consume, which erases from the list and would upset a
    // loop over it.
    for (WaterBall* ball : std::vector(waterBalls))
        if (ball)
            ball->IsDead(true);
}

void WaterBallManager::Recolor(Color& color, Color value)
{
    // The reference is to one of this manager's own colours; an equal value spares repainting the
    // whole list.
    if (color == value)
        return;
    color = value;
    UpdateWaterBallsColor();
}

void WaterBallManager::UpdateWaterBallsColor()
{
    for (WaterBall* ball : waterBalls)
        if (ball)
            Paint(*ball);
}

void WaterBallManager::Paint(WaterBall& ball) const
{
    ball.BaseColor(baseColor);
    ball.TinterColor(tinterColor);
    ball.TintTargetColor = tintTargetColor;
}

void WaterBallManager::UpdateTouches()
{
    bool drinkable = false, undrinkable = false;
    // A ball struck off the list no longer counts as touched, even if the player is still in its
    // trigger. Touching one of each kind switches on all three states; passing straight from one
    // kind to the other leaves the general state on.
    for (const WaterBall* ball : waterBalls)
        if (ball && ball->IsTouching())
            (ball->Drinkable() ? drinkable : undrinkable) = true;
    Announce(hasBallTouchingByPlayer, drinkable || undrinkable, onTouchingStart, onTouchingStop);
    Announce(hasUnDrinkableBallTouchingByPlayer, undrinkable, onTouchingUnDrinkableStart,
        onTouchingUnDrinkableStop);
    Announce(hasDrinkableBallTouchingByPlayer, drinkable, onTouchingDrinkableStart, onTouchingDrinkableStop);
}

void WaterBallManager::OnFrame()
{
    UpdateTouches();
    if (consumeProgressSync) {
        consumeProgressSync->MaxValueAsFloat(static_cast<float>(targetConsumeCount));
        consumeProgressSync->ValueAsFloat(static_cast<float>(currentConsumeCount));
    }
    // Once finished, the comparison must stop: a target raised later would switch the flag off,
    // and the finish could be announced again. A target of zero would be met before anything was
    // drunk.
    if (targetConsumeCount > 0 && !isConsumeFinish)
        IsConsumeFinish(currentConsumeCount >= targetConsumeCount);
}

void WaterBallRangeTeleporter::OnFrame()
{
    // The clock runs only while there is a manager. It starts again from zero after a check, so
    // the pause is at least updatePerSeconds, plus whatever the last frame ran over.
    if (!manager || (lastCheckElapsed += Time::Delta()) < updatePerSeconds)
        return;
    Check();
    lastCheckElapsed = 0;
}

void WaterBallRangeTeleporter::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    DebugLines::Sphere(transform->Position(), raidus, Color::Yellow);
    if (!teleportToWayPoint)
        return;
    DebugLines::Sphere(teleportToWayPoint->Position(), 0.1f, Color::Yellow);
    DebugLines::Ray(teleportToWayPoint->Position(), velocityAfterTeleorted, Color::Yellow);
}

void WaterBallRangeTeleporter::Check()
{
    if (!manager || !teleportToWayPoint)
        return;
    for (const WaterBall* ball : manager->waterBalls) {
        // A ball exactly at the radius is left alone.
        if (!ball || Distance(ball->transform->Position(), transform->Position()) <= raidus)
            continue;
        if (Rigidbody* body = ball->MyRigidbody()) {
            // Moved first and pushed afterwards, so that the push acts from the way point.
            GameEntityTeleporter::Instance()->TeleportSingleRigidbody(
                body, teleportToWayPoint->Position(), Quat::Identity);
            body->AddForce(velocityAfterTeleorted, PushMode::VelocityChange);
        }
    }
}

}
