/*
 * Makes one crawler step out of strengths, speeds and scalers. UpdateCrawler turns the crawler
 * first and then moves it, using up the turn limit and the extra movement that were gathered since
 * the last step.
 */
#include "game/locomotion/walker/StickyWalker.h"

namespace game {

Ref<Crawler> StickyWalker::Crawler() const
{
    if (!crawler)
        crawler = Get<class Crawler>();
    return crawler;
}

void StickyWalker::UpdateCrawler(float deltaTime)
{
    const Ref<class Crawler> driven = Crawler();
    const float turnRate = turnSpeed * turnSpeedScaler.Value();
    // At 30 degrees per second and full strength, a step of 0.02 seconds turns 0.6 degrees, or
    // just 0.2 if TurnToTargetForward found no more left.
    driven->TurnDirForward(Clamp(turnStrength * turnRate * deltaTime, -maxTurnDeltaAngle, maxTurnDeltaAngle));
    // The limit holds for one step, while the turn strength stays.
    maxTurnDeltaAngle = Unlimited;

    // Move gives a distance, so it becomes a velocity here and a distance again below: 0.1 in 0.02
    // seconds is 5. A step without time drops it.
    bonusMovementVelocity = deltaTime > 0 ? bonusMovement / deltaTime : Vec3();
    bonusMovement = {};
    localVelocity = Vec3(sidewardStrength * sidewardSpeed * sidewardSpeedScaler.Value(), 0,
                        forwardStrength * forwardSpeed * forwardSpeedScaler.Value()) +
        bonusMovementVelocity;
    driven->MoveAlongDirForward(localVelocity * deltaTime);

    if (logInfo)
        Log::Info(this, "Local Velocity = {0:f2}, Turn Strength = {1:0.0}, Turn Speed = {2:0.0}",
            localVelocity, turnStrength, turnRate);
}

void StickyWalker::TurnToTargetForward(Vec3 targetForward, float absTurnStrength)
{
    const class Crawler& driven = *Crawler();
    // Cleared first, so that both early returns leave the walker not turning.
    turnStrength = 0;
    const Vec3 wanted = ProjectOnPlane(targetForward, driven.GroundNormal());
    if (wanted == Vec3::Zero) {
        Log::Warning(object, "targetForward {0:f2} is totally along Crawler.GroundNormal, cannot turn to it.",
            targetForward);
        return;
    }
    if (driven.DirForward() == wanted.Normalized())
        return;
    const float angle = SignedAngle(driven.DirForward(), targetForward, driven.GroundNormal());
    maxTurnDeltaAngle = std::abs(angle);
    turnStrength = angle > 0 ? absTurnStrength : -absTurnStrength;
}

void StickyWalker::OnDisable()
{
    forwardStrength = 0;
    bonusMovement = localVelocity = {};
}

}
