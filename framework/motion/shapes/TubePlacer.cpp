#include "framework/Framework.h"

namespace framework {

/// A piece of a pipe or a track, which knows where the next one joins on.
class TubePart : public Component
{
public:
    Vec3 endPosition, endRotation; ///< As the piece itself sees them.

    Vec3 EndWorldPosition() const { return transform->PointToWorld(endPosition); }
    Quat EndWorldRotation() const { return transform->Rotation() * Quat::Euler(endRotation); }

    DESCRIBE(TubePart, Component, (endPosition, endRotation), (EndWorldPosition, EndWorldRotation))
};

/// Puts the pieces below it end to end when the scene is read.
class TubePlacer : public Component
{
public:
    Vec3 origin; ///< Where the first one begins.

    void UpdatePartsPlacement()
    {
        Vec3 place = transform->PointToWorld(origin);
        Quat rotation = transform->Rotation();
        for (const SceneObject* child : object->Children()) {
            const Ref<TubePart> part = child->Get<TubePart>();
            if (!part || !child->Active())
                continue;
            part->transform->PositionAndRotation(place, rotation);
            place = part->EndWorldPosition();
            rotation = part->EndWorldRotation();
        }
    }

    void OnAuthored() override { UpdatePartsPlacement(); }

    DESCRIBE(TubePlacer, Component, (origin), (UpdatePartsPlacement))
};

}
