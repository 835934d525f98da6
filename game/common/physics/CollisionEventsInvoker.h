#pragma once
#include "engine/physics/Contact.h"
#include "game/Game.h"

namespace game {

/// Passes the contacts that begin on its object on to components that sit elsewhere.
class CollisionEventsInvoker : public Component
{
public:
    using CollisionEventHandler = Event<const Contact&>;

    CollisionEventHandler CollisionEntered;

    void OnContactEnter(const Contact& contact) override { CollisionEntered.Raise(contact); }

    DESCRIBE(CollisionEventsInvoker, Component, ())
};

/// Toolbox: The same for colliders that enter a trigger.
class TriggerEventsInvoker : public Component
{
public:
    using TriggerEventHandler = Event<Collider*>;

    TriggerEventHandler TriggerEntered;

    void OnTriggerEnter(Collider* other) override { TriggerEntered.Raise(other); }

    DESCRIBE(TriggerEventsInvoker, Component, ())
};

}
