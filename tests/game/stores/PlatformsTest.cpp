// The smaller services of phones, consoles and stores, and what describes a build.
#include "engine/core/Send.h"
#include "engine/data/Asset.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/stores/FeedbackPrompt.h"
#include "game/stores/SocialPlatform.h"
#include "game/stores/achievements/SocialReporters.h"
#include "game/stores/achievements/SteamUserStatsProxy.h"
#include "game/stores/achievements/WeGameProxies.h"
#include "game/stores/consoles/GameCorePlmManager.h"
#include "game/stores/consoles/GameCoreSinglePlayerEngager.h"
#include "game/stores/consoles/PS4NPToolkitProxy.h"
#include "game/stores/consoles/PS4TrophyLanguageSmfFileExporter.h"
#include "game/stores/consoles/PS5NetworkProxy.h"
#include "game/stores/consoles/Ps5ActivitiesByStory.h"
#include "game/stores/publishing/PublishProfile.h"
#include "game/stores/publishing/XcodeModifierSettings.h"
#include "game/stores/signin/AppleSignInManager.h"
#include "game/stories/Story.h"
#include "tests/game/stores/StoreGame.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// Answers nothing by itself: it keeps the listener, and the test calls it when it likes.
// Authenticate and ReportScore share the one field, so the latest request replaces the one before.
struct ScriptedSocial : SocialPlatform
{
    User user;
    Listener asked;

    User LocalUser() const override { return user; }
    void Authenticate(Listener listener) override { asked = listener; }
    void ReportScore(int score, const std::string& board, Listener listener) override
    {
        StoreGame::Note(board + ":" + ToText(score));
        asked = listener;
    }
};

// Lets a test choose the version that the base class compares. It has to be set before the first
// frame after the component is added.
class VersionedFeedback : public FeedbackPromptResetByVersionBase
{
public:
    std::string version;

    std::string CurrentVersion() const override { return version; }

    DESCRIBE(VersionedFeedback, FeedbackPromptResetByVersionBase, ())
};

/// Content of the test's own, in place of the game's.
class OtherContent
{
public:
    // The files are written before the assets are pointed at the folder. A path is given without
    // its extension, so "shop" becomes content/shop.yaml.
    explicit OtherContent(std::initializer_list<std::pair<std::string, std::string>> files)
    {
        const std::string folder = Files::Join(Files::DataFolder(), "content");
        for (const auto& [path, text] : files)
            Files::WriteText(Files::Join(folder, path + ".yaml"), text);
        Assets::ContentFolder(folder);
    }
    // Without this, later tests would look for the game's content in this folder.
    ~OtherContent() { Assets::ContentFolder(real); }

private:
    // Initialised before the constructor's body runs, and so still holds the folder that was in
    // use before the switch.
    const std::string real = Assets::ContentFolder();
};

}

TEST(Social, OnlyAPhoneThatDoesNotKnowItsPlayerAsksAndScenesFollowTheAnswer)
{
    struct Case
    {
        // isAsked and answer are expectations as much as input: where nobody is asked, answer
        // stays false.
        bool isPhone, isKnown, isAsked, answer;
    };
    // In order: no phone; a phone that knows its player; a phone whose player declines; a phone
    // whose player agrees.
    for (const auto [isPhone, isKnown, isAsked, answer] : {Case{false, false, false, false},
             {true, true, false, false}, {true, false, true, false}, {true, false, true, true}})
    {
        StartUp startUp = StartUp::Headless();
        if (isPhone) {
            startUp.device->kind = DeviceKind::Handheld;
            startUp.device->platform = Platform::Android;
        }
        StoreGame game(R"(
- {name: Ask, components: [AuthenticateSocial: {onFail: [{target: $sorry, call: Active, value: true}]}]}
- {name: Follow, components: [SwitchConditionSocialAuth, Switch: {initialSwitchOn: Start, onWhenMetCondition: {sceneObjects: [$scores]}}]}
- {name: Scores, id: scores}
- {name: Sorry, id: sorry, active: false})",
            startUp);
        const auto phone = std::make_shared<ScriptedSocial>();
        phone->user.authenticated = isKnown;
        // Put in place before the first frames, so that the scene's request goes to this platform.
        SocialPlatform::Instance(phone);
        game.Frames(100);
        // Stops here on a mismatch, because an empty listener could not be called below.
        ASSERT_EQ(bool(phone->asked), isAsked);
        if (isAsked) {
            // The user's state changes before the listener is told, so whoever reads it on the
            // answer finds the new one.
            phone->user.authenticated = answer;
            // The answer arrives on another thread, and the frames after it give the scene time to
            // react.
            game.FromAnotherThread(phone->asked, answer);
            game.Frames(2);
        }
        // A declined request leaves the scores hidden and shows the apology; an accepted one does
        // the reverse. Where nobody is asked, the apology stays away even though the scores may be
        // hidden.
        EXPECT_EQ(game.Find("Scores")->Active(), isKnown || answer);
        EXPECT_EQ(game.Find("Sorry")->Active(), isAsked && !answer);
    }
}

TEST(Social, ScoresAreRoundedToEvenAndTheirAnswerMayOutliveTheReporter)
{
    // The range from -9 to 9 holds every value tried below, so rounding is what changes them.
    StoreGame game("- {name: Score, components: [SocialLeaderboardReporter, FloatBehaviour: {minValue: -9, "
                   "maxValue: 9}]}");
    const auto phone = std::make_shared<ScriptedSocial>();
    SocialPlatform::Instance(phone);
    NumberBehaviour* score = game.Get<FloatBehaviour>("Score");
    for (const float value : {2.5f, -2.5f, 3.5f, 2.6f}) {
        score->ValueAsFloat(value);
        game.Get<SocialLeaderboardReporter>("Score")->ReportScore(score);
    }
    // Halves go to the even neighbour: 2.5 gives 2, -2.5 gives -2 and 3.5 gives 4, while 2.6
    // simply rounds to 3.
    EXPECT_EQ(game.Heard(), "best_score:2 best_score:-2 best_score:4 best_score:3");
    // The reporter is gone before its last report is answered. The listener must cope without it
    // and still log the result.
    Destroy(score->object);
    game.Frames();
    game.FromAnotherThread(phone->asked, false);
    game.Frames();
    EXPECT_TRUE(game.Logged("Reported score result: failed"));
}

TEST(AbsentPlatforms, ALadderFailsOnceHoweverOftenItIsAskedForAndLeavesNothingBehind)
{
    StoreGame game("- {name: Ladder, components: [WeGameLadderDownloader: {leaderboardName: naps}]}");
    game.Frames();
    // Counted after a frame, so that objects made at the start of the scene are not taken for
    // leftovers.
    const size_t roots = Scenes::Active().Roots().size();
    auto& ladder = *game.Get<WeGameLadderDownloader>("Ladder");
    game.tokens.push_back(ladder.DownloadCompleted.Add(
        [](auto, bool success, auto&&...) { StoreGame::Note(ToText(success)); }));
    // Two requests before a frame passes must end in a single failure, not one each.
    ladder.Download();
    ladder.Download();
    // An upload has nowhere to go here either, and must not leave a helper object among the roots.
    WeGameLeaderboardProxy::UploadToLeaderboard("naps", 3);
    game.Frames(3);
    EXPECT_EQ(game.Heard(), "False");
    EXPECT_EQ(Scenes::Active().Roots().size(), roots);
}

TEST(AbsentPlatforms, TheNewestOfTwoProxiesStays)
{
    const std::string proxies = R"(
- {name: Steam, components: [SteamUserStatsProxy]}
- {name: Apple, components: [AppleSignInManager]}
- {name: Console, components: [PS4NPToolkitProxy]})";
    StoreGame game(proxies);
    const std::vector<Ref<Component>> old{
        SteamUserStatsProxy::Instance(), AppleSignInManager::Instance(), PS4NPToolkitProxy::Instance()};
    // Loading the same scene additively keeps the first one, so that two of each proxy exist for a
    // moment.
    Scenes::Load(game.Write("again", proxies), LoadMode::Additive);
    game.Frames(3);
    // A Ref turns empty when its object is destroyed, so this shows the older three are gone; the
    // instances checked next must then be the newer ones.
    EXPECT_FALSE(old[0] || old[1] || old[2]);
    EXPECT_TRUE(
        SteamUserStatsProxy::Instance() && AppleSignInManager::Instance() && PS4NPToolkitProxy::Instance());
}

TEST(AbsentPlatforms, ScenesShowOnlyWhatThisBuildHas)
{
    for (const auto& [condition, isMet] :
        {std::pair("HaoYouEnabled", true), {"CrossSignInEnabled", true}, {"HuaWei", false},
            {"HuaWei: {negateResult: true}", true}, {"TaptapEnabled: {moduleType: CloudSave}", false},
            {"TaptapPc: {negateResult: true}", true}, {"AppleSignInEnabled", false}, {"Stove", false},
            {"Steamworks", false}, {"WeGame", false}, {"MobileServicesKit", false}})
    {
        // The text is appended to SwitchCondition and may bring settings along, so "HuaWei:
        // {negateResult: true}" becomes a configured SwitchConditionHuaWei whose unmet condition
        // counts as met.
        StoreGame game("- {name: If, components: [SwitchCondition" + std::string(condition) + "]}");
        ASSERT_TRUE(game.hasBegun) << condition;
        EXPECT_EQ(game.Get<SwitchCondition>("If")->HasMetCondition(), isMet) << condition;
    }
}

TEST(AbsentPlatforms, ConsoleSettingsCannotBeWrittenButMayBePretended)
{
    for (const auto& [number, value] : {std::pair("PSSafeAreaRatioNumber", 1), {"PS4SystemParamNumber", 1},
             {"PS4SystemParamNumber: {overrideParam: true}", 0}})
    {
        StoreGame game("- {name: Setting, components: [" + std::string(number) + "]}");
        // The 0.5 must not be taken over: the settings go on reading 1, or 0 where the override is
        // on.
        game.Get<NumberBehaviour>("Setting")->SetValue(0.5f);
        EXPECT_EQ(game.Get<NumberBehaviour>("Setting")->ValueAsFloat(), value) << number;
    }
}

TEST(AppleSignIn, KeepsWhatItWasToldOfEachUserThroughASave)
{
    StoreGame game;
    const auto users = std::make_shared<AppleSignInUserDetailInfoDict>();
    // Email and name of maud arrive separately, with another user in between, and must end up in
    // one entry.
    users->SetEmail("maud", "attic");
    users->SetFullName("wim", "Wim");
    users->SetFullName("maud", "Aunt Maud");
    AppleSignInManager::UserDetailsSaver().Value(users);
    SaveData& save = *SaveFileStorage::Active().Data();
    const std::string written = save.Json();
    // Emptying the save shows that the details are read from it and not from a copy kept
    // elsewhere; restoring the text brings them back.
    save.Clear();
    EXPECT_FALSE(AppleSignInManager::GetSavedUserDetailInfo("maud"));
    save.Json(written);
    const auto maud = AppleSignInManager::GetSavedUserDetailInfo("maud");
    ASSERT_TRUE(maud);
    EXPECT_EQ(maud->email + ", " + maud->fullName, "attic, Aunt Maud");
}

TEST(Social, ScenesOpenThePlatformsOwnScreens)
{
    // Overrides the two screens alone; whatever else SocialPlatform offers keeps its default.
    struct Screens : SocialPlatform
    {
        void ShowAchievementsUI() override { StoreGame::Note("achievements"); }
        void ShowLeaderboardUI() override { StoreGame::Note("leaderboard"); }
    };
    StoreGame game("- {name: Menu, components: [SocialPlatformFunctions]}");
    SocialPlatform::Instance(std::make_shared<Screens>());
    Send(game.Find("Menu"), "ShowLeaderboardUI");
    Send(game.Find("Menu"), "ShowAchievementsUI");
    EXPECT_EQ(game.Heard(), "leaderboard achievements");
    // A manager that is absent here is mentioned in the log, but does not keep the platform's own
    // screens from opening.
    EXPECT_TRUE(game.Logged("HaoYouAchievementManager has no instance"));
}

TEST(GameCore, AChangeOfUserIsToldOnceAndSuspendingWaitsForItsCommand)
{
    StoreGame game(R"(
- name: Console
  id: console
  components:
  - GameCoreSinglePlayerEngager
  - GameCoreUserDataInfoSync
  - GameCorePlmManager: {commandBeforeReadyToSuspend: $console/WaitTimeCommand}
  - WaitTimeCommand: {time: 0.5})");
    game.Frames();
    using Engager = GameCoreSinglePlayerEngager;
    const Engager::User user = std::make_shared<GameCoreUserManager::UserData>();
    game.tokens.push_back(Engager::EngagedUserChanged.Add([&](Engager::User now, Engager::User before) {
        // Says "came" for the first engagement of this very user and "went" for every other
        // change, so an unexpected event would show up in what is heard.
        game.Note(now == user && !before ? "came" : "went");
    }));
    // Engaging the same user again is no change, hence three calls but two events.
    for (const Engager::User& next : {user, user, Engager::User()})
        Engager::EngagedUser(next);
    EXPECT_EQ(game.Heard(), "came went");

    auto& suspender = *game.Get<GameCorePlmManager>("Console");
    // A second suspend event while the first is being prepared must not end the preparation early.
    // After 20 frames the half second is not over; 40 more are enough.
    for (int twice = 0; twice < 2; ++twice) {
        suspender.HandleSuspendingEvent();
        game.Frames(10);
        EXPECT_TRUE(suspender.IsPreparing());
    }
    game.Frames(40);
    EXPECT_FALSE(suspender.IsPreparing());
}

TEST(Trophies, GetTheirEscapedTextsAndNeverThoseOfAnother)
{
    StoreGame game;
    // Makes a text with a single language, which belongs to the single file entry set up below.
    const auto text = [](const char* words) {
        return Create<LocalizationTextAsset>(words, [&](LocalizationTextAsset& made) {
            made.textByLanguages.resize(1);
            made.textByLanguages[0].text = words;
        });
    };
    const auto medal = [&](const char* title, const char* detail) {
        return Create<Medal>(title, [&](Medal& made) {
            made.title.textAsset = text(title);
            made.detail.textAsset = text(detail);
        });
    };
    const Ref<PS4TrophyLanguageSmfFileExporter> exporter =
        Create<PS4TrophyLanguageSmfFileExporter>("exporter");
    exporter->setName = text("Bed & Board");
    // A medal's place in the list is its trophy's id: 0 is the one in angle brackets, 1 is empty,
    // 2 is Third, and 3 has no trophy in the file.
    exporter->medals = {medal("<b>", "lost"), nullptr, medal("Third", "1 < 2"), medal("Unlisted", "too")};
    exporter->trophySfmFileByLanguages.resize(1);
    exporter->trophySfmFileByLanguages[0].sfmFile = Create<TextFile>("file", [](TextFile& made) {
        made.text = R"(<title-name>x</title-name><trophy id="000"><name></name></trophy>)"
                    R"(<trophy id="001"><name>a</name><detail>b</detail></trophy>)"
                    R"(<trophy id="002" hidden="no"><name>c</name><detail>d</detail></trophy>)";
    });
    // Trophy 000 has no detail element, so "lost" is dropped rather than written into the next
    // trophy's detail. 001 keeps its old texts because its medal is null, and the extra attribute
    // on 002 does not stop it from being found. Ampersands and angle brackets come out escaped.
    EXPECT_EQ(exporter->UpdateTrophyFromLocalizationTextsAsset().at(0),
        R"(<title-name>Bed &amp; Board</title-name><trophy id="000"><name>&lt;b&gt;</name></trophy>)"
        R"(<trophy id="001"><name>a</name><detail>b</detail></trophy>)"
        R"(<trophy id="002" hidden="no"><name>Third</name><detail>1 &lt; 2</detail></trophy>)");
    EXPECT_EQ(game.log.Count(LogKind::Warning), 1);
}

TEST(FeedbackPrompt, AsksAfterEnoughDaysAndUsesUntilAcceptedAndAgainInANewVersion)
{
    StoreGame game;
    const Ref<FeedbackPrompt> prompt = Create<FeedbackPrompt>("rate");
    // Stands for one launch of the given version. The fields are filled in before the frame runs,
    // so the component finds them when it starts.
    const auto start = [&](const char* version) {
        const Ref<VersionedFeedback> reset = SceneObject::Make("Reset")->Add<VersionedFeedback>();
        reset->version = version;
        reset->prompts = {prompt};
        game.Frames();
    };
    start("1");
    // Eleven years of 365 days make 4015, and the leap days of 2016 and 2020 bring it to 4017. The
    // first launch counts as the last prompt, so enough uses alone do not make it ready.
    EXPECT_EQ(SaveFileStorage::Active().Data()->GetInt("rate_dt"), 4017) << "days from 2013 to 2024";
    prompt->Uses(5);
    EXPECT_FALSE(prompt->IsReadyToPrompt());
    // Kept as a whole day number, this becomes 4016, one less than today, although midnight was
    // only a minute away.
    prompt->LastPromptDateTime(DateTime(2023, 12, 31, 23, 59, 0));
    // Launching the same version again must keep the uses, or the prompt would not be ready.
    start("1");
    EXPECT_TRUE(prompt->IsReadyToPrompt());
    prompt->HasAccepted(true);
    EXPECT_FALSE(prompt->IsReadyToPrompt());

    start("2");
    // Long enough ago that the days cannot be what holds it back.
    prompt->LastPromptDateTime(DateTime(2023, 1, 1));
    EXPECT_FALSE(prompt->IsReadyToPrompt()) << "the uses begin anew";
    prompt->Uses(5);
    // Being ready again also shows that the new version cleared the earlier acceptance.
    EXPECT_TRUE(prompt->IsReadyToPrompt());
}

TEST(Publishing, ScenesFollowTheActiveProfileWhichIsNoneAtFirst)
{
    StoreGame game;
    // Comes before the scene is loaded, since the condition there names the shop profile from this
    // content.
    const OtherContent content{{"shop", "$type: PublishProfileRoot"}};
    Scenes::Load(game.Write("shop", R"(
- name: If
  components: [SwitchConditionActivePublishProfile: {activeValues: [shop]}, Switch: {onWhenMetCondition: {sceneObjects: [$logo]}}]
- {name: Logo, id: logo})"));
    game.Frames(3);
    EXPECT_FALSE(game.Find("Logo")->Active());
    // Watched from here on, so that nothing from loading the scene is counted.
    game.Watch(ActivePublishProfileInfo::Instance().ActiveProfileChanged, "changed");
    // Applying the profile that is already active must not announce a change again.
    for (int twice = 0; twice < 2; ++twice)
        Assets::Find("shop", TypeOf<PublishProfileRoot>())->As<PublishProfileRoot>()->Apply();
    EXPECT_EQ(game.Heard(), "changed");
    // No frame has run since Apply, so the switch has to follow the event directly.
    EXPECT_TRUE(game.Find("Logo")->Active());
}

TEST(Publishing, SettingsUnderAFormerNameAreFoundWhateverNamesFollow)
{
    StoreGame game;
    const OtherContent content{{"resources/xcode_plist_modifier", "$type: XcodeModifierSettings"}};
    // The names are tried in turn: the first has no file, the second is found, and the missing one
    // after it must not undo that.
    const char* const names[] = {"missing", "xcode_plist_modifier", "missing_too"};
    const XcodeModifierSettings* found = XcodeModifierSettings::Find(names);
    EXPECT_TRUE(found && found == XcodeModifierSettings::Instance());
    EXPECT_TRUE(game.Logged("legacy instance name 'xcode_plist_modifier'"));
}

TEST(Activities, OfSeveralStoriesTheOnePlayedLastIsLaunchedAndReported)
{
    struct Console : ConsoleEventService
    {
        void Post(const std::string& name, const Properties& properties) override
        {
            // Notes the first value of the first property, which is enough to tell the activities
            // apart.
            StoreGame::Note(name + ":" + properties[0].second[0]);
        }
    };
    StoreGame game("- template: flow/resources");
    ConsoleEventService::Instance(std::make_shared<Console>());
    const auto story = [](const std::string& name) {
        return PropGame::Load<Story>("stories/" + name + "/story");
    };
    Story *morning = story("morning"), *aunt = story("aunt"), *attic = story("attic");
    const Ref<Ps5ActivitiesByStory> group = Create<Ps5ActivitiesByStory>("group");
    // The gap in the list has to be skipped, and the order differs from the order of play, so
    // position cannot decide the result.
    group->sameStories = {attic, nullptr, aunt, morning};
    // Without its lock the aunt's story can be launched; the attic keeps its own.
    aunt->Settings().lockStory = nullptr;
    aunt->Points().Time(2);
    for (Story* last : {morning, aunt, attic}) {
        // Spaces the three play times apart, so that the latest can be told.
        game.Frames(90);
        last->UpdateLastPlayDateTime();
        // The attic is played last but is locked, so the aunt's story, played just before it, is
        // still the answer.
        EXPECT_EQ(group->FindStoryCanLaunchActivity("progress_"), last == morning ? morning : aunt);
        group->UpdateProgressActivityByLastStory(true);
    }
    // Morning, at time 0, starts its progress and part 1. The aunt, at time 2, starts hers, ends
    // parts 1 and 2 and starts 3. The third round finds the aunt again and reports nothing new.
    EXPECT_EQ(game.Heard(), "start:progress_ start:1 start:progress_ end:1 end:2 start:3")
        << "the attic is tied up";
    EXPECT_FALSE(group->FindStoryCanLaunchActivity("open_"));
}
