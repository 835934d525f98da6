#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// What has a face wants to be seen: a toy that he hides from the player, or what he holds, or another
/// figure, hops aside, the shortest way, until it looks out, also past furniture and buttons. Those it only
/// minds where it has hopped to: where the player has put it, it may stay behind them. It doesn't hop while
/// he reaches for it, and stays where the card wants it.
class ToysPeekOut : public Component
{
public:
    float patience = 0.15f; ///< So long it stays behind them.
    float foresight = 0.4f; ///< It also does if they will have passed after so long.
    float rest = 0.4f;      ///< From hop to hop.
    int mostHops = 5;       ///< Until it has been seen again for as long.

    void OnFrame() override
    {
        const Camera* camera = Camera::Main();
        const RoomStorage* house = RoomStorage::Instance();
        if (!camera || !house || house->IsChangingRoom() ||
            GameDirector::InstanceCurrentStateType() != GameDirectorStateType::DoMission)
            return hidden.clear();
        const Player* man = Player::Instance();
        if (!man || !man->Body())
            return;
        const Vec3 lens = camera->transform->Position();
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            if (face.whose)
                Watch(face, lens);
        std::erase_if(
            hidden, [](const Hidden& one) { return !one.toy || (one.seconds == 0 && !one.ownPlace); });
    }

private:
    struct Hidden
    {
        Ref<GameEntity> toy;
        float seconds = 0; ///< Less those since it has been seen.
        float nextHop = 0;
        int hops = 0;
        std::optional<Vec3> ownPlace{}; ///< To which it has hopped; anywhere else somebody has put it.
    };

    void Watch(const MustSee& face, Vec3 lens)
    {
        auto known = std::ranges::find(hidden, face.whose, [](const Hidden& one) { return one.toy.Get(); });
        const Cover cover = CoverOf(face, lens, By::Passing);
        const Vec3 ahead = cover.velocity * foresight;
        const bool isAtOwnPlace = known != hidden.end() && IsAtOwnPlace(*known);
        const bool isHidden =
            (cover.spots >= hidesMuch && CoverOf(face, lens, By::Passing, -ahead).spots >= hidesMuch) ||
            (isAtOwnPlace && CoverOf(face, lens, By::Standing).spots >= hidesMuch);
        if (known == hidden.end()) {
            if (!isHidden)
                return;
            known = hidden.insert(known, {face.whose});
        }
        known->seconds = Clamp(known->seconds + (isHidden ? Time::Delta() : -Time::Delta()), 0, 2 * patience);
        if (known->seconds == 0)
            known->hops = 0;
        if (!isHidden || known->seconds < patience || Time::Now() < known->nextHop || known->hops >= mostHops)
            return;
        known->nextHop = Time::Now() + rest;
        if (Rigidbody* body = BodyToHop(*face.whose))
            if (const Vec3 way = WayOut(face, *body, lens, ahead); way != Vec3::Zero) {
                ++known->hops;
                known->ownPlace = face.whose->transform->Position();
                Hop(*body, way);
            }
    }

    static bool IsAtOwnPlace(Hidden& one)
    {
        constexpr float stirred = 0.1f;
        const Vec3 place = one.toy->transform->Position();
        if (one.ownPlace && Distance(place, *one.ownPlace) > stirred)
            one.ownPlace.reset();
        if (one.ownPlace && Time::Now() < one.nextHop) // It is still on its way.
            one.ownPlace = place;
        return one.ownPlace.has_value();
    }

    static constexpr int hidesMuch = 3; ///< Of the spots of a face.

    /// What passes before a face.
    struct Cover
    {
        int spots = 0;
        Vec3 velocity;
    };
    enum class By
    {
        Passing,  ///< He, what he holds, or another figure.
        Standing, ///< Furniture, and what lies on it or on the screen.
    };
    /// Once it is that much aside.
    static Cover CoverOf(const MustSee& face, Vec3 lens, By what, Vec3 aside = {})
    {
        const Vec3 middle = face.box.center + aside;
        const Quat look = Quat::Look(middle - lens);
        Cover cover;
        for (const Vec2 side : {Vec2{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
            const Vec3 spot =
                middle + look * Vec3{side.x, side.y, 0} * (face.box.extents.x * KnownByFront::cheek);
            if (const auto velocity = VelocityOfCover(spot, *face.whose, lens, what)) {
                ++cover.spots;
                cover.velocity = *velocity;
            }
        }
        return cover;
    }
    /// None: nothing of that kind is there.
    static std::optional<Vec3> VelocityOfCover(Vec3 spot, const GameEntity& toy, Vec3 lens, By what)
    {
        const Vec3 his = Player::Instance()->Body()->chestRigidbody->Velocity();
        if (what == By::Standing &&
            !ScreenSpace::IsFree(ScreenRects::Around(Camera::Main()->WorldToScreen(spot).XY(), {})))
            return Vec3::Zero;
        const Ray ray{lens, (spot - lens).Normalized()};
        const float distance = Distance(spot, lens);
        if (what == By::Passing && Scenery::IsBehindHim(ray, distance))
            return his;
        std::array<Hit, 12> hits;
        const int count = Physics::RaycastInto(hits, ray.origin, ray.direction, distance);
        for (const Hit& hit : std::span(hits).first(count))
            if (GameEntity* other = GameEntity::GetFrom(hit.collider.Get());
                other && other != &toy && !other->GetAbove<Player>())
            {
                const bool isHeld = other->PlayerInteractions().HasPicked();
                if ((isHeld || other->Get<KnownByFront>()) == (what == By::Passing))
                    return isHeld ? his : hit.body ? hit.body->Velocity() : Vec3::Zero;
            }
        return std::nullopt;
    }
    /// Also once they and the view have moved on.
    static bool StaysInView(const MustSee& face, Vec3 lens, Vec3 aside, Vec3 ahead)
    {
        constexpr float later = 4;
        if (CoverOf(face, lens, By::Passing, aside - ahead * later).spots > 0)
            return false;
        constexpr float far = 2, high = 1.5f;
        return std::ranges::all_of(std::array{Vec3::Right * far, Vec3::Left * far, Vec3::Up * high},
            [&](Vec3 way) { return CoverOf(face, lens + way, By::Standing, aside).spots == 0; });
    }

    /// If it is free to.
    static Rigidbody* BodyToHop(GameEntity& toy)
    {
        constexpr float large = 0.75f, still = 0.2f;
        const Player* man = Player::Instance();
        const auto isAfterIt = [&toy](const PlayerRigidbodyAttractToDirInput* limb) {
            const LimbAim* aim = limb->senseGameEntityScreenDirSelector;
            return limb->Fetched() == &toy || (aim && aim->Meant() == &toy);
        };
        Rigidbody* body = toy.IsPlaceable() ? toy.PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
        const bool isFree = body && !body->Kinematic() && body->Velocity().Length() < still &&
            !toy.PlayerInteractions().HasPicked() && toy.GetCachedBoundsSafely().extents.Length() < large;
        return isFree &&
                std::ranges::none_of(man->GetAllBelow<PlayerRigidbodyAttractToDirInput>(), isAfterIt) &&
                !IsDreamtOf(&toy) && !CardWantsItLeft(&toy) && !IsWhereCardWantsIt(&toy)
            ? body
            : nullptr;
    }

    /// Along what it stands on; none where it can't.
    static Vec3 WayOut(const MustSee& face, const Rigidbody& body, Vec3 lens, Vec3 ahead)
    {
        constexpr float step = 0.1f, farthest = 0.8f;
        const Bounds box = face.whose->GetCachedBoundsSafely();
        const Vec3 right = ProjectOnPlane(Camera::Main()->transform->Right(), Vec3::Up).Normalized();
        Vec3 forNow;
        for (float way = step; way < farthest; way += step)
            for (const float angle : {0, 180, 45, 135, 90, -45, -135, -90}) {
                const Vec3 out = Quat::AngleAxis(angle, Vec3::Up) * right, aside = out * way;
                if (CoverOf(face, lens, By::Passing, aside - ahead).spots > 0 ||
                    CoverOf(face, lens, By::Standing, aside).spots > 0 || !IsFree(box, body, out, way))
                    continue;
                if (StaysInView(face, lens, aside, ahead))
                    return aside;
                if (forNow == Vec3::Zero)
                    forNow = aside;
            }
        return forNow;
    }
    /// And level, with nothing in the way.
    static bool IsFree(const Bounds& box, const Rigidbody& body, Vec3 out, float way)
    {
        constexpr float touching = 0.05f;
        constexpr LayerMask roomAndFurniture{1};
        const float size = std::max(box.extents.x, box.extents.z);
        for (float along = 0; along < way + size; along += size / 2)
            if (!Physics::Raycast(
                    box.center + out * along, Vec3::Down, box.extents.y + touching, {roomAndFurniture}))
                return false;
        const float radius = std::min(size, box.extents.y) * 0.8f;
        return std::ranges::none_of(Physics::SphereCastAll(box.center, radius, out, way + size - radius),
            [&](const Hit& hit) { return hit.body != &body && !hit.collider->GetAbove<Player>(); });
    }

    static void Hop(Rigidbody& body, Vec3 way)
    {
        constexpr float jump = 1.3f, longest = 0.25f;
        const float seconds = 2 * jump / Physics::Gravity().Length();
        body.Velocity(way.Normalized() * (std::min(way.Length(), longest) / seconds) + Vec3::Up * jump);
    }

    std::vector<Hidden> hidden;

    DESCRIBE(ToysPeekOut, Component, (patience, foresight, rest, mostHops))
};

}
