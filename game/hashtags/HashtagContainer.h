#pragma once
#include "game/hashtags/Hashtag.h"

namespace framework {
class SavablesRoot;
}

namespace game {

/// One occurrence of a hashtag on a prop, with what is saved about this very one.
class HashtagInstance
{
public:
    explicit HashtagInstance(Ref<class Hashtag> hashtag, std::shared_ptr<SaveData> data = {})
        : hashtag(hashtag), data(std::move(data))
    {}

    class Hashtag* Hashtag() const { return hashtag; }
    void Hashtag(class Hashtag* value) { hashtag = value; }
    /// Shared with the prop's saved list, so what is written here is saved. May be none.
    const std::shared_ptr<SaveData>& Data() const { return data; }
    void Data(std::shared_ptr<SaveData> value);
    SavablesRoot& Saver();
    std::string ToString() const;

private:
    Ref<class Hashtag> hashtag;
    std::shared_ptr<SaveData> data;
    std::shared_ptr<SavablesRoot> saver;
};

using HashtagInstanceList = std::vector<std::shared_ptr<HashtagInstance>>;

/// The hashtags of a prop, in the order in which it got them. One may occur several times, and then does
/// more. Removing takes the last occurrence, and a change of many is announced once.
class HashtagContainer : public Component
{
public:
    using Amounts = std::vector<std::pair<Ref<Hashtag>, int>>;

    HashtagList defaultHashtags; ///< What it begins with.
    /// Handlers may change the hashtags again.
    Event<HashtagContainer*> HashtagsChanged;

    // The next three are its own lists: don't walk them across a change.
    const HashtagInstanceList& HashtagInstances() const { return Instances(); }
    const HashtagList& Hashtags() const;
    const Amounts& TagAmountDict() const;
    int GetTagAmount(const Hashtag* hashtag) const;
    /// Each once, the most frequent first.
    HashtagList GetUniqueHashtags() const;

    bool Contains(const Hashtag* hashtag, HashtagCompareMethod compareMethod) const
    {
        return HashtagsContains(Hashtags(), hashtag, compareMethod);
    }
    bool ContainsAnyHashtagIn(const HashtagList& targetHashtags, HashtagCompareMethod compareMethod) const
    {
        return HashtagsContainsAnyHashtagIn(Hashtags(), targetHashtags, compareMethod);
    }
    bool ContainsEveryHashtagIn(const HashtagList& targetHashtags, HashtagCompareMethod compareMethod) const
    {
        return HashtagsContainsEveryHashtagIn(Hashtags(), targetHashtags, compareMethod);
    }
    static bool HashtagsContains(
        const HashtagList& hashtags, const Hashtag* targetHashtag, HashtagCompareMethod compareMethod);
    static bool HashtagsContainsAnyHashtagIn(
        const HashtagList& hashtags, const HashtagList& targetHashtags, HashtagCompareMethod compareMethod);
    /// Gaps among the targets are left out.
    static bool HashtagsContainsEveryHashtagIn(
        const HashtagList& hashtags, const HashtagList& targetHashtags, HashtagCompareMethod compareMethod);

    // Without `autoSetDirty` a change isn't seen before `SetDirty`.
    void AddHashtag(Hashtag* hashtagToAdd) { AddHashtag(hashtagToAdd, nullptr); }
    void AddHashtag(Hashtag* hashtagToAdd, std::shared_ptr<SaveData> data, bool autoSetDirty = true);
    void AddHashtagInstance(std::shared_ptr<HashtagInstance> hashtagInstance, bool autoSetDirty = true);
    /// Announces also an empty list, unlike the other changes of many.
    void AddHashtags(HashtagList hashtagsToAdd);
    void AddHashtags(HashtagList hashtagsToAdd, const std::vector<std::shared_ptr<SaveData>>& hashtagDatas);
    void AddHashtagInstances(HashtagInstanceList instances);

    void RemoveHashtag(Hashtag* hashtagToRemove) { RemoveHashtag(hashtagToRemove, true); }
    void RemoveHashtag(Hashtag* hashtagToRemove, bool autoSetDirty);
    void RemoveHashtags(HashtagList hashtagsToRemove);
    /// For one that isn't here, the last occurrence of its hashtag goes.
    void RemoveHashtagInstance(std::shared_ptr<HashtagInstance> hashtagInstance, bool autoSetDirty = true);
    void RemoveHashtagInstances(HashtagInstanceList instances);
    void RemoveHashtagsByCategory(Hashtag* categoryHashtag);

    void SetSelfTagAmount(Hashtag* hashtag, int amount);
    /// Announces a change.
    void SetDirty();
    void LogInfo() const;

private:
    HashtagInstanceList& Instances() const;

    mutable std::optional<HashtagInstanceList> hashtagInstances;
    mutable HashtagList hashtags;
    mutable Amounts tagAmountDict;
    mutable bool hashtagsDirty = true;
    mutable bool tagAmountDirty = true;

    DESCRIBE(HashtagContainer, Component, (defaultHashtags),
        ((void(Hashtag*))AddHashtag, (void(Hashtag*))RemoveHashtag, RemoveHashtagsByCategory, SetDirty,
            LogInfo))
};

}
