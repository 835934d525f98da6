#pragma once
#include "framework/wiring/Singletons.h"
#include "game/Game.h"

namespace game {

/// Passes the progress of medals on to the store's achievements.
class HaoYouAchievementManager : public GlobalNullableSingletonBehaviour<HaoYouAchievementManager>
{
public:
    /// The store's service has started.
    static bool IsReady();

    void Init(const std::string& gameId);
    /// What comes before the service has started is left to the store.
    void Increment(const std::string& achievementId, int step);
    void OpenAchievementPanel();

    void OnAppQuit() override;

private:
    DESCRIBE(HaoYouAchievementManager, GlobalNullableSingletonBehaviour<HaoYouAchievementManager>, (),
        (Init, OpenAchievementPanel))
};

}
