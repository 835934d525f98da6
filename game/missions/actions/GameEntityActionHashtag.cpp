/*
 * Puts a number of occurrences of one hashtag on a prop or takes them off, then words what was
 * done. DoTo changes the live container and the saved hashtags together, and afterwards lets the
 * prop's hashtag functions set themselves up. The description asset picks a format by hashtag and
 * reads the prop's amount as it stands after DoTo, so the text has to be asked for once the action
 * is done.
 */
#include "game/missions/actions/GameEntityActionHashtag.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/missions/Wording.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"

namespace game {

GameEntityAction::Result GameEntityActionHashtag::DoTo(GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!gameEntity || !hashtag)
        return {};
    std::shared_ptr<SaveData> data;
    if (auto* interested = hashtag->As<IHashtagSetupByEntities>())
        interested->SetupByEntities(optionEntities, data);
    // All occurrences share the one data object set up above. An amount of 0 or less leaves the
    // list empty, and the action still reports success.
    HashtagInstanceList occurrences;
    for (int i = 0; i < amount; ++i)
        occurrences.push_back(std::make_shared<HashtagInstance>(hashtag, data));

    if (hashtagActionType == HashtagActionType::Add) {
        // Both places get the same instances, so a change to one branch has to keep container and
        // save data in step.
        gameEntity->HashtagContainer()->AddHashtagInstances(occurrences);
        gameEntity->DynamicHashtagsSaveData().AddInstances(occurrences);
    } else {
        gameEntity->HashtagContainer()->RemoveHashtagInstances(occurrences);
        gameEntity->DynamicHashtagsSaveData().RemoveInstances(occurrences);
    }
    // Loops over a copy, so that a setup which alters the prop's own list can't upset the loop.
    // This also runs after a removal.
    for (HashtagFunction* function : std::vector(gameEntity->HashtagFunctions()))
        if (auto* interested = dynamic_cast<IHashtagFunctionSetupByEntities*>(function);
            interested && function->ApplicableFor(hashtag))
            interested->SetupByEntities(optionEntities);
    if (logInfo)
        Log::Info(this, "{0} {1} hashtag {2} to {3}", *this, hashtagActionType, hashtag, gameEntity);
    return {true, {}, {}};
}

std::string GameEntityActionHashtag::GetDescriptionFormat(const Records& records) const
{
    return descriptionAsset ? descriptionAsset->GetDescriptionFormat(*this, records) : "";
}

std::vector<std::string> GameEntityActionHashtag::GetDescriptionBonusTextParams(const Records&) const
{
    // These fill {1} and {2}; an amount of 1 leaves {2} empty.
    return {hashtag ? hashtag->Title() : "___", amount > 1 ? Filled(amountTextFormat, amount) : ""};
}

std::vector<LocalizedText> GameEntityActionHashtag::GetAllLocalizedTexts() const
{
    std::vector texts{amountTextFormat};
    if (descriptionAsset)
        std::ranges::move(descriptionAsset->GetAllLocalizedTexts(), std::back_inserter(texts));
    return texts;
}

const GameEntityActionHashtagDescriptionAsset::DescriptionFormat&
GameEntityActionHashtagDescriptionAsset::FormatFor(Hashtag* hashtag) const
{
    // The first match wins, so a narrow entry has to stand before a broader one.
    for (const DescriptionFormatByHashtag& entry : descriptionFormatByHashtags)
        if (entry.hashtag && entry.hashtag->IsSameAs(hashtag, entry.hashtagCompareMethod))
            return entry.descriptionFormat;
    return defaultDescriptionFormat;
}

std::string GameEntityActionHashtagDescriptionAsset::GetDescriptionFormat(
    const GameEntityActionHashtag& action, const GameEntityAction::Records& records) const
{
    GameEntity* target = !records.empty() && records[0] ? records[0]->AchieverEntity() : nullptr;
    const int added =
        action.hashtagActionType == GameEntityActionHashtag::HashtagActionType::Add ? action.amount : 0;
    // The amount already includes what was just added. After adding 2 to a prop that had 1, 3 > 2
    // holds; had it none, 2 > 2 fails. After a removal, whatever is left counts.
    const bool hasOthers = target && action.hashtag && action.amount > 0 &&
        target->HashtagContainer()->GetTagAmount(action.hashtag) > added;

    const DescriptionFormat& format = FormatFor(action.hashtag);
    const LocalizedText& special = format.sameHashtagNoneZeroFormat;
    std::string text = (hasOthers && special.IsValid() ? special : format.defaultFormat).ToString();
    if (format.textTintColor)
        text = Strings::Replace(text, "[tint]", format.textTintColor->ColorCode());
    // The book may know only what it was made of.
    const Merchandise* kind = !records.empty() && records[0] ? records[0]->AchieverMerchandise() : nullptr;
    const EnumIdMerchDict* byId = EnumIdMerchDict::Instance();
    // Swapped while {0} is still a placeholder, before a title can fill it.
    if (format.replacePlayerHeadWithCharacterName && kind && byId && kind == byId->Find(MerchId::PlayerHead))
        text = Strings::Replace(text, "{0}", "[char]");
    return text;
}

std::vector<LocalizedText> GameEntityActionHashtagDescriptionAsset::GetAllLocalizedTexts() const
{
    std::vector texts{
        defaultDescriptionFormat.defaultFormat, defaultDescriptionFormat.sameHashtagNoneZeroFormat};
    for (const DescriptionFormatByHashtag& entry : descriptionFormatByHashtags)
        texts.insert(texts.end(),
            {entry.descriptionFormat.defaultFormat, entry.descriptionFormat.sameHashtagNoneZeroFormat});
    return texts;
}

}
