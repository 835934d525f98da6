#include "game/house/layout/HousePreset.h"

#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/house/layout/HouseSaverDataProp.h"

namespace game {

void HousePreset::OnBeforeSerialize()
{
    if (presetType != PresetType::DIY || houseData.IsEmpty())
        return;
    Log::Info({}, "Clear house data (datas count = {0}) for {1} preset type.", houseData.propDatas.size(),
        presetType);
    houseData = {};
}

/// Tells a button what its preset is called, and whether there is anything in it.
class HousePresetInfoSync : public AgentInfoSyncBase<std::shared_ptr<HousePreset>>
{
public:
    LocalizedTextEvent title;
    BoolEvent isEmpty;

    void SyncInfo() override
    {
        title.Raise(actor ? actor->title : LocalizedText());
        isEmpty.Raise(actor && actor->Layout().IsEmpty());
    }

    void OnEnable() override
    {
        SyncInfo();
        languageChanges = Localization::LanguageChanged.Add([this](auto...) { SyncInfo(); });
    }

    void OnDisable() override { languageChanges.reset(); }

private:
    EventToken languageChanges;

    DESCRIBE(HousePresetInfoSync, AgentInfoSyncBase<std::shared_ptr<HousePreset>>, (title, isEmpty))
};

}
