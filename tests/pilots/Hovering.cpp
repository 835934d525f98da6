/*
 * Tells in words what looks out of place in a camera's picture: loose things with a gap beneath
 * them, faces hidden behind the player, and the player himself when he touches nothing. Hovering
 * picks the things that are in view and has their gaps measured from the drawn vertices down to
 * the colliders below. It changes nothing in the scene, and returns an empty text when there is
 * nothing to tell.
 */
#include "tests/pilots/Hovering.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/stories/photos/ArmsAside.h"

namespace game {

namespace {

constexpr float noticed = 0.04f;

/// From the lowest of its drawn points to what is below that; less than nothing where it is sunk in. He, who
/// holds it, doesn't bear it.
float HeightOf(GameEntity& thing, bool isHeld)
{
    constexpr float skin = 0.06f, far = 2;
    constexpr size_t most = 400; // Vertices of a part.
    float least = far;
    thing.object->EachBelow<MeshRenderer>([&](const MeshRenderer& part) {
        if (!part.Mesh() || part.shadowCasting == ShadowCasting::ShadowsOnly)
            return;
        const std::vector<Vec3>& vertices = part.Mesh()->Vertices();
        // Takes a part's vertices in even steps: 1000 of them give a step of 1000 / 400 + 1 = 3,
        // so 334 are tried.
        for (size_t i = 0; i < vertices.size(); i += vertices.size() / most + 1) {
            const Vec3 point = part.transform->PointToWorld(vertices[i]);
            // Starts a little above the point, so that a surface it has sunk into is still met: a
            // hit after 0.04 means -0.02. The ray needs to go no deeper than the smallest gap so
            // far.
            for (const Hit& hit : Physics::RaycastAll(point + Vec3::Up * skin, Vec3::Down, least + skin))
                if (GameEntity::GetFrom(hit.collider.Get()) != &thing &&
                    !OutOfPicture::Holds(*hit.collider) && !(isHeld && hit.collider->GetAbove<Player>()))
                    least = std::min(least, hit.distance - skin);
        }
    });
    return least;
}

bool IsSeen(const Camera& camera, float width, GameEntity& thing)
{
    const Vec3 middle = DrawnBounds(thing).center, at = camera.WorldToViewport(middle);
    constexpr float farthest = 7;
    // The width is measured in picture heights. At aspect 1.6, x = 0.75 lies 0.4 from the middle,
    // which is inside for a width of 1, where the limit is 0.45.
    return at.z > 0 && at.z < farthest && std::abs(at.y - 0.5f) < 0.45f &&
        std::abs(at.x - 0.5f) * camera.Aspect() < 0.45f * width &&
        Scenery::IsSeen(middle, &thing, camera.transform->Position());
}

bool Touches(const Player& man)
{
    bool isAny = false;
    for (const Rigidbody* part : man.Body()->ChildRigidbodies())
        part->object->EachBelow<Collider>([&](const Collider& collider) {
            const Bounds box = collider.Bounds();
            // His own parts overlap each other, so they don't count as a hold.
            isAny |= std::ranges::any_of(
                Physics::OverlapBox(box.center, box.Size() + Vec3::One * noticed), [](const Collider* other) {
                    return !other->GetAbove<Player>() && !OutOfPicture::Holds(*other);
                });
        });
    return isAny;
}

}

std::string Hovering(const Camera& camera, float width)
{
    std::string told;
    const Player* man = Player::Instance();
    const Vec3 lens = camera.transform->Position();
    const std::optional<HisSkin> skin =
        man ? std::optional<HisSkin>(std::in_place, *man, lens) : std::nullopt;
    const auto isInPicture = [&](Vec3 way) {
        const Vec3 at = camera.WorldToViewport(lens + way);
        return at.z > 0 && std::abs(at.y - 0.5f) < 0.5f &&
            std::abs(at.x - 0.5f) * camera.Aspect() < width / 2;
    };
    for (GameEntity* thing : Scenes::FindAll<GameEntity>()) {
        const Ref<Rigidbody> body = thing->GetBelow<Rigidbody>();
        // Asked before the filter below, so it holds for fixed things too.
        if (skin && !OutOfPicture::Holds(*thing) && skin->HidesFaceOf(*thing))
            told += Strings::Format(", THE FACE OF {0} IS BEHIND HIM", thing->Name());
        if (!body || body->Kinematic() || thing->GetAbove<Player>() || OutOfPicture::Holds(*thing) ||
            !IsSeen(camera, width, *thing) ||
            (skin && skin->ShowsHandAt(*thing, ArmsAside::HandOn(*man, *thing), isInPicture)))
            continue;
        // With nothing within reach below, the height is 2, and that is told.
        if (const float height = HeightOf(*thing, man && ArmsAside::HandOn(*man, *thing)); height > noticed)
            told += Strings::Format(
                ", {0} HOVERS {1:f2} at {2:f1} m/s", thing->Name(), height, body->Velocity().Length());
    }
    return told + (man && man->Body() && !Touches(*man) ? ", HE HOVERS" : "");
}

}
