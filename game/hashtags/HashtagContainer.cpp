/*
 * Keeps a prop's hashtags as a list of instances and derives two caches from it: the plain list of
 * hashtags and the amount of each. Adding and removing change only the instances; `SetDirty` then
 * marks both caches stale and raises `HashtagsChanged`, and the next reader rebuilds them. Bulk
 * changes work through the single ones with `autoSetDirty` off and call `SetDirty` once at the
 * end. The instance list itself is made from `defaultHashtags` when first needed.
 */
#include "game/hashtags/HashtagContainer.h"
#include "engine/maths/Sort.h"
#include "framework/saves/SavablesRoot.h"

namespace game {

void HashtagInstance::Data(std::shared_ptr<SaveData> value)
{
    data = std::move(value);
    // An existing saver was made with the old data, so it has to be moved to the new one as well.
    if (saver)
        saver->Data(data);
}

SavablesRoot& HashtagInstance::Saver()
{
    if (!saver)
        saver = std::make_shared<SavablesRoot>("", data);
    return *saver;
}

std::string HashtagInstance::ToString() const
{
    return "Instance-(" + (hashtag ? hashtag->Name() : "None") + (data ? " data =" + data->ToString() : "") +
        ")";
}

HashtagInstanceList& HashtagContainer::Instances() const
{
    // From here on `defaultHashtags` has no more influence. An empty entry becomes an instance
    // without a hashtag, which `Hashtags` leaves out.
    if (!hashtagInstances) {
        hashtagInstances.emplace();
        for (const Ref<Hashtag>& hashtag : defaultHashtags)
            hashtagInstances->push_back(std::make_shared<HashtagInstance>(hashtag));
    }
    return *hashtagInstances;
}

const HashtagList& HashtagContainer::Hashtags() const
{
    if (std::exchange(hashtagsDirty, false)) {
        hashtags.clear();
        for (const auto& instance : Instances())
            if (Hashtag* hashtag = instance->Hashtag())
                hashtags.push_back(hashtag);
    }
    return hashtags;
}

const HashtagContainer::Amounts& HashtagContainer::TagAmountDict() const
{
    // Entries stand in the order of first occurrence: A, B, A gives A 2, B 1.
    if (std::exchange(tagAmountDirty, false)) {
        tagAmountDict.clear();
        for (const Ref<Hashtag>& hashtag : Hashtags()) {
            const auto counted = std::ranges::find_if(
                tagAmountDict, [&](const auto& entry) { return Same(entry.first, hashtag); });
            if (counted == tagAmountDict.end())
                tagAmountDict.emplace_back(hashtag, 1);
            else
                ++counted->second;
        }
    }
    return tagAmountDict;
}

int HashtagContainer::GetTagAmount(const Hashtag* hashtag) const
{
    for (const auto& [counted, amount] : TagAmountDict())
        if (hashtag && counted.Get() == hashtag)
            return amount;
    return 0;
}

HashtagList HashtagContainer::GetUniqueHashtags() const
{
    // Sorts a copy, as the cached amounts must keep their order. Ties stay in the order of first
    // occurrence: A, B, B, C gives B, A, C.
    Amounts amounts = TagAmountDict();
    StableSort(amounts, [](const auto& a, const auto& b) { return a.second > b.second; });
    HashtagList unique;
    for (const auto& entry : amounts)
        unique.push_back(entry.first);
    return unique;
}

bool HashtagContainer::HashtagsContains(
    const HashtagList& hashtags, const Hashtag* targetHashtag, HashtagCompareMethod compareMethod)
{
    return targetHashtag && std::ranges::any_of(hashtags, [&](const Hashtag* carried) {
        return carried && carried->IsSameAs(targetHashtag, compareMethod);
    });
}

bool HashtagContainer::HashtagsContainsAnyHashtagIn(
    const HashtagList& hashtags, const HashtagList& targetHashtags, HashtagCompareMethod compareMethod)
{
    return std::ranges::any_of(targetHashtags,
        [&](const Hashtag* target) { return HashtagsContains(hashtags, target, compareMethod); });
}

bool HashtagContainer::HashtagsContainsEveryHashtagIn(
    const HashtagList& hashtags, const HashtagList& targetHashtags, HashtagCompareMethod compareMethod)
{
    // True for an empty list of targets, where `HashtagsContainsAnyHashtagIn` gives false.
    return std::ranges::all_of(targetHashtags,
        [&](const Hashtag* target) { return !target || HashtagsContains(hashtags, target, compareMethod); });
}

void HashtagContainer::AddHashtag(Hashtag* hashtagToAdd, std::shared_ptr<SaveData> data, bool autoSetDirty)
{
    AddHashtagInstance(std::make_shared<HashtagInstance>(hashtagToAdd, std::move(data)), autoSetDirty);
}

void HashtagContainer::AddHashtagInstance(std::shared_ptr<HashtagInstance> hashtagInstance, bool autoSetDirty)
{
    if (!hashtagInstance || !hashtagInstance->Hashtag())
        return;
    Instances().push_back(std::move(hashtagInstance));
    if (autoSetDirty)
        SetDirty();
}

void HashtagContainer::AddHashtags(HashtagList hashtagsToAdd)
{
    for (Hashtag* hashtag : hashtagsToAdd)
        AddHashtag(hashtag, nullptr, false);
    SetDirty();
}

void HashtagContainer::AddHashtags(
    HashtagList hashtagsToAdd, const std::vector<std::shared_ptr<SaveData>>& hashtagDatas)
{
    for (size_t i = 0; i < hashtagsToAdd.size(); ++i)
        AddHashtag(hashtagsToAdd[i], i < hashtagDatas.size() ? hashtagDatas[i] : nullptr, false);
    if (!hashtagsToAdd.empty())
        SetDirty();
}

void HashtagContainer::AddHashtagInstances(HashtagInstanceList instances)
{
    for (const auto& instance : instances)
        AddHashtagInstance(instance, false);
    if (!instances.empty())
        SetDirty();
}

void HashtagContainer::RemoveHashtag(Hashtag* hashtagToRemove, bool autoSetDirty)
{
    HashtagInstanceList& instances = Instances();
    const auto last = std::find_if(instances.rbegin(), instances.rend(),
        [&](const auto& instance) { return instance->Hashtag() == hashtagToRemove; });
    // Without a hashtag nothing goes, even if some instance has none.
    if (hashtagToRemove && last != instances.rend())
        RemoveHashtagInstance(*last, autoSetDirty);
}

void HashtagContainer::RemoveHashtags(HashtagList hashtagsToRemove)
{
    for (Hashtag* hashtag : hashtagsToRemove)
        RemoveHashtag(hashtag, false);
    if (!hashtagsToRemove.empty())
        SetDirty();
}

void HashtagContainer::RemoveHashtagInstance(
    std::shared_ptr<HashtagInstance> hashtagInstance, bool autoSetDirty)
{
    if (!hashtagInstance)
        return;
    HashtagInstanceList& instances = Instances();
    const auto last = std::find(instances.rbegin(), instances.rend(), hashtagInstance);
    // `RemoveHashtag` comes back here only with an instance taken from the list, so this goes
    // round at most once.
    if (last == instances.rend())
        return RemoveHashtag(hashtagInstance->Hashtag(), autoSetDirty);
    // A reverse iterator's base is one past its element, so for the element at 2 it is 3; stepping
    // on first gives 2.
    instances.erase(std::next(last).base());
    if (autoSetDirty)
        SetDirty();
}

void HashtagContainer::RemoveHashtagInstances(HashtagInstanceList instances)
{
    // The list is a copy, so a caller may pass `HashtagInstances()` itself: erasing doesn't
    // disturb this walk.
    for (const auto& instance : instances)
        RemoveHashtagInstance(instance, false);
    if (!instances.empty())
        SetDirty();
}

void HashtagContainer::RemoveHashtagsByCategory(Hashtag* categoryHashtag)
{
    // Collected first, since erasing during the walk would invalidate its iterators.
    HashtagInstanceList ofCategory;
    for (const auto& instance : Instances())
        if (instance->Hashtag() &&
            instance->Hashtag()->IsSameAs(categoryHashtag, HashtagCompareMethod::Category))
            ofCategory.push_back(instance);
    RemoveHashtagInstances(std::move(ofCategory));
}

void HashtagContainer::SetSelfTagAmount(Hashtag* hashtag, int amount)
{
    // The amount comes from the cache, so changes not yet announced by `SetDirty` aren't counted.
    // From 3 to 1 the first loop runs for 1 and 2 and takes the last two; from 1 to 3 the second
    // adds two. Amounts below 0 count as 0.
    const int current = GetTagAmount(hashtag), target = std::max(amount, 0);
    if (!hashtag || target == current)
        return;
    for (int i = target; i < current; ++i)
        RemoveHashtag(hashtag, false);
    for (int i = current; i < target; ++i)
        AddHashtag(hashtag, nullptr, false);
    SetDirty();
}

void HashtagContainer::SetDirty()
{
    // Both flags are set before the event, so handlers read the new state.
    hashtagsDirty = tagAmountDirty = true;
    HashtagsChanged.Raise(this);
}

void HashtagContainer::LogInfo() const
{
    std::string lines;
    for (const auto& instance : Instances())
        lines += (lines.empty() ? "" : "\n") + instance->ToString();
    Log::Info(this, "{0} tags.\n{1}", Hashtags().size(), lines);
}

}
