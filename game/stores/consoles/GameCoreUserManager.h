#pragma once
#include "framework/wiring/Singletons.h"
#include "game/Game.h"

namespace game {

/// The users who are signed in to an Xbox. This build is without the console: nobody can be added.
class GameCoreUserManager
{
public:
    enum class UserOperationResult
    {
        Success = 0,
        NoDefaultUser = 1,
        ResolveUserIssueRequired = 2,
        UnclearedVetoes = 3,
        UnknownError = 4
    };
    enum class State
    {
        Initializing = 0,
        GetContext = 1,
        WaitForAddingUser = 2,
        GetBasicInfo = 3,
        InitializeNetwork = 4,
        GrabAchievements = 5,
        UserDisplayImage = 6,
        ReturnMuteList = 7,
        ReturnAvoidList = 8,
        UserPermissionsCheck = 9,
        WaitForNextTask = 10,
        Error = 11,
        Idle = 12,
        End = 13
    };
    /// What else is fetched of a user, and whether he can do without it.
    struct BonusInfoSettings
    {
        bool gamerPicture = false, muteList = false, avoidList = false, canPlayMultiplayer = false;
        bool bonusInfoIsRequired = false;

        DESCRIBE(BonusInfoSettings, void,
            (gamerPicture, muteList, avoidList, canPlayMultiplayer, bonusInfoIsRequired))
    };
    struct UserData
    {
        bool IsValid() const { return false; }
        std::string Gamertag() const { return {}; }

        DESCRIBE(UserData, void, (), (IsValid))
    };
    using User = std::shared_ptr<UserData>;
    using AddUserCompletedDelegate = std::function<void(UserOperationResult)>;

    BonusInfoSettings bonusInfoSettings;
    std::vector<User> userDatas;

    const User& CurrentUserData() const { return currentUserData; }
    User FindUserDataByLocalId(uint64_t) const { return nullptr; }
    // Both give whether the console was asked.
    bool AddDefaultUserSilently(AddUserCompletedDelegate) { return false; }
    bool AddUserWithUI(AddUserCompletedDelegate) { return false; }

private:
    User currentUserData;
};

/// Toolbox: Holds the scene's user manager, once the console has given it one.
class GameCoreRuntimeManager : public SceneSingletonBehaviour<GameCoreRuntimeManager>
{
public:
    GameCoreUserManager::BonusInfoSettings userManagerBonusInfoSettings;

    GameCoreUserManager* UserManager() const { return userManager.get(); }
    void UserManager(std::shared_ptr<GameCoreUserManager> value) { userManager = std::move(value); }

private:
    std::shared_ptr<GameCoreUserManager> userManager;

    DESCRIBE(GameCoreRuntimeManager, SceneSingletonBehaviour<GameCoreRuntimeManager>,
        (userManagerBonusInfoSettings))
};

}
