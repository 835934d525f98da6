/*
 * Looks for a prop at creation, on enabling and at the start until there is one, raises the event
 * with it, and then destroys itself if it is told to.
 */
#include "game/entities/GameEntity.h"

namespace game {

/// Toolbox: Finds the prop above or below an object, and hands it to whoever is bound.
class FindGameEntity : public Component
{
public:
    enum class FindMethod
    {
        FindInParent = 0,
        FindInChildren = 1
    };

    FindMethod findMethod = FindMethod::FindInParent;
    Ref<Transform> targetTransform; ///< None: its own.
    bool includeInactive = false;
    bool destoryOnFound = true;
    GameEntityEvent onEntityFound;

    Transform* TargetTransform() const { return targetTransform ? targetTransform.Get() : transform; }
    void Find()
    {
        // What was found bars further calls, so the three attempts raise the event once between
        // them. OnDisable clears it, and a component that is still there searches afresh when it
        // is enabled again.
        if (entityFound)
            return;
        entityFound = findMethod == FindMethod::FindInChildren
            ? TargetTransform()->GetBelow<GameEntity>(includeInactive)
            : TargetTransform()->GetAbove<GameEntity>(includeInactive);
        if (!entityFound)
            return;
        // Raised before the component goes, so that listeners still find it in place.
        onEntityFound.Raise(entityFound);
        if (destoryOnFound)
            Destroy(this);
    }

    void OnCreate() override { Find(); }
    void OnEnable() override { Find(); }
    // A last try, for an object that was put under its prop only after it was created.
    void OnStart() override { Find(); }
    void OnDisable() override { entityFound = nullptr; }

private:
    Ref<GameEntity> entityFound;

    DESCRIBE(FindGameEntity, Component,
        (findMethod, targetTransform, includeInactive, destoryOnFound, onEntityFound), (Find))
};
DESCRIBE_ENUM(FindGameEntity::FindMethod, FindInParent, FindInChildren)

}
