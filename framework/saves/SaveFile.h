#pragma once
#include "framework/saves/SaveData.h"

namespace framework {

/// A player's save: a document, which may hold further ones as slots.
class SaveFile : public DataAsset
{
public:
    bool isDefault = false;

    /// The document in use: that of the active slot, or the root without one.
    std::shared_ptr<SaveData> Data() { return activeSlotKey.empty() ? rootData : Slot(activeSlotKey); }
    const std::shared_ptr<SaveData>& RootData() const { return rootData; }
    std::shared_ptr<SaveData> GetSaveDataAtSlot(std::string_view slotName) { return Slot(KeyOf(slotName)); }
    std::string_view ActiveSlotName() const
    {
        return std::string_view(activeSlotKey).substr(activeSlotKey.empty() ? 0 : KeyOf("").size());
    }
    void ActiveSlotName(std::string_view value) { activeSlotKey = value.empty() ? "" : KeyOf(value); }

private:
    static std::string KeyOf(std::string_view slotName) { return "slot-" + std::string(slotName); }
    /// Made when there is none; it is saved as a part of the root.
    std::shared_ptr<SaveData> Slot(const std::string& key);

    std::shared_ptr<SaveData> rootData = std::make_shared<SaveData>();
    std::string activeSlotKey;

    DESCRIBE(SaveFile, DataAsset, (isDefault))
};

/// All save files there are, and the one that everything is saved to.
class SaveFileStorage
{
public:
    static const std::vector<Ref<SaveFile>>& All();
    static SaveFile& Active();
    static void Active(SaveFile* value) { active = value; }

private:
    static inline std::vector<Ref<SaveFile>> all;
    static inline Ref<SaveFile> active;
};

}
