/*
 * Finds the box around a transformed box without visiting its corners: each half size adds its
 * axis's absolute reach.
 */
#include "engine/maths/Bounds.h"

namespace engine {

Bounds Bounds::Transformed(const Affine& to) const
{
    const auto size = [](Vec3 axis) { return Vec3{std::abs(axis.x), std::abs(axis.y), std::abs(axis.z)}; };
    return {to.Point(center), size(to.x) * extents.x + size(to.y) * extents.y + size(to.z) * extents.z};
}

} // namespace engine
