/*
 * Plays small scenes of commands and compares what they write in a diary, each entry led by the
 * number of frames since the start. Most scenes go through Play, which executes the object named
 * "play", lets an optional function interfere, and then passes some frames. The scenes cover
 * sequences, branches, commands that run along with others, waiting, switches that follow a
 * command, and commands that are cut short by their own first event. A wait of 0.1 seconds takes
 * six frames here, which explains many of the expected numbers.
 */
#include "framework/input/Vinput.h"
#include "framework/scene/WaitCommands.h"
#include "framework/wiring/commands/SequenceCommand.h"
#include "tests/framework/wiring/Diary.h"

using namespace framework;

TEST(Commands, ASequenceTellsAStory)
{
    // The yawn comes at 0; six frames of waiting and one to move on give 7, the delay of two gives
    // 9, and the sequence ends one later. The inactive dream and the folder without a command are
    // passed over, or 20 frames would not suffice. The condition of the last step is never met, so
    // "work" is not written.
    EXPECT_EQ(Play(R"(
- name: play
  components:
  - SequenceCommand
  - RoutineCommandBehaviorEventTrigger: {ended: [{target: $diary, call: Note, value: the end}]}
  children:
  - {name: He yawns, components: [InstantCommand: {started: [{target: $diary, call: Note, value: yawn}]}]}
  - {name: He waits, components: [WaitTimeCommand: {time: 0.1}]}
  - {name: A dream, active: false, components: [WaitTimeCommand: {time: 100}]}
  - {name: Only a folder}
  - name: He turns over
    components:
    - InstantCommand:
        started: [{target: $diary, call: Note, value: turn}]
        delayFrames: 2
        ended: [{target: $diary, call: Note, value: turned}]
  - name: If he were awake
    components:
    - SequenceCommandWithConditions
    - SwitchConditionFloat
    children:
    - {name: work, components: [InstantCommand: {started: [{target: $diary, call: Note, value: work}]}]}
)",
                  20),
        "0 yawn, 7 turn, 9 turned, 10 the end");
}

TEST(Commands, StoppingASequenceStopsItsChildren)
{
    // Both runs interfere after ten frames, when the first child is done and the second hangs. The
    // first child's "stopped" at 6 shows that this event is also raised by a normal end.
    const std::string scene = R"(
- name: play
  components: [SequenceCommand]
  children:
  - name: first
    components:
    - WaitTimeCommand: {time: 0.1}
    - RoutineCommandBehaviorEventTrigger: {stopped: [{target: $diary, call: Note, value: first}]}
  - name: second
    components:
    - HangOnCommand
    - RoutineCommandBehaviorEventTrigger:
        ended: [{target: $diary, call: Note, value: second ended}]
        stopped: [{target: $diary, call: Note, value: second stopped}]
)";
    EXPECT_EQ(Play(scene, 2,
                  [](TestGame& game) {
                      game.Frames(10);
                      // Stopping the sequence reaches the running child in the same frame, and the
                      // child doesn't count as ended.
                      game.Get<SequenceCommand>("play")->Stop();
                  }),
        "6 first, 10 second stopped");
    EXPECT_EQ(Play(scene, 2,
                  [](TestGame& game) {
                      game.Frames(10);
                      // Letting go of the child is a normal end, noticed one frame later, so both
                      // "stopped" and "ended" follow at 11.
                      game.Get<HangOnCommand>("second")->StopHangOn();
                  }),
        "6 first, 11 second stopped, 11 second ended");
}

TEST(Commands, ABranchTakesTheFirstThatIsMet)
{
    // The conditions start out unmet. Each one sits beside the command that it guards, and the
    // order of the branches decides between several that are met.
    const std::string scene = R"(
- name: play
  components:
  - BranchCommand:
      branches: [{command: $hungry}, {command: $thirsty}, {command: $bored}]
      defaultBranchCommand: $sleep
- name: hungry
  id: hungry
  components: [SwitchConditionFloat, InstantCommand: {started: [{target: $diary, call: Note, value: eat}]}]
- name: thirsty
  id: thirsty
  components: [SwitchConditionFloat, InstantCommand: {started: [{target: $diary, call: Note, value: drink}]}]
- name: bored
  id: bored
  components: [SwitchConditionFloat, InstantCommand: {started: [{target: $diary, call: Note, value: sigh}]}]
- {name: sleep, id: sleep, components: [InstantCommand: {started: [{target: $diary, call: Note, value: sleep}]}]}
)";
    EXPECT_EQ(Play(scene, 1), "0 sleep");
    auto feel = [&](std::vector<const char*> needs, bool isAble) {
        // This doesn't go through Play, so it must supply the diary that the scene refers to as
        // $diary.
        TestGame game("- {name: diary, id: diary, components: [Diary]}\n" + scene);
        game.Frames();
        // Each need is the name of an object, and the value 1 makes the condition on it met.
        for (const char* need : needs)
            Send(game.Find(need), "CurrentValue", 1);
        game.Get<RoutineCommandBehavior>("thirsty")->Enabled(isAble);
        // Begun only after the preparations, so that what the branch does at once is written as
        // frame 0.
        game.Get<Diary>("diary")->Begin();
        game.Get<RoutineCommandBehavior>("play")->Execute();
        return game.Get<Diary>("diary")->Take();
    };
    // Both are met, but thirsty stands before bored in the list.
    EXPECT_EQ(feel({"thirsty", "bored"}, true), "0 drink");
    // The disabled command is still the one chosen: neither bored nor the default steps in for it.
    EXPECT_EQ(feel({"thirsty", "bored"}, false), "") << "who is not able to doesn't do something else";
}

TEST(Commands, OneMayExecuteOthers)
{
    // The clock ticks at 0 and 2, and its second delay is over at 4, so play is done at 5. The
    // child would hang on for good; it stops at 5 only because stopOnParentEnded ties it to its
    // parent.
    EXPECT_EQ(Play(R"(
- name: play
  components:
  - ExecuteCmdCommand: {command: $clock}
  - RoutineCommandBehaviorEventTrigger: {ended: [{target: $diary, call: Note, value: done}]}
  children:
  - name: along
    components:
    - ExeCommandsByParent: {stopOnParentEnded: true}
    - HangOnCommand
    - RoutineCommandBehaviorEventTrigger:
        started: [{target: $diary, call: Note, value: along}]
        stopped: [{target: $diary, call: Note, value: no more}]
- name: clock
  id: clock
  components:
  - InstantCommand: {loop: true, loopTimes: 2, started: [{target: $diary, call: Note, value: tick}], delayFrames: 2}
)",
                  8),
        "0 along, 0 tick, 2 tick, 5 done, 5 no more");
}

// Each case is a command that waits, with what ends it and in which frame.
TEST(Commands, WaitForWhatTheySay)
{
    struct Case
    {
        const char* command;
        // Called once, right after the command has started; when empty, nothing interferes.
        std::function<void(TestGame&)> meanwhile;
        // An empty text means that the command must still be waiting when the frames are over.
        const char* diary;
    };
    auto later = [](int frames, auto what) {
        // Captures by value, because the returned function is called long after later has
        // returned.
        return [=](TestGame& game) {
            game.Frames(frames);
            what(game);
        };
    };
    auto press = [](TestGame&) { Vinput::SetButton("Submit", true); };
    // What happens after three frames is noticed in frame 4, and 0.1 seconds are over in frame 6.
    // The random range has equal ends, so its result is known. A command that was given nothing to
    // wait for ends at once, and with the time scale at 0 only the wait that ignores it can end.
    const Case cases[] = {
        {"WaitTimeCommand: {time: 0}", {}, "0 done"},
        {"WaitTimeCommand: {randomizeTime: true, randomTimeRange: [0.1, 0.1]}", {}, "6 done"},
        {"WaitTimeCommand: {time: 0.1}", [](TestGame&) { Time::Scale(0); }, ""},
        {"WaitTimeCommand: {time: 0.1, ignoreTimeScale: true}", [](TestGame&) { Time::Scale(0); }, "6 done"},
        {"WaitConditionsCommand",
            later(3, [](TestGame& game) { Send(game.Find("play"), "CurrentValue", 1); }), "4 done"},
        {"WaitInputButtonCommand: {useVinput: true}", later(3, press), "4 done"},
        {"WaitCommandCommand", {}, "0 done"},
        {"WaitCommandCommand: {command: $other}",
            later(3, [](TestGame& game) { game.Get<RoutineCommandBehavior>("other")->Execute(); }), "4 done"},
        {"WaitCommandCommand: {command: $other, timeOut: 0.1}", {}, "6 done"},
        {"WaitCommandCommand: {command: $other, waitForState: NotExecuting}", {}, "0 done"},
        {"WaitTransitionCommand", {}, "0 done"},
        {"WaitAudioCommand", {}, "0 done"},
        {"WaitForAnimatorStateCommand: {stateName: In}", {}, "0 done"},
    };
    // Doubled braces come out of Format as single ones, and {0} takes the command. The
    // SwitchConditionFloat is there for WaitConditionsCommand, and "other" hangs until something
    // ends it.
    for (const Case& one : cases)
        EXPECT_EQ(Play(Strings::Format(R"(
- name: play
  components:
  - {0}
  - SwitchConditionFloat
  - RoutineCommandBehaviorEventTrigger: {{ended: [{{target: $diary, call: Note, value: done}}]}}
- {{name: other, id: other, components: [HangOnCommand]}}
)",
                           one.command),
                      10, one.meanwhile),
            one.diary)
            << one.command;
}

TEST(Commands, ASwitchMayFollowACommand)
{
    TestGame game(R"(
- {name: lamp, id: lamp}
- {name: work, id: work, components: [HangOnCommand]}
- name: switch
  components:
  - SwitchConditionCommandIsExecuting: {command: $work}
  - Switch: {onWhenMetCondition: {sceneObjects: [$lamp]}}
)");
    auto isLit = [&] { return game.Find("lamp")->Active(); };
    // The lamp starts active, and the switch has to put it out while the command isn't running.
    game.Frames();
    EXPECT_FALSE(isLit());
    game.Get<HangOnCommand>("work")->Execute();
    // No frame passes between Execute and this check, so the switch must react to the start
    // itself.
    EXPECT_TRUE(isLit());
    game.Get<HangOnCommand>("work")->StopHangOn();
    game.Frames();
    EXPECT_FALSE(isLit());
}

TEST(Commands, WhatIsCutShortInItsFirstStepNeverEnds)
{
    // Both cuts are made by the started event of the very command that is starting: one stops
    // play, the other switches its object off.
    for (const std::string cut :
        {"{target: $play, call: Stop}", "{target: $play, call: Active, value: false}"}) {
        // The trigger sits on an object of its own, which stays active when play is switched off
        // and can still report.
        const std::string trigger = R"(
- components:
  - RoutineCommandBehaviorEventTrigger: {target: $play, stopped: [{target: $diary, call: Note, value: stopped}],
      ended: [{target: $diary, call: Note, value: ended}]}
)";
        const std::string step = "InstantCommand: {started: [" + cut + "]}";
        EXPECT_EQ(Play("- {name: play, id: play, components: [" + step + "]}" + trigger, 3), "0 stopped")
            << cut;

        // Would write "next" if a sequence went on after the cut.
        const std::string next = "InstantCommand: {started: [{target: $diary, call: Note, value: next}]}";
        // The cutting step is tried as a direct child and inside a nested sequence, where the
        // inner and the outer one must both refrain from going on.
        for (const std::string sequence : {"SequenceCommand", "SequenceCommandWithConditions"})
            for (const std::string& first : {"{components: [" + step + "]}",
                     "{components: [SequenceCommand], children: [{components: [" + step +
                         "]}, {components: [" + next + "]}]}"})
                EXPECT_EQ(Play("- {name: play, id: play, components: [" + sequence + "], children: [" +
                                  first + ", {components: [" + next + "]}]}" + trigger,
                              3),
                    "0 stopped")
                    << sequence << first;
    }
}
