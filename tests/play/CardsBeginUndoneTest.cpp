// What a card asks him to do with a thing is never done before he has begun.
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "tests/pilots/Caster.h"
#include "tests/pilots/MedalHunter.h"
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

TEST(Cards, BringTheirThingAnewAfterGivingUpRatherThanASecondOne)
{
    MedalHunter he("Marrow");
    const auto slugs = [] {
        GameEntityStorage::MarkInactiveRoomsDirty();
        std::vector<GameEntity*> found;
        for (GameEntity* each : GameEntityStorage::All())
            if (each && each->Merchandise() == PropGame::Load<Merchandise>("props/given/slug/card_slug"))
                found.push_back(each);
        return found;
    };
    ASSERT_TRUE(he.Start("slug") && he.GiveUp());
    ASSERT_EQ(slugs().size(), 1u) << "it stays for as long as the player does something else";
    ASSERT_TRUE(he.Start("slug"));
    EXPECT_EQ(slugs().size(), 1u);
    EXPECT_TRUE(std::ranges::any_of(GameMissionController::MissionInScene()->Objectives(),
        [&](const auto& objective) { return objective->AchieverEntity() == slugs().front(); }));
    ASSERT_TRUE(he.GiveUp());
    GameEntity* kept = slugs().front();
    auto* bow = PropGame::Load<Hashtag>("hashtags/bow");
    kept->HashtagContainer()->AddHashtag(bow);
    kept->DynamicHashtagsSaveData().Add(bow);
    ASSERT_TRUE(he.Start("slug"));
    EXPECT_EQ(slugs().size(), 2u) << "the player has paid for its bow";
}
