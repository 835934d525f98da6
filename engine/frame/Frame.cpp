/*
 * Carries out one frame as a fixed sequence, in which work that parts of the engine registered for
 * a moment alternates with the passes that call component hooks, with routines and with
 * destruction. Registration fills one sorted list per moment, and the frame walks these lists. At
 * a standstill time gets 0 seconds, and what lies between input and layout is left out, as is what
 * follows drawing. Focus, pause and quitting take a separate path, through a list of listeners
 * gathered anew for each message.
 */
#include "engine/frame/Frame.h"
#include "engine/core/SceneData.h"
#include "engine/data/Asset.h"
#include "engine/frame/Pass.h"
#include "engine/frame/Routines.h"
#include "engine/frame/Standstill.h"
#include "engine/system/App.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Clock.h"
#include "engine/system/MainThread.h"
#include "engine/system/Preferences.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/system/StartUp.h"
#include "engine/system/Trace.h"

namespace engine {

namespace {

struct Work
{
    int order;
    void (*work)();
};
std::vector<Work>& WorkAt(Moment moment)
{
    // A local static, because `FrameWork` objects may be static themselves and are then built in
    // no set order across source files: whoever comes first creates the lists.
    static std::array<std::vector<Work>, size_t(Moment::Draw) + 1> moments;
    return moments[size_t(moment)];
}

constexpr const char* names[] = {
    "Input", "Ui events", "Simulate", "Physics done", "Animation", "Constraints", "Layout", "Draw"};

void Do(Moment moment)
{
    const Trace::Span span(names[size_t(moment)]);
    for (const Work& work : WorkAt(moment))
        work.work();
}

ResetAtStart reset{[] { Standstill::isOn = false; }};

template<void (Component::*hook)()>
void RunPass(const char* name, Pass& pass)
{
    const Trace::Span span(name);
    pass.Run<hook>();
}

}

FrameWork::FrameWork(Moment moment, void (*work)(), int order)
{
    auto& all = WorkAt(moment);
    // Finds the place behind equal orders, so work of the same order runs as it was registered:
    // with 0, 0, 5 in the list, a new 0 goes to index 2.
    auto place = std::upper_bound(
        all.begin(), all.end(), order, [](int value, const Work& other) { return value < other.order; });
    all.insert(place, {order, work});
}

void FrameLoop::Run(double seconds)
{
    const Trace::Span span("Frame");
    // Read once, so that a frame in which the standstill is switched is still carried through in
    // one mode.
    const bool isStill = Standstill::isOn;
    Time::BeginFrame(isStill ? 0 : seconds);
    // Adds this frame's deltas to the routine clocks, so `Time` must have begun the frame before.
    Routines::BeginFrame();
    Log::DeliverPending();
    MainThread::RunPosted();
    Screen::ApplyChanges();
    Scenes::CarryOutLoads();

    Do(Moment::Input);
    if (!isStill) {
        Do(Moment::UiEvents);
        Activation::StartWaiting();
        Simulate();
        RunPass<&Component::OnFrame>("OnFrame", Passes::frame);
        Routines::ResumeInFrame();
        Routines::CarryOutCalls();
        Do(Moment::Animation);
        // Whatever came to wait for its `OnStart` since the first round gets it here, ahead of
        // `OnAfterFrame`.
        Activation::StartWaiting();
        RunPass<&Component::OnAfterFrame>("OnAfterFrame", Passes::afterFrame);
        // What was given up so far goes before constraints, layout and drawing; the second round
        // at the frame's end takes what was asked for since.
        Activation::DestroyWaiting();
        Do(Moment::Constraints);
    }

    Do(Moment::Layout);
    Passes::gui.Run<&Component::DrawGui>();
    Do(Moment::Draw);
    if (isStill)
        return;
    Routines::ResumeAtFrameEnd();
    Activation::DestroyWaiting();
    Preferences::FlushWhenQuiet();
    // A run that must repeat itself can't depend on how fast the disk is.
    StartUp::Current().headless ? BackgroundWork::Finish() : BackgroundWork::Report();
}

void FrameLoop::Simulate()
{
    const Trace::Span span("Physics steps");
    // There may be no step in a frame, or several. Routines resume after `Simulate`, so they see
    // the result of the step just done.
    while (Time::PhysicsStepsDue() > 0) {
        Time::BeginPhysicsStep();
        RunPass<&Component::OnPhysicsStep>("OnPhysicsStep", Passes::physicsStep);
        Do(Moment::Simulate);
        Routines::ResumeAfterPhysicsStep();
    }
    Time::EndPhysicsSteps();
    Do(Moment::PhysicsDone);
}

void FrameLoop::Notify(void (*tell)(Component&))
{
    // A hook may destroy or switch off other listeners or add new ones, so references are copied
    // first and each is tested when its turn comes.
    std::vector<Ref<Component>> listeners;
    for (const auto& group : Census::groups)
        if (group->type->Has(Hook::App))
            listeners.insert(listeners.end(), group->components.begin(), group->components.end());
    std::sort(listeners.begin(), listeners.end(), Ref<Component>::Order());
    for (const Ref<Component>& listener : listeners)
        if (listener && listener->object->ActiveInHierarchy())
            Guarded(*listener, tell);
}

void FrameLoop::Focus(bool hasFocus)
{
    if (hasFocus)
        Notify([](Component& component) { component.OnAppFocus(true); });
    else
        Notify([](Component& component) { component.OnAppFocus(false); });
}

void FrameLoop::Pause(bool isPaused)
{
    if (isPaused)
        Notify([](Component& component) { component.OnAppPause(true); });
    else
        Notify([](Component& component) { component.OnAppPause(false); });
    BackgroundWork::Finish(); // A program that is put aside may never come back.
    Preferences::Flush();
}

void FrameLoop::Quit()
{
    App::Quit();
    // The hooks run before the scenes end, and the preferences they set are flushed. The second
    // wait takes in work begun while the scenes ended, before the assets go.
    Notify([](Component& component) { component.OnAppQuit(); });
    BackgroundWork::Finish();
    Preferences::Flush();
    Scenes::End();
    BackgroundWork::Finish();
    Assets::DeleteAll();
}

}
