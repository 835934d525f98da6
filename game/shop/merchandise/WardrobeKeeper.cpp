#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "game/flow/TempGameData.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/EquipSlot.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryStorage.h"

namespace game {

/// Sees to it that what he wears and is called outlasts a day that is left half done, and so is never saved:
/// it adds it to the last save, together with its price.
class WardrobeKeeper : public Component
{
public:
    void Keep()
    {
        if (HybridSaveEngine::Instance().State() != SaveEngine::StateTypes::Installed)
            return;
        SaveFileStorage::Active().Amend([](const std::shared_ptr<SaveData>& saved) {
            for (const Ref<Story>& story : StoryStorage::Stories())
                if (story)
                    story->Character().CopyNameTo(saved);
            // A new game hands out its points once more.
            if (Story& story = *TempGameData::CurrentStory(); !story.IsNewGame())
                CopyHats(story, saved);
        });
    }

    void OnCreate() override
    {
        for (Merchandise* thing : GlobalMerchandisesStorage::All())
            if (thing->IsEquipment() && thing->Amount() == 0 && WasOwnedInAStory(*thing)) {
                thing->Amount(1);
                thing->PurchaseTimesSaver()->Value(1);
            }
    }

private:
    static void CopyHats(Story& payer, const std::shared_ptr<SaveData>& saved)
    {
        int price = 0;
        for (const Merchandise* thing : GlobalMerchandisesStorage::All())
            if (thing->IsEquipment()) {
                price += thing->CopyOwnershipTo(saved);
                thing->equipSlots->CopyTo(saved);
            }
        const auto purse = payer.SaverIn(saved).GetChildInt(StoryPoints::creativityKey);
        purse->Value(std::max(purse->Value() - price, 0));
    }

    /// As older saves have it.
    static bool WasOwnedInAStory(const Merchandise& thing)
    {
        return std::ranges::any_of(StoryStorage::Stories(), [&](const Ref<Story>& story) {
            return story && story->Saver().GetChildInt(thing.Name() + "_amount")->Value() > 0;
        });
    }

    DESCRIBE(WardrobeKeeper, Component, (), (Keep))
};

}
