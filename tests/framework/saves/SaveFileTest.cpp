/*
 * Checks the way of a save file through its engine: installing, loading, saving, deleting, and the
 * commands that start these from a scene. A scripted engine stands in for a real store; it logs
 * each request and answers at once or when the test says so, which makes late, failed and missing
 * answers repeatable. The fixtures make it the active engine through Use() and collect the file's
 * events in one string. Further tests cover slots, play time, clearing, the choice of engine by
 * platform and the simple engines.
 */
#include "framework/languages/Localization.h"
#include "framework/saves/SavableAssets.h"
#include "framework/saves/SaveSeal.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "framework/saves/engines/SimpleSaveEngines.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Answers when and how the test wants.
class ScriptedSaveEngine : public SaveEngine
{
public:
    std::string log;
    // What Load() hands out; Save() overwrites it, so tests also read it to see what was stored.
    std::string text = R"({"ints":{"keys":["coins"],"values":[7]}})";
    bool succeeds = true;
    bool waits = false;
    // Answers held back while waits is true, oldest first.
    std::vector<std::function<void()>> answers;

    void Answer()
    {
        // Taken out of the list before it is called, because an answer may start the next request,
        // as installing leads to loading, and that adds to the same list. At least one answer must
        // be waiting.
        const auto answer = answers.front();
        answers.erase(answers.begin());
        answer();
    }

    bool Available() const override { return true; }
    void Save(SaveFile* file, const std::string& saved) override
    {
        text = saved;
        // The file is captured by value, but succeeds is read through this when the answer runs,
        // so its value at that moment counts, not the one at the request.
        End("save", [=, this] { OnSaveCompleted({file, succeeds, "saved"}); });
    }
    void Load(SaveFile* file) override
    {
        End("load", [=, this] { OnLoadCompleted({file, succeeds, "loaded"}, succeeds ? text : ""); });
    }
    void Delete(SaveFile* file) override
    {
        End("delete", [=, this] { OnDeleteCompleted({file, succeeds, ""}); });
    }

protected:
    void DoInstall() override
    {
        End("install", [this] { OnInstallationCompleted(succeeds); });
    }

private:
    // The request is logged before it is answered. Without waits the answer runs inside the call,
    // so the caller sees the result on return.
    void End(const char* operation, std::function<void()> answer)
    {
        log += std::string(operation) + " ";
        waits ? answers.push_back(std::move(answer)) : answer();
    }

    DESCRIBE(ScriptedSaveEngine, SaveEngine, ())
};

struct SaveFiles : testing::Test
{
    // Members are built in this order, so the game is up before the active file and the hybrid
    // engine are asked for.
    TestGame game;
    SaveFile& file = SaveFileStorage::Active();
    HybridSaveEngine& hybrid = HybridSaveEngine::Instance();
    ScriptedSaveEngine* engine = Create<ScriptedSaveEngine>("scripted");
    std::string told;
    std::vector<EventToken> tokens;

    SaveFiles()
    {
        for (auto* event : {&file.LoadCompleted, &file.SaveCompleted, &file.DeleteCompleted})
            tokens.push_back(event->Add([this](SaveFile*, bool success, const std::string& message) {
                // A success with the message "saved" adds "+saved ", a failure "-saved ".
                told += (success ? "+" : "-") + message + " ";
            }));
    }
    // With the default and an engine that doesn't wait, installing and loading are both done when
    // this returns.
    void Use(bool autoInstallAndLoad = true)
    {
        hybrid.ActiveSaveEngineSetting(std::make_shared<HybridSaveEngine::SaveEngineSetting>(
            HybridSaveEngine::SaveEngineSetting{engine, {}, autoInstallAndLoad}));
    }
};

}

TEST_F(SaveFiles, AreLoadedOnceWhenTheirEngineIsInstalled)
{
    EXPECT_EQ(file.LoadedTimes(), 1) << "before the first scene";
    EXPECT_EQ(hybrid.ActiveSaveEngine()->Type().name, "LocalFileSaveEngine");
    std::string states;
    tokens.push_back(hybrid.StateChanged.Add([&](SaveEngine*, SaveEngine::StateTypes now,
                                                 SaveEngine::StateTypes) { states += ToText(now) + " "; }));
    engine->waits = true;
    Use();
    EXPECT_EQ(engine->log, "install ");
    // The first answer ends the installation, which queues the load; the second one ends that
    // load.
    engine->Answer();
    engine->Answer();
    EXPECT_EQ(engine->log, "install load ");
    EXPECT_EQ(told, "+loaded ");
    EXPECT_EQ(states, "NotInstalled Installing Installed ");
    EXPECT_EQ(file.Data()->GetInt("coins"), 7);

    // Already installed, so no second request reaches the engine.
    hybrid.Install();
    EXPECT_EQ(engine->log, "install load ");
    engine->succeeds = false;
    // A failed load counts too: one before the first scene, one from the scripted engine, and this
    // makes three.
    file.Load();
    engine->Answer();
    EXPECT_EQ(told, "+loaded -loaded ");
    EXPECT_FALSE(file.Data()->HasInt("coins")) << "without a save it begins anew";
    EXPECT_EQ(file.LoadedTimes(), 3);
}

TEST_F(SaveFiles, HearEachAnswerOnce)
{
    Use();
    told.clear();
    engine->waits = true;
    file.Save();
    file.Save();
    // Its save waits behind the two of the first file. The third answer belongs to it and must not
    // show up in told.
    SaveFile* other = Create<SaveFile>("other");
    other->Save();
    engine->Answer();
    EXPECT_EQ(told, "+saved ");
    engine->Answer();
    engine->Answer();
    EXPECT_EQ(told, "+saved +saved ");

    // Emptied first, so that the one .dat file counted below comes from the unreadable text.
    Files::DeleteFolder("Saves");
    // The engine reports success, yet the file tells a failure because the text can't be read.
    engine->text = "no document";
    file.Load();
    engine->Answer();
    EXPECT_EQ(told.substr(0, 16), "+saved +saved -[") << told;
    EXPECT_EQ(Files::List("Saves", ".dat").size(), 1u) << "what can't be read is kept";
    file.Data()->SetInt("coins", 1);
    // Success with empty text leaves the data as it is, unlike a failed load, which empties it.
    engine->text = "";
    file.Load();
    engine->Answer();
    EXPECT_EQ(file.Data()->GetInt("coins"), 1) << "a store that has nothing yet takes nothing away";
}

TEST_F(SaveFiles, CountTheTimePlayed)
{
    Use();
    file.ResetPlayTimeCounter();
    auto playFor = [&](int frames) {
        game.Frames(frames);
        file.Save();
        return file.RootMetaData().playTimeInSeconds;
    };
    // At 60 frames a second, 150 frames are 2.5 seconds, rounded to 2. With 210 more it is 360
    // frames, or 6 seconds.
    EXPECT_EQ(playFor(150), 2) << "halves go to the even second";
    EXPECT_EQ(playFor(210), 6);
    // Holds only if the clock reads the same at the save and here.
    EXPECT_EQ(file.RootMetaData().LastSaveUtcDateTime(), DateTime::UtcNow());
    EXPECT_EQ(SaveData(engine->text).JsonOf("meta_data"),
        R"({"lastSaveUtcDateTimeBinaryString":")" + DateTime::UtcNow().ToBinaryText() +
            R"(","playTimeInSeconds":6})");
    // Null data gives a fixed default date instead of failing.
    EXPECT_EQ(SaveFile::GetMetaDataFromSaveData(nullptr).LastSaveUtcDateTime(), DateTime(1985, 5, 9));
}

TEST_F(SaveFiles, HaveSlotsAndGoBackToWhatWasSaved)
{
    Use();
    SavableInt stars("stars");
    file.ActiveSlotName("A");
    stars.Value(3);
    file.Save();
    // A slot is a record of its own inside the file's document, under "slot-" and its name, so two
    // documents are unpacked to reach stars.
    EXPECT_EQ(SaveData(SaveData(engine->text).JsonOf("slot-A")).GetInt("stars"), 3);
    stars.Value(4);
    file.RevertUnsavedChanges();
    EXPECT_EQ(stars.Value(), 3);
    // Without a slot name the value is looked up outside slot A, where stars was never set.
    file.ActiveSlotName("");
    EXPECT_EQ(stars.Value(), 0);
}

TEST(SaveFile, KeepsWhatBelongsToThePlayerWhenItIsCleared)
{
    // Without the game's own settings, by which the language lies among the preferences.
    Assets::ContentFolder("/nonexistent");
    TestGame game;
    SaveFile& file = SaveFileStorage::Active();
    auto* volume = Create<SavableIntAsset>("volume");
    volume->Value(5);
    // This reference is used again after Clear(), which therefore has to empty the same object
    // rather than replace it.
    SaveData& data = *file.Data();
    data.SetInt("coins", 9);
    data.SetString("player", "Wim");
    data.jsonStrings.Set("friends", R"({"names":["Bea"]})");
    Localization::CurrentLanguage(LocalizationLanguageTypes::English);
    // Null assets are skipped. A missing float key comes back as 0.0, while a missing record key
    // leaves no entry. The language survives without being listed, and coins, listed nowhere, is
    // gone.
    file.valuesProtector.savableIntAssets = {volume, nullptr};
    file.valuesProtector.stringKeys = {"player"};
    file.valuesProtector.floatKeys = {"missing"};
    file.valuesProtector.jsonKeys = {"friends", "missing"};

    file.Clear();
    EXPECT_EQ(volume->Value(), 5);
    EXPECT_EQ(data.Json(),
        R"({"ints":{"keys":["volume","loc_lang"],"values":[5,0]},"floats":{"keys":["missing"],"values":[0.0]},)"
        R"("strings":{"keys":["player"],"values":["Wim"]},)"
        R"("jsonStrings":{"keys":["friends"],"values":["{\"names\":[\"Bea\"]}"]}})");
    // Ends the override, so that later tests don't run with the missing folder.
    Assets::ContentFolder("");
}

TEST(SaveEngines, AreChosenByPlatform)
{
    TestGame game;
    auto* hybrid = Create<HybridSaveEngine>("hybrid");
    // Gives each named engine one platform and returns the name of the engine picked. A match with
    // the running platform wins, otherwise the first setting; an empty list still yields an
    // engine.
    auto chosen = [&](std::vector<std::pair<const char*, Platform>> settings) {
        hybrid->engineSettings.clear();
        for (const auto& [name, platform] : settings)
            hybrid->engineSettings.push_back(std::make_shared<HybridSaveEngine::SaveEngineSetting>(
                HybridSaveEngine::SaveEngineSetting{Create<TempSaveEngine>(name), {platform}, false}));
        hybrid->ActiveSaveEngineSetting(hybrid->AutoSelectSaveEngineSetting());
        return hybrid->ActiveSaveEngine()->Name();
    };
    EXPECT_EQ(chosen({{"console", Platform::PS4}, {"desktop", Platform::Linux}}), "desktop");
    EXPECT_EQ(chosen({{"console", Platform::PS4}, {"phone", Platform::Android}}), "console");
    EXPECT_EQ(chosen({}), "TempSaveEngine");
}

TEST(SaveEngines, SimpleOnesGiveBackWhatTheyGot)
{
    TestGame game;
    auto* file = Create<SaveFile>("memories");
    for (SaveEngine* engine : std::initializer_list<SaveEngine*>{
             Create<PreferencesSaveEngine>("preferences"), Create<TempSaveEngine>("temp")})
    {
        std::string told;
        auto loaded =
            engine->LoadCompleted.Add([&](SaveEngine*, const SaveEngine::Result& result,
                                          const std::string& text) { told += ToText(result) + text + "\n"; });
        auto deleted = engine->DeleteCompleted.Add(
            [&](SaveEngine*, const SaveEngine::Result& result) { told += ToText(result.success) + " "; });
        engine->Save(file, "{}");
        // These engines answer within the call, so told can be checked without running frames. The
        // second delete finds nothing left and reports False.
        engine->Load(file);
        engine->Delete(file);
        engine->Delete(file);
        EXPECT_EQ(told, "Success{}\nTrue False ") << engine->Name();
        told.clear();
        engine->Load(file);
        EXPECT_EQ(told.substr(0, 16), "Fail (message = ") << engine->Name();
    }
}

namespace {

// Good and Bad go on executing once called, which leaves a trace of the branch that Load took.
constexpr const char* commands = R"(
- name: Load
  components: [{SaveEngineLoadCommand: {timeLimit: 1, onSuccess: [{target: $good, call: Execute}],
      onFail: [{target: $bad, call: Execute}]}}]
- name: Save
  components: [{SaveEngineSaveCommand: {waitSavingComplete: true}}]
- {name: Good, id: good, components: [HangOnCommand]}
- {name: Bad, id: bad, components: [HangOnCommand]}
)";

struct SaveCommands : SaveFiles
{
    RoutineCommandBehavior* Command(const char* name) { return game.Get<RoutineCommandBehavior>(name); }
    SaveCommands()
    {
        // The base fixture is already built here, but the engine isn't active until a test calls
        // Use().
        Scenes::Load(TestGame::Write("commands", commands));
        game.Frames(2);
    }
};

}

TEST_F(SaveCommands, LoadAndSayHowItWent)
{
    Use(false);
    Command("Load")->Execute();
    EXPECT_FALSE(Command("Load")->IsExecuting()) << "all is done within the call";
    EXPECT_EQ(engine->log, "install load ");
    EXPECT_TRUE(Command("Good")->IsExecuting());

    // The engine is installed by now, so just the load is left hanging. The limit of 1 runs out
    // between frame 50 and frame 65. Good still executes from the first half, so Bad is the one to
    // check.
    engine->waits = true;
    Command("Load")->Execute();
    game.Frames(50);
    EXPECT_TRUE(Command("Load")->IsExecuting());
    game.Frames(15);
    EXPECT_FALSE(Command("Load")->IsExecuting()) << "the engine never answers";
    EXPECT_TRUE(Command("Bad")->IsExecuting());
}

TEST_F(SaveCommands, SaveWhatWasPlayedThoughTheEngineComesLate)
{
    file.Data()->SetInt("coins", 100);
    engine->waits = true;
    Use(false);
    // Switched on after the setting became active, so nothing is installed yet; the Save command
    // starts the installation, after which a load would normally follow.
    hybrid.ActiveSaveEngineSetting()->autoInstallAndLoad = true;
    Command("Save")->Execute();
    engine->Answer();
    game.Frames(2);
    EXPECT_EQ(engine->log, "install save ") << "loading would replace what was played";
    EXPECT_TRUE(Command("Save")->IsExecuting());
    engine->Answer();
    game.Frames(2);
    EXPECT_FALSE(Command("Save")->IsExecuting());
    // The engine's text began with 7 coins, so 100 can come from the played data alone.
    EXPECT_EQ(SaveData(engine->text).GetInt("coins"), 100);
}
