/*
 * Checks the life of a command that runs as a routine: when it starts, ends, is stopped, repeats,
 * wakes and runs out of time. Chore writes its overridden hooks, its events and the steps of its
 * work into one static trace, so a single string shows the order of them all. Work runs inside the
 * call to Execute up to the first frame it waits for, and work that waits for none is over when
 * the call returns.
 */
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Works for some frames; everybody's events end up in one trace, where scenes can write too.
class Chore : public RoutineCommandBehaviorWithTimeLimit
{
public:
    static inline std::string trace;
    static std::string Take() { return std::exchange(trace, {}); }
    // With 0 the work never waits, and a run can begin and end within one call.
    int frames = 1;

    void Note(std::string text) { trace += (trace.empty() ? "" : " ") + text; }
    // Events are noted beside the virtual hooks, so the trace shows how the two interleave. These
    // handlers are added on creation and come before those bound in the scene: "Started bound".
    void OnCreate() override
    {
        Started.Add(this, &Chore::OnStartedEvent);
        Ended.Add(this, &Chore::OnEndedEvent);
        Stopped.Add(this, &Chore::OnStoppedEvent);
    }

protected:
    Routine RoutineCommand() override
    {
        Note("work");
        for (int i = 0; i < frames; ++i)
            co_await NextFrame();
        Note("done");
    }
    void OnBeforeStarted() override { Note("before"); }
    // Comes only when a run is broken off or Stop is called, whereas the Stopped event comes after
    // a normal end too.
    void OnStopped() override { Note("OnStopped"); }

private:
    void OnStartedEvent(RoutineCommandBehavior*) { Note("Started"); }
    void OnEndedEvent(RoutineCommandBehavior*) { Note("Ended"); }
    void OnStoppedEvent(RoutineCommandBehavior*) { Note("Stopped"); }

    DESCRIBE(Chore, RoutineCommandBehaviorWithTimeLimit, (frames), (Note))
};

class RoutineCommand : public testing::Test
{
protected:
    // The trace is static, so anything left by an earlier test has to go first.
    void SetUp() override { Chore::Take(); }
    static std::string Take() { return Chore::Take(); }
};

}

TEST_F(RoutineCommand, TellsHowItGoes)
{
    TestGame game("- {name: chore, components: [Chore]}");
    auto* chore = game.Get<Chore>("chore");
    game.Frames();
    chore->Execute();
    // Executing a command that is already at work does nothing; the trace shows a single start.
    chore->Execute();
    EXPECT_TRUE(chore->IsExecuting());
    EXPECT_EQ(Take(), "before Started work");
    game.Frames();
    EXPECT_EQ(Take(), "done Stopped Ended");
    // Stopping an idle command still calls the OnStopped hook but raises no Stopped event.
    chore->Stop();
    EXPECT_EQ(Take(), "OnStopped");

    chore->Execute();
    chore->StopAndExecute();
    EXPECT_EQ(Take(), "before Started work Stopped OnStopped before Started work");
    // Switching the object off stops the run. Execute on the inactive object then leaves no trace
    // at all.
    chore->object->Active(false);
    game.Frames(3);
    chore->Execute();
    EXPECT_EQ(Take(), "Stopped OnStopped");

    chore->object->Active(true);
    chore->frames = 0;
    chore->Execute();
    EXPECT_EQ(Take(), "before Started work done Stopped Ended") << "all inside the call";
}

TEST_F(RoutineCommand, Repeats)
{
    // A loopTimes of 0 means no pass at all, while leaving it out repeats without end.
    TestGame game("- {name: chore, components: [Chore: {loop: true, loopTimes: 2}]}\n"
                  "- {name: none, components: [Chore: {loop: true, loopTimes: 0}]}\n"
                  "- {name: instant, components: [Chore: {loop: true, loopTimes: 3, frames: 0}]}\n"
                  "- {name: endless, components: [Chore: {loop: true, frames: 0}]}");
    const std::string pass = "before Started work done Stopped Ended";
    game.Get<Chore>("chore")->Execute();
    game.Frames(4);
    EXPECT_EQ(Take(), pass + " " + pass);
    game.Get<Chore>("none")->Execute();
    EXPECT_EQ(Take(), "");
    game.Get<Chore>("instant")->Execute();
    EXPECT_EQ(Take(), pass + " " + pass + " " + pass) << "all inside the call";
    auto* endless = game.Get<Chore>("endless");
    // Endless passes that need no frame would never return from the call. So the work of each pass
    // is done at once, but its end waits for the next frame: two frames finish two passes, and
    // Stop catches the third after "done".
    endless->Execute();
    game.Frames(2);
    endless->Stop();
    EXPECT_EQ(Take(), pass + " " + pass + " before Started work done Stopped OnStopped");
}

TEST_F(RoutineCommand, HandlersMayStopAndRestartIt)
{
    TestGame game("- {name: chore, components: [Chore]}");
    auto* chore = game.Get<Chore>("chore");
    // The plus turns the lambda into a plain function pointer, which can be compared, so Remove
    // can find the handler again.
    auto stop = +[](RoutineCommandBehavior* self) { self->Stop(); };
    // Stopping from within Started keeps the work from beginning: there is no "work" in the trace.
    chore->Started.Add(stop);
    chore->Execute();
    game.Frames(3);
    EXPECT_EQ(Take(), "before Started Stopped OnStopped");
    chore->Started.Remove(stop);

    chore->Loop(true);
    // Both the loop and the handler want to start the next run. If both did, "before Started work"
    // would appear twice after "Ended".
    auto restart = +[](RoutineCommandBehavior* self) { self->StopAndExecute(); };
    chore->Ended.Add(restart);
    chore->Execute();
    game.Frames();
    EXPECT_EQ(Take(), "before Started work done Stopped Ended before Started work") << "one run, not two";
    chore->Ended.Remove(restart);
    // Destruction waits until the frame has run: the current pass still ends and the next one
    // begins before it is stopped.
    Destroy(chore->object);
    game.Frames(3);
    EXPECT_EQ(Take(), "done Stopped Ended before Started work Stopped OnStopped");
}

TEST_F(RoutineCommand, ExecutesItselfWhenItWakes)
{
    TestGame game(R"(
- name: chore
  id: chore
  components:
  - Chore: {executeOnAwake: true}
  - RoutineCommandBehaviorEventTrigger:
      started: [{target: $chore/Chore, call: Note, value: bound}]
      ended: [{target: $chore/Chore, call: Note, value: bound}]
)");
    game.Frames();
    EXPECT_EQ(Take(), "before Started bound work");
    game.Frames();
    EXPECT_EQ(Take(), "done Stopped Ended bound");
    auto* chore = game.Get<Chore>("chore");
    chore->Enabled(false);
    // Being enabled again counts as waking, so executeOnAwake starts the command a second time.
    chore->Enabled(true);
    EXPECT_EQ(Take(), "before Started bound") << "the work waits until all that wakes along with it is ready";
    game.Frames();
    EXPECT_EQ(Take(), "work");
}

TEST_F(RoutineCommand, KnowsWhenItsTimeIsOut)
{
    TestGame game("- {name: chore, components: [Chore: {frames: 100}]}");
    auto* chore = game.Get<Chore>("chore");
    // Scaled time stands still from here on, yet the limit below is exceeded, so it is measured on
    // a clock that ignores the scale.
    Time::Scale(0);
    chore->Execute();
    game.Frames(31);
    EXPECT_FALSE(chore->IsTimeOut());
    // Without a limit the time is never out. A limit set during the run counts from its beginning,
    // so the 31 frames already spent are beyond it at once.
    chore->TimeLimit(0.5f);
    EXPECT_TRUE(chore->IsTimeOut());
    chore->Stop();
    // A command that is not running is not out of time, however long it ran before.
    EXPECT_FALSE(chore->IsTimeOut());
}
