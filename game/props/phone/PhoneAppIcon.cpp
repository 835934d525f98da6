/*
 * Draws the starting number of a phone icon into its life and lets it grow with time.
 */
#include "game/props/phone/PhoneAppIcon.h"

namespace game {

void PhoneBadge::DrawNumber()
{
    if (life)
        life->HitPoints()->Value(static_cast<float>(startLifeRange.RandomValue()));
}

Routine PhoneBadge::Grow(RandomRangeFloat interval)
{
    while (true) {
        co_await Seconds(interval.RandomValue());
        // A missing life only skips a turn; the loop goes on.
        if (!life)
            continue;
        life->HitPoints()->Add(1);
        life->Enabled(Number() > 0);
    }
}

void PhoneAppIcon::OnStart()
{
    if (!life)
        return;
    DrawNumber();
    // The number just drawn becomes the most it can grow back to.
    life->MaxHitPoints(Number());
}

}
