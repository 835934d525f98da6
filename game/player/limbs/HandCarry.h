#pragma once
#include "game/player/limbs/RigidbodyAttractToDir.h"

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
    bool HasPlace() const { return place.has_value(); }
    GameEntity* Top() const { return place ? place->top.Get() : nullptr; }
    void Forget();

    /// Where he must go first, as the arm is too short.
    std::optional<Vec3> PlaceOutOfReach() const;
    void MeasureReach(const RigidbodyAttractToDir& hand, GameEntity& held);
    void Lead(RigidbodyAttractToDir& hand, GameEntity& held) const;

private:
    void LeadOntoTop(RigidbodyAttractToDir& hand, GameEntity& held) const;
    /// For its lowest point.
    Vec3 WayDown(const RigidbodyAttractToDir& hand, GameEntity& held) const;

    static constexpr float longest = 0.9f;

    std::optional<Place> place;
    float putEnd = -Unlimited;
    bool isOutOfReach = false;
    float armsLength = longest, reachTime = 0;
};

}
