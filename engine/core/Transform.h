#pragma once
#include "engine/core/Component.h"
#include "engine/maths/Affine.h"

namespace engine {

/// Where an object is, how it is turned and how large it is, relative to its parent.
/// X is right, Y up, Z forward; Euler angles are degrees and read back in 0..360.
class Transform : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Vec3 LocalPosition() const
    {
        if (isRect)
            ToWorld();
        return localPosition;
    }
    void LocalPosition(Vec3 value);
    Quat LocalRotation() const { return localRotation; }
    void LocalRotation(Quat value);
    Vec3 LocalEulers() const { return localRotation.Eulers(); }
    void LocalEulers(Vec3 degrees) { LocalRotation(Quat::Euler(degrees)); }
    Vec3 LocalScale() const { return localScale; }
    void LocalScale(Vec3 value);

    Vec3 Position() const { return ToWorld().origin; }
    void Position(Vec3 value);
    Quat Rotation() const;
    void Rotation(Quat value);
    Vec3 Eulers() const { return Rotation().Eulers(); }
    void Eulers(Vec3 degrees) { Rotation(Quat::Euler(degrees)); }
    void PositionAndRotation(Vec3 position, Quat rotation);
    void LocalPositionAndRotation(Vec3 position, Quat rotation);
    Vec3 WorldScale() const;

    Vec3 Right() const { return Rotation() * Vec3::Right; }
    Vec3 Up() const { return Rotation() * Vec3::Up; }
    Vec3 Forward() const { return Rotation() * Vec3::Forward; }
    void Forward(Vec3 direction) { Rotation(Quat::Look(direction)); }

    /// A point: position, rotation and scale count.
    Vec3 PointToWorld(Vec3 point) const { return ToWorld().Point(point); }
    Vec3 PointToLocal(Vec3 point) const { return ToLocal().Point(point); }
    /// A way with a length: rotation and scale count.
    Vec3 VectorToWorld(Vec3 vector) const { return ToWorld().Vector(vector); }
    Vec3 VectorToLocal(Vec3 vector) const { return ToLocal().Vector(vector); }
    /// A direction: only rotation counts.
    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
    Vec3 DirectionToLocal(Vec3 direction) const { return Rotation().Inverse() * direction; }

    const Affine& ToWorld() const;
    /// Along an axis where the world has no size this gives 0.
    Affine ToLocal() const { return ToWorld().Inverse(); }

    /// Turns by Euler angles in its own space.
    void Rotate(Vec3 degrees) { LocalRotation(localRotation * Quat::Euler(degrees)); }
    /// Turns about one of its own axes.
    void Rotate(Vec3 axis, float degrees) { LocalRotation(localRotation * Quat::AngleAxis(degrees, axis)); }
    /// Turns about a line in the world.
    void RotateAround(Vec3 point, Vec3 axis, float degrees);
    void LookAt(Vec3 point, Vec3 up = Vec3::Up);

    Transform* Parent() const;

    /// Physics asks to be told of every move of this transform or an ancestor, in the list below.
    void Watch(bool value) { isWatched = value; }
    static std::vector<Transform*>& Moved() { return moved; }
    /// Takes the transform out of the list of moved ones, as its move is known.
    void RemoveFromMoved();
    /// Whether its world pose may have changed since the last call; for the user interface, which looks at
    /// all it shows each frame.
    bool TakeChange()
    {
        ToWorld();
        return std::exchange(hasChanged, false);
    }

protected:
    Transform() = default;
    ~Transform() override;
    /// The world pose of it and of all below is out of date.
    void Changed();

    mutable Vec3 localPosition; ///< Of a rectangle: where its anchors and its parent's size put it.
    Quat localRotation;
    Vec3 localScale{1, 1, 1};

private:
    friend class RectTransform;
    friend class SceneObject;
    friend class TreeCopy;
    bool isRect = false;
    void Update() const;

    mutable Affine world;
    mutable Quat worldRotation;
    mutable bool isStale = true;
    bool hasChanged = true;
    bool isWatched = false;
    bool isInMoved = false;
    static inline std::vector<Transform*> moved;

    DESCRIBE(Transform, Component, (),
        ((void(Vec3))LocalPosition, (void(Quat))LocalRotation, (void(Vec3))LocalEulers,
            (void(Vec3))LocalScale, (void(Vec3))Position, (void(Quat))Rotation, (void(Vec3))Eulers,
            (void(Vec3))Forward, (Vec3() const)WorldScale, (Vec3() const)Right, (Vec3() const)Up,
            (void(Vec3))Rotate))
};

}
