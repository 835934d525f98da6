// The numbers that scenes may read of the rooms and of the house.
#include "framework/values/NumberSync.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomBrightnessSensor.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/StorySettings.h"

namespace game {

// Without a storage the answer is 1, so the range of Number still runs from 1 to 1.
static float RoomsCount()
{
    const RoomStorage* storage = RoomStorage::Instance();
    return storage ? static_cast<float>(storage->Rooms().size()) : 1;
}

/// Something about its room, by default the current one.
class RoomNumberSync : public AgentNumberSyncBase<Room>
{
public:
    enum class NumberType
    {
        Brightness = 0,
        IsAdditive = 1,
        IsCurrent = 2,
        Number = 3 ///< From 1.
    };

    NumberType numberType = NumberType::Brightness;

    // The comparison itself is the value: 1 for Number and 0 for the others. In a house of five
    // rooms Number therefore runs from 1 to 5.
    float MinValueAsFloat() const override { return numberType == NumberType::Number; }
    float MaxValueAsFloat() const override { return numberType == NumberType::Number ? RoomsCount() : 1; }

private:
    Ref<Room> DefaultActor() const override { return RoomStorage::CurrentRoomInScene(); }

    float SyncValue() const override
    {
        const Room* room = Actor();
        const RoomStorage* storage = RoomStorage::Instance();
        switch (numberType) {
        case NumberType::Brightness:
            // A room that is missing or has no sensor counts as fully bright, not as dark.
            return room && room->BrightnessSensor() ? room->BrightnessSensor()->Brightness() : 1;
        case NumberType::IsAdditive:
            return room && room->IsAdditive();
        case NumberType::IsCurrent:
            // Without a room the answer is 0, even if there is no current room either and both
            // pointers would be equal.
            return room && room == RoomStorage::CurrentRoomInScene();
        case NumberType::Number:
            // Index 3 is shown as 4. A missing or unknown room has index -1, which is raised to 0
            // and so reads as 1.
            return storage ? static_cast<float>(std::max(storage->GetRoomIndex(room), 0) + 1) : 1;
        }
        // Reached just for a value outside the enumeration, as the cases above cover all of its
        // names.
        return 0;
    }

    DESCRIBE(RoomNumberSync, AgentNumberSyncBase<Room>, (numberType))
};
DESCRIBE_ENUM(RoomNumberSync::NumberType, Brightness, IsAdditive, IsCurrent, Number)

/// How many rooms there are, or whether he is between two.
class RoomStorageNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        RoomsCount = 0,
        IsChangingRoom = 1
    };

    NumberType numberType = NumberType::RoomsCount;

    // The same ceiling serves both types, although IsChangingRoom gives no more than 0 or 1.
    float MaxValueAsFloat() const override { return 999; }

private:
    float SyncValue() const override
    {
        if (numberType == NumberType::RoomsCount)
            return RoomsCount();
        // Without a storage no change can be going on, which gives 0.
        return RoomStorage::Instance() && RoomStorage::Instance()->IsChangingRoom();
    }

    DESCRIBE(RoomStorageNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(RoomStorageNumberSync::NumberType, RoomsCount, IsChangingRoom)

/// How many placeable props are in the house.
class HouseNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        PropsCount = 0
    };

    NumberType numberType = NumberType::PropsCount;

    // The capacity of the house: four static rooms with at most 50 props each give 200. Rooms
    // fetched from other scenes don't add to it, and without a storage one room is assumed.
    float MaxValueAsFloat() const override
    {
        const RoomStorage* storage = RoomStorage::Instance();
        const size_t rooms = storage ? storage->StaticRooms().size() : 1;
        return static_cast<float>(rooms * StoryGlobalSettings::Instance()->RoomMaxPropsCount());
    }

    void OnEnable() override
    {
        // No list has this size, so the next reading counts afresh. It is set before the base is
        // enabled, so that a reading made from there doesn't get the old count.
        cachedEntityAllCount = -1;
        NumberBehaviourSyncBase::OnEnable();
    }

private:
    float SyncValue() const override
    {
        const auto& all = GameEntityStorage::All();
        // Going through all entities is saved as long as their total stays the same. If 120
        // entities become 121, the placeable ones are counted again; at 121 once more, the cached
        // number is returned.
        if (std::exchange(cachedEntityAllCount, std::ssize(all)) != std::ssize(all))
            cachedValue = static_cast<float>(
                std::ranges::count_if(all, [](const GameEntity* prop) { return prop && prop->isPlaceable; }));
        return cachedValue;
    }

    // Both are a cache that the const SyncValue refreshes, hence mutable.
    mutable float cachedValue = 0;
    mutable std::ptrdiff_t cachedEntityAllCount = -1;

    DESCRIBE(HouseNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(HouseNumberSync::NumberType, PropsCount)

/// Compares the index of the room that he is in.
class SwitchConditionCurrentRoomIndex : public SwitchConditionFloatBase
{
public:
    // Checks the condition before listening, because the room may have changed while this was
    // disabled. Later checks follow the message for an entered room, which is sent after the index
    // has been set, so Value already reads the new one.
    void OnEnable() override
    {
        OnConditionChanged();
        Messenger::AddListener(
            RoomStorage::MessageRoomIn, {this, &SwitchConditionCurrentRoomIndex::OnWaveIn});
    }

    void OnDisable() override
    {
        // Has to name the same object and method as the registration in OnEnable.
        Messenger::RemoveListener(
            RoomStorage::MessageRoomIn, {this, &SwitchConditionCurrentRoomIndex::OnWaveIn});
    }

private:
    float Value() const override
    {
        const RoomStorage* storage = RoomStorage::Instance();
        // Without a storage this matches the index of a storage in which no room has been entered
        // yet.
        return storage ? static_cast<float>(storage->CurrentRoomIndex()) : -1;
    }

    std::string ValueName() const override { return "当前Room序号"; }
    void OnWaveIn() { OnConditionChanged(); }

    DESCRIBE(SwitchConditionCurrentRoomIndex, SwitchConditionFloatBase, ())
};

}
