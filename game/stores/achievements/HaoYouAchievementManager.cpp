/*
 * Starts the store's achievement service and passes increments, the panel and the release on to
 * StoreSdk. The success of Init sets isReady, on the main thread by way of Report, and quitting
 * releases the service only then. In the editor StoreSdk is left alone and Init counts as
 * successful at once.
 */
#include "game/stores/achievements/HaoYouAchievementManager.h"
#include "engine/system/MainThread.h"
#include "engine/system/Reset.h"
#include "framework/platforms/StoreSdk.h"

namespace game {

namespace {

// Not tied to an instance: Report takes a plain function pointer, which a lambda capturing `this`
// can't become.
bool isReady = false;
const ResetAtStart forget{[] { isReady = false; }};

/// The store may answer on any thread.
StoreSdk::Listener Report(std::string request, void (*onSuccess)() = nullptr)
{
    // Copies the request's name, since the answer may come after Report has returned.
    return [=](const StoreSdk::Answer& answer) {
        MainThread::Post([=] {
            if (!answer.success)
                return Log::Info({}, "Achievement {0} failed: code = {1}, msg = {2}", request, answer.code,
                    answer.message);
            Log::Info({}, "Achievement {0} success", request);
            if (onSuccess)
                onSuccess();
        });
    };
}

}

bool HaoYouAchievementManager::IsReady() { return isReady; }

void HaoYouAchievementManager::Init(const std::string& gameId)
{
    Log::Info(this, "Achievement init");
    if (App::IsEditor())
        isReady = true;
    else
        StoreSdk::Instance().StartAchievements(gameId, Report("init", [] { isReady = true; }));
}

void HaoYouAchievementManager::Increment(const std::string& achievementId, int step)
{
    Log::Info(this, "{0} {1} by {2}", "Increment", achievementId, step);
    if (!App::IsEditor())
        StoreSdk::Instance().IncrementAchievement(achievementId, step, Report("increment"));
}

void HaoYouAchievementManager::OpenAchievementPanel()
{
    if (!App::IsEditor())
        StoreSdk::Instance().OpenAchievementPanel();
}

void HaoYouAchievementManager::OnAppQuit()
{
    if (isReady && !App::IsEditor())
        StoreSdk::Instance().ReleaseAchievements();
}

}
