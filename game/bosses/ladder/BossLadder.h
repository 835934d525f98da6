#pragma once
#include "framework/values/Ranges.h"
#include "game/bosses/Boss.h"
#include "game/missions/actions/GameEntityActionDesign.h"

namespace game {

class BossLadderEntitiesSpawner;
class LadderController;
class TargetUnitManager;

/// How high the thing to fetch hangs, and what is done to it before and after.
class BossLadderSettings : public BossSettings
{
public:
    float baseHeight = 1.5f;
    float heightByPropsLength = 0; ///< More for each metre that the props make in a row.
    std::vector<GameEntityActionDesign> targetActionsOnStart, targetActionsOnFinish;

    DESCRIBE(BossLadderSettings, BossSettings,
        (baseHeight, heightByPropsLength, targetActionsOnStart, targetActionsOnFinish))
};

/// The dream in which his last prop hangs out of reach, and he piles up copies of the others to fetch it.
class BossLadder : public Boss
{
public:
    static constexpr ClampRangeFloat defaultPropRadiusRange{{0.3f, 999}};

    Ref<BoolBehaviour> isTargetPicked; ///< The stage sets it.
    Ref<BossLadderEntitiesSpawner> ladderEntitiesSpawner;
    Ref<LadderController> ladderController;
    Ref<TargetUnitManager> targetUnitManager;
    ClampRangeFloat propRadiusRange = defaultPropRadiusRange;
    Ref<TemplateSpawner> targetSpawner;

    BossLadderSettings* LadderSettings() const { return SettingsAs<BossLadderSettings>(); }
    GameEntity* TargetEntity() const { return targetEntity; }
    void SetLadderProps();
    void SpawnTarget();

    float GetProgress() const override;
    std::string FormatDescription(const std::string& descriptionFormat) override;

protected:
    void OnSetupCompleted() override;

private:
    MerchandiseOrGameEntity targetProp;
    Ref<GameEntity> targetEntity;
    std::shared_ptr<GameEntityObjective> targetObjective;

    DESCRIBE(BossLadder, Boss,
        (isTargetPicked, ladderEntitiesSpawner, ladderController, targetUnitManager, propRadiusRange,
            targetSpawner),
        (SetLadderProps, SpawnTarget, LadderSettings))
};

}
