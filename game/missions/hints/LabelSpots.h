#pragma once
#include "game/missions/hints/LabelView.h"

/// Where a label may lie: it hides nothing that must be seen (see `ScreenSpace`) and seems to name nothing
/// else. That is close to its thing, or on it if that is large; while the thing is beyond the edge, there.
namespace game::LabelSpots {

/// The middle of the best one. `now` is where it wants to be already, if anywhere: it rather stays, or goes a
/// little, than far.
Vec2 FindBest(const LabelView& view, std::optional<Vec2> now);

/// How badly it lies there: over words and controls, and over or right beside faces.
float Trouble(const LabelView& view, Vec2 spot);

}
