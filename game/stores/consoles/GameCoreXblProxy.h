// Xbox achievements, events and presence. This build is without them.
#pragma once
#include "game/stores/consoles/GameCoreUserManager.h"

namespace game {

class GameCoreXblProxy
{
public:
    using User = GameCoreUserManager::User;

    static void SendEvent(const std::string& /*eventName*/) {}
    static void UpdateAchievementForCurrentUser(const std::string& /*achievementId*/, float /*progress*/) {}
    static void UpdateAchievement(const User&, const std::string& /*achievementId*/, float /*progress*/) {}
    static void SetRichPresenceForCurrentUser(const std::string& /*presenceId*/) {}
    static void SetRichPresence(const User&, const std::string& /*presenceId*/) {}
};

/// Toolbox: Lets scenes reach the proxy.
class GameCoreXblProxyAgent : public Component
{
public:
    void SendEvent(const std::string& eventName) { GameCoreXblProxy::SendEvent(eventName); }
    void SetRichPresenceForCurrentUser(const std::string& presenceId)
    {
        GameCoreXblProxy::SetRichPresenceForCurrentUser(presenceId);
    }

    DESCRIBE(GameCoreXblProxyAgent, Component, (), (SendEvent, SetRichPresenceForCurrentUser))
};

}
