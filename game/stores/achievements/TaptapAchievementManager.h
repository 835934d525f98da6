#pragma once
#include "framework/wiring/Singletons.h"
#include "game/Game.h"

namespace game {

/// Toolbox: TapTap's achievements. This build is without them.
class TaptapAchievementManager : public GlobalNullableSingletonBehaviour<TaptapAchievementManager>
{
public:
    bool enableToast = true; ///< The store shows a bubble for each that is reached.
    bool logInfo = false;

    void Unlock(const std::string& /*achievementId*/) {}
    void Increment(const std::string& /*achievementId*/, int /*step*/) {}
    void ShowAchievements() {}
    void SetToastEnabled(bool value) { enableToast = value; }

    DESCRIBE(TaptapAchievementManager, GlobalNullableSingletonBehaviour<TaptapAchievementManager>,
        (enableToast, logInfo), (Unlock, ShowAchievements, SetToastEnabled))
};

}
