/*
 * Signs the player in to the phone's game service and lets switches follow the result.
 * AuthenticateSocial asks once at start; the answer raises its own events and is then broadcast
 * through Messenger. The switch condition listens to that message while enabled, but takes its
 * state from the local user.
 */
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/stores/SocialPlatform.h"

namespace game {

/// Toolbox: On a phone, has its game service find out who is playing.
class AuthenticateSocial : public Component
{
public:
    /// Carries whether it succeeded.
    static constexpr const char* MessageAuthenticateCompleted = "social_authenticate_completed";

    BoundEvent<> onSuccess, onFail;
    bool logInfo = true;

    void OnStart() override
    {
        const SocialPlatform::User user = SocialPlatform::Instance().LocalUser();
        // In these cases nothing is raised or broadcast, so a listener must not count on the
        // message arriving.
        if (!Device::IsMobile() || user.authenticated)
            return;
        if (logInfo)
            Log::Info(this, "AuthenticateSocial by Social. LocalUser id = {0}, userName = {1}", user.id,
                user.userName);
        // The answer may come after the component is gone, hence the Ref instead of a bare this:
        // its own events are then skipped, but the broadcast still goes out.
        SocialPlatform::Instance().Authenticate(OnMainThread([self = Ref<AuthenticateSocial>(this)](
                                                                 bool success) {
            if (self)
                self->ProcessAuthentication(success);
            // Also for those of a later scene than the one that asked.
            Messenger::Broadcast(MessageAuthenticateCompleted, success, MessengerMode::DONT_REQUIRE_LISTENER);
        }));
    }

private:
    void ProcessAuthentication(bool success) const
    {
        // Fetched again, since the copy taken in OnStart dates from before the sign-in.
        const SocialPlatform::User user = SocialPlatform::Instance().LocalUser();
        if (logInfo)
            Log::Info(this, "{0} {1}: {2}. Local user: authenticated = {3}, id = {4}, userName = {5}",
                "Social", "ProcessAuthentication", success ? "Success" : "Fail", user.authenticated, user.id,
                user.userName);
        (success ? onSuccess : onFail).Raise();
    }

    DESCRIBE(AuthenticateSocial, Component, (onSuccess, onFail, logInfo))
};

/// Toolbox: Whether the game service knows who is playing.
class SwitchConditionSocialAuth : public SwitchCondition
{
public:
    bool metConditionInEditor = true;

    bool HasMetCondition() const override
    {
        // In the editor the field stands in for the service, so both states can be tried without
        // signing in.
        return App::IsEditor() ? metConditionInEditor : SocialPlatform::Instance().LocalUser().authenticated;
    }
    std::string ConditionDescription() const override
    {
        return "用户已登陆游戏社交平台（GameCenter、GooglePlay）";
    }

    void OnEnable() override
    {
        // The message only says when to look again; HasMetCondition asks the service rather than
        // using the result it carries.
        Messenger::AddListener(AuthenticateSocial::MessageAuthenticateCompleted,
            {this, &SwitchConditionSocialAuth::OnConditionChanged});
    }
    void OnDisable() override
    {
        Messenger::RemoveListener(AuthenticateSocial::MessageAuthenticateCompleted,
            {this, &SwitchConditionSocialAuth::OnConditionChanged});
    }

    DESCRIBE(SwitchConditionSocialAuth, SwitchCondition, (metConditionInEditor))
};

}
