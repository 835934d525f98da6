/*
 * Derives the ladder's numbers from the size of the props: the height of the target, how many
 * turns of copying the spawner makes, and how long the hint line's particles live. The spawner's
 * target lists must be filled before Initialize, and its copying must start afterwards.
 */
#include "game/bosses/ladder/LadderController.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "game/bosses/ladder/BossLadder.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

void LadderController::Initialize()
{
    if (!ladderEntitiesSpawner)
        return;
    const float propsLength = PropsLength();
    if (const BossLadderSettings* tuning = bossLadder ? bossLadder->LadderSettings() : nullptr)
        TargetRaiseHeight(tuning->baseHeight + tuning->heightByPropsLength * propsLength);

    // Read back from the widget, so the height has to be set first. At height 1.5 the row should
    // be 4.8 long; props of length 1 then need 5 turns.
    const float length = ladderHeightMultiplierToTargetHeight * TargetRaiseHeight();
    // Props without length get the minimum, which also avoids dividing by zero.
    ladderEntitiesSpawner->spawnTimes =
        propsLength > 0 ? spawnTrunRange.Clamp(CeilToInt(length / propsLength)) : spawnTrunRange.min;
    // Lifetime is distance over speed: 1.5 at speed 3 gives 0.5 seconds.
    if (hintLine && hintLine->speed.high > 0)
        hintLine->lifetime = TargetRaiseHeight() / hintLine->speed.high;
}

float LadderController::PropsLength() const
{
    float length = 0;
    for (GameEntity* entity : ladderEntitiesSpawner->targetEntities)
        if (entity)
            length += 2 * ClampPropRadius(entity->GetSizeRadius());
    // Merchandise is measured just when the entity list is empty, the same choice that the spawner
    // makes when copying.
    if (!ladderEntitiesSpawner->targetEntities.empty())
        return length;
    for (const Merchandise* merchandise : ladderEntitiesSpawner->targetMerchandises)
        if (merchandise)
            length += 2 * ClampPropRadius(merchandise->TemplateMeshRendererBounds().extents.Length());
    return length;
}

float LadderController::TargetRaiseHeight() const
{
    return targetRaiseWidget ? targetRaiseWidget->PosIn().y : 0;
}

void LadderController::TargetRaiseHeight(float value)
{
    if (targetRaiseWidget)
        targetRaiseWidget->PosIn(Vec3::Up * value);
}

float LadderController::ClampPropRadius(float radius) const
{
    return bossLadder ? bossLadder->propRadiusRange.Clamp(radius) : radius;
}

}
