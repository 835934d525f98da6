#include "engine/physics/Rigidbody.h"
#include "framework/RunOrder.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/hashtags/HashtagStates.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Keeps the man from sweeping away again, with his body or with what he drags along, what he has put where
/// the card wants it: he crawls over it. Only a hand, a kick or its own legs get it out of there.
class PlayerLeavesInPlace : public Component
{
public:
    static constexpr int runOrder = RunOrder::climbing;

    LayerMask ground{1};
    float massScale = 100; ///< With 30 he still sweeps away every third thing.

    void OnPhysicsStep() override
    {
        Release();
        EachInItsPlace([this](GameEntity& thing) {
            Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
            const bool walks = thing.HashtagStates().WalkStateType() == WalkHashtagStateType::Walk;
            if (body && !walks && !thing.PlayerInteractions().HasPicked() && LiesOnGround(thing))
                inPlace.emplace_back(body)->MassScaleForLimbs(massScale);
        });
    }
    void OnDisable() override { Release(); }

private:
    /// What lies on himself would crush him.
    bool LiesOnGround(GameEntity& thing) const
    {
        constexpr float sunk = 0.01f, gap = 0.04f;
        const Bounds& box = thing.PhysicsInfo().GetCachedColliderBounds(true);
        const Vec3 bottom{box.center.x, box.Min().y + sunk, box.center.z};
        return static_cast<bool>(Physics::Raycast(bottom, Vec3::Down, sunk + gap, {ground}));
    }
    void Release()
    {
        for (const Ref<Rigidbody>& body : inPlace)
            if (body)
                body->MassScaleForLimbs(1);
        inPlace.clear();
    }

    std::vector<Ref<Rigidbody>> inPlace;

    DESCRIBE(PlayerLeavesInPlace, Component, (ground, massScale))
};

}
