#include "framework/wiring/agents/Agent.h"

using namespace framework;

namespace {

class Hero : public DataAsset
{
    DESCRIBE(Hero, DataAsset, ())
};

struct Ending
{
    int number = 0;
    DESCRIBE(Ending, void, (number))
};

/// Writes down what becomes of its actor; without one it stands for its fallback.
class Portrait : public AgentBehaviour<Hero>
{
public:
    Ref<Hero> fallback;
    std::vector<uint32_t> previous;

protected:
    Ref<Hero> DefaultActor() const override { return fallback; }
    void OnActorChanged(Ref<Hero> before) override
    {
        AgentBehaviour::OnActorChanged(before);
        previous.push_back(before.Identity());
    }

    DESCRIBE(Portrait, AgentBehaviour<Hero>, ())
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

/// Stands for two things at once.
class Versus : public Component, public IAgent<Hero>, public IAgent<std::shared_ptr<Ending>>
{
public:
    Ref<Hero> Actor(Of<Hero>) const override { return hero; }
    void Actor(Ref<Hero> value) override { hero = value; }
    std::shared_ptr<Ending> Actor(Of<std::shared_ptr<Ending>>) const override { return ending; }
    void Actor(std::shared_ptr<Ending> value) override { ending = std::move(value); }

private:
    Ref<Hero> hero;
    std::shared_ptr<Ending> ending;

    DESCRIBE(Versus, Component, ())
};

}

TEST(Agent, ComparesWhatIsWrittenWithTheFieldNotWithTheFallback)
{
    TestGame game("- name: Portrait\n  components: [Portrait]\n");
    auto* portrait = game.Get<Portrait>("Portrait");
    Ref<Hero> fallback = Create<Hero>("fallback"), one = Create<Hero>("one"), two = Create<Hero>("two");
    const uint32_t first = one.Identity();
    int told = 0;
    EventToken token = portrait->ActorChanged.Add([&](AgentBehaviour<Hero>* agent, Ref<Hero>) {
        EXPECT_EQ(agent, portrait);
        ++told;
    });

    portrait->fallback = fallback;
    EXPECT_EQ(portrait->Actor(), fallback);
    portrait->Actor(nullptr);
    EXPECT_EQ(told, 0);
    portrait->Actor(fallback);
    portrait->Actor(one);
    portrait->Actor(one);
    EXPECT_EQ(told, 2);

    DestroyNow(one);
    EXPECT_EQ(portrait->Actor(), fallback);
    portrait->Actor(two);
    EXPECT_EQ(portrait->previous, (std::vector{0u, fallback.Identity(), first}));

    portrait->SetActorAsObject(two);
    EXPECT_EQ(told, 3);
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
    Hero* hero = Create<Hero>("hero");
    auto* root = game.Get<Portrait>("Root");
    root->fallback = hero;
    root->SetActorToChildren();
    EXPECT_EQ(root->actor, nullptr);
    EXPECT_EQ(root->GetAll<Portrait>()[1]->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Child")->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Hidden")->actor, nullptr);

    AgentBehaviour<Hero>::SetActorToChildren(root->object, hero, true);
    EXPECT_EQ(root->actor, hero);
    EXPECT_EQ(game.Get<Portrait>("Hidden")->actor, hero);
    AgentBehaviour<Hero>::SetActorToChildren(nullptr, hero);

    auto ending = std::make_shared<Ending>();
    IAgent<std::shared_ptr<Ending>>::SetActorToChildren(root->object, ending);
    EXPECT_EQ(game.Get<Versus>("Root")->Actor(Of<Hero>()), hero);
    EXPECT_EQ(game.Get<Versus>("Root")->Actor(Of<std::shared_ptr<Ending>>()), ending);
}

TEST(Agent, RefreshesWhatItShowsWhileItIsSeen)
{
    TestGame game("- name: Card\n  components: [EndingCard: {enabled: false}]\n");
    auto* card = game.Get<EndingCard>("Card");
    card->Actor(std::make_shared<Ending>(Ending{3}));
    EXPECT_EQ(card->syncs, 0);
    card->Enabled(true);
    EXPECT_EQ(card->shown, 3);
    card->ActorAsObject(std::make_shared<Ending>(Ending{4}));
    EXPECT_EQ(card->shown, 4);
    EXPECT_EQ(card->syncs, 2);
}
