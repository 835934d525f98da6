#pragma once
#include "game/hashtags/Hashtag.h"

namespace game {

/// Base of the hashtags that have settings. All of one class are one category, and share one function.
class ComplexHashtag : public Hashtag
{
public:
    std::string Title() const override;
    std::string CategoryTitle() const override;
    bool IsSameAs(const Hashtag* other, HashtagCompareMethod compareMethod) const override;

    DESCRIBE(ComplexHashtag, Hashtag, ())
};

/// What the categories of hashtags are called.
class ComplexHashtagInfoStorage : public DataAsset
{
public:
    struct HashtagComplexInfo
    {
        Ref<ComplexHashtag> defaultHashtagComplex; ///< Stands for its class.
        LocalizedText categoryTitle;

        DESCRIBE(HashtagComplexInfo, void, (defaultHashtagComplex, categoryTitle))
    };

    std::vector<HashtagComplexInfo> infos; ///< Of two for one class the later counts.

    static ComplexHashtagInfoStorage* Instance();
    /// Made at the first question.
    const std::map<const TypeInfo*, HashtagComplexInfo>& InfoByTypeDict() const;
    /// The name of the class where nothing is said about it.
    std::string GetCategoryTitle(const ComplexHashtag* hashtagComplex) const;

private:
    mutable std::optional<std::map<const TypeInfo*, HashtagComplexInfo>> infoByTypeDict;

    DESCRIBE(ComplexHashtagInfoStorage, DataAsset, (infos))
};

}
