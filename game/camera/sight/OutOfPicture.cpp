#include "game/camera/sight/OutOfPicture.h"
#include "engine/physics/Physics.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"

namespace game {

bool OutOfPicture::MayHold(GameEntity& thing)
{
    return thing.IsPlaceable() && !thing.GetAbove<Player>() && ThingsOn(thing).empty();
}

std::vector<GameEntity*> OutOfPicture::ThingsOn(GameEntity& thing)
{
    constexpr float gap = 0.06f;
    const Bounds box = thing.GetCachedBoundsSafely();
    const Vec3 top = box.center + Vec3::Up * (box.extents.y + gap / 2);
    std::vector<GameEntity*> found;
    for (const Collider* collider :
        Physics::OverlapBox(top, {box.extents.x * 1.6f, gap, box.extents.z * 1.6f}))
        if (GameEntity* other = GameEntity::GetFrom(collider);
            other && other != &thing && !Holds(*collider) && !std::ranges::count(found, other))
            found.push_back(other);
    return found;
}

bool OutOfPicture::Holds(const Component& part)
{
    if (all.empty())
        return false;
    for (const SceneObject* object = part.object; object; object = object->Parent())
        if (std::ranges::count(all, object, &Aside::thing))
            return true;
    return false;
}

void OutOfPicture::Add(SceneObject& thing)
{
    all.push_back({this, &thing});
    thing.EachBelow<Renderer>([this](Renderer& part) {
        if (part.shadowCasting != ShadowCasting::ShadowsOnly) {
            parts.emplace_back(&part, part.shadowCasting);
            part.shadowCasting = ShadowCasting::ShadowsOnly;
        }
    });
}

void OutOfPicture::Draw()
{
    for (const auto& [part, usual] : parts)
        if (part)
            part->shadowCasting = usual;
    parts.clear();
}

void OutOfPicture::PutBack()
{
    Draw();
    std::erase_if(all, [this](const Aside& one) { return one.by == this; });
}

}
