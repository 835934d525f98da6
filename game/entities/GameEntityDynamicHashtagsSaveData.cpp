/*
 * Keeps a list of records, in the order in which they came, from which a prop's hashtags are given
 * back after loading. A record holds the name and not the hashtag, so the game's storage is asked
 * again whenever the hashtag itself is needed. The same hashtag may be listed several times: each
 * adding appends a record and each removal takes one away, so the two must come in pairs.
 */
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/AllHashtagStorage.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

namespace {

Hashtag* HashtagOf(const GameEntityDynamicHashtagsSaveData::DynamicHashtagSaveData& record)
{
    return record.name.empty() ? nullptr : AllHashtagStorage::FindByName(record.name);
}

}

void GameEntityDynamicHashtagsSaveData::Add(const Hashtag* hashtag, std::shared_ptr<SaveData> data)
{
    if (hashtag)
        hashtagSaveDatas.push_back({hashtag->Name(), std::move(data)});
}

void GameEntityDynamicHashtagsSaveData::AddRange(const std::vector<Ref<Hashtag>>& hashtags)
{
    for (const Ref<Hashtag>& hashtag : hashtags)
        Add(hashtag);
}

void GameEntityDynamicHashtagsSaveData::AddInstances(
    const std::vector<std::shared_ptr<HashtagInstance>>& instances)
{
    for (const auto& instance : instances)
        if (instance)
            Add(instance->Hashtag(), instance->Data());
}

void GameEntityDynamicHashtagsSaveData::Remove(const Hashtag* hashtag)
{
    if (!hashtag)
        return;
    const auto last = std::ranges::find(
        hashtagSaveDatas.rbegin(), hashtagSaveDatas.rend(), hashtag->Name(), &DynamicHashtagSaveData::name);
    // A reverse iterator's base lies one behind its element, so it takes a step on first. In A, B,
    // A the search stops at index 2, and the base of the next one is 2 again, which erases the
    // last A.
    if (last != hashtagSaveDatas.rend())
        hashtagSaveDatas.erase(std::next(last).base());
}

void GameEntityDynamicHashtagsSaveData::RemoveRange(const std::vector<Ref<Hashtag>>& hashtags)
{
    for (const Ref<Hashtag>& hashtag : hashtags)
        Remove(hashtag);
}

void GameEntityDynamicHashtagsSaveData::RemoveInstances(
    const std::vector<std::shared_ptr<HashtagInstance>>& instances)
{
    for (const auto& instance : instances)
        if (instance)
            Remove(instance->Hashtag());
}

void GameEntityDynamicHashtagsSaveData::RemoveCategoryOfHashtag(Hashtag* hashtag)
{
    if (!hashtag)
        return;
    // The category can only be asked of the hashtag itself, so records whose name is not found
    // stay.
    std::erase_if(hashtagSaveDatas, [&](const DynamicHashtagSaveData& record) {
        Hashtag* saved = HashtagOf(record);
        return saved && saved->IsSameAs(hashtag, HashtagCompareMethod::Category);
    });
}

bool GameEntityDynamicHashtagsSaveData::Contains(const Hashtag* hashtag) const
{
    return hashtag &&
        std::ranges::find(hashtagSaveDatas, hashtag->Name(), &DynamicHashtagSaveData::name) !=
        hashtagSaveDatas.end();
}

void GameEntityDynamicHashtagsSaveData::DoTo(GameEntity* entity)
{
    if (!entity)
        return;
    std::vector<Ref<Hashtag>> hashtags;
    std::vector<std::shared_ptr<SaveData>> datas;
    // Taken by reference, as an empty document is dropped from the record itself and not just from
    // what is handed over.
    for (DynamicHashtagSaveData& record : hashtagSaveDatas) {
        Hashtag* hashtag = HashtagOf(record);
        if (!hashtag)
            continue;
        // A document knows whether it is empty only as it was last written, and this one may never have been.
        if (record.data && SaveData(record.data->Json()).IsEmpty())
            record.data = nullptr;
        // Both lists grow together and only for hashtags that were found, so that equal indices
        // belong together.
        hashtags.push_back(hashtag);
        datas.push_back(record.data);
    }
    entity->HashtagContainer()->AddHashtags(hashtags, datas);
}

}
