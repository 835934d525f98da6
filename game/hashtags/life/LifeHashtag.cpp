/*
 * Compares the current game phase with a list; an empty list never costs life.
 */
#include "game/hashtags/life/LifeHashtag.h"
#include "game/flow/GameDirector.h"

namespace game {

bool LifeHashtag::ShouldApplyDamageOnAdded() const
{
    return std::ranges::count(statesToApplyDamageOnAdded, GameDirector::InstanceCurrentStateType()) > 0;
}

}
