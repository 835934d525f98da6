#include "engine/physics/Collider.h"
#include "framework/RunOrder.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/crawlers/RoundCrawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// The man's last way out: a part of him that stays where it is, however he tries to crawl on, slips through
/// the thing that holds it, and in the end also through the one that he lies on. If that is his trunk, all of
/// him does. Only what has no body, the room itself, holds him for good. An arm that reaches for a thing and
/// is caught in another that lies about slips through that sooner, and out of what its hand lets go of at
/// once: they touched more closely than things can by themselves, and it would be thrown off.
class PlayerSlipsFree : public Component
{
public:
    static constexpr int runOrder = RunOrder::climbing;

    LayerMask pinning{1};
    float patience = 3; ///< So many seconds he tries
    float near = 0.2f;  ///< within so small a space.
    float slipping = 1; ///< So many seconds at least he has to get through.
    LayerMask lyingAbout{0};
    float patienceOfArms = 1.2f;

    void OnStart() override
    {
        player = GetAbove<Player>();
        if (player)
            for (PlayerRigidbodyAttractToDirInput* limb :
                player->GetAllBelow<PlayerRigidbodyAttractToDirInput>(true))
                if (limb->playerObjectPicker && limb->senseGameEntity && limb->attractToDir)
                    hands.push_back(limb);
        if (player && player->ObjectsPicker())
            drops = player->ObjectsPicker()->Dropped.Add(
                [this](PlayerObjectPicker* hand, GameEntity* thing) { LetGo(*hand, *thing); });
    }
    void OnPhysicsStep() override
    {
        if (!player || !player->Body())
            return;
        HoldAgain();
        for (const auto& hand : hands)
            ReachOver(*hand);
        const bool triesToGetOn = TriesToGetOn();
        const auto& bones = player->Body()->ChildRigidbodies();
        stays.resize(bones.size());
        for (size_t i = 0; i < bones.size(); ++i) {
            Stay& stay = stays[i];
            const Vec3 at = bones[i]->WorldCentreOfMass();
            if (Distance(at, stay.place) > near)
                stay = {at};
            const GameEntity* goal = triesToGetOn ? nullptr : GoalOf(bones[i]);
            const bool tries = triesToGetOn || goal;
            stay.seconds = std::max(stay.seconds + (tries ? Time::Delta() : -Time::Delta()), 0.0f);
            if (goal && stay.seconds > patienceOfArms)
                SlipOff(bones[i], lyingAbout, true, goal);
            else if (triesToGetOn && stay.seconds > patience)
                SlipOff(bones[i], pinning, stay.seconds > 2 * patience);
        }
    }
    void OnDisable() override
    {
        for (Slip& slip : slips)
            Ignore(slip, false);
        slips.clear();
        TellWalker();
    }

private:
    /// Of a bone in one place.
    struct Stay
    {
        Vec3 place;
        float seconds = 0; ///< That he has tried, less those of rest.
    };
    /// Goes on until none of these bones is in the thing.
    struct Slip
    {
        Ref<Rigidbody> thing;
        std::vector<Ref<Rigidbody>> bones;
        float until = 0;
    };

    RoundCrawler* Walker() const
    {
        Crawler* crawler = player->Walker() ? player->Walker()->Crawler() : nullptr;
        return crawler ? crawler->As<RoundCrawler>() : nullptr;
    }
    bool IsTrunk(const Rigidbody* bone) const
    {
        const PlayerBody& body = *player->Body();
        return bone == body.chestRigidbody || bone == body.headRigidbody;
    }

    /// What it reaches for, if it is part of an arm.
    const GameEntity* GoalOf(const Rigidbody* bone) const
    {
        for (const auto& hand : hands) {
            if (!hand->HasInput() || !hand->senseGameEntity->EnabledAndActive())
                continue;
            const Rigidbody* part = hand->attractToDir->Attractor()->targetRigidbody;
            while (part && part != bone && !IsTrunk(part))
                part = Next(*part);
            if (part == bone && !IsTrunk(bone))
                return hand->senseGameEntity->NearestEntity();
        }
        return nullptr;
    }
    /// On the way to his trunk.
    static Rigidbody* Next(const Rigidbody& bone)
    {
        const Ref<Joint> joint = bone.Get<Joint>();
        return joint ? joint->ConnectedBody() : nullptr;
    }
    /// Or with his elbow he would push over the stool that he sets something on.
    void ReachOver(const PlayerRigidbodyAttractToDirInput& hand)
    {
        GameEntity* top = hand.Carry().Top();
        Rigidbody* body = top ? top->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
        if (!body || body->Kinematic())
            return;
        for (Rigidbody* part = Next(*hand.attractToDir->Attractor()->targetRigidbody); part && !IsTrunk(part);
             part = Next(*part))
            SlipThrough(*body, part);
    }
    void LetGo(const PlayerObjectPicker& hand, GameEntity& thing)
    {
        if (!player->Body() || !hand.attacher)
            return;
        for (Rigidbody* part = hand.attacher->jointConnectedBody; part && !IsTrunk(part); part = Next(*part))
            for (const Ref<Rigidbody>& body : thing.PhysicsInfo().Rigidbodies())
                if (body)
                    SlipThrough(*body, part);
    }

    /// Toward the camera the room ends, and he is meant to stop.
    bool TriesToGetOn() const
    {
        const RoundCrawler* walker = Walker();
        if (!walker || !player->IsDoingAction())
            return false;
        constexpr float armsLength = 0.8f;
        const Hit ahead = Physics::Raycast(player->Body()->chestRigidbody->WorldCentreOfMass(),
            walker->DirForward(), armsLength, {walker->groundHitMask});
        return !ahead || !IsBarrier(*ahead.collider);
    }
    bool IsBarrier(const Collider& thing) const
    {
        const auto hasTag = [&](const std::string& tag) { return thing.object->HasTag(tag); };
        return !thing.Body() && std::ranges::any_of(Walker()->unclimbableTags, hasTag);
    }

    template<class Visit>
    static void EachPair(const Slip& slip, const Visit& visit)
    {
        if (slip.thing)
            for (Collider* part : slip.thing->Colliders())
                for (const Ref<Rigidbody>& bone : slip.bones)
                    for (Collider* own : bone ? bone->Colliders() : std::vector<Collider*>())
                        if (!part->IsTrigger() && !own->IsTrigger())
                            visit(*own, *part);
    }
    static void Ignore(const Slip& slip, bool ignore)
    {
        EachPair(slip, [&](Collider& own, Collider& part) { Physics::IgnorePair(&own, &part, ignore); });
    }

    void HoldAgain()
    {
        const auto isOut = [](const Slip& slip) {
            bool isIn = Time::Now() < slip.until;
            if (!isIn)
                EachPair(slip, [&](Collider& own, Collider& part) {
                    isIn = isIn || (part.EnabledAndActive() && own.WorldShape().Overlaps(part.WorldShape()));
                });
            if (!isIn)
                Ignore(slip, false);
            return !isIn;
        };
        if (std::erase_if(slips, isOut) > 0) {
            // One of them may have been about some of the same bones.
            for (const Slip& slip : slips)
                Ignore(slip, true);
            TellWalker();
        }
    }

    void SlipOff(Rigidbody* bone, LayerMask things, bool alsoDown, const GameEntity* butFor = nullptr)
    {
        constexpr float touching = 0.02f, liesOnIt = 0.5f;
        for (const Collider* own : bone->Colliders()) {
            const Shape shape = own->WorldShape();
            const Vec3 up = player->Body()->GetGroundStickyInfo(shape.position).normal;
            const float reach = shape.Bounds().extents.Length() + touching;
            for (Collider* part : Physics::OverlapSphere(shape.position, reach, {things})) {
                if (own->IsTrigger() || !part->Body() || Physics::IsIgnored(own, part) ||
                    (butFor && GameEntity::GetFrom(part) == butFor))
                    continue;
                if (const ShapeGap gap = shape.Gap(part->WorldShape());
                    gap.distance < touching && (alsoDown || Dot(gap.normal, up) < liesOnIt))
                    SlipThrough(*part->Body(), bone);
            }
        }
    }
    void SlipThrough(Rigidbody& thing, Rigidbody* bone)
    {
        const auto known = std::ranges::find_if(
            slips, [&](const Slip& slip) { return slip.thing == &thing && slip.bones.front() == bone; });
        if (known != slips.end() && !IsTrunk(bone)) {
            known->until = Time::Now() + slipping;
            return;
        }
        slips.push_back({&thing, {bone}, Time::Now() + slipping});
        if (IsTrunk(bone))
            slips.back().bones = player->Body()->ChildRigidbodies();
        Ignore(slips.back(), true);
        TellWalker();
    }

    /// What all of him goes through is no ground.
    void TellWalker()
    {
        RoundCrawler* walker = player ? Walker() : nullptr;
        if (!walker)
            return;
        walker->passable.clear();
        for (const Slip& slip : slips)
            if (slip.bones.size() > 1)
                walker->passable.push_back(slip.thing);
    }

    Ref<Player> player;
    EventToken drops;
    std::vector<Ref<PlayerRigidbodyAttractToDirInput>> hands;
    std::vector<Stay> stays; ///< One for each bone.
    std::vector<Slip> slips;

    DESCRIBE(PlayerSlipsFree, Component, (pinning, patience, near, slipping, lyingAbout, patienceOfArms))
};

}
