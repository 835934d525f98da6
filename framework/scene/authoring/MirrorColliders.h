#pragma once
#include "engine/physics/Collider.h"
#include "framework/scene/authoring/EditorOnly.h"

namespace framework {

/// Toolbox: Tells an editor which colliders are mirror images of others.
class MirrorColliders : public EditorOnly
{
public:
    /// Axes that are negated, and axes about which the other two change places.
    struct MirrorAxis
    {
        bool x = false, y = false, z = false;
        bool xAxisRotate = false, yAxisRotate = false, zAxisRotate = false;

        bool HasMirroredAxis() const { return x || y || z || xAxisRotate || yAxisRotate || zAxisRotate; }
        Vec3 MirrorPoint(Vec3 point, Vec3 mirrorCenter) const;
        Vec3 GetBoxSizeAfterAxisRotation(Vec3 boxSize) const;
        /// 0 is X, 1 is Y, 2 is Z.
        int GetCapsuleDirectionAfterAxisRotation(int direction) const;

        DESCRIBE(MirrorAxis, void, (x, y, z, xAxisRotate, yAxisRotate, zAxisRotate), (HasMirroredAxis))
    };
    struct ColliderMirror
    {
        Ref<Collider> mirroredCollider, sourceCollider;
        MirrorAxis centerMirrorAxis;

        DESCRIBE(ColliderMirror, void, (mirroredCollider, sourceCollider, centerMirrorAxis))
    };

    Vec3 mirrorCenter;
    std::vector<ColliderMirror> colliderMirrors;

    DESCRIBE(MirrorColliders, EditorOnly, (mirrorCenter, colliderMirrors))
};

}
