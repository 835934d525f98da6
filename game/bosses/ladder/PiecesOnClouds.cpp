#include "engine/core/Copy.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"

namespace game {

/// Lays what he let go of in mid-air level and on a little cloud, so that it looks like the step that it is.
class PiecesOnClouds : public Component
{
public:
    Ref<BossLadderEntitiesSpawner> pieces;
    Ref<SceneObject> cloud;        ///< What is copied for each.
    Vec3 cloudSize{0.6f, 0.4f, 1}; ///< For a piece of a metre.
    float turnSpeed = 120;
    float growTime = 0.4f;

    void OnPhysicsStep() override
    {
        for (const Cloud& one : clouds)
            if (Rigidbody* body =
                    one.bears && one.piece ? one.piece->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr)
                LayLevel(*body);
    }
    void OnFrame() override
    {
        for (GameEntity* piece : pieces->EntitiesSpawned())
            if (piece && !HasCloud(*piece) && Hangs(*piece))
                clouds.push_back({piece, Instantiate(cloud.Get(), object)});
        for (Cloud& one : clouds) {
            one.bears = one.piece && Hangs(*one.piece);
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
    static bool Hangs(GameEntity& piece)
    {
        const auto* fixed = piece.TryGetHashtagFunction<FixedHashtagFunc>();
        if (!fixed || !fixed->IsFixed())
            return false;
        constexpr float gap = 0.1f;
        const Bounds box = piece.GetBoundsSafely();
        std::array<Hit, 8> below;
        const int count = Physics::RaycastInto(below, box.center, Vec3::Down, box.extents.y + gap);
        return std::none_of(below.begin(), below.begin() + count, [&](const Hit& hit) {
            return !hit.body || (hit.body->Kinematic() && GameEntity::GetFrom(hit.collider.Get()) != &piece);
        });
    }
    /// On the side that is nearly down.
    void LayLevel(Rigidbody& body) const
    {
        const Quat now = body.Rotation();
        Vec3 up;
        for (const Vec3 side : {Vec3::Right, Vec3::Up, Vec3::Forward})
            if (const Vec3 way = now * side; std::abs(way.y) > std::abs(up.y))
                up = way.y > 0 ? way : -way;
        const float angle = Angle(up, Vec3::Up);
        if (angle < 0.1f)
            return;
        const Quat turn =
            Slerp({}, Quat::FromTo(up, Vec3::Up), std::min(turnSpeed * Time::Delta() / angle, 1.0f));
        const Vec3 centre = body.WorldCentreOfMass();
        body.MoveRotation(turn * now);
        body.MovePosition(centre + turn * (body.Position() - centre));
    }

    std::vector<Cloud> clouds;

    DESCRIBE(PiecesOnClouds, Component, (pieces, cloud, cloudSize, turnSpeed, growTime))
};

}
