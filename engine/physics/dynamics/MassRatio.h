#pragma once

namespace engine {

class Solver;

/// Mass scaling: sequential impulses can't pass a great weight through a light body, which is crushed
/// instead. So where the light one can't give way, the heavy one counts as only a few times heavier. Anywhere
/// else both keep their masses, and no ball moves a wardrobe.
void LimitMassRatios(Solver& solver);

/// What counts as lighter to the hand that holds it does so wherever it touches anybody. Else he would fly
/// off by what he presses against himself, as it would push him harder than he holds it.
void CarryJointScales(Solver& solver);

}
