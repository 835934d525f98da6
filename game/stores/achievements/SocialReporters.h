// What scenes ask of a phone's game service.
#pragma once
#include "game/Game.h"

namespace framework {
class NumberBehaviour;
class SavableIntAsset;
}

namespace game {

/// Toolbox: Sends scores to one leaderboard.
class SocialLeaderboardReporter : public Component
{
public:
    std::string leaderboardId = "best_score";

    void ReportScore(int score);
    void ReportScore(SavableIntAsset* score);
    /// A half is rounded to its even neighbour.
    void ReportScore(NumberBehaviour* score);

    DESCRIBE(SocialLeaderboardReporter, Component, (leaderboardId),
        ((void(int))ReportScore, (void(SavableIntAsset*))ReportScore, (void(NumberBehaviour*))ReportScore))
};

/// Toolbox: Opens the platform's own screens.
class SocialPlatformFunctions : public Component
{
public:
    static constexpr bool MobileServicesKitGameServicesEnabled = false;

    void ShowAchievementsUI();
    void ShowLeaderboardUI();
    // This build is without these two.
    void ShowGameCenterAchievementBanner(bool) {}
    void GameCenterResetAllAchievements() {}

    DESCRIBE(SocialPlatformFunctions, Component, (),
        (ShowAchievementsUI, ShowLeaderboardUI, ShowGameCenterAchievementBanner,
            GameCenterResetAllAchievements))
};

}
