// What becomes of the man when he rams something that lives.
#include "game/entities/life/LifeDamageTrigger.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/locomotion/walker/StickyWalkerBonusVelocity.h"
#include "game/player/Player.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/props/Collectable.h"

namespace game {

/// Bounces him back when the dash beside it hurts something, and ends or prolongs that dash.
class PlayerActionDashDamagerController : public Component
{
public:
    // What a hit does to the running dash; the kind of target decides which of the three settings
    // applies.
    struct DashHitRechargeSetting
    {
        bool stopDash = true;
        bool recharge = true; ///< Unless it is stopped.

        DESCRIBE(DashHitRechargeSetting, void, (stopDash, recharge))
    };

    Ref<LifeDamager> damager;
    DashHitRechargeSetting hitDefaultRechrage, killRecharge, hitCollectableRechrage;
    // Speed of the dash in, speed of the push out: by default 0 gives 0.3 and 0.6 gives 1.
    Curve dashSpeedToPushBackSpeed{{0, 0.3f}, {0.6f, 1}};
    float pushBackTime = 1.5f;
    // Seconds for which the damage trigger rests after a hit.
    float pushBackDisableDamagerTime = 1;
    bool logInfo = false;

    void OnEnable() override
    {
        if (!damager)
            return;
        damager->DamageApplied.Add(this, &PlayerActionDashDamagerController::OnDamageApplied);
        // OnDisable leaves the trigger as it is, so it may still be off from a hit shortly before.
        SwitchTrigger(true);
    }
    void OnDisable() override
    {
        if (damager)
            damager->DamageApplied.Remove(this, &PlayerActionDashDamagerController::OnDamageApplied);
    }

private:
    void OnDamageApplied(LifeDamager*, Life* target, float, bool success)
    {
        PlayerActionDash* dash = Get<PlayerActionDash>();
        if (!success || !dash)
            return;
        // The push follows whether the dash then ends or goes on, and its strength comes from the
        // speed at the moment of the hit.
        PushBack(dashSpeedToPushBackSpeed.Evaluate(dash->CurrentMoveSpeed()));
        // Death is asked first, so a collectable that dies from the hit counts as a kill.
        const DashHitRechargeSetting& setting = target->Dead() ? killRecharge
            : target->Get<Collectable>()                       ? hitCollectableRechrage
                                                               : hitDefaultRechrage;
        if (setting.stopDash)
            dash->StopAtion();
        else if (setting.recharge)
            dash->RechargeDash();
    }
    void PushBack(float speed)
    {
        const Player* player = GetAbove<Player>();
        if (!player || !player->Walker())
            return;
        // Made at the first push and used again for later ones. Fade-in and duration are zero,
        // which leaves the fade-out alone to shape the push.
        if (!pushBackBonusVelocity) {
            pushBackBonusVelocity = object->Add<StickyWalkerBonusVelocity>();
            pushBackBonusVelocity->stickyWalker = player->Walker();
            pushBackBonusVelocity->localVelocity = {};
            pushBackBonusVelocity->fadeInTime = pushBackBonusVelocity->duration = 0;
        }
        // A push still under way is ended before its values change, so the new hit starts with its
        // own speed.
        pushBackBonusVelocity->Stop();
        pushBackBonusVelocity->worldVelocity = -player->Walker()->Crawler()->DirForward() * speed;
        pushBackBonusVelocity->fadeOutTime = pushBackTime;
        pushBackBonusVelocity->Play();
        // Another hit during the rest starts it over, so the full time counts from the latest hit.
        RestartRoutine("RestDamager", RestDamager());
        if (logInfo)
            Log::Info(this, "Push back by speed: {0:0.00}, duratim: {1:0.0}", speed, pushBackTime);
    }
    Routine RestDamager()
    {
        SwitchTrigger(false);
        co_await Seconds(pushBackDisableDamagerTime);
        SwitchTrigger(true);
    }
    void SwitchTrigger(bool value) const
    {
        // Without a damager, or without a trigger beside it, there is nothing to switch.
        if (LifeDamageTrigger* trigger = damager ? damager->Get<LifeDamageTrigger>().Get() : nullptr)
            trigger->Enabled(value);
    }

    Ref<StickyWalkerBonusVelocity> pushBackBonusVelocity;

    DESCRIBE(PlayerActionDashDamagerController, Component,
        (damager, hitDefaultRechrage, killRecharge, hitCollectableRechrage, dashSpeedToPushBackSpeed,
            pushBackTime, pushBackDisableDamagerTime, logInfo))
};

/// Toolbox: Makes his damage go the way that he rolls, and nudges him away from what he hits.
class PlayerActionRollDamagerController : public Component
{
public:
    std::vector<Ref<LifeDamager>> damagers;
    // A distance for one hit and not a speed: it goes to Move without being multiplied by time.
    float damagePushBack = 0.2f;
    // Also nudges him when the hit did no damage.
    bool pushBackOnFailedDamage = true;

    void OnEnable() override
    {
        const Player* player = GetAbove<Player>();
        // Looked up again at each enabling; without a walker, both the frame update and the nudge
        // do nothing.
        walker = player ? player->Walker() : nullptr;
        for (const Ref<LifeDamager>& damager : damagers)
            if (damager)
                damager->DamageApplied.Add(this, &PlayerActionRollDamagerController::OnDamageApplied);
    }
    void OnDisable() override
    {
        for (const Ref<LifeDamager>& damager : damagers)
            if (damager)
                damager->DamageApplied.Remove(this, &PlayerActionRollDamagerController::OnDamageApplied);
    }
    void OnFrame() override
    {
        // At half strength or less the trigger keeps its last direction. A strength of 0.8 points
        // it right, -0.8 points it left, and 0.3 changes nothing.
        if (!walker || std::abs(walker->SidewardStrength()) <= 0.5f)
            return;
        for (const Ref<LifeDamager>& damager : damagers)
            if (LifeDamageTrigger* trigger = damager ? damager->Get<LifeDamageTrigger>().Get() : nullptr)
                trigger->direction = Vec3::Right * Sign(walker->SidewardStrength());
    }

private:
    void OnDamageApplied(LifeDamager* damager, Life* target, float, bool success)
    {
        if (!walker || !(success || pushBackOnFailedDamage))
            return;
        // Judged in the damager's own space, so it holds whichever way he faces. A target at x =
        // 0.3 moves him 0.2 to the left; one exactly in the middle counts as right.
        const bool isToTheRight = damager->transform->PointToLocal(target->transform->Position()).x >= 0;
        walker->Move((isToTheRight ? Vec3::Left : Vec3::Right) * damagePushBack);
    }

    Ref<StickyWalker> walker;

    DESCRIBE(PlayerActionRollDamagerController, Component, (damagers, damagePushBack, pushBackOnFailedDamage))
};

}
