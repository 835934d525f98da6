#pragma once
#include "game/missions/hints/LabelView.h"

namespace game {

/// How a label goes with its thing: it stays at its spot beside that while it is bearable, glides to a better
/// one nearby, and fades to come back at one that is far, or past a face.
class LabelMotion
{
public:
    enum class State
    {
        Away,    ///< About to appear at its spot.
        There,   ///< Or gliding there.
        Leaving, ///< Fading where it is.
    };

    /// Once a frame. Says whether its spot may be another.
    bool Follow(const LabelView& view, bool isReadable);

    State Now() const { return state; }
    Vec2 Spot(const LabelView& view) const;
    Vec2 Place() const { return place; }
    bool IsShown() const { return shown > 0.5f; }

private:
    /// At once where it can't stay, and else now and then.
    bool LookAround(const LabelView& view);
    void AppearAt(Vec2 spot);
    void GoTo(const LabelView& view, Vec2 spot);

    State state = State::Away;
    Vec2 aside;         ///< Of its spot, from the place that is nearest to the thing.
    Vec2 lag;           ///< From its spot to where it still is.
    Vec2 place;         ///< Where that is.
    float shown = 0;    ///< Of the time that it takes to come or go.
    float bearable = 0; ///< The trouble at its spot when it went there.
    float nextLook = 0;
    float contentUntil = 0; ///< Since then there has been a better spot.
};

}
