/*
 * Computes world poses from local ones only when somebody reads them. Setters mark the transform
 * and everything below it stale through Changed, and ToWorld or Rotation then call Update, which
 * asks the parent first and so works up to the nearest one that is fresh. World setters convert to
 * the parent's space and end in the local ones, where values that are not finite are refused.
 * Watched transforms also enter the shared list of moved ones.
 */
#include "engine/core/RectTransform.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

// One NaN or infinity makes the whole sum not finite, so a single test covers all four.
bool IsFinite(Quat q) { return std::isfinite(q.x + q.y + q.z + q.w); }

}

Transform::~Transform() { RemoveFromMoved(); }

Transform* Transform::Parent() const { return object->Parent() ? object->Parent()->transform : nullptr; }

void Transform::RemoveFromMoved()
{
    if (!std::exchange(isInMoved, false))
        return;
    if (moved.back() == this) // Who goes through all of them begins at the end.
        moved.pop_back();
    else
        moved.erase(std::find(moved.begin(), moved.end(), this));
}

// What is stale has only stale things below it, so a subtree is walked once until somebody reads it.
void Transform::Changed()
{
    if (isStale)
        return;
    isStale = hasChanged = true;
    if (isWatched && !isInMoved) {
        isInMoved = true;
        moved.push_back(this);
    }
    for (SceneObject* child : object->children)
        child->transform->Changed();
}

void Transform::Update() const
{
    // Comes first, as it sets the localPosition used below.
    if (isRect)
        static_cast<const RectTransform*>(this)->PlaceByAnchors();
    const Affine local = Affine::From(localPosition, localRotation, localScale);
    if (const Transform* parent = Parent()) {
        // ToWorld must come before worldRotation is read, as it brings both up to date in the
        // parent.
        world = parent->ToWorld() * local;
        worldRotation = (parent->worldRotation * localRotation).Normalized();
    } else {
        world = local;
        worldRotation = localRotation;
    }
    isStale = false;
}

const Affine& Transform::ToWorld() const
{
    if (isStale)
        Update();
    return world;
}

Quat Transform::Rotation() const
{
    if (isStale)
        Update();
    return worldRotation;
}

void Transform::LocalPosition(Vec3 value) { LocalPositionAndRotation(value, localRotation); }
// Asks the getter, as the stored position of a rectangle may be out of date.
void Transform::LocalRotation(Quat value) { LocalPositionAndRotation(LocalPosition(), value); }

void Transform::LocalPositionAndRotation(Vec3 position, Quat rotation)
{
    if (!engine::IsFinite(position) || !IsFinite(rotation)) {
        Log::Warning(this, "a pose that is not finite was refused");
        return;
    }
    Changed();
    if (isRect)
        static_cast<RectTransform*>(this)->AnchorTo(position);
    localPosition = position;
    localRotation = rotation.Normalized();
}

void Transform::LocalScale(Vec3 value)
{
    if (!engine::IsFinite(value)) {
        Log::Warning(this, "a scale that is not finite was refused");
        return;
    }
    Changed();
    localScale = value;
}

void Transform::Position(Vec3 value)
{
    const Transform* parent = Parent();
    LocalPosition(parent ? parent->PointToLocal(value) : value);
}

void Transform::Rotation(Quat value)
{
    const Transform* parent = Parent();
    // Takes the parent's turn off: with the parent at 90 degrees about Y, a wanted 120 about Y is
    // stored as 30.
    LocalRotation(parent ? parent->Rotation().Inverse() * value : value);
}

void Transform::PositionAndRotation(Vec3 position, Quat rotation)
{
    const Transform* parent = Parent();
    if (parent)
        LocalPositionAndRotation(parent->PointToLocal(position), parent->Rotation().Inverse() * rotation);
    else
        LocalPositionAndRotation(position, rotation);
}

Vec3 Transform::WorldScale() const
{
    // Turned back, each world axis has its size in its own component with the sign kept, so a
    // scale of -2 reads as -2 and not as 2.
    const Quat back = Rotation().Inverse();
    return {(back * world.x).x, (back * world.y).y, (back * world.z).z};
}

void Transform::RotateAround(Vec3 point, Vec3 axis, float degrees)
{
    const Quat turn = Quat::AngleAxis(degrees, axis);
    // The offset from the point is turned along with the object: 180 degrees about Y around the
    // origin takes (1, 0, 0) to (-1, 0, 0).
    PositionAndRotation(point + turn * (Position() - point), turn * Rotation());
}

void Transform::LookAt(Vec3 point, Vec3 up) { Rotation(Quat::Look(point - Position(), up)); }

}
