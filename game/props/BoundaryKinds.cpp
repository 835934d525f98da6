// The shapes of the area of play.
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/Messenger.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/PlayerMessage.h"
#include "game/player/body/PlayerBody.h"
#include "game/props/BoundaryManager.h"

namespace game {

/// All that lies before its object is outside.
class BoundaryOfShape : public Boundary
{
public:
    enum class ShapeType
    {
        InfinitePlane = 0
    };

    ShapeType shapeType = ShapeType::InfinitePlane;

    bool IsOutOfBoundary(Vec3 position) const override
    {
        return shapeType == ShapeType::InfinitePlane && transform->PointToLocal(position).z > 0;
    }
    /// A piece of the plane, and a bar that points outside.
    void OnDrawGuides(bool) override
    {
        const DebugLines::In own(transform->ToWorld());
        DebugLines::Box(Bounds::FromSize({0, 0, 0.25f}, {2, 2, 0.5f}), gizmosColor);
        DebugLines::Box(Bounds::FromSize({0, 0, 3}, {0.2f, 0.2f, 6}), gizmosColor);
    }

    DESCRIBE(BoundaryOfShape, Boundary, (shapeType))
};
DESCRIBE_ENUM(BoundaryOfShape::ShapeType, InfinitePlane)

/// The inside of the wall that it is a child of, which faces +Z: what has been flung in there never gets out
/// by itself.
class BoundaryInWall : public Boundary
{
public:
    float depth = 0.25f; ///< What hangs on the wall isn't so far in.

    bool IsOutOfBoundary(Vec3 position) const override
    {
        return transform->PointToLocal(position).z < -depth &&
            std::ranges::any_of(object->Parent()->GetAll<Collider>(), [position](const Collider* solid) {
                return !solid->IsTrigger() && Distance(solid->ClosestPoint(position), position) < 0.001f;
            });
    }

    DESCRIBE(BoundaryInWall, Boundary, (depth))
};

/// A box around the place where the player last had ground under him, for stages without an end.
class BoundaryFollowPlayer : public Boundary
{
public:
    Vec3 extends{15, 15, 15}; ///< Half its size.

    bool IsOutOfBoundary(Vec3 position) const override
    {
        const Vec3 offset = position - transform->Position();
        return std::abs(offset.x) > extends.x || std::abs(offset.y) > extends.y ||
            std::abs(offset.z) > extends.z;
    }

    void OnEnable() override
    {
        if (const Crawler* crawler = PlayerCrawler())
            transform->Position(crawler->GroundPoint());
        Messenger::AddListener(PlayerMessage::Teleported, {this, &BoundaryFollowPlayer::OnTeleported});
    }
    void OnPhysicsStep() override
    {
        if (const Crawler* crawler = PlayerCrawler(); crawler && crawler->IsGrounded())
            transform->Position(crawler->GroundPoint());
    }
    void OnDisable() override
    {
        Messenger::RemoveListener(PlayerMessage::Teleported, {this, &BoundaryFollowPlayer::OnTeleported});
    }

private:
    static const Crawler* PlayerCrawler()
    {
        const Player* player = Player::Instance();
        return player && player->Walker() ? player->Walker()->Crawler() : nullptr;
    }
    void OnTeleported()
    {
        if (const Player* player = Player::Instance();
            player && player->Body() && player->Body()->headRigidbody)
            transform->Position(player->Body()->headRigidbody->transform->Position());
    }

    DESCRIBE(BoundaryFollowPlayer, Boundary, (extends))
};

}
