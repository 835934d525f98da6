/*
 * Puts creatures that move by themselves into staged rooms and measures how they behave toward
 * him. Each test first starts the creature's card, starts a room and waits for it to settle, and
 * then moves bodies by hand, so that every round begins from a known place. One test checks a
 * single passage through a door. The others sample over many short waits or count rounds, and
 * compare the share with a limit, so that a few bad moments don't fail them.
 */
#include "engine/physics/Collider.h"
#include "game/camera/sight/Scenery.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/play/CardNeeds.h"
#include "tests/pilots/Caster.h"
#include "tests/pilots/HisPlayer.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

// Dog and stool start behind him, both on the room's side of the door. The stool gets the walk
// hashtag and lies nearer to the door than the dog, so the test tells following from merely
// walking about close by: the dog must change rooms with him, and the stool must not.
TEST(Dog, ComesAlongThroughTheDoor)
{
    Caster he(Gear::Pad, "Aunt");
    ASSERT_TRUE(he.GoToTheCards());
    // The design has to be set before the selection is raised and the state is changed, as these
    // two calls don't say which card is meant.
    GameMissionController::Instance()->SetupStoryMissionDesign(he.Card("dog"));
    MissionWishList::Instance()->OnSelect.Raise();
    GameDirector::Instance()->GotoState(Caster::Phase::PrepareMission);
    ASSERT_TRUE(he.Until(he.In(Caster::Phase::DoMission), 20));
    const auto isIn = [](const char* room) { return RoomStorage::CurrentRoomInScene()->Name() == room; };
    RoomStorage::Instance()->StartRoom("Lounge");
    he.Wait(2);
    const Ref<GameEntity> dog = he.Prop("card_dog");
    ASSERT_TRUE(dog && dog->object->ActiveInHierarchy());
    const ChangeRoomTrigger* exit = nullptr;
    // If several triggers lead to the Kitchen, the last one found is used; if none does, the
    // pointer stays null and the test ends below.
    for (const ChangeRoomTrigger* each : Scenes::FindAll<ChangeRoomTrigger>())
        if (each->nextRoomBookmark.roomName == "Kitchen")
            exit = each;
    ASSERT_TRUE(exit);
    GameEntity* stool = PropGame::Prop("stool", {});
    stool->MoveToRoom(RoomStorage::CurrentRoomInScene());
    stool->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/walk"));
    // "in" points from the door back into the room along x. With a door at x = 4 it is -1, so he
    // lies at 1.8 facing the door, the stool at 0.6 and a step aside, and the dog at -0.2.
    const Vec3 door = exit->Get<Collider>()->Bounds().center, in{door.x > 0 ? -1.0f : 1.0f, 0, 0};
    he.PutMan(Vec3{door.x, 0.02f, door.z} + in * 2.2f, -in);
    Stagehand::Move(dog, Vec3{door.x, 0.2f, door.z} + in * 4.2f);
    Stagehand::Move(stool, Vec3{door.x, 0.3f, door.z} + in * 3.4f + Vec3::Forward);
    he.Wait(0.5f);
    ASSERT_TRUE(he.Crawl(
        he.At(door), [&] { return isIn("Kitchen"); }, 20));
    he.Wait(0.5f);
    EXPECT_EQ(dog->OwnerRoom(), RoomStorage::CurrentRoomInScene());
    // The owner alone would not do: a dog could belong to the Kitchen while its body lay outside
    // the walls.
    EXPECT_TRUE(he.IsInTheRoom(dog->GetBoundsSafely().center));
    EXPECT_LT(Distance(dog->GetBoundsSafely().center, he.Head()), 3);
    EXPECT_EQ(stool->OwnerRoom()->Name(), "Lounge") << "Furniture stays where he has put it.";
}

TEST(Slug, ComesOutFromBehindFurniture)
{
    Insister he("Marrow");
    ASSERT_TRUE(he.MoveIn(Insister::House::LivedIn) && he.Choose("slug"));
    const Ref<GameEntity> slug = he.Prop("card_slug");
    ASSERT_TRUE(slug);
    RoomStorage::Instance()->StartRoom(slug->OwnerRoom());
    he.Wait(2);
    for (const auto& [name, place] :
        {std::pair("steps", Vec3(1, 0, -1.3f)), {"steps", {-1.4f, 0, -1.3f}}, {"deckchair", {0.4f, 0, 0.6f}}})
        PropGame::Prop(name, place)->MoveToRoom(RoomStorage::CurrentRoomInScene());
    // "all" counts the samples and is a float, so that the share needs no cast. Four rounds of 75
    // waits give 300 samples over a minute of play, of which fewer than 60 may be hidden.
    float hidden = 0, all = 0;
    for (const float x : {1.0f, -1.4f, 1.0f, -1.4f}) {
        // The slug gets the x of one of the two steps, 0.9 from it along z, and he lies on the
        // mirrored x, which leaves it room to come out.
        Stagehand::Move(slug, {x, 0.2f, -0.4f});
        he.PutMan({-x, 0.02f, 0}, Vec3::Right);
        for (int i = 0; i < 75; ++i, ++all) {
            he.Wait(0.2f);
            hidden += !Scenery::IsSeen(*slug, Camera::Main()->transform->Position());
        }
    }
    std::printf("hidden for %.0f %% of the time\n", 100 * hidden / all);
    EXPECT_LT(hidden / all, 0.2f);
}

TEST(Slug, BacksOutOfGapsInWhichItCannotTurn)
{
    Insister he("Marrow");
    ASSERT_TRUE(he.MoveIn(Insister::House::LivedIn) && he.Choose("slug"));
    const Ref<GameEntity> slug = he.Prop("card_slug");
    ASSERT_TRUE(slug);
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(2);
    constexpr float betweenLarderAndHob = -2.15f, front = 2.1f;
    he.PutMan({betweenLarderAndHob, 0.02f, -1}, Vec3::Forward);
    Stagehand::Move(slug, {betweenLarderAndHob, 0.11f, 2.6f});
    Stagehand::Turn(slug, {});
    float inside = 0, all = 0;
    // 150 waits of 0.2 make half a minute. The slug starts at z = 2.6, beyond the front at 2.1,
    // and may spend fewer than 60 samples there, about twelve seconds with the way out included.
    for (; all < 150; ++all) {
        he.Wait(0.2f);
        inside += slug->GetBoundsSafely().center.z > front;
    }
    EXPECT_LT(inside / all, 0.4f) << "he can't hit it there";
}

// The pointer drags his hand to and fro before it: an arm that is steered lifts what it holds.
TEST(Slug, GivesInToWhatIsHeldOverIt)
{
    Insister he("Marrow");
    ASSERT_TRUE(he.MoveIn(Insister::House::LivedIn) && he.Choose("slug"));
    const Ref<GameEntity> slug = he.Prop("card_slug");
    LifeHashtagFunc& life = *slug->TryGetHashtagFunction<LifeHashtagFunc>();
    GameEntity* umbrella = life.KillerEntity();
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(2);
    for (GameEntity* thing : {slug.Get(), umbrella})
        thing->MoveToRoom(RoomStorage::CurrentRoomInScene());
    // Without its walk hashtag the slug stays where each fight puts it.
    slug->HashtagContainer()->RemoveHashtag(PropGame::Load<Hashtag>("hashtags/walk"));
    HisPlayer player(Controls::Mouse);
    PlayerObjectPicker& hand = HisPlayer::PickerOf(HisPlayer::Right);
    int inVain = 0;
    for (int fight = 0; fight < 8; ++fight) {
        const Vec3 ahead = Quat::Euler(0, 45.0f * static_cast<float>(fight), 0) * Vec3::Forward;
        hand.Drop();
        // It waits about three metres from him while he is laid down and given the umbrella, so
        // that no blow falls before the fight begins.
        Stagehand::Move(slug, {3, 0.2f, -2});
        he.PutMan({0, 0.02f, -1}, ahead);
        he.Wait(1.5f);
        Stagehand::Move(umbrella, HisPlayer::Hand() + Vec3::Up * 0.1f);
        hand.attacher->Attach(&Stagehand::Body(umbrella));
        Stagehand::Move(slug, ProjectOnPlane(HisPlayer::Chest() + ahead * 0.8f, Vec3::Up) + Vec3::Up * 0.12f);
        player.Press(HisPlayer::Right);
        const auto isBeaten = [&] {
            return life.CurrentHitPoints() < 2;
        }; // With the last one the card is won.
        // Twelve waves of at most 0.7 seconds. The target is asked for anew each time, so the
        // pointer follows a slug that has been shoved, 0.15 to its left on even waves and to its
        // right on odd ones.
        for (int wave = 0; wave < 12 && !isBeaten(); ++wave) {
            player.PointAt(he.At(slug)() + Vec3::Right * (wave % 2 ? 0.15f : -0.15f));
            player.Until(isBeaten, 0.7f);
        }
        player.Release(HisPlayer::Right);
        inVain += !isBeaten();
        // Every fight has to start from full life, or a later one would be won by the blows of an
        // earlier one.
        while (life.LifeProgress() < 1)
            life.RestoreLife();
    }
    EXPECT_LE(inVain, 1) << "of 8";

    // Picks a room that is not the current one: the second if he is in the first, otherwise the
    // first.
    slug->MoveToRoom(RoomStorage::Instance()->Rooms()[RoomStorage::Instance()->CurrentRoomIndex() ? 0 : 1]);
    EXPECT_FALSE(VictimOf(umbrella)) << "he would press it on nothing, where the slug lies in the other room";
}
