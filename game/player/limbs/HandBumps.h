#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class Player;
class RigidbodyAttractToDir;

/// Bumps what a hand holds on another thing, again and again: he draws it back, and swings it there. Where
/// his arm is caught he comes to the thing anew.
class HandBumps
{
public:
    struct Hand
    {
        const Player& man;
        RigidbodyAttractToDir& pull;
        GameEntity& hitter;
    };

    /// In each frame, also while he crawls. False where it is no use: he is still under way, or too far off.
    bool GoOn(const Hand& hand, GameEntity& target);
    void Forget() { *this = {}; }
    /// Where he must go first.
    std::optional<Vec3> RunUp() const { return runUp; }

private:
    void ComeAnew(Vec3 shoulder, Vec3 there);
    void Swing(const Hand& hand, float gap);

    Vec3 way; ///< From it to the target.
    bool isAtIt = false, isDrawnBack = false;
    float strokeStart = 0, leastGap = Unlimited,
          nearerTime = 0; ///< Of this stroke, and when it came so near.
    float mostGap = 0;    ///< Since the last one.
    int strokesInVain = 0;
    std::optional<Vec3> runUp;
    bool isLeaving = false;
    float runStart = 0;
};

}
