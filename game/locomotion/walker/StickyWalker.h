#pragma once
#include "framework/RunOrder.h"
#include "framework/values/NumberStack.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// Turns the wish to move into motion: others write how strongly it wants to go and turn, and it drives the
/// crawler beside it.
class StickyWalker : public Component
{
public:
    static constexpr int runOrder = RunOrder::walkers;

    float forwardSpeed = 2;
    NumberScaler forwardSpeedScaler;
    float sidewardSpeed = 2;
    NumberScaler sidewardSpeedScaler;
    float turnSpeed = 30; ///< Degrees per second.
    NumberScaler turnSpeedScaler;
    bool logInfo = false;

    // Wishes, normally from -1 to 1; positive is ahead and to the right.
    float ForwardStrength() const { return forwardStrength; }
    void ForwardStrength(float value) { forwardStrength = value; }
    float SidewardStrength() const { return sidewardStrength; }
    void SidewardStrength(float value) { sidewardStrength = value; }
    float TurnStrength() const { return turnStrength; }
    void TurnStrength(float value) { turnStrength = value; }

    float ForwardSpeed() const { return forwardSpeed; }
    void ForwardSpeed(float value) { forwardSpeed = value; }
    float SidewardSpeed() const { return sidewardSpeed; }
    void SidewardSpeed(float value) { sidewardSpeed = value; }
    float TurnSpeed() const { return turnSpeed; }
    void TurnSpeed(float value) { turnSpeed = value; }
    void SetForwardSpeed(NumberBehaviour* number) { forwardSpeed = number ? number->ValueAsFloat() : 0; }
    void SetForwardSpeed(float value) { forwardSpeed = value; }

    /// Of the last step, in the ground's frame: X right, Y off the ground, Z ahead.
    Vec3 LocalVelocity() const { return localVelocity; }
    /// The part of it that came from `Move`.
    Vec3 BonusMovementVelocity() const { return bonusMovementVelocity; }
    void BonusMovementVelocity(Vec3 value) { bonusMovementVelocity = value; }
    Ref<class Crawler> Crawler() const;

    /// Goes so much farther in the next step, in the ground's frame.
    void Move(Vec3 localDeltaMovement) { bonusMovement += localDeltaMovement; }
    /// Wishes to turn toward a direction of the world, and in the next step not beyond it. Call it each step.
    void TurnToTargetForward(Vec3 targetForward, float absTurnStrength);
    /// One step of walking; it runs by itself in each physics step.
    void UpdateCrawler(float deltaTime);

    void OnPhysicsStep() override { UpdateCrawler(Time::Delta()); }
    void OnDisable() override;

private:
    float forwardStrength = 0, sidewardStrength = 0, turnStrength = 0;
    Vec3 bonusMovement, bonusMovementVelocity, localVelocity;
    float maxTurnDeltaAngle = Unlimited;
    mutable Ref<class Crawler> crawler;

    DESCRIBE(StickyWalker, Component,
        (forwardSpeed, forwardSpeedScaler, sidewardSpeed, sidewardSpeedScaler, turnSpeed, turnSpeedScaler,
            logInfo),
        ((void(float))ForwardStrength, (void(float))SidewardStrength, (void(float))TurnStrength,
            (void(float))ForwardSpeed, (void(float))SidewardSpeed, (void(float))TurnSpeed,
            (void(NumberBehaviour*))SetForwardSpeed, (void(float))SetForwardSpeed, LocalVelocity,
            (void(Vec3))BonusMovementVelocity, Move, UpdateCrawler, Crawler))
};

}
