/*
 * Splits the customized props in two: the last becomes the target to fetch, the others become the
 * patterns for the ladder's copies. Setup hands the patterns to the spawner and the actions to the
 * target manager, then lets the ladder controller do its sums. SpawnTarget makes the target later,
 * along with the objective that the description is filled from.
 */
#include "game/bosses/ladder/BossLadder.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/bosses/ladder/LadderController.h"
#include "game/bosses/targets/TargetUnitManager.h"
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

void BossLadder::OnSetupCompleted()
{
    if (targetSpawner)
        targetProp = GetCustomizeProp(CustomizePropsCount() - 1, nullptr);
    // Must come before the controller's Initialize, which measures the spawner's target lists to
    // set the height and the number of copies.
    SetLadderProps();
    if (const BossLadderSettings* tuning = LadderSettings(); tuning && targetUnitManager) {
        targetUnitManager->targetEntityActionsOnStart = tuning->targetActionsOnStart;
        targetUnitManager->targetEntityActionsOnFinish = tuning->targetActionsOnFinish;
    }
    if (ladderController)
        ladderController->Initialize();
}

void BossLadder::SetLadderProps()
{
    std::vector<Ref<GameEntity>> entities;
    std::vector<Ref<Merchandise>> merchandises;
    // Stops short of the last prop: of three, 0 and 1 go to the ladder.
    for (int i = 0; i < CustomizePropsCount() - 1; ++i) {
        if (customizeProps[i].gameEntity)
            entities.push_back(customizeProps[i].gameEntity);
        if (customizeProps[i].merchandise)
            merchandises.push_back(customizeProps[i].merchandise);
    }
    // With nothing to hand over, the spawner keeps the targets it already has.
    if (!ladderEntitiesSpawner || (entities.empty() && merchandises.empty()))
        return;
    ladderEntitiesSpawner->targetEntities = std::move(entities);
    ladderEntitiesSpawner->targetMerchandises = std::move(merchandises);
}

void BossLadder::SpawnTarget()
{
    // An empty prop falls back on the spawner's own template.
    if (!targetProp.IsEmpty())
        targetEntity = targetProp.InstantiateEntity(targetSpawner);
    else if (targetSpawner)
        targetEntity = targetSpawner->Spawn<GameEntity>();
    if (targetEntity)
        targetObjective =
            std::make_shared<GameEntityObjective>(targetEntity.Get(), GetHint(CustomizePropsCount() - 1));
}

float BossLadder::GetProgress() const { return BoolBehaviour::Get(isTargetPicked, false); }

std::string BossLadder::FormatDescription(const std::string& descriptionFormat)
{
    // Until SpawnTarget has made an objective, the placeholder is filled with empty text.
    const GameEntityObjectiveTextFormater* formater = GameEntityObjectiveTextFormater::Instance();
    return Fill(descriptionFormat,
        targetObjective && formater ? formater->ToStringForMissionDescription(targetObjective.get()) : "");
}

}
