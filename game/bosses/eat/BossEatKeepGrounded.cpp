/*
 * Keeps some of the eat boss's pinned elements near the floor while the dream is played. At
 * intervals OnFrame measures the undersides of the kinematic ones, and if too few are low it
 * starts a routine that shifts them down together in physics steps. Nothing is measured while that
 * routine runs, so two descents can't overlap.
 */
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "framework/wiring/time/Tweener.h"
#include "game/bosses/eat/BossEat.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Lowers what hangs in the air of the eat boss beside it, so that there is always something within reach.
/// One crumb that lies apart isn't enough: nobody thinks of it while all the others hang overhead.
class BossEatKeepGrounded : public Component
{
public:
    float maxHeightAboveGround = 0.2f; ///< Above this it is lowered,
    float targetHeight = 0.11f;        ///< to this.
    float checkInterval = 0.5f;
    float moveSpeed = 1;
    bool logInfo = false;

    BossEat* Eat() const { return Get<BossEat>(); }

    void OnFrame() override
    {
        if (!IsRunning("Lower") && Time::Now() - lastCheckTime >= checkInterval)
            CheckGrounded();
    }

private:
    static bool IsPinned(const Rigidbody* body) { return body && body->Kinematic(); }

    void CheckGrounded()
    {
        // Stamped before the early returns, so a boss that isn't ready is also asked just once per
        // interval.
        lastCheckTime = Time::Now();
        const BossEat* eat = Eat();
        if (!eat || !eat->ReadyToPlay() || eat->HasCompleted() || eat->ElementEntities().empty())
            return;
        std::vector<float> heights;
        for (GameEntity* element : eat->ElementEntities()) {
            if (!element || std::ranges::none_of(element->PhysicsInfo().Rigidbodies(), IsPinned))
                continue;
            // Empty bounds have no underside to measure. The heights are plain y values, so the
            // floor counts as y = 0.
            if (const Bounds bounds = element->GetCachedBoundsSafely(); bounds.Size() != Vec3::Zero)
                heights.push_back(bounds.Min().y);
        }
        constexpr size_t enough = 3;
        const size_t count = heights.size();
        std::ranges::sort(heights);
        // The third lowest underside decides, or the highest if there are fewer than three. With
        // 0.1, 0.5, 0.9 and 2 it is 0.9, which starts a descent of 0.79 although one element is
        // already low.
        const float lowest = count == 0 ? Unlimited : heights[std::min(enough, count) - 1];
        if (logInfo)
            Log::Info(this, "{0}: {1} = {2:f2}, {3} = {4}", "CheckGrounded", "minY", lowest,
                "validElementCount", count);
        if (count == 0 || lowest <= maxHeightAboveGround)
            return;
        if (logInfo)
            Log::Info(this, "KeepGrounded");
        StartRoutine("Lower", Lower(targetHeight - lowest));
    }

    Routine Lower(float offset)
    {
        // Keeps the duration finite and positive if moveSpeed is zero or negative.
        constexpr float leastSpeed = 0.001f;
        Tweener way(0, offset, std::abs(offset) / std::max(moveSpeed, leastSpeed), EaseType::linear);
        while (offset != 0 && !way.IsCompleted()) {
            co_await PhysicsStep();
            const float before = way.Value();
            way.TimeElapsed(way.TimeElapsed() + Time::PhysicsStep());
            MoveAll(Vec3::Up * (way.Value() - before));
        }
    }

    // An element that the step would bring below targetHeight less 0.01 stays put, so low ones
    // wait while higher ones come down.
    void MoveAll(Vec3 step) const
    {
        if (const BossEat* eat = Eat())
            for (GameEntity* element : eat->ElementEntities())
                if (element && element->GetCachedBoundsSafely().Min().y + step.y >= targetHeight - 0.01f)
                    for (Rigidbody* body : element->PhysicsInfo().Rigidbodies())
                        if (IsPinned(body))
                            body->MovePosition(body->Position() + step);
    }

    float lastCheckTime = 0;

    DESCRIBE(BossEatKeepGrounded, Component,
        (maxHeightAboveGround, targetHeight, checkInterval, moveSpeed, logInfo), (Eat))
};

}
