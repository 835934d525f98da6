/*
 * Keeps the one user under whose account the game runs, and announces each change. The user is a
 * file-wide static, so it belongs to no single component, and the reset hook empties it. Engage
 * and SwitchEngagedUser only ask the runtime's user manager, and do nothing while there is none;
 * the user itself changes through the EngagedUser setter. The sync component reads the same static
 * when it is enabled and raises the gamertag as text.
 */
#include "game/stores/consoles/GameCoreSinglePlayerEngager.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"

namespace game {

using User = GameCoreUserManager::User;

static User engagedUser;
static const ResetAtStart forget{[] { engagedUser.reset(); }};

const User& GameCoreSinglePlayerEngager::EngagedUser() { return engagedUser; }

void GameCoreSinglePlayerEngager::EngagedUser(User value)
{
    // Compares pointers, not accounts: another UserData object with the same gamertag counts as a
    // change.
    if (value == engagedUser)
        return;
    // Stored before the event is raised, so a listener that calls EngagedUser() already gets the
    // new user, while the local keeps the previous one alive until all have heard.
    const User previous = std::exchange(engagedUser, value);
    const auto nameOf = [](const User& user) { return user ? "UserData(" + user->Gamertag() + ")" : "null"; };
    Log::Info({}, "{0} changed to {1} from {2}", "EngagedUser", nameOf(value), nameOf(previous));
    EngagedUserChanged.Raise(value, previous);
}

GameCoreUserManager* GameCoreSinglePlayerEngager::UserManager()
{
    const GameCoreRuntimeManager* runtime = GameCoreRuntimeManager::Instance();
    return runtime ? runtime->UserManager() : nullptr;
}

void GameCoreSinglePlayerEngager::Engage()
{
    if (GameCoreUserManager* users = UserManager())
        users->AddDefaultUserSilently(HandleAddUserCompleted);
}

void GameCoreSinglePlayerEngager::SwitchEngagedUser()
{
    if (GameCoreUserManager* users = UserManager())
        users->AddUserWithUI(HandleAddUserCompleted);
}

void GameCoreSinglePlayerEngager::OnStart()
{
    if (engageOnStart)
        Engage();
}

/// Toolbox: Hands a user's gamertag to whatever shows it.
class GameCoreUserDataInfoSync : public AgentBehaviour<User>
{
public:
    enum class UserDataSource
    {
        Engaged = 0,
        SpecifyByScript = 1
    };

    UserDataSource userDataSource = UserDataSource::Engaged;
    StringEvent userGamertag;

    void OnEnable() override
    {
        if (userDataSource == UserDataSource::Engaged)
            Actor(engagedUser);
        // Needed for SpecifyByScript too, where no actor is set here: the text is raised on
        // enabling in both modes.
        SyncInfo();
    }

private:
    void OnActorChanged(User previous) override
    {
        AgentBehaviour::OnActorChanged(std::move(previous));
        SyncInfo();
    }
    // Without a user an empty text is raised, so a gamertag shown earlier doesn't linger.
    void SyncInfo() const { userGamertag.Raise(Actor() ? Actor()->Gamertag() : ""); }

    DESCRIBE(GameCoreUserDataInfoSync, AgentBehaviour<User>, (userDataSource, userGamertag))
};
DESCRIBE_ENUM(GameCoreUserDataInfoSync::UserDataSource, Engaged, SpecifyByScript)

}
