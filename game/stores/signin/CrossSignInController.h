#pragma once
#include "framework/wiring/Events.h"
#include "game/stores/signin/CrossSignInCore.h"

namespace framework {
class BoolBehaviour;
class SavableIntAsset;
}

namespace game {

/// Toolbox: Lets scenes sign the player in to the store, once he has accepted the agreement. All controllers
/// share one core, and each that has used it hears how every sign-in ends.
class CrossSignInController : public Component, public ICrossSignIn
{
public:
    Ref<SavableIntAsset> agreementSaver; ///< Above 0 once he has accepted; none where there is no agreement.
    BoundEvent<> onSignInStarted, onSuccess;
    StringEvent onFail;
    BoundEvent<> onFailForNotAcceptAgreement; ///< After `onFail`.
    BoundEvent<> onSignOutStarted;
    Ref<BoolBehaviour> syncIsSigningIn;
    bool logInfo = false;

    /// Chosen at the first question, for good; none in a build without a sign-in.
    static CrossSignInCore* ActiveCore();
    /// For the start-up of a build for another store. It is refused once a core was chosen.
    static void ChooseCore(std::shared_ptr<CrossSignInCore> core);

    bool IsSigningIn() const { return isSigningIn; }
    void IsSigningIn(bool value);
    bool HasAcceptedAgreement() const;

    void AutoSignIn() override { SignInBy(&ICrossSignIn::AutoSignIn); }
    void SignInByGuest() override { SignInBy(&ICrossSignIn::SignInByGuest); }
    void SignInBySdkPlatform() override { SignInBy(&ICrossSignIn::SignInBySdkPlatform); }
    void SignInByWechat() override { SignInBy(&ICrossSignIn::SignInByWechat); }
    void SignInByQQ() override { SignInBy(&ICrossSignIn::SignInByQQ); }
    void SignInByApple() override { SignInBy(&ICrossSignIn::SignInByApple); }
    void SignOut() override;
    CrossSignInUserInfoData GetLocalUserInfo() override;

    void OnDisable() override;

private:
    void SignInBy(void (ICrossSignIn::*request)());
    void TryToEnableActiveCore();
    void HandleSignInCompleted(CrossSignInCore* core, bool success, const std::string& errorMessage);

    bool activeCoreEnabled = false;
    bool isSigningIn = false;

    DESCRIBE(CrossSignInController, Component,
        (agreementSaver, onSignInStarted, onSuccess, onFail, onFailForNotAcceptAgreement, onSignOutStarted,
            syncIsSigningIn, logInfo),
        (AutoSignIn, SignInByGuest, SignInBySdkPlatform, SignInByWechat, SignInByQQ, SignInByApple, SignOut,
            HasAcceptedAgreement, (bool() const)IsSigningIn))
};

}
