/*
 * By default a part has no wish, since both lengths stay -1.
 */
#include "engine/ui/layout/LayoutPart.h"

namespace engine {

LayoutLength LayoutPart::LengthAlong(int) const { return {}; }

}
