/*
 * Starts the store's SDK and records its progress in StoreSdk::CurrentSdkState, which the HaoYou
 * core consults when signing in or out. Achievements are set up after the first successful sign-in
 * that the shared core reports, or at once where there is no core.
 */
#include "game/stores/signin/HaoYouInitializer.h"
#include "game/stores/PlatformService.h"
#include "game/stores/achievements/HaoYouAchievementManager.h"
#include "game/stores/signin/CrossSignInController.h"

namespace game {

void HaoYouInitializer::OnStart()
{
    StartSdk();
    if (!achievementManager)
        return;
    if (CrossSignInCore* core = CrossSignInController::ActiveCore())
        core->SignInCompleted.Add(this, &HaoYouInitializer::OnSignInCompleted);
    else
        achievementManager->Init(gameId);
}

void HaoYouInitializer::StartSdk() const
{
    if (App::IsEditor()) {
        StoreSdk::CurrentSdkState = SdkStateType::Success;
        Log::Info(this, "Editor: skip HaoYou sdk init");
        return;
    }
    // Set before the start, so that an automatic sign-in asked for meanwhile waits instead of
    // failing, and an early answer is not overwritten.
    StoreSdk::CurrentSdkState = SdkStateType::Initializing;
    Log::Info(this, "Init HaoYou sdk: game id = {0}, orientation = {1}", gameId,
        useLandscapeUi ? "landscape" : "portrait");
    // The callback captures a copy of logInfo and not the component, so the answer may come after
    // the component is gone.
    StoreSdk::Instance().Start(
        gameId, useLandscapeUi, OnMainThread([logs = logInfo](const StoreSdk::Answer& answer) {
            StoreSdk::CurrentSdkState = answer.success ? SdkStateType::Success : SdkStateType::Fail;
            if (!answer.success)
                Log::Warning({}, "Init login sdk failed: code = {0}, msg = {1}", answer.code, answer.message);
            else if (logs)
                Log::Info("Init login sdk succeeded.");
        }));
}

void HaoYouInitializer::OnSignInCompleted(CrossSignInCore* core, bool success, const std::string&)
{
    if (!success || !achievementManager)
        return;
    Log::Info(this, "User sign in completed. Init achievement.");
    // Achievements are set up once. After a failure the subscription stays, so a later success
    // still counts.
    core->SignInCompleted.Remove(this, &HaoYouInitializer::OnSignInCompleted);
    achievementManager->Init(gameId);
}

}
