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
#include "game/stories/play/CardNeeds.h"

namespace game {

/// The man's last way out. What holds a part of him that he tries to move, that part slips through: soon what
/// stands over him or lies about his arm, after a while furniture, in the end also what he lies on; if the
/// part is his trunk, all of him does. What hangs on him as he crawls is left behind, at once when the player
/// taps a hand's button. What his hand holds slips through as well; if it is fixed or heavier than he, the
/// hand lets go of it. Only the room itself holds him for good, and even that gives back a limb that has got
/// behind one of its walls or doors.
class PlayerSlipsFree : public Component
{
public:
    static constexpr int runOrder = RunOrder::climbing;

    LayerMask pinning{1};
    /// So many seconds he tries before he slips past furniture, and twice as long for what he lies on.
    float patience = 3;
    float near = 0.2f;  ///< Who gets no farther than that tries.
    float slipping = 1; ///< So many seconds at least he has to get through.
    LayerMask lyingAbout{0};
    float patienceOfArms = 1.2f;
    float patienceOfHands = 2;     ///< With what he holds.
    float patienceBelow = 1;       ///< With what stands over him.
    float patienceOnTheWay = 0.6f; ///< With what comes along though no hand holds it.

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
        for (const Slip& slip : slips)
            DriveOut(slip);
        for (const auto& hand : hands)
            ReachOver(*hand);
        const bool triesToGetOn = TriesToGetOn();
        const auto& bones = player->Body()->ChildRigidbodies();
        if (!bones.empty())
            FeelWhatHangsOn(*bones[Time::StepCount() % bones.size()]);
        LeaveBehind();
        stays.resize(bones.size());
        for (size_t i = 0; i < bones.size(); ++i) {
            Stay& stay = stays[i];
            const Vec3 at = bones[i]->WorldCentreOfMass();
            if (Distance(at, stay.place) > near)
                stay = {at};
            const PlayerRigidbodyAttractToDirInput* arm = triesToGetOn ? nullptr : ArmAtWork(bones[i]);
            const bool tries = triesToGetOn || arm;
            stay.seconds = std::max(stay.seconds + (tries ? Time::Delta() : -Time::Delta()), 0.0f);
            if (triesToGetOn && stay.seconds > patienceBelow) {
                SlipFromUnder(*bones[i]);
                SlipBack(bones[i]);
            }
            if (triesToGetOn && stay.seconds > patienceOfHands)
                FreeHand(*bones[i]);
            if (arm && stay.seconds > patienceOfArms) {
                // Its hand must get hold of what it reaches for, though that may be about the arm.
                const bool isHand = arm->attractToDir->Attractor()->targetRigidbody == bones[i];
                const bool isLong = stay.seconds > patience;
                SlipOff(bones[i], isLong && !arm->Held() ? pinning : lyingAbout, true,
                    isHand ? GoalOf(arm) : nullptr);
                if (isLong && arm->Held())
                    DrawThroughTop(*arm);
            } else if (triesToGetOn && stay.seconds > patience) {
                SlipOff(bones[i], pinning, stay.seconds > 2 * patience);
            }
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
        Ref<Collider> wall; ///< In place of a thing.
    };

    /// A thing that a part of him is in.
    struct Burden
    {
        Ref<Rigidbody> thing;
        Vec3 place; ///< Where that was so first.
        float since = 0, felt = 0;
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

    static const GameEntity* GoalOf(const PlayerRigidbodyAttractToDirInput* arm)
    {
        return arm && arm->senseGameEntity->EnabledAndActive() ? arm->senseGameEntity->NearestEntity()
                                                               : nullptr;
    }
    /// The arm that it is part of, while that reaches for something or the player steers it.
    const PlayerRigidbodyAttractToDirInput* ArmAtWork(const Rigidbody* bone) const
    {
        for (const auto& hand : hands) {
            const bool isWaved = hand->attractToDir->ScreenDirInputStrength() > 0 || hand->Carry().HasPlace();
            if (!hand->HasInput() || !(isWaved || GoalOf(hand)))
                continue;
            const Rigidbody* part = hand->attractToDir->Attractor()->targetRigidbody;
            while (part && part != bone && !IsTrunk(part))
                part = Next(*part);
            if (part == bone && !IsTrunk(bone))
                return hand;
        }
        return nullptr;
    }

    /// He would crawl on the spot beside the bed that his hand has got hold of, or between a fridge and the
    /// wall with a cushion that is caught there.
    void FreeHand(const Rigidbody& palm)
    {
        for (const auto& hand : hands) {
            Rigidbody* held = hand->playerObjectPicker->PickedRigidbody();
            if (!held || hand->AttractButton() || hand->attractToDir->Attractor()->targetRigidbody != &palm)
                continue;
            if (held->Kinematic() || held->Mass() > Weight())
                hand->playerObjectPicker->Drop();
            else
                SlipOff(held, pinning, true, VictimOf(hand->Held()));
        }
    }

    /// On the way to his trunk.
    static Rigidbody* Next(const Rigidbody& bone)
    {
        const Ref<Joint> joint = bone.Get<Joint>();
        return joint ? joint->ConnectedBody() : nullptr;
    }
    /// Or with his elbow he would push over the stool that he sets something on, and his hand would keep it
    /// off the seat.
    void ReachOver(const PlayerRigidbodyAttractToDirInput& hand)
    {
        GameEntity* top = hand.Carry().Top();
        Rigidbody* body = top ? top->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
        if (!body || body->Kinematic())
            return;
        for (Rigidbody* part = hand.attractToDir->Attractor()->targetRigidbody; part && !IsTrunk(part);
             part = Next(*part))
            SlipThrough(*body, part);
    }
    /// He lies below a table, and what he holds on top of it: round the edge it wouldn't come to him, and he
    /// would hang there by his arm.
    void DrawThroughTop(const PlayerRigidbodyAttractToDirInput& hand)
    {
        constexpr float highest = 1;
        const Vec3 chest = player->Body()->chestRigidbody->WorldCentreOfMass();
        const Hit top = Physics::Raycast(chest, Vec3::Up, highest, {pinning});
        if (!top.body || hand.Held()->GetBoundsSafely().center.y < top.point.y)
            return;
        Rigidbody* palm = hand.attractToDir->Attractor()->targetRigidbody;
        std::vector<Ref<Rigidbody>> along = hand.Held()->PhysicsInfo().Rigidbodies();
        for (Rigidbody* part = Next(*palm); part && !IsTrunk(part); part = Next(*part))
            along.push_back(part);
        SlipThrough(*top.body, palm, along);
    }
    /// They touched more closely than things can by themselves, and it would be thrown off.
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
        std::vector<Collider*> parts;
        if (slip.thing)
            parts = slip.thing->Colliders();
        else if (slip.wall)
            parts = {slip.wall};
        for (Collider* part : parts)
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
        const auto isOut = [this](const Slip& slip) {
            const auto isBehind = [&](const Rigidbody* bone) { return bone && IsBehind(*bone, *slip.wall); };
            if (Time::Now() < slip.until || IsIn(slip) ||
                (slip.wall && slip.wall->EnabledAndActive() && std::ranges::any_of(slip.bones, isBehind)))
                return false;
            Ignore(slip, false);
            return true;
        };
        if (std::erase_if(slips, isOut) > 0) {
            // One of them may have been about some of the same bones.
            for (const Slip& slip : slips)
                Ignore(slip, true);
            TellWalker();
        }
    }

    /// What all of him slips through would stick in him once he lies still. It slides out the shortest way,
    /// but not before him, where he would run into it again.
    void DriveOut(const Slip& slip) const
    {
        constexpr float speed = 1, step = 0.08f, farthest = 0.8f, size = 0.2f;
        const RoundCrawler* walker = Walker();
        if (!walker || !slip.thing || slip.thing->Kinematic() || slip.thing->Mass() > Weight() ||
            (slip.thing->MassScaleForLimbs() > 1 && player->IsDashing()) || // It is to stay where it lies.
            !std::ranges::count(slip.bones, player->Body()->chestRigidbody) || !IsIn(slip))
            return;
        const Vec3 middle = slip.thing->WorldCentreOfMass();
        const Quat crawls =
            Quat::Look(walker->DirForward(), player->Body()->GetGroundStickyInfo(middle).normal);
        for (float way = step; way < farthest; way += step)
            for (const float angle : {180, 135, -135, 90, -90, 45, -45, 0}) {
                if (std::abs(angle) < 90 && player->IsDashing())
                    break;
                const Vec3 out = crawls * Quat::Euler(0, angle, 0) * Vec3::Forward;
                if (IsIn(slip, out * way) ||
                    Physics::Raycast(middle, out, way + size, {walker->groundHitMask}))
                    continue;
                const Vec3 velocity = slip.thing->Velocity();
                slip.thing->Velocity(velocity + out * std::max(speed - Dot(velocity, out), 0.0f));
                return;
            }
    }
    /// Any of its bones; or would be, if the thing were so far off.
    static bool IsIn(const Slip& slip, Vec3 off = Vec3::Zero)
    {
        bool isIn = false;
        EachPair(slip, [&](const Collider& own, const Collider& part) {
            if (isIn || !part.EnabledAndActive())
                return;
            Shape shape = part.WorldShape();
            shape.position += off;
            isIn = own.WorldShape().Overlaps(shape);
        });
        return isIn;
    }

    /// As seen from his chest.
    bool IsBehind(const Rigidbody& bone, const Collider& wall) const
    {
        const Vec3 chest = player->Body()->chestRigidbody->WorldCentreOfMass(),
                   way = bone.WorldCentreOfMass() - chest;
        return std::ranges::any_of(Physics::RaycastAll(chest, way.Normalized(), way.Length(), {pinning}),
            [&](const Hit& hit) { return hit.collider == &wall; });
    }

    void SlipBack(Rigidbody* bone)
    {
        for (const Collider* own : bone->Colliders()) {
            const Shape shape = own->WorldShape();
            for (Collider* wall : Physics::OverlapSphere(
                     shape.position, shape.Bounds().extents.Length(), {Walker()->groundHitMask}))
                if (!wall->Body() && !Physics::IsIgnored(own, wall) && shape.Overlaps(wall->WorldShape()) &&
                    IsBehind(*bone, *wall))
                    Begin({nullptr, {bone}, Time::Now() + slipping, wall});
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

    /// The thing is over this part of him or around it.
    bool IsUnder(const Collider& own, const Collider& part) const
    {
        constexpr float touching = 0.02f, above = -0.3f;
        GameEntity* thing = GameEntity::GetFrom(&part);
        if (!thing || own.IsTrigger() || part.IsTrigger() || Physics::IsIgnored(&own, &part))
            return false;
        const Shape shape = own.WorldShape();
        const ShapeGap gap = shape.Gap(part.WorldShape());
        const Vec3 up = player->Body()->GetGroundStickyInfo(shape.position).normal;
        return gap.distance < touching &&
            (Dot(gap.normal, up) < above || thing->GetBoundsSafely().Contains(shape.position));
    }
    /// Also what is ground for him only while it lies where the card wants it.
    bool IsLyingAbout(const Collider& part) const
    {
        return lyingAbout.Has(part.object->Layer()) || part.Body()->MassScaleForLimbs() > 1;
    }
    void SlipFromUnder(const Rigidbody& bone)
    {
        for (const Collider* own : bone.Colliders()) {
            const Bounds about = own->WorldShape().Bounds();
            for (Collider* part : Physics::OverlapSphere(about.center, about.extents.Length(), {pinning}))
                if (Rigidbody* thing = part->Body(); thing && !thing->Kinematic() && IsLyingAbout(*part) &&
                    thing->Mass() < Weight() && IsUnder(*own, *part))
                    SlipThrough(*thing, player->Body()->chestRigidbody);
        }
    }
    /// A stool's leg may be below his chest, too, but then so is the floor.
    bool LiesOn(const Rigidbody& thing) const
    {
        constexpr float reach = 0.5f, onGround = 0.35f;
        const Vec3 chest = player->Body()->chestRigidbody->WorldCentreOfMass();
        const Vec3 down = -player->Body()->GetGroundStickyInfo(chest).normal;
        return Physics::Raycast(chest, down, reach, {lyingAbout}).body == &thing &&
            !Physics::Raycast(chest, down, onGround, {LayerMask{pinning.bits & ~lyingAbout.bits}});
    }
    void FeelWhatHangsOn(const Rigidbody& bone)
    {
        constexpr float touching = 0.02f;
        const Vec3 middle = bone.WorldCentreOfMass();
        for (const Collider* own : bone.Colliders()) {
            const Shape shape = own->WorldShape();
            const int count = Physics::OverlapInto(
                found, Shape::Sphere(shape.position, shape.Bounds().extents.Length()), {lyingAbout});
            for (const Collider* part : std::span(found).first(count)) {
                Rigidbody* thing = part->Body();
                GameEntity* entity = GameEntity::GetFrom(part);
                if (own->IsTrigger() || !thing || thing->Kinematic() || !entity ||
                    Physics::IsIgnored(own, part) || !entity->GetBoundsSafely().Contains(middle) ||
                    shape.Gap(part->WorldShape()).distance > touching)
                    continue;
                auto burden =
                    std::ranges::find(burdens, thing, [](const Burden& each) { return each.thing.Get(); });
                if (burden == burdens.end())
                    burden = burdens.insert(burden, {thing, thing->WorldCentreOfMass(), Time::Now()});
                burden->felt = Time::Now();
            }
        }
    }
    void LeaveBehind()
    {
        constexpr float lost = 0.8f, way = 0.25f;
        std::erase_if(
            burdens, [](const Burden& each) { return !each.thing || Time::Now() - each.felt > lost; });
        const bool isTold = IsToldToLetGo();
        const auto isLeft = [&](const Burden& each) {
            const bool comesAlong = player->IsDashing() && Time::Now() - each.since > patienceOnTheWay &&
                Distance(each.thing->WorldCentreOfMass(), each.place) > way &&
                HasRoomInside(*each.thing); // What is solid he shoves.
            if (!(isTold || comesAlong) || player->ObjectsPicker()->HasPicked(each.thing) ||
                LiesOn(*each.thing))
                return false;
            SlipThrough(*each.thing, player->Body()->chestRigidbody);
            if (isTold && HasRoomInside(*each.thing))
                for (const auto& hand : hands)
                    hand->ForgetTap();
            return true;
        };
        std::erase_if(burdens, isLeft);
    }
    /// For his arm or head. What is smaller only touches him, and he may be told to take it.
    static bool HasRoomInside(const Rigidbody& thing)
    {
        constexpr float room = 0.45f;
        const Vec3 size = GameEntity::GetFrom(&thing)->GetBoundsSafely().Size();
        return std::min({size.x, size.y, size.z}) > room;
    }
    /// By a tap, whatever the hand holds.
    bool IsToldToLetGo()
    {
        constexpr float longestTap = 0.3f;
        bool isTold = false;
        presses.resize(hands.size());
        for (size_t i = 0; i < hands.size(); ++i) {
            const bool isPressed = hands[i]->IsButtonDown();
            if (isPressed)
                presses[i] += Time::Delta();
            else if (const float seconds = std::exchange(presses[i], 0.0f);
                     seconds > 0 && seconds <= longestTap)
                isTold = true;
        }
        return isTold;
    }

    float Weight() const
    {
        float weight = 0;
        for (const Rigidbody* bone : player->Body()->ChildRigidbodies())
            weight += bone->Mass();
        return weight;
    }
    void SlipThrough(Rigidbody& thing, Rigidbody* bone, const std::vector<Ref<Rigidbody>>& along = {})
    {
        const auto known = std::ranges::find_if(
            slips, [&](const Slip& slip) { return slip.thing == &thing && slip.bones.front() == bone; });
        if (known != slips.end() && !IsTrunk(bone)) {
            known->until = Time::Now() + slipping;
            return;
        }
        Slip slip{&thing, IsTrunk(bone) ? player->Body()->ChildRigidbodies() : std::vector{Ref(bone)},
            Time::Now() + slipping, nullptr};
        std::ranges::copy(along, std::back_inserter(slip.bones));
        Begin(std::move(slip));
    }
    void Begin(Slip slip)
    {
        Ignore(slip, true);
        slips.push_back(std::move(slip));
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
            if (std::ranges::count(slip.bones, player->Body()->chestRigidbody))
                walker->passable.push_back(slip.thing);
    }

    Ref<Player> player;
    EventToken drops;
    std::vector<Ref<PlayerRigidbodyAttractToDirInput>> hands;
    std::vector<Stay> stays; ///< One for each bone.
    std::vector<Slip> slips;
    std::vector<Burden> burdens;
    std::vector<float> presses; ///< So long each hand's button is down.
    std::array<Collider*, 32> found;

    DESCRIBE(PlayerSlipsFree, Component,
        (pinning, patience, near, slipping, lyingAbout, patienceOfArms, patienceOfHands, patienceBelow,
            patienceOnTheWay))
};

}
