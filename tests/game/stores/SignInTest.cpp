// Signing in and the limits for minors, against stores that answer as the test says.
#include "engine/ui/graphics/UiText.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/StoredNumbers.h"
#include "game/stores/achievements/HaoYouAchievementManager.h"
#include "game/stores/signin/AntiAddictChildModeSimulator.h"
#include "game/stores/signin/AppleSignInManager.h"
#include "game/stores/signin/CrossSignInController.h"
#include "game/stores/signin/CrossSignInCoreHuawei.h"
#include "game/stores/signin/CrossSignInTaptapCore.h"
#include "game/stores/signin/HaoYouInitializer.h"
#include "tests/game/stores/StoreGame.h"
#include <filesystem>

using namespace game;

namespace {

const StoreSdk::Answer yes{true, 0, ""}, no{false, 7, "no network"};
const StoreSdk::User maud{"id42", "Maud"};

// It gives no answer by itself. It keeps the listeners it is handed, and a test calls them when it
// likes and on the thread it likes. Start, SetUserListener, GetUser and IncrementAchievement leave
// no note, so Heard() doesn't show them.
struct ScriptedHaoYou : StoreSdk
{
    Listener started, achievementsStarted, incremented;
    UserListener user;
    std::optional<User> cached;
    bool throws = false;

    void Start(const std::string&, bool, Listener listener) override { started = listener; }
    void SetUserListener(UserListener listener) override { user = listener; }
    std::optional<User> GetUser() override { return cached; }
    void Login() override
    {
        StoreGame::Note("login");
        if (throws)
            throw std::runtime_error("broken");
    }
    void Logout() override { StoreGame::Note("logout"); }
    void StartAchievements(const std::string& gameId, Listener listener) override
    {
        StoreGame::Note("achievements:" + gameId);
        achievementsStarted = listener;
    }
    void IncrementAchievement(const std::string&, int, Listener listener) override { incremented = listener; }
    void ReleaseAchievements() override { StoreGame::Note("release"); }
};

// Both logins leave no note and share one listener, so a second login replaces the listener of the
// first.
struct ScriptedTaptap : TaptapSdk
{
    Settings settings;
    CrossSignInUserInfoData account;
    LoginListener loggedIn;
    std::function<void(int)> verified;

    void Start(const Settings& given) override { settings = given; }
    CrossSignInUserInfoData CurrentAccount() const override { return account; }
    void Login(LoginListener listener) override { loggedIn = listener; }
    void LoginAnonymously(const std::string&, LoginListener listener) override { loggedIn = listener; }
    void StartVerification(const std::string& id, std::function<void(int)> listener) override
    {
        StoreGame::Note("verify:" + id);
        verified = listener;
    }
    void StopVerification() override { StoreGame::Note("stop"); }
};

class SignInGame : public StoreGame
{
public:
    using StoreGame::StoreGame;

    // Heard() joins these names with spaces in the order the events come, and a failure brings its
    // reason in brackets, empty if there is none.
    CrossSignInController& NewController()
    {
        CrossSignInController& made = *SceneObject::Make("Sign in")->Add<CrossSignInController>();
        Watch(made.onSuccess, "in");
        Watch(made.onFailForNotAcceptAgreement, "unagreed");
        Watch(made.onSignOutStarted, "out");
        tokens.push_back(made.onFail.Add([](const std::string& why) { Note("failed(" + why + ")"); }));
        return made;
    }
};

/// The store has been asked to start, and hasn't answered yet.
struct HaoYouGame : SignInGame
{
    std::shared_ptr<ScriptedHaoYou> store = std::make_shared<ScriptedHaoYou>();
    CrossSignInController& signIn = NewController();

    HaoYouGame()
        : SignInGame(R"(
- name: Store
  id: store
  components: [HaoYouAchievementManager, HaoYouInitializer: {gameId: q, achievementManager: $store/HaoYouAchievementManager}])")
    {
        // The scene was built by the base class before this store was installed. The frames must
        // run here, since tests call store->started straight away and it mustn't be empty by then.
        StoreSdk::Instance(store);
        Frames();
    }
};

struct TaptapGame : SignInGame
{
    std::shared_ptr<ScriptedTaptap> store = std::make_shared<ScriptedTaptap>();
    CrossSignInController& signIn = NewController();

    explicit TaptapGame(const std::string& components = "TaptapLoginManager, TaptapAntiAddictManager")
        : SignInGame("- {name: Store, components: [" + components + "]}")
    {
        TaptapSdk::Instance(store);
        CrossSignInController::ChooseCore(std::make_shared<CrossSignInTaptapCore>());
        store->account = {"id42", "Maud"};
        Frames();
    }
};

}

TEST(SignIn, NothingIsAskedOfTheStoreBeforeTheAgreement)
{
    HaoYouGame game;
    game.store->started(yes);
    game.store->cached = maud;
    game.signIn.agreementSaver = Create<SavableIntAsset>("agreement");
    game.Watch(game.signIn.onSignInStarted, "started");
    // Neither 0 nor a negative number counts as agreement; 1 further down does. Both requests end
    // alike, in a failure without a reason and then the event for the missing agreement. Heard()
    // empties itself, so the second round starts afresh.
    for (const int answer : {0, -1}) {
        game.signIn.agreementSaver->Value(answer);
        game.signIn.AutoSignIn();
        game.signIn.SignInBySdkPlatform();
        EXPECT_EQ(game.Heard(), "failed() unagreed failed() unagreed");
        // An empty user listener shows that the controller hasn't even subscribed to the store.
        EXPECT_FALSE(game.signIn.IsSigningIn() || game.store->user);
    }
    game.signIn.agreementSaver->Value(1);
    game.signIn.SignInBySdkPlatform();
    EXPECT_EQ(game.Heard(), "started login");
}

TEST(SignIn, FailsAtOnceWithoutAStoreOrAWayThatItKnows)
{
    using Request = void (CrossSignInController::*)();
    // An empty function leaves the core that the game has by default, while one that returns
    // nullptr takes the core away. So the first two rows make the same request and differ in the
    // reason: a text for the missing core, none for the default one.
    const std::tuple<std::function<std::shared_ptr<CrossSignInCore>()>, Request, const char*> cases[] = {
        {[] { return nullptr; }, &CrossSignInController::AutoSignIn, "没有适用的登录功能模块"},
        {{}, &CrossSignInController::AutoSignIn, ""},
        {{}, &CrossSignInController::SignInBySdkPlatform, "SDK未完成初始化（当前：NotInitialized）"},
        {{}, &CrossSignInController::SignInByGuest, "不支持此种登录方式"},
        {std::make_shared<CrossSignInCoreHuaweiId>, &CrossSignInController::SignInByQQ, "不支持此种登录方式"},
        {std::make_shared<CrossSignInCoreHuaweiGameService>, &CrossSignInController::SignInByGuest,
            "不支持此种登录方式"},
        {std::make_shared<CrossSignInTaptapCore>, &CrossSignInController::SignInByApple,
            "不支持此种登录方式"},
        {std::make_shared<CrossSignInTaptapCore>, &CrossSignInController::SignInByGuest,
            "未找到登录功能模块 (TaptapLoginManager)"}};
    for (const auto& [makeCore, request, why] : cases) {
        SignInGame game;
        if (makeCore)
            CrossSignInController::ChooseCore(makeCore());
        CrossSignInController& signIn = game.NewController();
        (signIn.*request)();
        EXPECT_EQ(game.Heard(), "failed(" + std::string(why) + ")");
        EXPECT_FALSE(signIn.IsSigningIn() || signIn.GetLocalUserInfo().IsValid());
    }
}

TEST(HaoYou, AnAutomaticSignInWaitsForTheStoreToStart)
{
    // Success needs both a started store and a remembered user. With a user but a failed start it
    // still ends in failed(), without the store's own message.
    for (const auto& [start, cached, heard] : {std::tuple(yes, std::optional(maud), "achievements:q in"),
             {yes, std::nullopt, "failed()"}, {no, maud, "failed()"}})
    {
        HaoYouGame game;
        game.store->cached = cached;
        game.signIn.syncIsSigningIn = game.signIn.object->Add<BoolBehaviour>();
        game.signIn.AutoSignIn();
        game.Frames(100);
        EXPECT_EQ(game.Heard(), "");
        EXPECT_TRUE(game.signIn.syncIsSigningIn->Value());
        // The thread has been joined when this returns, so the answer is given before the frames
        // that deliver it to the main thread.
        game.FromAnotherThread(game.store->started, start);
        game.Frames(5);
        EXPECT_EQ(game.Heard(), heard);
        EXPECT_FALSE(game.signIn.syncIsSigningIn->Value());
        EXPECT_FALSE(game.Logged("Maud")) << "only his id may be logged";
    }
}

TEST(HaoYou, AnswersFromItsThreadArriveInOrderAndAchievementsStartOnce)
{
    HaoYouGame game;
    game.store->started(yes);
    game.store->throws = true;
    game.signIn.SignInBySdkPlatform();
    EXPECT_EQ(game.Heard(), "login failed(broken)");

    // Three answers wait until a frame runs on the main thread and come out in the order they were
    // given: one failure, then two successes. The achievements start with the first success and
    // not again with the second.
    game.FromAnotherThread(game.store->user, no, std::nullopt, false);
    game.FromAnotherThread(game.store->user, yes, maud, false);
    game.FromAnotherThread(game.store->user, yes, maud, false);
    EXPECT_EQ(game.Heard(), "");
    game.Frames();
    EXPECT_EQ(game.Heard(), "failed(no network) achievements:q in in");
    EXPECT_EQ(game.signIn.GetLocalUserInfo().DisplayName, "Maud");

    // With the last argument true the user is replaced but no sign-in is announced, so what is
    // heard after SignOut holds no "in".
    game.FromAnotherThread(game.store->user, yes, StoreSdk::User{"id7", "Pell"}, true);
    game.Frames();
    EXPECT_EQ(game.signIn.GetLocalUserInfo().DisplayName, "Pell");
    game.signIn.SignOut();
    EXPECT_EQ(game.Heard(), "logout out") << "another account is no sign-in";
    game.store->user(no, std::nullopt, false);
    EXPECT_FALSE(game.signIn.GetLocalUserInfo().IsValid());
    EXPECT_FALSE(game.Logged("Maud") || game.Logged("Pell"));
}

TEST(HaoYou, AnAnswerAfterItsSceneHasGoneStillStartsTheAchievements)
{
    HaoYouGame game;
    game.store->started(yes);
    game.signIn.SignInBySdkPlatform();
    // Loading an empty scene takes the controller away, so game.signIn must not be used from here
    // on. The store still holds the listener, and its answer starts the achievements although no
    // "in" is heard.
    Scenes::Load(game.Write("next", ""));
    game.Frames(3);
    game.FromAnotherThread(game.store->user, yes, maud, false);
    game.Frames();
    EXPECT_EQ(game.Heard(), "login achievements:q");
}

TEST(HaoYou, AchievementsLogWhatFailsAndAreReleasedOnlyIfTheyStarted)
{
    for (const auto& [answer, heard] : {std::pair(yes, "achievements:q release"), {no, "achievements:q"}}) {
        {
            // The inner block destroys the game, which is when "release" is noted. What was heard
            // is static and outlives the game, so it can be read after the block.
            HaoYouGame game;
            // Asked for before Init, the increment still gets to the store, even if the
            // achievements then fail to start. Calling store->incremented below depends on it: an
            // empty function would throw on the other thread and end the process.
            HaoYouAchievementManager::Instance()->Increment("early", 1);
            HaoYouAchievementManager::Instance()->Init("q");
            game.Frames(100);
            EXPECT_FALSE(HaoYouAchievementManager::IsReady());
            game.FromAnotherThread(game.store->achievementsStarted, answer);
            game.FromAnotherThread(game.store->incremented, answer);
            game.Frames();
            EXPECT_EQ(
                game.Logged("Achievement increment failed: code = 7, msg = no network"), !answer.success);
        }
        EXPECT_EQ(StoreGame::Heard(), heard);
    }
}

TEST(HaoYou, TheDevelopersScreenShowsWhatTheStoresThreadAnswers)
{
    StoreGame game(R"(
- name: Try
  id: try
  components:
  - UiText
  - HaoYouLoginTest: {uiText: $try/UiText}
  - BehaviourEventTrigger: {onStart: [{target: $try/HaoYouLoginTest, call: SetUserListener}, {target: $try/HaoYouLoginTest, call: Login}]})");
    const auto store = std::make_shared<ScriptedHaoYou>();
    store->throws = true;
    // Installed before the first frames, because onStart sets the listener and then logs in during
    // them.
    StoreSdk::Instance(store);
    game.Frames(2);
    const UiText& text = *game.Get<UiText>("Try");
    EXPECT_EQ(text.Text(), "Login exception: broken");
    game.FromAnotherThread(store->user, yes, maud, false);
    game.Frames();
    EXPECT_EQ(text.Text(), "Login succeeded: id = id42, nick = Maud");
    EXPECT_FALSE(game.Logged("Maud"));
}

TEST(Taptap, ASignInCountsOnlyOnceThePlayTimeIsVerified)
{
    // In this table 500 is the one code that lets him in. 501 and 1200 have no text of their own
    // and fail with an empty reason.
    for (const auto& [code, heard] : {std::pair(500, "in"), {1000, "failed(防沉迷验证失败：退出账号)"},
             {1030, "failed(未成年玩家当前无法进行游戏)"}, {1050, "failed(已超出游戏时长限制)"},
             {1200, "failed()"}, {501, "failed()"}})
    {
        TaptapGame game;
        // Two logins before a frame runs lead to two verifications, but the two answers further
        // down end in a single event.
        for (int twice = 0; twice < 2; ++twice) {
            game.signIn.SignInBySdkPlatform();
            game.FromAnotherThread(game.store->loggedIn, true, "");
        }
        game.Frames(100);
        EXPECT_EQ(game.Heard(), "verify:id42 verify:id42");
        EXPECT_TRUE(game.signIn.IsSigningIn());
        for (int twice = 0; twice < 2; ++twice)
            game.FromAnotherThread(game.store->verified, code);
        game.Frames();
        EXPECT_EQ(game.Heard(), heard);
    }
}

TEST(Taptap, RefusalsGuestsAndABuildWithoutLimits)
{
    {
        TaptapGame game;
        game.signIn.SignInBySdkPlatform();
        game.store->loggedIn(false, "cancelled");
        // Without an account there is no id to verify, and null_user is sent in its place.
        game.store->account = {};
        game.signIn.SignInByGuest();
        game.store->loggedIn(true, "");
        // Signing out while the verification is unanswered stops it first and then raises the
        // event.
        game.signIn.SignOut();
        EXPECT_EQ(game.Heard(), "failed(cancelled) verify:null_user stop out");
    }
    TaptapGame game("TaptapLoginManager");
    game.signIn.AutoSignIn();
    EXPECT_EQ(game.Heard(), "in");
    EXPECT_EQ(game.signIn.GetLocalUserInfo().UserId, "id42");
}

TEST(Taptap, OneControllerThatGoesDoesNotDeafenAnother)
{
    TaptapGame game("TaptapLoginManager");
    // Three controllers share one store. The second login replaces the first listener there, yet
    // one answer must reach both that asked, while idle, which asked for nothing, adds no third
    // failure.
    CrossSignInController &other = game.NewController(), &idle = game.NewController();
    other.SignInByGuest();
    game.signIn.SignInBySdkPlatform();
    game.store->loggedIn(false, "");
    EXPECT_EQ(game.Heard(), "failed() failed()") << "each hears it once";
    // Switching off two controllers must leave the shared listening alone: the one left hears the
    // later success, though its own request had already failed.
    other.Enabled(false);
    idle.Enabled(false);
    game.store->loggedIn(true, "");
    EXPECT_EQ(game.Heard(), "in");
}

TEST(Taptap, WhoWantsAnotherAccountGoesBackToTheLogin)
{
    TaptapGame game;
    TaptapAntiAddictManager::Instance()->loginSceneName = game.Write("login", "- name: Login");
    game.signIn.AutoSignIn();
    game.store->verified(1001);
    game.Frames(3);
    EXPECT_EQ(game.Heard(), "verify:id42 failed(切换账号，需重新进行防沉迷验证)");
    EXPECT_TRUE(game.Find("Login"));
}

TEST(Secrets, ComeFromTheEnvironmentAndReachNoLogAndNoFile)
{
    // Set before the game is built, as the token is read while it starts, and removed afterwards
    // so that later tests don't find it.
    setenv("QUILLMOOR_TAPTAP_CLIENT_TOKEN", "hush-token", 1);
    TaptapGame game("TaptapInitializer: {enableLog: true}, TaptapLoginManager: {logInfo: true}");
    unsetenv("QUILLMOOR_TAPTAP_CLIENT_TOKEN");
    EXPECT_EQ(game.store->settings.clientToken, "hush-token");
    game.signIn.logInfo = true;
    game.signIn.AutoSignIn();
    AppleSignInManager::CacheUserIdSaver()->Value("apple-user");
    // The token and both Apple values share the prefix "hush-", so one search in the files and one
    // in the log cover the three.
    AppleSignInManager::CacheIdentityTokenSaver()->Value("hush-identity");
    AppleSignInManager::CacheAuthorizationCodeSaver()->Value("hush-code");
    AppleSignInManager::UserDetailsSaver().ValueNotNull()->SetFullName("apple-user", "Aunt Maud");
    SaveFileStorage::Active().ClearAndSave();
    Preferences::Flush();
    SaveFileStorage::Active().Load();
    game.Frames(10);

    std::string written;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::DataFolder()))
        if (entry.is_regular_file())
            written += Files::ReadText(entry.path().string()).content;
    // Finding the key of the Apple user id proves that the search reads the files in question;
    // otherwise not finding "hush-" would mean nothing.
    EXPECT_NE(written.find("apple_sign_in_s_uid"), std::string::npos);
    EXPECT_EQ(written.find("hush-"), std::string::npos);
    EXPECT_FALSE(game.Logged("hush-"));
    const auto details = AppleSignInManager::GetSavedUserDetailInfo("apple-user");
    EXPECT_TRUE(details && details->fullName == "Aunt Maud")
        << "it is told only once, so it outlasts erasing";
}

// The rows stand at the edges. Friday 20:00:00 and Sunday 21:00:00 are still inside, one second
// before the first or after the second is outside, and Thursday is refused even at 20:30.
TEST(ChildMode, LetsHimPlayForAnHourOnWeekendEvenings)
{
    // 5 January 2024 is a Friday.
    for (const auto& [now, mayPlay] : {std::pair(DateTime(2024, 1, 5, 20, 0, 0), true),
             {DateTime(2024, 1, 7, 21, 0, 0), true}, {DateTime(2024, 1, 7, 21, 0, 1), false},
             {DateTime(2024, 1, 5, 19, 59, 59), false}, {DateTime(2024, 1, 4, 20, 30, 0), false}})
    {
        SCOPED_TRACE(ToText(now));
        StartUp startUp = StartUp::Headless();
        startUp.wallClock = now;
        // Built switched off, so that the events are watched before Enabled raises them.
        StoreGame game(
            "- {name: Child, components: [AntiAddictChildModeSimulator: {enabled: false}]}", startUp);
        auto& child = *game.Get<AntiAddictChildModeSimulator>("Child");
        game.Watch(child.onLoginSucceededAtValidTime, "may");
        game.Watch(child.onLoginFailedAtInvalidTime, "may-not");
        game.Watch(child.onPlayTimeExceeded, "over");
        child.Enabled(true);
        // The played time can't fall below zero, so the next call leaves it one second short of
        // the hour. Had the minus five hours been kept, "over" would not come in the frames below.
        child.ChangePlayedHoursBy(-5.0f);
        child.ChangePlayedHoursBy(3599.0f / 3600);
        // While time stands still 120 frames add no play time, so the login result is all that is
        // heard. Once time runs again the last second passes and "over" follows, if he was let in
        // at all.
        Time::Scale(0);
        game.Frames(120);
        EXPECT_EQ(game.Heard(), mayPlay ? "may" : "may-not");
        Time::Scale(1);
        game.Frames(120);
        EXPECT_EQ(game.Heard(), mayPlay ? "over" : "");
    }
}
