// Huawei's two sign-ins. This build has neither: what they support never completes.
#pragma once
#include "game/stores/signin/CrossSignInCore.h"

namespace game {

// Common base of both cores. It fails four of the sign-in methods at once with the unsupported
// message and leaves AutoSignIn, SignInBySdkPlatform and SignOut to its subclasses.
class CrossSignInCoreHuawei : public CrossSignInCore
{
public:
    void OnEnable() override {}
    void OnDisable() override {}
    void SignInByGuest() override { OnSignInCompletedWithUnsupportedSignInMethod("SignInByGuest"); }
    void SignInByWechat() override { OnSignInCompletedWithUnsupportedSignInMethod("SignInByWechat"); }
    void SignInByQQ() override { OnSignInCompletedWithUnsupportedSignInMethod("SignInByQQ"); }
    void SignInByApple() override { OnSignInCompletedWithUnsupportedSignInMethod("SignInByApple"); }
    // Nothing in these classes fills the data, so the user returned has an empty UserId and
    // IsValid() is false.
    CrossSignInUserInfoData GetLocalUserInfo() override { return localUserInfoData; }

protected:
    CrossSignInUserInfoData localUserInfoData;
};

// The automatic sign-in is the platform one here, so a change to SignInBySdkPlatform() affects
// both.
class CrossSignInCoreHuaweiGameService : public CrossSignInCoreHuawei
{
public:
    void AutoSignIn() override { SignInBySdkPlatform(); }
    void SignInBySdkPlatform() override {}
    void SignOut() override { Log::Warning("HuaWei GameService doesn't support sign out."); }
};

class CrossSignInCoreHuaweiId : public CrossSignInCoreHuawei
{
public:
    void AutoSignIn() override {}
    void SignInBySdkPlatform() override {}
    void SignOut() override {}
};

}
