/*
 * Passes a scene's sign-in requests on to one shared core and turns the core's answer into the
 * component's events. A request goes through the agreement check, then the check for a core, then
 * the subscription to that core, and ends in the same method called on the core. The answer
 * returns through SignInCompleted to HandleSignInCompleted, which clears the signing-in state and
 * raises success or failure. The core sits in a static variable shared by all controllers, while
 * the subscription flag belongs to each controller.
 */
#include "game/stores/signin/CrossSignInController.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/stores/signin/CrossSignInHaoYouCore.h"
#include "game/stores/signin/HaoYouInitializer.h"

namespace game {

// Two kinds of nothing: an empty optional means that no choice was made yet, an optional holding a
// null pointer means that the choice fell on no core. A null passed to ChooseCore() therefore also
// settles the matter.
static std::optional<std::shared_ptr<CrossSignInCore>> activeCore;
static const ResetAtStart forget{[] { activeCore.reset(); }};

CrossSignInCore* CrossSignInController::ActiveCore()
{
    if (!activeCore)
        activeCore =
            HaoYouInitializer::LoginSdkEnabled() ? std::make_shared<CrossSignInHaoYouCore>() : nullptr;
    return activeCore->get();
}

void CrossSignInController::ChooseCore(std::shared_ptr<CrossSignInCore> core)
{
    if (activeCore)
        Log::Warning("The sign-in core has been chosen already.");
    else
        activeCore = std::move(core);
}

void CrossSignInController::IsSigningIn(bool value)
{
    isSigningIn = value;
    NumberBehaviour::Set(syncIsSigningIn, value);
}

bool CrossSignInController::HasAcceptedAgreement() const
{
    return !agreementSaver || agreementSaver->Value() > 0;
}

// The pointer names a method of the interface, so calling it through the core reaches the core's
// override and not the controller's method of the same name, which would lead back here.
void CrossSignInController::SignInBy(void (ICrossSignIn::*request)())
{
    if (!HasAcceptedAgreement()) {
        if (logInfo)
            Log::Info(this, "Sign in failed: has not accepted agreement.");
        HandleSignInCompleted(nullptr, false, "");
        onFailForNotAcceptAgreement.Raise();
        return;
    }
    CrossSignInCore* core = ActiveCore();
    if (logInfo && request == &ICrossSignIn::AutoSignIn)
        Log::Info(this, "{0} core = {1}", "AutoSignIn", core ? "CrossSignInCore" : "null");
    if (!core)
        return HandleSignInCompleted(nullptr, false, "没有适用的登录功能模块");
    if (logInfo)
        Log::Info(this, "Sign in started");
    // Subscription, flag and start event must all precede the request, because a core may answer
    // within the call. SignInByGuest() on the HaoYou core does: were the flag set afterwards, it
    // would stay true after the failure.
    TryToEnableActiveCore();
    IsSigningIn(true);
    onSignInStarted.Raise();
    (core->*request)();
}

void CrossSignInController::SignOut()
{
    if (!ActiveCore())
        return;
    TryToEnableActiveCore();
    ActiveCore()->SignOut();
    onSignOutStarted.Raise();
}

CrossSignInUserInfoData CrossSignInController::GetLocalUserInfo()
{
    return ActiveCore() ? ActiveCore()->GetLocalUserInfo() : CrossSignInUserInfoData();
}

void CrossSignInController::TryToEnableActiveCore()
{
    CrossSignInCore* core = ActiveCore();
    // With no core the exchange is not reached and the flag stays false. Otherwise the first call
    // reads false and goes on, and later ones read true and return, so one controller does not
    // subscribe twice.
    if (!core || std::exchange(activeCoreEnabled, true))
        return;
    core->logInfo = logInfo;
    core->OnEnable();
    core->SignInCompleted.Add(this, &CrossSignInController::HandleSignInCompleted);
}

void CrossSignInController::OnDisable()
{
    // One that never used the core must not switch it off for those that wait for it.
    if (!std::exchange(activeCoreEnabled, false) || !ActiveCore())
        return;
    ActiveCore()->OnDisable();
    ActiveCore()->SignInCompleted.Remove(this, &CrossSignInController::HandleSignInCompleted);
}

void CrossSignInController::HandleSignInCompleted(
    CrossSignInCore*, bool success, const std::string& errorMessage)
{
    if (logInfo)
        Log::Info(this, "Sign in completed: success = {0}, errorMessage = {1}", success, errorMessage);
    // Cleared before the events, so that a listener that starts another sign-in from them does not
    // have its new state wiped.
    IsSigningIn(false);
    if (success)
        onSuccess.Raise();
    else
        onFail.Raise(errorMessage);
}

/// Toolbox: Whether this build has a sign-in.
class SwitchConditionCrossSignInEnabled : public SwitchCondition
{
public:
    // Asking this also makes the choice of core if none was made, after which ChooseCore() is
    // refused.
    bool HasMetCondition() const override { return CrossSignInController::ActiveCore() != nullptr; }
    std::string ConditionDescription() const override { return "已激活CrossSignIn功能"; }

    DESCRIBE(SwitchConditionCrossSignInEnabled, SwitchCondition, ())
};

}
