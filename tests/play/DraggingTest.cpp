// What becomes of the things that he drags about and lets go of.
#include "engine/data/TreeReader.h"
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
    explicit Dragger(const std::string& room) : Pilot("toys", Seeded())
    {
        Wait(1);
        Enter(room);
    }

    void Enter(const std::string& room)
    {
        RoomStorage::Instance()->StartRoom(room);
        Step();
        Until([] { return !RoomStorage::Instance()->IsChangingRoom(); }, 5);
        Wait(0.5f);
    }
    static Ref<GameEntity> Bring(const std::string& prop, const std::string& room, Vec3 place)
    {
        const auto* source =
            static_cast<engine::Template*>(Assets::Find("props/" + prop, TypeOf<engine::Template>()));
        SceneObject* made = Instantiate(source->Root(), place, {});
        made->SetParent(RoomStorage::Instance()->FindRoom(room)->ContentRoot()->object);
        return made->Get<GameEntity>();
    }
    static bool LiesInTheRoom(GameEntity* thing)
    {
        const Bounds box = thing->GetBoundsSafely();
        return box.Min().y > -0.01f && IsInTheRoom(box.center);
    }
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
            EXPECT_GT(std::abs(thing->GetBoundsSafely().center.x), 4.1f);
            he.Man().ObjectsPicker()->DropAll();
            he.Wait(2);
            EXPECT_TRUE(he.LiesInTheRoom(thing)) << prop << ToText(thing->GetBoundsSafely());
            DestroyNow(thing->object);
        }
}

// Older saves have such things.
TEST(Dragging, WhatLiesSunkInTheFloorComesUpWhenHeEnters)
{
    for (const float x : {-4.3f, 1.0f})
        for (const char* prop : {"small/duck", "small/block_red", "middling/umbrella", "large/table"}) {
            Dragger he("Bedroom");
            const Ref<GameEntity> thing = he.Bring(prop, "Lounge", {x, -0.3f, 0});
            he.Enter("Lounge");
            he.Wait(3);
            EXPECT_TRUE(he.LiesInTheRoom(thing)) << prop << ToText(thing->GetBoundsSafely());
        }
}
