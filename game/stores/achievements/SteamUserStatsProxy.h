// Steam's achievements and statistics. This build is without them: every call is refused.
#pragma once
#include "game/medals/Medal.h"

namespace game {

/// Toolbox.
class SteamUserStatsProxy : public Component
{
public:
    unsigned autoStoreStatsInterval = 60; ///< In seconds; storing is costly.
    bool logInfo = false;

    /// The newest.
    static SteamUserStatsProxy* Instance() { return instance; }
    static bool Ready() { return false; }
    static bool LogInfo() { return instance && instance->logInfo; }

    static bool SetAchievement(const std::string& /*achievementId*/) { return false; }
    static bool ClearAchievement(const std::string& /*achievementId*/) { return false; }
    static bool ChangeStat(const std::string& /*statName*/, int /*changeAmount*/) { return false; }
    static bool SetStat(const std::string& /*statName*/, int /*statData*/) { return false; }
    static bool DoStoreStats() { return false; }
    static void StoreStats() {}

    void OnCreate() override
    {
        if (instance)
            Destroy(instance->object);
        instance = this;
        KeepAcrossLoads(object);
    }

private:
    static inline Ref<SteamUserStatsProxy> instance;

    DESCRIBE(SteamUserStatsProxy, Component, (autoStoreStatsInterval, logInfo))
};

/// Toolbox: Lets scenes reach the proxy.
class SteamUserStatsProxyAgent : public Component
{
public:
    void SetAchievement(const std::string& achievementId)
    {
        SteamUserStatsProxy::SetAchievement(achievementId);
    }
    void IncreaseStatByOne(const std::string& statName) { SteamUserStatsProxy::ChangeStat(statName, 1); }
    void StoreStats() { SteamUserStatsProxy::StoreStats(); }

    DESCRIBE(SteamUserStatsProxyAgent, Component, (), (SetAchievement, IncreaseStatByOne, StoreStats))
};

/// Toolbox: Obsolete, and does nothing: medals report by themselves.
class SteamAchievementUnlockByMedals : public Component
{
public:
    std::vector<Ref<Medal>> medals;
    bool logInfo = false;

    DESCRIBE(SteamAchievementUnlockByMedals, Component, (medals, logInfo))
};

}
