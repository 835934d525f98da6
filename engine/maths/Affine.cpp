/*
 * Inverts an affine: cross products of two axes, divided by the volume that all three span, are
 * the rows of the inverse. FromRows turns them into axes and then derives the origin. Where the
 * volume nearly vanishes, InverseOfFlat works on unit directions and keeps the sizes apart.
 */
#include "engine/maths/Affine.h"

namespace engine {

namespace {

constexpr float noSize = 1e-12f;

/// A unit direction across two others, one of which may have no size.
Vec3 Across(Vec3 a, Vec3 b)
{
    const Vec3 across = Cross(a, b).Normalized();
    if (across.LengthSquared() > 0)
        return across;
    const Vec3 known = a.LengthSquared() > 0 ? a : b;
    if (known.LengthSquared() == 0)
        return Vec3::Right;
    return Cross(known, std::abs(known.x) < 0.7f ? Vec3::Right : Vec3::Up).Normalized();
}

Affine FromRows(Vec3 a, Vec3 b, Vec3 c, Vec3 origin)
{
    Affine result{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    // Needs the axes set above: undoing the affine M takes p to M⁻¹(p − origin), so the new origin
    // is −M⁻¹(origin).
    result.origin = -result.Vector(origin);
    return result;
}

/// Inverts the directions alone, with a stand-in for each flat axis, and divides by the sizes that there are.
Affine InverseOfFlat(const Affine& flat)
{
    const Vec3 sizes{flat.x.Length(), flat.y.Length(), flat.z.Length()};
    const auto direction = [](Vec3 axis, float size) { return size > noSize ? axis / size : Vec3{}; };
    Vec3 x = direction(flat.x, sizes.x), y = direction(flat.y, sizes.y), z = direction(flat.z, sizes.z);
    if (sizes.x <= noSize)
        x = Across(y, z);
    if (sizes.y <= noSize)
        y = Across(z, x);
    if (sizes.z <= noSize)
        z = Across(x, y);
    // Between unit directions only shear brings this near zero; axes that share a plane then give
    // an inverse of zeros.
    const float volume = Dot(x, Cross(y, z));
    if (std::abs(volume) < 1e-6f)
        return {{}, {}, {}, {}};
    const auto row = [volume](Vec3 across, float size) {
        return size > noSize ? across / (volume * size) : Vec3{};
    };
    return FromRows(
        row(Cross(y, z), sizes.x), row(Cross(z, x), sizes.y), row(Cross(x, y), sizes.z), flat.origin);
}

} // namespace

Affine Affine::Inverse() const
{
    const Vec3 across = Cross(y, z);
    const float volume = Dot(x, across);
    // Small scales come here too: 0.00001 on each axis makes a volume of 1e-15, yet each size
    // exceeds noSize and inverts to 100000.
    if (std::abs(volume) < 1e-12f)
        return InverseOfFlat(*this);
    const float scale = 1 / volume;
    return FromRows(across * scale, Cross(z, x) * scale, Cross(x, y) * scale, origin);
}

} // namespace engine
