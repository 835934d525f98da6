/*
 * Turns damage, healing and a changed maximum into changes of one number, and answers that
 * number's change signal with the events for wounds and death. Reports go to the listeners of this
 * life first, then to everybody through the Messenger.
 */
#include "game/entities/life/Life.h"
#include "framework/wiring/Messenger.h"

namespace game {

// An error of some listener must not reach who hurt the life, as that would forget the hit and repeat it.
template<class Info>
static void Announce(const char* message, const Info& info)
{
    try {
        Messenger::Broadcast(message, std::make_shared<Info>(info), MessengerMode::DONT_REQUIRE_LISTENER);
    } catch (...) {
        Log::CaughtException(info.targetLife);
    }
}

FloatBehaviour* Life::HitPoints()
{
    if (!hitPoints) {
        hitPoints = object->Add<FloatBehaviour>();
        hitPoints->MaxValue(maxHitPoints);
        hitPoints->Value(maxHitPoints);
    }
    return hitPoints;
}

void Life::MaxHitPoints(float value)
{
    FloatBehaviour* number = HitPoints();
    // The number was fetched before this, so one made just now starts at the old maximum. From 10
    // to 15 the gain is 5 and is healed; from 10 to 6 it is -4 and nothing is healed.
    const float gain = value - std::exchange(maxHitPoints, value);
    number->MaxValue(value);
    if (gain > 0)
        ApplyHeal(gain);
}

bool Life::ApplyDamage(
    float amount, Vec3 worldDirection, const LifeAlliance* damagerAlliance, SceneObject* applier)
{
    const bool success = !immortal && !Dead() &&
        (!alliance || !damagerAlliance || alliance->CanTakeDamageFrom(damagerAlliance));
    // Success is settled before the subtraction, so the hit that kills is still reported as one
    // that counted.
    const ApplyDamageInfo info{this, applier, success, amount, worldDirection};
    if (success) {
        // Set before the hit points drop, so that listeners of Killed can already ask who did it.
        lastDamager = applier;
        HitPoints()->Subtract(amount);
    }
    DamageApplied.Raise(info);
    Announce(MessageDamageApplied, info);
    return success;
}

void Life::ApplyHeal(float amount)
{
    const ApplyHealInfo info{this, amount};
    HitPoints()->Add(amount);
    HealApplied.Raise(info);
    Announce(MessageHealApplied, info);
}

void Life::OnEnable() { HitPoints()->ValueAsFloatChanged.Add(this, &Life::OnHitPointsChanged); }

void Life::OnDisable()
{
    if (hitPoints)
        hitPoints->ValueAsFloatChanged.Remove(this, &Life::OnHitPointsChanged);
}

void Life::OnDeactivated()
{
    // The wait ends with the object, and nobody else would clear the flag.
    if (std::exchange(isImmortalForTime, false))
        immortal = false;
}

void Life::OnHitPointsChanged(NumberBehaviour* number, float change)
{
    HitPointsChanged.Raise(this, change);
    if (!number->ValueReachedMin())
        return;
    Killed.Raise(this);
    onKill.Raise();
    // A listener may have destroyed this life by now.
    if (destroyOnKill && IsAlive())
        Destroy(object, destroyDelay);
}

Routine Life::StayImmortal(float time)
{
    // The second flag marks immortality that came from here, so that OnDeactivated() leaves one
    // alone that was set by other means.
    immortal = isImmortalForTime = true;
    co_await Seconds(time);
    immortal = isImmortalForTime = false;
}

}
