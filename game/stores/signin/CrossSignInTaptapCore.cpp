/*
 * Signs in through TaptapLoginManager and, where a TaptapAntiAddictManager exists, holds the
 * success back until its verification has answered. A login result reaches CompleteSignIn(), which
 * stores the account and starts the verification; OnVerified() then raises the final outcome.
 * AutoSignIn() joins at CompleteSignIn() when an account is already present. The login
 * subscription is shared by all controllers that have enabled the core, the one for the
 * verification lasts until its first answer.
 */
#include "game/stores/signin/CrossSignInTaptapCore.h"

namespace game {

using Code = TaptapAntiAddictManager::CallbackCodeType;

// LoginSuccess needs no text and falls to the default. So do AgeLimit and
// InvalidClientOrNetworkError, which fail the sign-in with an empty message.
static const char* MessageOf(Code code)
{
    switch (code) {
    case Code::Exited:
        return "防沉迷验证失败：退出账号";
    case Code::SwitchAccount:
        return "切换账号，需重新进行防沉迷验证";
    case Code::PeriodRestrict:
        return "未成年玩家当前无法进行游戏";
    case Code::DurationLimit:
        return "已超出游戏时长限制";
    case Code::RealNameStop:
        return "实名认证过程中断";
    default:
        return "";
    }
}

void CrossSignInTaptapCore::OnEnable()
{
    // With two controllers the count goes 0, 1, 2 and the first one subscribes; on the way back 2
    // to 1 keeps the subscription and 1 to 0 drops it. A second subscription would complete each
    // login twice.
    if (enabledCount++ > 0)
        return;
    login = TaptapLoginManager::LoginCompleted.Add(
        [this](TaptapLoginManager*, bool success, const std::string& message) {
            if (logInfo)
                Log::Info({}, "Log in completed: success = {0}, errorMessage = {1}", success, message);
            CompleteSignIn(success, message);
        });
}

void CrossSignInTaptapCore::OnDisable()
{
    if (enabledCount > 0 && --enabledCount == 0)
        login = {};
}

// Raises the failure itself, so a caller that gets null just returns and must not complete again.
TaptapLoginManager* CrossSignInTaptapCore::RequireLoginManager()
{
    TaptapLoginManager* manager = TaptapLoginManager::Instance();
    if (!manager)
        OnSignInCompleted(false, "未找到登录功能模块 (TaptapLoginManager)");
    return manager;
}

void CrossSignInTaptapCore::AutoSignIn()
{
    if (RequireLoginManager() && TaptapLoginManager::HasCurrentAccount())
        CompleteSignIn(true, "");
}

void CrossSignInTaptapCore::SignInBySdkPlatform()
{
    if (TaptapLoginManager* manager = RequireLoginManager())
        manager->LoginWithTapTap();
}

void CrossSignInTaptapCore::SignInByGuest()
{
    if (TaptapLoginManager* manager = RequireLoginManager())
        manager->LoginAnonymously();
}

void CrossSignInTaptapCore::CompleteSignIn(bool success, const std::string& message)
{
    if (!success)
        return OnSignInCompleted(false, message);
    localUserInfo = TaptapSdk::Instance().CurrentAccount();
    TaptapAntiAddictManager* limits = TaptapAntiAddictManager::Instance();
    if (!limits) {
        if (logInfo)
            Log::Info({},
                "No instance of TaptapAntiAddictManager. Skip anti-addiction verification and complete "
                "sign-in.");
        return OnSignInCompleted(true, message);
    }
    std::string id = localUserInfo.UserId;
    if (id.empty()) {
        // This id goes to the verification alone. localUserInfo keeps its empty UserId, so
        // IsValid() stays false.
        id = "null_user";
        Log::Warning({}, "User id is empty. Use default user id {0} to start anti-addict.", id);
    }
    if (logInfo)
        Log::Info({}, "Log in success and start anti-addict: id = {0}", id);
    // Subscribed before the start, so that even an answer given within the call is heard.
    verification =
        limits->VerifyCompleted.Add([this](TaptapAntiAddictManager*, Code code) { OnVerified(code); });
    limits->StartAntiAddiction(id);
}

void CrossSignInTaptapCore::OnVerified(Code code)
{
    if (logInfo)
        Log::Info({}, "Start anti-addict completed: callbackCode = {0}", code);
    // Dropped before the completion is raised: a later code from the manager then cannot end the
    // same sign-in again, and a handler that starts a new sign-in keeps its new subscription.
    verification = {};
    OnSignInCompleted(code == Code::LoginSuccess, MessageOf(code));
}

void CrossSignInTaptapCore::SignOut()
{
    // Asks for the instance directly, because RequireLoginManager() would report a failed sign-in.
    TaptapLoginManager* manager = TaptapLoginManager::Instance();
    if (!manager)
        return Log::Warning("No instance of TaptapLoginManager, cannot sign out.");
    if (logInfo)
        Log::Info({}, "Sign out: log out and stop anti-addiction.");
    manager->Logout();
    localUserInfo = {};
    if (TaptapAntiAddictManager* limits = TaptapAntiAddictManager::Instance())
        limits->StopAntiAddiction();
}

}
