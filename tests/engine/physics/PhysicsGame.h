#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "tests/support/TestGame.h"

/// A headless game in which every frame is one physics step.
class PhysicsGame : public TestGame
{
public:
    explicit PhysicsGame(const std::string& objects = "") : TestGame(objects, EqualSteps())
    {
        Frames(); // The first one is shorter than a step.
    }

    /// A body with a box, by default of one metre and one kilogram, that nothing pulls.
    static engine::Rigidbody* Box(
        const char* name, engine::Vec3 position, engine::Vec3 size = engine::Vec3::One, float mass = 1)
    {
        engine::SceneObject* object = engine::SceneObject::Make(name);
        object->transform->Position(position);
        object->Add<engine::BoxCollider>()->Size(size);
        auto* body = object->Add<engine::Rigidbody>();
        body->Mass(mass);
        body->UseGravity(false);
        return body;
    }
    /// A piece of the level.
    static engine::BoxCollider* Wall(engine::Vec3 position, engine::Vec3 size)
    {
        engine::SceneObject* object = engine::SceneObject::Make("wall");
        object->transform->Position(position);
        auto* box = object->Add<engine::BoxCollider>();
        box->Size(size);
        return box;
    }

private:
    static engine::StartUp EqualSteps()
    {
        engine::StartUp start = engine::StartUp::Headless();
        start.frameDelta = 0.02;
        return start;
    }
};
