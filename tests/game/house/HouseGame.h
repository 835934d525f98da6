/*
 * Builds a scene file with the house, the man, a camera and the controllers that save and run the
 * house, then loads it and runs frames until the house is initialized and no room is changing.
 * Tests enter rooms, add props to the current one and let time pass in whole frames. The saver,
 * the rooms and the story are reached through their global instances, so the static helpers work
 * on whichever scene was loaded last. Loading again replaces the objects, so pointers to props
 * have to be fetched anew.
 */
#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/house/layout/HouseSaver.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Players.h"
#include "game/stories/Story.h"
#include "tests/support/PropGame.h"

/// The real house of four rooms with the man in his bed, loaded and ready, before a camera that stands still.
class HouseGame : public TestGame
{
public:
    /// With more objects, as in a scene file.
    explicit HouseGame(const std::string& objects = "", engine::StartUp startUp = engine::StartUp::Headless())
        : TestGame("", std::move(startUp)), path(Write("house", R"(
- {template: flow/resources, components: [GameResources: {currentStory: demos/moving_day}]}
- name: Keeper
  id: keeper
  tag: GameController
  components:
  - BoolBehaviour
  - HouseSaver: {initialized: $keeper/BoolBehaviour}
  - HouseGravity
  - GameSceneController: {houseSaver: $keeper/HouseSaver, houseGravity: $keeper/HouseGravity}
  children: [{name: Opening, components: [GameSceneStateOpening]}, {name: Game, components: [GameSceneStateGame]}]
- {template: house/whole}
- {template: player/man, name: Man}
- {name: Eye, tag: Main Camera, position: [0, 3.4, -11], rotation: [10, 0, 0], components: [Camera: {fieldOfView: 30}]}
)" + objects))
    {
        Begin();
    }

    /// Loads the scene anew, with the save as it is.
    void Begin()
    {
        engine::Scenes::Load(path);
        Frames();
        Saver().InitializeHouse();
        // Both conditions are needed: the saver can be done while a room is still changing, and
        // Prop relies on a settled current room.
        Until([] { return Saver().HasInitialized() && !Rooms().IsChangingRoom(); });
        game::Players::IsPhysical(true);
        game::Players::IsVisible(true);
    }

    template<class Condition>
    void Until(const Condition& isSo)
    {
        // Gives up after 1000 frames, so a condition that never comes true fails the test instead
        // of hanging it. The assertion leaves only this function; the caller carries on.
        for (int frame = 0; frame < 1000 && !isSo(); ++frame)
            Frames();
        ASSERT_TRUE(isSo());
    }

    void Seconds(float seconds)
    {
        // Rounded to the nearest whole frame, so a time below half a frame passes none.
        Frames(engine::RoundToInt(seconds / engine::StartUp::Current().frameDelta));
    }

    void Enter(const std::string& room)
    {
        Rooms().StartRoom(room);
        Until([] { return !Rooms().IsChangingRoom(); });
    }

    static game::HouseSaver& Saver() { return *game::HouseSaver::Instance(); }
    static game::RoomStorage& Rooms() { return *game::RoomStorage::Instance(); }
    static game::Story& Story() { return *game::TempGameData::CurrentStory(); }

    /// In the current room, with the middle of its bottom on the point.
    static game::GameEntity* Prop(std::string_view name, engine::Vec3 bottom)
    {
        game::GameEntity* prop = PropGame::Prop(name, bottom);
        // Hangs the prop below the room that is current now, so enter the wanted room first.
        prop->object->SetParent(Rooms().CurrentRoom()->object);
        return prop;
    }

    /// Those of the whole house.
    static std::vector<game::GameEntity*> Props(std::string_view name)
    {
        const game::Merchandise* merchandise = PropGame::MerchandiseOf(name);
        std::vector<game::GameEntity*> props;
        // Has to come before All() is read, so that props in rooms that are switched off are found
        // too.
        game::GameEntityStorage::MarkInactiveRoomsDirty();
        for (game::GameEntity* prop : game::GameEntityStorage::All())
            if (prop && prop->Merchandise() == merchandise)
                props.push_back(prop);
        return props;
    }

private:
    std::string path;
};
