/*
 * Turns a choice of action and its parameters into an action that can be run. Action looks up the
 * shared template for the type, and MakeAction copies it and writes the parameters into the copy
 * where the type has some. The result is cached until the gift for the current language changes.
 * The rest describes the design as text, clears fields that its type doesn't use, and runs an
 * action on a list of props over several frames.
 */
#include "game/missions/actions/GameEntityActionDesign.h"
#include "framework/wiring/Loaders.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/Hashtag.h"
#include "game/missions/actions/GameEntityActionHashtag.h"
#include "game/missions/actions/PropActions.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

GameEntityAction* GameEntityActionDesign::Action() const
{
    if (cachedAction && !CachedActionIsOutdated())
        return cachedAction;
    const GameEntityActionDesignSettings* settings = GameEntityActionDesignSettings::Instance();
    if (GameEntityAction* templateAction = settings ? settings->GetTemplateAction(actionType) : nullptr)
        cachedAction = MakeAction(*templateAction);
    return cachedAction;
}

GameEntityAction* GameEntityActionDesign::MakeAction(GameEntityAction& templateAction) const
{
    if (actionType == ActionType::AddHashtag || actionType == ActionType::RemoveHashtag) {
        if (!hashtag)
            Log::Warning(&templateAction, "{0} has null hashtag. hint = {1}", actionType, hint);
        // Works on a copy, as writing the hashtag into the template would change it for every
        // design that shares it.
        GameEntityAction* copy = Copy(
            &templateAction, templateAction.Name() + "_" + (hashtag ? hashtag->NameWithoutPrefix() : ""));
        if (auto* tagging = copy->As<GameEntityActionHashtag>()) {
            tagging->hashtag = hashtag;
            tagging->amount = amount;
        }
        return copy;
    }
    if (actionType == ActionType::GiveMerchandise) {
        // Remembers the gift that this copy is made for, which CachedActionIsOutdated later
        // compares with the current one.
        Merchandise* gift = cachedActionMerchandise = MerchandiseToGive();
        if (!gift)
            Log::Warning(&templateAction, "{0} has null merch. hint = {1}", actionType, hint);
        GameEntityAction* copy =
            Copy(&templateAction, templateAction.Name() + "_" + (gift ? gift->Name() : ""));
        if (auto* giving = copy->As<GameEntityActionGiveMerchandise>()) {
            giving->merchandise = gift;
            giving->onFloor = onFloor;
            giving->hint = hint;
        }
        return copy;
    }
    // Types without parameters share the template itself, so callers must not write to the action
    // they get.
    if (actionType != ActionType::Duplicate)
        return &templateAction;
    GameEntityAction* copy = Copy(&templateAction);
    if (auto* duplicating = copy->As<GameEntityActionDuplicate>())
        duplicating->hint = hint;
    return copy;
}

bool GameEntityActionDesign::CachedActionIsOutdated() const
{
    // Only a gift depends on the language: if the copy was made for one item and the language now
    // selects another, Action builds a new copy. Tag and duplicate copies are kept once made.
    return actionType == ActionType::GiveMerchandise && cachedActionMerchandise != MerchandiseToGive();
}

Merchandise* GameEntityActionDesign::MerchandiseToGive() const
{
    return actionType == ActionType::GiveMerchandise ? merchByLanguageDict.GetForCurrentLanguage(merchandise)
                                                     : nullptr;
}

std::vector<Ref<Merchandise>> GameEntityActionDesign::AllMerchandisesMayGive() const
{
    if (actionType != ActionType::GiveMerchandise)
        return {};
    // Starts with the default item and may repeat one that several languages share; empty entries
    // are taken out at the end.
    std::vector all{merchandise};
    for (const auto& [language, other] : merchByLanguageDict)
        all.push_back(other);
    std::erase(all, nullptr);
    return all;
}

Hashtag* GameEntityActionDesign::HashtagToAdd() const
{
    return actionType == ActionType::AddHashtag ? hashtag.Get() : nullptr;
}

std::string GameEntityActionDesign::ToString() const
{
    auto nameOf = [](const Asset* asset) { return asset ? asset->Name() : "None"; };
    switch (actionType) {
    case ActionType::AddHashtag:
        return "加标签 (" + nameOf(hashtag) + ")";
    case ActionType::RemoveHashtag:
        return "删标签 (" + nameOf(hashtag) + ")";
    case ActionType::GiveMerchandise: {
        std::string text = "给物品 (" + nameOf(merchandise);
        // Variants by language follow the default item; an unset one reads None.
        for (const auto& [language, other] : merchByLanguageDict)
            Strings::FormatTo(text, ", [{0}] {1}", language, nameOf(other));
        return text + ")";
    }
    case ActionType::Destroy:
        return "被删除";
    case ActionType::Duplicate:
        return "复制";
    case ActionType::Teleport:
        return "传送";
    }
    return {};
}

// Keeps just what the type uses: a gift keeps its items and hint, a duplicate its hint alone, a
// teleport none of these.
void GameEntityActionDesign::OnBeforeSerialize()
{
    if (actionType != ActionType::AddHashtag && actionType != ActionType::RemoveHashtag)
        hashtag = nullptr;
    if (actionType == ActionType::GiveMerchandise)
        return;
    merchandise = nullptr;
    merchByLanguageDict = {};
    if (actionType != ActionType::Duplicate)
        hint = {};
}

GameEntityActionDesignSettings* GameEntityActionDesignSettings::Instance()
{
    static ObjectResourcesLoader<GameEntityActionDesignSettings> loader{"game_entity_action_design_settings"};
    return loader.Object();
}

std::vector<LocalizedText> GameEntityActionDesignSettings::GetAllLocalizedTexts() const
{
    std::vector<LocalizedText> texts;
    for (const auto& [type, action] : actionByTypeDict)
        if (action)
            std::ranges::move(action->GetAllLocalizedTexts(), std::back_inserter(texts));
    return texts;
}

const Table<std::string, Ref<GameEntityAction>>& GameEntityActionStorage::GlobalActionDict()
{
    // Built at the first call and then kept, so actions that join GlobalActions later are not
    // found here.
    static const auto byName = [] {
        Table<std::string, Ref<GameEntityAction>> actions;
        for (GameEntityAction* action : GlobalActions())
            actions.Set(action->Name(), action);
        return actions;
    }();
    return byName;
}

/// Toolbox: Does an action to some props, to one in each frame.
class GameEntityActionCommand : public RoutineCommandBehavior
{
public:
    GameEntityAction::Entities targetEntities;
    GameEntityAction::Entities optionEntities;
    GameEntityActionDesign actionDesign;

    GameEntityAction* Action() const { return actionDesign.Action(); }
    void AddTargetEntity(GameEntity* entity)
    {
        if (entity)
            targetEntities.push_back(entity);
    }
    void AddTargetEntityByTransform(Transform* part) { AddTargetEntity(GameEntity::GetFrom(part)); }

protected:
    Routine RoutineCommand() override
    {
        // Looked up once, so that a change of language between frames can't swap the action
        // halfway through the props.
        const Ref<GameEntityAction> action = Action();
        // The size is read anew at every step, so props added during the run are handled too; null
        // entries are skipped without using up a frame.
        for (size_t i = 0; action && i < targetEntities.size(); ++i)
            if (targetEntities[i]) {
                // The result is dropped, so an action that reports no success doesn't stop the
                // rest.
                action->DoTo(targetEntities[i], optionEntities);
                co_await FrameEnd();
            }
    }

    DESCRIBE(GameEntityActionCommand, RoutineCommandBehavior, (targetEntities, optionEntities, actionDesign),
        (AddTargetEntity, AddTargetEntityByTransform, Action))
};

}
