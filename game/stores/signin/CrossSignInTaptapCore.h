#pragma once
#include "game/stores/signin/TaptapManagers.h"

namespace game {

/// Signs in with TapTap. Where there is a manager for the play time of minors, it counts only once that has
/// let him through.
class CrossSignInTaptapCore : public CrossSignInCore
{
public:
    void OnEnable() override;
    void OnDisable() override;
    void AutoSignIn() override;
    void SignInBySdkPlatform() override;
    void SignInByGuest() override;
    void SignInByWechat() override { OnSignInCompletedWithUnsupportedSignInMethod("Wechat"); }
    void SignInByQQ() override { OnSignInCompletedWithUnsupportedSignInMethod("QQ"); }
    void SignInByApple() override { OnSignInCompletedWithUnsupportedSignInMethod("Apple Sign In"); }
    void SignOut() override;
    CrossSignInUserInfoData GetLocalUserInfo() override { return localUserInfo; }

private:
    /// Without one the sign-in has failed.
    TaptapLoginManager* RequireLoginManager();
    void CompleteSignIn(bool success, const std::string& message);
    void OnVerified(TaptapAntiAddictManager::CallbackCodeType code);

    CrossSignInUserInfoData localUserInfo;
    EventToken login, verification;
    int enabledCount = 0; ///< Each controller enables it for itself.
};

}
