/*
 * Keeps one list of the players in the active scene and passes orders and questions on to them.
 * The list is rebuilt from the tagged objects when it is first asked for after a change of scene,
 * so code that reads it directly calls Instances() before. Players may also be added and removed
 * by hand in between.
 */
#include "game/player/Players.h"
#include "game/entities/GameEntity.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace game {

namespace {

std::vector<Ref<Player>> instances;
Scene lastFindScene;

template<class Do>
void Each(const Do& what)
{
    // Goes by place and asks for the size each time, because the call may add players, which would
    // break an iterator.
    for (size_t i = 0; i < Players::Instances().size(); ++i)
        if (Player* player = instances[i])
            what(*player);
}

}

const std::vector<Ref<Player>>& Players::Instances()
{
    if (Scenes::Active() == lastFindScene)
        return instances;
    lastFindScene = Scenes::Active();
    instances.clear();
    for (SceneObject* object : Scenes::WithTag("Player"))
        if (const Ref<Player> player = object->Get<Player>())
            instances.push_back(player);
    return instances;
}

void Players::Add(Player* player)
{
    // Brings the list up to date first; otherwise the next question in a new scene would clear
    // away the player just added.
    Instances();
    if (std::find(instances.begin(), instances.end(), player) == instances.end())
        instances.push_back(player);
}

void Players::Remove(Player* player)
{
    // Needs no update before: if the scene has changed, the next question rebuilds the list
    // anyway.
    std::erase_if(instances, [player](const Ref<Player>& other) { return Same(other, Ref<Player>(player)); });
}

void Players::Controllable(bool value)
{
    Each([value](Player& player) { player.Controllable(value); });
}
void Players::IsInvincible(bool value)
{
    Each([value](Player& player) { player.IsInvincible(value); });
}
void Players::IsPhysical(bool value)
{
    Each([value](Player& player) { player.IsPhysical(value); });
}
void Players::IsVisible(bool value)
{
    Each([value](Player& player) { player.IsVisible(value); });
}
void Players::InvincibleForTime(float seconds)
{
    Each([seconds](Player& player) { player.InvincibleForTime(seconds); });
}
void Players::WakeUp()
{
    Each([](Player& player) {
        // Fainting and exhaustion are ended separately, as a player can be in both states.
        if (player.IsFainted())
            player.Fainter()->RecoverFromFaint();
        if (player.Energy())
            player.Energy()->RecoverFromExhausted();
    });
}
void Players::ClearMovement()
{
    Each([](Player& player) { player.ClearMovement(); });
}

Player* Players::FindPlayerEntityOwner(const GameEntity* gameEntity)
{
    for (const Ref<Player>& player : Instances())
        if (player && player->Entities().Contains(gameEntity))
            return player;
    return nullptr;
}

bool Players::IsPlayerMerchandise(const Merchandise* merchandise)
{
    // Goes by the first player only, unlike FindPlayerEntityOwner, which asks them all.
    return !Instances().empty() && instances[0] && instances[0]->Entities().ContainsMerchandise(merchandise);
}

bool Players::IsPlayerEntity(const GameEntity* gameEntity)
{
    // Compares merchandise and not the entity itself, so another entity with the same merchandise
    // as something he wears counts too.
    return gameEntity && IsPlayerMerchandise(gameEntity->Merchandise());
}

bool Players::IsPlayerMerchOrEntity(const MerchandiseOrGameEntity* merchOrEntity)
{
    return merchOrEntity &&
        (IsPlayerEntity(merchOrEntity->GameEntity()) || IsPlayerMerchandise(merchOrEntity->Merchandise()));
}

bool Players::AllDead()
{
    // Stays true when there are no players at all.
    bool all = true;
    Each([&all](Player& player) { all &= player.IsDead(); });
    return all;
}

}
