#include "engine/core/Copy.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"

namespace game {

/// Lays what he let go of up there level, on the middle of the pile if it is near that, and on a little cloud
/// where it hangs in the air, so that it looks like the step that it is.
class PiecesOnClouds : public Component
{
public:
    Ref<BossLadderEntitiesSpawner> pieces;
    Ref<SceneObject> cloud;        ///< What is copied for each.
    Vec3 cloudSize{0.6f, 0.4f, 1}; ///< For a piece of a metre.
    Ref<Transform> pile;           ///< Its middle; none: they stay where they are.
    float turnSpeed = 120, glideSpeed = 0.8f;
    float growTime = 0.4f;

    void OnPhysicsStep() override
    {
        for (GameEntity* piece : pieces->EntitiesSpawned())
            if (Rigidbody* body =
                    piece && IsLeftUp(*piece) ? piece->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr)
                LayLevel(*body, WayToMiddle(*piece));
    }
    void OnFrame() override
    {
        for (GameEntity* piece : pieces->EntitiesSpawned())
            if (piece && !HasCloud(*piece) && NeedsCloud(*piece))
                clouds.push_back({piece, Instantiate(cloud.Get(), object)});
        for (Cloud& one : clouds) {
            one.bears = one.piece && NeedsCloud(*one.piece);
            one.share = MoveToward(one.share, one.bears ? 1 : 0, Time::Delta() / growTime);
            if (one.bears) {
                const Bounds box = one.piece->GetBoundsSafely();
                one.shown->transform->Position(box.center + Vec3::Down * box.extents.y);
                one.size = 2 * std::max(box.extents.x, box.extents.z);
            }
            one.shown->transform->LocalScale(cloudSize * (one.size * one.share));
        }
        std::erase_if(clouds, [](const Cloud& one) {
            if (one.share == 0)
                Destroy(one.shown);
            return one.share == 0;
        });
    }

private:
    struct Cloud
    {
        Ref<GameEntity> piece;
        Ref<SceneObject> shown;
        bool bears = false; ///< Or else it shrinks.
        float share = 0, size = 0;
    };

    bool HasCloud(const GameEntity& piece) const
    {
        return std::ranges::any_of(clouds, [&](const Cloud& one) { return one.piece == &piece; });
    }
    bool IsLeftUp(GameEntity& piece) const
    {
        const auto* fixed = piece.TryGetHashtagFunction<FixedHashtagFunc>();
        return fixed && fixed->IsFixed() && HeightOf(piece) > 0;
    }
    /// Of its lower side, over what might just lie on the floor.
    float HeightOf(GameEntity& piece) const
    {
        constexpr float up = 0.3f;
        return piece.GetCachedBoundsSafely().Min().y - transform->Position().y - up;
    }
    /// In one step, over what is in the way, and there down onto the pile.
    Vec3 WayToMiddle(GameEntity& piece) const
    {
        constexpr float near = 1.7f;
        const float step = glideSpeed * Time::PhysicsStep();
        const Vec3 way =
            pile ? ProjectOnPlane(pile->Position() - piece.GetBoundsSafely().center, Vec3::Up) : Vec3::Zero;
        const Vec3 glide = way.Normalized() * std::min(way.Length(), step);
        if (IsStuck(piece, Vec3::Zero))
            return Vec3::Up * step;
        if (way.Length() > near)
            return Vec3::Zero;
        if (way.Length() > step)
            return IsStuck(piece, glide) ? Vec3::Up * step : glide;
        const Vec3 down = Vec3::Down * step;
        return HasBelow(piece, HeightOf(piece)) && !IsStuck(piece, down) ? down : Vec3::Zero;
    }
    /// If it were moved by so much; it doesn't come down on him either.
    static bool IsStuck(GameEntity& piece, Vec3 by)
    {
        constexpr float touching = 0.01f;
        for (const Collider* part : piece.PhysicsInfo().CollidersExcludingTriggers()) {
            Shape shape = part->WorldShape();
            shape.position += by;
            std::array<Collider*, 16> found;
            const QueryOptions among = by.y < 0 ? QueryOptions() : QueryOptions{LayerMask{1}};
            const int count = Physics::OverlapInto(found, shape, among);
            if (std::any_of(found.begin(), found.begin() + count, [&](const Collider* other) {
                    return GameEntity::GetFrom(other) != &piece && !other->IsTrigger() &&
                        shape.IsWithin(other->WorldShape(), -touching);
                }))
                return true;
        }
        return false;
    }
    /// Not on its way down, nor over him: he would be lost in it.
    bool NeedsCloud(GameEntity& piece) const
    {
        constexpr float gap = 0.3f;
        return IsLeftUp(piece) && WayToMiddle(piece).y >= 0 && !IsStuck(piece, Vec3::Down * gap);
    }
    /// Something that stays there, within so many metres.
    static bool HasBelow(GameEntity& piece, float distance)
    {
        const Bounds box = piece.GetBoundsSafely();
        std::array<Hit, 8> below;
        const int count = Physics::RaycastInto(below, box.center, Vec3::Down, box.extents.y + distance);
        return std::any_of(below.begin(), below.begin() + count, [&](const Hit& hit) {
            return !hit.body || (hit.body->Kinematic() && GameEntity::GetFrom(hit.collider.Get()) != &piece);
        });
    }
    /// On the side that is nearly down, and on its way.
    void LayLevel(Rigidbody& body, Vec3 way) const
    {
        const Quat now = body.Rotation();
        Vec3 up;
        for (const Vec3 side : {Vec3::Right, Vec3::Up, Vec3::Forward})
            if (const Vec3 axis = now * side; std::abs(axis.y) > std::abs(up.y))
                up = axis.y > 0 ? axis : -axis;
        const float angle = Angle(up, Vec3::Up);
        if (angle < 0.1f && way == Vec3::Zero)
            return;
        const Quat turn = angle < 0.1f
            ? Quat()
            : Slerp({}, Quat::FromTo(up, Vec3::Up), std::min(turnSpeed * Time::Delta() / angle, 1.0f));
        const Vec3 centre = body.WorldCentreOfMass();
        body.MoveRotation(turn * now);
        body.MovePosition(centre + way + turn * (body.Position() - centre));
    }

    std::vector<Cloud> clouds;

    DESCRIBE(PiecesOnClouds, Component, (pieces, cloud, cloudSize, pile, turnSpeed, glideSpeed, growTime))
};

}
