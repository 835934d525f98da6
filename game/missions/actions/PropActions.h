// The actions that bring, move and take away props.
#pragma once
#include "game/missions/actions/GameEntityAction.h"

namespace game {

class Hashtag;
class Merchandise;

/// Base of the actions whose description depends only on how many props they concern.
class GenericallyDescribedAction : public GameEntityAction
{
public:
    GameEntityActionGenericDescriptionFormat genericDescriptionFormat;

    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return genericDescriptionFormat.GetAllLocalizedTexts();
    }

protected:
    std::string GetDescriptionFormat(const Records& records) const override
    {
        return genericDescriptionFormat.GetDescriptionFormat(records);
    }

    DESCRIBE(GenericallyDescribedAction, GameEntityAction, (genericDescriptionFormat))
};

/// Puts a prop on the floor in plain view, well away from that place.
void SetAside(GameEntity& prop, Vec3 from);

/// Takes a prop out of the house.
class GameEntityActionDestroy : public GenericallyDescribedAction
{
public:
    using GameEntityAction::DoTo;
    Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) override;

    DESCRIBE(GameEntityActionDestroy, GenericallyDescribedAction, ())
};

/// Puts a copy of a prop on top of the first option, or beside the prop if that is the option.
class GameEntityActionDuplicate : public GenericallyDescribedAction
{
public:
    std::vector<Ref<Hashtag>> categoryOfHashtagsToRemove; ///< From what is saved of the copy.
    LocalizedText hint;

    using GameEntityAction::DoTo;
    Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) override;
    std::vector<LocalizedText> GetNotesForNewGameEntities() const override { return {hint}; }

protected:
    std::vector<std::string> GetDescriptionBonusTextParams(const Records& records) const override;

    DESCRIBE(GameEntityActionDuplicate, GenericallyDescribedAction, (categoryOfHashtagsToRemove, hint))
};

/// Puts a new prop on top of the target, or without one on the floor.
class GameEntityActionGiveMerchandise : public GenericallyDescribedAction
{
public:
    Ref<Merchandise> merchandise;
    bool onFloor = false; ///< Of the target's room, if that is in view.
    LocalizedText hint;

    bool CanDoTo(GameEntity*, const Entities&) const override { return true; }
    using GameEntityAction::DoTo;
    Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) override;
    std::vector<LocalizedText> GetNotesForNewGameEntities() const override { return {hint}; }

protected:
    std::vector<std::string> GetDescriptionBonusTextParams(const Records& records) const override;

    DESCRIBE(GameEntityActionGiveMerchandise, GenericallyDescribedAction, (merchandise, onFloor, hint))
};

/// Moves a prop on top of the first option; it stays a prop of its room.
class GameEntityActionTeleport : public GenericallyDescribedAction
{
public:
    using GameEntityAction::DoTo;
    Result DoTo(GameEntity* gameEntity, const Entities& optionEntities) override;

protected:
    std::vector<std::string> GetDescriptionBonusTextParams(const Records& records) const override;

    DESCRIBE(GameEntityActionTeleport, GenericallyDescribedAction, ())
};

}
