#pragma once
#include "game/Game.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

class GameEntity;
class HouseSaverDataProp;

/// Keeps where every prop stands in the save of the story, and furnishes the house from that.
class HouseSaver : public Component
{
public:
    /// A layout.
    struct HouseData
    {
        std::vector<std::shared_ptr<HouseSaverDataProp>> propDatas;

        bool IsEmpty() const { return propDatas.empty(); }
        std::string ToString() const;

        DESCRIBE(HouseData, void, (propDatas), (IsEmpty))
    };

    struct LoadParams
    {
        bool excludeNotPlaceable = false; ///< Such props are neither taken away nor made.
    };

    Ref<BoolBehaviour> initialized;
    BoundEvent<> onHouseSaved;
    bool logInfo = false;
    int propsPerFrame = 100; ///< While loading. A count rather than a time, so that a replay stays exact.

    static HouseSaver* Instance();

    /// The living layout of this scene in the current story.
    std::shared_ptr<HouseData> Data() const;
    bool HasInitialized() const;
    void HasInitialized(bool value);
    bool IsLoading() const { return isLoading; }

    /// Once for each scene: what stands in it is the default layout, and gives way to the saved one.
    void InitializeHouse();
    /// A copy of the layout becomes the saved one. None, or an empty one, means the default.
    void LoadHouseFromData(const HouseData* houseData) { LoadHouseFromData(houseData, {false}); }
    void LoadHouseFromData(const HouseData* houseData, LoadParams loadParams);
    void LoadHouseDefault();
    /// Into `Data`; writing the file is up to the caller.
    void SaveHouse();
    /// Every prop goes back to where it was saved.
    void ResetHouse();

private:
    using Record = std::shared_ptr<HouseSaverDataProp>;

    Routine Initialize();
    void CaptureDefaultLayout();
    Routine LoadHouse(LoadParams loadParams);
    void ClearHouse(LoadParams loadParams);
    bool MakeProp(const Record& record, LoadParams loadParams);
    void ShowProps();

    bool isInitializing = false;
    bool isLoading = false;
    std::string defaultHouseData; ///< As text, which play can't change.
    std::map<Ref<GameEntity>, Record, Ref<GameEntity>::Order> propDataByEntityDict;

    DESCRIBE(HouseSaver, Component, (initialized, onHouseSaved, logInfo, propsPerFrame),
        (InitializeHouse, LoadHouseDefault, SaveHouse, ResetHouse, IsLoading, Data,
            (bool() const)HasInitialized))
};

}
