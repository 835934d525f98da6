/*
 * Works out where a collider's centre, box size and capsule axis end up when axes are negated or
 * swapped.
 */
#include "framework/scene/authoring/MirrorColliders.h"

namespace framework {

Vec3 MirrorColliders::MirrorAxis::MirrorPoint(Vec3 point, Vec3 mirrorCenter) const
{
    // Signs change before components swap places: with `x` and `zAxisRotate` about the origin, (1,
    // 2, 3) becomes (2, -1, 3).
    const Vec3 way = Scale(point - mirrorCenter, Vec3{x ? -1.0f : 1.0f, y ? -1.0f : 1.0f, z ? -1.0f : 1.0f});
    const int forX = zAxisRotate ? 1 : yAxisRotate ? 2 : 0;
    const int forY = zAxisRotate ? 0 : xAxisRotate ? 2 : 1;
    const int forZ = yAxisRotate ? 0 : xAxisRotate ? 1 : 2;
    return mirrorCenter + Vec3{way[forX], way[forY], way[forZ]};
}

Vec3 MirrorColliders::MirrorAxis::GetBoxSizeAfterAxisRotation(Vec3 boxSize) const
{
    Vec3 turned;
    for (int axis = 0; axis < 3; ++axis)
        turned[GetCapsuleDirectionAfterAxisRotation(axis)] = boxSize[axis];
    return turned;
}

int MirrorColliders::MirrorAxis::GetCapsuleDirectionAfterAxisRotation(int direction) const
{
    const bool turnsAbout[] = {xAxisRotate, yAxisRotate, zAxisRotate};
    // The axis numbers add up to 3, so turning X about Z gives 3 - 2 - 0 = 1, which is Y.
    for (int axis = 0; axis < 3; ++axis)
        if (turnsAbout[axis] && direction != axis)
            direction = 3 - axis - direction;
    return direction;
}

}
