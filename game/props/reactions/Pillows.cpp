// What makes a pillow flatten, bounce and burst.
#include "engine/physics/Rigidbody.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Events.h"
#include "game/entities/life/Life.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

/// Flattens with each squeeze, and springs back after a quiet moment.
class PillowSqueezer : public Component
{
public:
    // The scale at strength 1; lesser strengths lie between this and full size.
    Vec3 maxStrengthScale{1, 0.1f, 1};
    SmoothVector3 smoothScale{0.1f, 0.2f, Vec3::One, 10, 0};
    float releaseDelay = 3; ///< The quiet moment.
    Curve strengthToReleaseVelocity{{0, 0}, {1, 4}};
    Vec3 releaseVelocityDir = Vec3::Up; ///< Local.
    float releaseDuration = 3;          ///< So long it ignores squeezes afterwards.
    BoundEvent<> onReleaseStart, onReleaseEnd;
    FloatEvent onStrengthChange, onSqueeze, onReleaseProgressChange;

    float Strength() const { return strength; }
    void Strength(float value) { Set(strength, value, onStrengthChange); }
    float ReleaseProgress() const { return releaseProgress; }
    void ReleaseProgress(float value) { Set(releaseProgress, value, onReleaseProgressChange); }
    // Full progress stands for the whole release, from the kick until Recover sets it back to 0.
    bool IsReleasing() const { return releaseProgress >= 1; }

    void Squeeze(float deltaStrength)
    {
        if (IsReleasing())
            return;
        Strength(strength + deltaStrength);
        // Each squeeze starts the quiet moment over, so steady squeezing holds off the release.
        ReleaseProgress(0);
        onSqueeze.Raise(deltaStrength);
    }

    void OnEnable() override
    {
        // Full progress with no routine would ignore squeezes for good. That can come about if the
        // object was inactive at the release, so the recovery is started here.
        if (IsReleasing() && !IsRunning("Recover"))
            StartRoutine("Recover", Recover());
    }
    void OnStart() override
    {
        if (!Get<Rigidbody>())
            Log::Warning(this, "The pillow has no Rigidbody, so it can't bounce.");
    }
    void OnFrame() override
    {
        // An unsqueezed pillow never counts toward a release.
        if (strength > 0 && !IsReleasing())
            WaitForQuiet();
        if (IsReleasing())
            smoothScale.InertiaToDefaultValue();
        else
            smoothScale.FollowToTargetValue(Lerp(Vec3::One, maxStrengthScale, strength));
        if (smoothScale.Value() != transform->LocalScale())
            transform->LocalScale(smoothScale.Value());
    }

private:
    static void Set(float& share, float value, const FloatEvent& changed)
    {
        // Compares after clamping: 0.9 + 0.3 is stored as 1, and a further squeeze at 1 raises no
        // change.
        if (std::exchange(share, Clamp01(value)) != Clamp01(value))
            changed.Raise(share);
    }

    void WaitForQuiet()
    {
        constexpr float fallbackDelay = 0.1f;
        // A delay of 0 or less can't be divided by, so the field itself is replaced.
        if (releaseDelay <= 0)
            releaseDelay = fallbackDelay;
        // With a delay of 3 each frame adds a third of its time, which reaches 1 after 3 quiet
        // seconds.
        ReleaseProgress(releaseProgress + Time::Delta() / releaseDelay);
        if (IsReleasing())
            Release();
    }
    void Release()
    {
        // The kick needs the strength that was gathered, so it must come before the reset below.
        if (Rigidbody* body = Get<Rigidbody>())
            body->AddLocalForce(
                releaseVelocityDir * strengthToReleaseVelocity.Evaluate(strength), PushMode::VelocityChange);
        onReleaseStart.Raise();
        Strength(0);
        // A listener may have switched the object off; then OnEnable starts the recovery later.
        if (object->ActiveInHierarchy())
            RestartRoutine("Recover", Recover());
    }
    Routine Recover()
    {
        co_await Seconds(releaseDuration);
        // Squeezes are accepted again before the end is told, so a listener may squeeze at once.
        ReleaseProgress(0);
        onReleaseEnd.Raise();
    }

    float strength = 0, releaseProgress = 0;

    DESCRIBE(PillowSqueezer, Component,
        (maxStrengthScale, smoothScale, releaseDelay, strengthToReleaseVelocity, releaseVelocityDir,
            releaseDuration, onReleaseStart, onReleaseEnd, onStrengthChange, onSqueeze,
            onReleaseProgressChange),
        ((void(float))Strength, (void(float))ReleaseProgress, IsReleasing, Squeeze))
};

/// Squeezes a pillow when a player who rolls sideways hurts its life.
class PillowSqueezeByLifeDamage : public Component
{
public:
    Ref<Life> life;
    Ref<PillowSqueezer> squeezer;
    // Damage of 10 gives 2, though the pillow's strength stops at 1.
    Curve damageToSqueezeStrength{{0, 0}, {10, 2}};

    void OnEnable() override
    {
        // Paired with the removal in OnDisable, so that enabling again doesn't listen twice.
        if (life)
            life->DamageApplied.Add(this, &PillowSqueezeByLifeDamage::OnDamageApplied);
    }
    void OnStart() override
    {
        if (!life || !squeezer)
            Log::Warning(this, "It lacks its life or its pillow, so nothing is squeezed.");
    }
    void OnDisable() override
    {
        if (life)
            life->DamageApplied.Remove(this, &PillowSqueezeByLifeDamage::OnDamageApplied);
    }

private:
    static bool IsRolling(const Player* player)
    {
        // Either side counts, as the sign is dropped.
        return player && player->Walker() && std::abs(player->Walker()->SidewardStrength()) > 0.5f;
    }
    void OnDamageApplied(const Life::ApplyDamageInfo& damage)
    {
        // The damager may be a part of the player, so the player is looked for above it.
        if (!squeezer || !damage.damager || !IsRolling(damage.damager->GetAbove<Player>()))
            return;
        // A squeeze of 0 must not get through: it would flatten nothing, yet restart the pillow's
        // quiet moment.
        if (const float squeeze = damageToSqueezeStrength.Evaluate(damage.amount); squeeze > 0)
            squeezer->Squeeze(squeeze);
    }

    DESCRIBE(PillowSqueezeByLifeDamage, Component, (life, squeezer, damageToSqueezeStrength))
};

/// Bursts its object when it is told to.
class PillowBreakByCommand : public Component
{
public:
    BoundEvent<> onBreak;
    float destroyDelay = 0;

    void Break()
    {
        // Told before the destruction is asked for, so listeners still find the object whole.
        onBreak.Raise();
        destroyDelay > 0 ? Destroy(object, destroyDelay) : Destroy(object);
    }

    DESCRIBE(PillowBreakByCommand, Component, (onBreak, destroyDelay), (Break))
};

}
