/*
 * Spawns rows for lists of guests and checks which objects are kept, made and removed, and what is
 * announced. A TemplateSpawner copies the inactive Row, the AgentsSpawner hands each copy its
 * guest, and GuestRow turns that guest into the object's name, so that Rows can read the outcome
 * as text. Later tests exchange the list for another and look at how the old rows go: by a
 * transition, by a message, or with a logged complaint.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/TransitionManager.h"

using namespace framework;

namespace {

class Guest : public DataAsset
{
    DESCRIBE(Guest, DataAsset, ())
};

/// A row of the list of guests; its object bears the guest's name.
class GuestRow : public AgentBehaviour<Guest>
{
public:
    // Listed as callable in DESCRIBE, because the spawner is given it only as the text "Leave".
    void Leave() { object->Name(object->Name() + " left"); }

protected:
    void OnActorChanged(Ref<Guest> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        // The actor may be null, and then the object's name becomes empty.
        object->Name(Actor() ? Actor()->Name() : "");
    }

    DESCRIBE(GuestRow, AgentBehaviour<Guest>, (), (Leave))
};

/// Takes two frames to go.
class SlowExit : public TransitionManager
{
protected:
    void DoTransitionIn(bool, StateTypes) override { TransitionInComplete(true); }
    void DoTransitionOut(bool instant, StateTypes) override
    {
        // An instant exit has to complete within this call, so it can't go through the routine,
        // which needs two frames.
        if (instant)
            TransitionOutComplete(true);
        else
            RestartRoutine("Out", Out());
    }

private:
    Routine Out()
    {
        co_await NextFrame();
        co_await NextFrame();
        TransitionOutComplete(false);
    }

    DESCRIBE(SlowExit, TransitionManager, ())
};

// Row is inactive, so only its copies, switched on by activateInstance, are live. Badge stays
// inactive inside each copy, which is what setActorIncludeInactive is tried on.
const std::string list = R"(
- name: Row
  id: row
  active: false
  components: [GuestRow, SlowExit: {outWhenAwake: false}]
  children: [{name: Badge, active: false, components: [GuestRow]}]
- name: List
  components: [TemplateSpawner: {template: $row, activateInstance: true}, AgentsSpawner]
)";

std::string Rows(TestGame& game)
{
    // Names come in the order of the children with a space after each, so no rows give "".
    std::string names;
    for (SceneObject* row : game.Find("List")->Children())
        names += row->Name() + " ";
    return names;
}

}

TEST(AgentsSpawner, KeepsAnObjectForEachThingOfAList)
{
    TestGame game(list);
    Guest *a = Create<Guest>("A"), *b = Create<Guest>("B"), *c = Create<Guest>("C");
    auto* spawner = game.Get<AgentsSpawner>("List");
    std::string told;
    EventToken count = spawner->onAgentsCountChanged.Add([&](int value) { told += std::to_string(value); });
    EventToken any = spawner->onHasAgentChanged.Add([&](bool value) { told += value ? "+ " : "- "; });

    using Guests = std::vector<Guest*>;
    // Even an empty first list is announced, which writes "0- ".
    spawner->Spawn<Guest>(Guests{});
    spawner->SpawnOnlyDifference<Guest>(Guests{a, c});
    SceneObject* first = spawner->AgentSceneObjects()[0];
    EXPECT_EQ(first->Child(0)->Get<GuestRow>()->actor, nullptr);
    // The first rows were made without this, so their inactive badge got no guest.
    spawner->setActorIncludeInactive = true;

    // One who is listed twice has two rows.
    spawner->SpawnOnlyDifference<Guest>(Guests{a, a, b});
    game.Frames();
    EXPECT_EQ(Rows(game), "A A B ");
    EXPECT_EQ(spawner->AgentSceneObjects()[0], first);
    EXPECT_EQ(spawner->AgentSceneObjects()[1]->Child(0)->Get<GuestRow>()->actor, a);
    // The same guests in another order leave the count at 3, so nothing is added to told.
    spawner->SpawnOnlyDifference<Guest>(Guests{b, a, a});
    EXPECT_EQ(told, "0- 2+ 3+ ");

    spawner->Spawn<Guest>(Guests{b});
    game.Frames();
    EXPECT_EQ(Rows(game), "B ");
}

TEST(AgentsSpawner, LetsObjectsGoInTheirOwnWay)
{
    TestGame game(list);
    Guest* a = Create<Guest>("A");
    auto* spawner = game.Get<AgentsSpawner>("List");
    auto replace = [&](AgentsSpawner::DestroyMethod::MethodType method, std::string target) {
        spawner->Spawn<Guest>(std::vector{a});
        // Set between the two calls, so it governs how the row just spawned goes when the empty
        // list replaces it.
        spawner->destroyMethod = {method, 0, true, target, "Leave"};
        spawner->Spawn<Guest>(std::vector<Guest*>());
        return Rows(game);
    };
    using Method = AgentsSpawner::DestroyMethod::MethodType;
    // Read before any frame has passed, while the exit still runs and the row is still a child.
    EXPECT_EQ(replace(Method::TransitionOut, ""), "A ");
    game.Frames(4);
    EXPECT_EQ(Rows(game), "");
    EXPECT_EQ(replace(Method::SendMessage, ""), "A left ");

    LogRecorder log;
    // A plain object has neither a child to send to nor a TransitionManager, so both methods must
    // log what they lack.
    game.Find("List")->Get<TemplateSpawner>()->Template(SceneObject::Make("Plain"));
    replace(Method::SendMessage, "Nobody");
    EXPECT_TRUE(log.Contains("has no child named Nobody"));
    replace(Method::TransitionOut, "");
    EXPECT_TRUE(log.Contains("has no TransitionManager, cannot destroy it by method TransitionOut."));
}

TEST(AgentsSpawner, DestroysRowsThatAreOutAtOnce)
{
    TestGame game(R"(
- {name: Row, id: row, active: false, components: [GuestRow, SimpleTransitionManager: {outWhenAwake: false}]}
- name: List
  components:
  - TemplateSpawner: {template: $row, activateInstance: true}
  - AgentsSpawner: {destroyMethod: {method: TransitionOut}}
)");
    // Bea replaces Ann before a frame has passed, and a single frame must then be enough for Ann's
    // row to go.
    for (const char* name : {"Ann", "Bea"})
        game.Get<AgentsSpawner>("List")->Spawn<Guest>(std::vector<Ref<Guest>>{Create<Guest>(name)});
    game.Frames();
    EXPECT_EQ(Rows(game), "Bea ");
}
