/*
 * Brings the answers of TaptapSdk to the main thread and turns them into the managers' events, and
 * starts the SDK itself.
 */
#include "game/stores/signin/TaptapManagers.h"
#include "game/stores/achievements/TaptapAchievementManager.h"

namespace game {

TaptapSdk::LoginListener TaptapLoginManager::Listener()
{
    return OnMainThread(
        [self = Ref<TaptapLoginManager>(this)](bool success, const std::string& errorMessage) {
            // The event is static, so it can be raised without a living manager.
            LoginCompleted.Raise(self, success, errorMessage);
        });
}

void TaptapAntiAddictManager::StartAntiAddiction(const std::string& userId)
{
    currentState = StateType::Verifying;
    TaptapSdk::Instance().StartVerification(
        userId, OnMainThread([self = Ref<TaptapAntiAddictManager>(this)](int code) {
            // VerifyCompleted belongs to the manager, so an answer that comes after it is gone is
            // dropped.
            if (self)
                self->OnAnswer(static_cast<CallbackCodeType>(code));
        }));
}

void TaptapAntiAddictManager::StopAntiAddiction()
{
    currentState = StateType::NotVerified;
    TaptapSdk::Instance().StopVerification();
}

void TaptapAntiAddictManager::OnAnswer(CallbackCodeType code)
{
    currentState = code == CallbackCodeType::LoginSuccess ? StateType::Verified : StateType::NotVerified;
    // Listeners see the new state and hear the code before the login scene is loaded. No scene is
    // loaded if its name is empty or it is already active.
    OnVerifyCompleted(code);
    if (code == CallbackCodeType::SwitchAccount && !loginSceneName.empty() &&
        Scenes::Active().Name() != loginSceneName)
        Scenes::Load(loginSceneName);
}

void TaptapInitializer::OnStart()
{
    TaptapSdk::Instance().Start({clientId, SecretFromEnvironment("QUILLMOOR_TAPTAP_CLIENT_TOKEN"),
        SecretFromEnvironment("QUILLMOOR_TAPTAP_CLIENT_PUBLIC_KEY"), isChinaRegion, enableLog});
}

}
