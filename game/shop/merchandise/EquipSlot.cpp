/*
 * Keeps what is worn as merchandise names in the save, one string per place, and reads them anew
 * for each question, so no list of worn things is held in memory. Putting on and taking off change
 * the string first and raise their event after, so a listener that asks again finds the new state.
 * The spawner and the switch conditions hold event tokens while they are enabled, and look again
 * when an event comes.
 */
#include "game/shop/merchandise/EquipSlot.h"

#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/saves/Savable.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/SwitchConditionMerchandiseEquiped.h"

namespace game {

/// Holds the name of what is worn there.
template<class Place = SaveLocation>
static SavableString SlotOf(const EquipSlot& slots, int index, Place place = SaveLocation::SaveData)
{
    // The key is made of the name and the index, such as Hats_0 and Hats_1, so under another name
    // it finds other saved places.
    return SavableString(Strings::Format("{0}_{1}", slots.Name(), index), "", std::move(place));
}

void EquipSlot::Equip(Merchandise* merchandise)
{
    if (!merchandise)
        return;
    int index = 0;
    // The last place is never tested: with a capacity of 3 and places 0 and 1 taken, the loop
    // stops at 2 whether or not something is there, and that is replaced.
    while (index < capacity - 1 && !SlotOf(*this, index).Value().empty())
        ++index;
    // Listeners hear of the removal before the new name is written. A free place raises Unequiped
    // too, as Unequip doesn't ask whether it was filled.
    Unequip(index);
    SlotOf(*this, index).Value(merchandise->Name());
    Equiped.Raise(this, merchandise, index);
    if (logInfo)
        Log::Info(this, "{0} equiped in {1}_[{2}]", merchandise->Name(), Name(), index);
}

void EquipSlot::Unequip(int slotIndex)
{
    // Also catches the -1 that FindMerchandiseEqiupSlot gives for something that isn't worn.
    if (slotIndex < 0 || slotIndex >= capacity)
        return;
    // Read before the entry is deleted, as the event and the log still need the name.
    const std::string worn = SlotOf(*this, slotIndex).Value();
    SlotOf(*this, slotIndex).Delete();
    Unequiped.Raise(this, GlobalMerchandisesStorage::FindMerchandiseByName(worn), slotIndex);
    if (logInfo)
        Log::Info(this, "{0} unequiped from {1}_[{2}]", worn, Name(), slotIndex);
}

void EquipSlot::Unequip()
{
    for (int index = 0; index < capacity; ++index)
        if (!SlotOf(*this, index).Value().empty())
            return Unequip(index);
}

int EquipSlot::FindMerchandiseEqiupSlot(const Merchandise* merchandise) const
{
    for (int index = 0; merchandise && index < capacity; ++index)
        if (SlotOf(*this, index).Value() == merchandise->Name())
            return index;
    return -1;
}

std::vector<Ref<Merchandise>> EquipSlot::EquipedMerchandises() const
{
    std::vector<Ref<Merchandise>> worn;
    for (int index = 0; index < capacity; ++index) {
        const std::string name = SlotOf(*this, index).Value();
        // Names without a merchandise are left out, so the result can be shorter than the number
        // of filled places, and a position in it is not a slot index.
        if (Merchandise* merchandise = GlobalMerchandisesStorage::FindMerchandiseByName(name))
            worn.push_back(merchandise);
        else if (!name.empty())
            Log::Warning(this, "{0}_[{1}] = {2}, but cannot find global Merchandise with this name!", Name(),
                index, name);
    }
    return worn;
}

void EquipSlot::CopyTo(const std::shared_ptr<SaveData>& save) const
{
    // Empty places are written as well, so that they clear whatever the other save had at the same
    // index.
    for (int index = 0; index < capacity; ++index)
        SlotOf(*this, index, save).Value(SlotOf(*this, index).Value());
}

/// Has it called whenever something is put on or taken off, as long as the tokens last.
static std::array<EventToken, 2> Watch(EquipSlot* slots, const std::function<void()>& onChange)
{
    if (!slots)
        return {};
    // Copies the function, since the reference may be gone by the time an event is raised.
    const auto call = [onChange](EquipSlot*, Merchandise*, int) { onChange(); };
    return {slots->Equiped.Add(call), slots->Unequiped.Add(call)};
}

/// Toolbox: Shows what is worn, from the first change on.
class EquipSlotTemplateSpawner : public Component
{
public:
    using Requires = Classes<TemplateSpawner>;

    Ref<EquipSlot> equipSlot;

    void OnEnable() override
    {
        changes = Watch(equipSlot, [this] { Respawn(); });
    }
    void OnDisable() override { changes = {}; }

private:
    void Respawn()
    {
        TemplateSpawner* spawner = Get<TemplateSpawner>();
        // Everything below the spawner's base goes with each change, so nothing else can live
        // there for long.
        for (SceneObject* shown : spawner->InstanceBaseParent()->object->Children())
            Destroy(shown);
        for (Merchandise* merchandise : equipSlot->EquipedMerchandises())
            merchandise->InstantiateTemplate(spawner);
    }

    std::array<EventToken, 2> changes;

    DESCRIBE(EquipSlotTemplateSpawner, Component, (equipSlot))
};

/// Toolbox: Compares how many things are worn.
class SwitchConditionEquipedAmount : public SwitchConditionFloatBase
{
public:
    Ref<EquipSlot> equipSlots;

    void OnEnable() override
    {
        OnConditionChanged();
        changes = Watch(equipSlots, [this] { OnConditionChanged(); });
    }

    void OnDisable() override { changes = {}; }

private:
    float Value() const override
    {
        return equipSlots ? static_cast<float>(equipSlots->EquipedMerchandises().size()) : 0;
    }

    std::string ValueName() const override
    {
        return Strings::Format("{0}装备的物品数量", equipSlots ? equipSlots->title.ToString() : "");
    }

    std::array<EventToken, 2> changes;

    DESCRIBE(SwitchConditionEquipedAmount, SwitchConditionFloatBase, (equipSlots))
};

bool SwitchConditionMerchandiseEquiped::HasMetCondition() const
{
    return merchandise && merchandise->IsEquipedInSlot();
}

std::string SwitchConditionMerchandiseEquiped::ConditionDescription() const
{
    if (!merchandise)
        return "未指定merchandise，永远为false!";
    return Strings::Format(
        merchandise->IsEquipment() ? "{0}({1})装备在身" : "{0}({1})不是装备（equipSlots为空），永远为false!",
        merchandise->Name(), merchandise->Title());
}

void SwitchConditionMerchandiseEquiped::OnEnable()
{
    OnConditionChanged();
    if (!merchandise)
        return;
    changes = Watch(merchandise->equipSlots, [this] { OnConditionChanged(); });
    // Worn also means owned: when the amount falls to 0, IsEquipedInSlot turns false though the
    // slots haven't changed, and their events would miss that.
    amountChanges = merchandise->Changed.Add([this](Merchandise*) { OnConditionChanged(); });
}

void SwitchConditionMerchandiseEquiped::OnDisable()
{
    changes = {};
    amountChanges.reset();
}

}
