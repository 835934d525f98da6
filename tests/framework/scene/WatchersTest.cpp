// What scenes hear of the program around them: options, saves, other scenes and consoles.
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/platforms/ConsoleSaveData.h"
#include "framework/saves/SavableAssets.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "tests/support/AssetGame.h"
#include "tests/support/Wired.h"

using namespace framework;

namespace {

// Keeps console files in memory, so a test can look at what the components stored. Files are keyed
// by name alone: the first argument is ignored, so calls that differ only in that share one entry.
class ConsoleInMemory : public ConsoleSaveData
{
public:
    std::map<std::string, Bytes> files;
    std::string preferencesTitle;

    std::optional<Bytes> Read(const std::string&, const std::string& file) override
    {
        // The check comes before the indexing because operator[] would insert an empty entry for
        // an unknown name, and Exists would then report a file that was never written.
        return files.contains(file) ? std::optional(files[file]) : std::nullopt;
    }
    bool Write(const std::string&, const std::string& file, const Bytes& bytes) override
    {
        files[file] = bytes;
        return true;
    }
    bool Exists(const std::string&, const std::string& file) override { return files.contains(file); }
    bool Delete(const std::string&, const std::string& file) override { return files.erase(file); }
    void NamePreferences(const std::string& title, const std::string&, const std::string&) override
    {
        preferencesTitle = title;
    }
};

// Neither the lookup nor the cast is checked, so the path must name an existing asset that is a T.
template<class T>
T& AssetAt(const char* path)
{
    return *Assets::Find(path, TypeOf<T>())->template As<T>();
}

}

TEST(OptionsChangedDetector, KnowsWhetherAnythingIsOtherThanWhenItAppeared)
{
    AssetGame game({{"volume", "$type: SavableIntAsset"}},
        "- {name: Options, id: options, components: [BoolBehaviour, OptionsChangedDetector: "
        "{optionSavableAssets: [volume], hasChanged: $options/BoolBehaviour}]}\n");
    // The value is compared with the one found when the detector appeared, not with the previous
    // one: 3 sets the flag and the return to 0 clears it. Ending on 5 leaves the flag set for the
    // step below.
    for (const int volume : {0, 3, 0, 5}) {
        AssetAt<SavableIntAsset>("volume").Value(volume);
        game.Frames();
        EXPECT_EQ(NumberOn("Options"), volume != 0) << volume;
    }
    // Coming back makes 5 the new starting value, so the flag is 0 although the volume never
    // returned to 0.
    game.Find("Options")->Active(false);
    game.Find("Options")->Active(true);
    game.Frames();
    EXPECT_EQ(NumberOn("Options"), 0);
}

TEST(SaveWatchers, WaitForTheLoadAndTellOfASavedText)
{
    AssetGame game({{"motto", "{$type: SavableStringAsset, defaultValue: later}"}}, Wired(R"(
- {name: Motto, components: [SavableStringAssetEventTrigger: {savableStringAsset: motto, onValueChange: @value}]}
- {name: Loads, components: [SaveFileNumberSync]}
- {name: Wait, components: [SaveEngineWaitLoadedCommand]}
- {name: Debugger, components: [SaveFileDebugger: {onToJson: @value}]}
)"));
    // The command starts before the save engine is initialized, so it must still be running after
    // five frames; Initialize is what lets it end.
    Order("Wait", "Execute");
    game.Frames(5);
    EXPECT_EQ(Overheard(), "later");
    EXPECT_TRUE(game.Get<RoutineCommandBehavior>("Wait")->IsExecuting());
    HybridSaveEngine::Initialize();
    game.Frames(5);
    EXPECT_FALSE(game.Get<RoutineCommandBehavior>("Wait")->IsExecuting());
    EXPECT_GE(NumberOn("Loads"), 1);

    SavableStringAsset& motto = AssetAt<SavableStringAsset>("motto");
    motto.Value("now");
    EXPECT_EQ(Overheard(), "now");
    Order("Debugger", "ToJson");
    // The text has to be taken before the next change, since that is overheard as well. Reading it
    // back turns "never" into "now" again.
    const std::string copied = Overheard();
    motto.Value("never");
    Order("Debugger", "ReadJson", copied);
    EXPECT_EQ(motto.Value(), "now");
}

TEST(SwitchConditionActiveScene, SwitchesWhenAnotherSceneTakesOver)
{
    TestGame game(Wired(R"(
- name: Watcher
  components:
  - SwitchConditionActiveScene
  - Switch: {onWhenMetCondition: {triggerEvent: @cellar}}
)"));
    const std::string cellar = TestGame::Write("cellar", "");
    game.Get<SwitchConditionValueInList<std::string>>("Watcher")->activeValues = {cellar};
    // Loading replaces the scene, so the watcher and the object that records its event both have
    // to outlive it.
    KeepAcrossLoads(game.Find("Watcher"));
    KeepAcrossLoads(game.Find("Eavesdropper"));
    game.Frames();
    EXPECT_EQ(Overheard(), "");
    Scenes::Load(cellar);
    game.Frames(2);
    EXPECT_EQ(Overheard(), "cellar");
}

TEST(ObjectConditions, SwitchByWhatTheyWereGiven)
{
    TestGame game(
        "- {name: Key, id: key}\n- {name: Spoon}\n- {name: Empty, components: [SwitchConditionIsNull]}\n"
        "- {name: Fits, components: [SwitchConditionObjects: {activeValues: [$key]}]}\n");
    // No object is called Nothing, so that round hands over an empty reference: it meets Empty,
    // Key meets Fits, and Spoon meets neither.
    for (const std::string name : {"Key", "Spoon", "Nothing"}) {
        for (const char* condition : {"Empty", "Fits"})
            Order(condition, "CurrentObject", Ref<EngineObject>(game.Find(name)));
        EXPECT_EQ(IsMetOn("Empty"), name == "Nothing");
        EXPECT_EQ(IsMetOn("Fits"), name == "Key");
    }
}

TEST(IntBehaviourEventTrigger, AnswersToItsOlderNames)
{
    TestGame game(Wired(R"(
- name: Count
  components:
  - IntBehaviour: {currentValue: 1, maxValue: 4}
  - IntBehaviourEventTrigger: {invokeEventOnAwake: false, targetValue: 3, valueDecrease: @value, valueIncrease: @value, onMaxReached: @full, onAboveOrEqualTarget: @above, onBelowTarget: @below}
)"));
    game.Frames();
    // From 1, the step to 2 tells only of +1, as it stays below the target 3. The step to 4 tells
    // of +2, the maximum and the passed target; the step to 1 tells of -3 and of falling below.
    // The events carry the change, not the new value.
    for (const float value : {2, 4, 1})
        game.Get<NumberBehaviour>("Count")->ValueAsFloat(value);
    EXPECT_EQ(Overheard(), "1 2 full above -3 below");
}

TEST(GlobalScreenTraisitionCommand, CoversTheScreenForAWhile)
{
    TestGame game("- {name: Blink, components: [GlobalScreenTraisitionCommand: {transitionType: InAndOut, "
                  "inAndOutWaitTime: 1}]}\n");
    Order("Blink", "Execute");
    game.Frames(60);
    EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateIn());
    game.Frames(90);
    EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateOut());
    EXPECT_FALSE(game.Get<RoutineCommandBehavior>("Blink")->IsExecuting());
}

TEST(AutoDestructParticleSystem, WaitsForTheLastParticle)
{
    TestGame game("- {name: Dust, components: [ParticleSystem: {lifetime: {low: 0.5, high: 1}}, "
                  "AutoDestructParticleSystem: {delay: 0.5}]}\n");
    // A particle lives at most 1 second, or 60 frames, and the delay adds 30. At frame 80 the
    // system has therefore stopped while its object remains; by frame 100 that is gone too.
    game.Frames(80);
    ASSERT_TRUE(game.Find("Dust"));
    EXPECT_FALSE(game.Get<ParticleSystem>("Dust")->IsPlaying());
    game.Frames(20);
    EXPECT_FALSE(game.Find("Dust"));
}

TEST(MaterialEffects, ChangeOnlyTheirOwnCopy)
{
    TestGame game("- {name: Glass, components: [MeshRenderer, OverrideRenderQueue, MaterialPropertyAnimator: "
                  "{propertyName: _Cutoff, valueByTime: [[0, 0], [0.5, 0.8]]}]}\n");
    Renderer& glass = *game.Get<Renderer>("Glass");
    Material* shared = Material::Make("Lit");
    glass.SharedMaterial(shared);
    // 15 frames are 0.25 seconds, half of the curve's 0.5, which gives half of 0.8.
    game.Frames(15);
    EXPECT_NEAR(glass.SharedMaterial()->Float("_Cutoff"), 0.4f, 0.05f);
    EXPECT_EQ(glass.SharedMaterial()->RenderQueue(), 3001);
    // The effects work on a copy that they put on the renderer, so the material handed to it,
    // which other renderers may use, keeps its values.
    EXPECT_EQ(shared->Float("_Cutoff"), 0);
    EXPECT_NE(shared->RenderQueue(), 3001);
}

TEST(ConsoleComponents, NameThePreferencesAndTryTheSaveData)
{
    AssetGame game(
        {{"title", "{$type: LocalizationTextAsset, textByLanguages: [{text: Options}]}"}}, Wired(R"(
- {name: Titles, active: false, components: [SetPS4PreferencesTitles: {title: {textAsset: title}, autoDestroyTarget: SceneObject}]}
- {name: Late, components: [GameCorePreferencesInitializer]}
- {name: Tester, id: tester, components: [UiText: {text: hello}, PS4SaveDataProxyTest: {textSource: $tester/UiText, textFileName: note, onTextLoaded: @value}]}
)"));
    LogRecorder quiet;
    const auto console = std::make_shared<ConsoleInMemory>();
    ConsoleSaveData::Instance(console);
    // Titles starts inactive so that it wakes only after the in-memory console is in place.
    game.Find("Titles")->Active(true);
    Order("Late", "OnPreferencesInit");
    game.Frames(2);
    EXPECT_EQ(console->preferencesTitle, "Options");
    EXPECT_FALSE(game.Find("Titles"));
    EXPECT_EQ(game.Find("Late")->GetAll<Component>().size(), 1u);
    for (const bool isAsync : {false, true}) {
        // The first load finds no file and tells nothing, the second tells of the saved text, and
        // the deletion empties the console for the asynchronous round. A single "hello" in each
        // round depends on all of this.
        for (const char* deed : {"LoadText", "SaveText", "LoadText", "DeleteFiles"}) {
            Order("Tester", deed, isAsync);
            game.Frames(10);
        }
        EXPECT_EQ(Overheard(), "hello");
    }
}
