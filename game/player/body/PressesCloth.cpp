/*
 * Collects the shapes near the man that his clothes have to yield to, by asking physics for all
 * colliders in a region and leaving out those that shouldn't press.
 */
#include "game/player/body/PressesCloth.h"
#include "engine/data/ProjectSettings.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

std::vector<Shape> PressesCloth(const Player& man, const Shape& within)
{
    const PlayerObjectsPicker* hands = man.ObjectsPicker();
    const int his = ProjectSettings::Current().Layer("Player");
    std::vector<Shape> near;
    std::array<Collider*, 64> found;
    // The array bounds the search: at most 64 colliders are looked at.
    const int count = Physics::OverlapInto(found, within);
    // An "Unclimbable" thing is left out only if it has no rigidbody.
    for (const Collider* each : std::span(found).first(count))
        if (!each->GetAbove<Player>() && Physics::Touch(his, each->object->Layer()) &&
            !OutOfPicture::Holds(*each) && !(each->object->HasTag("Unclimbable") && !each->Body()) &&
            !(hands && hands->HasPicked(GameEntity::GetFrom(each))))
            near.push_back(each->WorldShape());
    return near;
}

}
