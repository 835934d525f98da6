// What a card asks him to do with a thing is never done before he has begun.
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/identity/GameEntityIdentifier.h"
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

TEST(Cards, BringNothingToWhereItsLineIsDone)
{
    const struct
    {
        const char *story, *card;
        int room;
        Vec3 him;
        int marrowGrown = 0;
    } cases[] = {{"Marrow", "good", 2, {0.9f, 1.15f, 2.4f}, 12}, // He is on the sink.
        {"Attic", "covers", 0, {-2, 0, 0.2f}}};                  // The bed is in a corner.
    for (const auto& [story, card, room, him, marrowGrown] : cases) {
        SCOPED_TRACE(card);
        MedalHunter he(story);
        for (int i = 0; i < marrowGrown; ++i)
            GameEntityStorage::FindByMerchandiseName("fixture_marrow", true)
                ->HashtagContainer()
                ->AddHashtag(PropGame::Load<Hashtag>("hashtags/bigger"));
        he.GoTo(room);
        he.PutMan(him, Vec3::Right);
        ASSERT_TRUE(he.Start(card));
        const GameEntity* gift =
            GameMissionController::MissionInScene()->KeyObjectives().back()->AchieverEntity();
        for (const Mission* line : GameMissionController::MissionInScene()->Missions())
            for (const auto& objective : line->Objectives())
                if (objective->AchieverEntity() == gift) {
                    EXPECT_LT(line->Progress(), 1) << line->Description();
                }
    }
}

TEST(Cards, BringTheirThingAnewAfterGivingUpRatherThanASecondOne)
{
    const struct
    {
        const char *story, *card, *thing;
    } cases[] = {{"Marrow", "slug", "props/given/slug/card_slug"},
        {"Marrow", "beach", "props/large/deckchair/2_deckchair"}, // That is fixed when it comes.
        {"Attic", "bump", "props/given/sheet/card_sheet"}};       // And that walks.
    for (const auto& [story, card, thing] : cases) {
        SCOPED_TRACE(card);
        MedalHunter he(story);
        Merchandise* merchandise = PropGame::Load<Merchandise>(thing);
        const auto things = [merchandise] {
            GameEntityStorage::MarkInactiveRoomsDirty();
            std::vector<GameEntity*> found;
            for (GameEntity* each : GameEntityStorage::All())
                if (each && each->Merchandise() == merchandise)
                    found.push_back(each);
            return found;
        };
        ASSERT_TRUE(he.Start(card) && he.GiveUp());
        ASSERT_EQ(things().size(), 1u) << "it stays for as long as the player does something else";

        const int id = things().front()->PropId();
        Destroy(things().front()->object);
        he.Wait(0.1f);
        GameEntityIdentifierManager::ResetIdCounterToMaxEntityPropId(); // As whenever he comes back.
        const Ref<GameEntity> own = merchandise->InstantiateTemplateAt({0, 2, 0}, true);
        own->Initialize();
        GameEntityIdentifierManager::ValidatePropId(own);
        ASSERT_EQ(own->PropId(), id);
        ASSERT_TRUE(he.Start(card));
        EXPECT_TRUE(own) << "he has bought it, though it has the id of what he binned";

        ASSERT_TRUE(he.GiveUp() && he.Start(card));
        EXPECT_TRUE(own);
        EXPECT_EQ(things().size(), 2u);
        EXPECT_TRUE(std::ranges::any_of(
            GameMissionController::MissionInScene()->Objectives(), [&](const auto& objective) {
                return objective->AchieverEntity()->Merchandise() == merchandise;
            }));

        ASSERT_TRUE(he.GiveUp());
        auto* bow = PropGame::Load<Hashtag>("hashtags/bow");
        for (GameEntity* each : things()) {
            each->HashtagContainer()->AddHashtag(bow);
            each->DynamicHashtagsSaveData().Add(bow);
        }
        ASSERT_TRUE(he.Start(card));
        EXPECT_EQ(things().size(), 3u) << "he has paid for the bow";
    }
}
