// What becomes of the things that he drags about and lets go of.
#include "engine/data/TreeReader.h"
#include "engine/maths/Random.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "tests/pilots/Pilot.h"
#include "tests/pilots/Stagehand.h"

using namespace game;

namespace {

/// He has the whole house to himself, and what is brought there.
class Dragger : public Pilot
{
public:
    // While the base constructor runs, a call of Step reaches Pilot::Step; from this body on it
    // reaches the override below, and by then both fields have their first values.
    explicit Dragger(const std::string& room) : Pilot("toys", Seeded())
    {
        Wait(1);
        Enter(room);
    }

    void Enter(const std::string& room)
    {
        // The one step after StartRoom gives the change time to begin. Asked at once,
        // IsChangingRoom might still be false and the waiting would be over before it had started.
        RoomStorage::Instance()->StartRoom(room);
        Step();
        Until([] { return !RoomStorage::Instance()->IsChangingRoom(); }, 5);
        Wait(0.5f);
    }
    static Ref<GameEntity> Bring(const std::string& prop, const std::string& room, Vec3 place)
    {
        // The new thing hangs under the content of the named room, which needn't be the one he is
        // in: a test below fills the Lounge while he is in the Bedroom.
        const auto* source =
            static_cast<engine::Template*>(Assets::Find("props/" + prop, TypeOf<engine::Template>()));
        SceneObject* made = Instantiate(source->Root(), place, {});
        made->SetParent(RoomStorage::Instance()->FindRoom(room)->ContentRoot()->object);
        return made->Get<GameEntity>();
    }
    static bool LiesInTheRoom(GameEntity* thing)
    {
        // The lower edge may lie up to 0.01 under the floor at height 0: -0.005 passes, -0.02
        // doesn't.
        const Bounds box = thing->GetBoundsSafely();
        return box.Min().y > -0.01f && IsInTheRoom(box.center);
    }

    /// As if his hand had just reached for it.
    static void TakeHold(GameEntity* thing, bool isLeft)
    {
        const auto& hands = *Man().ObjectsPicker();
        const auto& picker = isLeft ? hands.handLeftPicker : hands.handRightPicker;
        const auto& palm = isLeft ? Man().Body()->handLeftRigidbody : Man().Body()->handRightRigidbody;
        // A hand that is full keeps what it has, and a thing that he holds already isn't taken a
        // second time. The call then does nothing.
        if (picker->PickedRigidbody() || Holds(thing))
            return;
        // Set off from the palm by the length of its extents and a little more, so that it doesn't
        // start inside the hand: extents of {0.3, 0, 0.4} give 0.5 + 0.1 = 0.6.
        Stagehand::Move(thing,
            palm->Position() + Ground().GroundNormal() * (thing->GetBoundsSafely().extents.Length() + 0.1f));
        picker->attacher->Attach(&Stagehand::Body(thing));
    }
    /// Crawls anywhere, turns what he holds, lunges and kicks.
    void Fling(RandomGenerator& chance, float seconds)
    {
        using enum PadButton;
        // The pause is the loop's last part, and the time is looked at only after it. What has
        // begun is finished, so a call can overrun by up to 0.3 + 4 + 3 = 7.3 seconds.
        for (const float end = Now() + seconds; Now() < end; Wait(chance.Range(0.1f, 3.0f))) {
            // A range of whole numbers leaves out its upper end, as the index into four turns
            // below shows. So 0 comes up once in five times, and then the stick is let go.
            Push(chance.Range(0, 5) ? Direction(chance.Range(0.0f, 2 * Pi)) : Vec2());
            // Hand and turn are drawn even when the round uses neither. Another order or number of
            // draws would make the same seed play out differently.
            const PadButton hand = chance.Range(0, 2) ? LeftShoulder : RightShoulder,
                            turn = std::array{Left, Right, Up, Down}[chance.Range(0, 4)];
            // Five of eight values turn what a hand holds, 5 and 6 have a button or trigger of
            // their own, and 7 leaves it at the push.
            const int what = chance.Range(0, 8);
            if (what < 5) {
                Hold(hand);
                Wait(0.3f);
                Hold(turn);
                Wait(chance.Range(0.3f, 4.0f));
                Hold(turn, false);
                Hold(hand, false);
            } else if (what == 5) {
                Hold(South);
                Wait(0.8f);
                Hold(South, false);
            } else if (what == 6) {
                Axis(PadAxis::RightTrigger, 1);
                Wait(0.8f);
                Axis(PadAxis::RightTrigger, 0);
            }
        }
        Push({});
        Man().ObjectsPicker()->DropAll();
    }

    void Step() override
    {
        // The speeds are read after the base has done its step. Only a new highest one writes the
        // text, so fastestPart belongs to the value in fastest.
        Pilot::Step();
        for (const Rigidbody* part : Man().GetAllBelow<Rigidbody>())
            if (const float speed = part->Velocity().Length(); speed > fastest) {
                fastest = speed;
                fastestPart = Strings::Format("{0} in {1} after {2:f1} s", part->Name(),
                    RoomStorage::CurrentRoomInScene()->Name(), Now());
            }
    }

    // Grows until a test sets it back.
    float fastest = 0;
    std::string fastestPart;
};

}

TEST(Dragging, WhatHeLetsGoOfInADoorwayLiesInTheRoom)
{
    Dragger he("Lounge");
    for (const float side : {-1.0f, 1.0f})
        for (const char* prop : {"small/duck", "small/block_red", "middling/umbrella", "large/box"}) {
            he.PutMan({side * 3, 0.05f, 0}, Vec3::Right * side);
            he.Wait(0.5f);
            const Ref<GameEntity> thing = he.Bring(prop, "Lounge", {side * 4.35f, 0.3f, 0.1f});
            he.Man().ObjectsPicker()->handRightPicker->attacher->Attach(&Stagehand::Body(thing));
            he.Wait(0.1f);
            // The thing must still be out in the doorway while he holds it, or its lying in the
            // room later would prove nothing.
            EXPECT_GT(std::abs(thing->GetBoundsSafely().center.x), 4.1f);
            he.Man().ObjectsPicker()->DropAll();
            he.Wait(2);
            EXPECT_TRUE(he.LiesInTheRoom(thing)) << prop << ToText(thing->GetBoundsSafely());
            // Gone at once, so that the next thing isn't dropped onto it.
            DestroyNow(thing->object);
        }
}

// Older saves have such things.
TEST(Dragging, WhatLiesSunkInTheFloorComesUpWhenHeEnters)
{
    // The first place is in the doorway, beyond the 4.1 of the test above, the second well inside
    // the room.
    for (const float x : {-4.3f, 1.0f})
        for (const char* prop : {"small/duck", "small/block_red", "middling/umbrella", "large/table"}) {
            Dragger he("Bedroom");
            // He is in the Bedroom while the thing is put 0.3 under the Lounge's floor, so it is
            // his entering that has to bring it up.
            const Ref<GameEntity> thing = he.Bring(prop, "Lounge", {x, -0.3f, 0});
            he.Enter("Lounge");
            he.Wait(3);
            EXPECT_TRUE(he.LiesInTheRoom(thing)) << prop << ToText(thing->GetBoundsSafely());
        }
}

// RANDOM_MINUTES=60 goes on for an hour of his time, RANDOM_SEED=2 in another way.
TEST(Dragging, FlingsNobodyAndLeavesNothingInTheFloor)
{
    static constexpr const char* props[] = {"small/apple", "small/duck", "small/can", "small/block_red",
        "small/bottle", "small/ladle", "small/plate", "small/sock", "small/bucket", "middling/teddy",
        "middling/ball", "middling/cushion", "middling/teapot", "middling/umbrella", "middling/broom",
        "middling/stool", "middling/crate", "middling/trumpet", "middling/globe", "middling/plant",
        "middling/radio", "large/box", "large/deckchair", "large/lamp", "large/television"};
    const char* asked = std::getenv("RANDOM_MINUTES");
    // Text that isn't a number is read as 0, and then no round is played.
    const float minutes = asked ? std::strtof(asked, nullptr) : 4;
    Dragger he("Lounge");
    RandomGenerator chance(StartUp::Current().seed.value_or(1));
    std::map<std::string, std::vector<Ref<GameEntity>>> things;
    for (int round = 0; he.Now() < minutes * 60; ++round) {
        const std::string room = std::array{"Bedroom", "Lounge", "Kitchen", "Attic"}[chance.Range(0, 4)];
        he.Enter(room);
        std::vector<Ref<GameEntity>>& here = things[room];
        // Filled on the first visit only. The list keeps its entries for things that are gone, so
        // later visits find 14 and bring nothing new.
        while (here.size() < 14) {
            const char* prop = props[chance.Range(0, static_cast<int>(std::size(props)))];
            here.push_back(he.Bring(prop, room, {0, 1, 0}));
            GameEntityTeleporter::Instance()->TeleportGameEntity(here.back(),
                {chance.Range(-3.4f, 3.4f), 0.05f, chance.Range(-2.4f, 2.4f)}, TeleportReason::Placement);
            he.Step();
        }
        he.PutMan({chance.Range(-2.5f, 2.5f), 0.05f, chance.Range(-1.5f, 1.5f)}, Vec3::Forward);
        he.Wait(0.5f);
        // One or two tries. Both may draw the same hand, and the second then does nothing.
        for (int hands = 1 + chance.Range(0, 2); hands > 0; --hands)
            he.TakeHold(here[chance.Range(0, static_cast<int>(here.size()))], chance.Range(0, 2));
        he.Fling(chance, 20);
        he.Wait(3);
        // Reads the highest speed and sets it back to 0 in one go, so that each round is judged by
        // itself, its change of room included.
        EXPECT_LT(std::exchange(he.fastest, 0), 20) << he.fastestPart;
        // Goes through the rooms of earlier rounds too, but passes over things that are gone or
        // switched off. The limit of -0.03 is wider than that of LiesInTheRoom.
        for (const auto& [name, all] : things)
            for (const Ref<GameEntity>& thing : all)
                if (thing && thing->object->ActiveInHierarchy()) {
                    const Bounds box = thing->GetBoundsSafely();
                    EXPECT_GT(box.Min().y, -0.03f)
                        << thing->Name() << ToText(box) << " in " << name << " after " << he.Now() << " s";
                }
    }
}
