/*
 * Checks how things are taken hold of, drawn near and let go, first with a bare attacher and then
 * with the hands of a whole player. Grip sets up a fixed attacher and two crates for the
 * attacher's tests, while the player's tests load the man template and put props beside him.
 * Several tests gather what the events report in a string, which shows both their order and the
 * state at the time of the call.
 */
#include "engine/physics/Collider.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// A grip that hangs in the air, and two weightless crates a metre from it.
struct Grip : TestGame
{
    explicit Grip(const std::string& more = "")
        : TestGame(R"(
- name: Grip
  id: grip
  position: [0, 2, 0]
  components:
  - Rigidbody: {kinematic: true}
  - RigidbodyAttacher: {jointConnectedBody: $grip/Rigidbody}
)" + more + R"(
- {name: A, position: [1.2, 2, 0], components: [BoxCollider: {size: [0.4, 0.4, 0.4]}, Rigidbody: {useGravity: false}]}
- {name: B, position: [-1.2, 2, 0], components: [BoxCollider: {size: [0.4, 0.4, 0.4]}, Rigidbody: {useGravity: false}]}
)")
    {
        Frames();
    }

    // The base class has built the scene by the time these initialisers run, so the lookups find
    // their objects. The constructor's own frame comes after them.
    RigidbodyAttacher& attacher = *Get<RigidbodyAttacher>("Grip");
    Rigidbody *a = Get<Rigidbody>("A"), *b = Get<Rigidbody>("B");
};

}

TEST(RigidbodyAttacher, LetsGoOfOneThingBeforeItTakesTheNext)
{
    Grip grip;
    std::string told;
    // The handlers keep a reference to the string and a copy of the label pointer, so one lambda
    // makes all three.
    const auto tell = [&](const char* what) {
        return [&told, what](RigidbodyAttacher*, Rigidbody* body) { told += what + body->Name(); };
    };
    const EventToken tokens[]{grip.attacher.BeforeAttached.Add(tell(" before ")),
        grip.attacher.Attached.Add(tell(" has ")), grip.attacher.Detached.Add(tell(" lost "))};
    grip.attacher.Attach(grip.a);
    grip.attacher.Attach(grip.b);
    // Taking B while A is held reports the loss of A first, and B's own events follow.
    EXPECT_EQ(told, " before A has A lost A before B has B");
    grip.Frames(2);
    EXPECT_FALSE(grip.a->Get<Joint>());

    grip.attacher.Enabled(false);
    EXPECT_FALSE(grip.attacher.AttachedRigidbody());
    grip.attacher.Enabled(true);
    // Enabling it again takes B back without another call of Attach.
    EXPECT_EQ(grip.attacher.AttachedRigidbody(), grip.b);

    Destroy(grip.b->object);
    grip.Frames(2);
    EXPECT_FALSE(grip.attacher.AttachedRigidbody());
    grip.attacher.Attach(grip.a);
    EXPECT_EQ(grip.attacher.AttachedRigidbody(), grip.a);
}

TEST(RigidbodyAttacher, DrawsAThingNearAtItsPaceAndDoesNotKickItWhenItGrows)
{
    Grip grip;
    grip.attacher.Attach(grip.a);
    grip.Frames(60);
    // Still on its way: it started at 1.2 and ends near 0.2 plus the anchor distance, where 0.2 is
    // half the crate's width.
    EXPECT_NEAR(grip.a->Position().x, 0.7f, 0.03f);
    grip.Frames(90);
    EXPECT_NEAR(grip.a->Position().x, 0.2f + grip.attacher.anchorDistanceToAttachPos, 0.01f);

    // Growing by 1.2 moves the near side from 0.2 to 0.24 off the centre. The joint has to make up
    // for these 4 cm without a jolt.
    grip.a->transform->LocalScale(Vec3::One * 1.2f);
    for (int frame = 0; frame < 20; ++frame) {
        grip.Frames();
        ASSERT_LT(grip.a->Velocity().Length(), 0.2f) << frame;
    }
}

TEST(RigidbodyAttacher, MakesHeavyThingsFeelAsItsTableSays)
{
    // The two spaces of indent make this one more entry in the Grip's own component list.
    Grip grip("  - RigidbodyAttacherJointMassScaleByGameEntity:\n"
              "      massAndScaledMasses: [{mass: 2, scaledMass: 2}, {mass: 22, scaledMass: 6}]");
    // Between the table's rows the felt mass is interpolated: 12 lies halfway from 2 to 22, so it
    // feels like 4, halfway from 2 to 6. A mass of 1 stays as it is, and above 22 it stays at 6.
    for (const auto& [mass, felt] : {std::pair{1.0f, 1.0f}, {12.0f, 4.0f}, {22.0f, 6.0f}, {100.0f, 6.0f}}) {
        grip.a->Mass(mass);
        grip.attacher.Attach(grip.a);
        EXPECT_FLOAT_EQ(grip.attacher.AttachJoint()->ConnectedMassScale() * mass, felt) << mass;
        grip.attacher.Detach();
    }
}

TEST(PlayerObjectsPicker, ListsOnceWhatBothHandsHoldAndHasDoneSoWhenItTells)
{
    PropGame game("- {template: player/man}");
    GameEntity* teddy = game.Prop("teddy", {0, 0, 1});
    game.Frames(2);
    PlayerObjectsPicker& hands = *Player::Instance()->ObjectsPicker();
    std::string told;
    // The list is read inside the event, so the numbers show that it was brought up to date before
    // the handlers ran.
    const auto tell = [&](const char* what) {
        return [&, what](
                   auto*, GameEntity*) { told += what + std::to_string(hands.PickedGameEntities().size()); };
    };
    const EventToken tokens[]{hands.Picked.Add(tell(" picked ")), hands.Dropped.Add(tell(" dropped "))};
    for (PlayerObjectPicker* hand : hands.ObjectPickers())
        hand->attacher->Attach(teddy->Get<Rigidbody>());
    EXPECT_EQ(hands.GetPickedPickersAmountFor(teddy), 2);
    hands.DropAll();
    // The teddy counts once for two hands, and the first hand's drop leaves it listed because the
    // other still holds it.
    EXPECT_EQ(told, " picked 1 picked 1 dropped 1 dropped 0");
}

TEST(PlayerObjectsPicker, BringsAlongWhatHeHeldWhenHeIsTeleported)
{
    PropGame game("- {template: player/man}\n- {name: Bounds, components: [BoundaryManager]}");
    GameEntity* apple = game.Prop("apple", {0.6f, 0, 0.3f});
    game.Seconds(0.5f);
    Player& man = *Player::Instance();
    man.ObjectsPicker()->handRightPicker->attacher->Attach(apple->Get<Rigidbody>());
    man.Teleporter()->TeleportTo({9, 0, 9}, {});
    // The teleport makes him let go at once; the apple still has to turn up within 2 m of him.
    EXPECT_FALSE(man.ObjectsPicker()->HasPicked(apple));
    game.Seconds(1);
    EXPECT_LT(Distance(man.Position(), {9, 0, 9}), 0.5f);
    EXPECT_LT(Distance(apple->transform->Position(), man.Position()), 2);
}
