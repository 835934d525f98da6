#pragma once
#include "game/hashtags/Hashtag.h"
#include "game/missions/actions/GameEntityAction.h"

namespace game {

class GameEntityActionHashtagDescriptionAsset;
class Hashtag;

/// Gives a prop a hashtag for good, or takes one from it.
class GameEntityActionHashtag : public GameEntityAction
{
public:
    enum class HashtagActionType
    {
        Add = 0,
        Remove = 1
    };

    HashtagActionType hashtagActionType = HashtagActionType::Add;
    Ref<Hashtag> hashtag;
    int amount = 1;
    LocalizedText amountTextFormat; ///< For amounts above 1.
    Ref<GameEntityActionHashtagDescriptionAsset> descriptionAsset;

    using GameEntityAction::DoTo;
    Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

protected:
    std::string GetDescriptionFormat(const Records& records) const override;
    std::vector<std::string> GetDescriptionBonusTextParams(const Records& records) const override;

    DESCRIBE(GameEntityActionHashtag, GameEntityAction,
        (hashtagActionType, hashtag, amount, amountTextFormat, descriptionAsset))
};
DESCRIBE_ENUM(GameEntityActionHashtag::HashtagActionType, Add, Remove)

/// The words for a hashtag action, by the hashtag: {0} is the prop, {1} the hashtag and {2} the amount.
class GameEntityActionHashtagDescriptionAsset : public DataAsset, public ILocalizedTextsSource
{
public:
    struct DescriptionFormat
    {
        LocalizedText defaultFormat{"{0}"};
        /// For a prop that had the hashtag before it was added, or still has it after it was removed.
        LocalizedText sameHashtagNoneZeroFormat{"{0}"};
        bool replacePlayerHeadWithCharacterName = false;
        Ref<ColorPaletteColor> textTintColor; ///< Its code takes the place of [tint].

        DESCRIBE(DescriptionFormat, void,
            (defaultFormat, sameHashtagNoneZeroFormat, replacePlayerHeadWithCharacterName, textTintColor))
    };
    struct DescriptionFormatByHashtag
    {
        Ref<Hashtag> hashtag;
        HashtagCompareMethod hashtagCompareMethod{};
        DescriptionFormat descriptionFormat;

        DESCRIBE(DescriptionFormatByHashtag, void, (hashtag, hashtagCompareMethod, descriptionFormat))
    };

    std::vector<DescriptionFormatByHashtag> descriptionFormatByHashtags;
    DescriptionFormat defaultDescriptionFormat;

    /// To be read after the action was done.
    std::string GetDescriptionFormat(
        const GameEntityActionHashtag& action, const GameEntityAction::Records& records) const;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

private:
    const DescriptionFormat& FormatFor(Hashtag* hashtag) const;

    DESCRIBE(GameEntityActionHashtagDescriptionAsset, DataAsset,
        (descriptionFormatByHashtags, defaultDescriptionFormat))
};

}
