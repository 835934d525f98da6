/*
 * Signs in through StoreSdk and carries the store's answers over to the main thread. The store
 * calls Hear(), which records the user and queues a result under a mutex; a component empties that
 * queue each frame and raises the completion through the core. AutoSignIn() takes a shorter way:
 * it reads the remembered user and completes within the call, or leaves a waiter behind that
 * repeats it once the SDK has left its Initializing state. Both components hold the core weakly,
 * while the listener is shared by the core, the invoker and the store's callback, so it lives as
 * long as one of them needs it.
 */
#include "game/stores/signin/CrossSignInHaoYouCore.h"
#include "game/stores/signin/HaoYouInitializer.h"
#include <mutex>

namespace game {

using SdkState = StoreSdk::SdkStateType;

/// All that the store's thread shares with ours.
class CrossSignInHaoYouCore::LoginEventListener
{
public:
    struct SignInResult
    {
        bool success;
        std::string message;
    };

    // A failed answer with the message "x" clears the user and queues {false, "x"}. A successful
    // one stores the user and queues {true, ""}, whatever its message was. A switch updates the
    // user in the same way but queues nothing, so it does not end a sign-in.
    void Hear(const StoreSdk::Answer& answer, const std::optional<StoreSdk::User>& user, bool isSwitch)
    {
        if (isSwitch)
            Log::Info("User switched");
        else if (answer.success)
            Log::Info("Login success");
        else
            Log::Info({}, "Login failed: code = {0}, msg = {1}", answer.code, answer.message);
        const std::lock_guard lock(mutex);
        currentUser = answer.success ? user : std::nullopt;
        // Once closed, results would pile up with nobody to take them. The user above is still
        // kept up to date.
        if (!isSwitch && !isClosed)
            signInResultsToInvoke.push_back({answer.success, answer.success ? "" : answer.message});
    }
    std::vector<SignInResult> TakeResults()
    {
        const std::lock_guard lock(mutex);
        // Moves the whole queue out under the lock, so the results are raised without it. A
        // handler may call GetLocalUserInfo(), which locks this same mutex, and a std::mutex must
        // not be locked twice by one thread.
        return std::exchange(signInResultsToInvoke, {});
    }
    /// Nobody will take results any more.
    void Close()
    {
        const std::lock_guard lock(mutex);
        isClosed = true;
    }
    std::optional<StoreSdk::User> CurrentUser() const
    {
        const std::lock_guard lock(mutex);
        // Returned as a copy, since a reference would be read after the lock is gone.
        return currentUser;
    }
    void CurrentUser(const StoreSdk::User& value)
    {
        const std::lock_guard lock(mutex);
        currentUser = value;
    }

private:
    mutable std::mutex mutex;
    std::optional<StoreSdk::User> currentUser;
    std::vector<SignInResult> signInResultsToInvoke;
    bool isClosed = false;
};

/// Tells on the main thread what the store has answered since the last frame, in order.
class CrossSignInHaoYouCore::MainThreadEventInvoker : public Component
{
public:
    std::weak_ptr<CrossSignInCore> core;
    std::shared_ptr<LoginEventListener> listener;

    void OnFrame() override
    {
        // Keeps the core alive for the whole loop, even if a handler lets go of the last other
        // pointer to it.
        const std::shared_ptr<CrossSignInCore> told = core.lock();
        if (!told)
            return;
        for (const auto& [success, message] : listener->TakeResults()) {
            Log::Info(this, "Invoke sign-in completed event in main thread: success = {0}, msg = {1}",
                success, message);
            told->OnSignInCompleted(success, message);
        }
    }
    void OnDestroy() override
    {
        // The listener is assigned only after MakeKept() has returned the component, so it may
        // still be null here.
        if (listener)
            listener->Close();
    }

    DESCRIBE(MainThreadEventInvoker, Component, ())
};

/// Asks again for the automatic sign-in once the store has started or failed to; then it goes.
class CrossSignInHaoYouCore::AutoSignInSdkWaiter : public Component
{
public:
    std::weak_ptr<CrossSignInCore> core;

    void OnStart() override { StartRoutine("Wait", Wait()); }

private:
    Routine Wait()
    {
        if (HaoYouInitializer::CurrentSdkState() == SdkState::Initializing)
            Log::Info(this, "Auto sign in waiting for sdk init...");
        while (HaoYouInitializer::CurrentSdkState() == SdkState::Initializing)
            co_await NextFrame();
        // The state is no longer Initializing at this point, so the repeated AutoSignIn()
        // completes with success or failure instead of making another waiter.
        Destroy(object);
        if (const std::shared_ptr<CrossSignInCore> asked = core.lock()) {
            Log::Info(this, "Continue auto sign in after sdk init finished. Current sdk state = {0}",
                HaoYouInitializer::CurrentSdkState());
            asked->AutoSignIn();
        }
    }

    DESCRIBE(AutoSignInSdkWaiter, Component, ())
};

// T needs a weak `core` member. weak_from_this() gives an empty pointer unless a shared_ptr
// already owns the core, so this must not be called from the core's constructor.
template<class T>
static Ref<T> MakeKept(const std::string& name, CrossSignInCore& core)
{
    const Ref<SceneObject> object = SceneObject::Make(name);
    KeepAcrossLoads(object);
    const Ref<T> made = object->Add<T>();
    made->core = core.weak_from_this();
    return made;
}

CrossSignInHaoYouCore::CrossSignInHaoYouCore() : loginEventListener(std::make_shared<LoginEventListener>()) {}

std::optional<StoreSdk::User> CrossSignInHaoYouCore::CurrentUser() const
{
    return loginEventListener->CurrentUser();
}

void CrossSignInHaoYouCore::OnEnable()
{
    // OnDisable() does nothing in this core, so the listener is set once for the core's life,
    // however many controllers enable it. In the editor the exchange is not reached and
    // isListening stays false.
    if (App::IsEditor() || std::exchange(isListening, true))
        return;
    Log::Info("Set HaoYou sdk user listener");
    MakeKept<MainThreadEventInvoker>("HaoYou sign-in event invoker", *this)->listener = loginEventListener;
    StoreSdk::Instance().SetUserListener(std::bind_front(&LoginEventListener::Hear, loginEventListener));
}

void CrossSignInHaoYouCore::AutoSignIn()
{
    const SdkState state = HaoYouInitializer::CurrentSdkState();
    Log::Info({}, "Auto sign in. Current sdk state = {0}", state);
    if (state == SdkState::Success)
        return SignInCachedUser();
    // Waiting helps only while the SDK is starting. Any other state but Success fails at once with
    // an empty message.
    if (state != SdkState::Initializing)
        return OnSignInCompleted(false, "");
    Log::Info("Sdk is initing. Wait for it and continue auto sign-in on finished.");
    MakeKept<AutoSignInSdkWaiter>("HaoYou auto sign in sdk waiter", *this);
}

void CrossSignInHaoYouCore::SignInCachedUser()
{
    Log::Info("Sdk init success. Get cached user.");
    const std::optional<StoreSdk::User> user = StoreSdk::Instance().GetUser();
    if (user) {
        Log::Info({}, "Get cached user: {0}. Auto sign in success.", user->userId);
        // Stored before the completion is raised, so that a handler asking for the local user
        // already gets this one.
        loginEventListener->CurrentUser(*user);
    } else {
        Log::Info("Cached user is null. Auto sign in failed.");
    }
    OnSignInCompleted(user.has_value(), "");
}

void CrossSignInHaoYouCore::SignInBySdkPlatform()
{
    Log::Info("Sign in by 好游快爆 account");
    if (App::IsEditor()) {
        Log::Info("Editor: skip HaoYou login to avoid error");
        return OnSignInCompleted(true, "");
    }
    if (const SdkState state = HaoYouInitializer::CurrentSdkState(); state != SdkState::Success)
        return OnSignInCompleted(false, Strings::Format("SDK未完成初始化（当前：{0}）", state));
    Log::Info("Call HaoYou sdk login");
    try {
        // A normal return completes nothing: the result comes later through Hear() and the
        // invoker. An exception is turned into a failure here, so that the request still gets an
        // end.
        StoreSdk::Instance().Login();
    } catch (const std::exception& error) {
        Log::Warning({}, "HaoYou login exception: {0}", error.what());
        OnSignInCompleted(false, error.what());
    }
}

void CrossSignInHaoYouCore::SignOut()
{
    if (App::IsEditor())
        Log::Info("Editor: skip HaoYou logout to avoid error");
    else if (HaoYouInitializer::CurrentSdkState() == SdkState::Success)
        StoreSdk::Instance().Logout();
    else
        Log::Warning({}, "Sdk not init. Current state = {0}", HaoYouInitializer::CurrentSdkState());
}

// The stored copy is renewed when the store's user id differs from it. With no user it is emptied,
// except in the editor: there the first call fills in the account "000", and later calls find it
// valid and return it again.
CrossSignInUserInfoData CrossSignInHaoYouCore::GetLocalUserInfo()
{
    if (const std::optional<StoreSdk::User> user = CurrentUser()) {
        if (user->userId != localUserInfo.UserId)
            localUserInfo = {user->userId, user->nickname};
    } else if (!App::IsEditor()) {
        localUserInfo = {};
    } else if (!localUserInfo.IsValid()) {
        localUserInfo = {"000", "编辑器测试账号"};
    }
    return localUserInfo;
}

}
