#include "engine/physics/Collider.h"
#include "framework/RunOrder.h"
#include "game/entities/GameEntity.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/rig/PlayerCrawl.h"
#include "game/player/rig/PlayerRigFollowBody.h"

namespace game {

/// Lets the man push loose things along like a sleepwalker, and climb over them once they don't give way.
class PlayerClimbOverProps : public Component
{
public:
    static constexpr int runOrder = RunOrder::climbing;

    LayerMask pushed;       ///< No ground for him, until they hold him back.
    float climbSeconds = 4; ///< So long at least they are ground after that.

    void OnStart() override
    {
        follow = Get<PlayerRigFollowBody>();
        crawl = GetBelow<PlayerCrawl>();
    }
    void OnPhysicsStep() override
    {
        if (!follow || !follow->MyCrawler())
            return;
        if (follow->IsHeldBack())
            lastHeldBack = Time::Now();
        const Collider* ground = follow->MyCrawler()->GroundCollider();
        const bool standsOnThem = ground && pushed.Has(ground->object->Layer());
        const bool climbs = standsOnThem || LiesOnOne() || Time::Now() - lastHeldBack < climbSeconds;
        if (climbs != std::exchange(isClimbing, climbs))
            CountAsGround(climbs);
    }

private:
    /// Or he would crawl below the deckchair that he lies in, and take it along.
    bool LiesOnOne() const
    {
        constexpr float high = 0.25f, below = 0.5f, wide = 0.3f;
        const PlayerBody* body = follow->MyPlayer()->Body();
        if (!body || !body->chestRigidbody)
            return false;
        const Crawler& crawler = *follow->MyCrawler();
        const Vec3 up = crawler.GroundNormal();
        const Hit hit = Physics::Raycast(body->chestRigidbody->WorldCentreOfMass(), -up, below, {pushed});
        if (!hit || Dot(hit.point - crawler.GroundPoint(), up) < high)
            return false;
        GameEntity* thing = GameEntity::GetFrom(hit.collider);
        const Vec3 half = thing ? thing->GetBoundsSafely().extents : Vec3();
        return std::min(half.x, half.z) > wide;
    }
    void CountAsGround(bool count)
    {
        const auto set = [&](LayerMask& mask) {
            mask = count ? LayerMask{mask.bits | pushed.bits} : LayerMask{mask.bits & ~pushed.bits};
        };
        set(follow->MyCrawler()->groundHitMask);
        for (const Ref<PlayerCaterpillarJoint>& joint : follow->MyPlayer()->CaterpillarRig()->Joints())
            set(joint->TailMotion()->groundHitMask);
        if (crawl)
            set(crawl->groundHitMask);
    }

    Ref<PlayerRigFollowBody> follow;
    Ref<PlayerCrawl> crawl;
    float lastHeldBack = -Unlimited;
    bool isClimbing = false;

    DESCRIBE(PlayerClimbOverProps, Component, (pushed, climbSeconds))
};

}
