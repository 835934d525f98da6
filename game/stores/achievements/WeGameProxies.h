// WeGame's achievements and leaderboards. This build is without them: nothing is sent, and downloads fail.
#pragma once
#include "framework/saves/levels/Ladder.h"
#include "framework/wiring/Singletons.h"
#include "game/Game.h"

namespace game {

/// Toolbox.
class WeGameAchievementProxy : public SceneSingletonBehaviour<WeGameAchievementProxy>
{
public:
    bool IsAchievementInitSuccess() const { return false; }
    bool HasAchieved(const std::string& /*id*/) const { return false; }
    void UnlockAchievement(const std::string& /*id*/) {}
    void SetAchievementProgressPoints(const std::string& /*id*/, unsigned /*progressPoints*/) {}
    void LocalClearAchievement(const std::string& /*id*/) {}
    void ResetPlayerAllAchievement() {}
    void AsyncStoreAchievement() {}

    DESCRIBE(WeGameAchievementProxy, SceneSingletonBehaviour<WeGameAchievementProxy>, (),
        (UnlockAchievement, LocalClearAchievement, ResetPlayerAllAchievement, AsyncStoreAchievement,
            IsAchievementInitSuccess))
};

/// Toolbox.
class WeGameLeaderboardEventsSender : public SceneSingletonBehaviour<WeGameLeaderboardEventsSender>
{
    DESCRIBE(WeGameLeaderboardEventsSender, SceneSingletonBehaviour<WeGameLeaderboardEventsSender>, ())
};

/// Toolbox: One upload; then it goes.
class WeGameLeaderboardScoreUploader : public Component
{
public:
    std::string leaderboardName;
    int score = 0;

    void OnStart() override { Destroy(object); }

    DESCRIBE(WeGameLeaderboardScoreUploader, Component, (leaderboardName, score))
};

/// Toolbox: One download; it completes once, and goes.
class WeGameLeaderboardScoresDownloader : public Component
{
public:
    enum class DownloadRequestTypes
    {
        AroundUser = 0,
        Global = 1,
        Freinds = 2
    };

    std::string leaderboardName;
    int rangeStart = -4, rangeEnd = 5;
    float timeOut = 10;
    DownloadRequestTypes downloadRequestType = DownloadRequestTypes::AroundUser;

    Event<WeGameLeaderboardScoresDownloader*, bool> Completed;

    void Finish(bool success);
    void TimeOut();

    void OnStart() override { Finish(false); }

private:
    bool hasFinished = false;

    DESCRIBE(WeGameLeaderboardScoresDownloader, Component,
        (leaderboardName, rangeStart, rangeEnd, timeOut, downloadRequestType), (TimeOut))
};
DESCRIBE_ENUM(WeGameLeaderboardScoresDownloader::DownloadRequestTypes, AroundUser, Global, Freinds)

/// Starts uploads and downloads.
class WeGameLeaderboardProxy
{
public:
    static void UploadToLeaderboard(const std::string& leaderboardName, int score);
    static WeGameLeaderboardScoresDownloader* DownloadLeaderboardScores(
        const std::string& leaderboardName, bool isAroundUser, int rankStart, int rankEnd);
};

/// Toolbox: Fetches the rows around the player. A new download takes the place of one that is running.
class WeGameLadderDownloader : public LadderDownloader
{
public:
    std::string leaderboardName;

    bool IsAvailable() const override { return false; }
    void Download() override;

private:
    void Forget();
    void OnCompleted(WeGameLeaderboardScoresDownloader*, bool success);

    Ref<WeGameLeaderboardScoresDownloader> activeDownloader;

    DESCRIBE(WeGameLadderDownloader, LadderDownloader, (leaderboardName))
};

}
