#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

class Merchandise;

/// Places in which he wears things. What is in them belongs to the save, not to a story.
class EquipSlot : public DataAsset
{
public:
    int capacity = 1;
    LocalizedText title;
    bool logInfo = false;

    /// With the merchandise, none for an empty slot, and the index of the slot.
    Event<EquipSlot*, Merchandise*, int> Equiped, Unequiped;

    /// In the first free slot, or in place of what is in the last.
    void Equip(Merchandise* merchandise);
    void Unequip(int slotIndex);
    /// The first thing that is worn.
    void Unequip();
    void Unequip(Merchandise* merchandise) { Unequip(FindMerchandiseEqiupSlot(merchandise)); }

    /// -1 if it isn't worn.
    int FindMerchandiseEqiupSlot(const Merchandise* merchandise) const;
    bool IsEquipedWith(const Merchandise* merchandise) const
    {
        return FindMerchandiseEqiupSlot(merchandise) >= 0;
    }
    std::vector<Ref<Merchandise>> EquipedMerchandises() const;
    void CopyTo(const std::shared_ptr<SaveData>& save) const;

    DESCRIBE(EquipSlot, DataAsset, (capacity, title, logInfo),
        (Equip, (void())Unequip, (void(int))Unequip, (void(Merchandise*))Unequip, EquipedMerchandises))
};

}
