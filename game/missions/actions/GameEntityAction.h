#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/missions/objectives/GameEntityObjectiveDesignRecord.h"

namespace framework {
class ColorPaletteColor;
}

namespace game {

/// Something that a story does to a prop, with the words that tell of it. Its options are the second party:
/// where a prop goes, or whom a new hashtag refers to.
class GameEntityAction : public DataAsset, public ILocalizedTextsSource
{
public:
    using Entities = std::vector<Ref<GameEntity>>;
    /// The target, then the options.
    using Records = GameEntityObjectiveDesignRecords;

    struct Result
    {
        bool success = false;
        Entities newGameEntities;
        std::vector<LocalizedText> hintsForNewGameEntities;
    };

    bool emptyDescriptionForNullTarget = true;
    bool logInfo = false;

    virtual bool CanDoTo(GameEntity* gameEntity, const Entities&) const { return gameEntity; }
    virtual Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) = 0;
    Result DoTo(GameEntity* gameEntity) { return DoTo(gameEntity, {}); }
    /// The first one is the target, the others are the options.
    static void GetActionParamsFromEntityList(
        const Entities& entities, GameEntity*& target, Entities& optionEntities);

    std::string GetDescriptionFor(const Records& records, bool formatTextParams) const;
    virtual std::vector<LocalizedText> GetNotesForNewGameEntities() const { return {}; }

protected:
    /// {0} is the target, and the bonus parameters follow it.
    virtual std::string GetDescriptionFormat(const Records& records) const = 0;
    virtual std::vector<std::string> GetDescriptionBonusTextParams(const Records&) const { return {}; }

    /// On top of that prop, or without one anywhere on the floor.
    Vec3 GetSpawnPositionFrom(GameEntity* waypointEntity) const;
    Vec3 GetSpawnPositionFrom(const Entities& entities, size_t index) const;

    DESCRIBE(GameEntityAction, DataAsset, (emptyDescriptionForNullTarget, logInfo))
};

/// How the descriptions of all actions show the things that they name.
class GameEntityActionSettings : public DataAsset
{
public:
    Ref<ColorPaletteColor> textParamColor;

    static GameEntityActionSettings* Instance();
    std::string FormatTextParam(const std::string& text) const;

    DESCRIBE(GameEntityActionSettings, DataAsset, (textParamColor))
};

/// The description of an action, by what it is done to.
struct GameEntityActionGenericDescriptionFormat
{
    LocalizedText emptyTargetFormat;
    std::vector<LocalizedText> formatByOptionEntitiesCount; ///< The first one is never used.
    LocalizedText defaultFormat;

    std::string GetDescriptionFormat(const GameEntityAction::Records& records) const;
    std::vector<LocalizedText> GetAllLocalizedTexts() const;

    DESCRIBE(GameEntityActionGenericDescriptionFormat, void,
        (emptyTargetFormat, formatByOptionEntitiesCount, defaultFormat))
};

}
