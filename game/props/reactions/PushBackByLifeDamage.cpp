/*
 * Answers each loss of hit points with a short eased slide. The loss is mapped to a strength from
 * which both distance and duration are read, and a routine moves the walker frame by frame. A new
 * hit replaces a slide that is still running.
 */
#include "framework/values/Ranges.h"
#include "framework/wiring/time/Tweener.h"
#include "game/entities/life/Life.h"
#include "game/locomotion/walker/StickyWalker.h"

namespace game {

/// Lets a walker skid away from whoever hurt it, the farther the more it lost.
class PushBackByLifeDamage : public Component
{
public:
    Ref<Life> life;
    Ref<StickyWalker> stickyWalker; ///< None: the one beside it.
    ClampRangeInt damageToStrength{{1, 3}};
    Curve distanceByDamageStrength{{0, 0.3f}, {1, 1}};
    Curve timeByDamageStrength{{0, 0.3f}, {1, 0.5f}};
    EaseType pushEase = EaseType::easeOutQuad;

    void OnStart() override
    {
        if (!stickyWalker)
            stickyWalker = Get<StickyWalker>();
        if (life && stickyWalker)
            life->HitPointsChanged.Add(this, &PushBackByLifeDamage::OnHitPointsChanged);
        else
            Log::Warning(this, "It lacks its life or its walker, so nothing is pushed back.");
    }

private:
    void OnHitPointsChanged(Life*, float change)
    {
        // Healing comes as a positive change and is passed over.
        if (change < 0 && object->ActiveInHierarchy())
            RestartRoutine("PushBack", PushBack(-change));
    }
    Vec3 AwayFromDamager() const
    {
        if (!life->LastDamager())
            return Vec3::Back;
        // In local space, without height: a damager at (3, 1, 4) gives (-0.6, 0, -0.8).
        const Vec3 damager = transform->PointToLocal(life->LastDamager()->transform->Position());
        return -Vec3{damager.x, 0, damager.z}.Normalized();
    }
    Routine PushBack(float damage)
    {
        const Vec3 direction = AwayFromDamager();
        // With the range 1 to 3, a loss of 2 is strength 0.5. A loss of 1 slides 0.3 in 0.3
        // seconds, a loss of 3 slides 1 in 0.5.
        const float strength = InverseLerp(
            static_cast<float>(damageToStrength.min), static_cast<float>(damageToStrength.max), damage);
        Tweener way(0, distanceByDamageStrength.Evaluate(strength), timeByDamageStrength.Evaluate(strength),
            pushEase);
        float gone = 0;
        do {
            co_await NextFrame();
            // The tween gives the whole way so far, so only what was added since the last frame is
            // moved.
            way.TimeElapsed(way.TimeElapsed() + Time::Delta());
            if (stickyWalker)
                stickyWalker->Move(direction * (way.Value() - gone));
            gone = way.Value();
        } while (!way.IsCompleted());
    }

    DESCRIBE(PushBackByLifeDamage, Component,
        (life, stickyWalker, damageToStrength, distanceByDamageStrength, timeByDamageStrength, pushEase))
};

}
