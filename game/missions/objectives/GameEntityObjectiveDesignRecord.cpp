/*
 * Works out what to call an objective's prop from whatever is known. Title() takes the override
 * first, then the achiever's title shaped by the design, then the design's own text, and last a
 * placeholder. Achiever and design may each be null, so the readers here test them before use.
 */
#include "game/missions/objectives/GameEntityObjectiveDesignRecord.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace game {

// A null objective still gets a MerchandiseOrGameEntity, built around a null entity. A non-null
// achiever pointer therefore proves nothing, which is why HasAchiever() asks IsEmpty() too.
GameEntityObjectiveDesignRecord::GameEntityObjectiveDesignRecord(
    const std::shared_ptr<GameEntityObjective>& objective)
    : achiever(std::make_shared<MerchandiseOrGameEntity>(objective ? objective->AchieverEntity() : nullptr)),
      objectiveDesign(std::make_shared<GameEntityObjectiveDesign>(objective))
{}

bool GameEntityObjectiveDesignRecord::HasAchiever() const { return achiever && !achiever->IsEmpty(); }

std::string GameEntityObjectiveDesignRecord::AchieverBaseTitle() const
{
    return HasAchiever() ? achiever->BaseTitle() : "???";
}

GameEntity* GameEntityObjectiveDesignRecord::AchieverEntity() const
{
    return achiever ? achiever->GameEntity() : nullptr;
}

Merchandise* GameEntityObjectiveDesignRecord::AchieverMerchandise() const
{
    return achiever ? achiever->MerchandiseIncludingEntityOwned() : nullptr;
}

std::string GameEntityObjectiveDesignRecord::Title() const
{
    if (!overrideTitle.empty())
        return overrideTitle;
    if (HasAchiever())
        return objectiveDesign ? objectiveDesign->FormatEntityTitle(achiever->BaseTitle())
                               : achiever->BaseTitle();
    return objectiveDesign ? objectiveDesign->ToStringForStory() : "___";
}

std::string GameEntityObjectiveDesignRecord::TitleAutoAppendCharacterName() const
{
    // HasAchiever() has to come first, since it guards the dereference. An override title also
    // gets the name when the achiever is the player's.
    if (!HasAchiever() || !Players::IsPlayerMerchOrEntity(*achiever))
        return Title();
    return GameEntityObjectiveTextFormater::Instance()->AppendCharacterNameTo(Title());
}

}
