/*
 * Runs a small house with rooms, props, lamps, a clock, music, gravity and treasures, and checks
 * what a player would meet there. A test builds its own HouseGame, often with extra scene objects
 * written as text, and acts through the room storage, messages or components. It then lets frames
 * or seconds pass before it looks, because most effects are spread over time. Room changes in
 * particular have to be waited out before the current room, its sensor or its props are read. The
 * game is also reached through shared instances such as the player and the gravity, so a test
 * changes the same state that it later reads.
 */
#include "engine/core/Send.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/TextMesh.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "game/hashtags/looks/LightHashtagFunc.h"
#include "game/house/HouseGravity.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/rooms/RoomAudio.h"
#include "game/house/rooms/RoomBookmark.h"
#include "game/house/rooms/RoomBrightnessSensor.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "tests/game/house/HouseGame.h"

using namespace game;

namespace {

/// Notes each coming and going, and whether that room is there at that moment.
class RoomDiary : public Component
{
public:
    std::vector<std::string> lines;

    // It hears only what is sent from here on, so the diary has to be in the scene before the room
    // change is asked for.
    void OnEnable() override
    {
        Messenger::AddListener(RoomStorage::MessageRoomOut, {this, &RoomDiary::Out});
        Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &RoomDiary::In});
    }

private:
    void Out(const AnyValue& room) { Note("out", *room.As<Room>()); }
    void In(const AnyValue& room) { Note("in", *room.As<Room>()); }
    // The suffix is added while the room's object is inactive. A plain "out Bedroom" thus proves
    // that the old room was still there when its leaving was announced, and a plain "in Lounge"
    // that the new one was already there.
    void Note(const std::string& what, const Room& room)
    {
        lines.push_back(what + " " + room.Name() + (room.object->Active() ? "" : " (off)"));
    }

    DESCRIBE(RoomDiary, Component, ())
};

std::string CurrentName() { return RoomStorage::CurrentRoomInScene()->Name(); }

// A request for a room returns long before the change is done. Until this has run, the current
// room may still be the one being left.
void Settle(HouseGame& game)
{
    game.Until([] { return !HouseGame::Rooms().IsChangingRoom(); });
}

}

TEST(Rooms, AChangeLeavesOneRoomActiveAndRefusesAnotherMeanwhile)
{
    HouseGame game;
    const auto* diary = SceneObject::Make("Diary")->Add<RoomDiary>();
    const LogRecorder log;
    game.Rooms().StartRoom("Lounge", "From kitchen");
    // Three frames are enough for the change to be under way but not for the rooms to be swapped,
    // which is the moment the second request has to meet.
    game.Frames(3);
    EXPECT_EQ(CurrentName(), "Bedroom") << "the cover comes first";
    game.Rooms().StartRoom("Attic");
    EXPECT_TRUE(log.Contains("failed: IsChangingRoom == true"));
    Settle(game);

    // The whole list is compared, so the refused Attic must have left no entry at all, and neither
    // room may be marked as off.
    EXPECT_EQ(diary->lines, (std::vector<std::string>{"out Bedroom", "in Lounge"}));
    for (const Room* room : game.Rooms().Rooms())
        EXPECT_EQ(room->object->Active(), room->Name() == "Lounge");
    // Kept by value, because the player is about to walk through two more rooms.
    const Vec3 byTheDoor = Player::Instance()->Position();
    EXPECT_LT(Distance(byTheDoor, {2.2f, 0, 0}), 0.5f);

    // The second entry into the Lounge names no entrance, so the place by the door can only come
    // from what was remembered when he left.
    game.Enter("Attic");
    game.Enter("Lounge");
    EXPECT_LT(Distance(Player::Instance()->Position(), byTheDoor), 0.3f) << "he comes back to where he was";
}

TEST(Rooms, BookmarksAndOffsetsFindTheirRoom)
{
    HouseGame game;
    const LogRecorder log;
    // The steps build on each other, since an offset counts from the room the step before ended
    // in. The rooms are Bedroom 0, Lounge 1, Kitchen 2 and Attic 3. The bookmark offset of 9 from
    // the Lounge stops at the last room, where wrapping would give (1 + 9) mod 4 = 2, the Kitchen.
    // The looped calls do wrap: one past the Attic is the Bedroom, and two before the Bedroom is
    // -2 + 4 = 2, the Kitchen.
    const std::pair<std::function<void()>, const char*> ways[] = {
        {[] { RoomBookmark::CreateSpecificWaveBookmark("Kitchen", 1).Goto(); }, "Kitchen"},
        {[] { RoomBookmark::CreateSpecificWaveBookmark("Cellar", 1).Goto(); }, "Lounge"},
        {[] { RoomBookmark::CreateWaveOffsetBookmark(9).Goto(); }, "Attic"},
        {[] { HouseGame::Rooms().StartNextRoomLooped(); }, "Bedroom"},
        {[] { HouseGame::Rooms().StartRoomWithOffsetLooped(-2); }, "Kitchen"},
        {[] { HouseGame::Rooms().StartRoom("Cellar"); }, "Bedroom"},
        {[] { Messenger::Broadcast("ChangeRoom"); }, "Lounge"},
    };
    for (const auto& [go, room] : ways) {
        go();
        Settle(game);
        EXPECT_EQ(CurrentName(), room);
    }
    // This comes from asking for the Cellar by name: a name that is not found counts as -1, and
    // the clamp makes it room 0, the Bedroom.
    EXPECT_TRUE(log.Contains("Room index is invalid: -1. Clamped to 0"));
}

TEST(Rooms, ADreamIsFetchedAndGoesWithoutShiftingTheRoomThatWasAskedFor)
{
    HouseGame game;
    // The dream is a scene of its own with its own RoomStorage and a single room, so loading it
    // must not replace the storage of the house.
    const std::string dream = game.Write("dream",
        "- {name: Stage, components: [RoomStorage], children: [{template: house/room, name: Dream}]}");
    game.Rooms().StartAdditiveRoom(dream);
    Settle(game);
    // A Ref turns false once its object is destroyed, which is how the end of the dream is noticed
    // below.
    const Ref<Room> room = game.Rooms().CurrentRoom();
    EXPECT_EQ(room->Name(), "Dream");
    EXPECT_TRUE(room->IsAdditive());
    // The dream is current but not among the static rooms, so the indices of the four house rooms
    // stay as they were.
    EXPECT_EQ(game.Rooms().StaticRooms().size(), 4u);
    EXPECT_EQ(Scenes::Count(), 1);

    // Leaving is what destroys the dream. Lounge must still mean the same room although a room was
    // added and removed in between.
    game.Enter("Lounge");
    EXPECT_EQ(CurrentName(), "Lounge");
    EXPECT_FALSE(room);

    const LogRecorder log;
    game.Rooms().StartAdditiveRoom("no such scene");
    // A failed load has to end the change as well, otherwise this would go on waiting. The room he
    // was in must be active again afterwards.
    Settle(game);
    EXPECT_TRUE(log.Contains("Failed to load additive scene!"));
    EXPECT_TRUE(game.Rooms().FindRoom("Lounge")->object->Active());
}

TEST(Rooms, NothingIsCarriedIntoADreamOrOutOfOne)
{
    HouseGame game;
    const std::string dream = game.Write("dream",
        "- {name: Stage, components: [RoomStorage], children: [{template: house/room, name: Dream}]}");
    RigidbodyAttacher& hand = *Player::Instance()->ObjectsPicker()->handRightPicker->attacher;
    // He grabs it again and again until the last moment.
    const auto settleHolding = [&](Ref<GameEntity> prop) {
        // The condition also acts: each time it is asked, it puts the prop back into an empty
        // hand. The prop is tested first because the change may destroy it, and an inactive one is
        // left alone.
        game.Until([&] {
            if (prop && prop->object->ActiveInHierarchy() && !hand.AttachedRigidbody())
                hand.Attach(prop->Get<Rigidbody>());
            return !HouseGame::Rooms().IsChangingRoom();
        });
    };
    // Held as a Ref, since the test asks later whether the can outlived the change.
    const Ref<GameEntity> can = game.Prop("can", {0, 0, 0});
    game.Rooms().StartAdditiveRoom(dream);
    settleHolding(can);
    ASSERT_EQ(CurrentName(), "Dream");
    // Stops here if the can is gone, because the next line reads through it.
    ASSERT_TRUE(can);
    EXPECT_EQ(can->GetAbove<Room>()->Name(), "Bedroom");

    // The duck is made while the dream is the current room, so it has to vanish with it, even
    // though he grips it to the end. The can, which stayed behind in the Bedroom, shows up again
    // with that room.
    const Ref<GameEntity> duck = game.Prop("duck", {0, 0, 0});
    game.Rooms().StartRoom("Bedroom");
    settleHolding(duck);
    EXPECT_FALSE(duck);
    EXPECT_TRUE(can->object->ActiveInHierarchy());
}

TEST(Rooms, AFigureWithSimplerArmsCarriesThingsThroughDoorsToo)
{
    HouseGame game;
    const GameEntity* apple = game.Prop("apple", {});
    const PlayerObjectPicker& hand = *Player::Instance()->ObjectsPicker()->handRightPicker;
    hand.attacher->Attach(apple->Get<Rigidbody>());
    // Follows the hand's joint to the next body and removes that body's own joint, which leaves a
    // shorter chain between hand and figure. A frame passes before the door, so the change of
    // rooms meets the arm in that state.
    Destroy(hand.attacher->jointConnectedBody->Get<Joint>()->ConnectedBody()->Get<Joint>());
    game.Frames();
    game.Enter("Kitchen");
    // Compares the entity itself, so it must be the same apple and still in the hand, not a copy
    // of it.
    EXPECT_EQ(hand.PickedGameEntity(), apple);
}

TEST(Rooms, TheSwitchByTheDoorDarkensTheRoomUntilTheCardIsOver)
{
    HouseGame game("- {name: Lamplighter, components: [Lamplighter]}\n");
    // The lamps need time to come up. Each later wait of two seconds serves the same purpose after
    // a change.
    game.Seconds(4);
    const RoomBrightnessSensor& sensor = *game.Rooms().CurrentRoom()->BrightnessSensor();
    EXPECT_GT(sensor.Brightness(), 0.95f);
    game.Get<GameEntity>("Switch")->TryGetHashtagFunction<ButtonHashtagFunc>()->SwitchButtonState();
    game.Seconds(2);
    EXPECT_LT(sensor.Brightness(), 0.05f);
    // The switch is not touched again, so the light has to return by this call alone.
    Send(game.Find("Lamplighter"), "LightAll");
    game.Seconds(2);
    EXPECT_GT(sensor.Brightness(), 0.95f);
}

TEST(Rooms, TheLightTellsTheHourAndWhetherTheLampsAreOn)
{
    HouseGame game(R"(
- {name: Motto, components: [TextMesh: {color: "#804020"}, WallPaint]}
- {name: Overhead, components: [MeshRenderer: {materials: [common/materials/plaster]}, CeilingGlow]}
)");
    const auto painted = [&] { return game.Get<TextMesh>("Motto")->Color().r; };
    const auto above = [&] {
        return GetEmissionColor(game.Get<MeshRenderer>("Overhead")->SharedMaterial()).r;
    };
    // Adds the ambient light to the key light, so the checks see the total and not how it is
    // shared between the two. Each call also leaves the clock at that hour, which is why the other
    // readings are taken right after the call they belong to.
    const auto lightAt = [&](int hour) {
        game.Story().Settings().clockStartHour = hour;
        game.Seconds(13); // It goes round with the hands.
        return Environment::Current()->ambientEquator + game.Get<Light>("Key light")->Color();
    };
    // Morning is measured first and noon last, so the clock stands at noon when the next line
    // reads the paint and the ceiling.
    const Color morning = lightAt(7), noon = lightAt(12);
    const float paintAtNoon = painted(), aboveAtNoon = above();
    const Light& onFace = *game.Get<Light>("Lamplight");
    EXPECT_LT(onFace.intensity, 0.05f);
    const Color night = lightAt(23);
    // Copied, because onFace refers to the living light and its intensity goes on changing.
    const float onFaceAtNight = onFace.intensity;
    EXPECT_GT(onFaceAtNight, 0.3f) << "a grey face";
    EXPECT_GT(painted(), paintAtNoon * 1.5f) << "dark letters on a dark wall";
    EXPECT_LT(above(), aboveAtNoon * 0.6f);
    EXPECT_LT(morning.b, noon.b) << "warmer";
    EXPECT_LT(night.r, noon.r * 0.75f);
    // Night has to be bluish as well as dimmer. The checks below place the turn between 20
    // o'clock, still reddish, and 22 o'clock, already blue.
    EXPECT_GT(night.b, night.r * 1.3f);
    const Color moonrise = lightAt(22);
    EXPECT_GT(moonrise.b, moonrise.r * 1.3f) << "the moon stands in the window by then";
    const Color dusk = lightAt(20);
    EXPECT_GT(dusk.r, dusk.b) << "the afterglow does";
    EXPECT_LT(dusk.r, noon.r);
    // From here to the end the lamps are off, so each unlit value is compared with its lit one
    // from above.
    game.Get<GameEntity>("Switch")->TryGetHashtagFunction<ButtonHashtagFunc>()->SwitchButtonState();
    const Color unlitNoon = lightAt(12);
    EXPECT_LT(painted(), paintAtNoon * 0.8f);
    const Color unlitNight = lightAt(23);
    EXPECT_LT(unlitNoon.r, noon.r);
    EXPECT_GT(unlitNoon.r, unlitNight.r * 1.5f) << "the day still comes in";
    EXPECT_LT(unlitNight.r, night.r);
    // Still at 23 o'clock with the lamps off. This is the level that the fire has to double.
    const float inTheDark = onFace.intensity;
    EXPECT_GT(inTheDark, 0.1f) << "slate grey";
    EXPECT_LT(inTheDark, onFaceAtNight * 0.3f);
    Light* fire = SceneObject::Make("Fire")->Add<Light>();
    // One unit in front of what carries the face light, so close that the fire has to count.
    fire->transform->Position(onFace.transform->Parent()->Position() + Vec3::Forward);
    // A tenth of a second and not thirteen, so the face light must answer to a nearby lamp at once
    // instead of going round with the clock.
    game.Seconds(0.1f);
    EXPECT_GT(onFace.intensity, inTheDark * 2) << "beside a fire";
    EXPECT_GT(unlitNight.b, unlitNight.r * 1.3f);
}

TEST(Rooms, MusicFollowsTheClockAndEndsInSilence)
{
    HouseGame game;
    // Each entry has a name, a range of the day and a track with its volume. No clip is needed, as
    // only the volume is read.
    RoomAudio::AudioByConditions music{
        {{"early", {{0, 0.5f}}, {nullptr, 0.1f, 1}}, {"late", {{0.5f, 0.8f}}, {nullptr, 0.2f, 1}}}};
    game.Story().Settings().maxTimePoints = game.Story().Settings().maxClockTimePoints = 4;
    // With 4 points to a day, time 2 is 2/4 = 0.5, where both ranges meet and the first one wins.
    // Time 3 is 0.75 and falls in the second. Time 4 is 1, past the end of both at 0.8, so nothing
    // plays.
    for (const auto& [time, volume] : {std::pair{2, 0.1f}, {3, 0.2f}, {4, 0.0f}}) {
        game.Story().Points().Time(time);
        EXPECT_EQ(music.CurrentAudio().Volume(), volume) << time;
    }
}

TEST(HouseGravity, IsWeighedByTransitionsAndGivenBack)
{
    HouseGame game(R"(
- name: Weigher
  active: false
  components: [WidgetTransitionManager: {autoActivate: false}, HouseGravityWeightTransitionWidget]
)");
    // Read before anything is scaled, as the measure for all that follows.
    const float usual = Physics::Gravity().y;
    HouseGravity::Instance()->gravityScaler.AddNumber(0.2f);
    game.Find("Weigher")->Active(true);
    game.Frames(2);
    // The transition has not been moved yet and the scaler counts in full, giving 0.2 of the usual
    // gravity.
    EXPECT_FLOAT_EQ(Physics::Gravity().y, usual * 0.2f);
    game.Get<ValueTransitionManager>("Weigher")->ProgressValue(0.5f);
    game.Frames();
    // At half progress the scaler counts by half: 1 + (0.2 - 1) * 0.5 = 0.6.
    EXPECT_FLOAT_EQ(Physics::Gravity().y, usual * 0.6f);
    HouseGravity::Instance()->Enabled(false);
    // No frame passes in between, so disabling itself has to restore the gravity, and to exactly
    // the old value.
    EXPECT_EQ(Physics::Gravity().y, usual);
}

TEST(HouseTreasureSpawner, CountsWhatIsFoundAndCollectedAndTidiesUp)
{
    // The spawner starts disabled so that one box can be made edible before any treasure is
    // hidden. The found count goes to the first IntBehaviour and the collected count to the
    // second, at index 1.
    HouseGame game(R"(
- name: Treasures
  id: t
  components:
  - IntBehaviour
  - IntBehaviour
  - HouseTreasureSpawner: {enabled: false, treasureHashtag: hashtags/twinkle, minTreasureCount: 2,
      syncFoundCount: $t/IntBehaviour, syncCollectedCount: $t/IntBehaviour/1}
)");
    auto& spawner = *game.Get<HouseTreasureSpawner>("Treasures");
    // Looks through the boxes afresh on each call, since the spawner adds and removes these
    // functions as it is switched on and off.
    const auto hiding = [&] {
        std::vector<TreasureHashtagFunc*> found;
        for (GameEntity* box : game.Props("box"))
            if (auto* function = box->TryGetHashtagFunction<TreasureHashtagFunc>())
                found.push_back(function);
        return found;
    };
    GameEntity* meal = game.Props("box").front();
    meal->HashtagContainer()->AddHashtag(Assets::Find("hashtags/edible", TypeOf<Hashtag>())->As<Hashtag>());
    // Repeated because a single round might pass over the edible box by chance.
    for (int i = 0; i < 10; ++i) {
        spawner.Enabled(false);
        // Has to be set again in each round, because disabling the spawner puts it back to 0, as
        // the last check of this test shows.
        spawner.minTreasureCount = 2;
        spawner.Enabled(true);
        game.Frames(3);
        EXPECT_FALSE(meal->TryGetHashtagFunction<TreasureHashtagFunc>()) << "gone when he has eaten it";
    }
    // Stops here unless there are two, since both coins are used by index below.
    ASSERT_EQ(hiding().size(), 2u);
    std::vector<Ref<SceneObject>> coins;
    for (TreasureHashtagFunc* function : hiding()) {
        function->SpawnTreasure();
        coins.push_back(function->SpawnedTreasures().at(0));
    }
    // Only the first coin is reported as collected, so the two counts must differ: 2 found, 1
    // collected.
    Messenger::Broadcast(TreasureHashtagFunc::MessageTreasureCollected, coins[0]);
    game.Frames();
    EXPECT_EQ(spawner.FoundTreasuresCount(), 2);
    EXPECT_EQ(spawner.CollectedTreasuresCount(), 1);

    spawner.Enabled(false);
    game.Frames(2);
    // The coin nobody collected is removed when the spawner is disabled, and the functions are
    // taken off the boxes.
    EXPECT_FALSE(coins[1]);
    EXPECT_TRUE(hiding().empty());
    EXPECT_EQ(spawner.minTreasureCount, 0);
}

TEST(SpawnerForRoom, WithoutDelaySpawnsOnceInAFrameAndTakesAllBack)
{
    HouseGame game(R"(
- {name: Moth, id: moth, active: false}
- {name: Moths, components: [TemplateSpawner: {template: $moth}, SpawnerForRoom: {spawnDelay: 0, countPerSpawn: 2}]}
)");
    SceneObject* moths = game.Find("Moths");
    Send(moths, "Active", true);
    game.Frames(4);
    // Ten are five rounds of two: one for each of the four frames and one besides. Without a limit
    // per frame, a delay of 0 would give far more.
    EXPECT_EQ(moths->ChildCount(), 10);
    Send(moths, "Active", false);
    game.Frames();
    EXPECT_EQ(moths->ChildCount(), 0);
}

TEST(Rooms, ScenesListThemGoToThemAndKnowWhereHeIs)
{
    HouseGame game(R"(
- {name: Button, id: button, components: [RoomAgent]}
- {name: Plan, components: [TemplateSpawner: {template: $button}, AgentsSpawner, RoomAgentsSpawner]}
- {name: Go on, components: [GotoRoomCommand]}
- {name: Smell of toast, id: toast}
- name: In the kitchen
  components:
  - SwitchConditionCurrentRoomIndex: {compareMethod: Equal, compareValue: 2}
  - Switch: {onWhenMetCondition: {sceneObjects: [$toast]}}
)");
    // One button for each room of the house.
    ASSERT_EQ(game.Find("Plan")->ChildCount(), 4);
    EXPECT_FALSE(game.Find("Smell of toast")->Active());
    // The buttons stand in room order, so child 2 leads to index 2, the Kitchen, which is also the
    // value the toast waits for.
    Send(game.Find("Plan")->Child(2), "StartRoom");
    game.Until([] { return !HouseGame::Rooms().IsChangingRoom(); });
    EXPECT_TRUE(game.Find("Smell of toast")->Active());

    // The command names no room and so goes on to the next one, from the Kitchen to the Attic.
    auto& command = *game.Get<RoutineCommandBehavior>("Go on");
    command.Execute();
    game.Until([&] { return !command.IsExecuting(); });
    EXPECT_EQ(game.Rooms().CurrentRoom()->Name(), "Attic") << "it lasts until he is there";
    EXPECT_FALSE(game.Find("Smell of toast")->Active());
}

TEST(Rooms, TheSkyStandsInForTheMainLampWhenToldTo)
{
    HouseGame game(R"(
- name: Daylight
  id: sky
  components:
  - Light: {kind: Directional}
  - WidgetTransitionManager: {autoActivate: false}
  - LightTransitionWidget: {inIntensity: 1}
  - RoomMasterLightBySkyLight: {lightWidget: $sky/LightTransitionWidget, skyMasterLightIntensity: 0.4}
)");
    game.Seconds(4);
    const Light& sky = *game.Get<Light>("Daylight");
    EXPECT_EQ(sky.intensity, 0);
    // Until this is set to 1 the sky stays dark. Afterwards the light must show the 0.4 of
    // skyMasterLightIntensity, not the 1 of the widget.
    game.Rooms().CurrentRoom()->BrightnessSensor()->MasterLightFunc()->masterLightUseSkyLight =
        Create<SavableIntAsset>("sky", [](SavableIntAsset& asset) { asset.defaultValue = 1; });
    game.Frames(2);
    EXPECT_FLOAT_EQ(sky.intensity, 0.4f);
}

TEST(Rooms, AnyPartOfASceneCanSetTheMusicReadTheGravityAndTidyUp)
{
    HouseGame game(R"(
- {name: Remote, active: false, components: [RoomMusicPlayer: {roomAudio: house/bedroom/audio}, HouseGravityNumberSync, HouseSaverFunctions]}
)");
    SceneObject* remote = game.Find("Remote");
    remote->Active(true);
    EXPECT_EQ(game.Rooms().CurrentRoom()->Audio(), PropGame::Load<RoomAudio>("house/bedroom/audio"));

    GameEntity* can = game.Prop("can", {0, 0, 0});
    // Lets the can come to rest, so that the saved place is one it stays in.
    game.Seconds(0.5f);
    Send(remote, "SaveHouse");
    can->transform->Position({1, 2, 0});
    Send(remote, "ResetHouse");
    // It was moved about 2.2 units away, so being within 0.3 means it was put back. No frame
    // passes, so the reset has to work at once.
    EXPECT_LT(can->transform->Position().Length(), 0.3f);

    HouseGravity::Instance()->gravityScaler.AddNumber(0.2f);
    game.Frames();
    EXPECT_FLOAT_EQ(remote->Get<NumberBehaviour>()->ValueAsFloat(), 0.2f);
}

TEST(Rooms, NothingIsSentIntoADoorway)
{
    HouseGame game;
    GameEntity* can = game.Prop("can", {0, 0, 0});
    GameEntityTeleporter::Instance()->TeleportGameEntity(can, {4.4f, 0, 0}, TeleportReason::Placement);
    // The target lies at 4.4, but the whole can has to end before 4.05, so its bounds count and
    // not just its position.
    EXPECT_LT(can->GetBoundsSafely().Max().x, 4.05f);
}

TEST(Rooms, WhatIsSentToTheAtticEndsInItHoweverItHasTumbled)
{
    HouseGame game;
    game.Enter("Attic");
    for (const char* name : {"bed", "wardrobe", "lamp"}) {
        GameEntity* thing = game.Prop(name, {0, 0, 0});
        // A prop can consist of several bodies. The heaviest one is turned, and the others have to
        // come along.
        Transform* trunk = thing->PhysicsInfo().GetRigidbodyWithMaxMass()->transform;
        for (int i = 0; i < 200; ++i) {
            const Vec3 tumble{
                Random::Range(0.0f, 360.0f), Random::Range(0.0f, 360.0f), Random::Range(0.0f, 360.0f)};
            GameEntityTeleporter::InstantMoveGameEntity(
                thing, trunk, {0, 1.5f, 0}, Quat::Euler(tumble), TeleportReason::Placement);
            // Targets reach right up to the walls, floor and ceiling, where a large prop would
            // stick out if it were put there unchanged.
            const Vec3 target{
                Random::Range(-4.0f, 4.0f), Random::Range(0.0f, 3.0f), Random::Range(-3.0f, 3.0f)};
            GameEntityTeleporter::Instance()->TeleportGameEntity(thing, target, TeleportReason::OutOfBounds);
            // Half sizes around the middle of the room, with 0.02 to spare on each side. For an
            // upright box it is enough that both extreme corners lie inside.
            const Bounds room{{0, 1.5f, 0}, {4.02f, 1.52f, 3.02f}}, box = thing->GetBoundsSafely();
            ASSERT_TRUE(room.Contains(box.Min()) && room.Contains(box.Max()))
                << name << " from " << ToText(tumble) << " to " << ToText(target) << ToText(box);
        }
        // Gone before the next prop is made, so that the two never share the room.
        DestroyNow(thing->object);
    }
}

TEST(Rooms, KeepTheirWallsWhenWhatIsBeforeHimStepsAsideForAPicture)
{
    HouseGame game;
    // Compared with half the diagonal of a part. A wall of 8 by 3 has about 4.3 and is caught,
    // while something 1 by 1 has about 0.7 and may step aside.
    constexpr float small = 1.2f; // Such as a hatch.
    for (const char* name : {"Bedroom", "Lounge", "Kitchen", "Attic"}) {
        game.Enter(name);
        const GameEntity* man = Player::Instance()->GetBelow<GameEntity>();
        int toys = 0;
        for (const MeshRenderer* part : game.Rooms().CurrentRoom()->GetAllBelow<MeshRenderer>()) {
            const Vec3 middle = part->Bounds().center;
            std::vector<SceneObject*> aside;
            // The two points lie on both sides of the part along Z, so each part of the room gets
            // its turn at being in the way.
            Scenery::FindAllBefore(middle + Vec3{0, 0, 0.5f}, *man, middle - Vec3{0, 0, 2}, aside);
            for (const SceneObject* whole : aside) {
                // Props may step aside whatever their size. Only what belongs to the room itself
                // is measured.
                if (whole->Get<GameEntity>())
                    continue;
                ++toys;
                for (const MeshRenderer* other : whole->GetAllBelow<MeshRenderer>())
                    ASSERT_LE(other->Bounds().extents.Length(), small)
                        << part->Name() << " takes " << other->Name() << " along";
            }
        }
        // Without this the test would also pass if nothing had been found to step aside.
        EXPECT_GT(toys, 0) << name;
    }
}
