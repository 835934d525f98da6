/*
 * Plays small scenes step by step and compares, as text, what the trigger hooks reported. A
 * listener component appends a word for each call to a shared string, and Take hands that string
 * over and empties it, so a check covers just the steps since the last Take. The string, the names
 * of colliders and the one-time enter hook are globals that outlive a game, which is why the
 * game's constructor refills the names and discards the text. The tests cover who is told, in
 * which order, how a contact ends, and what hooks may do while reports are being handed out.
 */
#include "engine/physics/collision/Triggers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "tests/support/TestGame.h"
#include <iterator>
#include <set>

using namespace engine;

namespace {

// Collider names by key, noted while the colliders still exist, so that an exit from a destroyed
// one can be named.
std::map<uint32_t, std::string> names;
std::string heard;
std::function<void(Component&)> onEnter;

/// Writes down what it hears, as "name+other" for enter, "=" for stay and "-" for exit.
class TriggerListener : public Component
{
public:
    void OnTriggerEnter(Collider* other) override
    {
        Hear('+', other);
        // Emptied before it is called, so the action runs once even if it throws or leads to
        // further enter calls.
        if (onEnter)
            std::exchange(onEnter, nullptr)(*this);
    }
    void OnTriggerStay(Collider* other) override { Hear('=', other); }
    void OnTriggerExit(Collider* other) override { Hear('-', other); }

    DESCRIBE(TriggerListener, Component, ())

private:
    void Hear(char what, const Collider* other)
    {
        // The other collider is null once it has been destroyed; its identity then comes from
        // Triggers::Other() and gives a text such as "zone-gone part".
        heard += (heard.empty() ? "" : " ") + Name() + what +
            (other ? other->Name() : "gone " + names[Triggers::Other().Identity()]);
    }
};

std::string Take() { return std::exchange(heard, {}); }

/// Every frame is one physics step.
class TriggerGame : public TestGame
{
public:
    explicit TriggerGame(const std::string& objects) : TestGame(objects, EvenFrames())
    {
        Frames(); // The first one only starts things.
        names.clear();
        // Colliders created later, as by Instantiate in a hook, are not in this table.
        for (Collider* collider : Scenes::FindAll<Collider>())
            names[collider->Key()] = collider->Name();
        Take();
    }

private:
    static StartUp EvenFrames()
    {
        StartUp startUp = StartUp::Headless();
        // Counts such as Frames(100) stand for as many physics steps only while this equals the
        // length of one step.
        startUp.frameDelta = 0.02;
        return startUp;
    }
};

// The prop has the body but no collider of its own, while its child has the collider. One contact
// therefore gives three words: the zone hears of the part, and both the part and the prop hear of
// the zone.
const char* const roomWithProp = R"(
- name: zone
  components: [BoxCollider: {isTrigger: true, size: [4, 4, 4]}, TriggerListener]
- name: prop
  components: [Rigidbody: {useGravity: false}, TriggerListener]
  children:
  - name: part
    components: [BoxCollider, TriggerListener]
)";

}

TEST(Triggers, TellBothSidesOnceThroughout)
{
    struct Case
    {
        const char* name;
        const char* objects;
        const char* first;
    };
    // The words are compared in order. In the first case the zone hears of two colliders and the
    // prop, which owns both through its body, hears of the zone twice. Two triggers without bodies
    // do meet, while a trigger and a solid wall without bodies report nothing.
    const Case cases[] = {
        {"the body hears of each of its colliders", R"(
- name: zone
  components: [BoxCollider: {isTrigger: true, size: [4, 4, 4]}, TriggerListener]
- name: prop
  components: [Rigidbody: {useGravity: false}, BoxCollider, TriggerListener]
  children:
  - name: part
    position: [1, 0, 0]
    components: [SphereCollider]
)",
            "zone+prop prop+zone zone+part prop+zone"},
        {"a sensor on a part of a body", R"(
- name: floor
  components: [BoxCollider, TriggerListener]
- name: hand
  position: [0, 3, 0]
  components: [Rigidbody: {useGravity: false}, TriggerListener]
  children:
  - name: sensor
    position: [0, -2.2, 0]
    components: [SphereCollider: {isTrigger: true}, TriggerListener]
)",
            "floor+sensor sensor+floor hand+floor"},
        {"two triggers without bodies that just touch", R"(
- name: a
  components: [BoxCollider: {isTrigger: true}, TriggerListener]
- name: b
  position: [1.0005, 0, 0]
  components: [BoxCollider: {isTrigger: true}, TriggerListener]
)",
            "a+b b+a"},
        {"a trigger in a wall, nothing moves", R"(
- name: wall
  components: [BoxCollider, TriggerListener]
- name: zone
  components: [BoxCollider: {isTrigger: true}, TriggerListener]
)",
            ""},
        {"a trigger in its own body", R"(
- name: prop
  components: [Rigidbody: {useGravity: false}, BoxCollider, BoxCollider: {isTrigger: true}, TriggerListener]
)",
            ""},
        {"near, but apart", R"(
- name: zone
  components: [SphereCollider: {isTrigger: true}, TriggerListener]
- name: prop
  position: [0.8, 0.8, 0]
  components: [Rigidbody: {useGravity: false}, SphereCollider, TriggerListener]
)",
            ""},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        TriggerGame game(test.objects);
        game.Frames();
        EXPECT_EQ(Take(), test.first);
        // Sleep changes nothing: it goes on in every step.
        std::string stays = test.first;
        // A contact that lasts must name the same pairs in the same order, so "a+b b+a" turns into
        // "a=b b=a".
        std::replace(stays.begin(), stays.end(), '+', '=');
        game.Frames(100);
        // Drops the hundred steps before, so that the next check sees exactly one.
        Take();
        game.Frames();
        EXPECT_EQ(Take(), stays);
    }
}

// Pairs are looked for in another way when so many move.
TEST(Triggers, InAMovingCrowdMeetOnlyWhomTheirLayerAllows)
{
    // The balls fall in a row, one unit apart. Only ball 9 comes down on the zone. The man stands
    // 0.6 beside the path of ball 30: too far for the ball (0.2 + 0.1), near enough for its halo
    // (0.8 + 0.1), while the neighbouring halos pass about 1.17 away. Halo 9 also sweeps over the
    // zone, but their layers keep them apart.
    std::string objects = R"(
- {name: zone, position: [9, 0, 0], components: [BoxCollider: {isTrigger: true, size: [0.1, 0.1, 0.1]}, TriggerListener]}
- {name: man, layer: Player, position: [30, 0, 0.6], components: [SphereCollider: {radius: 0.1}, TriggerListener]}
)";
    for (int i = 0; i < 100; ++i)
        objects += "- {name: ball" + std::to_string(i) + ", layer: Loose, position: [" + std::to_string(i) +
            ", 5, 0], components: [Rigidbody, SphereCollider: {radius: 0.2}], children: [{name: halo" +
            std::to_string(i) +
            ", layer: Player Trigger, components: [SphereCollider: {radius: 0.8, isTrigger: true}]}]}\n";
    TriggerGame game(objects);
    std::set<std::string> all;
    for (int step = 0; step < 100; ++step) {
        game.Frames();
        std::istringstream words(Take());
        // A set drops repeats and order, so it does not matter in how many steps a contact was
        // heard.
        all.insert(std::istream_iterator<std::string>(words), {});
    }
    EXPECT_EQ(all,
        (std::set<std::string>{
            "zone+ball9", "zone=ball9", "zone-ball9", "man+halo30", "man=halo30", "man-halo30"}));
}

TEST(Triggers, EndWhateverTheReason)
{
    struct Case
    {
        const char* name;
        std::function<void()> action;
        // Has to appear in what is heard during the two frames after the action.
        const char* next;
    };
    // Looked up when called, because the table is built before its game exists.
    const auto zone = [] { return TestGame::Get<Collider>("zone"); };
    const auto part = [] { return TestGame::Get<Collider>("part"); };
    // A listener is told as long as its own object lives and is active. With only the collider
    // disabled the part still hears the exit; with the part deactivated just the zone and the prop
    // do. A disabled listener goes on hearing.
    const Case cases[] = {
        {"moved away",
            [&] {
                TestGame::Find("prop")->transform->Position({9, 0, 0});
            },
            "zone-part part-zone prop-zone"},
        {"collider disabled", [&] { part()->Enabled(false); }, "zone-part part-zone prop-zone"},
        {"collider destroyed", [&] { Destroy(part()); }, "zone-gone part part-zone prop-zone"},
        {"part deactivated", [&] { part()->object->Active(false); }, "zone-part prop-zone"},
        {"prop destroyed", [&] { Destroy(TestGame::Find("prop")); }, "zone-gone part"},
        {"zone deactivated", [&] { zone()->object->Active(false); }, "part-zone prop-zone"},
        {"pair ignored", [&] { Physics::IgnorePair(zone(), part()); }, "zone-part part-zone prop-zone"},
        {"no trigger any more, nor in the way",
            [&] {
                // The zone reaches to 2 and the part, 1 wide, now begins at 2.3, so turning solid
                // pushes nothing away.
                TestGame::Find("prop")->transform->Position({2.8f, 0, 0});
                zone()->IsTrigger(false);
            },
            "zone-part part-zone prop-zone"},
        {"off and on again",
            [&] {
                // Both happen between two steps, yet the contact ends and begins again instead of
                // going on.
                zone()->object->Active(false);
                zone()->object->Active(true);
            },
            "zone-part part-zone prop-zone zone+part part+zone prop+zone"},
        {"another layer", [&] { part()->object->Layer(4); },
            "zone-part part-zone prop-zone zone+part part+zone prop+zone"},
        {"the listener off and on", [&] { TestGame::Get<TriggerListener>("zone")->Enabled(false); },
            "zone=part part=zone prop=zone"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        TriggerGame game(roomWithProp);
        // One step for the enter and one for the stay, so each action meets a contact that is
        // already under way.
        game.Frames(2);
        EXPECT_EQ(Take(), "zone+part part+zone prop+zone zone=part part=zone prop=zone");
        test.action();
        game.Frames(2);
        // What was destroyed is gone only after the first frame.
        const std::string now = Take();
        // The blank in front makes the match start at a whole word. Other words may come before or
        // after it, such as the stays of a frame in which a destroyed object was still there.
        EXPECT_NE((" " + now).find(std::string(" ") + test.next), std::string::npos) << now;
    }
}

TEST(Triggers, HooksMaySwitchAndDestroy)
{
    struct Case
    {
        const char* name;
        std::function<void(Component&)> action;
        const char* now;
    };
    // The action runs inside the first report, "zone+part". Switching off or destroying either
    // side cancels the two reports still waiting; an error does not, and a zone created meanwhile
    // is not heard in this step.
    const Case cases[] = {
        {"the other switched off", [](Component&) { TestGame::Find("prop")->Active(false); }, "zone+part"},
        {"the other destroyed", [](Component&) { DestroyNow(TestGame::Find("prop")); }, "zone+part"},
        {"itself switched off", [](Component& self) { self.object->Active(false); }, "zone+part"},
        {"an error", [](Component&) { throw std::runtime_error("expected"); },
            "zone+part part+zone prop+zone"},
        {"a new zone in the middle", [](Component& self) { Instantiate(self.object); },
            "zone+part part+zone prop+zone"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        LogRecorder log;
        TriggerGame game(roomWithProp);
        // Set once the game has started, so it is used up in the step that is checked.
        onEnter = test.action;
        game.Frames();
        EXPECT_EQ(Take(), test.now);
        // Nothing is compared here; the steps after the change merely have to run through.
        game.Frames(3);
    }
}

TEST(Triggers, UnignoredPairBeginsAgain)
{
    TriggerGame game(roomWithProp);
    Collider* zone = game.Get<Collider>("zone");
    Physics::IgnorePair(zone, game.Get<Collider>("part"));
    // Ignored before the first contact, the pair stays silent. Once it is allowed again it starts
    // with an enter, although nothing has moved.
    game.Frames(2);
    EXPECT_EQ(Take(), "");
    Physics::IgnorePair(zone, game.Get<Collider>("part"), false);
    game.Frames();
    EXPECT_EQ(Take(), "zone+part part+zone prop+zone");
}
