#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// Strips props of their behaviour, joints, colliders or bodies, or takes them away with a puff.
class GameEntityClearModifier : public Component
{
public:
    Ref<SceneObject> clearFXTemplate;
    bool isExcludeHashtagContainer = false; ///< Their hashtags go on working.

    /// Leaves the prop itself, what draws it, and its physics. A transform stands for the first prop on or
    /// below it.
    void ClearTargetScripts(GameEntity* target);
    void ClearTargetScripts(Transform* target);
    void ClearTargetJoints(GameEntity* target);
    void ClearTargetJoints(Transform* target);

    // Of all active objects on and below a transform.
    void ClearTargetColliders(Transform* target);
    void ClearTargetRigidbodys(Transform* target);
    void RefreshTargetPhysicsInfo(Transform* target);

    void ClearTargetObject(GameEntity* target);
    void ClearEntitiesOnRoot(Transform* root);
    void ClearTargetChilds(Transform* targetRoot) { ClearEntitiesOnRoot(targetRoot); }
    void BuildClearEffectOnPosition(Vec3 position);
    void DeepClearTransformTag(Transform* targetTransform);

private:
    bool Keeps(const Component& component, const GameEntity& entity) const;

    DESCRIBE(GameEntityClearModifier, Component, (clearFXTemplate, isExcludeHashtagContainer),
        ((void(GameEntity*))ClearTargetScripts, (void(Transform*))ClearTargetScripts,
            (void(GameEntity*))ClearTargetJoints, (void(Transform*))ClearTargetJoints, ClearTargetColliders,
            ClearTargetRigidbodys, RefreshTargetPhysicsInfo, ClearTargetObject, ClearEntitiesOnRoot,
            ClearTargetChilds, BuildClearEffectOnPosition, DeepClearTransformTag))
};

}
