/*
 * Writes small YAML files into a content folder, loads them through Assets, Resources and Scenes,
 * and compares the objects, the logged errors and the order of enabling with what is expected. The
 * classes at the top are the kinds those files name, and DESCRIBE lists which of their fields a
 * file may set. The fixture points Assets at its folder and clears the shared trace before a test
 * begins. Where a test rewrites a file that may have been read already, it sets the folder anew or
 * invalidates the project's settings before it loads again.
 */
#include "engine/data/Asset.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/TreeReader.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Card's hooks append to this: "+a>b" when a is enabled while its next is b, "-a" when a is
// disabled. It is global, so the fixture empties it for each test.
std::string trace;

/// Derives what it runs with from what it stores.
struct Dial
{
    // running isn't described, so no file can set it. With the default 3 it becomes 6 once the
    // hook has run, and a 0 betrays a Dial that was never completed.
    int stored = 3, running = 0;
    void OnAfterDeserialize() { running = 2 * stored; }
    DESCRIBE(Dial, void, (stored))
};

/// An asset that refers to others and tells when it is complete.
class Card : public DataAsset
{
public:
    std::string title;
    Ref<Card> next;
    Ref<Transform> prop;
    LayerMask layers;
    // Stays 0 unless OnAuthored makes it 1. A file's own value must win over that, so the hook has
    // to come before the fields are read.
    int authored = 0;
    Dial dial;

    // Asks next for its name at this very moment, so the trace also proves that the reference was
    // resolved before the card was enabled.
    void OnEnable() override { trace += "+" + Name() + (next ? ">" + next->Name() : ""); }
    void OnDisable() override { trace += "-" + Name(); }
    void OnAuthored() override { authored = 1; }

    DESCRIBE(Card, DataAsset, (title, next, prop, layers, authored, dial))
};

// Holds one Dial by value and one behind a pointer in a list, because the hook has to reach both.
class Radio : public Component
{
public:
    Dial dial;
    std::vector<std::shared_ptr<Dial>> spares{std::make_shared<Dial>()};
    DESCRIBE(Radio, Component, (dial, spares))
};

// Requires a class that can be made, so an Antenna without a Radio gets one added.
class Antenna : public Component
{
public:
    using Requires = Classes<Radio>;
    DESCRIBE(Antenna, Component, ())
};

/// Only kinds of it can be made.
class Receiver : public Component
{
public:
    virtual void Tune() = 0;
    DESCRIBE(Receiver, Component, ())
};

// Requires an abstract class. Nothing can be added in its place, so a kind of Receiver must
// already be there, or it is an error.
class Aerial : public Component
{
public:
    using Requires = Classes<Receiver>;
    DESCRIBE(Aerial, Component, ())
};

class Reader : public Component
{
public:
    Ref<Card> card;
    Ref<SceneObject> pair;
    DESCRIBE(Reader, Component, (card, pair))
};

class AssetFiles : public testing::Test
{
protected:
    AssetFiles()
    {
        folder = Files::Join(Files::DataFolder(), "content");
        Assets::ContentFolder(folder);
        // The empty first name holds place 0, which makes Props layer 1.
        Write("project.yaml", "scenes: [one, two]\nlayers: [\"\", Props]\n");
        trace.clear();
    }
    // The folder is static state of Assets and would otherwise carry over into tests that run
    // later.
    ~AssetFiles() override { Assets::ContentFolder(""); }
    void Write(const std::string& path, const std::string& text)
    {
        Files::WriteText(Files::Join(folder, path), text);
    }

    TestGame game;
    std::string folder;
};

}

// The card a names b, and b names a again, so neither can be complete before the other exists.
// References leave out the ending .yaml and the leading resources/, but Props/lamp, which lies
// outside of that folder, can still be referred to.
TEST_F(AssetFiles, ReferToEachOtherInCycles)
{
    Write("resources/Cards/a.yaml",
        "$type: Card\ntitle: first\nnext: Cards/many/b\nlayers: [Props, UI]\nauthored: 2\n");
    // b and c state no $type and become Cards like the file. The file sets no field of its own
    // beside $assets, so there is no card "many": the trace doesn't show one, and LoadAll below
    // counts three.
    Write("resources/Cards/many.yaml",
        "$type: Card\n$assets:\n  b: {next: Cards/a, prop: Props/lamp}\n  c: {}\n");
    Write("Props/lamp.yaml",
        "$type: Template\nobjects: [{name: Lamp, children: [{name: Shade, id: shade}]}]\n");

    Ref<Card> a = Resources::Load<Card>("Cards/a");
    ASSERT_TRUE(a);
    EXPECT_EQ(a->next->next, a);
    EXPECT_EQ(a->next->Name(), "b");
    EXPECT_EQ(a->next->prop->object->Name(), "Lamp");
    EXPECT_FALSE(a->next->prop->object->Scene());
    // Props is layer 1 and UI is layer 5, although the project's file doesn't list UI: 2 + 32 =
    // 0b100010.
    EXPECT_EQ(a->layers.bits, 0b100010u);
    EXPECT_EQ(a->authored, 2) << "what the file says wins";
    EXPECT_EQ(a->next->authored, 1);
    // The cards of many.yaml are enabled before a, which asked for them. b can already tell the
    // name of a, so a exists by then but isn't enabled yet.
    EXPECT_EQ(trace, "+b>a+c+a>b");
    EXPECT_EQ(Resources::LoadAll<Card>("Cards").size(), 3u);
    EXPECT_FALSE(Resources::Load<Card>("Cards/A"));
    EXPECT_FALSE(Resources::Load<SceneObject>("Props/lamp")) << "stands outside of the resources";
    EXPECT_TRUE(Assets::Check().empty());

    Card* copy = Copy(a.Get(), "a_copy");
    EXPECT_EQ(copy->title, "first");
    // b still refers to a when a goes. That reference has to read as null afterwards instead of
    // dangling, which is seen here through the copy, whose next is b.
    DestroyNow(a);
    EXPECT_FALSE(copy->next->next);
    EXPECT_TRUE(trace.ends_with("+a_copy>b-a"));
}

// $name changes what Name() returns but not the path: the card is still found by its file, and an
// inner asset by the file's path and its own key.
TEST_F(AssetFiles, MayHaveAnotherNameThanTheirFile)
{
    Write("resources/one/card.yaml", "$type: Card\n$name: first\ntitle: x\n$assets: {inner: {}}\n");
    EXPECT_EQ(Resources::Load<Card>("one/card")->Name(), "first");
    EXPECT_EQ(Resources::Load<Card>("one/card/inner")->Name(), "inner");
}

TEST_F(AssetFiles, ErrorsNameFileAndLine)
{
    Write("resources/bad.yaml", "$type: Card\ntitel: x\nnext: nowhere\nlayers: [Nowhere]\nauthored: many\n");
    Write("resources/worse.yaml", "$type: Card\ntitle: [1, 2\n");
    Write("resources/odd.yaml", "$type: Spaceship\n");
    Write("resources/cards.yaml", "$type: Card\nnext: cards/ace\n$assts: {ace: {}}\n");
    Write("scenes/one.yaml", "$type: Scene\nobjects:\n- name: a\n  components: [{Card: {}}, Aerial]\n");
    LogRecorder log;
    const std::vector<std::string> errors = Assets::Check();
    auto has = [&](std::string_view text) {
        return std::any_of(errors.begin(), errors.end(),
            [&](const std::string& e) { return e.find(text) != std::string::npos; });
    };
    for (const char* expected : {"bad.yaml:2: Card has no field titel; it has title, next,",
             "bad.yaml:3: there is no Card \"nowhere\"", "bad.yaml:4: expected the name of a layer",
             "bad.yaml:5: expected a whole number", "worse.yaml:", "odd.yaml:1:",
             "cards.yaml:3: Card has no field $assts", "one.yaml:4: there is no component Card",
             "one.yaml:4: Aerial needs some kind of Receiver beside it"})
        EXPECT_TRUE(has(expected)) << expected;
    EXPECT_FALSE(has("cards/ace")) << "a slip is one error";

    // Drops what was logged so far, so the match below can only come from Add.
    log.Clear();
    SceneObject::Make("Mast")->Add<Aerial>();
    EXPECT_TRUE(log.Contains("Aerial needs some kind of Receiver")) << "also where code adds it";
}

// What is wrong in one file is told once, and all else holds: the house isn't lost over a slip.
TEST_F(AssetFiles, ADamagedFileIsTheOnlyErrorOfTheSceneThatUsesIt)
{
    // Reaches the damaged lamp by a second way, as a template within a template. The Bell's
    // reference to pair has to hold in all five rounds.
    Write("pair.yaml", "$type: Template\nobjects: [{template: lamp}]\n");
    const std::string shade = "children: [{name: Shade, id: shade}]";
    const std::string card = "$assets: {card: {$type: Card, title: x}}";
    const auto lamp = [](const std::string& fields, const std::string& assets) {
        return "$type: Template\nobjects: [{name: Lamp, " + fields + "}]\n" + assets;
    };
    // The damages are a misspelt key, a misspelt children that also loses the id shade, objects
    // that slipped into the list of components, an asset of unknown type, and a text that breaks
    // off. The flag tells whether lamp/card survives: it does while only the object is damaged,
    // but not when its own type is unknown or the file can't be parsed.
    for (const auto& [file, hasCard] :
        std::initializer_list<std::pair<std::string, bool>>{{lamp("nme: x, " + shade, card), true},
            {lamp("components: [Reader: {pair: $shade}], cildren: [{name: Shade, id: shade}]", card), true},
            {lamp("components: [Reader, {name: Shade, id: shade},\n{name: Bulb, id: bulb}]", card), true},
            {lamp("components: [Reader: {card: lamp/card}], " + shade, "$assets: {card: {$type: Crad}}"),
                false},
            {"$type: Template\nobjects: [{name: Lamp\n", false}})
    {
        SCOPED_TRACE(file);
        Write("lamp.yaml", file);
        // Set again after the rewrite, because this round must see the new text and not what the
        // last one loaded.
        Assets::ContentFolder(folder);
        const LogRecorder log;
        // The scene uses the lamp as a template, by the id shade inside the copy, through
        // lamp/card and through pair. Where the shade is lost, neither the override nor
        // $lamp.shade finds it, yet the count below stays at one.
        Scenes::Load(TestGame::Write("room", R"(
- {template: lamp, id: lamp, children: [{id: shade, active: false}]}
- {name: Bell, components: [ParentConstraint: {sources: [{transform: $lamp.shade}]}, Reader: {card: lamp/card, pair: pair}]})"));
        game.Frames();
        const Reader* reader = game.Get<Reader>("Bell");
        ASSERT_TRUE(reader);
        EXPECT_TRUE(log.Contains("lamp.yaml:"));
        EXPECT_EQ(log.Count(LogKind::Error), 1);
        EXPECT_TRUE(reader->pair);
        EXPECT_EQ(reader->card != nullptr, hasCard);
    }
}

// The circle runs across kinds: the door's Reader names the card lock, whose prop names the door's
// Transform. The lookup starts at the door, and both ends must be set without an error.
TEST_F(AssetFiles, ATemplateMayReferToWhatRefersBackToIt)
{
    Write("door.yaml", "$type: Template\nobjects: [{name: Door, components: [Reader: {card: lock}]}]\n");
    Write("lock.yaml", "$type: Card\nprop: door\n");
    const LogRecorder log;
    EXPECT_TRUE(Assets::Find("door", TypeOf<Template>()));
    const auto* lock = static_cast<Card*>(Assets::Find("lock", TypeOf<Card>()));
    EXPECT_TRUE(lock->prop && lock->prop->Name() == "Door");
    EXPECT_EQ(log.Count(LogKind::Error), 0);
}

// Each file but the last lacks a line or a part of one, and much else fails because of it. The
// message must name the cause with its line, once, and gather what belongs together: ace and king
// share one error, and three references to the missing id thumb are reported at the first. In the
// last file nothing is lost, so the wrong reference itself has to be reported.
TEST_F(AssetFiles, ALostLineIsOneErrorHoweverMuchRefersToIt)
{
    // Refers to hand/ace from outside, which in most rounds doesn't exist. This must not add a
    // second error.
    Write("other.yaml", "$type: Card\nnext: hand/ace\n");
    for (const auto& [file, error] :
        std::initializer_list<std::pair<std::string, std::string>>{
            {"$type: Card\nnext: hand/ace\ndial:\n  stored: 2\n  ace: {title: x}\n  king: {next: hand/ace}\n",
                "hand.yaml:5: Dial has no field ace, king; it has stored"},
            {"$type: Template\nobjects:\n- name: Hand\n  components: [Reader: {card: other}]\n"
             "  ace: {$type: Card}\n  king: {$type: Card}\n",
                "hand.yaml:5: an object has no ace, king: does this belong below $assets?"},
            {"$type: Template\nobjects:\n- name: Hand\n  components:\n"
             "  - ParentConstraint: {sources: [{transform: $thumb}, {transform: $thumb.nail}]}\n"
             "  - ParentConstraint: {sources: [{transform: $thumb}]}\n"
             "$assets: {ace: {$type: Card}}\n",
                "hand.yaml:5: no object of this file has the id \"thumb\""},
            {"$type: Template\nobjects:\n- name: Hand\n  children: [{name: Thumb}]\n  name: Foot\n  "
             "children: []\n",
                "hand.yaml:5: given twice: name, children"},
            {"$type: Template\nobjects:\n- name: Hand\n  children:\n    name: Thumb\n    active: false\n",
                "hand.yaml:4: expected a list of objects"},
            {"$type: Card\nnext: hand/ace\n", "hand.yaml:2: there is no Card \"hand/ace\""}})
    {
        SCOPED_TRACE(file);
        Write("hand.yaml", file);
        Assets::ContentFolder(folder);
        const LogRecorder log;
        // Asks for any kind of Asset, since hand.yaml is a Card in some rounds and a Template in
        // others.
        Assets::Find("hand", TypeOf<Asset>());
        EXPECT_TRUE(log.Contains(error));
        EXPECT_EQ(log.Count(LogKind::Error), 1);
    }
}

TEST_F(AssetFiles, ASlipInTheProjectsSettingsIsNoErrorOfAllThatNamesALayer)
{
    Write("project.yaml", "layrs: [\"\", Props]\n");
    Write("card.yaml", "$type: Card\nlayers: [Props]\n");
    // Without this the settings read from the fixture's project.yaml could still hold, and the
    // misspelt key would go unseen.
    ProjectSettings::Invalidate();
    const LogRecorder log;
    // Props is named twice, by the object and by its card. With layrs misspelt it is no known
    // layer, but neither place may add an error.
    Scenes::Load(TestGame::Write("room", "- {name: Bell, layer: Props, components: [Reader: {card: card}]}"));
    game.Frames();
    EXPECT_TRUE(log.Contains("project.yaml:1: ProjectSettings has no field layrs"));
    EXPECT_EQ(log.Count(LogKind::Error), 1);
}

TEST_F(AssetFiles, TemplatesAreOverriddenWhereTheyAreCopied)
{
    Write("Props/lamp.yaml", R"($type: Template
objects:
- name: Lamp
  scale: [2, 2, 2]
  components: [{ParentConstraint: {weight: 0.5}}]
  children:
  - {name: Shade, id: shade, position: [0, 1, 0]}
)");
    TestGame::Write("x", "");
    const std::string scene = TestGame::Write("room", R"(
- template: Props/lamp
  id: lamp
  name: Big lamp
  position: [1, 0, 0]
  components: [{ParentConstraint: {sources: [{transform: $lamp.shade}]}}, PositionConstraint]
  children:
  - {id: shade, active: false}
  - {name: Extra})");
    Scenes::Load(scene);
    game.Frames();
    SceneObject* lamp = game.Find("Big lamp");
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->transform->LocalScale(), Vec3(2, 2, 2));
    // The transform, one ParentConstraint and the PositionConstraint. The scene's ParentConstraint
    // is merged into that of the template instead of being added as a second one.
    EXPECT_EQ(lamp->Components().size(), 3u);
    // The entry with the id shade changes the template's child, and the one without an id is
    // appended. Shade keeps its position because the scene sets nothing but active.
    ASSERT_EQ(lamp->ChildCount(), 2);
    EXPECT_FALSE(lamp->Child(0)->Active());
    EXPECT_EQ(lamp->Child(0)->transform->LocalPosition(), Vec3(0, 1, 0));
    EXPECT_EQ(lamp->Child(1)->Name(), "Extra");
}

// Counted depth first, the copy holds its root, A and B at 0, 1 and 2. Once Extra stands below A
// it takes place 2 and B moves to 3, so an id looked up by place after that would switch off Extra
// instead of B.
TEST_F(AssetFiles, ChildrenAddedToACopyDoNotShiftItsIds)
{
    Write("Props/pair.yaml", "$type: Template\nobjects:\n- {children: [{name: A, id: a}, {name: B, id: b}]}");
    Scenes::Load(TestGame::Write("room",
        "- {template: Props/pair, children: [{id: a, children: [{name: Extra}]}, {id: b, active: false}]}"));
    game.Frames();
    EXPECT_TRUE(game.Find("Extra")->Active());
    EXPECT_FALSE(game.Find("B")->Active());
}

// Spells a Radio in five ways, the last by what Antenna requires. running is 6 only where the hook
// ran on stored 3, and this is checked for the loaded Radio and for its copy, including the spare
// that no file mentions.
TEST_F(AssetFiles, RecordsAreReadyWhetherTheFileNamesThemOrNot)
{
    for (const char* fields :
        {"Radio", "{Radio: {enabled: true}}", "{Radio: {dial: {}}}", "{Radio: {dial: []}}", "Antenna"})
    {
        TestGame room("- {name: radio, components: [" + std::string(fields) + "]}");
        for (Radio* radio : {room.Get<Radio>("radio"), Instantiate(room.Get<Radio>("radio"))}) {
            EXPECT_EQ(radio->dial.running, 6) << fields;
            EXPECT_EQ(radio->spares[0]->running, 6) << fields;
        }
    }
}

// Antenna is listed before the Radio it needs. If the requirement were met as soon as Antenna is
// added, the file's Radio would be a second one and make four components with the transform. The
// stored 5 shows that the one Radio is that of the file.
TEST_F(AssetFiles, RequiredComponentsAreAddedOnlyWhereTheFileHasNone)
{
    TestGame room("- {name: radio, components: [Antenna, {Radio: {dial: {stored: 5}}}]}");
    const auto& components = room.Find("radio")->Components();
    ASSERT_EQ(components.size(), 3u);
    EXPECT_TRUE(components[1]->As<Antenna>()) << "the order is that of the file";
    EXPECT_EQ(room.Get<Radio>("radio")->dial.stored, 5);
}

TEST_F(AssetFiles, ThingsOfTheWrongShapeAreErrors)
{
    for (const char* object :
        {"{name: a, children: b}", "{name: a, children: {name: b}}", "{name: [a]}", "{tag: {a: b}}",
            "{id: a, components: [{ParentConstraint: {sources: [{transform: $a/Transform/x}]}}]}",
            "{components: Radio}", "{position: 3}", "{name: a, name: b}", "a"})
    {
        LogRecorder log;
        EXPECT_FALSE(TestGame("- " + std::string(object)).hasBegun) << object;
        EXPECT_TRUE(log.Contains("first.yaml:3: ")) << object;
    }
}

TEST_F(AssetFiles, TemplatesOutliveMistakes)
{
    Write("Props/lamp.yaml", "$type: Template\nobjects: [{name: Lamp}]\n");
    auto* lamp = static_cast<SceneObject*>(Assets::Find("Props/lamp", TypeOf<SceneObject>()));
    LogRecorder log;
    // Both ways to destroy a template's object must be refused with an error. The frames further
    // down give a delayed destruction time to happen before lamp is used again.
    Destroy(lamp);
    DestroyNow(lamp);
    EXPECT_EQ(log.Count(LogKind::Error), 2);
    KeepAcrossLoads(lamp);
    game.Frames();
    EXPECT_FALSE(lamp->Scene());
    EXPECT_TRUE(Instantiate(lamp));
}

TEST_F(AssetFiles, HoldAssetsOfOtherKindsBesideTheirOwn)
{
    Write("resources/lamp.yaml", R"($type: Template
objects: [{name: Lamp}]
$assets:
  card: {$type: Card, prop: lamp}
)");
    const Ref<Card> card = Resources::Load<Card>("lamp/card");
    ASSERT_TRUE(card);
    // The same object, not a copy: a card may refer to the template of the very file it is written
    // in.
    EXPECT_EQ(card->prop->object, Resources::Load<SceneObject>("lamp"));
    EXPECT_TRUE(Assets::Check().empty());
}

// Unlike references, templates are copied into each other, so this circle would never end. It is
// reported in hen.yaml, where egg is met for the second time, and not where the lookup began.
TEST_F(AssetFiles, ATemplateThatContainsItselfIsAnError)
{
    Write("egg.yaml", "$type: Template\nobjects:\n- children: [{template: hen}]\n");
    Write("hen.yaml", "$type: Template\nobjects:\n- template: egg\n");
    LogRecorder log;
    Assets::Find("egg", TypeOf<Template>());
    EXPECT_TRUE(log.Contains("hen.yaml:3: the template \"egg\" contains itself"));
}
