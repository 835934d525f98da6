#pragma once
#include "framework/languages/LocalizedMedia.h"
#include "game/missions/actions/GameEntityAction.h"

namespace game {

class Hashtag;
class Merchandise;

/// An action as a card writes it down: a type, and what that type needs.
class GameEntityActionDesign
{
public:
    enum class ActionType
    {
        AddHashtag = 0,
        GiveMerchandise = 1,
        Destroy = 2,
        RemoveHashtag = 3,
        Duplicate = 4,
        Teleport = 5
    };
    struct MerchByLanguageDict : ObjectByLanguageDictionary<Merchandise>
    {
        DESCRIBE(MerchByLanguageDict, ObjectByLanguageDictionary, ())
    };

    ActionType actionType = ActionType::AddHashtag;
    Ref<Hashtag> hashtag;
    Ref<Merchandise> merchandise; ///< For languages that have none of their own.
    MerchByLanguageDict merchByLanguageDict;
    int amount = 1;
    bool onFloor = false; ///< Of the target's room, in place of on top of it.
    LocalizedText hint;   ///< For the prop that it makes.

    /// The type's template, filled in; none without one.
    GameEntityAction* Action() const;
    bool CachedActionIsOutdated() const;
    Merchandise* MerchandiseToGive() const;
    std::vector<Ref<Merchandise>> AllMerchandisesMayGive() const;
    Hashtag* HashtagToAdd() const;
    std::string ToString() const;

    void OnBeforeSerialize();

    DESCRIBE(GameEntityActionDesign, void,
        (actionType, hashtag, merchandise, merchByLanguageDict, amount, onFloor, hint),
        (Action, CachedActionIsOutdated, MerchandiseToGive, AllMerchandisesMayGive, HashtagToAdd))

private:
    GameEntityAction* MakeAction(GameEntityAction& templateAction) const;

    mutable Ref<GameEntityAction> cachedAction;
    mutable Ref<Merchandise> cachedActionMerchandise;
};
DESCRIBE_ENUM(GameEntityActionDesign::ActionType, AddHashtag, GiveMerchandise, Destroy, RemoveHashtag,
    Duplicate, Teleport)

/// Holds the template of each type of action.
class GameEntityActionDesignSettings : public DataAsset, public ILocalizedTextsSource
{
public:
    struct ActionByTypeDict
        : SerializableDictionary<GameEntityActionDesign::ActionType, Ref<GameEntityAction>>
    {
        DESCRIBE(ActionByTypeDict, SerializableDictionary, ())
    };

    ActionByTypeDict actionByTypeDict;

    static GameEntityActionDesignSettings* Instance();
    GameEntityAction* GetTemplateAction(GameEntityActionDesign::ActionType actionType) const
    {
        return actionByTypeDict.Get(actionType);
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

    DESCRIBE(GameEntityActionDesignSettings, DataAsset, (actionByTypeDict))
};

/// The actions that can be asked for by name; the game has none so far.
class GameEntityActionStorage
{
public:
    static std::vector<Ref<GameEntityAction>> GlobalActions() { return {}; }
    static const Table<std::string, Ref<GameEntityAction>>& GlobalActionDict();
    static GameEntityAction* FindByName(std::string_view actionName)
    {
        return GlobalActionDict().Get(actionName);
    }
};

}
