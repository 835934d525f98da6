#pragma once
#include "game/Game.h"

namespace framework {
class AgentsSpawner;
}

namespace game {

class BonusMaterialFxController;
class GameEntity;
class GameMissionPreparer;

/// Makes the props glow that could play the role which the preparer beside it is casting, also through what
/// hides them, and pins them.
class GameMissionPreparerCandidatesDisplayer : public Component
{
public:
    Ref<BonusMaterialFxController> materialFx;
    Ref<AgentsSpawner> entityUiAgentsSpawner;
    bool logInfo = false;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
    void Clean();
    void OnConfirmStart(Transform*) { Clean(); }
    void OnConfirmed(bool isAccepted) { isAccepted ? Clean() : Show(); }
    void OnRoomIn();

    std::vector<Ref<GameEntity>> seenThrough;

    DESCRIBE(GameMissionPreparerCandidatesDisplayer, Component, (materialFx, entityUiAgentsSpawner, logInfo))
};

}
