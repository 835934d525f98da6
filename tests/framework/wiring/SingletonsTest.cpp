/*
 * Checks how singletons, finders, getters and resource loaders find, make and remember their
 * objects. The small described classes give them something to look for, and each test builds its
 * own TestGame before it asks for any of them. Many checks work in steps: a call that must still
 * give the old or an empty answer, then a frame, a Refresh or a scene load, and then the same call
 * with the new answer.
 */
#include "framework/wiring/Singletons.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/Loaders.h"

using namespace framework;

namespace {

class Leader : public SceneSingletonBehaviour<Leader>
{
    DESCRIBE(Leader, SceneSingletonBehaviour<Leader>, ())
};
class Network : public GlobalSingletonBehaviour<Network>
{
    DESCRIBE(Network, GlobalSingletonBehaviour<Network>, ())
};
class Store : public GlobalNullableSingletonBehaviour<Store>
{
    DESCRIBE(Store, GlobalNullableSingletonBehaviour<Store>, ())
};
class Hero : public Component
{
public:
    // Both are static and so outlive the TestGame of a single test. The second one accepts only
    // objects that carry the tag Player.
    static inline ObjectInstanceFinder<Hero> finder{}, taggedFinder{"Player"};

    DESCRIBE(Hero, Component, ())
};
class Settings : public DataAsset
{
public:
    int count = 3;
    DESCRIBE(Settings, DataAsset, (count))
};

}

TEST(SceneSingletons, AreMadeOnDemandAndStayAlone)
{
    TestGame game;
    LogRecorder log;
    Leader* first = Leader::Instance();
    EXPECT_EQ(first->Name(), "Singleton [Leader]");
    SceneObject* second = SceneObject::Make("second");
    second->Add<Leader>();
    game.Frames();
    // Here the whole object of the duplicate goes, not just the component, and the first leader
    // stays without a warning.
    EXPECT_FALSE(game.Find("second"));
    EXPECT_EQ(Leader::Instance(), first);
    EXPECT_EQ(log.Count(LogKind::Warning), 0);

    DestroyNow(first->object);
    // Straight after the destruction the answer is null and no replacement is made; that happens
    // on demand once frames have run.
    EXPECT_EQ(Leader::Instance(), nullptr) << "the scene may be going";
    game.Frames();
    EXPECT_NE(Leader::Instance(), nullptr);
    DestroyNow(Leader::Instance()->object);
    game.Frames();
    App::Quit();
    // Frames have passed since the destruction, which was enough for a new leader above, but after
    // Quit none is made any more.
    EXPECT_EQ(Leader::Instance(), nullptr);
}

TEST(GlobalSingletons, OutliveScenesAndStayAlone)
{
    TestGame game("- {name: shop, components: [Store]}\n- {name: other, components: [Store]}");
    LogRecorder log;
    // Both objects in the scene carry a Store. The one on shop wins, and the one on other is gone
    // after the frames below.
    EXPECT_EQ(Store::Instance()->Name(), "shop");
    Network* network = Network::Instance();
    EXPECT_EQ(network->Name(), "Network");
    SceneObject* second = SceneObject::Make("second");
    second->Add<Network>();
    // The message is written while the component is being added, before a frame runs; the removal
    // itself is checked after the frames.
    EXPECT_TRUE(log.Contains(
        "Only one instance is allowed for Network! Keep Network (Network) (current), destroy second "
        "(Network) (new)."));
    game.Frames();
    // Unlike the duplicate Leader, this one loses only its component, so the object second is
    // still there to be asked.
    EXPECT_FALSE(second->Get<Network>());
    EXPECT_FALSE(game.Get<Store>("other"));

    Scenes::Load(TestGame::Write("next", ""));
    game.Frames();
    EXPECT_EQ(Network::Instance(), network);
    EXPECT_TRUE(Store::Instance());
    DestroyNow(Store::Instance());
    // A nullable singleton is not made on demand: once destroyed it stays null, where
    // Network::Instance() above made its own object.
    EXPECT_FALSE(Store::Instance());
}

// A scene can name any class that is described, also these.
TEST(Singletons, ABareBaseIsNotTakenForTheInstance)
{
    TestGame game;
    SceneObject* bare = SceneObject::Make("bare");
    // The bases can be added as components, but they are no Store and no Leader. Taking one for
    // the instance would hand out a pointer to an object of the wrong type.
    bare->Add<GlobalNullableSingletonBehaviour<Store>>();
    bare->Add<SceneSingletonBehaviour<Leader>>();
    EXPECT_FALSE(Store::Instance());
    EXPECT_EQ(Leader::Instance()->Name(), "Singleton [Leader]");
}

TEST(Finders, SearchForTwoFramesAfterTheScenesChanged)
{
    TestGame game("- {name: sign, tag: Player}");
    EXPECT_FALSE(Hero::finder.Instance());
    game.Frames(3);
    SceneObject* late = SceneObject::Make("late");
    Hero* hero = late->Add<Hero>();
    // The three frames have used up the two in which the finder searches, so it keeps its empty
    // answer although a Hero exists by now. Refresh lets it search again.
    EXPECT_FALSE(Hero::finder.Instance());
    Hero::finder.Refresh();
    EXPECT_EQ(Hero::finder.Instance(), hero);

    EXPECT_FALSE(Hero::taggedFinder.Instance());
    late->Tag("Player");
    EXPECT_EQ(Hero::taggedFinder.Instance(), hero)
        << "an object of that tag without the component is passed over";

    Scenes::Load(TestGame::Write("next", "- {name: new, components: [Hero]}"));
    game.Frames(5);
    // The old Hero went with its scene, and the load itself reopens the search, so no Refresh is
    // needed.
    EXPECT_EQ(Hero::finder.Instance()->Name(), "new");
}

TEST(Getters, RememberWhatTheyFound)
{
    TestGame game("- {name: parent, children: [{name: child, active: false, components: [Hero]}]}");
    Transform* parent = game.Find("parent")->transform;
    ComponentGetter<Hero> one;
    EXPECT_FALSE(one.GetComponent(parent));
    EXPECT_FALSE(one.GetComponentInChildren(parent));
    // A miss is not kept, so the same getter can go on with a wider search. The last argument lets
    // it see the inactive child, which has the only Hero.
    EXPECT_EQ(one.GetComponentInChildren(parent, true)->Name(), "child");
    // With a find in hand the getter doesn't need an object to search, so null still yields the
    // child's Hero.
    DestroyNow(one.GetComponent(nullptr));
    EXPECT_FALSE(one.GetComponentInChildren(parent, true));

    parent->object->Add<Hero>();
    ComponentsGetter<Hero> all;
    EXPECT_TRUE(all.GetComponents(nullptr).empty());
    // This getter keeps an empty list too: the call with null settled the result, and the parent's
    // Hero shows up only after Refresh.
    EXPECT_TRUE(all.GetComponents(parent).empty());
    all.Refresh();
    EXPECT_EQ(all.GetComponents(parent).size(), 1u);

    RequiredComponentGetter<Hero> required;
    Hero* added = required.GetComponent(game.Find("child"));
    EXPECT_TRUE(added);
    // The parent has a Hero of its own, but the getter stays with the one that it added to child.
    EXPECT_EQ(required.GetComponent(parent), added);
    DestroyNow(added);
    EXPECT_FALSE(required.GetComponent(game.Find("child"))) << "it is added only once";
}

TEST(Loaders, ReplaceMissingSettings)
{
    TestGame game;
    LogRecorder log;
    ObjectResourcesLoader<Settings> plain("nowhere");
    EXPECT_FALSE(plain.Object());
    EXPECT_FALSE(plain.Object());
    // A failed load is not remembered, so each of the two calls tries again and warns again.
    EXPECT_EQ(log.Count(LogKind::Warning), 2);
    EXPECT_TRUE(log.Contains("Failed to load Settings in Resources path: nowhere"));
    log.Clear();
    DataAssetResourcesLoader<Settings> settings("nowhere");
    Settings* made = settings.Object();
    ASSERT_TRUE(made);
    EXPECT_EQ(made->Name(), "Settings");
    // The missing asset is made once, named after its class, and handed out again on the next
    // call.
    EXPECT_EQ(settings.Object(), made);
    EXPECT_EQ(log.Count(LogKind::Warning), 2);
    EXPECT_TRUE(ObjectsResourcesLoader<Settings>("nowhere").Objects().empty());
}
