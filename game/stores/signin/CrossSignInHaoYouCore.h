#pragma once
#include "framework/platforms/StoreSdk.h"
#include "game/stores/signin/CrossSignInCore.h"

namespace game {

/// Signs in with the HaoYou store's own account, and in no other way.
class CrossSignInHaoYouCore : public CrossSignInCore
{
public:
    class AutoSignInSdkWaiter;
    class LoginEventListener;
    class MainThreadEventInvoker;

    CrossSignInHaoYouCore();

    std::optional<StoreSdk::User> CurrentUser() const;

    void OnEnable() override;
    void OnDisable() override {}
    /// With the user that the store remembers. It waits while the store is starting.
    void AutoSignIn() override;
    void SignInBySdkPlatform() override;
    void SignInByGuest() override { OnSignInCompleted(false, unsupportedMessage); }
    void SignInByWechat() override { OnSignInCompleted(false, unsupportedMessage); }
    void SignInByQQ() override { OnSignInCompleted(false, unsupportedMessage); }
    void SignInByApple() override { OnSignInCompleted(false, unsupportedMessage); }
    void SignOut() override;
    CrossSignInUserInfoData GetLocalUserInfo() override;

private:
    void SignInCachedUser();

    std::shared_ptr<LoginEventListener> loginEventListener;
    bool isListening = false;
    CrossSignInUserInfoData localUserInfo;
};

}
