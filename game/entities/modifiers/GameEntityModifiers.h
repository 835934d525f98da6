// Changes that a staged scene makes to ordinary props, and never undoes. Given a transform they take the
// first prop on or below it, unless they say otherwise.
#pragma once
#include "game/entities/GameEntity.h"

namespace game {

class Hashtag;

/// Makes the bodies of props heavier, slower, weightless or immovable, or merges them.
class GameEntityRigidbodyModifier : public Component
{
public:
    bool isModifyGravity = false;
    bool useGravity = true;
    bool isModifyKinematic = true;
    bool isKinematic = false;
    // Each of the next three is either set or multiplied, anew at each call.
    bool isSpecficMass = false;
    float specficMass = 100;
    float massMultiplier = 1;
    bool isSpecficDrag = false;
    float specficDrag = 20;
    float dragMultiplier = 1;
    bool isSpecficAngularDrag = false;
    float specficAngularDrag = 1;
    float angularDragMultiplier = 1;

    bool UseGravity() const { return useGravity; }
    void UseGravity(bool value) { useGravity = value; }
    bool IsKinematic() const { return isKinematic; }
    void IsKinematic(bool value) { isKinematic = value; }

    void ModifyRigidBasicParameter(GameEntity* target);
    /// All props on and below it.
    void ModifyRigidBasicParameter(Transform* root);
    /// Leaves one body, on the prop's root.
    void ModifyAsSingleRigidBody(GameEntity* target);
    void ModifyAsSingleRigidBody(Transform* target);
    void ModifyTargetGravityByParam(GameEntity* target, bool value);
    void ModifyTargetKinematicByParam(GameEntity* target, bool value);
    void ModifyTargetDragByParam(GameEntity* target, float value);

    DESCRIBE(GameEntityRigidbodyModifier, Component,
        (isModifyGravity, useGravity, isModifyKinematic, isKinematic, isSpecficMass, specficMass,
            massMultiplier, isSpecficDrag, specficDrag, dragMultiplier, isSpecficAngularDrag,
            specficAngularDrag, angularDragMultiplier),
        ((void(bool))UseGravity, (void(bool))IsKinematic, (void(GameEntity*))ModifyRigidBasicParameter,
            (void(Transform*))ModifyRigidBasicParameter, (void(GameEntity*))ModifyAsSingleRigidBody,
            (void(Transform*))ModifyAsSingleRigidBody))
};

/// Toolbox: Locks the bodies of props along and about axes, on top of the locks that they have.
class GameEntityRigidbodyConstraintModifier : public Component
{
public:
    bool isFreezePositionX = false, isFreezePositionY = false, isFreezePositionZ = false;
    bool isFreezeRotationX = false, isFreezeRotationY = false, isFreezeRotationZ = false;

    void FreezeTargetConstraintPosition(GameEntity* target);
    void FreezeTargetConstraintRotaiton(GameEntity* target);

    DESCRIBE(GameEntityRigidbodyConstraintModifier, Component,
        (isFreezePositionX, isFreezePositionY, isFreezePositionZ, isFreezeRotationX, isFreezeRotationY,
            isFreezeRotationZ),
        (FreezeTargetConstraintPosition, FreezeTargetConstraintRotaiton))
};

/// Toolbox: Gives all colliders of props another physics material, or none.
class GameEntityColliderModifer : public Component
{
public:
    Ref<PhysicsMaterial> material;

    void ModifyPhysicMaterial(GameEntity* target);

    DESCRIBE(GameEntityColliderModifer, Component, (material), (ModifyPhysicMaterial))
};

/// Sizes props by how large they look, within limits.
class GameEntityScaleModifier : public Component
{
public:
    enum class MeshScaleRatioMethodTypes
    {
        ByBoundsVolume = 0,
        ByBoundsExtents = 1, ///< Half the diagonal.
        ByUnitSize = 2,      ///< The edge of the cube of the same volume.
        BySpecficMultiplier = 3
    };
    /// How the last ratio came about, for whoever tunes the curves.
    struct ReadOuts
    {
        float currentBoundsVolume = 0, currentBoundsUnitSize = 0, currentBoundsExtents = 0;
        float ratioBeforeLimit = 0;
        Vec3 boundSize;
        float LimitRatioX = 0, LimitRatioY = 0, LimitRatioZ = 0; ///< Each as it was when it last limited.
        float resultRatio = 1;

        DESCRIBE(ReadOuts, void,
            (currentBoundsVolume, currentBoundsUnitSize, currentBoundsExtents, ratioBeforeLimit, boundSize,
                LimitRatioX, LimitRatioY, LimitRatioZ, resultRatio))
    };

    MeshScaleRatioMethodTypes meshScaleRatioMethodType = MeshScaleRatioMethodTypes::ByBoundsVolume;
    Curve scaleRatioByBoundsVolume, scaleRatioByBoundsExtent, scaleRatioByUnitSize;
    float scaleMultiplier = 1;
    /// The ratio becomes the prop's scale, mass and all, in place of stretching it.
    bool setByEntityFunction = false;
    bool isLimitScaleByBoundSizeInAxis = false;
    Vec3 boundSizeLimitByAxis{999, 999, 999};
    bool isLimitScaleByMaxUnitSize = false;
    float maxUnitSize = 0;

    float CheckScaleRatio(const Bounds& bounds);
    const ReadOuts& Last() const { return last; }
    void ModifyTarget(GameEntity* target);
    void ModifyTarget(Transform* target);

    void OnDrawGuides(bool isPicked) override;

private:
    float WantedRatio() const;

    ReadOuts last;

    DESCRIBE(GameEntityScaleModifier, Component,
        (meshScaleRatioMethodType, scaleRatioByBoundsVolume, scaleRatioByBoundsExtent, scaleRatioByUnitSize,
            scaleMultiplier, setByEntityFunction, isLimitScaleByBoundSizeInAxis, boundSizeLimitByAxis,
            isLimitScaleByMaxUnitSize, maxUnitSize),
        ((void(GameEntity*))ModifyTarget, (void(Transform*))ModifyTarget, Last))
};
DESCRIBE_ENUM(GameEntityScaleModifier::MeshScaleRatioMethodTypes, ByBoundsVolume, ByBoundsExtents, ByUnitSize,
    BySpecficMultiplier)

/// Hangs copies of templates on props.
class GameEntitySetAddonModifier : public Component
{
public:
    std::vector<Ref<SceneObject>> addons;
    bool autoGetTargetsFromChildOnStart = false;
    std::vector<Ref<GameEntity>> targets;
    bool isSetAsChildOfFirstRigidbody = false;
    bool isSetToBoundsCenter = false;
    float delay = 0;

    void SetAddonsToTargets();
    /// All props below the modifier.
    void SetAddonsToChilds();
    void SetAddonsToEntity(GameEntity* target);
    /// That very transform, whether it is a prop's or not.
    void SetAddonsToTransform(Transform* target);

    void OnStart() override;

private:
    Routine AddLater(Ref<Transform> target);

    DESCRIBE(GameEntitySetAddonModifier, Component,
        (addons, autoGetTargetsFromChildOnStart, targets, isSetAsChildOfFirstRigidbody, isSetToBoundsCenter,
            delay),
        (SetAddonsToTargets, SetAddonsToChilds, SetAddonsToEntity, SetAddonsToTransform))
};

/// Changes how often props carry some hashtags.
class GameEntityHashtagModifier : public Component
{
public:
    std::vector<Ref<Hashtag>> hashtags;
    bool targetAmountMode = false; ///< The amounts are what they end with, rather than what they gain.
    std::vector<int> amounts;      ///< One for each hashtag.
    Ref<Transform> targetRoot;

    void ModifyTargetHashtag(GameEntity* target);
    void ModifyTargetHashtag(Transform* target);
    /// All props on and below it.
    void ModifyTargetsHashtagInChildren(Transform* root);
    void ModifyTargetFromTargetRoot();

    DESCRIBE(GameEntityHashtagModifier, Component, (hashtags, targetAmountMode, amounts, targetRoot),
        ((void(GameEntity*))ModifyTargetHashtag, (void(Transform*))ModifyTargetHashtag,
            ModifyTargetsHashtagInChildren, ModifyTargetFromTargetRoot))
};

}
