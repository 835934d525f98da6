/*
 * Empties the layout that a DIY preset carries when it is serialised, and passes a preset's title
 * and emptiness on to the events of a button.
 */
#include "game/house/layout/HousePreset.h"

#include "framework/languages/TranslatedInfoSync.h"
#include "framework/wiring/Events.h"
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
class HousePresetInfoSync : public TranslatedInfoSync<std::shared_ptr<HousePreset>>
{
public:
    LocalizedTextEvent title;
    BoolEvent isEmpty;

    void SyncInfo() override
    {
        title.Raise(actor ? actor->title : LocalizedText());
        // Without an actor this raises false, so a missing preset doesn't count as an empty one.
        isEmpty.Raise(actor && actor->Layout().IsEmpty());
    }

    DESCRIBE(HousePresetInfoSync, TranslatedInfoSync, (title, isEmpty))
};

}
