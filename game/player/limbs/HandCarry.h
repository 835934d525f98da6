#pragma once
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "game/player/limbs/TopFinder.h"

namespace game {

class GameEntity;

/// Brings what a hand holds to a place: along the ground, or onto the top of a thing, over its edge and down
/// from above.
class HandCarry
{
public:
    struct Place
    {
        Vec3 point, up;      ///< The way off its ground.
        Ref<GameEntity> top; ///< Of which it is the top, if it isn't the room's own ground.
    };

    /// For a while, or until told otherwise.
    void PutAt(Place value);
    bool IsPutting() const { return Time::Now() < putEnd; }
    /// For as long as the pointer stays there.
    void HoldAt(Place value);
    /// Onto the top that lies that way, and on over it. One push means one top until it turns elsewhere.
    void SteerBy(const TopFinder& tops, const TopFinder::Push& push, const RigidbodyAttractToDir& hand,
        GameEntity& held);
    /// The push has ended: it comes to stand where it is by now.
    void Settle(const TopFinder& tops, GameEntity& held);
    bool HasPlace() const { return place.has_value(); }
    GameEntity* Top() const { return place ? place->top.Get() : nullptr; }
    void Forget();

    /// Where he must go first, as the arm is too short.
    std::optional<Vec3> PlaceOutOfReach() const;
    void MeasureReach(const RigidbodyAttractToDir& hand, GameEntity& held);
    void Lead(RigidbodyAttractToDir& hand, GameEntity& held) const;
    /// So that it stays there when the hand lets go; but what was turned over stays so.
    void SetUpright(GameEntity& held) const;
    /// It is under way to a top, and would fall down beside it.
    bool IsUnderWay(const RigidbodyAttractToDir& hand, GameEntity& held) const;

private:
    void GoTo(const std::optional<TopFinder::Top>& top);
    /// He may have pushed the stool.
    void FollowTop();
    void LeadOntoTop(RigidbodyAttractToDir& hand, GameEntity& held) const;
    /// For its lowest point.
    Vec3 WayDown(const RigidbodyAttractToDir& hand, GameEntity& held) const;

    static constexpr float longest = 0.9f, turnedOver = 100;

    std::optional<Place> place;
    Vec3 placeOnTop; ///< As the top sees it.
    float putEnd = -Unlimited;
    bool isOutOfReach = false;
    float armsLength = longest, reachTime = 0;
    Vec2 pushedTo;      ///< No way once the push has ended.
    float pushTime = 0; ///< When the player last pushed there, or not at all.
};

}
