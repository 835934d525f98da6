#pragma once
#include "framework/saves/Savable.h"
#include "game/Game.h"

namespace game {

/// What Apple tells of a user only at his first sign-in.
struct AppleSignInUserDetailInfo
{
    std::string email, fullName;

    std::string ToString() const
    {
        return "AppleSignInUserDetailInfo(Email: " + email + ", Full Name: " + fullName + ")";
    }

    DESCRIBE(AppleSignInUserDetailInfo, void, (email, fullName))
};

/// Toolbox: Those details by the id of the user.
struct AppleSignInUserDetailInfoDict
    : SerializableDictionary<std::string, std::shared_ptr<AppleSignInUserDetailInfo>>
{
    void SetEmail(const std::string& userId, std::string email)
    {
        GetOrCreateDetailInfo(userId).email = std::move(email);
    }
    void SetFullName(const std::string& userId, std::string fullName)
    {
        GetOrCreateDetailInfo(userId).fullName = std::move(fullName);
    }
    AppleSignInUserDetailInfo& GetOrCreateDetailInfo(const std::string& userId);

    DESCRIBE(AppleSignInUserDetailInfoDict, SerializableDictionary, ())
};

/// Toolbox: Sign in with Apple. This build is without it: every login fails at once.
class AppleSignInManager : public Component
{
public:
    bool includeEmail = true, includeFullName = true;
    bool signInByCredentialStateEnabled = false; ///< A remembered user who is still authorised is signed in.
    bool ignorePasswordCredential = true;
    bool logInfo = false;

    Event<bool, const std::string&> SignInCompleted;

    /// The newest.
    static AppleSignInManager* Instance() { return instance; }
    static bool InstanceLogInfo() { return instance && instance->logInfo; }

    static SavableJsonObject<AppleSignInUserDetailInfoDict> UserDetailsSaver();
    static std::shared_ptr<AppleSignInUserDetailInfo> GetSavedUserDetailInfo(const std::string& userId);
    // Of the last sign-in. The two credentials may be written only to a secure storage; we have none, so they
    // last as long as the program.
    static std::shared_ptr<SavableString> CacheUserIdSaver()
    {
        return Cache("uid", SaveLocation::Preferences);
    }
    static std::shared_ptr<SavableString> CacheIdentityTokenSaver()
    {
        return Cache("id_token", SaveLocation::Runtime);
    }
    static std::shared_ptr<SavableString> CacheAuthorizationCodeSaver()
    {
        return Cache("auth_code", SaveLocation::Runtime);
    }

    void AutoLogin() { AutoLogin(false); }
    void AutoLogin(bool /*autoLoginWithAppleId*/) { SignInCompleted.Raise(false, ""); }
    void LoginWithAppleId() { SignInCompleted.Raise(false, ""); }
    void Logout() {}

    void OnCreate() override;

private:
    static std::shared_ptr<SavableString> Cache(std::string_view name, SaveLocation location);

    static inline Ref<AppleSignInManager> instance;

    DESCRIBE(AppleSignInManager, Component,
        (includeEmail, includeFullName, signInByCredentialStateEnabled, ignorePasswordCredential, logInfo),
        ((void())AutoLogin, (void(bool))AutoLogin, LoginWithAppleId, Logout))
};

}
