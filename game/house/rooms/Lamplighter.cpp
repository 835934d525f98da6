#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/looks/LightHashtagFunc.h"

namespace game {

/// Puts all lamps of the house on again, and what is built in, so that no card has to be played in the dark
/// that another left.
class Lamplighter : public Component
{
public:
    void LightAll()
    {
        for (GameEntity* entity : GameEntityStorage::All())
            if (entity && (!entity->IsPlaceable() || entity->TryGetHashtagFunction<LightHashtagFunc>()))
                if (auto* button = entity->TryGetHashtagFunction<ButtonHashtagFunc>())
                    button->TurnOn();
    }

    DESCRIBE(Lamplighter, Component, (), (LightAll))
};

}
