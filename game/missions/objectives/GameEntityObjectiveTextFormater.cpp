/*
 * Puts prop titles into the formats and colours of one shared asset, for mission descriptions and
 * for stories. Both start from the state of the objective: descriptions ask whether it has been
 * picked, stories whether it has an achiever. A null objective gives an empty string in either
 * case.
 */
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "framework/wiring/Loaders.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"
#include "game/missions/objectives/GameEntityObjective.h"

namespace game {

GameEntityObjectiveTextFormater* GameEntityObjectiveTextFormater::Instance()
{
    // The loader is created on the first call and shared by later ones.
    static DataAssetResourcesLoader<GameEntityObjectiveTextFormater> loader{"objective_txt_formater"};
    return loader.Object();
}

std::string GameEntityObjectiveTextFormater::FormatInstanceTitle(const std::string& entityTitle) const
{
    return Filled(instanceTitleFormat, entityTitle);
}

std::string GameEntityObjectiveTextFormater::FormatUseAchieverEntityInSourceTitle(
    const std::string& sourceTitle) const
{
    return Filled(useAchieverEntityInSourceTitleFormat, sourceTitle);
}

std::string GameEntityObjectiveTextFormater::ToStringForMissionDescription(
    const GameEntityObjective* objective) const
{
    if (!objective)
        return {};
    // An objective not yet picked shows its bare title; the picked format and colour apply only
    // afterwards.
    if (!objective->HasPicked())
        return Tinted(objective->Title(), colorInMissionDescription);
    return Tinted(
        Filled(pickedTextFormatInMissionDescription, objective->Title()), pickedColorInMissionDescription);
}

std::string GameEntityObjectiveTextFormater::ToStringForMissionStory(
    const GameEntityObjective* objective) const
{
    if (!objective)
        return {};
    std::string text;
    if (const GameEntity* achiever = objective->AchieverEntity()) {
        text = objective->FormatEntityTitle(achiever->Title());
        // An empty title skips the format and tint, which could put text around it and hide from
        // the last line that the replacer is needed.
        if (!text.empty())
            text = Tinted(Filled(storyAchievedSpecificTargetFormat, text), storyAchievedColor);
    } else {
        text = Tinted(Filled(storyNotAchievedFormat, objective->Title()), storyNotAchievedColor);
    }
    return text.empty() ? storyEmptyTextReplacer : text;
}

std::string GameEntityObjectiveTextFormater::FormatMerchandiseTitleForMissionStory(
    const std::string& merchTitle) const
{
    return Tinted(merchTitle, storyAchievedColor);
}

std::string GameEntityObjectiveTextFormater::AppendCharacterNameTo(
    const std::string& playerBodyPartPropTitle) const
{
    // An empty format turns the addition off; filling it would lose the title.
    return appendCharacterNameFormat.ToString().empty()
        ? playerBodyPartPropTitle
        : Filled(appendCharacterNameFormat, playerBodyPartPropTitle);
}

std::vector<LocalizedText> GameEntityObjectiveTextFormater::GetAllLocalizedTexts() const
{
    // Covers the LocalizedText fields only. The replacer for empty text is a plain string and
    // isn't included.
    return {instanceTitleFormat, useAchieverEntityInSourceTitleFormat, pickedTextFormatInMissionDescription,
        storyNotAchievedFormat, storyAchievedSpecificTargetFormat, appendCharacterNameFormat};
}

}
