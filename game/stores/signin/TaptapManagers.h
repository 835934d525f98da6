// What a scene needs for TapTap: its start, its login, and its limits on the play time of minors.
#pragma once
#include "framework/wiring/Singletons.h"
#include "game/stores/signin/TaptapSdk.h"

namespace game {

class TaptapAchievementManager;

/// Toolbox: Logs in with a TapTap account, or without any.
class TaptapLoginManager : public GlobalNullableSingletonBehaviour<TaptapLoginManager>
{
public:
    struct PermissionsConfig
    {
        enum class ProfileType
        {
            PublicProfile = 0,
            BasicInfo = 1
        };
        ProfileType profileType = ProfileType::PublicProfile;
        bool allowUserFriends = false;

        /// Their names are the store's own, so this build has none.
        std::vector<std::string> GetPermissionsArray() const { return {}; }

        DESCRIBE(PermissionsConfig, void, (profileType, allowUserFriends))
    };

    PermissionsConfig permissionsConfig;
    bool logInfo = false;

    static inline Event<TaptapLoginManager*, bool, const std::string&> LoginCompleted;

    static bool HasCurrentAccount() { return TaptapSdk::Instance().CurrentAccount().IsValid(); }
    void LoginWithTapTap() { TaptapSdk::Instance().Login(Listener()); }
    void LoginAnonymously(const std::string& userId = {})
    {
        TaptapSdk::Instance().LoginAnonymously(userId, Listener());
    }
    void Logout() { TaptapSdk::Instance().Logout(); }

private:
    TaptapSdk::LoginListener Listener();

    DESCRIBE(TaptapLoginManager, GlobalNullableSingletonBehaviour<TaptapLoginManager>,
        (permissionsConfig, logInfo), (LoginWithTapTap, Logout))
};
DESCRIBE_ENUM(TaptapLoginManager::PermissionsConfig::ProfileType, PublicProfile, BasicInfo)

/// Toolbox: Has the store verify that the player may play now.
class TaptapAntiAddictManager : public GlobalNullableSingletonBehaviour<TaptapAntiAddictManager>
{
public:
    enum class StateType
    {
        NotVerified = 0,
        Verifying = 1,
        Verified = 2
    };
    enum class CallbackCodeType
    {
        LoginSuccess = 500,
        Exited = 1000,
        SwitchAccount = 1001,
        PeriodRestrict = 1030,
        DurationLimit = 1050,
        AgeLimit = 1100,
        InvalidClientOrNetworkError = 1200,
        RealNameStop = 9002
    };

    bool showSwitchAccount = false;
    std::string loginSceneName; ///< Where a player goes who wants another account.
    bool useAgeRange = true;    ///< It is read with his consent; else silently.
    bool logInfo = false;

    Event<TaptapAntiAddictManager*, CallbackCodeType> VerifyCompleted;

    StateType CurrentState() const { return currentState; }
    void CurrentState(StateType value) { currentState = value; }
    void StartAntiAddiction(const std::string& userId);
    void StopAntiAddiction();
    void OnVerifyCompleted(CallbackCodeType code) { VerifyCompleted.Raise(this, code); }

private:
    void OnAnswer(CallbackCodeType code);

    StateType currentState = StateType::NotVerified;

    DESCRIBE(TaptapAntiAddictManager, GlobalNullableSingletonBehaviour<TaptapAntiAddictManager>,
        (showSwitchAccount, loginSceneName, useAgeRange, logInfo))
};
DESCRIBE_ENUM(TaptapAntiAddictManager::CallbackCodeType, LoginSuccess, Exited, SwitchAccount, PeriodRestrict,
    DurationLimit, AgeLimit, InvalidClientOrNetworkError, RealNameStop)

/// Toolbox: Starts the store. Its two secrets are no fields: they come from the environment.
class TaptapInitializer : public Component
{
public:
    std::string clientId;
    bool isChinaRegion = true;
    bool enableLog = false;
    Ref<TaptapAntiAddictManager> antiAddictManager;
    Ref<TaptapAchievementManager> achievementManager;

    void OnStart() override;

    DESCRIBE(TaptapInitializer, Component,
        (clientId, isChinaRegion, enableLog, antiAddictManager, achievementManager))
};

}
