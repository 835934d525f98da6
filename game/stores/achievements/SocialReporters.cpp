/*
 * Hands scores and requests for the platform's screens to SocialPlatform. Scores from a saved or a
 * live number are turned into an int and end in the same ReportScore(int); a missing source is
 * logged and not sent. The achievements screen is also asked of HaoYouAchievementManager, if there
 * is one.
 */
#include "game/stores/achievements/SocialReporters.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/NumberBehaviour.h"
#include "game/stores/SocialPlatform.h"
#include "game/stores/achievements/HaoYouAchievementManager.h"

namespace game {

void SocialLeaderboardReporter::ReportScore(int score)
{
    Log::Info(this, "Reporting score {0} on leaderboard {1}", score, leaderboardId);
    // The listener captures nothing, so a late answer doesn't need this component to be alive
    // still.
    SocialPlatform::Instance().ReportScore(score, leaderboardId,
        [](bool success) { Log::Info({}, "Reported score result: {0}", success ? "success" : "failed"); });
}

void SocialLeaderboardReporter::ReportScore(SavableIntAsset* score)
{
    if (!score)
        return Log::Warning(this, "There is no score to report.");
    ReportScore(score->Value());
}

void SocialLeaderboardReporter::ReportScore(NumberBehaviour* score)
{
    if (!score)
        return Log::Warning(this, "There is no score to report.");
    // 2.5 is reported as 2 and 3.5 as 4.
    ReportScore(RoundToInt(score->ValueAsFloat()));
}

void SocialPlatformFunctions::ShowAchievementsUI()
{
    SocialPlatform::Instance().ShowAchievementsUI();
    if (HaoYouAchievementManager* manager = HaoYouAchievementManager::Instance())
        manager->OpenAchievementPanel();
    else
        Log::Warning(this, "ShowAchievementsUI failed: HaoYouAchievementManager has no instance.");
}

void SocialPlatformFunctions::ShowLeaderboardUI() { SocialPlatform::Instance().ShowLeaderboardUI(); }

}
