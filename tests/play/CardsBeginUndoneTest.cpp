// What a card asks him to do with a thing is never done before he has begun.
#include "framework/wiring/maths/BoundsUtility.h"
#include "tests/pilots/Caster.h"
#include "tests/pilots/Stagehand.h"

using namespace game;

TEST(Cards, AreNotWonByWhatStillLiesThereFromTheLastTime)
{
    const struct
    {
        const char *scene, *card, *thing, *place, *room;
    } cases[] = {{"Morning", "breakfast", "0_apple", "fixture_bed", "Bedroom"},
        {"Attic", "up", "1_teddy", "fixture_tank", "Attic"}};
    for (const auto& [scene, card, thingName, placeName, room] : cases) {
        SCOPED_TRACE(card);
        Caster he(Gear::Pad, scene);
        ASSERT_TRUE(he.GoToTheCards());
        const auto find = [](std::string_view name) {
            return GameEntityStorage::FindByMerchandiseName(name, true);
        };
        const Ref<GameEntity> thing = find(thingName), place = find(placeName);
        ASSERT_TRUE(thing && place);
        thing->MoveToRoom(place->OwnerRoom());
        const Bounds box = place->GetBoundsSafely();
        Stagehand::Move(thing, box.center + Vec3::Up * (box.extents.y + thing->GetBoundsSafely().extents.y));
        he.Wait(1);
        ASSERT_TRUE(he.Choose(he.Card(card)) && he.PointAt(thing));
        he.StickOn();
        ASSERT_TRUE(he.Use("Keep") && he.Until(he.In(Caster::Phase::DoMission), 10));

        if (RoomStorage::CurrentRoomInScene()->Name() != room)
            RoomStorage::Instance()->StartRoom(room);
        he.Wait(3);
        EXPECT_TRUE(thing->object->ActiveInHierarchy());
        for (const Mission* line : GameMissionController::MissionInScene()->Missions())
            if (line->Objectives().size() == 2 && line->Objectives().front()->AchieverEntity() == thing) {
                EXPECT_LT(line->Progress(), 1) << line->Description();
            }
        EXPECT_GT(BoundsUtility::Distance(thing->GetBoundsSafely(), place->GetBoundsSafely()), 0.5f);
        EXPECT_TRUE(he.IsInTheRoom(thing->GetBoundsSafely().center));
    }
}
