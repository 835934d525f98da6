#pragma once
#include "framework/wiring/time/Easing.h"

namespace framework {

/// Sends an object to a place in the world and forgets about it. It leaves from where it stands when the
/// delay is over; game time counts, and the move ends quietly with the object.
void MoveTo(
    Transform* transform, Vec3 position, float seconds, float delay = 0, EaseType ease = EaseType::linear);

}
