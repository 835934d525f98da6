/*
 * Runs the game from the command line, in a window or headless. main reads the options, starts the
 * engine, chooses how to draw, begins the scene and hands over to one of two loops. The headless
 * loop makes a counted number of equal frames, with an Observer before and after each one to take
 * pictures and print values. The window loop takes the length of its frames from a timer and goes
 * on until the game quits or its time is up. Either way the result becomes the exit code, after
 * the trace is written and the engine is shut down.
 */
#include "app/Options.h"
#include "engine/core/Watch.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/SceneFile.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Watchdog.h"
#include "engine/input/InputScript.h"
#include "engine/inspector/Inspector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Rendering.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/FrameTimer.h"
#include "engine/system/Log.h"
#include "engine/system/Memory.h"
#include "engine/system/Screen.h"
#include "engine/system/StartUp.h"
#include "engine/system/Trace.h"
#include "engine/text/Format.h"
#include "engine/text/Strings.h"
#include "engine/window/Window.h"
#include <cstdio>

using namespace engine;

namespace {

// Gives back the exit code, so that a caller can print the reason and leave in one statement.
int Fail(const std::string& message)
{
    std::fprintf(stderr, "Quillmoor: %s\n", message.c_str());
    return 1;
}

/// Takes pictures and prints watched values as the time of a headless run goes by.
class Observer
{
public:
    explicit Observer(const Options& options) : options(options)
    {
        if (options.pictureEvery > 0)
            Files::CreateFolder(Files::InWorkingFolder(options.pictureFolder));
    }

    /// Only the frames that become pictures are drawn.
    void BeforeFrame(double now, bool isLast)
    {
        // Decided before the frame, because drawing depends on it. AfterFrame goes by the same
        // flags, so it takes a picture only of a frame that was drawn. As nextPicture begins at 0,
        // the first frame is always among them.
        isPictured = options.pictureEvery > 0 && now >= nextPicture;
        isFinal = isLast && !options.picture.empty();
        Rendering::isScreenWatched = isPictured || isFinal;
    }

    void AfterFrame(double now)
    {
        if (isPictured) {
            // The name carries the time at which the picture was due, not that of the frame: every
            // 2 seconds gives 000.00.png, 002.00.png and so on.
            Take(Strings::Format("{0}/{1:000.00}.png", options.pictureFolder, nextPicture));
            // Adding to the due time, not to the time of the frame, keeps small delays from piling
            // up.
            nextPicture += options.pictureEvery;
        }
        if (isFinal)
            Take(options.picture);
        if (!options.watched.empty() && now >= nextLine)
            PrintWatched(now);
    }

    bool HasFailed() const { return hasFailed; }

private:
    void Take(const std::string& path)
    {
        if (!Camera::Main())
            Log::Warning("No camera stands in this scene: the picture shows none of its objects");
        // One failure is remembered while the run goes on, and RunHeadless turns it into the exit
        // code at the end.
        hasFailed |= !Screen::Capture(Files::InWorkingFolder(path));
    }

    void PrintWatched(double now)
    {
        // Steps by a tenth of a second from the last due time, which gives ten lines per second
        // when frames are shorter than that.
        nextLine += 0.1;
        std::string line = Strings::Format("{0:0.00}", now);
        for (const std::string& path : options.watched)
            line += "  " + path + " " + ReadPath(path);
        std::puts(line.c_str());
    }

    // Only a reference: the options have to outlive the observer.
    const Options& options;
    double nextPicture = 0, nextLine = 0;
    bool isPictured = false, isFinal = false, hasFailed = false;
};

int RunHeadless(const Options& options)
{
    const double end = options.seconds > 0 ? options.seconds : 10;
    const double frame = StartUp::Current().frameDelta;
    // Rounded, and at least 1, so that even a very short time runs a frame. With a frameDelta of
    // 0.02, 10 seconds make 500 frames.
    const long long frames = std::max(1LL, std::llround(end / frame));
    Observer observer(options);
    for (long long i = 1; i <= frames && !App::IsQuitting(); ++i) {
        // Multiplied instead of summed up, so that rounding errors don't grow over a long run.
        const double now = i * frame;
        observer.BeforeFrame(now, i == frames);
        FrameLoop::Run(frame);
        observer.AfterFrame(now);
    }
    return observer.HasFailed() ? Fail("not all pictures could be saved") : 0;
}

int RunInWindow(const Options& options)
{
    FrameTimer timer;
    while (!App::IsQuitting() && (options.seconds <= 0 || Time::UnscaledNow() < options.seconds)) {
        Window::PumpEvents();
        // Goes back to the loop's condition without running a frame, so quitting and new events
        // are still noticed.
        if (Window::WaitWhileMinimised())
            continue;
        FrameLoop::Run(timer.Next());
        Rendering::Show();
    }
    return 0;
}

void Inspect(const Options& options)
{
    Inspector::Begin();
    Inspector::Open(true);
    Inspector::ShowPanels(options.showsPanels);
    Inspector::PickLater(options.inspected);
    DebugLines::areSaved = options.isHeadless;
}

// In a window the start-up keeps its defaults: the size goes to Window::Open instead, and the
// phone and the seed count only for headless runs.
StartUp StartOf(const Options& options)
{
    if (!options.isHeadless)
        return {};
    StartUp start = StartUp::Headless();
    start.screen->width = options.width;
    start.screen->height = options.height;
    if (options.isPhone) {
        start.device->kind = DeviceKind::Handheld;
        start.device->platform = Platform::Android;
    }
    if (options.seed >= 0)
        start.seed = options.seed;
    return start;
}

}

int main(int count, char** arguments)
{
    Options options;
    // Skips the first argument, which is the name of the program.
    if (const std::string problem = options.Read({arguments + 1, arguments + count}); !problem.empty())
        return Fail(problem);
    if (options.wantsHelp) {
        std::fputs(Options::help, stdout);
        return 0;
    }

    Memory::TakeInLargePages();
    StartOf(options).Begin();
    const ProjectSettings& project = ProjectSettings::Current();
    App::Identify(project.company, project.product, project.version);
    App::QuitOnSignals();
    if (options.scene.empty() && !project.scenes.empty())
        options.scene = project.scenes.front();
    // Checked before a window opens, so a misspelt scene ends with a list of the names there are.
    if (!SceneFile::Exists(options.scene))
        return Fail(
            "there is no scene " + options.scene + "; there are " + Strings::Join(SceneFile::Names(), ", "));

    const bool drawsPictures = !options.picture.empty() || options.pictureEvery > 0;
    // A headless run draws only if some picture is wanted. In a window this choice is replaced
    // below.
    Rendering::Mode mode = drawsPictures ? Rendering::Mode::Offscreen : Rendering::Mode::Null;
    if (!options.isHeadless) {
        std::string problem;
        if (!Window::Open(project.product, options.width, options.height, problem))
            return Fail(problem + "; `./play --headless --picture FILE.png` shows the game without one");
        mode = Rendering::Mode::Window;
    }
    if (!Rendering::Begin(mode))
        return Fail("the game can't be drawn here");
    if (options.inspects)
        Inspect(options);
    if (const std::string problem = options.trial.IsEmpty() ? "" : options.trial.Begin(); !problem.empty())
        return Fail(problem);
    if (!options.inputScript.empty()) {
        std::vector<std::string> errors;
        InputScript script = InputScript::Load(Files::InWorkingFolder(options.inputScript), errors);
        if (!errors.empty())
            return Fail(Strings::Join(errors, "\n"));
        InputScript::Play(std::move(script));
    }

    if (!options.trace.empty())
        Trace::Start();
    Watchdog::Start(false);
    // Nothing returns early from here on, so a scene that can't begin still reaches the trace and
    // the shutdown below.
    int result = Scenes::Begin(options.scene) ? 0 : Fail("the scene " + options.scene + " can't be played");
    if (result == 0)
        result = options.isHeadless ? RunHeadless(options) : RunInWindow(options);
    // A trace that can't be written makes the whole run count as failed, even if the game itself
    // went well.
    if (!options.trace.empty() && !Trace::Write(Files::InWorkingFolder(options.trace)))
        result = Fail("the trace can't be written to " + options.trace);
    FrameLoop::Quit();
    Rendering::End();
    Window::Close();
    return result;
}
