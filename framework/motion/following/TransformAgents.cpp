// Lets scenes set and read single values of transforms and of the constraints on them.
#include "engine/core/Constraint.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/TransformOf.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Sets single values of a transform, and its place among its siblings.
class TransformAgent : public AgentBehaviour<Transform>
{
public:
    void SetLocalPositionX(float value) { framework::SetLocalPositionX(Actor(), value); }
    void SetLocalPositionY(float value) { framework::SetLocalPositionY(Actor(), value); }
    void SetLocalPositionZ(float value) { framework::SetLocalPositionZ(Actor(), value); }
    void SetLocalEulerAngleX(float value) { framework::SetLocalEulerAngleX(Actor(), value); }
    void SetLocalEulerAngleY(float value) { framework::SetLocalEulerAngleY(Actor(), value); }
    void SetLocalEulerAngleZ(float value) { framework::SetLocalEulerAngleZ(Actor(), value); }
    void SetLocalScaleX(float value) { framework::SetLocalScaleX(Actor(), value); }
    void SetLocalScaleY(float value) { framework::SetLocalScaleY(Actor(), value); }
    void SetLocalScaleZ(float value) { framework::SetLocalScaleZ(Actor(), value); }
    void SetUniformLocalScale(float value) { framework::SetUniformLocalScale(Actor(), value); }

    void SetSiblingIndexBefore(Transform* refTransform) { MoveBeside(refTransform, 0); }
    void SetSiblingIndexAfter(Transform* refTransform) { MoveBeside(refTransform, 1); }
    /// Gives away all its own children.
    void ChildrenSetParent(Transform* parent)
    {
        if (parent && parent->object->IsBelow(object)) {
            Log::Warning(this, "{0} is below {1} and can't take its children", parent, transform);
            return;
        }
        for (SceneObject* child : object->Children())
            child->SetParent(parent);
    }

protected:
    Held<Transform> DefaultActor() const override { return transform; }

private:
    void MoveBeside(const Transform* other, int placesAfter)
    {
        const Ref<Transform> moved = Actor();
        if (!other) {
            Log::Warning(this, "refTransform is null!");
        } else if (other->Parent() != moved->Parent()) {
            Log::Warning(this, "{0} and {1} don't have same parent. Cannot {2}", moved, other,
                "SetSiblingIndexBeforeOrAfter");
        } else {
            const int place = other->object->SiblingIndex() + placesAfter;
            // The others close up behind one that leaves its place before them.
            moved->object->SiblingIndex(moved->object->SiblingIndex() < place ? place - 1 : place);
        }
    }

    DESCRIBE(TransformAgent, AgentBehaviour<Transform>, (),
        (SetLocalPositionX, SetLocalPositionY, SetLocalPositionZ, SetLocalEulerAngleX, SetLocalEulerAngleY,
            SetLocalEulerAngleZ, SetLocalScaleX, SetLocalScaleY, SetLocalScaleZ, SetUniformLocalScale,
            SetSiblingIndexBefore, SetSiblingIndexAfter, ChildrenSetParent))
};

/// Toolbox: Finds something by name below an object that bears a tag, such as the player's head.
class TransformFinder : public Component
{
public:
    enum class RootFindMethods
    {
        Tag = 0,
        Root = 1, ///< The topmost object above this one.
        Specify = 2
    };
    RootFindMethods rootFindMethod = RootFindMethods::Tag;
    std::string rootTag = "Player";
    Ref<Transform> rootTransform;
    std::vector<std::string> childPath{"head"};
    TransformEvent onFind;

    Transform* RootTransform() const { return rootTransform; }
    void RootTransform(Transform* value)
    {
        rootFindMethod = RootFindMethods::Specify;
        if (value == rootTransform)
            return;
        rootTransform = value;
        Find();
    }
    void RootTransformObject(EngineObject* value)
    {
        if (Transform* root = TransformOf(value))
            RootTransform(root);
    }
    void Find()
    {
        if (Transform* found = FindChildByPath(Root(), childPath))
            onFind.Raise(found);
    }

    void OnEnable() override { Find(); }

private:
    Transform* Root()
    {
        if (rootFindMethod == RootFindMethods::Root)
            return object->Root()->transform;
        if (rootFindMethod == RootFindMethods::Tag) {
            const SceneObject* tagged = rootTag.empty() ? nullptr : Scenes::FirstWithTag(rootTag);
            rootTransform = tagged ? tagged->transform : nullptr;
        }
        return rootTransform;
    }

    DESCRIBE(TransformFinder, Component, (rootFindMethod, rootTag, rootTransform, childPath, onFind),
        ((void(Transform*))RootTransform, RootTransformObject, Find))
};
DESCRIBE_ENUM(TransformFinder::RootFindMethods, Tag, Root, Specify)

/// One value of a transform.
class TransformNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class ValueTypes
    {
        LocalPositionX = 0,
        LocalPositionY = 1,
        LocalPositionZ = 2,
        LocalScaleX = 3,
        LocalScaleY = 4,
        LocalScaleZ = 5,
        SiblingIndex = 20,
        ChildCount = 21
    };
    Ref<Transform> targetTransform; ///< Its own if there is none.
    ValueTypes valueType = ValueTypes::LocalPositionY;

    Transform* TargetTransform() const { return targetTransform ? targetTransform.Get() : transform; }
    void TargetTransform(Transform* value) { targetTransform = value; }
    SceneObject* TargetObject() const { return TargetTransform()->object; }
    void TargetObject(SceneObject* value) { targetTransform = value ? value->transform : nullptr; }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override
    {
        if (valueType != ValueTypes::SiblingIndex)
            return Unlimited;
        const SceneObject* parent = TargetObject()->Parent();
        return parent ? static_cast<float>(parent->ChildCount() - 1) : 0;
    }
    float MinValueAsFloat() const override { return valueType < ValueTypes::SiblingIndex ? -Unlimited : 0; }

protected:
    float SyncValue() const override
    {
        const Transform& target = *TargetTransform();
        const int number = static_cast<int>(valueType);
        if (valueType == ValueTypes::SiblingIndex)
            return static_cast<float>(target.object->SiblingIndex());
        if (valueType == ValueTypes::ChildCount)
            return static_cast<float>(target.object->ChildCount());
        return number < 3 ? target.LocalPosition()[number] : target.LocalScale()[number - 3];
    }

    DESCRIBE(TransformNumberSync, NumberBehaviourSyncBase, (targetTransform, valueType),
        ((void(Transform*))TargetTransform, (void(SceneObject*))TargetObject))
};
DESCRIBE_ENUM(TransformNumberSync::ValueTypes, LocalPositionX, LocalPositionY, LocalPositionZ, LocalScaleX,
    LocalScaleY, LocalScaleZ, SiblingIndex, ChildCount)

/// Toolbox: Lets scenes change what a constraint follows, and how much. Sources that it hasn't are left out.
class ConstraintPropertyExposure : public Component
{
public:
    Ref<Constraint> constraintBehaviour;

    void SetWeight(float weight)
    {
        if (constraintBehaviour)
            constraintBehaviour->Weight(weight);
    }
    void SetSourceWeight(int sourceIndex, float weight)
    {
        if (ConstraintSource* source = Source(sourceIndex))
            source->weight = weight;
    }
    void SetSource0Weight(float weight) { SetSourceWeight(0, weight); }
    void SetSource1Weight(float weight) { SetSourceWeight(1, weight); }
    void SetSource2Weight(float weight) { SetSourceWeight(2, weight); }
    void MaxSourceWeight(float sourceIndex) { SetSourceWeight(TruncateToInt(sourceIndex), 1); }
    void ClearSourceWeight(float sourceIndex) { SetSourceWeight(TruncateToInt(sourceIndex), 0); }
    void MaxSourceWeightAndClearOthers(float sourceIndex)
    {
        const ConstraintSource* chosen = Source(TruncateToInt(sourceIndex));
        if (!chosen)
            return;
        for (ConstraintSource& source : constraintBehaviour->sources)
            source.weight = &source == chosen;
    }
    /// A transform, its object or a component beside it; anything else is none.
    void SetSourceTransform(int sourceIndex, EngineObject* thing)
    {
        if (ConstraintSource* source = Source(sourceIndex))
            source->transform = TransformOf(thing);
    }
    void SetSource0Transform(EngineObject* thing) { SetSourceTransform(0, thing); }
    void SetSource1Transform(EngineObject* thing) { SetSourceTransform(1, thing); }
    void SetSource2Transform(EngineObject* thing) { SetSourceTransform(2, thing); }
    void SetPositionOffset(Vec3 offset)
    {
        if (PositionConstraint* constraint = Position())
            constraint->translationOffset = offset;
    }
    void SetPositionOffsetX(float value) { SetPositionOffset(0, value); }
    void SetPositionOffsetY(float value) { SetPositionOffset(1, value); }
    void SetPositionOffsetZ(float value) { SetPositionOffset(2, value); }

    void OnAuthored() override
    {
        if (!constraintBehaviour)
            constraintBehaviour = Get<Constraint>();
    }

private:
    ConstraintSource* Source(int index) const
    {
        if (!constraintBehaviour || index < 0 ||
            index >= static_cast<int>(constraintBehaviour->sources.size()))
            return nullptr;
        return &constraintBehaviour->sources[index];
    }
    PositionConstraint* Position() const
    {
        return constraintBehaviour ? constraintBehaviour->As<PositionConstraint>() : nullptr;
    }
    void SetPositionOffset(int axis, float value)
    {
        if (PositionConstraint* constraint = Position())
            constraint->translationOffset[axis] = value;
    }

    DESCRIBE(ConstraintPropertyExposure, Component, (constraintBehaviour),
        (SetWeight, SetSource0Weight, SetSource1Weight, SetSource2Weight, MaxSourceWeight, ClearSourceWeight,
            MaxSourceWeightAndClearOthers, SetSource0Transform, SetSource1Transform, SetSource2Transform,
            SetPositionOffsetX, SetPositionOffsetY, SetPositionOffsetZ, (void(Vec3))SetPositionOffset))
};

}
