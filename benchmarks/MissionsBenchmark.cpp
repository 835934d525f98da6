/*
 * Measures dealing the cards of a story, a frame of playing a card, and reading and keeping a
 * photo. Each benchmark first makes a StoryScene, which begins the story without a window, lets it
 * run for some frames, and puts things back when it goes out of scope. Its helpers also put props
 * into the room and tell how many scene objects were made in between. Preparation comes before the
 * timed loop or is taken out by pausing the clock. The card and the photo each have a yardstick, a
 * smaller case to compare the full one with.
 */
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Rendering.h"
#include "engine/rendering/Texture.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/StartUp.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

#include <benchmark/benchmark.h>

using namespace game;

namespace {

/// The scene of a story, without a window, around one benchmark.
struct StoryScene
{
    explicit StoryScene(const char* name)
    {
        Scenes::End();
        StartUp::Headless().Begin();
        Log::Enabled(false);
        Scenes::Begin(name);
        // Two frames pass before the current story is asked for. It is marked as decorated before
        // the longer run, so that those 180 frames already go by the mark.
        Frames(2);
        TempGameData::CurrentStory()->MarkHasPlayedDeco();
        Frames(180);
    }
    // Runs on an early return after SkipWithError as well, so a skipped benchmark doesn't leave
    // its frame loop running or the log switched off for the next one.
    ~StoryScene()
    {
        FrameLoop::Quit();
        Log::Enabled(true);
    }

    static void Frames(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            FrameLoop::Run(StartUp::Current().frameDelta);
    }

    template<class T>
    static T* Load(const std::string& path)
    {
        // The word template is needed because the type of the expression depends on T. Without it
        // the < would be read as a comparison.
        return Assets::Find(path, TypeOf<T>())->template As<T>();
    }

    /// Things that the cards have roles for, where they touch nothing.
    static std::vector<GameEntity*> Clutter(int count)
    {
        const char* things[] = {"small/apple/0_apple", "small/can/0_can", "small/sock/0_sock",
            "small/duck/0_duck", "middling/cushion/1_cushion"};
        std::vector<GameEntity*> props;
        // Ten columns and five rows make a layer of 50, and the layers are 0.7 apart. Prop 123
        // stands in column 3, row 2 and layer 2, at x -1.1, y 2.4 and z -0.4. The whole-number
        // divisions have to come before the multiplication by a fraction.
        for (int i = 0; i < count; ++i)
            props.push_back(
                Load<Merchandise>(std::string("props/") + things[i % std::size(things)])
                    ->InstantiateTemplateAt(
                        Vec3(i % 10 * 0.7f - 3.2f, 1 + i / 50 * 0.7f, i / 10 % 5 * 0.8f - 2), true));
        return props;
    }

    /// The number that the next thing will get.
    static uint32_t NextId()
    {
        // The probe uses up a number itself, so two calls differ even if nothing was made between
        // them. Callers have to take that off.
        SceneObject* probe = SceneObject::Make("probe");
        const uint32_t id = probe->Id();
        DestroyNow(probe);
        return id;
    }
};

/// After the first deal nothing is made.
void DealingInAHouseOf200Props(benchmark::State& state, const char* story)
{
    StoryScene scene(story);
    scene.Clutter(200);
    StoryMissionDesignStorage& deck = *StoryMissionDesignStorage::OfCurrentStory();
    // This is the first deal. It comes before the numbers are read and the clock runs, so what it
    // makes isn't counted.
    state.counters["cards"] = static_cast<double>(deck.GetCurrentStoryMissionDesigns().size());
    // Two probes in a row show how far one probe moves the numbers on. If they give 500 and 501,
    // ofProbe is 1, and a later pair of 700 and 704 means 704 - 700 - 1 = 3 things made.
    const uint32_t first = scene.NextId(), ofProbe = scene.NextId() - first;
    uint32_t made = 0;
    for (auto _ : state) {
        state.PauseTiming();
        scene.Frames(); // What is playable is kept for a frame.
        const uint32_t before = scene.NextId();
        state.ResumeTiming();
        benchmark::DoNotOptimize(deck.GetCurrentStoryMissionDesigns());
        made += scene.NextId() - before - ofProbe;
    }
    // The sum over all iterations, not the number for one deal.
    state.counters["things made"] = made;
}
BENCHMARK_CAPTURE(DealingInAHouseOf200Props, morning, "Morning")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20);
BENCHMARK_CAPTURE(DealingInAHouseOf200Props, aunt, "Aunt")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(DealingInAHouseOf200Props, marrow, "Marrow")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(DealingInAHouseOf200Props, attic, "Attic")->Unit(benchmark::kMillisecond)->Iterations(20);

/// A whole frame of play, with the card's list and labels. The yardstick is a card with one child that only
/// says something.
void FrameOfACard(benchmark::State& state, std::vector<std::string> children)
{
    StoryScene scene("Morning");
    const std::vector<GameEntity*> props = scene.Clutter(10);
    auto* card = Create<StoryMissionDesign>("card");
    // The indexes are filled in below from the objectives of the children, so those a new card may
    // start with have to go.
    card->keyMissionObjectiveIndexes.clear();
    // Counts the objectives over the whole card and also picks their props. If the first child had
    // two objectives and the second one, they would get the indexes 0, 1 and 2, and a prop each.
    // The children together can have no more objectives than there are props, which is ten.
    int named = 0;
    for (const std::string& name : children) {
        auto& child = card->designsGroups.emplace_back();
        child.templateDesign = scene.Load<MissionDesign>("missions/children/" + name);
        // Adds overrides until the child has as many as its template has objectives, so a child
        // without objectives gets none.
        while (child.overrideObjectiveDesigns.size() < child.templateDesign->ObjectiveDesigns().size()) {
            card->keyMissionObjectiveIndexes.push_back(named);
            child.overrideObjectiveDesigns.push_back(std::make_shared<GameEntityObjectiveDesign>(
                std::make_shared<GameEntityObjective>(props[named++])));
        }
    }
    // The controller gets the card before the director enters PrepareMission, so that the card is
    // there when the mission is prepared.
    GameMissionController::Instance()->SetupStoryMissionDesign(card);
    GameDirector::Instance()->GotoState(GameDirectorStateType::PrepareMission);
    scene.Frames(10);
    if (StoryMission* mission = GameMissionController::MissionInScene())
        mission->OverrideProgress(0);
    scene.Frames(900);
    // Asked only after the 900 frames. If the mission ended or didn't start by then, the loop
    // would measure something other than a card in play.
    if (GameDirector::InstanceCurrentStateType() != GameDirectorStateType::DoMission)
        return state.SkipWithError("the card isn't being played");
    const Allocations allocations;
    for (auto _ : state)
        scene.Frames();
    allocations.Report(state);
}
BENCHMARK_CAPTURE(FrameOfACard, three_children, {"on", "hide", "roam"})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(2000);
BENCHMARK_CAPTURE(FrameOfACard, yardstick, {"say"})->Unit(benchmark::kMillisecond)->Iterations(2000);

/// What it takes of the main thread to read the picture that a camera has drawn and to hand it over to be
/// written. The yardstick only reads it.
void KeepingAPhoto(benchmark::State& state, bool isKept)
{
    StoryScene scene("Morning");
    // The scene was begun headless, so drawing has to be started here for the camera to have a
    // picture.
    if (!Rendering::Begin(Rendering::Mode::Offscreen))
        return state.SkipWithError("nothing can be drawn here");
    RenderTexture* picture = RenderTexture::Make(747, 420);
    Camera::Main()->Target(picture);
    Camera::Main()->Render();
    // Drawn once and left active, so that the loop reads the same picture again and again and no
    // drawing is timed.
    RenderTexture::Active(picture);
    StoryMissionDesignPlayRecord record("benchmark");
    for (auto _ : state) {
        Texture2D* photo = Texture2D::Make(560, 420, false);
        // Takes the middle of the picture in the shape of 4 to 3: of 747 columns 93 are left out
        // on the left and 747 - 93 - 560 = 94 on the right.
        photo->ReadPixels({93, 0, 560, 420});
        if (isKept)
            record.PhotoTexture(DevelopPhoto(photo));
        DestroyNow(photo);
        state.PauseTiming();
        // Waits for the writing with the clock stopped. Otherwise work left over from one photo
        // would pile up and could slow the next, and the result would no longer be the main
        // thread's share alone.
        BackgroundWork::Finish();
        state.ResumeTiming();
    }
    Rendering::End();
}
BENCHMARK_CAPTURE(KeepingAPhoto, whole, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(50);
BENCHMARK_CAPTURE(KeepingAPhoto, yardstick, false)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(50);

}
