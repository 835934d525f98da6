/*
 * Takes things out of a picture and brings them back. PileOf gathers a thing and what rests on it,
 * and AddPileOf passes each of these to Add, which enters it in the list shared by all instances
 * and hides its renderers. Draw gives the renderers back while the entries stay, so that Holds
 * still answers yes for them; PutBack ends both. ThingsOn asks Holds too, so that what already
 * stands aside isn't gathered again.
 */
#include "game/camera/sight/OutOfPicture.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderers.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

namespace {

constexpr float gap = 0.06f; ///< Between what lies on something and that.

bool IsBelow(const SceneObject& thing, Vec3 point, float reach)
{
    std::array<Hit, 16> hits;
    const int count = Physics::RaycastInto(hits, point, Vec3::Down, reach);
    return std::any_of(hits.begin(), hits.begin() + count,
        [&](const Hit& hit) { return hit.collider->object->IsBelow(&thing); });
}
/// Be it on the seat of a sofa.
bool LiesOn(GameEntity& one, const SceneObject& thing)
{
    // The ray starts in the middle, so it needs half the height to get out of the thing itself:
    // with an extent of 0.5 it reaches 0.56 down.
    const Bounds box = one.GetCachedBoundsSafely();
    return IsBelow(thing, box.center, box.extents.y + gap);
}
/// His trunk, that is: an arm may lie over anything. Nor does the foot of a lamp bear him who is above it.
bool BearsHim(const SceneObject& thing)
{
    constexpr float thickness = 0.45f;
    const Player* man = Player::Instance();
    const PlayerBody* body = man ? man->Body() : nullptr;
    return body && body->chestRigidbody && IsBelow(thing, body->chestRigidbody->Position(), thickness);
}

/// What it bears, apart from what stands aside.
std::vector<GameEntity*> ThingsOn(GameEntity& thing)
{
    const Bounds box = thing.GetCachedBoundsSafely();
    const Vec3 middle = box.center + Vec3::Up * (gap / 2);
    std::vector<GameEntity*> found;
    // What overlaps counts if its collider rises above the top of the thing, or if a ray down from
    // its middle meets the thing. What merely stands lower beside it is left out.
    for (const Collider* collider :
        Physics::OverlapBox(middle, {box.extents.x * 1.6f, box.extents.y * 2 + gap, box.extents.z * 1.6f}))
        if (GameEntity* other = GameEntity::GetFrom(collider); other && other != &thing &&
            !OutOfPicture::Holds(*collider) && !std::ranges::count(found, other) &&
            (collider->Bounds().Max().y > box.Max().y || LiesOn(*other, *thing.object)))
            found.push_back(other);
    return found;
}

}

// All or nothing: a single member that has to stay empties the whole result, as it would otherwise
// hang in the air without what bears it.
std::vector<GameEntity*> OutOfPicture::PileOf(GameEntity& thing, std::span<const Ref<GameEntity>> subjects)
{
    // Neither placeable nor moved by physics: no body at all counts like a kinematic one.
    const auto isOfHouse = [](GameEntity& one) {
        const Ref<Rigidbody> body = one.GetBelow<Rigidbody>();
        return !one.IsPlaceable() && (!body || body->Kinematic()); // But its toys may go.
    };
    const auto showsFilm = [](GameEntity& one) { // That of a television would stay behind.
        return one.GetBelow<Canvas>().Get() != nullptr;
    };
    std::vector<GameEntity*> pile{&thing};
    // The pile grows while it is walked, so that what lies on a book on a table is found as well.
    // An index outlasts the reallocation by push_back, as an iterator would not, and the check for
    // duplicates lets the loop end.
    for (size_t i = 0; i < pile.size(); ++i) {
        if (pile[i]->GetAbove<Player>() || isOfHouse(*pile[i]) || showsFilm(*pile[i]) ||
            BearsHim(*pile[i]->object) || std::ranges::count(subjects, pile[i], &Ref<GameEntity>::Get) > 0)
            return {};
        for (GameEntity* other : ThingsOn(*pile[i]))
            if (!other->GetAbove<Player>() && !std::ranges::count(pile, other))
                pile.push_back(other);
    }
    return pile;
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
        // What is hidden already is passed over, or its changed shadow mode would be remembered as
        // the usual one.
        if (part.shadowCasting != ShadowCasting::ShadowsOnly && !Renderers::IsHidden(part)) {
            parts.emplace_back(&part, part.shadowCasting);
            part.shadowCasting = ShadowCasting::ShadowsOnly;
            Renderers::Hide(part, true);
        }
    });
}

void OutOfPicture::AddPileOf(GameEntity& thing, std::span<const Ref<GameEntity>> subjects)
{
    for (GameEntity* one : PileOf(thing, subjects))
        Add(*one->object);
}

void OutOfPicture::Draw()
{
    // A renderer may have gone since it was added, hence the check of the reference.
    for (const auto& [part, usual] : parts)
        if (part) {
            part->shadowCasting = usual;
            Renderers::Hide(*part, false);
        }
    parts.clear();
}

void OutOfPicture::PutBack()
{
    Draw();
    // Other pictures may have entries in the same list, so just those of this one go.
    std::erase_if(all, [this](const Aside& one) { return one.by == this; });
}

}
