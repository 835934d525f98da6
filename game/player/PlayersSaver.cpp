/*
 * Carries the save data of what the players wear into the current story's save and back. Save
 * writes one record per entry of Players::Instances, and OnCreate hands the records back by the
 * same index, so the order of players must agree between saving and loading. Inside a record the
 * key is the merchandise name, and entities without merchandise are left out.
 */
#include "game/player/PlayersSaver.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/flow/TempGameData.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

void PlayersSaver::PlayerData::SaveFor(const Player& player)
{
    for (const Ref<GameEntity>& entity : player.Entities().All())
        if (entity && entity->merchandise)
            Set(entity->merchandise->Name(), entity->DataSaver().Data());
}

void PlayersSaver::PlayerData::LoadTo(const Player& player) const
{
    for (const Ref<GameEntity>& entity : player.Entities().All())
        if (entity && entity->merchandise)
            entity->DataSaver().SetSaveData(Get(entity->merchandise->Name()));
}

void PlayersSaver::PlayerDatas::Load() const
{
    const std::vector<Ref<Player>>& players = Players::Instances();
    // The shorter list sets the limit: with 3 records and 2 players, the third record stays
    // unread.
    for (size_t i = 0; i < std::min(players.size(), datas.size()); ++i)
        if (players[i])
            datas[i].LoadTo(*players[i]);
}

std::shared_ptr<SavableJsonObject<PlayersSaver::PlayerDatas>> PlayersSaver::PlayerDatasSaver()
{
    return TempGameData::CurrentStory()->Saver().GetChildJsonObject<PlayerDatas>("players");
}

void PlayersSaver::Save()
{
    std::vector<PlayerData>& datas = PlayerDatasSaver()->ValueNotNull()->datas;
    datas.clear();
    // A destroyed player still gets an empty record, because skipping him would shift the records
    // of those after him.
    for (const Ref<Player>& player : Players::Instances())
        if (PlayerData& data = datas.emplace_back(); player)
            data.SaveFor(*player);
}

void PlayersSaver::OnCreate()
{
    if (const std::shared_ptr<PlayerDatas> saved = PlayerDatasSaver()->Value())
        saved->Load();
}

}
