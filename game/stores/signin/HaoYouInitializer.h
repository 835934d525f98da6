/*
 * Declares the component that starts the HaoYou SDK and sets up achievements. Its static functions
 * need no instance, so the sign-in classes can ask for the SDK state from anywhere.
 */
#pragma once
#include "framework/platforms/StoreSdk.h"
#include "framework/wiring/Singletons.h"
#include "game/Game.h"

namespace game {

class CrossSignInCore;
class HaoYouAchievementManager;

/// Toolbox: Starts the HaoYou store with the game, and its achievements once the player has signed in.
class HaoYouInitializer : public GlobalNullableSingletonBehaviour<HaoYouInitializer>
{
public:
    using SdkStateType = StoreSdk::SdkStateType;

    std::string gameId;
    bool useLandscapeUi = true;
    // Optional: without it OnStart() starts the SDK and does not ask for a sign-in core.
    Ref<HaoYouAchievementManager> achievementManager;
    bool logInfo = false;

    static SdkStateType CurrentSdkState() { return StoreSdk::CurrentSdkState; }
    // Being true, it makes ActiveCore() create a HaoYou core unless another was chosen before.
    static bool LoginSdkEnabled() { return true; }

    void OnStart() override;

private:
    void StartSdk() const;
    void OnSignInCompleted(CrossSignInCore* core, bool success, const std::string&);

    DESCRIBE(HaoYouInitializer, GlobalNullableSingletonBehaviour<HaoYouInitializer>,
        (gameId, useLandscapeUi, achievementManager, logInfo))
};

}
