#pragma once
#include "engine/core/Component.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace engine {
class ParticleSystem;
}

namespace framework {
class MoveTransitionWidget;
}

namespace game {

class BossLadder;
class BossLadderEntitiesSpawner;

/// Works out how high the ladder boss's target is raised, and how many copies it takes to get there.
class LadderController : public Component
{
public:
    float ladderHeightMultiplierToTargetHeight = 3.2f; ///< All copies in a row are so many times the height.
    Ref<BossLadder> bossLadder;
    Ref<BossLadderEntitiesSpawner> ladderEntitiesSpawner;
    ClampRangeInt spawnTrunRange{{2, 10}};
    Ref<MoveTransitionWidget> targetRaiseWidget;
    Ref<ParticleSystem> hintLine; ///< Rises just as far as the target.

    void Initialize();
    float TargetRaiseHeight() const;
    void TargetRaiseHeight(float value);
    float ClampPropRadius(float radius) const;

private:
    float PropsLength() const;

    DESCRIBE(LadderController, Component,
        (ladderHeightMultiplierToTargetHeight, bossLadder, ladderEntitiesSpawner, spawnTrunRange,
            targetRaiseWidget, hintLine),
        (Initialize, (void(float))TargetRaiseHeight))
};

}
