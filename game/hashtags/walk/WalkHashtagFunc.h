#pragma once
#include "framework/wiring/states/EnumGoFsmController.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/HashtagStates.h"

namespace framework {
class WaitTimeCommand;
}

namespace game {

class GameDirector;
enum class GameDirectorStateType;
class WalkHashtagFsmController;
class WalkHashtagSettings;

/// Makes a prop walk about by itself while a card is played.
class WalkHashtagFunc : public HashtagFuncForSingle
{
public:
    Ref<WalkHashtagSettings> settings;
    Ref<WalkHashtagFsmController> fsmController;

    WalkHashtagSettings* Settings();
    WalkHashtagFsmController* FsmController() const { return fsmController; }

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void HandlePlaced(GameEntity*, bool);

    DESCRIBE(WalkHashtagFunc, HashtagFuncForSingle, (settings, fsmController))
};

/// Whether a walking prop stands, walks, or lies still as it was held, dropped or kicked.
class WalkHashtagFsmController : public EnumGoFsmController<WalkHashtagStateType>
{
public:
    Ref<WalkHashtagFunc> walkHashtagFunc;
    Ref<WaitTimeCommand> standWaitCommand; ///< Its end sets the prop off; between cards it has none.

    GameEntity* MyEntity() const { return walkHashtagFunc ? walkHashtagFunc->MyEntity() : nullptr; }
    WalkHashtagSettings* Settings() const { return walkHashtagFunc ? walkHashtagFunc->Settings() : nullptr; }
    static GameDirectorStateType CurrentGameDirectorState();
    bool InPlayMode() const { return inPlayMode; }
    void InPlayMode(bool value);

    // Neither moves a prop that can't walk.
    void Walk();
    void FaintAsKicked();
    void ClearFaintTimers() { droppedTimeElasped = kickedTimeElapsed = Unlimited; }

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void HandleHashtagsChanged(HashtagContainer*) { CheckFunctional(); }
    void HandleDirectorStateBegan(int) { CheckFunctionalAndPlayMode(); }
    void CheckFunctionalAndPlayMode();
    void CheckFunctional();
    void UpdateState();
    bool UpdateFainting();

    Ref<HashtagContainer> container;
    Ref<GameDirector> director;
    float droppedTimeElasped = Unlimited;
    float kickedTimeElapsed = Unlimited;
    bool inPlayMode = true;

    DESCRIBE(WalkHashtagFsmController, EnumGoFsmController<WalkHashtagStateType>,
        (walkHashtagFunc, standWaitCommand),
        (Walk, FaintAsKicked, ClearFaintTimers, (void(bool))InPlayMode, Settings))
};

}
