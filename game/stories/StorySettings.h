// What designers set for one story, and for all.
#pragma once
#include "game/missions/MissionFloatComparer.h"

namespace framework {
class SavableIntAsset;
}

namespace game {

class MerchandiseShopAsset;
class Story;

/// The lock, the limits, the clock and the starting numbers of one story.
class StorySettings
{
public:
    Ref<Story> lockStory; ///< Must be completed first.
    int levelNumber = 1;
    int priority = 1;
    int maxGoalPoints = 10;
    int maxTimePoints = 10;      ///< At which the story is ready to end.
    int maxClockTimePoints = 10; ///< At which its clock has run through.
    int clockStartHour = 22;
    float clockDurationHours = 5;
    int startEnergyPoints = 0;
    int startPropsAmount = 7;
    int startCreativity = 3;
    bool autoQuitAfterEnding = false;

    bool HasLock() const { return !lockDisabled && lockStory; }
    bool IsUnlocked() const;
    void ForceDisableLock() { lockDisabled = true; }
    int Priority() const { return overridePriority >= 0 ? overridePriority : priority; }
    void SetOverridePriority(int value) { overridePriority = value; }

    int LevelNumber() const { return levelNumber; }
    int MaxGoalPoints() const { return maxGoalPoints; }
    int MaxTimePoints() const { return std::max(1, maxTimePoints); }
    int MaxClockTimePoints() const { return maxClockTimePoints; }
    int ClockStartHour() const { return clockStartHour; }
    float ClockDurationHours() const { return clockDurationHours; }
    int StartEnergyPoints() const { return startEnergyPoints; }
    int StartPropsAmount() const { return startPropsAmount; }
    int StartCreativity() const { return startCreativity; }
    bool AutoQuitAfterEnding() const { return autoQuitAfterEnding; }

    DESCRIBE(StorySettings, void,
        (lockStory, levelNumber, priority, maxGoalPoints, maxTimePoints, maxClockTimePoints, clockStartHour,
            clockDurationHours, startEnergyPoints, startPropsAmount, startCreativity, autoQuitAfterEnding),
        (HasLock, IsUnlocked))

private:
    bool lockDisabled = false;
    int overridePriority = -1;
};

/// The rules that all stories share.
class StoryGlobalSettings : public DataAsset
{
public:
    int defaultMaxEnergyPoints = 2; ///< From which the penalty is counted.
    int defaultMinEnergyPoints = -2;
    Curve maxEnergyPointsByClockTimeProgress{{0, 3}, {0.3f, 2}, {0.6f, 1}};
    int freeModeMaxRecordsCount = 5; ///< Of plays after the ending.
    bool freeModeCanPlaySpecialCards = false;
    // The shares of the starting props that must be large, and middling, before the next size is sold.
    float startLargePropPurchasePercent = 0.4f;
    float startMiddlePropPurchasePercent = 0.3f;
    Ref<SavableIntAsset> roomMaxPropsCount;

    static StoryGlobalSettings* Instance();

    int MinEnergyPoints() const { return defaultMinEnergyPoints; }
    int DefaultMinEnergyPoints() const { return defaultMinEnergyPoints; }
    int DefaultMaxEnergyPoints() const { return defaultMaxEnergyPoints; }
    int GetMaxEnergyPoints(float storyClockProgress) const;
    int GetMaxEnergyPenalty(float storyClockProgress) const
    {
        return defaultMaxEnergyPoints - GetMaxEnergyPoints(storyClockProgress);
    }
    int FreeModeMaxRecordsCount() const { return freeModeMaxRecordsCount; }
    bool FreeModeCanPlaySpecialCards() const { return freeModeCanPlaySpecialCards; }
    void FreeModeCanPlaySpecialCards(bool value) { freeModeCanPlaySpecialCards = value; }
    int RoomMaxPropsCount() const;

    void ClearMerchandiseShopCategoryLocks(MerchandiseShopAsset* shop) const;
    void SetupMerchandiseShopCategoryLocks(MerchandiseShopAsset* shop, int startPropsAmount) const;

    DESCRIBE(StoryGlobalSettings, DataAsset,
        (defaultMaxEnergyPoints, defaultMinEnergyPoints, maxEnergyPointsByClockTimeProgress,
            freeModeMaxRecordsCount, freeModeCanPlaySpecialCards, startLargePropPurchasePercent,
            startMiddlePropPurchasePercent, roomMaxPropsCount),
        ((void(bool))FreeModeCanPlaySpecialCards, MinEnergyPoints))
};

/// A condition on a story's number, by which its texts branch.
class StoryNumberLocker
{
public:
    enum class NumberType
    {
        EnergyPoints = 0
    };

    bool enabled = false;
    NumberType numberType = NumberType::EnergyPoints;
    float compareValue = 0;
    SimpleNumberCompareMethod compareMethod = SimpleNumberCompareMethod::GreaterOrEqual;

    bool Enabled() const { return enabled; }
    NumberType ValueType() const { return numberType; }
    float CompareValue() const { return compareValue; }
    SimpleNumberCompareMethod CompareMethod() const { return compareMethod; }
    bool GetIsUnlockedInStory(Story* story) const;
    std::string ToString() const;

    DESCRIBE(StoryNumberLocker, void, (enabled, numberType, compareValue, compareMethod), (ValueType))
};
DESCRIBE_ENUM(StoryNumberLocker::NumberType, EnergyPoints)

}
