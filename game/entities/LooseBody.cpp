#include "engine/data/ProjectSettings.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/Game.h"

namespace game {

/// Keeps the colliders of the body beside it on the layer of what crawlers shove while it is free and light,
/// and on that of the ground while it is fixed or too heavy.
class LooseBody : public Component
{
public:
    using Requires = Classes<Rigidbody>;

    float maxMass = 20; ///< Of a toy, at the size that it has now.

    void OnEnable() override { body = Get<Rigidbody>(); }
    void OnPhysicsStep() override
    {
        if (!body)
            return;
        const State now{!body->Kinematic() && body->Mass() <= maxMass, body->Colliders().size()};
        if (std::exchange(shown, now) != now)
            MoveColliders(now.isLoose);
    }

private:
    struct State
    {
        bool isLoose = false;
        size_t colliderCount = 0;

        bool operator==(const State&) const = default;
    };

    void MoveColliders(bool isLoose) const
    {
        constexpr int ground = 0;
        const int loose = ProjectSettings::Current().Layer("Loose");
        const auto [from, to] = isLoose ? std::pair(ground, loose) : std::pair(loose, ground);
        for (const Collider* collider : std::vector(body->Colliders()))
            if (!collider->IsTrigger() && collider->object->Layer() == from)
                collider->object->Layer(to);
    }

    Ref<Rigidbody> body;
    State shown;

    DESCRIBE(LooseBody, Component, (maxMass))
};

}
