#pragma once
#include "engine/physics/shapes/Shape.h"
#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionShapes/btCollisionShape.h>

namespace engine {

class Collider;
struct Body;

/// A solid collider's proxy in the library's broad phase.
struct Solid
{
    /// The contact margin: all solids are that much larger in there, so that contacts are found a little
    /// before they touch.
    static constexpr float margin = 0.002f;

    Solid(Collider& collider, Body* body, const Shape& shape);
    ~Solid();

    /// Puts it into the pose in which contacts are looked for next.
    void Place(Vec3 position, Quat rotation);

    Shape shape;        ///< In that pose.
    Collider* collider; ///< None once that has gone.
    Body* body;
    btCollisionObject object;
    std::unique_ptr<btCollisionShape> form;
    int layer;
    float slack = 0;          ///< So much farther off contacts are looked for, as it may end up elsewhere.
    bool isDisturbed = false; ///< Was moved or changed by code: what rests on it wakes up.
    bool isRenewed = false;   ///< Its collision filter has changed.

    static Solid& Of(const btCollisionObject& object)
    {
        return *static_cast<Solid*>(object.getUserPointer());
    }
};

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quat q) { return {q.x, q.y, q.z, q.w}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

}
