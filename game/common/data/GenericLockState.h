#pragma once
#include "framework/saves/Savable.h"
#include "game/Game.h"

namespace game {

/// Whether something that the player can unlock is locked, open, or open and not yet seen. Its owner says
/// whether it is open; the mark of what is new is saved.
class GenericLockState
{
public:
    enum class StateType
    {
        NoLock = -2,
        Unlocked = -1,
        NewlyUnlocked = 0,
        Locked = 1
    };

    GenericLockState() = default;
    GenericLockState(bool hasLock, std::string newlyKey, SaveLocation location)
        : GenericLockState(hasLock, std::make_shared<SavableBool>(std::move(newlyKey), true, location))
    {}
    GenericLockState(bool hasLock, std::string newlyKey, std::shared_ptr<SaveData> data)
        : GenericLockState(hasLock, std::make_shared<SavableBool>(std::move(newlyKey), true, std::move(data)))
    {}
    /// The mark's default must be true.
    GenericLockState(bool hasLock, std::shared_ptr<SavableBool> newlySaver)
        : hasLock(hasLock), newlySaver(std::move(newlySaver))
    {}

    bool HasLock() const { return hasLock; }
    void HasLock(bool value) { hasLock = value; }
    bool IsUnlocked() const { return !hasLock || isUnlocked; }
    void IsUnlocked(bool value) { isUnlocked = value; }
    bool IsNewly() const { return hasLock && isUnlocked && newlySaver && newlySaver->Value(); }
    void IsNewly(bool value)
    {
        if (newlySaver)
            newlySaver->Value(value);
    }
    StateType Current() const
    {
        using enum StateType;
        return !hasLock ? NoLock : !isUnlocked ? Locked : IsNewly() ? NewlyUnlocked : Unlocked;
    }
    void SetNewlySaver(std::shared_ptr<SavableBool> value) { newlySaver = std::move(value); }

private:
    bool hasLock = true;
    bool isUnlocked = false;
    std::shared_ptr<SavableBool> newlySaver;
};
DESCRIBE_ENUM(GenericLockState::StateType, NoLock, Unlocked, NewlyUnlocked, Locked)

}
