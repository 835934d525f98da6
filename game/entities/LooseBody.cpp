#include "engine/data/ProjectSettings.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"

namespace game {

/// Keeps the colliders of the body beside it on the layer of what crawlers shove while it is free and light,
/// and on that of the ground while it is fixed, too heavy or not to be shoved away. What a hand holds is on
/// neither, or he would climb his own luggage.
class LooseBody : public Component
{
public:
    using Requires = Classes<Rigidbody>;

    float maxMass = 15; ///< Of a toy, at the size that it has now.

    void OnEnable() override
    {
        body = Get<Rigidbody>();
        entity = GameEntity::GetFrom(this);
    }
    void OnPhysicsStep() override
    {
        if (!body)
            return;
        const State now{CurrentRole(), body->Colliders().size()};
        if (std::exchange(shown, now) != now)
            MoveColliders(now.role);
    }

private:
    enum class Role
    {
        Ground,
        Loose,
        Held
    };
    struct State
    {
        Role role = Role::Ground;
        size_t colliderCount = 0;

        bool operator==(const State&) const = default;
    };

    Role CurrentRole() const
    {
        if (body->Kinematic())
            return Role::Ground;
        if (entity && entity->PlayerInteractions().HasPicked())
            return Role::Held;
        return body->Mass() <= maxMass && body->MassScaleForLimbs() <= 1 ? Role::Loose : Role::Ground;
    }
    void MoveColliders(Role role) const
    {
        const std::array layers{
            0, ProjectSettings::Current().Layer("Loose"), ProjectSettings::Current().Layer("Held")};
        for (const Collider* collider : std::vector(body->Colliders()))
            if (!collider->IsTrigger() && std::ranges::count(layers, collider->object->Layer()))
                collider->object->Layer(layers[static_cast<int>(role)]);
    }

    Ref<Rigidbody> body;
    Ref<GameEntity> entity;
    State shown;

    DESCRIBE(LooseBody, Component, (maxMass))
};

}
