#include "engine/physics/Collider.h"
#include "game/player/PlayerDummy.h"

namespace game {

/// A volume that notices a lifeless copy of the player.
class DummyTrigger : public Component
{
public:
    BoundEvent<> OnEnterDummyTrigger;

    void OnTriggerEnter(Collider* other) override
    {
        if (other->GetAbove<PlayerDummy>())
            OnEnterDummyTrigger.Raise();
    }

    DESCRIBE(DummyTrigger, Component, (OnEnterDummyTrigger))
};

}
