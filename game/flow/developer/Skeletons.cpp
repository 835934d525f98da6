// Aids for whoever rigs a figure.
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "framework/motion/bodies/RigidbodyMover.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Puts one skeleton into the pose of another of the same build.
class BonePoseCopy : public Component
{
public:
    Ref<Transform> from, to;
    // Rotation is always copied; these two add the rest. Leaving them off keeps the target's own
    // bone lengths and sizes.
    bool syncPositon = false, syncScale = false;

    void Copy()
    {
        if (!from || !to)
            return;
        // Bones are paired by their place in the two lists, not by name, so both trees need the
        // same structure. One extra bone in the middle shifts every pair after it.
        const std::vector<Transform*> sources = from->GetAllBelow<Transform>(),
                                      targets = to->GetAllBelow<Transform>();
        // Stops at the shorter list: with 20 and 18 bones the last two are left out.
        for (size_t i = 0; i < std::min(sources.size(), targets.size()); ++i) {
            // Local values carry the pose over without moving the figure to where the source
            // stands.
            targets[i]->LocalRotation(sources[i]->LocalRotation());
            if (syncPositon)
                targets[i]->LocalPosition(sources[i]->LocalPosition());
            if (syncScale)
                targets[i]->LocalScale(sources[i]->LocalScale());
        }
    }

    DESCRIBE(BonePoseCopy, Component, (from, to, syncPositon, syncScale), (Copy))
};

/// Toolbox: Puts all below it where the objects of another tree are, by their order or by their names.
class ChildTransformParameterSync : public Component
{
public:
    bool syncPosition = true, syncRotate = true, syncScale = true;
    Ref<Transform> targetRoot;
    bool syncByName = false;

    void SyncTransform()
    {
        if (!targetRoot)
            return;
        const std::vector<Transform*> myTransforms = GetAllBelow<Transform>(),
                                      targetTransforms = targetRoot->GetAllBelow<Transform>();
        for (size_t i = 0; i < targetTransforms.size(); ++i) {
            const Transform& target = *targetTransforms[i];
            // By name, the first own object of that name is taken, and a search without a match
            // gives the size of the list. By order, it is simply the same index.
            const size_t mine = syncByName
                ? std::ranges::find_if(
                      myTransforms, [&](Transform* own) { return own->Name() == target.Name(); }) -
                    myTransforms.begin()
                : i;
            // Catches both a name that wasn't found and a target tree with more objects: with 3
            // own and 5 targets, indices 3 and 4 are skipped.
            if (mine < myTransforms.size())
                CopyValues(target, *myTransforms[mine]);
        }
    }

private:
    void CopyValues(const Transform& from, Transform& to) const
    {
        // The position is taken in world space, so the object lands where its counterpart is,
        // while rotation and scale below are relative to the parent.
        if (syncPosition)
            to.Position(from.Position());
        if (syncRotate)
            to.LocalRotation(from.LocalRotation());
        if (syncScale)
            to.LocalScale(from.LocalScale());
    }

    DESCRIBE(ChildTransformParameterSync, Component,
        (syncPosition, syncRotate, syncScale, targetRoot, syncByName), (SyncTransform))
};

/// Toolbox: Lets a body ride along with a walking one.
class TestRigidbodyFollowWalker : public Component
{
public:
    Ref<Rigidbody> walkerRigidbody, targetRigidbody;
    std::vector<Ref<Collider>> walkerIgnoreCollisionColliders;

    void OnStart() override
    {
        // The listed colliders are made to ignore the walker's collider, so that the following
        // body and the walker needn't push each other away. Without a walker or a collider on it
        // this is skipped.
        if (Collider* walker = walkerRigidbody ? walkerRigidbody->Get<Collider>().Get() : nullptr)
            for (Collider* collider : walkerIgnoreCollisionColliders)
                if (collider)
                    Physics::IgnorePair(collider, walker);
        // The mover is added at run time, so the target needs none of its own; without a target it
        // stays empty and OnPhysicsStep does nothing.
        if (targetRigidbody)
            mover = targetRigidbody->object->Add<RigidbodyMover>();
    }
    void OnPhysicsStep() override
    {
        if (!mover || !walkerRigidbody)
            return;
        // Moves in the physics step and through the mover, rather than setting the transform, and
        // takes over the walker's exact position with no offset.
        mover->MovePosition(walkerRigidbody->Position());
        mover->MoveRotation(walkerRigidbody->Rotation());
    }

private:
    Ref<RigidbodyMover> mover;

    DESCRIBE(TestRigidbodyFollowWalker, Component,
        (walkerRigidbody, targetRigidbody, walkerIgnoreCollisionColliders))
};

/// Toolbox: Marks a bone for a modelling program. The game does nothing with it.
class DCCBoneGizmo : public Component
{
public:
    Ref<CharacterJoint> relatedJoint;
    Ref<DCCBoneGizmo> connectedBone;
    Ref<SceneObject> hintMesh;

    DESCRIBE(DCCBoneGizmo, Component, (relatedJoint, connectedBone, hintMesh))
};

/// Toolbox: Holds how those marks are made of a figure's joints. The game does nothing with it.
class CharacterDCCBonesHelper : public Component
{
public:
    std::vector<Ref<CharacterJoint>> joints;
    Ref<Transform> root, gizmoTemplate;
    std::string prefixName = "bone_";
    bool autoDetach = true, autoParent = true, autoConstraintJoint = false, autoClearHintMeshes = false;
    Ref<Transform> container;
    std::vector<Ref<DCCBoneGizmo>> gizmos;

    DESCRIBE(CharacterDCCBonesHelper, Component,
        (joints, root, gizmoTemplate, prefixName, autoDetach, autoParent, autoConstraintJoint,
            autoClearHintMeshes, container, gizmos))
};

}
