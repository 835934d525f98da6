#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace game {

/// For a prop that nobody recognises from behind, such as one with a face. It turns to the player in the
/// man's hand, and for a picture what is drawn of it turns to the lens.
class KnownByFront : public Component
{
public:
    float mayLookAside = 25; ///< So many degrees to any side.
    float faceHeight = 0.4f; ///< Of its middle above that of the prop: 1 is where the prop ends.
    float faceAhead = 1;     ///< At the prop's front end; less if something reaches out before it.
    float faceSize = 0.45f;  ///< A share of the prop's own; more for eyes on stalks.

    /// Its eyes, or what one looks at first; once it has turned, if it is going to.
    Bounds Face(Quat turn = {}) const;
    /// How far it would turn about its middle for that lens.
    Quat TurnFor(Vec3 lens) const;
    /// The same for one that hangs in a hand, which also gets upright.
    Quat TurnInHandFor(Vec3 lens) const;
    /// At once, until `TurnBack`, and not into the floor on which it lay; by less than 1 it only begins to.
    void TurnTo(Vec3 lens, float share = 1);
    void TurnBack();

private:
    /// In its own axes: around what is turned, a box along the world's axes is too large.
    const Bounds& OwnBox() const;

    struct Pose
    {
        Ref<Transform> look;
        Vec3 position;
        Quat rotation;
    };
    std::optional<Pose> usual;
    mutable Bounds ownBox;
    mutable int lastMeasured = -1; ///< The physics step.

    DESCRIBE(KnownByFront, Component, (mayLookAside, faceHeight, faceAhead, faceSize))
};

}
