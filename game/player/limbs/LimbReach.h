#pragma once
#include "game/player/limbs/LimbDetour.h"

namespace game {

class Player;

/// Whether a limb gets to what it goes for, or he must crawl nearer first.
class LimbReach
{
public:
    struct Limb
    {
        const Player& man;
        Vec3 place;
        float length = 0; ///< So far it gets.
        float beside = 0; ///< Of a foot: so near he must crawl, and past the thing.
        const LimbDetour& detour;
    };
    struct Goal
    {
        const SenseGameEntity::DistanceInfo* thing = nullptr;
        const GameEntity* pointedAt = nullptr; ///< By the mouse.
        bool isPointerUnderWay = false;        ///< Who waves passes over many things, and means none.
        bool isLeftToHim = false;              ///< The player doesn't steer.
    };

    void Update(const Limb& limb, const Goal& goal);
    void Forget();

    /// He has tried for a moment.
    GameEntity* OutOfReach() const;
    /// Where he must go for it.
    std::optional<Vec3> PlaceOutOfReach() const;
    /// He has not, or not yet.
    GameEntity* TooFar() const { return outOfReach; }
    /// Not long ago it was farther from that than ever since.
    bool IsGettingNearer(float patience) const { return Time::Now() - nearerTime < patience; }

private:
    void NoticeVainReach(const Goal& goal);
    void PassBy(const Limb& limb, Vec3 thing);

    Ref<GameEntity> outOfReach, reachedFor;
    float armsLength = Unlimited, shortenedTime = 0; ///< From farther off the arm has failed to get it.
    float leastLeft = Unlimited, progressTime = 0;   ///< On the hand's way to it.
    Vec3 reachedAt;                                  ///< There it lay then.
    float nearestYet = Unlimited, nearerTime = 0;    ///< Also while he crawls up to it.
    std::optional<Vec3> passedThing;
    Vec3 wayPast;              ///< From it to where he lies beside it.
    float withinReachTime = 0; ///< When nothing was out of reach.
};

}
