/*
 * Checks how components are given an actor, tell of its change, and hand it to others on and below
 * their object. An actor may be an asset held by a Ref or a plain object held by a shared pointer,
 * and it arrives by a typed call, as an untyped object, from another agent or with a message. The
 * small agents defined here record what happens to them, so the tests can tell a change from a
 * write that changed nothing.
 */
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/Messenger.h"

using namespace framework;

namespace {

class Champion : public DataAsset
{
    DESCRIBE(Champion, DataAsset, ())
};

// An actor that is no asset: it is described without a base and held by shared pointers.
struct Ending
{
    int number = 0;
    DESCRIBE(Ending, void, (number))
};

/// Writes down what becomes of its actor; without one it stands for its fallback.
class Portrait : public AgentBehaviour<Champion>
{
public:
    Ref<Champion> fallback;
    // Keeps identities instead of references, so an actor that has since been destroyed can still
    // be told apart from none, which is 0.
    std::vector<uint32_t> previous;

protected:
    Ref<Champion> DefaultActor() const override { return fallback; }
    void OnActorChanged(Ref<Champion> before) override
    {
        AgentBehaviour::OnActorChanged(before);
        previous.push_back(before.Identity());
    }

    DESCRIBE(Portrait, AgentBehaviour<Champion>, ())
};

class EndingCard : public AgentInfoSyncBase<std::shared_ptr<Ending>>
{
public:
    int shown = -1, syncs = 0;
    void SyncInfo() override
    {
        shown = Actor() ? Actor()->number : 0;
        ++syncs;
    }

    DESCRIBE(EndingCard, AgentInfoSyncBase<std::shared_ptr<Ending>>, ())
};

/// Spawns a row with an actor of its own whenever it gets one.
class ChampionShelf : public AgentBehaviour<Champion>
{
protected:
    void OnActorChanged(Ref<Champion>) override
    {
        // The row appears below the shelf while actors are still being handed out there, and it
        // already has its own.
        SceneObject::Make("Row", object)->Add<Portrait>()->Actor(Create<Champion>("own"));
    }

    DESCRIBE(ChampionShelf, AgentBehaviour<Champion>, ())
};

/// Stands for two things at once.
class Versus : public Component, public IAgent<Champion>, public IAgent<std::shared_ptr<Ending>>
{
public:
    // The Of argument picks the interface, as functions can't be overloaded by their return type
    // alone. The setters differ by what they take and need no such help.
    Ref<Champion> Actor(Of<Champion>) const override { return hero; }
    void Actor(Ref<Champion> value) override { hero = value; }
    std::shared_ptr<Ending> Actor(Of<std::shared_ptr<Ending>>) const override { return ending; }
    void Actor(std::shared_ptr<Ending> value) override { ending = std::move(value); }

private:
    Ref<Champion> hero;
    std::shared_ptr<Ending> ending;

    DESCRIBE(Versus, Component, ())
};

}

TEST(Agent, ComparesWhatIsWrittenWithTheFieldNotWithTheFallback)
{
    TestGame game("- name: Portrait\n  components: [Portrait]\n");
    auto* portrait = game.Get<Portrait>("Portrait");
    Ref<Champion> fallback = Create<Champion>("fallback"), one = Create<Champion>("one"),
                  two = Create<Champion>("two");
    // Taken while the champion lives, to be compared after it has been destroyed.
    const uint32_t first = one.Identity();
    int told = 0;
    EventToken token = portrait->ActorChanged.Add([&](AgentBehaviour<Champion>* agent, Ref<Champion>) {
        EXPECT_EQ(agent, portrait);
        ++told;
    });

    portrait->fallback = fallback;
    EXPECT_EQ(portrait->Actor(), fallback);
    // The field is empty although Actor() answers with the fallback, so writing null is no change.
    portrait->Actor(nullptr);
    EXPECT_EQ(told, 0);
    // Writing the fallback itself does count, as the field was empty. With the first write of one
    // that makes two changes, and the repeated write adds none.
    portrait->Actor(fallback);
    portrait->Actor(one);
    portrait->Actor(one);
    EXPECT_EQ(told, 2);

    // A destroyed actor reads as none, so the fallback shows again. The next change still reports
    // the identity of the destroyed one as the actor before.
    DestroyNow(one);
    EXPECT_EQ(portrait->Actor(), fallback);
    portrait->Actor(two);
    EXPECT_EQ(portrait->previous, (std::vector{0u, fallback.Identity(), first}));

    portrait->SetActorAsObject(two);
    EXPECT_EQ(told, 3);
    // An object of the wrong type empties the field instead of leaving the old actor in it.
    portrait->SetActorAsObject(portrait);
    EXPECT_EQ(portrait->actor, nullptr);
}

TEST(Agent, HandsItsActorToOthersOnAndBelowItsObject)
{
    TestGame game(R"(
- name: Root
  components: [Portrait, Portrait, Versus]
  children:
  - name: Child
    components: [Portrait]
  - name: Hidden
    active: false
    components: [Portrait]
)");
    Champion* hero = Create<Champion>("hero");
    auto* root = game.Get<Portrait>("Root");
    root->fallback = hero;
    // Hands out what Actor() answers, here the fallback, and skips the sender itself. The second
    // Portrait on the same object gets it, the one on the inactive child doesn't.
    root->SetActorToChildren();
    EXPECT_EQ(root->actor, nullptr);
    EXPECT_EQ(root->GetAll<Portrait>()[1]->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Child")->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Hidden")->actor, nullptr);

    // Called without a sender, so the first Portrait is included. The last argument extends the
    // call to inactive objects.
    AgentBehaviour<Champion>::SetActorToChildren(root->object, hero, true);
    EXPECT_EQ(root->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Hidden")->actor, hero);
    // Without an object there is nobody to hand it to, and the call just has to return.
    AgentBehaviour<Champion>::SetActorToChildren(nullptr, hero);

    auto ending = std::make_shared<Ending>();
    // Versus is an agent for both kinds. Handing out an ending must leave the champion it got
    // above untouched.
    IAgent<std::shared_ptr<Ending>>::SetActorToChildren(root->object, ending);
    EXPECT_EQ(game.Get<Versus>("Root")->Actor(Of<Champion>()), hero);
    EXPECT_EQ(game.Get<Versus>("Root")->Actor(Of<std::shared_ptr<Ending>>()), ending);
}

TEST(Agent, RefreshesWhatItShowsWhileItIsSeen)
{
    TestGame game("- name: Card\n  components: [EndingCard: {enabled: false}]\n");
    auto* card = game.Get<EndingCard>("Card");
    // A disabled card takes its actor without refreshing. Enabling it catches up with one sync,
    // and a new actor given while it is enabled brings the second.
    card->Actor(std::make_shared<Ending>(Ending{3}));
    EXPECT_EQ(card->syncs, 0);
    card->Enabled(true);
    EXPECT_EQ(card->shown, 3);
    card->ActorAsObject(std::make_shared<Ending>(Ending{4}));
    EXPECT_EQ(card->shown, 4);
    EXPECT_EQ(card->syncs, 2);
}

TEST(Agent, RowsThatAreSpawnedMeanwhileKeepTheirOwnActors)
{
    TestGame game("- {name: Shop, components: [Portrait], children: [{components: [ChampionShelf]}]}");
    // The shelf adds its row in the middle of this call. If the new row were reached as well,
    // "keeper" would replace its own actor.
    AgentBehaviour<Champion>::SetActorToChildren(game.Find("Shop"), Create<Champion>("keeper"));
    EXPECT_EQ(game.Get<Portrait>("Row")->Actor()->Name(), "own");
}

TEST(Agent, TakesItsActorFromAMessage)
{
    TestGame game(R"(
- name: Portrait
  id: portrait
  components:
  - Portrait
  - MessengerMessageEventTrigger: {message: chosen, onReceive: [{target: $portrait, call: ActorAsObject, pass: true}]}
)");
    ASSERT_TRUE(game.hasBegun);
    Champion* hero = Create<Champion>("hero");
    Messenger::Broadcast("chosen", hero);
    EXPECT_EQ(game.Get<Portrait>("Portrait")->Actor(), hero);
    // The message carries a number instead of a champion, so the portrait ends up without an actor
    // and doesn't keep the hero.
    Messenger::Broadcast("chosen", 3);
    EXPECT_FALSE(game.Get<Portrait>("Portrait")->Actor());
}
