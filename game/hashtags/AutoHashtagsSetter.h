#pragma once
#include "framework/values/Ranges.h"
#include "game/hashtags/Hashtag.h"

namespace game {

class GameEntity;

/// Gives a prop the hashtags that say how large it is.
class AutoSizeHashtagsSetter
{
public:
    struct SizeHashtagInfo
    {
        Ref<Hashtag> hashtag;
        ClampRangeFloat radiusRange{{0, 1}};

        bool IsApplicableFor(float radius) const { return radiusRange.Contains(radius); }

        DESCRIBE(SizeHashtagInfo, void, (hashtag, radiusRange))
    };

    std::vector<SizeHashtagInfo> sizeHashtagInfos;
    bool logInfo = false;

    /// What has no size keeps the hashtags it has.
    void AutoSetFor(GameEntity* gameEntity) const;
    HashtagList GetAllSizeHashtags() const;

    DESCRIBE(AutoSizeHashtagsSetter, void, (sizeHashtagInfos, logInfo))
};

/// Gives the hashtags that nobody gives by hand, as they follow from what a prop is.
class AutoHashtagsSetter : public DataAsset
{
public:
    Ref<Hashtag> hashtagForAnyPlaceable;
    AutoSizeHashtagsSetter autoSizeHashtagsSetter;
    Ref<Hashtag> hasStoryHashtag; ///< For placeable props that carry a note,
    Ref<Hashtag> noStoryHashtag;  ///< and for those that don't.

    /// Never none.
    static AutoHashtagsSetter* Instance();
    Hashtag* HashtagForAnyPlaceable() const { return hashtagForAnyPlaceable; }

    void AutoSetHashtagsFor(GameEntity* gameEntity) const;
    void AutoSetPlaceableHashtagFor(GameEntity* gameEntity) const;
    void AutoSetStoryHashtagFor(GameEntity* gameEntity) const;
    void AutoSetSizeHashtagsFor(GameEntity* gameEntity) const
    {
        autoSizeHashtagsSetter.AutoSetFor(gameEntity);
    }
    /// Without the two about stories.
    HashtagList GetAllHashtagsCanBeAutoSet() const;

    DESCRIBE(AutoHashtagsSetter, DataAsset,
        (hashtagForAnyPlaceable, autoSizeHashtagsSetter, hasStoryHashtag, noStoryHashtag))
};

}
