#pragma once
#include "game/stores/PlatformService.h"

namespace game {

/// The game service of a phone: its user, its leaderboards and its screens. Each request has one answer,
/// which may come on another thread.
class SocialPlatform : public PlatformService<SocialPlatform>
{
public:
    struct User
    {
        bool authenticated = false;
        std::string id, userName;
    };
    using Listener = std::function<void(bool success)>;

    virtual User LocalUser() const { return {}; }
    virtual void Authenticate(Listener listener) { listener(false); }
    virtual void ReportScore(int /*score*/, const std::string& /*leaderboardId*/, Listener listener)
    {
        listener(false);
    }
    virtual void ShowAchievementsUI() {}
    virtual void ShowLeaderboardUI() {}
};

}
