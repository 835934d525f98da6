/*
 * Follows routines, the coroutines that components run over several frames, through their waits,
 * stops and errors. A Worker offers one routine for each kind of situation, and these note where
 * they are in a trace kept for the whole file. The fixture makes a fresh game with two workers
 * that can await each other's code. Tests start a routine, which runs at once up to its first
 * wait, then move the game on by frames and compare what was noted. How many frames pass is part
 * of what is tested.
 */
#include "tests/support/Recorder.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::string trace;
void Note(std::string_view what) { (trace += trace.empty() ? "" : " ") += what; }
std::string Take() { return std::exchange(trace, {}); }

/// Work of many kinds, which notes where it is.
class Worker : public Component
{
public:
    Ref<Worker> other;
    bool isBusy = true;

    // The name is taken by value, so the routine's frame owns it; a reference could outlive the
    // caller's text after the first wait. Walk("a", 2) notes a0, a1 and a!, and with 0 frames it
    // ends without waiting.
    Routine Walk(std::string name, int frames)
    {
        for (int i = 0; i < frames; ++i) {
            Note(name + std::to_string(i));
            co_await NextFrame();
        }
        Note(name + "!");
    }
    Routine Outer()
    {
        // Runs code of the other worker inside this routine. The result is false when that code
        // was cut off, here because its component went.
        const bool hasEnded = co_await other->Walk("inner", 2);
        Note(hasEnded ? "ended" : "cut");
    }
    Routine Await(RoutineHandle handle)
    {
        // Waits for a routine that was started on its own, unlike Outer, and goes on even if that
        // one is stopped.
        const bool hasEnded = co_await handle;
        Note(hasEnded ? "ended" : "stopped");
    }
    Routine Waits()
    {
        co_await Seconds(0);
        Note("zero");
        co_await Seconds(0.1f);
        Note("scaled");
        co_await RealSeconds(0.1f);
        Note("real");
        co_await While([this] { return isBusy; });
        Note("free");
        co_await PhysicsStep();
        Note("step");
        co_await FrameEnd();
        Note("end");
    }
    Routine Fail()
    {
        // Puts the error into a later step, where the code that started the routine is no longer
        // on the stack to catch it.
        co_await NextFrame();
        throw std::runtime_error("fails");
    }
    Routine FailInside()
    {
        try {
            co_await Fail();
        } catch (const std::runtime_error& error) {
            Note(error.what());
        }
    }
    Routine StopItself()
    {
        co_await NextFrame();
        // Goes by name, so the routine has to be started as "Self". A stop can't cut the running
        // step short; it takes hold at the next wait.
        StopRoutine("Self");
        Note(RoutineStopped() ? "told" : "unaware");
        co_await NextFrame();
        Note("never");
    }
    Routine Swap()
    {
        co_await Walk("hide", 0);
        co_await StartRoutine("Enter", Walk("enter", 0));
        Note("done");
    }
    Routine Click()
    {
        isClicked = true;
        // Leaves the flag up until the next frame's routine step, so that OnFrame of the others
        // can see it.
        co_await NextFrame();
        isClicked = false;
    }
    bool isClicked = false;
    int clicksSeen = 0;
    // Adds 1 for each frame in which the other worker's flag is up.
    void OnFrame() override { clicksSeen += other && other->isClicked; }
    void Ring() { Note("ring"); }

    DESCRIBE(Worker, Component, (other), (Ring))
};

class Routines : public testing::Test
{
protected:
    void SetUp() override
    {
        trace.clear();
        worker = SceneObject::Make("worker")->Add<Worker>();
        worker->other = SceneObject::Make("other")->Add<Worker>();
    }
    // Built before SetUp runs, which needs a running game to make its objects in.
    TestGame game;
    Worker* worker = nullptr;
};

}

TEST_F(Routines, RunToTheFirstWaitAndGoOnOncePerFrame)
{
    worker->StartRoutine("Walk", worker->Walk("a", 2));
    // The same name doesn't replace the first routine; both go on side by side. RestartRoutine is
    // the one that replaces.
    worker->StartRoutine("Walk", worker->Walk("b", 1));
    EXPECT_EQ(Take(), "a0 b0");
    // Disabling the component doesn't stop its routines, unlike switching off its object.
    worker->Enabled(false);
    game.Frames();
    EXPECT_EQ(Take(), "") << "the next frame's routine step is still to come";
    game.Frames();
    EXPECT_EQ(Take(), "a1 b!");
    worker->RestartRoutine("Walk", worker->Walk("c", 1));
    game.Frames(3);
    EXPECT_EQ(Take(), "c0 c!");
}

TEST_F(Routines, WaitForTimeConditionsStepsAndTheEndOfTheFrame)
{
    worker->StartRoutine("Waits", worker->Waits());
    game.Frames(2);
    EXPECT_EQ(Take(), "zero");
    // Seconds counts scaled time, so no number of frames ends this wait while the scale is 0.
    Time::Scale(0);
    game.Frames(20);
    EXPECT_EQ(Take(), "");
    Time::Scale(1);
    game.Frames(7);
    EXPECT_EQ(Take(), "scaled");
    // RealSeconds takes no notice of the scale and ends all the same. The PhysicsStep further on
    // does need time to move.
    Time::Scale(0);
    game.Frames(7);
    EXPECT_EQ(Take(), "real");
    worker->isBusy = false;
    game.Frames(5);
    EXPECT_EQ(Take(), "free") << "no physics step while time stands still";
    Time::Scale(1);
    game.Frames(4);
    EXPECT_EQ(Take(), "step end");
}

TEST_F(Routines, EndWithTheirObjectAndTheirCode)
{
    worker->StartRoutine("Walk", worker->Walk("a", 5));
    // Being off even for a moment ends the routine for good, so nothing follows a0.
    worker->object->Active(false);
    worker->object->Active(true);
    game.Frames(3);
    EXPECT_EQ(Take(), "a0") << "reactivation doesn't bring it back";

    worker->StartRoutine("Outer", worker->Outer());
    // The other object lasts until the end of the frame, so the inner walk still gets to inner1
    // before it is cut.
    Destroy(worker->other->object);
    game.Frames(3);
    EXPECT_EQ(Take(), "inner0 inner1 cut");

    LogRecorder log;
    worker->object->Active(false);
    // The routine is refused with a log entry and an idle handle. No b0 appears, so calling Walk
    // by itself runs none of its body.
    EXPECT_FALSE(worker->StartRoutine("Walk", worker->Walk("b", 1)).IsRunning());
    EXPECT_TRUE(log.Contains("Walk"));
    EXPECT_EQ(Take(), "");
}

TEST_F(Routines, AwaitingAnotherTellsHowItEnded)
{
    RoutineHandle walk = worker->StartRoutine("Walk", worker->Walk("a", 1));
    worker->StartRoutine("Await", worker->Await(walk));
    game.Frames(2);
    EXPECT_EQ(Take(), "a0 a! ended");

    walk = worker->StartRoutine("Walk", worker->Walk("b", 5));
    RoutineHandle waiting = worker->StartRoutine("Await", worker->Await(walk));
    walk.Stop();
    // The waiter isn't resumed from within Stop; it learns of the stop when its own turn comes.
    EXPECT_TRUE(waiting.IsRunning());
    game.Frames(2);
    EXPECT_EQ(Take(), "b0 stopped");

    walk = worker->StartRoutine("Walk", worker->Walk("c", 5));
    waiting = worker->StartRoutine("Await", worker->Await(walk));
    walk.Stop();
    // Stopped before that turn, the waiter must not be woken by the news from the other routine.
    waiting.Stop();
    game.Frames(2);
    EXPECT_EQ(Take(), "c0");
}

TEST_F(Routines, WhatHasNothingToWaitForTakesNoTime)
{
    worker->StartRoutine("Swap", worker->Swap());
    // No frame has run: a routine that never waits hands back to its awaiter at once, also when it
    // was started by StartRoutine.
    EXPECT_EQ(Take(), "hide! enter! done");
}

TEST_F(Routines, NextFrameComesAfterEverybodyHadAFrame)
{
    game.Frames();
    Worker* clicked = worker->other;
    clicked->StartRoutine("Click", clicked->Click());
    game.Frames(3);
    // The click was made between frames. In the next one OnFrame sees the flag first, and only
    // then does the routine go on and lower it.
    EXPECT_EQ(worker->clicksSeen, 1);
    Recorder::Begin();
    // Start hooks come before OnFrame, so this click is seen in its own frame and in the one
    // after: 1 and 2 make 3.
    Recorder::actions["late.Start"] = [&](Recorder&) { clicked->StartRoutine("Click", clicked->Click()); };
    SceneObject::Make("late")->Add<Recorder>();
    game.Frames(3);
    EXPECT_EQ(worker->clicksSeen, 3) << "in the frame of the click and in the next";
}

TEST_F(Routines, WhoAwaitsAStoppedOneHasTheNextTurn)
{
    game.Frames();
    RoutineHandle walk = worker->StartRoutine("Walk", worker->Walk("a", 5));
    worker->StartRoutine("Await", worker->Await(walk));
    Recorder::Begin();
    // Stops the walk early in the frame, before the routines have their step, so the waiter can
    // still answer in that frame.
    Recorder::actions["late.Start"] = [&](Recorder&) { walk.Stop(); };
    SceneObject::Make("late")->Add<Recorder>();
    game.Frames();
    EXPECT_EQ(Take(), "a0 stopped") << "in the same frame";
}

TEST_F(Routines, NeverGoOnInCodeWhoseComponentHasGone)
{
    RoutineHandle walk = worker->StartRoutine("Walk", worker->Walk("a", 1));
    // Runs on worker, but its code belongs to the other one, whose members it would use when it
    // goes on. Once that is destroyed, the routine has to end although its owner lives.
    RoutineHandle waiting = worker->StartRoutine("Await", worker->other->Await(walk));
    DestroyNow(worker->other);
    game.Frames(3);
    EXPECT_EQ(Take(), "a0 a!");
    EXPECT_FALSE(waiting.IsRunning());
}

TEST_F(Routines, StoppedInTheirOwnStepRunOnToTheNextWait)
{
    worker->StartRoutine("Self", worker->StopItself());
    game.Frames(4);
    EXPECT_EQ(Take(), "told");
}

TEST_F(Routines, ErrorsReachTheCallerOrTheLog)
{
    worker->StartRoutine("FailInside", worker->FailInside());
    game.Frames(2);
    EXPECT_EQ(Take(), "fails");
    LogRecorder log;
    RoutineHandle failing = worker->StartRoutine("Fail", worker->Fail());
    worker->StartRoutine("Await", worker->Await(failing));
    game.Frames(3);
    // An error that nobody catches is logged once and ends its routine. Whoever awaits the handle
    // doesn't get the exception, only false.
    EXPECT_EQ(log.Count(LogKind::Exception), 1);
    EXPECT_EQ(Take(), "stopped");
}

TEST_F(Routines, DelayedCallsComeOnceOrAgainAndAgain)
{
    worker->CallLater("Ring", 0.1f);
    // Delayed calls, unlike routines, go on while the object is inactive, as it stays until the
    // end of this test.
    worker->object->Active(false);
    game.Frames(10);
    EXPECT_EQ(Take(), "ring");
    worker->CallEvery("Ring", 1);
    // The later call under the same name has to take effect: five rings at 0.1 apart span half a
    // second, in which an interval of 1 would give none.
    worker->CallEvery("Ring", 0.1f);
    game.Frames(31);
    EXPECT_EQ(Take(), "ring ring ring ring ring");
    worker->CancelCalls("Ring");
    game.Frames(10);
    EXPECT_EQ(Take(), "");
}
