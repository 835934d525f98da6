#include "framework/motion/shapes/TubePart.h"

namespace framework {

/// Toolbox: Puts the pieces below it end to end when the scene is read.
class TubePlacer : public Component
{
public:
    struct PartSetting
    {
        std::vector<Ref<TubePart>> templates;

        TubePart* DefaultTemplate() const { return templates.empty() ? nullptr : templates.front().Get(); }

        DESCRIBE(PartSetting, void, (templates), (DefaultTemplate))
    };

    Vec3 origin; ///< Where the first one begins.
    // What an editor offers to build with.
    PartSetting head, tail, straight;
    std::vector<PartSetting> bendRight, bendLeft, bendUp, bendDown;
    float buttonSize = 2, bendArrowOffset = 2;

    virtual void UpdatePartsPlacement()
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

    DESCRIBE(TubePlacer, Component,
        (origin, head, tail, straight, bendRight, bendLeft, bendUp, bendDown, buttonSize, bendArrowOffset),
        (UpdatePartsPlacement))
};

/// Toolbox: Tells an editor what belongs at the end of a tube, and is gone in the game.
class PositionByTube : public Component
{
public:
    Ref<Transform> target;
    Ref<TubePlacer> tube;
    bool rotateByTube = true;

    void OnAuthored() override
    {
        target = transform;
        tube = GetBelow<TubePlacer>(true);
    }
    void OnEnable() override { Destroy(this); }

    DESCRIBE(PositionByTube, Component, (target, tube, rotateByTube))
};

}
