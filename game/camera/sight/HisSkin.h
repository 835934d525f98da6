#pragma once
#include "game/camera/sight/Scenery.h"
#include "game/entities/looks/KnownByFront.h"

namespace game {

class Player;

/// Him as a lens sees him, to the last fold of his sleeves, which reach well past his solid body.
class HisSkin
{
public:
    HisSkin(const Player& man, Vec3 lens);

    /// Whether he is before a point.
    bool Hides(Vec3 point) const { return FirstBefore(point) < Unlimited; }
    /// Also where the thing has been moved or turned for the picture.
    bool HidesFaceOf(const GameEntity& thing) const { return HidesAnyOfFaceOf(thing, KnownByFront::cheek); }
    /// So that it would look like a lump on him.
    bool HidesAnyOfHeadOf(const GameEntity& thing) const { return HidesAnyOfFaceOf(thing, 1.4f); }
    /// Of one without a face, such as an apple behind his knee.
    bool HidesMuchOf(GameEntity& thing) const;
    struct Covered
    {
        float share = 0;
        float depth = 0; ///< As far as his face is behind what covers it.
    };
    /// Of his mouth, chin and eyes, by his own sleeves and shoulders.
    Covered HisFaceBehindHimself() const;
    /// How far he has to crane his neck toward the lens to have them before these; 0 if it would be too far.
    float FarToCrane() const;
    /// Whether one can tell that he holds a thing: that hand is at it, and neither out of the picture nor
    /// behind him or the thing.
    bool ShowsHandAt(
        const GameEntity& thing, const Transform* hand, const Scenery::InPicture& isInPicture) const;
    /// In mid-air, or arched up over the floor with nothing to be seen near his head that would bear it.
    bool Hovers() const;

private:
    /// Out to so many sizes of it from its middle.
    bool HidesAnyOfFaceOf(const GameEntity& thing, float reach) const;
    /// How far from the lens, if anything of him is before a point.
    float FirstBefore(Vec3 point, std::optional<bool> isOfHead = {}) const;
    /// In which column a point is seen.
    int ColumnOf(Vec3 point) const;
    bool IsBefore(const GameEntity& thing, Vec3 palm, float reach) const;

    struct Triangle
    {
        Vec3 corner, a, b;
        bool isOfHead;
    };
    const Player& man;
    Vec3 lens;
    Quat ahead; ///< From the lens to him.
    std::vector<Triangle> triangles;
    std::array<std::vector<int>, 64> columns;             ///< Of those, as the lens sees him, side by side.
    std::map<const Transform*, std::vector<Vec3>> skinOf; ///< By the bone that moves it.
    /// What of his hands only the thing in them may hide, which is turned until it doesn't.
    mutable std::map<const Transform*, std::vector<Vec3>> openHands;
};

}
