#pragma once
#include "game/stores/consoles/GameCoreUserManager.h"

namespace game {

/// Toolbox: Knows under whose account the game runs on an Xbox.
class GameCoreSinglePlayerEngager : public Component
{
public:
    using User = GameCoreUserManager::User;

    bool engageOnStart = true;
    BoundEvent<> onNewUserEngaged, onEngageFailed;

    /// With the new user and the one before.
    static inline Event<User, User> EngagedUserChanged;

    static const User& EngagedUser();
    static void EngagedUser(User value);
    static bool HasValidEngagedUser() { return EngagedUser() && EngagedUser()->IsValid(); }
    static GameCoreUserManager* UserManager();

    /// Whoever the console has, without asking.
    void Engage();
    /// By the console's account picker.
    void SwitchEngagedUser();

    void OnStart() override;

private:
    /// No answer comes without a console.
    static void HandleAddUserCompleted(GameCoreUserManager::UserOperationResult) {}

    DESCRIBE(GameCoreSinglePlayerEngager, Component, (engageOnStart, onNewUserEngaged, onEngageFailed),
        (Engage, SwitchEngagedUser))
};

}
