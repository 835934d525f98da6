#pragma once
#include "engine/text/DateTime.h"
#include "framework/Framework.h"

namespace framework {

/// One of the player's texts in the cloud of the store; there are as many as there are ids from 1 on.
struct HykbV2GameArchives
{
    int id = 0;
    std::string title;
    std::string content;
    DateTime updateTime{}; ///< The store's own.
};

/// The store that the game is sold in, as far as the game asks it for anything. Each request has one answer,
/// which may come on another thread. This one stands for no store at all: whatever is asked fails.
class StoreSdk
{
public:
    enum class SdkStateType
    {
        NotInitialized = 0,
        Initializing = 1,
        Fail = 2,
        Success = 3
    };
    struct User
    {
        std::string userId;
        std::string nickname;
    };
    struct Answer
    {
        bool success = false;
        int code = -1;
        std::string message = "there is no store";
    };
    using Listener = std::function<void(const Answer&)>;
    /// Also called when the player signs in without being asked, or switches to another account.
    using UserListener = std::function<void(const Answer&, const std::optional<User>&, bool isSwitch)>;

    virtual ~StoreSdk() = default;
    static StoreSdk& Instance();
    /// None brings back the one that stands for no store.
    static void Instance(std::shared_ptr<StoreSdk> store);
    /// How far the start of the store has come; kept by whoever starts it.
    static inline SdkStateType CurrentSdkState = SdkStateType::NotInitialized;

    virtual void Start(const std::string& gameId, bool isLandscape, Listener listener);
    virtual void SetUserListener(UserListener) {}
    virtual std::optional<User> GetUser() { return {}; }
    virtual void Login() {}
    virtual void Logout() {}

    virtual void StartAchievements(const std::string& gameId, Listener listener);
    virtual void IncrementAchievement(const std::string& id, int steps, Listener listener);
    virtual void OpenAchievementPanel() {}
    virtual void ReleaseAchievements() {}

    virtual void SaveArchive(const HykbV2GameArchives& archive, Listener listener);
    virtual void ReadArchive(int id, std::function<void(const Answer&, const HykbV2GameArchives&)> listener);
};
DESCRIBE_ENUM(StoreSdk::SdkStateType, NotInitialized, Initializing, Fail, Success)

}
