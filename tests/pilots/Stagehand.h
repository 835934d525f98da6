/*
 * Moves and turns props through both transform and rigidbody, so that physics and scene agree.
 */
#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/entities/GameEntity.h"

/// Puts props where a player would bring them.
struct Stagehand
{
    // The prop must have a rigidbody.
    static engine::Rigidbody& Body(game::GameEntity* prop) { return *prop->GetBelow<engine::Rigidbody>(); }
    /// It is at rest there.
    static void Move(game::GameEntity* prop, engine::Vec3 middle)
    {
        // Shifts by the bounds' centre, since the pivot may lie elsewhere.
        prop->transform->Position(prop->transform->Position() + middle - prop->GetBoundsSafely().center);
        // Leftover speed would carry parts away.
        for (engine::Rigidbody* body : prop->GetAllBelow<engine::Rigidbody>()) {
            body->Position(body->transform->Position());
            body->Velocity({});
            body->AngularVelocity({});
        }
    }
    static void Turn(game::GameEntity* prop, engine::Quat rotation)
    {
        prop->transform->Rotation(rotation);
        Body(prop).Rotation(rotation);
    }
};
