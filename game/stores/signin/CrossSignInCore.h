#pragma once
#include "game/Game.h"

namespace game {

/// Who is signed in.
struct CrossSignInUserInfoData
{
    std::string UserId, DisplayName;

    bool IsValid() const { return !UserId.empty(); }
    std::string ToString() const
    {
        return "CrossSignInUserInfoData(UserId = " + UserId + ", DisplayName = " + DisplayName + ")";
    }
};

/// The ways to sign in that a store may have.
class ICrossSignIn
{
public:
    virtual void AutoSignIn() = 0;
    virtual void SignInByGuest() = 0;
    virtual void SignInBySdkPlatform() = 0;
    virtual void SignInByWechat() = 0;
    virtual void SignInByQQ() = 0;
    virtual void SignInByApple() = 0;
    virtual void SignOut() = 0;
    virtual CrossSignInUserInfoData GetLocalUserInfo() = 0;

protected:
    ~ICrossSignIn() = default;
};

/// The sign-in of one store. It tells how each request ended, at once or later, on the main thread.
class CrossSignInCore : public ICrossSignIn, public std::enable_shared_from_this<CrossSignInCore>
{
public:
    static constexpr const char* unsupportedMessage = "不支持此种登录方式";

    /// With success, and a message for the player where it failed.
    Event<CrossSignInCore*, bool, const std::string&> SignInCompleted;
    bool logInfo = false;

    virtual ~CrossSignInCore() = default;
    virtual void OnEnable() = 0;
    virtual void OnDisable() = 0;

    void OnSignInCompleted(bool success, const std::string& errorMessage)
    {
        SignInCompleted.Raise(this, success, errorMessage);
    }

protected:
    void OnSignInCompletedWithUnsupportedSignInMethod(const std::string& methodName)
    {
        Log::Warning({}, "Doesn't support {0}", methodName);
        OnSignInCompleted(false, unsupportedMessage);
    }
};

}
