/*
 * Feeds a walker extra distance in each physics step, rising, holding and then fading.
 */
#include "game/locomotion/walker/StickyWalkerBonusVelocity.h"

namespace game {

void StickyWalkerBonusVelocity::OnEnable()
{
    if (playOnAwake)
        Play();
}

/// What a phase runs over its time is taken from the next.
Routine StickyWalkerBonusVelocity::ApplyBonusVelocity()
{
    float time = 0;
    // With a fade of 0.05 and steps of 0.02, the third step ends at 0.06 and hands 0.01 on.
    while (time < fadeInTime) {
        co_await PhysicsStep();
        time += Time::PhysicsStep();
        Push(time / fadeInTime);
    }
    time -= fadeInTime;
    while (looping || time < duration) {
        co_await PhysicsStep();
        time += Time::PhysicsStep();
        Push(1);
    }
    time -= duration;
    while (time < fadeOutTime) {
        co_await PhysicsStep();
        time += Time::PhysicsStep();
        Push(1 - time / fadeOutTime);
    }
}

void StickyWalkerBonusVelocity::Push(float strength) const
{
    // Move expects a distance in the walker's frame, hence the turned world velocity and the step
    // time.
    if (stickyWalker)
        stickyWalker->Move((localVelocity + stickyWalker->transform->VectorToLocal(worldVelocity)) *
            (Clamp01(strength) * Time::PhysicsStep()));
}

}
