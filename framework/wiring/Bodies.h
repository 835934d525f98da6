// What code often does with rigid bodies.
#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Transforms.h"

namespace framework {

inline void SetVelocityX(const Ref<Rigidbody>& body, float value)
{
    body->Velocity(With(body->Velocity(), 0, value));
}
inline void SetVelocityY(const Ref<Rigidbody>& body, float value)
{
    body->Velocity(With(body->Velocity(), 1, value));
}
inline void SetVelocityZ(const Ref<Rigidbody>& body, float value)
{
    body->Velocity(With(body->Velocity(), 2, value));
}

/// Stops a body where it is. None, and one that is moved by code, are left alone.
inline void ClearVelocities(Rigidbody* body)
{
    if (!body || body->Kinematic())
        return;
    body->Velocity({});
    body->AngularVelocity({});
}

/// Puts a body elsewhere, at rest.
inline void TeleportPositionAndRotation(Rigidbody* body, Vec3 position, Quat rotation)
{
    if (!body)
        return;
    body->Position(position);
    body->Rotation(rotation);
    ClearVelocities(body);
    body->transform->PositionAndRotation(position, rotation);
}

}
