/*
 * Checks the ways to reach an object's members without a direct C++ call: events bound in scene
 * text, handlers added in code, Send by name and paths read by ReadPath, with constraints at the
 * end. A Listener appends what was called to one static trace. The call tests load a small scene,
 * set something off, then take the trace and compare it with the expected words. Since the trace
 * is shared by all listeners, it shows calls across objects, and what one step leaves in it would
 * show up in the next check.
 */
#include "engine/core/Constraint.h"
#include "engine/core/Send.h"
#include "engine/core/Watch.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Writes down which of its operations was called, and with what.
class Listener : public Component
{
public:
    static inline std::string trace;
    // Reading empties the trace, so the next check sees only what came after this one. It shares
    // its name with Take(AnyValue) below; the cast in DESCRIBE picks that one for calls by name.
    static std::string Take() { return std::exchange(trace, {}); }
    // Puts a space before each entry but the first: Ring and then Set(3) give "ring int3". Ring
    // passes an empty text, so that its name stands alone.
    template<class T>
    void Note(const char* what, const T& value)
    {
        (trace += trace.empty() ? "" : " ") += std::string(what) + ToText(value);
    }

    BoundEvent<> onRung;
    BoundEvent<int> onCounted;
    BoundEvent<SceneObject*> onMet;
    float volume = 1;

    void Ring() { Note("ring", ""); }
    void Set(int value) { Note("int", value); }
    void Set(float value) { Note("float", value); }
    void Set(const std::string& value) { Note("text", value); }
    void Meet(SceneObject* object) { Note("object", object); }
    void Take(AnyValue value) { Note("any", value); }
    // Destroys its own object in the middle of a raise, so the calls that follow in the same list
    // must cope with a target that has just gone.
    void Vanish() { DestroyNow(object); }
    const SceneObject* Home() const { return object->Parent(); }
    std::string_view Word() const { return "ding"; }
    float Volume() const { return volume; }
    void Volume(float value)
    {
        volume = value;
        Note("volume", value);
    }

    struct Echo
    {
        std::vector<int> delays{3, 5};
        DESCRIBE(Echo, void, (delays))
    };
    // Holds exactly one Echo, so in a path echoes.0.delays.1 is 5 and echoes.1 is past the end.
    std::vector<Echo> echoes{{}};

    // The casts choose among overloads. Set appears three times under one name, which leaves the
    // choice to the argument given in the scene text.
    DESCRIBE(Listener, Component, (onRung, onCounted, onMet, volume, echoes),
        (Ring, (void(int))Set, (void(float))Set, (void(const std::string&))Set, Meet, (void(AnyValue))Take,
            Vanish, (void(float))Volume, Home, Word))
};

/// Knows nothing but what its base does.
class Heir : public Listener
{
    // The list is empty, so a call of Ring on an Heir succeeds only if the lookup goes on to the
    // base's description.
    DESCRIBE(Heir, Listener, ())
};

}

TEST(BoundEvents, CallWhatTheSceneSays)
{
    // Each text becomes the list of onCounted, which is then raised with 7. With pass the 7 goes
    // through; otherwise value does, and its form picks the overload: 3 takes int, 0.5 takes
    // float, and as overrides that. A target of none, an inactive object or a destroyed one is
    // skipped, while a component that is merely disabled still gets its call. In the last case A
    // rings although B went two calls before.
    const std::pair<const char*, const char*> cases[] = {
        {"{target: $a, call: Ring}", "ring"},
        {"{target: $a/Listener, call: Set, value: 3}", "int3"},
        {"{target: $a, call: Set, value: 3, as: float}", "float3"},
        {"{target: $a, call: Set, value: 0.5}", "float0.5"},
        {"{target: $a, call: Set, value: 3, as: string}", "text3"},
        {"{target: $a, call: Set, pass: true}", "int7"},
        {"{target: $a, call: Volume, pass: true}", "volume7"},
        {"{target: $a, call: Take, pass: true}", "any7"},
        {"{target: $a, call: Meet, value: $b}", "objectB (SceneObject)"},
        {"{target: none, call: Ring}", ""},
        {"{target: $b/Heir, call: Ring}", "ring"},
        {"{target: $b/Heir, call: Enabled, value: false}, {target: $b/Heir, call: Ring}", "ring"},
        {"{target: $b, call: Active, value: false}", ""},
        {"{target: $b, call: Vanish}, {target: $b, call: Ring}, {target: $a, call: Ring}", "ring"},
    };
    for (auto [call, trace] : cases) {
        // B comes after A in the text, so $b must be resolved once the whole scene has been read.
        TestGame game("- {name: A, id: a, components: [{Listener: {onCounted: [" + std::string(call) +
            "]}}]}\n- {name: B, id: b, components: [Listener, Heir]}");
        ASSERT_TRUE(game.hasBegun) << call;
        // Empties the trace so that only the raise counts.
        Listener::Take();
        game.Get<Listener>("A")->onCounted.Raise(7);
        EXPECT_EQ(Listener::Take(), trace) << call;
    }
}

TEST(BoundEvents, WrongCallsAreErrorsOfTheFile)
{
    LogRecorder log;
    // In turn: an unknown method, a value for a method that takes none, an unknown id, an int
    // passed where an object is wanted, and no call at all. The event is never raised here, so the
    // refusal has to come from loading.
    for (const char* call : {"{target: $a, call: Sing}", "{target: $a, call: Ring, value: 1}",
             "{target: $c, call: Ring}", "{target: $a, call: Meet, pass: true}", "{target: $a}"})
    {
        TestGame game(
            "- {name: A, id: a, components: [{Listener: {onCounted: [" + std::string(call) + "]}}]}");
        EXPECT_FALSE(game.hasBegun) << call;
    }
}

TEST(Events, HandlersMayComeAndGoDuringTheRaise)
{
    TestGame game;
    auto* a = SceneObject::Make("a")->Add<Listener>();
    auto* b = SceneObject::Make("b")->Add<Listener>();
    Event<> rung;
    rung.Add(a, &Listener::Ring);
    // The returned token owns the handler: resetting it is what takes the lambda out again. The
    // lambda changes the list it is being called from.
    EventToken token = rung.Add([&] {
        Listener::trace += " change";
        rung.Remove(b, &Listener::Ring);
        rung.Add(a, &Listener::Ring);
    });
    rung.Add(b, &Listener::Ring);
    rung.Raise();
    EXPECT_EQ(Listener::Take(), "ring change ring") << "the list as it stood";
    // This leaves two entries for a, one from the start and one added during the raise, hence two
    // rings. The entry for b went when the lambda ran.
    token.reset();
    rung.Raise();
    EXPECT_EQ(Listener::Take(), "ring ring");
    rung.Remove(a, &Listener::Ring);
    // Destroying a must leave no handler bound to it, so the event then tests as false and a raise
    // calls nothing.
    DestroyNow(a);
    EXPECT_FALSE(rung);
    rung.Raise();
    EXPECT_EQ(Listener::Take(), "");
}

TEST(CallsByName, ReachTheObjectItsChildrenOrItsParents)
{
    TestGame game(R"(
- name: Top
  components: [Listener]
  children:
  - name: Middle
    components: [Listener]
    children:
    - {name: Asleep, active: false, components: [Listener]}
    - {name: Awake, components: [Listener]})");
    SceneObject* middle = game.Find("Middle");
    Send(middle, "Ring");
    EXPECT_EQ(Listener::Take(), "ring");
    // Below includes the object itself and skips the inactive Asleep: Middle and Awake ring, which
    // makes two.
    Send(middle, "Ring", Reach::Below);
    EXPECT_EQ(Listener::Take(), "ring ring");
    // Above starts at the object itself, and here even an inactive one is called: Asleep, Middle
    // and Top make three. Ring takes no argument, so the surplus one is dropped.
    Send(game.Find("Asleep"), "Ring", "an argument nobody wants", Reach::Above);
    EXPECT_EQ(Listener::Take(), "ring ring ring");
    Send(middle, "Take", middle->transform);
    EXPECT_EQ(Listener::Take(), "anyMiddle (Transform)");
    LogRecorder log;
    Send(middle, "Sing");
    EXPECT_EQ(log.Lines().size(), 0u);
    // A name that nobody knows is ignored by default; the last argument turns that into a log
    // entry.
    Send(middle, "Sing", Reach::Object, true);
    EXPECT_TRUE(log.Contains("Sing"));
}

TEST(Paths, ReadAnyFieldOrProperty)
{
    TestGame game(R"(
- name: House
  children:
  - name: Bell
    position: [1, 2, 3]
    components: [{Listener: {volume: 0.5}}, {Listener: {volume: 0.25}}]
    children: [{name: Clapper}]
- {name: Lamp (copy), position: [4, 5, 6]}
- {name: Asleep, active: false, components: [Listener]})");
    // The first name may lie anywhere in the scene, and later ones at any depth below it, so
    // House/Clapper skips Bell. A number after a class counts from 0: Component/2 is the second
    // Listener, because the Transform is 0 and the first Listener 1. Inactive objects are found
    // too, and Lamp finds "Lamp (copy)". A path that leads nowhere gives a text in brackets naming
    // the missing part.
    const std::pair<const char*, const char*> cases[] = {{"House/Bell/Transform.Position", "(1, 2, 3)"},
        {"House/Bell/Transform.Position.y", "2"}, {"House/Bell/Listener.volume", "0.5"},
        {"House/Bell/Listener.Volume", "0.5"}, {"House/Bell", "Bell (SceneObject)"},
        {"House/Cat/Listener.volume", "(no Cat in House)"}, {"House/Bell/Listener.weight", "(no weight)"},
        {"House/Bell.Layer", "0"}, {"House.Active", "True"}, {"House/Bell/Listener.echoes.0.delays.1", "5"},
        {"House/Bell/Listener.echoes.1.delays", "(no 1.delays)"}, {"Asleep/Listener.volume", "1"},
        {"Bell/Transform.Position.x", "1"}, {"Bell/Transform.position.x", "(no position, but Position)"},
        {"", "(no )"}, {"House/Clapper", "Clapper (SceneObject)"}, {"House/Listener.volume", "0.5"},
        {"Bell/Listener.Home", "House (SceneObject)"}, {"Bell/Listener.Home.Active", "True"},
        {"Bell/Listener.Word", "ding"}, {"Bell/Listener/1.volume", "0.25"},
        {"Bell/Listener/2.volume", "(no Listener in Bell)"}, {"Lamp/Transform.Position.x", "4"},
        {"Cat/Listener.volume", "(no Cat)"}, {"Bell/Component/2.volume", "0.25"},
        {"Bell/Transform.LocalRotation.y", "0"}};
    for (auto [path, text] : cases)
        EXPECT_EQ(ReadPath(path), text);
}

TEST(Constraints, FollowWithoutBeingAChild)
{
    TestGame game(R"(
- {name: Source, id: source, position: [1, 0, 0]}
- {name: Follower, position: [0, 3, 0], components: [{ParentConstraint: {active: false, sources: [{transform: $source}]}}]}
- {name: Half, components: [{PositionConstraint: {weight: 0.5, sources: [{transform: $source}]}}]})");
    Transform* source = game.Find("Source")->transform;
    Transform* follower = game.Find("Follower")->transform;
    // Takes the present offset from the source, (-1, 3, 0), as the one to keep, so the follower
    // doesn't jump when the constraint begins to work.
    game.Get<ParentConstraint>("Follower")->SwitchOnInPlace();
    game.Frames();
    EXPECT_EQ(follower->Position(), Vec3(0, 3, 0));
    EXPECT_EQ(game.Find("Half")->transform->Position(), Vec3(0.5f, 0, 0));
    // A quarter turn about z takes the offset (-1, 3) to (-3, -1); added to the source at (1, 0)
    // this gives (-2, -1).
    source->LocalEulers({0, 0, 90});
    game.Frames();
    EXPECT_EQ(follower->Position(), Vec3(-2, -1, 0));
    // The source lives until the end of the first frame, so it takes a second one to show that the
    // follower stays put without it.
    Destroy(source->object);
    game.Frames(2);
    EXPECT_EQ(follower->Position(), Vec3(-2, -1, 0));
}
