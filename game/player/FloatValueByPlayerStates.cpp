/*
 * Each frame, steers smoothValue towards the value of the first entry whose state the player is
 * in, or back to its default if there is none or no player, and publishes the result.
 */
#include "game/player/FloatValueByPlayerStates.h"

namespace game {

void FloatValueByPlayerStates::OnFrame()
{
    const Player* player = TargetPlayer();
    const auto holding = std::find_if(valueByStates.begin(), valueByStates.end(),
        [player](const ValueByPlayerState& entry) { return player && player->InState(entry.state); });
    if (holding != valueByStates.end())
        smoothValue.FollowToTargetValue(holding->value);
    else
        smoothValue.InertiaToDefaultValue();
    Value(smoothValue.Value());
}

}
