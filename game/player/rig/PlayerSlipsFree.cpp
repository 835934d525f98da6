#include "engine/physics/Collider.h"
#include "framework/RunOrder.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/rig/PlayerRigFollowBody.h"

namespace game {

/// The man's last way out: a bone that a heavy thing pins down slips through it, once all his tries have got
/// him nowhere. Walls and what is fixed always hold.
class PlayerSlipsFree : public Component
{
public:
    static constexpr int runOrder = RunOrder::climbing;

    LayerMask pinning{1};
    int tries = 3;     ///< So often he is held back,
    float near = 0.8f; ///< so near to one place.

    void OnStart() override { follow = Get<PlayerRigFollowBody>(); }
    void OnPhysicsStep() override
    {
        std::erase_if(slipping, [](const Pair& pair) {
            const bool isFree = !pair.bone || !pair.thing || !pair.bone->EnabledAndActive() ||
                !pair.bone->WorldShape().IsWithin(pair.thing->WorldShape(), 3 * touching);
            if (isFree && pair.bone && pair.thing)
                Physics::IgnorePair(pair.bone, pair.thing, false);
            return isFree;
        });
        const bool isHeldBack = follow && follow->IsHeldBack();
        if (std::exchange(wasHeldBack, isHeldBack) || !isHeldBack)
            return;
        const PlayerBody& body = *follow->MyPlayer()->Body();
        if (const Vec3 chest = body.chestRigidbody->Position(); Distance(chest, place) > near) {
            place = chest;
            triesHere = 0;
        }
        if (++triesHere >= tries)
            for (const Ref<Rigidbody>& bone : body.ChildRigidbodies())
                for (Collider* part : bone->Colliders())
                    Loosen(*part);
    }

private:
    static constexpr float touching = 0.02f;

    struct Pair
    {
        Ref<Collider> bone, thing;
    };

    void Loosen(Collider& bone)
    {
        const Shape shape = bone.WorldShape();
        const float reach = shape.Bounds().extents.Length() + touching;
        for (Collider* thing : Physics::OverlapSphere(shape.position, reach, {pinning})) {
            if (bone.IsTrigger() || !thing->Body() || thing->Body()->Kinematic() ||
                Physics::IsIgnored(&bone, thing))
                continue;
            constexpr float liesOnIt = 0.5f;
            if (const ShapeGap gap = shape.Gap(thing->WorldShape());
                gap.distance < touching && gap.normal.y < liesOnIt) {
                Physics::IgnorePair(&bone, thing);
                slipping.push_back({&bone, thing});
            }
        }
    }

    Ref<PlayerRigFollowBody> follow;
    std::vector<Pair> slipping;
    Vec3 place;
    int triesHere = 0;
    bool wasHeldBack = false;

    DESCRIBE(PlayerSlipsFree, Component, (pinning, tries, near))
};

}
