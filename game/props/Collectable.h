#pragma once
#include "game/player/PlayerTrigger.h"
#include "game/player/vitals/PlayerScore.h"

namespace game {

/// A star or a coin: it pays the player who touches it, and goes.
class Collectable : public PlayerTrigger
{
public:
    PlayerScore::ScoreType scoreType = PlayerScore::ScoreType::Happy;
    int score = 1;
    float destroyDelay = 1;
    BoundEvent<> onDestruct;

    void Destruct();

protected:
    void OnPlayerEntered(Player* player) override;

private:
    bool isCollected = false;

    DESCRIBE(Collectable, PlayerTrigger, (scoreType, score, destroyDelay, onDestruct), (Destruct))
};

}
