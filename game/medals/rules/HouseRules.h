// The rules for what stands in the house, and for the tools that it is decorated with.
#pragma once
#include "game/medals/rules/BaseMedalsUpdater.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"

namespace game {

class DecoMoveToolPlacer;
class DecoToolInteractions;
class Room;

/// Counts the props of a group that are at home.
class PropPlacedCountMedalUpdater : public BaseMedalsUpdater
{
public:
    /// Spares the count where a prop was only moved.
    class HouseChangeChecker
    {
    public:
        bool logInfo = false;

        /// Since it was last asked.
        bool CheckHasChanged();

        DESCRIBE(HouseChangeChecker, void, (logInfo))

    private:
        int activeEntitiesCount = 0, allEntitiesCount = 0;
        Ref<Room> currentRoom;
    };

    std::vector<std::string> storyNames;
    ClampRangeInt roomIndexRange{{0, 1}};
    EnumIdMerchGroupDict::Id validMerchGroupId{};
    EnumIdMerchGroupDict::Id invalidMerchGroupId{};

    bool NeedToCount() const { return HasLockedMedal() && CheckCurrentStory(storyNames); }
    // The three steps of a count.
    void Reset();
    void CountProp(GameEntity* entity, int roomIndex);
    void UpdateMedals() { MedalsSetProgressPointsKeepMax(propCounter); }

    DESCRIBE(PropPlacedCountMedalUpdater, BaseMedalsUpdater,
        (storyNames, roomIndexRange, validMerchGroupId, invalidMerchGroupId), (NeedToCount))

private:
    bool CheckMerchGroup(const MerchandiseGroup* group, Merchandise* merchandise, bool checkContains,
        const char* propertyName) const;

    int propCounter = 0;
    Ref<MerchandiseGroup> validMerchGroup, invalidMerchGroup;
};

/// Judges whether the house of a new story came ready-made.
class NewHousePresetMedalsUpdater : public BaseMedalsUpdater
{
public:
    FlagRequirement usePreset = FlagRequirement::NotRequired;

    void OnNewHouseDecoFinished();

    DESCRIBE(NewHousePresetMedalsUpdater, BaseMedalsUpdater, (usePreset))
};

/// Counts the props that are poked.
class DecoInteractionMedalsUpdater : public BaseMedalsUpdater
{
public:
    bool pointsByUniqueIds = true; ///< Two props of one merchandise count once.

    void OnInteracted(DecoToolInteractions* interactions);

    DESCRIBE(DecoInteractionMedalsUpdater, BaseMedalsUpdater, (pointsByUniqueIds))
};

/// Counts what stands on a prop that is moved.
class DecoMoveToolMedalsUpdater : public BaseMedalsUpdater
{
public:
    enum class PointsSource
    {
        StackedEntitiesCount = 0
    };

    PointsSource pointsSource = PointsSource::StackedEntitiesCount;

    void OnDecoMoveToolPlaced(const DecoMoveToolPlacer* placer);

    DESCRIBE(DecoMoveToolMedalsUpdater, BaseMedalsUpdater, (pointsSource))
};
DESCRIBE_ENUM(DecoMoveToolMedalsUpdater::PointsSource, StackedEntitiesCount)

}
