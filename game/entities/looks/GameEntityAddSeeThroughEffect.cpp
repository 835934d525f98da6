#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Toolbox: Lets scenes make a prop one that the camera looks through.
class GameEntityAddSeeThroughEffect : public Component
{
public:
    Ref<GameEntity> targetEntity;
    std::string layerName; ///< The name of the request.
    SeeThroughEffect::EffectType targetType = SeeThroughEffect::EffectType::None;

    /// Each call adds an effect of its own.
    void Add()
    {
        if (targetEntity)
            targetEntity->object->Add<SeeThroughEffect>()->SetEffect(layerName, targetType);
    }
    void Add(Transform* target)
    {
        if (!target)
            return;
        targetEntity = target->GetBelow<GameEntity>();
        Add();
    }

    DESCRIBE(GameEntityAddSeeThroughEffect, Component, (targetEntity, layerName, targetType),
        ((void())Add, (void(Transform*))Add))
};

}
