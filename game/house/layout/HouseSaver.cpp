/*
 * Turns the props of a scene into records, keeps these per story and scene, and builds the props
 * again from them. `InitializeHouse` comes first: it captures what stands in the scene as default
 * text, stores that if nothing was saved, and loads the stored layout. A load clears the house,
 * makes the props switched off over several frames, then shows them together. The stored layout
 * and `propDataByEntityDict` share their records, so `SaveHouse` changes the layout by writing to
 * the record of each prop.
 */
#include "game/house/layout/HouseSaver.h"

#include "engine/data/Json.h"
#include "framework/values/StoredNumbers.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

namespace {

// The scene's name is the key, so each scene of a story has a layout of its own. Needs a current
// story.
std::shared_ptr<SavableJsonObject<HouseSaver::HouseData>> HouseDataSaver()
{
    return TempGameData::CurrentStory()->Saver().GetChildJsonObject<HouseSaver::HouseData>(
        Scenes::Active().Name());
}

// Going through text makes new records, so later saves, which write into the records, can't change
// the preset or default they came from.
void StoreLayout(const std::string& json)
{
    const auto layout = std::make_shared<HouseSaver::HouseData>();
    FromJson(json, *layout);
    HouseDataSaver()->Value(layout);
}

// A destroyed object can still be met before it vanishes, so one that is dying counts as gone too.
bool IsGone(const GameEntity* entity) { return !entity || entity->object->IsDying(); }

bool BelongsToLayout(const GameEntity* entity) { return !IsGone(entity) && entity->CanBeSaved(); }

}

std::string HouseSaver::HouseData::ToString() const
{
    std::string text = Strings::Format("Prop Datas ({0})", propDatas.size());
    for (const Record& record : propDatas)
        text += "\n" + ToText(record);
    return text;
}

HouseSaver* HouseSaver::Instance()
{
    const GameSceneController* controller = GameSceneController::Instance();
    return controller ? controller->HouseSaver() : nullptr;
}

std::shared_ptr<HouseSaver::HouseData> HouseSaver::Data() const { return HouseDataSaver()->ValueNotNull(); }

bool HouseSaver::HasInitialized() const { return BoolBehaviour::Get(initialized, false); }

void HouseSaver::HasInitialized(bool value) { BoolBehaviour::Set(initialized, value); }

void HouseSaver::InitializeHouse()
{
    // `HasInitialized` turns true only at the end of the routine; `isInitializing` keeps a second
    // call from starting it again in the frames between.
    if (!isInitializing && !HasInitialized())
        StartRoutine("Initialize", Initialize());
}

Routine HouseSaver::Initialize()
{
    isInitializing = true;
    while (!RoomStorage::CurrentRoomInScene())
        co_await NextFrame();
    CaptureDefaultLayout();
    // Awaited here directly, since `LoadHouseFromData` turns calls away until `HasInitialized` is
    // set.
    co_await LoadHouse({});
    isInitializing = false;
    HasInitialized(true);
}

void HouseSaver::CaptureDefaultLayout()
{
    if (logInfo)
        Log::Info(this, "Create defaultHouseData for default entities in scene.");
    HouseData layout;
    GameEntityStorage::MarkInactiveRoomsDirty();
    const std::vector entities = GameEntityStorage::All();
    for (GameEntity* entity : entities) {
        if (!BelongsToLayout(entity))
            continue;
        const Record& record = layout.propDatas.emplace_back(std::make_shared<HouseSaverDataProp>());
        // The size after adding gives the ids 1, 2, 3 and so on. The id must be set before
        // `SaveFor`, which copies it into the record.
        entity->PropId(static_cast<int>(layout.propDatas.size()));
        record->SaveFor(entity);
        TempGameData::CurrentStory()->IdMerchRsc().Add(entity->Merchandise());
        if (logInfo)
            Log::Info(this, "Default entity ({0}) data saved: {1}", entity, record);
    }
    if (logInfo)
        Log::Info(this, "{0}/{1} propDatas saved for default entities in scene.", layout.propDatas.size(),
            entities.size());

    defaultHouseData = ToJson(layout);
    if (!HouseDataSaver()->Value()) {
        if (logInfo)
            Log::Info(this, "Room has never been saved. Set defaultHouseData to HouseDataSaver");
        StoreLayout(defaultHouseData);
    }
}

void HouseSaver::LoadHouseFromData(const HouseData* houseData, LoadParams loadParams)
{
    if (!HasInitialized())
        return Log::Warning(this, "Not initialized. Cannot LoadHouseFromData");
    // A load still running would go on adding props of the old layout, so it is stopped before the
    // new one is stored.
    StopRoutine("LoadHouse");
    if (houseData && !houseData->IsEmpty()) {
        // The layout becomes text before the routine starts, so the caller's data needn't outlive
        // this call.
        HouseData given = *houseData;
        StoreLayout(ToJson(given));
    } else {
        if (logInfo)
            Log::Info(this, "houseData is null or empty. Load defaultHouseData instead.");
        StoreLayout(defaultHouseData);
    }
    StartRoutine("LoadHouse", LoadHouse(loadParams));
}

void HouseSaver::LoadHouseDefault()
{
    if (defaultHouseData.empty())
        Log::Warning(this, "LoadHouseDefault failed: defaultHouseData is null.");
    else
        LoadHouseFromData(nullptr);
}

Routine HouseSaver::LoadHouse(LoadParams loadParams)
{
    isLoading = true;
    ClearHouse(loadParams);

    const std::shared_ptr<HouseData> layout = Data();
    // A copy, because the layout may gain records during the waits below.
    const std::vector<Record> records = layout->propDatas;
    HouseData removed;
    int madeInThisFrame = 0;
    for (const Record& record : records) {
        // With 250 good records and 100 per frame, this waits twice: 100, 100 and 50. Records that
        // fail don't count.
        if (madeInThisFrame >= propsPerFrame) {
            co_await NextFrame();
            madeInThisFrame = 0;
        }
        if (MakeProp(record, loadParams))
            ++madeInThisFrame;
        else
            removed.propDatas.push_back(record);
    }
    // The old props are in the way until the end of the frame.
    co_await NextFrame();
    for (const Record& record : removed.propDatas)
        std::erase(layout->propDatas, record);
    if (logInfo)
        Log::Info(this,
            "<color=yellow>Removed {0} datas. Count before = {1}, after = {2}. Removed datas:\n{3}</color>",
            removed.propDatas.size(), records.size(), layout->propDatas.size(), removed);

    ShowProps();
    co_await NextFrame();
    GameEntityIdentifierManager::ResetIdCounterToMaxEntityPropId();
    isLoading = false;
}

void HouseSaver::ClearHouse(LoadParams loadParams)
{
    // Props spared in the first pass can turn up again in the second; this list keeps them from
    // being handled twice. Destroyed ones are held back by `BelongsToLayout`.
    std::vector<const GameEntity*> kept;
    const auto clear = [&](const GameEntity* entity, const Room* room) {
        if (!BelongsToLayout(entity) || std::ranges::count(kept, entity) > 0)
            return;
        if (loadParams.excludeNotPlaceable && !entity->isPlaceable) {
            kept.push_back(entity);
            if (room)
                Log::Info(this,
                    "<color=yellow>Exclude {0} in room ({1})'s children from destroying for {2}</color>",
                    entity, room, "excludeNotPlaceable");
            else
                Log::Info(this, "<color=yellow>Exclude {0} from destroying for {1}</color>", entity,
                    "excludeNotPlaceable");
            return;
        }
        if (room)
            Log::Info(this, "Destroy {0} from room ({1})'s children before loading props.", entity, room);
        else
            Log::Info(this, "Destroy {0} from {1} before loading props.", entity, "GameEntityStorage");
        Destroy(entity->object);
    };
    for (const GameEntity* entity : std::vector(GameEntityStorage::All()))
        clear(entity, nullptr);
    // The registry doesn't list what is switched off, such as the props of a load that was cut short.
    if (const RoomStorage* storage = RoomStorage::Instance())
        for (const Room* room : storage->Rooms())
            for (const SceneObject* child : room->ContentRoot()->object->Children())
                clear(child->Get<GameEntity>(), room);
    GameEntityStorage::MarkInactiveRoomsDirty();
    // Spared props lose their record here too; the next `SaveHouse` gives them a new one.
    propDataByEntityDict.clear();
}

// False means that `LoadHouse` takes the record out of the layout. Whether a prop is placeable is
// asked of its instance, so an excluded one is made first and destroyed again.
bool HouseSaver::MakeProp(const Record& record, LoadParams loadParams)
{
    if (!record || !record->IsValid()) {
        Log::Warning(this, "Invalid prop data, remove. data = {0}", record);
        return false;
    }
    record->Initialize();
    GameEntity* entity = record->PropGameEntity();
    if (IsGone(entity)) {
        Log::Warning(this, "Failed to make the prop, remove. data = {0}", record);
        return false;
    }
    if (logInfo)
        Log::Info(this, "{0} initialized, data = {1}", entity, record);
    // Stays switched off until `ShowProps`, as other props may still have to be made.
    entity->object->Active(false);
    if (loadParams.excludeNotPlaceable && !entity->isPlaceable) {
        Log::Info(this, "<color=yellow>{0} is excluded. Destroy and remove its prop data {1}</color>", entity,
            record);
        Destroy(entity->object);
        return false;
    }
    // Has to come before `ResetFor`, so that numbers out of range don't reach the prop.
    record->Mend();
    record->ResetFor(entity);
    propDataByEntityDict[entity] = record;
    return true;
}

// All at once, or the upper ones of a stack would fall before the lower ones are there.
void HouseSaver::ShowProps()
{
    const auto props = propDataByEntityDict;
    for (const auto& [entity, record] : props)
        if (entity) {
            entity->object->Active(true);
            // In a room that is switched off, the prop stays inactive in the hierarchy, so it is
            // initialised by hand.
            if (!entity->object->ActiveInHierarchy() && !entity->HasInitialized())
                entity->Initialize();
        }
    // A record without poses, such as one that `Mend` cleared, has no place of its own; its prop
    // goes to the position of its room.
    for (const auto& [entity, record] : props)
        if (const Room* room = Room::FindOwnerRoom(entity);
            room && record->childRigidbodyTransformDatas.empty())
            GameEntityTeleporter::Instance()->TeleportGameEntity(
                entity, room->transform->Position(), TeleportReason::Placement);
    GameEntityStorage::MarkInactiveRoomsDirty();
}

void HouseSaver::SaveHouse()
{
    // What the scene was built with would be added to what the player has made of it.
    if (defaultHouseData.empty())
        return Log::Warning(this, "Not initialized. Cannot SaveHouse");

    const std::shared_ptr<HouseData> layout = Data();
    for (GameEntity* entity : std::vector(GameEntityStorage::All())) {
        if (!BelongsToLayout(entity))
            continue;
        // An unknown entity gets an empty entry here, filled below with a record that the layout
        // shares.
        Record& record = propDataByEntityDict[entity];
        if (!record) {
            record = layout->propDatas.emplace_back(std::make_shared<HouseSaverDataProp>());
            Log::Info(this, "Create new prop data for {0} to save.", entity);
        }
        record->SaveFor(entity);
        record->PropGameEntity(entity);
        Log::Info(this, "Save prop data for {0}.", entity);
    }
    // Only records known to the dictionary are dropped: those whose prop a running load hasn't
    // made yet stay in the layout.
    std::erase_if(propDataByEntityDict, [&](const auto& entry) {
        if (!IsGone(entry.first))
            return false;
        Log::Info(this, "Remove null key: {0}, data = {1}", entry.first, entry.second);
        std::erase(layout->propDatas, entry.second);
        return true;
    });
    onHouseSaved.Raise();
}

void HouseSaver::ResetHouse()
{
    // `ResetFor` returns at once on a null entity, so entries whose prop has vanished are passed
    // over.
    for (const auto& [entity, record] : propDataByEntityDict)
        record->ResetFor(entity);
}

/// Toolbox: Lets any part of a scene save or reset the house.
class HouseSaverFunctions : public Component
{
public:
    // Looks the saver up on each call and does nothing when there is none.
    void SaveHouse()
    {
        if (HouseSaver* saver = HouseSaver::Instance())
            saver->SaveHouse();
    }

    void ResetHouse()
    {
        if (HouseSaver* saver = HouseSaver::Instance())
            saver->ResetHouse();
    }

    DESCRIBE(HouseSaverFunctions, Component, (), (SaveHouse, ResetHouse))
};

}
