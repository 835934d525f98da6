#include "game/stories/actings/BadlyPlaced.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/SpotBesideHim.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/entities/looks/PlainFromBehind.h"
#include "game/missions/actions/PropActions.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/ArmsAside.h"
#include "game/stories/photos/ThroughHim.h"

namespace game {

namespace {

using Entities = std::vector<Ref<GameEntity>>;

bool IsBorneByHim(GameEntity& thing)
{
    constexpr float gap = 0.1f;
    const Bounds box = thing.GetBoundsSafely();
    return thing.PlayerInteractions().HasPicked() ||
        (!HasGroundBelow(thing, DrawnBounds(thing)) &&
            std::ranges::any_of(Physics::OverlapBox(box.center, box.Size() + Vec3::One * gap),
                [](const Collider* other) { return other->GetAbove<Player>().Get() != nullptr; }));
}

/// Between other things, such as a stool and a lamp, or at the edge of one, where it would seem to hang in
/// the air: what looks at the player can't topple.
bool IsWedged(GameEntity& thing)
{
    constexpr float still = 0.1f, gap = 0.05f;
    const Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
    const Bounds box = DrawnBounds(thing);
    const auto holdsIt = [&](const Collider* other) { // Such as a hook, or a wall to which it clings.
        const GameEntity* whose = GameEntity::GetFrom(other);
        return whose && !whose->GetAbove<Player>() ? !whose->IsPlaceable() : !body->FreezeRotation();
    };
    return body && !body->Kinematic() && body->Velocity().Length() < still && !HasGroundBelow(thing, box) &&
        std::ranges::none_of(Physics::OverlapBox(box.center, box.Size() + Vec3::One * gap), holdsIt);
}

/// The things near him and those of the card, as a result shows them while he poses for it.
class ThingsInResult
{
public:
    ThingsInResult(const Player& man, const Camera& camera, const Entities& subjects, const ClearView* view)
        : man(man),
          lens(camera.transform->Position()),
          isInPicture([&camera, lens = lens, open = view ? view->OpenArea() : Rect{0, 0, 1, 1}](
                          Vec3 way) { return open.Contains(camera.WorldToViewport(lens + way).XY()); }),
          skin(
              view && view->IsWithoutHim() ? std::nullopt : std::optional<HisSkin>(std::in_place, man, lens)),
          through(man, lens),
          isAboutHim(subjects.front() == PlayerEntities::HisHead()),
          ofCard(subjects)
    {
        for (const MustSee& named : MustSee::Of(MustSee::Wanted))
            if (!IsOfCard(*named.whose) &&
                (CloseUp::HoldsBoth(*named.whose, *PlayerEntities::HisHead()) || IsMissed(*named.whose)))
                ofCard.push_back(named.whose);
        std::erase_if(ofCard, [](const GameEntity* thing) { return !thing || thing->GetAbove<Player>(); });
    }

    /// Such as what he has just let go of.
    void LayAllFlat(Entities& laidFlat) const
    {
        constexpr int mostTries = 3; // Of what lands on its edge or leans on something again.
        for (const Ref<GameEntity>& thing : ofCard)
            if (std::ranges::count(laidFlat, thing) < mostTries && LayFlat(*thing))
                laidFlat.push_back(thing);
    }
    void PutRight() const
    {
        for (GameEntity* thing : OfCardAndAroundHim()) {
            if (thing->GetCachedBoundsSafely().extents.Length() > LargestToMove(*thing) ||
                !IsBadlyPlaced(*thing))
                continue;
            for (GameEntity* load : OutOfPicture::ThingsOn(*thing)) // Or the thing would have to stay.
                if (!load->GetAbove<Player>())
                    PutBesideHim(*load);
            PutBesideHim(*thing);
        }
    }

private:
    /// Anything that would seem to grow out of him; and of what the card is about, whatever would seem to
    /// hang in the air, can't be made out, or hides his face.
    bool IsBadlyPlaced(GameEntity& thing) const
    {
        if (!skin)
            return IsBorneByHim(thing) || (IsOfCard(thing) && IsWedged(thing));
        return through.Is(thing) ||
            (IsOfCard(thing) &&
                (IsWedged(thing) || HangsWithoutHand(thing) || IsHardlySeen(thing, lens) ||
                    CoversHisFace(thing, lens) || IsMissed(thing)));
    }
    bool IsOfCard(const GameEntity& thing) const
    {
        return std::ranges::count(ofCard, &thing, &Ref<GameEntity>::Get) > 0;
    }
    /// Such as a can that lies on his back.
    bool HangsWithoutHand(GameEntity& thing) const
    {
        return IsBorneByHim(thing) && !skin->ShowsHandAt(thing, ArmsAside::HandOn(man, thing), isInPicture);
    }
    bool IsMissed(GameEntity& thing) const
    {
        return skin && (IsBehindHim(thing) || (isAboutHim && IsOnFloorBeyond(thing)));
    }
    /// Its face, or else its middle or where it may have its handle, unless he has it in his hand or lies on
    /// it.
    bool IsBehindHim(GameEntity& thing) const
    {
        if (thing.Get<KnownByFront>())
            return skin->HidesFaceOf(thing);
        const Bounds box = DrawnBounds(thing);
        const float handle = thing.Get<PlainFromBehind>() ? 0.8f : 0;
        const Vec3 side = Quat::Look(box.center - lens) * Vec3::Right * (box.extents.x * handle);
        const auto isHidden = [&](Vec3 aside) { return skin->Hides(box.center + aside); };
        const auto isOfHim = [](const GameEntity* other) {
            return other->GetAbove<Player>().Get() != nullptr;
        };
        return !thing.PlayerInteractions().HasPicked() &&
            std::ranges::any_of(std::array{Vec3::Zero, side, -side}, isHidden) &&
            std::ranges::none_of(OutOfPicture::ThingsOn(thing), isOfHim);
    }
    /// Somebody of whom the picture tells; where he has been put, he stays.
    bool IsOnFloorBeyond(GameEntity& thing) const
    {
        constexpr float gap = 0.08f, hardly = 0.2f;
        const Bounds box = DrawnBounds(thing);
        const std::vector<Hit> below = Physics::RaycastAll(box.center, Vec3::Down, box.extents.y + gap);
        const auto ground = std::ranges::find_if(
            below, [&](const Hit& hit) { return GameEntity::GetFrom(hit.collider.Get()) != &thing; });
        return thing.Get<KnownByFront>() && ground != below.end() &&
            !GameEntity::GetFrom(ground->collider.Get()) &&
            Scenery::ShareSeen(thing, lens, isInPicture) < hardly;
    }
    Entities OfCardAndAroundHim() const
    {
        constexpr float reach = 0.8f;
        Entities things = ofCard;
        for (const Collider* near : Physics::OverlapSphere(man.Body()->chestRigidbody->Position(), reach))
            if (GameEntity* thing = GameEntity::GetFrom(near); thing && thing->IsPlaceable() &&
                !thing->GetAbove<Player>() && !std::ranges::count(things, thing, &Ref<GameEntity>::Get))
                things.push_back(thing);
        return things;
    }
    float LargestToMove(const GameEntity& thing) const
    {
        constexpr float cushion = 0.75f;
        return !skin ? Unlimited : thing.Get<KnownByFront>() ? somebody : cushion;
    }
    /// Without him, what he bore is put down anywhere.
    void PutBesideHim(GameEntity& thing) const
    {
        if (LayBesideHim(thing))
            return;
        constexpr float upright = 0.9f;
        std::optional<Vec3> foot; // With room for the legs that it has got.
        if (thing.transform->Up().y > upright)
            foot = FootBesideHim(thing, DrawnBounds(thing).extents);
        if (!foot)
            foot = FootBesideHim(thing);
        if (foot || !skin)
            thing.Drop();
        if (foot)
            GameEntityTeleporter::Instance()->TeleportGameEntity(&thing, *foot, TeleportReason::Placement);
        else if (!skin && IsOfCard(thing) && thing.IsPlaceable())
            PutDown(thing);
    }
    std::optional<Vec3> FootBesideHim(GameEntity& thing, std::optional<Vec3> atRest = {}) const
    {
        return SpotBesideHim(thing, lens, isInPicture, LargestToMove(thing), atRest, skin ? &*skin : nullptr);
    }
    /// An umbrella that he has held upright would stand there for a moment.
    bool LayBesideHim(GameEntity& thing) const
    {
        const auto animator = thing.GetBelow<GameEntityHashtagStatesAnimator>();
        Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
        if (!animator || !body || thing.Get<KnownByFront>() || !WouldFallOver(thing))
            return false;
        Transform& look = *animator->transform;
        const Bounds box = DrawnBounds(thing);
        const Quat usual = look.Rotation(), flat = LyingFlat(thing, look);
        for (const float yaw : {0, 45, 90, 135}) { // It is long.
            const Quat lying = Quat::Euler(0, yaw, 0) * flat, turn = lying * usual.Inverse();
            look.Rotation(lying);
            const Vec3 extents = DrawnBounds(thing).extents;
            look.Rotation(usual);
            if (const std::optional<Vec3> foot = FootBesideHim(thing, extents)) {
                thing.Drop();
                GameEntityTeleporter::Instance()->TeleportGameEntity(body,
                    *foot + Vec3::Up * extents.y - turn * (box.center - body->Position()),
                    turn * body->Rotation(), TeleportReason::Placement);
                return true;
            }
        }
        return false;
    }

    const Player& man;
    const Vec3 lens;
    const Scenery::InPicture isInPicture;
    const std::optional<HisSkin> skin; ///< None in a view without him.
    const ThroughHim through;
    const bool isAboutHim;
    Entities ofCard; ///< At hand, or missed in the picture.
};

}

void PutRightWhatIsBadlyPlaced(const Player& man, const Camera& camera, const Entities& subjects,
    const ClearView* view, Entities& laidFlat)
{
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    ArmsAside arms;
    if (gaze)
        gaze->LookInto(camera.transform->Position());
    arms.Untangle(man, camera.transform->Position());
    const ThingsInResult things(man, camera, subjects, view);
    arms.PutBack();
    if (gaze)
        gaze->LookAway();
    things.LayAllFlat(laidFlat);
    things.PutRight();
}

}
