/*
 * Raises or lowers one number in the body's sticky strength, frame by frame, depending on whether
 * the player's state lets him stick. The speed comes from curves over the time since that last
 * changed.
 */
#include "game/player/body/PlayerBodyStickyByPlayerStates.h"

namespace game {

void PlayerBodyStickyByPlayerStates::IsSticky(bool value)
{
    // Only a real change restarts the time, so OnFrame can set the same value each frame.
    if (std::exchange(isSticky, value) != value)
        lastIsStickyChangeTime = Time::Now();
}

void PlayerBodyStickyByPlayerStates::OnEnable()
{
    if (body)
        body->stickyStrengthScaler.AddNumber(scaleByPlayerStates);
}

void PlayerBodyStickyByPlayerStates::OnDisable()
{
    if (body)
        body->stickyStrengthScaler.RemoveNumber(scaleByPlayerStates);
    IsSticky(true);
}

bool PlayerBodyStickyByPlayerStates::ShouldStick() const
{
    Player* player = MyPlayer();
    // Without a player he sticks; an exhausted one may still do so while touching treasure.
    return !unstickyOnExhausted || !player || !player->IsExhausted() ||
        (stickyOnTouchingTreasure && player->TouchedTreasureCounter().Count() > 0);
}

void PlayerBodyStickyByPlayerStates::OnFrame()
{
    IsSticky(ShouldStick());
    const float time = TimeSinceIsStickyChange();
    // The loss curve holds positive speeds, which are negated here.
    const float speed =
        isSticky ? stickyGainSpeedByTime.Evaluate(time) : -stickyLossSpeedByTime.Evaluate(time);
    scaleByPlayerStates->value = Clamp(scaleByPlayerStates->value + speed * Time::Delta(), 0, maxStickyScale);
}

}
