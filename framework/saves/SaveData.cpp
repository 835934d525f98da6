#include "framework/saves/SaveData.h"

namespace framework {

std::shared_ptr<void> SaveData::GetJsonObject(std::string_view key, const TypeInfo& type)
{
    if (auto found = objects.find(key); found != objects.end() && found->second.type->Is(type))
        return found->second.record;
    const std::string* text = jsonStrings.Find(key);
    if (!text || text->empty())
        return nullptr;
    std::shared_ptr<void> record = type.createShared();
    FromJson(*text, type, record.get());
    objects.insert_or_assign(std::string(key), Living{&type, record});
    return record;
}

void SaveData::DeleteJsonObject(std::string_view key)
{
    if (auto found = objects.find(key); found != objects.end())
        objects.erase(found);
    jsonStrings.Remove(key);
}

void SaveData::Json(std::string_view text)
{
    FromJson(text, *this);
    objects.clear();
}

void SaveData::Clear()
{
    ints.Clear();
    floats.Clear();
    strings.Clear();
    jsonStrings.Clear();
    objects.clear();
}

bool SaveData::IsEmpty()
{
    OnBeforeSerialize();
    return ints.IsEmpty() && floats.IsEmpty() && strings.IsEmpty() && jsonStrings.IsEmpty();
}

void SaveData::OnBeforeSerialize()
{
    for (const auto& [key, living] : objects)
        if (living.record)
            jsonStrings.Set(key, ToJson(*living.type, living.record.get()));
}

void SaveData::OnAfterDeserialize()
{
    for (const auto& [key, living] : objects)
        if (const std::string* text = jsonStrings.Find(key); text && living.record)
            FromJson(*text, *living.type, living.record.get());
}

}
