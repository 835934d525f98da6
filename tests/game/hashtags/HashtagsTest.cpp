// The hashtags of a prop, and the functions that come and go with them.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityScaler.h"
#include "game/hashtags/AllHashtagStorage.h"
#include "game/hashtags/HashtagFunctionFactory.h"
#include "game/hashtags/IdHashtagResources.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/hashtags/popups/PopupHashtag.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "tests/game/hashtags/HashtagGame.h"
#include "tests/support/Wired.h"

namespace game {
namespace {

// Checks first how a container changes its list and announces it, and then whether hashtags leave
// props as they found them. For the latter the whole catalogue is set out, LookOf turns each prop
// into a text, hashtags come and go, and the texts are compared. FunctionsOn and FunctionsDue do
// the same for what is running on a prop and what its hashtags call for. Texts are comparable once
// things have come to rest, so time passes before they are taken. NamesOf joins names without a
// separator, which reads well for the one-letter hashtags used here.
std::string NamesOf(const HashtagList& hashtags)
{
    std::string names;
    for (const Hashtag* hashtag : hashtags)
        names += hashtag->Name();
    return names;
}

TEST(HashtagContainer, ChangesAsItSaysAndAnnouncesEachOnce)
{
    TestGame game;
    // Static, since the changes below are plain function pointers and their lambdas can't capture
    // anything.
    static Hashtag *a, *b, *x;
    a = Create<Hashtag>("a"), b = Create<Hashtag>("b"), x = Create<Hashtag>("x");
    using C = HashtagContainer;
    // Each case starts from "aba". Removing a by its hashtag takes the last one and leaves "ab",
    // while removing the first instance leaves "ba". An instance that isn't in the list falls back
    // on its hashtag. Events don't quite follow the changes: an empty list in the call with one
    // argument is announced, as is removing x, which isn't there, but setting an amount that is
    // already right is not. A negative amount counts as none.
    const struct
    {
        void (*change)(C&);
        const char* after;
        int events;
    } cases[] = {
        {[](C& c) { c.RemoveHashtag(a); }, "ab", 1},
        {[](C& c) { c.RemoveHashtag(x); }, "aba", 0},
        {[](C& c) { c.AddHashtag(nullptr); }, "aba", 0},
        {[](C& c) {
             // The null in the middle is skipped without losing what follows it, and both
             // additions share one event.
             c.AddHashtags({x, nullptr, b});
         },
            "abaxb", 1},
        {[](C& c) { c.AddHashtags({}); }, "aba", 1},
        {[](C& c) { c.AddHashtags({}, {}); }, "aba", 0},
        {[](C& c) { c.AddHashtags(c.Hashtags()); }, "abaaba", 1},
        {[](C& c) { c.RemoveHashtags({x}); }, "aba", 1},
        {[](C& c) {
             // Naming a hashtag twice takes two of them, again with a single event.
             c.RemoveHashtags({a, a});
         },
            "b", 1},
        {[](C& c) { c.RemoveHashtagInstance(c.HashtagInstances()[0]); }, "ba", 1},
        {[](C& c) { c.RemoveHashtagInstance(std::make_shared<HashtagInstance>(a)); }, "ab", 1},
        {[](C& c) { c.RemoveHashtagsByCategory(a); }, "b", 1},
        {[](C& c) { c.RemoveHashtagsByCategory(x); }, "aba", 0},
        {[](C& c) { c.SetSelfTagAmount(b, 3); }, "ababb", 1},
        {[](C& c) { c.SetSelfTagAmount(a, 2); }, "aba", 0},
        {[](C& c) { c.SetSelfTagAmount(a, -2); }, "b", 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        // A new container for each case, so that no change carries over to the next one.
        C& container = *SceneObject::Make("prop")->Add<C>();
        // The null among the defaults has to be dropped, which is why the list starts as "aba".
        container.defaultHashtags = {a, b, nullptr, a};
        ASSERT_EQ(container.GetTagAmount(a), 2);
        int events = 0;
        // Counting starts after the defaults have been read, so whatever they may announce isn't
        // counted.
        const EventToken counting = container.HashtagsChanged.Add([&](C*) { ++events; });
        each.change(container);
        EXPECT_EQ(NamesOf(container.Hashtags()), each.after);
        // The amount is compared with a count of the letters in the expected text, so it can't
        // drift apart from the list.
        EXPECT_EQ(container.GetTagAmount(a), std::ranges::count(std::string_view(each.after), 'a'));
        EXPECT_EQ(events, each.events);
    }
}

TEST(HashtagContainer, AnyPaintIsPaintButAPlainHashtagIsOnlyItself)
{
    HashtagGame game;
    const HashtagContainer& duck = *game.With("duck", {}, {"red", "zoom", "zoom"})->HashtagContainer();
    using enum HashtagCompareMethod;
    // Red and gold are both paints, so by category the duck has gold, but as an instance it
    // doesn't.
    EXPECT_TRUE(duck.Contains(game.Tag("gold"), Category));
    EXPECT_FALSE(duck.Contains(game.Tag("gold"), Instance));
    EXPECT_FALSE(duck.Contains(game.Tag("eyes"), Category));
    EXPECT_FALSE(duck.Contains(game.Tag("walk"), Category));
    // A null in the list that is asked for is no obstacle, and of an empty list nothing is
    // contained.
    EXPECT_TRUE(duck.ContainsEveryHashtagIn({nullptr, game.Tag("zoom")}, Instance));
    EXPECT_FALSE(duck.ContainsAnyHashtagIn({}, Instance));
    // Zoom comes first although red was given before it; the duck has two of zoom and one of red.
    EXPECT_EQ(duck.GetUniqueHashtags().front()->Name(), "zoom");
    EXPECT_EQ(game.Tag("red")->CategoryTitle(), "paint");
}

TEST(AutoHashtags, FollowRolesAndSizes)
{
    HashtagGame game;
    GameEntity* apple = game.Prop("apple");
    // Reads the amounts at once, without a frame in between, so these hashtags have to follow each
    // change immediately.
    const auto automatic = [&] {
        return std::vector{game.Amount(apple, "any"), game.Amount(apple, "plain"),
            game.Amount(apple, "storied"), game.Amount(apple, "small"), game.Amount(apple, "large")};
    };
    EXPECT_EQ(automatic(), (std::vector{1, 1, 0, 1, 0}));
    // A role turns plain into storied. Storied is also given by hand here, yet its amount is 1 and
    // not 2. At six times its size the apple changes from small to large.
    game.Give(apple, {"roles/breakfast", "storied"});
    apple->Scaler().SetUniformScale(6);
    EXPECT_EQ(automatic(), (std::vector{1, 0, 1, 0, 1}));

    const auto* role = game.Tag("roles/breakfast")->As<NoteHashtag>();
    // The blank in the title is filled with the name of the prop that it is asked for.
    EXPECT_EQ(role->GetTitleFor(apple), "breakfast apple");
    EXPECT_EQ(role->Title(), "breakfast ___");
}

TEST(AllHashtagStorage, FindsEveryHashtagOfTheContentByItsName)
{
    HashtagGame game;
    // Saves name a hashtag by its name alone. If two had the same name the search could return
    // just one of them, and the comparison would fail for the other.
    for (const std::string& path : Assets::Paths())
        if (EngineObject* hashtag =
                path.starts_with("hashtags/") ? Assets::Find(path, TypeOf<Hashtag>()) : nullptr) {
            EXPECT_EQ(AllHashtagStorage::FindByName(hashtag->Name()), hashtag)
                << path << " would be lost by a save";
        }
}

/// All that hashtags may change about a prop, as a text. One with a line of its own talks when it likes.
std::string LookOf(GameEntity* prop)
{
    // Such a prop may be talking in one text and silent in the next with nothing wrong, so talking
    // is left out for it.
    const bool hasLine = std::ranges::any_of(prop->HashtagContainer()->Hashtags(),
        [](const Hashtag* hashtag) { return dynamic_cast<const PopupHashtag*>(hashtag) != nullptr; });
    std::string look =
        Strings::Format("scale {0:f3}, mass {1:f2}, on {2}, life {3}, talks {4}, walks {5}, hashtags",
            prop->Scaler().GetUniformScale(), prop->PhysicsInfo().TotalMass(),
            prop->HashtagStates().ButtonProgress(), prop->HashtagStates().HasLife(),
            !hasLine && prop->HashtagStates().IsPoppingUp(),
            prop->HashtagStates().WalkStateType() != WalkHashtagStateType::Unfunctional);
    // Sorted, so the order in which hashtags were given doesn't matter, but how many there are of
    // each does.
    std::multiset<std::string> names;
    for (const Hashtag* hashtag : prop->HashtagContainer()->Hashtags())
        names.insert(hashtag->Name());
    for (const std::string& name : names)
        look += " " + name;
    for (const Rigidbody* body : prop->GetAllBelow<Rigidbody>(true))
        look += Strings::Format("\nbody, kinematic {0}", body->Kinematic());
    for (const Collider* collider : prop->GetAllBelow<Collider>())
        look += Strings::Format("\ncollider {0}", collider->Enabled());
    // The number of materials is noted as well as the first material, so a layer that an effect
    // has left on top shows up. A renderer without a material is listed without colours.
    for (const Renderer* renderer : prop->GetAllBelow<MeshRenderer>()) {
        const Material* material = renderer->SharedMaterial();
        look +=
            Strings::Format("\nrenderer {0}, {1} materials", renderer->Enabled(), renderer->materials.size());
        if (material)
            look += Strings::Format(", {0:f2} {1:f2} {2}", material->Color(),
                material->Color("_EmissionColor"), Ref(material->MainTexture()));
    }
    return look + Strings::Format("\n{0} parts", prop->RenderPartsInfo()->Parts().size());
}

/// The classes of the functions that it has, or that its hashtags call for.
std::multiset<std::string> FunctionsOn(GameEntity* prop)
{
    // Names may repeat, so a function that was made twice by mistake gives a text too many.
    std::multiset<std::string> names;
    for (const HashtagFunction* function : prop->GetAllBelow<HashtagFunction>(true))
        names.insert(function->Type().name);
    return names;
}
std::multiset<std::string> FunctionsDue(GameEntity* prop)
{
    // Hashtags that share a template lead to one function, so the templates are collected in a
    // set. A hashtag without a function puts a null there, which is left out below.
    std::set<HashtagFunction*> templates;
    for (const Hashtag* hashtag : prop->HashtagContainer()->Hashtags())
        templates.insert(HashtagFunctionFactory::FindHashtagFunctionTemplate(hashtag));
    std::multiset<std::string> names;
    for (const HashtagFunction* function : templates)
        if (function)
            names.insert(function->Type().name);
    return names;
}

/// What the player or a card can give, of which each does something.
HashtagList WorkingHashtags()
{
    // Hashtags without a function are dropped, as there would be nothing to undo.
    HashtagList all = AllHashtagStorage::SharedIdHashtagResources()->Objects();
    std::erase_if(all, [](const Hashtag* hashtag) { return !hashtag->HasFunction(); });
    return all;
}

std::vector<std::string> Catalogue()
{
    std::vector<std::string> names;
    // Takes paths with exactly one folder below props, so props/a/b gives b, while deeper and
    // shallower paths are left out.
    for (const std::string& path : Assets::Paths())
        if (path.starts_with("props/") && std::ranges::count(path, '/') == 2)
            names.push_back(path.substr(path.rfind('/') + 1));
    return names;
}

/// Each on a spot of its own, outside the room.
std::vector<GameEntity*> WholeCatalogue(HashtagGame& game)
{
    std::vector<GameEntity*> props;
    for (const std::string& name : Catalogue()) {
        // Twelve to a row, starting behind the back wall. Number 13 is the second in the second
        // row, at x = 4.6 - 26 = -21.4 and z = 4.4 + 7 = 11.4.
        const int place = int(props.size());
        props.push_back(game.Prop(name, {float(place % 12) * 4.6f - 26, 0, float(place / 12) * 4.4f + 7}));
    }
    // The props come to rest before anyone takes a text of them.
    game.Seconds(1.2f);
    return props;
}

TEST(Hashtags, EachComesOffEveryPropAndLeavesItAsItWas)
{
    HashtagGame game;
    LogRecorder log;
    const std::vector<GameEntity*> props = WholeCatalogue(game);
    // Guards against a catalogue that wasn't found, with which the loops below would pass without
    // testing anything.
    ASSERT_GT(props.size(), 30u);
    std::vector<std::string> before;
    std::ranges::transform(props, std::back_inserter(before), LookOf);
    for (Hashtag* hashtag : WorkingHashtags()) {
        for (GameEntity* prop : props)
            prop->HashtagContainer()->AddHashtag(hashtag);
        game.Frames(6);
        for (GameEntity* prop : props)
            prop->HashtagContainer()->RemoveHashtag(hashtag);
        // Long enough for sizes and the like to swing back. The comparison then stops at the first
        // difference, because a prop that was left changed would fail for all the hashtags after
        // it too.
        game.Seconds(1.2f);
        for (size_t i = 0; i < props.size(); ++i)
            ASSERT_EQ(LookOf(props[i]), before[i]) << hashtag->Name() << " on " << props[i]->Name();
    }
    // Warnings and errors count as failures even if the props look right.
    for (const LogLine& line : log.Lines())
        EXPECT_EQ(line.kind, LogKind::Info) << line.message << " (" << line.context << ")";
}

TEST(Hashtags, InRandomMixesThereIsAlwaysOneFunctionOfEachKindThatIsDue)
{
    HashtagGame game;
    LogRecorder log;
    const std::vector<GameEntity*> props = WholeCatalogue(game);
    const HashtagList hashtags = WorkingHashtags();
    // What is in the scene now is remembered, so objects that effects or spawners leave outside
    // the props can be found at the end.
    const std::vector<SceneObject*> roots = Scenes::Active().Roots();
    std::vector<std::string> before;
    std::ranges::transform(props, std::back_inserter(before), LookOf);
    // A record of what each prop has been given on top of its own hashtags. It is kept in step
    // with the container, so the test knows what it may take and what to remove at the end.
    std::vector<HashtagList> given(props.size());
    // A fixed seed, so a failure comes back in the same frame each time.
    RandomGenerator random(7);
    for (int frame = 0; frame < 400; ++frame) {
        for (int change = 0; change < 6; ++change) {
            const int i = random.Range(0, int(props.size()));
            HashtagContainer& container = *props[i]->HashtagContainer();
            // A prop that was given nothing can only get something. Otherwise 0 to 3 adds, 4
            // removes while the prop is inactive, 5 removes and gives back at once, and 6 and 7
            // simply remove.
            const int what = given[i].empty() ? 0 : random.Range(0, 8);
            if (what < 4) {
                container.AddHashtag(given[i].emplace_back(hashtags[random.Range(0, int(hashtags.size()))]));
                continue;
            }
            const auto chosen = given[i].begin() + random.Range(0, int(given[i].size()));
            // Also while its room isn't shown, and off and on again within the frame.
            props[i]->object->Active(what != 4);
            // The container comes first, because erasing the entry would leave the iterator
            // pointing at nothing valid.
            container.RemoveHashtag(*chosen);
            if (what == 5)
                container.AddHashtag(*chosen);
            else
                given[i].erase(chosen);
            props[i]->object->Active(true);
        }
        // A single frame has to be enough for functions to be made and cleared away after up to
        // six changes, even if several of them hit the same prop.
        game.Frames();
        for (GameEntity* prop : props)
            ASSERT_EQ(FunctionsOn(prop), FunctionsDue(prop)) << prop->Name() << " in frame " << frame;
    }
    for (size_t i = 0; i < props.size(); ++i)
        props[i]->HashtagContainer()->RemoveHashtags(given[i]);
    // Much longer than a frame, as running effects have to end before the props and the scene are
    // compared with the start.
    game.Seconds(4);
    for (size_t i = 0; i < props.size(); ++i)
        EXPECT_EQ(LookOf(props[i]), before[i]) << props[i]->Name() << " after " << NamesOf(given[i]);
    for (SceneObject* root : Scenes::Active().Roots())
        EXPECT_TRUE(std::ranges::count(roots, root)) << root->Name() << " is left over";
    for (const LogLine& line : log.Lines())
        EXPECT_EQ(line.kind, LogKind::Info) << line.message << " (" << line.context << ")";
}

TEST(Hashtags, ThoseGivenInPlayComeBackFromASaveWithTheirState)
{
    HashtagGame game;
    GameEntity *teddy = game.Prop("teddy"), *duck = game.Prop("duck", {2, 0, 0});
    game.Seconds(1.1f);
    const auto secondPart = std::make_shared<SaveData>();
    // The paint goes on the last part, so a save that lost the choice would put it on another part
    // and change the text.
    MaterialHashtag::SaveOverridePartIndex(-1, secondPart.get());
    for (const std::string name :
        {"eyes", "blue", "bigger", "light", "button", "button", "swattable", "lines/baa"})
    {
        const std::shared_ptr<SaveData> data = name == "blue" ? secondPart : nullptr;
        // A hashtag given in play is entered twice: in the container, where it works, and in the
        // data from which it is saved. Both get the same choice of part.
        teddy->DynamicHashtagsSaveData().Add(game.Tag(name), data);
        teddy->HashtagContainer()->AddHashtag(game.Tag(name), data);
    }
    game.Frames();
    // Two buttons make 2 the highest step, so step 1 is the progress of 0.5 that is checked at the
    // end. It is neither off nor fully on, so a button that started afresh would be noticed.
    teddy->TryGetHashtagFunction<ButtonHashtagFunc>()->ChangeButtonStepTo(1);
    teddy->TryGetHashtagFunction<LifeHashtagFunc>()->KillerEntity(duck);
    game.Seconds(5);
    const std::string before = LookOf(teddy);

    HouseSaverDataProp saved, loaded;
    saved.SaveFor(teddy);
    // Passing through text makes sure that nothing survives as a mere pointer to the old teddy.
    FromJson(ToJson(saved), loaded);
    // The old teddy has to be gone before the new one is made. The duck stays, since the restored
    // teddy has to find its killer again in the same duck.
    DestroyNow(teddy->object);
    loaded.Initialize();
    loaded.ResetFor(loaded.PropGameEntity());
    game.Seconds(2);
    teddy = loaded.PropGameEntity();
    EXPECT_EQ(LookOf(teddy), before);
    EXPECT_FLOAT_EQ(teddy->HashtagStates().ButtonProgress(), 0.5f);
    EXPECT_EQ(teddy->TryGetHashtagFunction<LifeHashtagFunc>()->KillerEntity(), duck);
}

TEST(HashtagDisplays, KeepALabelWithTitleAndAmountForEachHashtagOfAProp)
{
    HashtagGame game(Wired(R"(
- {name: Label, id: label, active: false, components: [HashtagNumberSync, HashtagInfoSync: {title: @value}]}
- name: Labels
  components:
  - TemplateSpawner: {template: $label, activateInstance: true}
  - HashtagAgentsSpawnerOfContainer: {hashtagRequirement: {hashtags: [hashtags/walk, hashtags/glue], logicType: Any}}
)"));
    // The glue is there before the labels are told about the duck, and walk comes afterwards, so
    // both ways for a label to appear are covered.
    GameEntity* duck = game.With("duck", {}, {"glue"});
    const AgentsSpawner& labels = *game.Get<AgentsSpawner>("Labels");
    // Joins the numbers on the labels: "12" is one glue and two walks, on two labels and not on
    // three.
    const auto amounts = [&] {
        std::string all;
        for (const SceneObject* label : labels.AgentSceneObjects())
            all += ToText(label->Get<NumberBehaviour>()->ValueAsFloat());
        return all;
    };
    Order("Labels", "SetContainerByGameEntity", duck);
    game.Give(duck, {"walk", "walk"});
    EXPECT_EQ(amounts(), "12");
    EXPECT_EQ(Overheard(), "glue  walk") << "each is empty as it appears, and none is made twice";
    // The label goes together with the last of its hashtag, and the other keeps its amount.
    game.Take(duck, "glue");
    EXPECT_EQ(amounts(), "2");
}

}
}
