/*
 * Marks the canvas tree whenever a mask is switched on or off.
 */
#include "engine/ui/graphics/Mask.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

void Mask::OnEnable() { Canvas::MarkTree(*object); }
void Mask::OnDisable() { Canvas::MarkTree(*object); }

}
