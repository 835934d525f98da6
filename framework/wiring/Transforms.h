// What code often does with transforms and rectangles. Any handle or pointer will do.
#pragma once
#include "engine/core/RectTransform.h"
#include "framework/Framework.h"

namespace framework {

using TransformRef = const Ref<Transform>&;

inline Vec3 With(Vec3 vector, int axis, float value)
{
    vector[axis] = value;
    return vector;
}

inline void SetPositionX(TransformRef t, float value) { t->Position(With(t->Position(), 0, value)); }
inline void SetPositionY(TransformRef t, float value) { t->Position(With(t->Position(), 1, value)); }
inline void SetPositionZ(TransformRef t, float value) { t->Position(With(t->Position(), 2, value)); }
inline void SetLocalPositionX(TransformRef t, float value)
{
    t->LocalPosition(With(t->LocalPosition(), 0, value));
}
inline void SetLocalPositionY(TransformRef t, float value)
{
    t->LocalPosition(With(t->LocalPosition(), 1, value));
}
inline void SetLocalPositionZ(TransformRef t, float value)
{
    t->LocalPosition(With(t->LocalPosition(), 2, value));
}
inline void SetLocalEulerAngleX(TransformRef t, float degrees)
{
    t->LocalEulers(With(t->LocalEulers(), 0, degrees));
}
inline void SetLocalEulerAngleY(TransformRef t, float degrees)
{
    t->LocalEulers(With(t->LocalEulers(), 1, degrees));
}
inline void SetLocalEulerAngleZ(TransformRef t, float degrees)
{
    t->LocalEulers(With(t->LocalEulers(), 2, degrees));
}
inline void SetLocalScaleX(TransformRef t, float value) { t->LocalScale(With(t->LocalScale(), 0, value)); }
inline void SetLocalScaleY(TransformRef t, float value) { t->LocalScale(With(t->LocalScale(), 1, value)); }
inline void SetLocalScaleZ(TransformRef t, float value) { t->LocalScale(With(t->LocalScale(), 2, value)); }
inline void SetUniformLocalScale(TransformRef t, float value) { t->LocalScale({value, value, value}); }

/// Goes where the target is, if there is one.
inline void CopyPositionRotation(TransformRef t, const Transform* target)
{
    if (target)
        t->PositionAndRotation(target->Position(), target->Rotation());
}

/// The nearest ancestor of that name, or none.
Transform* FindParent(TransformRef t, std::string_view name);
/// The transform itself or the first below it of that name, depth first; or none.
Transform* FindChildDeep(TransformRef t, std::string_view name);
/// All below the transform of that name, without itself.
std::vector<Transform*> FindChildrenDeep(TransformRef t, std::string_view name);
/// Follows the names, each somewhere below the one before. None as soon as one is missing.
Transform* FindChildByPath(Transform* start, std::span<const std::string> names);

inline float SqrDistanceTo(TransformRef t, Vec3 point) { return (t->Position() - point).LengthSquared(); }
inline float SqrDistanceTo(TransformRef t, const Ref<Component>& other)
{
    return SqrDistanceTo(t, other->transform->Position());
}
inline float SqrDistanceTo(TransformRef t, const Ref<SceneObject>& other)
{
    return SqrDistanceTo(t, other->transform->Position());
}
/// To a point, an object or a component.
template<class Other>
float DistanceTo(TransformRef t, const Other& other)
{
    return std::sqrt(SqrDistanceTo(t, other));
}

/// What the local rotation must be for this rotation in the world.
inline Quat WorldToLocalRotationInParent(TransformRef t, Quat rotation)
{
    const Transform* parent = t->Parent();
    return parent ? parent->Rotation().Inverse() * rotation : rotation;
}

/// "House/Hall/Door"
std::string HierarchyName(TransformRef t);

// Insets from the anchors, for rectangles of the user interface; none is left alone.
void SetLeft(RectTransform* rect, float value);
void SetBottom(RectTransform* rect, float value);
void SetRight(RectTransform* rect, float value);
void SetTop(RectTransform* rect, float value);

/// Only for what is known to have a rectangle, such as a component that requires one.
inline RectTransform& RectOf(const Component& component)
{
    return static_cast<RectTransform&>(*component.transform);
}

}
