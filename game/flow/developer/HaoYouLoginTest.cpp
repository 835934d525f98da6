/*
 * Calls the store's login functions from buttons and shows what came of them as text. Each method
 * only writes displayingText, and OnFrame carries it to the label. The outcome of a login arrives
 * through the listener, so SetUserListener has to be called before Login for it to be shown.
 */
#include "engine/ui/graphics/UiText.h"
#include "framework/platforms/StoreSdk.h"
#include "game/stores/PlatformService.h"

namespace game {

/// Toolbox: Lets a developer try the store's login with a few buttons.
class HaoYouLoginTest : public Component
{
public:
    Ref<UiText> uiText;
    std::string displayingText;

    void SetUserListener()
    {
        // The answer may come after this component is gone, so the callback holds a reference it
        // can check instead of a bare pointer. It goes through OnMainThread because it writes the
        // text that OnFrame reads.
        StoreSdk::Instance().SetUserListener(
            OnMainThread([self = Ref<HaoYouLoginTest>(this)](
                             const StoreSdk::Answer& answer, const User& user, bool isSwitch) {
                if (self)
                    self->displayingText = isSwitch ? TellSwitch(user) : TellLogin(answer, user);
            }));
        displayingText = "Set listener";
    }
    void Login()
    {
        // A user the store already knows ends the call here, without a new login.
        if (const User user = StoreSdk::Instance().GetUser()) {
            displayingText = "Get cached user = " + user->userId;
            return;
        }
        Log::Info(this, "Call HaoYou sdk login");
        // Only an exception is reported at this point; without one the text stays as it was until
        // the listener changes it.
        try {
            StoreSdk::Instance().Login();
        } catch (const std::exception& error) {
            Log::Info(this, "Caught exception on login: {0}", error.what());
            displayingText = std::string("Login exception: ") + error.what();
        }
    }
    void GetUser() { displayingText = "Get user = " + IdOf(StoreSdk::Instance().GetUser()); }
    void Logout()
    {
        StoreSdk::Instance().Logout();
        displayingText = "Logout";
    }
    void SetDisplayingText(const std::string& text) { displayingText = text; }

    void OnFrame() override
    {
        // Compares first, so the label is written only when the text has changed.
        if (uiText && uiText->Text() != displayingText)
            uiText->Text(displayingText);
    }

private:
    using User = std::optional<StoreSdk::User>;

    // Gives "null" for no user, so the texts can be joined without a check.
    static std::string IdOf(const User& user) { return user ? user->userId : "null"; }
    static std::string TellLogin(const StoreSdk::Answer& answer, const User& user)
    {
        if (!answer.success) {
            const std::string text =
                Strings::Format("Login failed: code = {0}, msg = {1}", answer.code, answer.message);
            Log::Info(text);
            return text;
        }
        Log::Info({}, "Login succeed: user = {0}", IdOf(user));
        // Success doesn't promise a user, so an empty one gets its own text.
        return user ? "Login succeeded: id = " + user->userId + ", nick = " + user->nickname
                    : "Login success but user is null";
    }
    // The answer's code and message aren't looked at for a switch; only the user counts, and it
    // may be empty.
    static std::string TellSwitch(const User& user)
    {
        Log::Info("Switch user");
        return user ? "Switch user " + user->nickname : "User switched to null";
    }

    DESCRIBE(HaoYouLoginTest, Component, (uiText, displayingText),
        (SetUserListener, Login, GetUser, Logout, SetDisplayingText))
};

}
