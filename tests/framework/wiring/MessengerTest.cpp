/*
 * Checks who hears a broadcast, in which order, and what happens to the listeners when the list
 * changes, a handler throws or another scene is loaded. Hearer components append to one static
 * text, which Take returns and empties. Listeners come from code through AddListener or from a
 * trigger component in a scene, and the two kinds fare differently when scenes change.
 */
#include "framework/wiring/Messenger.h"

using namespace framework;

namespace {

enum class News
{
    Teleported
};
DESCRIBE_ENUM(News, Teleported)

/// Writes down what reaches it.
class Hearer : public Component
{
public:
    // Shared by all hearers, so that the order between them can be seen. It outlives a test, so
    // whatever is heard should be taken before the test ends.
    static inline std::string heard;
    static std::string Take() { return std::exchange(heard, {}); }

    // A message without data leaves the brackets empty, as in "a() ".
    void Hear(const AnyValue& data) { heard += Name() + "(" + data.ToString() + ") "; }
    void Ping() { heard += Name() + " "; }
    void Fail() { throw std::runtime_error("no"); }
    // Changes the list of the very message that is being delivered.
    void Replace()
    {
        heard += "replace ";
        Messenger::RemoveListener("news", {this, &Hearer::Ping});
        Messenger::AddListener("news", {this, &Hearer::Hear});
    }

    DESCRIBE(Hearer, Component, (), (Hear, Ping))
};

const char* const twoHearers = "- {name: a, components: [Hearer]}\n- {name: b, components: [Hearer]}";

}

TEST(Messages, ReachThoseWhoListenInOrder)
{
    TestGame game(twoHearers);
    auto* a = game.Get<Hearer>("a");
    auto* b = game.Get<Hearer>("b");
    Messenger::AddListener("news", {b, &Hearer::Hear});
    Messenger::AddListener("news", {a, &Hearer::Ping});
    // The same listener may be added twice and is then called twice.
    Messenger::AddListener("news", {b, &Hearer::Hear});
    Messenger::Broadcast("news", 7);
    EXPECT_EQ(Hearer::Take(), "b(7) a b(7) ");
    // Takes away one entry only, and the latest: b, a, b becomes b, a, so b is still heard before
    // a.
    Messenger::RemoveListener("news", {b, &Hearer::Hear});
    // Object and method must both match. Here a listens with Ping, so nothing is removed, and a
    // message nobody knows is no error either.
    Messenger::RemoveListener("news", {a, &Hearer::Hear});
    Messenger::RemoveListener("nothing", {a, &Hearer::Hear});
    Messenger::Broadcast("news", a->object);
    EXPECT_EQ(Hearer::Take(), "b(a (SceneObject)) a ");

    // The name of the enum value is the message, so the plain text "Teleported" reaches the same
    // listener.
    Messenger::AddListener(News::Teleported, {a, &Hearer::Ping});
    Messenger::Broadcast("Teleported");
    EXPECT_EQ(Hearer::Take(), "a ");
}

TEST(Messages, NobodyListensIsAnErrorByDefault)
{
    TestGame game(twoHearers);
    auto* a = game.Get<Hearer>("a");
    Messenger::AddListener("news", {a, &Hearer::Ping});
    Messenger::RemoveListener("news", {a, &Hearer::Ping});
    // A mode in second place is taken as the mode, not as data, and keeps the missing listener
    // from being an error.
    Messenger::Broadcast("news", MessengerMode::DONT_REQUIRE_LISTENER);
    try {
        Messenger::Broadcast("news");
        FAIL();
    } catch (const BroadcastException& error) {
        EXPECT_STREQ(error.what(), "Broadcasting message news but no listener found.");
    }
}

TEST(Messages, ListenersMayChangeDuringABroadcastAndBreakItOff)
{
    TestGame game(twoHearers);
    auto* a = game.Get<Hearer>("a");
    Messenger::AddListener("news", {a, &Hearer::Replace});
    Messenger::AddListener("news", {a, &Hearer::Ping});
    // A broadcast works on the listeners there were when it began: Ping is still called although
    // Replace has just removed it, and the newly added Hear has to wait for the next one.
    Messenger::Broadcast("news");
    EXPECT_EQ(Hearer::Take(), "replace a ");
    Messenger::AddListener("news", {a, &Hearer::Fail});
    Messenger::AddListener("news", {a, &Hearer::Ping});
    // The list is now Replace, Hear, Fail, Ping. The exception passes through Broadcast to the
    // caller, and Ping behind it is not reached.
    EXPECT_THROW(Messenger::Broadcast("news"), std::runtime_error);
    EXPECT_EQ(Hearer::Take(), "replace a() ");
}

TEST(Messages, EndWithTheSceneButForTriggers)
{
    TestGame game(R"(
- {name: plain, id: plain, components: [Hearer]}
- name: trigger
  id: trigger
  components: [Hearer, MessengerMessageEventTrigger: {message: news, onReceive: [{target: $trigger, call: Hear, pass: true}]}])");
    // This listener ends with the scene although its object is kept. The trigger, kept in the same
    // way, goes on listening.
    Messenger::AddListener("news", {game.Get<Hearer>("plain"), &Hearer::Ping});
    KeepAcrossLoads(game.Find("plain"));
    KeepAcrossLoads(game.Find("trigger"));
    Scenes::Load(TestGame::Write("second", R"(
- name: new
  id: new
  components: [MessengerMessageEventTrigger: {message: news, onReceive: [{target: $new/Hearer, call: Ping}]}, Hearer])"));
    game.Frames();
    Messenger::Broadcast("news", "x");
    EXPECT_EQ(Hearer::Take(), "trigger(x) new ");
    // An inactive trigger hears nothing.
    game.Find("trigger")->Active(false);
    Messenger::Broadcast("news", "x");
    EXPECT_EQ(Hearer::Take(), "new ");
    EXPECT_TRUE(game.Find("MESSENGER HELPER"));
}

TEST(Messages, AreSentByAssets)
{
    TestGame game(twoHearers);
    Messenger::AddListener("found", {game.Get<Hearer>("a"), &Hearer::Hear});
    // The name of the asset serves as the message.
    auto* asset = Create<MessengerMessageAsset>("found");
    auto* trigger = SceneObject::Make("trigger")->Add<MessengerMessageEventTrigger>();
    trigger->messageAsset = asset;
    EXPECT_EQ(trigger->Message(), "found");
    Send(
        SceneObject::Make("sender", nullptr)->Add<MessengerMessageBroadcaster>()->object, "Broadcast", asset);
    asset->Broadcast(2.5f);
    Messenger::Broadcast(*asset, "text");
    // One entry for each way of sending, in order: the component without data, the asset itself,
    // and Messenger with the asset in place of a text.
    EXPECT_EQ(Hearer::Take(), "a() a(2.5) a(text) ");
}
