#pragma once
#include "engine/maths/Rect.h"
#include <optional>
#include <span>
#include <vector>

namespace game::ControlsOnScreen {

/// Where the panels and buttons lie that are tagged "Control", looked up once a frame.
const std::vector<engine::Rect>& All();
/// Whether one of them lies there.
bool Cover(engine::Rect place);
/// How far up or down a box has to go to be clear of them all, and of others, by the shortest way that stays
/// on the screen; none if there is no room.
std::optional<float> WayOff(engine::Rect box, std::span<const engine::Rect> others = {});

}
