/*
 * Runs the save engines of stores and consoles against clouds and consoles that live in maps in
 * memory. A test puts its fake in place through Instance, makes an engine, and lets a Told write
 * each save, load and delete event down as text. The fakes can be told to fail, so the tests see
 * which copy an engine trusts and what it keeps before it overwrites anything. Answers of a store,
 * and of a console that works asynchronously, reach the engine's events only with later frames, so
 * game.Frames stands between a call and its check. The store, its state and the console are shared
 * statics, which a test sets before it uses the engine.
 */
#include "framework/platforms/StoreSaveEngines.h"
#include "engine/system/App.h"
#include "engine/system/Preferences.h"
#include "framework/platforms/ConsoleSaveEngines.h"
#include "framework/platforms/HaoYouSaveEngine.h"
#include "framework/platforms/PS4SaveDataProxy.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "tests/support/TestGame.h"
#include <thread>

using namespace framework;

namespace {

/// A store whose cloud the test fills, and which answers on a thread of its own.
class ScriptedStore : public StoreSdk
{
public:
    // Keyed by archive id. Reading an id that was never saved inserts an empty text, so a missing
    // archive reads as a success without content.
    std::map<int, std::string> cloud;
    // When false, a save leaves the cloud as it was. A read still hands over the content, so an
    // engine has to look at the answer and not at the text.
    bool succeeds = true;

    std::optional<User> GetUser() override { return User{"wim", "Wim"}; }
    void SaveArchive(const HykbV2GameArchives& archive, Listener listener) override
    {
        if (succeeds)
            cloud[archive.id] = archive.content;
        // The join makes the listener finish before this returns, but on a foreign thread. An
        // engine that raised its events right in the listener would be caught by the tests that
        // expect silence until the next frame.
        std::thread([=, this] { listener({succeeds, 3, "broken line"}); }).join();
    }
    void ReadArchive(int id, std::function<void(const Answer&, const HykbV2GameArchives&)> listener) override
    {
        std::thread([=, this] { listener({succeeds, 3, "broken line"}, {id, "", cloud[id]}); }).join();
    }
};

// The hour stands both in the meta data, where engines compare it, and as a plain number, where a
// test reads which copy won. SavedAt(10) counts as saved at 10:00 UTC and gives 10 for "hour".
std::string SavedAt(int hour)
{
    SaveData document;
    auto meta = std::make_shared<SaveFile::MetaData>();
    meta->LastSaveUtcDateTime(DateTime(2024, 5, 1, hour, 0, 0, 0, DateTimeKind::Utc));
    document.SetJsonObject("meta_data", meta);
    document.SetInt("hour", hour);
    return document.Json();
}

/// What an engine told, as "save+ load-".
struct Told
{
    // The handlers hold this object's address, so it must stay where it is for as long as the
    // engine can raise events.
    explicit Told(SaveEngine& engine)
    {
        auto note = [this](const char* what) {
            // The inner function outlives the call of note, so it takes what by value; a reference
            // to the parameter would dangle.
            return [=, this](SaveEngine*, const SaveEngine::Result& result) {
                text += std::string(what) + (result.success ? "+ " : "- ");
            };
        };
        tokens = {engine.SaveCompleted.Add(note("save")), engine.DeleteCompleted.Add(note("delete")),
            engine.LoadCompleted.Add(
                [this](SaveEngine*, const SaveEngine::Result& result, const std::string& loaded) {
                    text += result.success ? "load+ " : "load- ";
                    // Taken from failed loads too, so it shows whatever the engine passed on last.
                    document = loaded;
                })};
    }
    // Empties the text, so each check sees just the events since the one before. The loaded
    // document stays.
    std::string Take() { return std::exchange(text, {}); }

    std::string text, document;
    std::vector<EventToken> tokens;
};

}

// Plays the copy in the preferences against the cloud: 10 beats 9, 11 beats 10, and 10 is all
// there is when the store fails.
TEST(HaoYouSaveEngine, TakesWhicheverSaveIsLater)
{
    TestGame game;
    auto store = std::make_shared<ScriptedStore>();
    StoreSdk::Instance(store);
    auto* engine = Create<HaoYouSaveEngine>("cloud");
    SaveFile* file = &SaveFileStorage::Active();
    SaveFile* second = Create<SaveFile>("second");
    // The second file gets archive 2 so that the two saves can't overwrite each other; the active
    // file goes to archive 1.
    engine->archivesIdBySaveFileDict.Set(second, 2);
    Told told(*engine);

    StoreSdk::CurrentSdkState = StoreSdk::SdkStateType::Initializing;
    engine->Install();
    game.Frames(3);
    EXPECT_EQ(engine->State(), SaveEngine::StateTypes::Installing) << "it waits for the store";
    // A save before the store is ready fails at once, without waiting for a frame.
    engine->Save(file, SavedAt(8));
    EXPECT_EQ(told.Take(), "save- ");
    StoreSdk::CurrentSdkState = StoreSdk::SdkStateType::Success;
    game.Frames(2);
    EXPECT_EQ(engine->State(), SaveEngine::StateTypes::Installed);

    engine->Save(file, SavedAt(10));
    engine->Save(second, SavedAt(1));
    // The store has answered already, as its thread was joined inside Save. The silence shows that
    // the engine holds the answer back.
    EXPECT_EQ(told.Take(), "") << "answers wait for the main thread";
    game.Frames();
    EXPECT_EQ(told.Take(), "save+ save+ ");
    // The engine keeps the same text in the preferences, under a key made of the store's user and
    // the save file.
    EXPECT_EQ(store->cloud[1], Preferences::GetString("wim-default"));
    EXPECT_EQ(store->cloud[2], SavedAt(1));

    auto load = [&] {
        engine->Load(file);
        game.Frames(2);
        // An empty document counts as hour 0, without being parsed.
        return told.Take() +
            std::to_string(told.document.empty() ? 0 : SaveData(told.document).GetInt("hour"));
    };
    // Set behind the engine's back, as another device would. Its own copy is from 10, so the load
    // must answer 10 and then bring the cloud up to date.
    store->cloud[1] = SavedAt(9);
    // Made after the first saves, so that the lines below can only come from this load.
    const LogRecorder log;
    EXPECT_EQ(load(), "load+ 10") << "the copy here is later";
    for (const char* line : {"Read success (UI thread): bean = 1", "Save archives success (UI thread)",
             "Invoke save completed event in main thread: success = True"})
        EXPECT_TRUE(log.Contains(line)) << line;
    EXPECT_EQ(store->cloud[1], SavedAt(10)) << "and goes to the cloud, without a word";
    store->cloud[1] = SavedAt(11);
    EXPECT_EQ(load(), "load+ 11");
    store->succeeds = false;
    // The load of 11 did not replace the copy in the preferences, so without the store it is 10
    // again.
    EXPECT_EQ(load(), "load+ 10");
    store->succeeds = true;
    engine->Delete(file);
    game.Frames();
    EXPECT_EQ(told.Take(), "delete+ ");
    // Loading after a delete is no failure. Hour 0 shows that neither the cloud's 11 nor the
    // copy's 10 came back.
    EXPECT_EQ(load(), "load+ 0");
}

// A cloud that failed to load may hold progress that the game never saw. Once the store works
// again, the newer save goes up by saving or by loading, and the text it replaces is first written
// to a file.
TEST(HaoYouSaveEngine, KeepsACopyOfACloudThatItCouldNotRead)
{
    for (const bool savesAgain : {true, false}) {
        TestGame game;
        auto store = std::make_shared<ScriptedStore>();
        StoreSdk::Instance(store);
        StoreSdk::CurrentSdkState = StoreSdk::SdkStateType::Success;
        auto* engine = Create<HaoYouSaveEngine>("cloud");
        SaveFile* file = &SaveFileStorage::Active();
        Told told(*engine);
        // There is no copy of this one in the preferences, so the load below has nothing to fall
        // back on and fails.
        store->cloud[1] = SavedAt(9);

        store->succeeds = false;
        engine->Load(file);
        game.Frames(2);
        engine->Save(file, SavedAt(10));
        game.Frames(3);
        EXPECT_EQ(told.Take(), "load- save- ");

        store->succeeds = true;
        // Makes the engine read its preferences anew, as after a restart, so the rescue can't rest
        // on what was still in memory.
        Preferences::Unload();
        savesAgain ? engine->Save(file, SavedAt(10)) : engine->Load(file);
        game.Frames(3);
        EXPECT_EQ(told.Take(), savesAgain ? "save+ " : "load+ ");
        EXPECT_EQ(store->cloud[1], SavedAt(10));
        // Exactly one file: the cloud's old text is kept once, unchanged.
        const std::vector<std::string> kept = Files::List("Saves");
        ASSERT_EQ(kept.size(), 1u);
        EXPECT_EQ(Files::ReadText("Saves/" + kept[0]).content, SavedAt(9));
    }
}

TEST(HaoYouSaveEngine, APlainDocumentFromTheCloudBeatsAnOlderBackup)
{
    TestGame game;
    auto store = std::make_shared<ScriptedStore>();
    StoreSdk::Instance(store);
    StoreSdk::CurrentSdkState = StoreSdk::SdkStateType::Success;
    // With this setting file.Save and file.Load go through the store's engine, so the test covers
    // the whole way from a SaveFile to the cloud.
    HybridSaveEngine::Instance().ActiveSaveEngineSetting(
        std::make_shared<HybridSaveEngine::SaveEngineSetting>(
            HybridSaveEngine::SaveEngineSetting{Create<HaoYouSaveEngine>("cloud"), {}}));
    SaveFile& file = SaveFileStorage::Active();
    game.Frames(2);
    file.Save();
    game.Frames(2);

    SaveData later(SavedAt(7));
    // Far in the future, so that this document is later than the save made above, whatever the
    // clock says.
    later.GetJsonObject<SaveFile::MetaData>("meta_data")->LastSaveUtcDateTime(DateTime(9000, 1, 1));
    store->cloud[1] = later.Json();
    file.Load();
    game.Frames(2);
    // The game's own save has no hour, so 7 can only come from the cloud.
    EXPECT_EQ(file.Data()->GetInt("hour"), 7);
    EXPECT_TRUE(Files::List("Saves").empty());
}

TEST(StoreSdk, WithoutAStoreEverythingFailsInTheNextFrame)
{
    TestGame game;
    std::string told;
    StoreSdk::Instance().Start("game", true, [&](const StoreSdk::Answer& answer) { told += answer.message; });
    StoreSdk::Instance().ReadArchive(
        1, [&](const StoreSdk::Answer& answer, const auto&) { told += answer.message; });
    // Neither listener may be called from inside the call itself. Callers can rely on that order
    // with or without a store.
    EXPECT_EQ(told, "");
    game.Frames();
    // One message from Start and one from ReadArchive, joined without a space.
    EXPECT_EQ(told, "there is no storethere is no store");
}

// Runs each engine without its platform. They all call themselves unavailable, yet must bear every
// call, and they differ in what they report.
TEST(StoreSaveEngines, NoneFitsAndEachSaysHowItWent)
{
    TestGame game;
    SaveFile* file = &SaveFileStorage::Active();
    const struct
    {
        SaveEngine* engine;
        const char* told;
    } cases[] = {
        {Create<SteamCloudSaveEngine>(), "save+ load+ delete+ "},
        {Create<StoveSaveEngine>(), "save+ load+ delete+ "},
        {Create<TaptapSaveEngine>(), "save+ load+ delete+ "},
        {Create<WeGameSaveEngine>(), "save+ load+ delete+ "},
        {Create<GameCoreSaveEngine>(), "save+ load+ delete+ "},
        {Create<MobileCloudSaveEngine>(), "save+ load- delete+ "},
        {Create<HuaWeiSaveEngine>(), ""},
        {Create<NsSaveEngine>(), "save- load- delete- "},
    };
    // No frame passes between the calls and the check, so these engines answer at once or, with an
    // empty expectation, not at all.
    for (const auto& [engine, expected] : cases) {
        Told told(*engine);
        EXPECT_FALSE(engine->Available());
        engine->Install();
        engine->Save(file, "{}");
        engine->Load(file);
        engine->Delete(file);
        EXPECT_EQ(told.text, expected) << engine->Type().name;
    }
    EXPECT_EQ(HuaWeiSaveEngine::InstanceSaveDataJavaClassName(), "");

    int completed = 0;
    SteamCloudStorageAsyncSaver* saver = SteamCloudStorageProxy::SaveAsync(file, "{}");
    // The saver has not finished when SaveAsync returns, which leaves time to listen for its end.
    const EventToken token = saver->Completed.Add([&](SteamCloudStorageAsyncSaver*) { ++completed; });
    // Refs turn false when their object is destroyed, so they can still be asked after the frames
    // in which both objects remove themselves.
    const Ref<SceneObject> object = saver->object, installer = SceneObject::Make("installer");
    installer->Add<MobileCloudSaveEngine::Installer>();
    game.Frames(3);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(object);
    EXPECT_FALSE(installer);
}

namespace {

struct ScriptedConsole : ConsoleSaveData
{
    std::map<std::string, Bytes> files;
    // When false, Read finds nothing though Exists still says yes. That is how an engine can tell
    // an unreadable save from a missing one.
    bool isReadable = true;

    bool Exists(const std::string& folder, const std::string& file) override
    {
        return files.contains(folder + "/" + file);
    }
    std::optional<Bytes> Read(const std::string& folder, const std::string& file) override
    {
        const auto found = files.find(folder + "/" + file);
        return found == files.end() || !isReadable ? std::nullopt : std::optional(found->second);
    }
    bool Write(const std::string& folder, const std::string& file, const Bytes& bytes) override
    {
        files[folder + "/" + file] = bytes;
        return true;
    }
    bool Delete(const std::string& folder, const std::string& file) override
    {
        // The number of erased entries is 0 or 1, so deleting a missing file reports false.
        return files.erase(folder + "/" + file);
    }
};

}

TEST(ConsoleSaveEngines, KeepSavesInTheFoldersOfTheConsole)
{
    TestGame game;
    auto console = std::make_shared<ScriptedConsole>();
    ConsoleSaveData::Instance(console);
    PS4SaveDataProxySettings& settings = PS4SaveDataProxySettings::Instance();
    settings.defaultMounterSettings.dirName = "saves";
    settings.otherMounterSettings = {{"photos", 8, 1, 1}};
    EXPECT_EQ(PS4SaveDataMounter::GetByDirName("photos")->DirName(), "photos");
    // A name without settings gets the same mounter as no name at all, not null.
    EXPECT_EQ(PS4SaveDataMounter::GetByDirName("unknown"), PS4SaveDataMounter::GetByDirName(""));

    auto* engine = Create<PS4SaveEngine>("console");
    Told told(*engine);
    SaveFile* file = &SaveFileStorage::Active();
    engine->Save(file, "{\"a\":1}");
    EXPECT_EQ(told.Take(), "");
    game.Frames(2);
    engine->Load(file);
    game.Frames(2);
    EXPECT_EQ(told.Take(), "save+ load+ ");
    EXPECT_EQ(told.document, "{\"a\":1}");
    EXPECT_TRUE(console->files.contains("saves/default"));

    // From here each answer comes inside its call, so no frames are needed before the check.
    engine->asyncReadWrite = false;
    engine->Delete(file);
    engine->Load(file);
    // A save without a file has to be reported as failed, not to crash.
    engine->Save(nullptr, "{}");
    EXPECT_EQ(told.Take(), "delete+ load- save- ");
}

// Once a load has failed on a save that exists, the engine may replace it only after putting a
// copy aside. The three kinds are both ways of the PS4 engine and the Ns engine.
TEST(ConsoleSaveEngines, ReplaceWhatTheyCouldNotLoadOnlyWithACopyKept)
{
    for (const std::string kind : {"at once", "later", "mounted"}) {
        SCOPED_TRACE(kind);
        TestGame game;
        auto console = std::make_shared<ScriptedConsole>();
        ConsoleSaveData::Instance(console);
        SaveEngine* engine = Create<NsSaveEngine>();
        if (kind != "mounted")
            engine =
                Create<PS4SaveEngine>("console", [&](auto& made) { made.asyncReadWrite = kind == "later"; });
        Told told(*engine);
        SaveFile* file = &SaveFileStorage::Active();
        // Loads when given null and saves otherwise, then lists all files in the order of their
        // keys. So "[empty][house]" is the save followed by the copy kept beside it.
        const auto act = [&](const char* saved) {
            saved ? engine->Save(file, saved) : engine->Load(file);
            game.Frames(2);
            std::string all = told.Take();
            for (const auto& [name, bytes] : console->files)
                all += "[" + SaveDataUtils::BytesToDataString(bytes) + "]";
            return all;
        };
        EXPECT_EQ(act(nullptr), "load- ");
        // The load before failed as well, but there was nothing to lose, so this save makes no
        // copy.
        EXPECT_EQ(act("house"), "save+ [house]");
        console->isReadable = false;
        EXPECT_EQ(act(nullptr), "load- [house]");
        // The old save can't be read and so can't be copied. The engine gives up the new save
        // rather than the old one.
        EXPECT_EQ(act("empty"), "save- [house]");
        console->isReadable = true;
        EXPECT_EQ(act("empty"), "save+ [empty][house]");
        // The copy is made once. Later saves replace "empty" and leave "house" alone.
        EXPECT_EQ(act("bed"), "save+ [bed][house]");
    }
}
