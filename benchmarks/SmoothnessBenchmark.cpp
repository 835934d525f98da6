// No frame stutters, however full the house is and whatever is drawn for the first time.
#include "benchmarks/Allocations.h"
#include "benchmarks/FirstStory.h"
#include "engine/core/Copy.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Rendering.h"
#include "engine/text/Format.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/Story.h"
#include "game/stories/StorySettings.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include <filesystem>
#include <fstream>
#include <iterator>

using namespace game;
using namespace FirstStory;

namespace {

double ThreadMilliseconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double ResidentMegabytes()
{
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

/// Draws in memory while it lives, once the screen is watched.
struct Offscreen
{
    StartUp start = StartUp::Headless();

    Offscreen(int height, bool hasGraphicsCard)
    {
        start.screen->width = height * 16 / 9;
        start.screen->height = height;
        start.device->hasGraphicsCard = hasGraphicsCard;
        Rendering::Begin(Rendering::Mode::Offscreen);
        Rendering::isScreenWatched = false;
    }
    ~Offscreen()
    {
        FrameLoop::Quit();
        Rendering::End();
        Rendering::isScreenWatched = true;
    }
};

/// Two hundred small things of every kind, all in the room that he is in.
std::vector<Rigidbody*> FillTheRoom()
{
    std::vector<std::string> kinds = Assets::Paths();
    std::erase_if(kinds, [](const std::string& path) { return !path.starts_with("props/small/"); });
    std::vector<Rigidbody*> bodies;
    for (int i = 0; i < 200; ++i) {
        const Vec3 place{
            -3.4f + 0.75f * float(i % 10), 1 + 0.7f * float(i / 70), -2.6f + 0.65f * float(i / 10 % 7)};
        const auto* kind = Assets::Find(kinds[i % kinds.size()], TypeOf<SceneObject>())->As<SceneObject>();
        bodies.push_back(Instantiate(kind, place, Quat())->GetBelow<Rigidbody>());
    }
    Frames(15 * 60);
    return bodies;
}

enum class Stir
{
    Resting,
    Crawling,
    Flying
};

void AFrameOfAFullHouse(benchmark::State& state, Stir stir)
{
    if (!BeginMission())
        return state.SkipWithError("no mission begins");
    const std::vector<Rigidbody*> bodies = FillTheRoom();
    if (stir != Stir::Resting)
        Press("key: D, state: down");
    Frames(60);
    RandomGenerator chance;
    int number = 0;
    const Allocations allocations;
    for (auto _ : state) {
        if (stir == Stir::Flying && number++ % 60 == 0)
            for (Rigidbody* body : bodies)
                body->Velocity(chance.InsideUnitSphere() * 2 + Vec3::Up * 4);
        Frames(1);
    }
    allocations.Report(state);
    state.counters["MB"] = ResidentMegabytes();
}
BENCHMARK_CAPTURE(AFrameOfAFullHouse, resting, Stir::Resting)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10 * 60);
BENCHMARK_CAPTURE(AFrameOfAFullHouse, crawling, Stir::Crawling)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(30 * 60);
BENCHMARK_CAPTURE(AFrameOfAFullHouse, flying, Stir::Flying)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10 * 60);

/// Of two frames, as the mirror draws the room in every second one.
int MostTriangles()
{
    Frames(1);
    const int first = Rendering::LastFrame().triangles;
    Frames(1);
    return std::max(first, Rendering::LastFrame().triangles);
}

void TrianglesOfAFullRoom(benchmark::State& state)
{
    const Offscreen screen(720, true);
    if (!BeginMission(screen.start))
        return state.SkipWithError("no mission begins");
    FillTheRoom();
    Rendering::isScreenWatched = true;
    for (auto _ : state) {
        const float bias = std::exchange(RenderSettings::Current()->detailBias, 1e6f);
        state.counters["in all detail"] = MostTriangles();
        RenderSettings::Current()->detailBias = bias;
        state.counters["triangles"] = MostTriangles();
        state.counters["for shadows"] = Rendering::LastFrame().shadowTriangles;
    }
}
BENCHMARK(TrianglesOfAFullRoom)->Unit(benchmark::kMillisecond)->Iterations(1);

void AFrameWithoutAGraphicsCard(benchmark::State& state)
{
    const Offscreen screen(720, false);
    if (!BeginMission(screen.start))
        return state.SkipWithError("no mission begins");
    if (state.range(0) > 0) {
        const_cast<StorySettings&>(TempGameData::CurrentStory()->Settings()).clockStartHour = 23;
        for (GameEntity* thing : GameEntityStorage::ActiveAll())
            if (auto* button = thing->TryGetHashtagFunction<ButtonHashtagFunc>())
                button->TurnOn();
        Frames(60);
    }
    Rendering::isScreenWatched = true;
    Press("key: D, state: down");
    Frames(30);
    for (auto _ : state) {
        Frames(1);
        Rendering::Read(nullptr, 0, 0, 1, 1); // Waits until it is drawn.
    }
}
BENCHMARK(AFrameWithoutAGraphicsCard)
    ->ArgName("at night, all lamps on")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(120);

/// What each frame took on the main thread, while somebody wants to know.
std::vector<double>* frameTimes = nullptr;
double frameBegin = 0;
const FrameWork begin{Moment::Input, [] { frameBegin = frameTimes ? ThreadMilliseconds() : 0; }, -1000};
const FrameWork end{Moment::Draw,
    [] {
        if (frameTimes)
            frameTimes->push_back(ThreadMilliseconds() - frameBegin);
    },
    1000};

/// Names the file for the times of the frames, in the environment of a program that plays for another.
constexpr const char* timesFile = "QUILLMOOR_FRAME_TIMES";

/// What the frames took from the first card through its photo and the shop's thumbnails to the second. None
/// if the way is blocked.
std::vector<double> TimesOfAStory(bool warmsUpShaders)
{
    using enum GameDirectorStateType;
    const Offscreen screen(180, false);
    Rendering::warmsUpShaders = warmsUpShaders;
    Rendering::isScreenWatched = true;
    if (!Choose(screen.start) || !PressReturnUntil(MissionSelect))
        return {};
    std::vector<double> times;
    frameTimes = &times;
    if (PressReturnUntil(DoMission))
        GameMissionController::Instance()->CompleteCurrentMission();
    const bool goesOn = PressReturnUntil(Deco) && PressReturnUntil(DoMission);
    frameTimes = nullptr;
    return goesOn ? times : std::vector<double>();
}

/// The same in a program of its own, where all that is used for the first time is new.
std::vector<double> TimesOfANewStory(bool warmsUpShaders)
{
    const std::string file =
        std::filesystem::temp_directory_path() / ("quillmoor-frames-" + std::to_string(getpid()));
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command =
        Strings::Format("{0}='{1}' '{2}' --benchmark_filter=Stutter/warmed.up:{3} >/dev/null", timesFile,
            file, program, int(warmsUpShaders));
    std::vector<double> times;
    if (std::system(command.c_str()) == 0) {
        std::ifstream in(file);
        times.assign(std::istream_iterator<double>(in), {});
    }
    std::filesystem::remove(file);
    return times;
}

/// A stutter is what a frame takes more than most of those about it, each time that the same story is played:
/// what else the machine does holds up other frames each time.
void Stutter(benchmark::State& state)
{
    std::vector<double> times;
    for (auto _ : state) {
        if (const char* file = std::getenv(timesFile)) {
            std::ofstream out(file);
            std::ranges::copy(TimesOfAStory(state.range(0)), std::ostream_iterator<double>(out, " "));
            return state.SkipWithError("they are in the file");
        }
        const std::vector<double> again = TimesOfANewStory(state.range(0));
        if (times.empty())
            times = again;
        if (again.empty() || again.size() != times.size())
            return state.SkipWithError("the story doesn't go on, or not as before");
        std::ranges::transform(
            times, again, times.begin(), [](double a, double b) { return std::min(a, b); });
    }
    double worst = 0, stutters = 0;
    for (size_t i = 4; i + 4 < times.size(); ++i) {
        std::vector about(times.begin() + i - 4, times.begin() + i + 5);
        std::ranges::sort(about);
        worst = std::max(worst, times[i] - about[4]);
        stutters += times[i] - about[4] > 5;
    }
    state.counters = {{"worst ms", worst}, {"above 5 ms", stutters}, {"frames", times.size()}};
}
BENCHMARK(Stutter)
    ->ArgName("warmed up")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime()
    ->Iterations(3);

}
