#include "framework/saves/SaveFile.h"

namespace framework {

std::shared_ptr<SaveData> SaveFile::Slot(const std::string& key)
{
    std::shared_ptr<SaveData> slot = rootData->GetJsonObject<SaveData>(key);
    if (!slot)
        rootData->SetJsonObject(key, slot = std::make_shared<SaveData>());
    return slot;
}

const std::vector<Ref<SaveFile>>& SaveFileStorage::All()
{
    if (all.empty() || !all.front())
        all = Resources::LoadAll<SaveFile>("Save/Files");
    if (all.empty())
        all.push_back(Create<SaveFile>("default", [](SaveFile& file) { file.isDefault = true; }));
    return all;
}

SaveFile& SaveFileStorage::Active()
{
    if (!active) {
        const auto& files = All();
        const auto found =
            std::find_if(files.begin(), files.end(), [](const auto& file) { return file->isDefault; });
        active = found != files.end() ? *found : files.front();
    }
    return *active;
}

}
