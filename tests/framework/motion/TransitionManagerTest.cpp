/*
 * Checks in which order a TransitionManager raises its events, and from which state, as it is
 * asked to go in and out, delayed, switched off or turned round by a handler. Curtain stands in
 * for a real transition: it completes by itself only when asked to do so at once, and otherwise
 * stays on its way until the test calls Arrive. Meanwhile it writes each event into a trace, which
 * Take hands over and empties. An expected text therefore covers just what happened since the last
 * Take.
 */
#include "framework/wiring/TransitionManager.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Takes its time until the test says that it has arrived, and writes down what its events tell.
class Curtain : public TransitionManager
{
public:
    std::string trace;
    std::string Take() { return std::exchange(trace, {}); }
    void Arrive()
    {
        // In any state but TransitionIn this reports the way out as complete, so it should be
        // called only while a transition is under way.
        State() == StateTypes::TransitionIn ? TransitionInComplete(false) : TransitionOutComplete(false);
    }

    // The listeners go in before the base class is created, because hiding at the start already
    // raises events that the trace must hold.
    void OnCreate() override
    {
        Listen(TransitionInTriggered, "in asked");
        Listen(TransitionInStarted, "in starts");
        Listen(TransitionInCompleted, "in done");
        Listen(TransitionOutTriggered, "out asked");
        Listen(TransitionOutStarted, "out starts");
        Listen(TransitionOutCompleted, "out done");
        TransitionManager::OnCreate();
    }

private:
    void DoTransitionIn(bool instant, StateTypes) override
    {
        if (instant)
            TransitionInComplete(true);
    }
    void DoTransitionOut(bool instant, StateTypes) override
    {
        if (instant)
            TransitionOutComplete(true);
    }
    void Listen(Event<TransitionManager*, bool, StateTypes>& event, const char* what)
    {
        // An entry reads like "in done at once from TransitionIn (off)": what happened, whether at
        // once, the state before, and "(off)" if the object is inactive at that moment.
        tokens.push_back(event.Add([this, what](TransitionManager*, bool instant, StateTypes before) {
            trace += std::string(trace.empty() ? "" : ", ") + what + (instant ? " at once" : "") + " from " +
                std::string(DescribeEnum(&before).NameOf(int(before))) + (object->Active() ? "" : " (off)");
        }));
    }
    std::vector<EventToken> tokens;

    DESCRIBE(Curtain, TransitionManager, ())
};

using State = TransitionManager::StateTypes;
// Only the last entry ends in "(off)": the object is switched off after the way out has started
// and before its completion is told.
const char* const hidden = "out asked at once from Unkown, out starts at once from Unkown, out done at once "
                           "from TransitionOut (off)";

}

TEST(TransitionManager, BeginsHiddenAndGoesBothWays)
{
    TestGame game("- {name: card, components: [Curtain]}");
    auto* card = game.Get<Curtain>("card");
    EXPECT_EQ(card->Take(), hidden);
    card->TransitionIn();
    EXPECT_EQ(card->Take(), "in asked from Out, in starts from Out");
    // Asking again for the way that it is already on raises no event.
    card->TransitionIn();
    EXPECT_EQ(card->Take(), "");
    card->Arrive();
    // The card is already in, so this request is answered with just another "in done", now from
    // In.
    card->TransitionIn();
    EXPECT_EQ(card->Take(), "in done from TransitionIn, in done from In");
    card->TransitionOut();
    // With an argument this is a request, and it turns the card round in the middle of its way
    // out.
    card->IsStateIn(true);
    EXPECT_EQ(card->Take(),
        "out asked from In, out starts from In, in asked from TransitionOut, in starts from TransitionOut");
    card->IsStateIn(true);
    // Asked to finish at once while on its way, it only completes; "asked" and "starts" aren't
    // told a second time.
    card->TransitionIn(true);
    EXPECT_EQ(card->Take(), "in done at once from TransitionIn");
    card->TransitionOut(true);
    card->Take();
    card->object->Active(true);
    EXPECT_FALSE(card->object->Active()) << "what is out stays hidden";
    card->TransitionOut();
    EXPECT_EQ(card->Take(), "out done from Out (off)");
}

TEST(TransitionManager, DelaysRunWhileTheObjectIsInactive)
{
    TestGame game("- {name: card, components: [Curtain: {delayIn: 0.5, ignoreTimeScale: true}]}\n"
                  "- {name: slow, components: [Curtain: {delayIn: 0.1}]}");
    auto* card = game.Get<Curtain>("card");
    auto* slow = game.Get<Curtain>("slow");
    // With the time scale at 0, slow's delay stands still, while card ignores the scale and goes
    // on counting.
    Time::Scale(0);
    game.Frames();
    card->Take();
    slow->Take();
    card->TransitionIn();
    slow->TransitionIn();
    EXPECT_EQ(card->Take(), "in asked from Out (off)");
    // The delay of 0.5 seconds is 30 frames of a sixtieth: 29 aren't enough, and one more starts
    // the way in.
    game.Frames(29);
    EXPECT_EQ(card->Take(), "");
    game.Frames();
    EXPECT_EQ(card->Take(), "in starts from Out");
    EXPECT_EQ(slow->Take(), "in asked from Out (off)");

    // Going in at once overtakes the waiting delay. The 20 frames below are longer than its 0.1
    // seconds and show that it doesn't start the way in again.
    slow->TransitionIn(true);
    EXPECT_EQ(slow->Take(), "in starts at once from Out, in done at once from TransitionIn");
    Time::Scale(1);
    game.Frames(20);
    EXPECT_EQ(slow->Take(), "");

    // Leaves a delay waiting on an object that is then destroyed; the frames that follow must get
    // past its end. From here on slow must not be used.
    slow->TransitionOut(true);
    slow->TransitionIn();
    Destroy(slow->object);
    game.Frames(20);
}

TEST(TransitionManager, DisablingCutsATransitionOff)
{
    TestGame game("- {name: card, components: [Curtain: {delayOut: 1}]}");
    auto* card = game.Get<Curtain>("card");
    card->TransitionIn();
    card->object->Active(false);
    EXPECT_EQ(card->State(), State::Unkown);
    card->Take();
    // Neither delayOut nor the plain request counts on an inactive object: the way out is over
    // within the call.
    card->TransitionOut();
    EXPECT_EQ(card->Take(),
        "out asked at once from Unkown (off), out starts at once from Unkown (off), "
        "out done at once from TransitionOut (off)");
}

TEST(TransitionManager, MayBeginShown)
{
    TestGame game("- {name: card, components: [Curtain: {outWhenAwake: false, autoActivate: false}]}");
    auto* card = game.Get<Curtain>("card");
    EXPECT_EQ(card->Take(), "");
    // From Unkown the card first goes in at once, so that the way out has a state to start from.
    card->TransitionOut();
    EXPECT_EQ(card->Take(),
        "in asked at once from Unkown, in starts at once from Unkown, "
        "in done at once from TransitionIn, out asked from In, out starts from In");
    card->Arrive();
    EXPECT_TRUE(card->IsStateOut());
    // With autoActivate off, being out doesn't switch the object off.
    EXPECT_TRUE(card->object->Active());
}

TEST(TransitionManager, AHandlerMayTurnItRound)
{
    TestGame game("- {name: card, components: [Curtain]}");
    auto* card = game.Get<Curtain>("card");
    // The handler asks for the opposite while TransitionIn is still running. The later request has
    // to win, and the outer call must not go on to set In.
    card->TransitionInStarted.Add(+[](TransitionManager* self, bool, State) { self->TransitionOut(true); });
    card->TransitionIn(true);
    EXPECT_TRUE(card->IsStateOut());
}
