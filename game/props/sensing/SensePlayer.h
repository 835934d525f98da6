/*
 * Adds three independent switches to a sense, each of which leaves out one kind of player.
 */
#pragma once
#include "game/props/sensing/Sense.h"

namespace game {

/// Senses the heads of players.
class SensePlayer : public Sense
{
public:
    bool ignoreIdle = false;
    bool ignoreExhausted = false;
    // On by default, unlike the others.
    bool ignoreInvisible = true;

protected:
    void FindSceneObjectsToSense(Objects& found) const override;

private:
    DESCRIBE(SensePlayer, Sense, (ignoreIdle, ignoreExhausted, ignoreInvisible))
};

}
