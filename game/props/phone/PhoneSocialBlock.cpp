/*
 * Lights a block's hints hit by hit, and reports a touch when the flag goes up.
 */
#include "game/props/phone/PhoneSocialBlock.h"

namespace game {

void PhoneSocialBlock::GetHit()
{
    onHit.Raise();
    // Written as i + 1 because size() - 1 would wrap around for an empty list.
    for (size_t i = 0; i + 1 < lifeHints.size(); ++i)
        if (lifeHints[i] && !lifeHints[i]->Active())
            return lifeHints[i]->Active(true);
}

void PhoneSocialBlock::HasTouched(bool value)
{
    if (value && !hasTouched)
        onTouch.Raise();
    hasTouched = value;
}

}
