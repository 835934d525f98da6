#pragma once
#include "game/stores/PlatformService.h"
#include "game/stores/signin/CrossSignInCore.h"

namespace game {

/// The TapTap store, as far as the game asks it for anything. Answers may come on another thread. Without the
/// store every login fails at once, and no verification answers.
class TaptapSdk : public PlatformService<TaptapSdk>
{
public:
    struct Settings
    {
        std::string clientId, clientToken, clientPublicKey;
        bool isChinaRegion = true, enableLog = false;
    };
    using LoginListener = std::function<void(bool success, std::string errorMessage)>;

    virtual void Start(const Settings&) {}
    /// Empty while nobody is logged in.
    virtual CrossSignInUserInfoData CurrentAccount() const { return {}; }
    virtual void Login(LoginListener listener) { listener(false, ""); }
    virtual void LoginAnonymously(const std::string& /*userId*/, LoginListener listener)
    {
        listener(false, "");
    }
    virtual void Logout() {}
    virtual void StartVerification(const std::string& /*userId*/, std::function<void(int code)>) {}
    virtual void StopVerification() {}
};

}
