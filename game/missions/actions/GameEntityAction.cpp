/*
 * Builds the words and spawn places that actions on props share. GetDescriptionFor gathers the
 * parameters, tints them where asked and fills the pattern that the kind of action supplies;
 * GameEntityActionGenericDescriptionFormat can choose such a pattern by the target and the number
 * of options. Spawn positions come from a waypoint prop or, without one, from a random pick.
 */
#include "game/missions/actions/GameEntityAction.h"
#include "framework/wiring/Loaders.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"

namespace game {

void GameEntityAction::GetActionParamsFromEntityList(
    const Entities& entities, GameEntity*& target, Entities& optionEntities)
{
    target = entities.empty() ? nullptr : entities.front().Get();
    optionEntities = entities.empty() ? Entities() : Entities(entities.begin() + 1, entities.end());
}

std::string GameEntityAction::GetDescriptionFor(const Records& records, bool formatTextParams) const
{
    const bool hasTarget = !records.empty() && records[0];
    if (!hasTarget && emptyDescriptionForNullTarget)
        return {};
    std::vector<std::string> texts = GetDescriptionBonusTextParams(records);
    // The target goes in front, so bonus texts start at {1}; a missing one leaves an empty text to
    // keep that numbering.
    texts.insert(texts.begin(), hasTarget ? records[0]->TitleAutoAppendCharacterName() : "");
    // Without the settings asset the texts stay untinted.
    if (const GameEntityActionSettings* settings =
            formatTextParams ? GameEntityActionSettings::Instance() : nullptr)
        for (std::string& text : texts)
            text = settings->FormatTextParam(text);
    return FillPlaces(GetDescriptionFormat(records), texts);
}

Vec3 GameEntityAction::GetSpawnPositionFrom(GameEntity* waypointEntity) const
{
    if (waypointEntity) {
        const Vec3 top = BoundsUtility::GetTopCenter(waypointEntity->GetCachedBoundsSafely());
        if (logInfo)
            Log::Info(this, "Spawn position by waypointEntity {0} = {1:f2}", waypointEntity, top);
        return top;
    }
    constexpr Vec3 awayFromWalls{-0.6f, 0, -0.6f};
    const Vec3 anywhere = CameraFocusBoundsStorage::GetRandomPositionInBounds(awayFromWalls, 0, 0);
    if (logInfo)
        Log::Info(this, "Random spawn position = {0:f2}", anywhere);
    return anywhere;
}

Vec3 GameEntityAction::GetSpawnPositionFrom(const Entities& entities, size_t index) const
{
    // An index past the end counts as no waypoint and gives a random position.
    return GetSpawnPositionFrom(index < entities.size() ? entities[index].Get() : nullptr);
}

GameEntityActionSettings* GameEntityActionSettings::Instance()
{
    static ObjectResourcesLoader<GameEntityActionSettings> loader{"game_entity_action_settings"};
    return loader.Object();
}

std::string GameEntityActionSettings::FormatTextParam(const std::string& text) const
{
    return Tinted(text, textParamColor);
}

std::string GameEntityActionGenericDescriptionFormat::GetDescriptionFormat(
    const GameEntityAction::Records& records) const
{
    std::string format;
    if (records.empty() || !records[0] || !records[0]->HasAchiever())
        format = emptyTargetFormat.ToString();
    // Records include the target, so 3 of them mean 2 options and take entry 2, provided the list
    // has at least 3 entries. A lone target skips this, as does an empty-target format that has
    // been chosen above.
    if (format.empty() && records.size() >= 2 && records.size() <= formatByOptionEntitiesCount.size())
        format = formatByOptionEntitiesCount[records.size() - 1].ToString();
    return format.empty() ? defaultFormat.ToString() : format;
}

std::vector<LocalizedText> GameEntityActionGenericDescriptionFormat::GetAllLocalizedTexts() const
{
    std::vector texts{emptyTargetFormat, defaultFormat};
    // Only these two are filtered; the entries by count are passed on even where invalid.
    std::erase_if(texts, std::not_fn(&LocalizedText::IsValid));
    std::ranges::copy(formatByOptionEntitiesCount, std::back_inserter(texts));
    return texts;
}

}
