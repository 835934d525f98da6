/*
 * Checks components that decide when objects come, go, move to another parent or get chosen, and
 * the events of a film. Delays are tested by counting frames, about sixty to a second, with a
 * margin on both sides of the moment. What was chosen or heard is gathered in strings, so one
 * comparison covers both which things happened and in which order.
 */
#include "engine/video/VideoPlayer.h"
#include "framework/scene/lifecycle/DetachFromParent.h"

using namespace framework;

TEST(AutoLifecycle, ActsAfterItsDelay)
{
    TestGame game(R"(
- {name: Gone, components: [AutoDestruct: {delay: 0}]}
- {name: Fading, components: [AutoDestruct: {delay: 0.5}]}
- {name: Hidden, components: [AutoSetActive]}
- {name: Late, id: late, active: false}
- {name: Waker, components: [AutoSetActive: {target: $late, active: true, delay: 0.5}]}
- {name: Still, id: still, components: [AutoDestruct: {delay: 0}], active: false}
)");
    game.Frames();
    EXPECT_FALSE(game.Find("Gone"));
    EXPECT_FALSE(game.Find("Hidden")->Active());
    // After 21 frames, about 0.35 seconds, Waker is switched off and on. At frame 36, 0.6 seconds,
    // Fading is past its half second, but Waker has counted only 15 frames since. Twenty more
    // bring it to 35, about 0.58 seconds, and Late wakes.
    game.Frames(20);
    game.Find("Waker")->Active(false);
    game.Find("Waker")->Active(true);
    game.Frames(15);
    EXPECT_FALSE(game.Find("Fading"));
    EXPECT_FALSE(game.Find("Late")->Active()) << "the delay began anew";
    game.Frames(20);
    EXPECT_TRUE(game.Find("Late")->Active());
    // It was never active, so even a delay of 0 has not begun.
    EXPECT_TRUE(game.Find("Still"));
}

TEST(DetachFromParent, KeepsItsPlaceInTheWorld)
{
    TestGame game(R"(
- name: B
  position: [1, 0, 0]
  children:
  - name: A
    id: a
    position: [1, 0, 0]
    children:
    - {name: One, components: [DetachFromParent: {detachDepth: 1}]}
    - {name: Ten, position: [0, 1, 0], components: [DetachFromParent: {detachDepth: 10}]}
- {name: Guest, components: [DetachFromParent: {detachFrom: $a}]}
)");
    // A depth of 1 moves One from A to A's parent. Ten asks for more levels than there are and
    // ends at the root, keeping its place in the world, 1 + 1 = 2 along x and 1 along y.
    EXPECT_EQ(game.Find("One")->Parent(), game.Find("B"));
    EXPECT_EQ(game.Find("Ten")->Parent(), nullptr);
    EXPECT_EQ(game.Find("Ten")->transform->Position(), Vec3(2, 1, 0));
    EXPECT_EQ(game.Find("Guest")->Parent(), game.Find("A"));
}

TEST(ExclusiveChildActivation, LeavesOneChildActive)
{
    TestGame game(R"(
- name: Hats
  components: [ExclusiveChildActivation]
  children: [{name: a}, {name: b, active: false}, {name: c, active: false}, {name: d, active: false}]
)");
    SceneObject* hats = game.Find("Hats");
    // Joins the names of all active children, so a match with a single letter also proves that no
    // other child is active.
    auto worn = [hats] {
        std::string names;
        for (SceneObject* child : hats->Children())
            names += child->Active() ? child->Name() : "";
        return names;
    };
    game.Frames();
    // Here c is switched on directly, not through the component, which notices on the next frame
    // and switches a off.
    hats->Child(2)->Active(true);
    game.Frames();
    EXPECT_EQ(worn(), "c");
    // From c the next is d, and after the last child it starts again with a.
    Send(hats, "ActivateNextChild");
    Send(hats, "ActivateNextChild");
    EXPECT_EQ(worn(), "a");
    // Indexes wrap around at both ends, and halves go to the even number: -1 is the last child,
    // 2.5 becomes 2, and 3.5 becomes 4, which wraps to 0.
    for (const auto& [index, name] : {std::pair{-1.0f, "d"}, {2.5f, "c"}, {3.5f, "a"}}) {
        Send(hats, "ActivateChildAt", index);
        EXPECT_EQ(worn(), name);
    }
    std::string seen;
    for (int i = 0; i < 50; ++i) {
        const std::string before = worn();
        Send(hats, "RandomizeActiveChildExcludingLast");
        EXPECT_NE(worn(), before);
        seen += worn();
    }
    // Fifty draws without a repeat in a row must also have reached each of the four children.
    EXPECT_EQ(std::set<char>(seen.begin(), seen.end()).size(), 4u);
}

TEST(ExclusiveChildActivation, LeavesTheGameAloneIfItIsForAuthorsOnly)
{
    TestGame game(R"(
- name: Hats
  components: [ExclusiveChildActivation: {editModeOnly: true}]
  children: [{name: a}, {name: b}]
)");
    game.Frames(2);
    EXPECT_TRUE(game.Find("a")->Active());
    EXPECT_TRUE(game.Find("b")->Active());
    // The setting only stops the component from acting by itself; a command still works.
    Send(game.Find("Hats"), "ActivateNextChild");
    EXPECT_FALSE(game.Find("a")->Active()) << "but it still chooses when asked";
}

TEST(RandomChooseObject, ChoosesAmongWhatIsActive)
{
    TestGame game(R"(
- {name: Off, id: off, active: false}
- {name: On, id: on}
- name: Chance
  components: [RandomChooseObject: {choices: [$off, $on], ignoreSceneObjectInactiveSelf: true,
    onChoose: [{target: $log, call: Log, pass: true}]}]
- {name: Log, id: log, components: [DebugFunctions]}
)");
    LogRecorder log;
    for (int i = 0; i < 10; ++i)
        Send(game.Find("Chance"), "ChooseRandomly");
    ASSERT_EQ(log.Lines().size(), 10u);
    // The log gets the chosen object itself, so its text starts with the name. Off is among the
    // choices but inactive, and must not turn up in ten draws.
    for (const LogLine& line : log.Lines())
        EXPECT_EQ(line.message.substr(0, 2), "On");
}

TEST(VideoPlayerEventTrigger, TellsOfTheBeginningAndOfEachEnd)
{
    TestGame game(R"(
- {name: Film, id: film, active: false, components: [VideoPlayer: {loop: true}]}
- {name: Log, id: log, components: [DebugFunctions]}
- name: Trigger
  components: [VideoPlayerEventTrigger: {videoPlayer: $film/VideoPlayer,
    onStarted: [{target: $log, call: Log, value: began}],
    onLoopPointReached: [{target: $log, call: Log, value: ended}]}]
)");
    game.Frames();
    auto* film = game.Get<VideoPlayer>("Film");
    // The film stays inactive until it has its clip and the recorder listens, so that its
    // beginning is not missed.
    film->Clip(Create<VideoClip>("film", [](VideoClip& clip) { clip.length = 0.5f; }));
    LogRecorder log;
    // Lets the given time pass and returns only what was logged during it. It goes by the clock
    // rather than by a number of frames, as the clip's length is in seconds.
    auto heard = [&](float seconds) {
        const size_t before = log.Lines().size();
        for (const float end = Time::Now() + seconds; Time::Now() < end;)
            game.Frames();
        std::string all;
        for (size_t i = before; i < log.Lines().size(); ++i)
            all += log.Lines()[i].message + " ";
        return all;
    };
    film->object->Active(true);
    // A clip of 0.5 seconds ends at 0.5 and 1.0 within 1.3 seconds, and starting over is not told
    // as a new beginning. Without the loop, the round under way ends once more and the film stops.
    EXPECT_EQ(heard(1.3f), "began ended ended ");
    film->Loop(false);
    EXPECT_EQ(heard(1.3f), "ended ");
    EXPECT_FALSE(film->IsPlaying());
    film->Play();
    EXPECT_EQ(heard(0.2f), "began ");
}
