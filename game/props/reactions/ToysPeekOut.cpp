#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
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
/// figure, hops aside, the shortest way, until it looks out. It doesn't while he reaches for it, and stays
/// where the card wants it.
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
        std::erase_if(hidden, [](const Hidden& one) { return !one.toy || one.seconds <= 0; });
    }

private:
    struct Hidden
    {
        Ref<GameEntity> toy;
        float seconds = 0; ///< Less those since it has been seen.
        float nextHop = 0;
        int hops = 0;
    };

    void Watch(const MustSee& face, Vec3 lens)
    {
        auto known = std::ranges::find(hidden, face.whose, [](const Hidden& one) { return one.toy.Get(); });
        const Cover cover = CoverOf(face, lens);
        const Vec3 ahead = cover.velocity * foresight;
        const bool isHidden = cover.spots >= hidesMuch && CoverOf(face, lens, -ahead).spots >= hidesMuch;
        if (known == hidden.end()) {
            if (!isHidden)
                return;
            known = hidden.insert(known, {face.whose});
        }
        known->seconds = std::min(known->seconds + (isHidden ? Time::Delta() : -Time::Delta()), 2 * patience);
        if (!isHidden || known->seconds < patience || Time::Now() < known->nextHop || known->hops >= mostHops)
            return;
        known->nextHop = Time::Now() + rest;
        if (Rigidbody* body = BodyToHop(*face.whose))
            if (const Vec3 way = WayOut(face, *body, lens, ahead); way != Vec3::Zero) {
                ++known->hops;
                Hop(*body, way);
            }
    }

    static constexpr int hidesMuch = 3; ///< Of the spots of a face.

    /// What passes before a face.
    struct Cover
    {
        int spots = 0;
        Vec3 velocity;
    };
    /// Once it is that much aside. Furniture doesn't count: it stays where it is.
    static Cover CoverOf(const MustSee& face, Vec3 lens, Vec3 aside = {})
    {
        const Vec3 middle = face.box.center + aside;
        const Quat look = Quat::Look(middle - lens);
        Cover cover;
        for (const Vec2 side : {Vec2{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
            const Vec3 spot = middle + look * Vec3{side.x, side.y, 0} * (face.box.extents.x * 0.8f);
            if (const auto velocity = VelocityOfCover(spot, *face.whose, lens)) {
                ++cover.spots;
                cover.velocity = *velocity;
            }
        }
        return cover;
    }
    /// None: neither he is there, nor what he holds, nor another figure.
    static std::optional<Vec3> VelocityOfCover(Vec3 spot, const GameEntity& toy, Vec3 lens)
    {
        const Vec3 his = Player::Instance()->Body()->chestRigidbody->Velocity();
        const Ray ray{lens, (spot - lens).Normalized()};
        const float distance = Distance(spot, lens);
        if (Scenery::IsBehindHim(ray, distance))
            return his;
        std::array<Hit, 12> hits;
        const int count = Physics::RaycastInto(hits, ray.origin, ray.direction, distance);
        for (const Hit& hit : std::span(hits).first(count))
            if (GameEntity* other = GameEntity::GetFrom(hit.collider.Get()); other && other != &toy) {
                if (other->PlayerInteractions().HasPicked())
                    return his;
                if (other->Get<KnownByFront>())
                    return hit.body ? hit.body->Velocity() : Vec3::Zero;
            }
        return std::nullopt;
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
        for (float way = step; way < farthest; way += step)
            for (const float angle : {0, 180, 45, 135, 90, -45, -135, -90}) {
                const Vec3 out = Quat::AngleAxis(angle, Vec3::Up) * right;
                if (CoverOf(face, lens, out * way - ahead).spots == 0 && IsFree(box, body, out, way))
                    return out * way;
            }
        return Vec3::Zero;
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
