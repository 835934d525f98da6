#include "framework/platforms/StoreSdk.h"
#include "engine/system/MainThread.h"
#include "engine/system/Reset.h"

namespace framework {

static std::shared_ptr<StoreSdk> currentSdk;
static const ResetAtStart forgetSdk{[] {
    currentSdk.reset();
    StoreSdk::CurrentSdkState = StoreSdk::SdkStateType::NotInitialized;
}};

StoreSdk& StoreSdk::Instance()
{
    if (!currentSdk)
        currentSdk = std::make_shared<StoreSdk>();
    return *currentSdk;
}

void StoreSdk::Instance(std::shared_ptr<StoreSdk> store) { currentSdk = std::move(store); }

/// In the next frame, as a real store would never answer within the call.
static void Refuse(StoreSdk::Listener listener)
{
    MainThread::Post([listener = std::move(listener)] { listener({}); });
}

void StoreSdk::Start(const std::string&, bool, Listener listener) { Refuse(std::move(listener)); }
void StoreSdk::StartAchievements(const std::string&, Listener listener) { Refuse(std::move(listener)); }
// Every medal reports its steps unasked; that nobody takes them is no failure, and gets no answer.
void StoreSdk::IncrementAchievement(const std::string&, int, Listener) {}
void StoreSdk::SaveArchive(const HykbV2GameArchives&, Listener listener) { Refuse(std::move(listener)); }

void StoreSdk::ReadArchive(int, std::function<void(const Answer&, const HykbV2GameArchives&)> listener)
{
    Refuse([listener = std::move(listener)](const Answer& answer) { listener(answer, {}); });
}

}
