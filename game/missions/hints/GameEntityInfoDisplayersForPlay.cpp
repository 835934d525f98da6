/*
 * Each frame collects the props that deserve a label, held ones first and then a limited number of
 * sensed ones, and has the spawner match its labels to that list. The spawner is called only when
 * the list differs from the one last handed over.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Toolbox: Keeps a label over each prop that he holds, and over those nearest to him.
class GameEntityInfoDisplayersForPlay : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    bool includePickedEntities = true;
    Ref<SenseGameEntity> senseGameEntity;
    int maxSensedCount = 1; ///< At least one.

    AgentsSpawner* MyAgentsSpawner() const { return Get<AgentsSpawner>(); }

    void OnFrame() override
    {
        Gather();
        // The comparison goes by identity and order, so a mere change of order also reaches the
        // spawner. The assignment inside the call records what has been handed over.
        if (!std::ranges::equal(wanted, labelled, Ref<GameEntity>::SameIdentity()))
            MyAgentsSpawner()->SpawnOnlyDifference<GameEntity>(labelled = wanted);
    }
    void OnDisable() override
    {
        // Cleared first, so the spawner receives an empty list, and the next non-empty gathering
        // after enabling counts as a change.
        labelled.clear();
        if (AgentsSpawner* spawner = MyAgentsSpawner())
            spawner->Spawn<GameEntity>(labelled);
    }

private:
    void Gather()
    {
        wanted.clear();
        for (const Player* player : Players::Instances())
            if (includePickedEntities && player && player->ObjectsPicker())
                for (GameEntity* held : player->ObjectsPicker()->PickedGameEntities())
                    Want(held);
        if (!senseGameEntity)
            return;
        int sensed = 0;
        // Only props not yet listed use up the limit. With a limit of 1, a held cup and a sensor
        // listing cup then plate, the cup is passed over and the plate still gets its label.
        for (const SenseGameEntity::DistanceInfo& nearby : senseGameEntity->NearbyDistanceInfos())
            if (Want(nearby.gameEntity) && ++sensed >= maxSensedCount)
                return;
    }
    bool Want(GameEntity* entity)
    {
        // Null and repeated entities are refused, so a prop gets one label even if it is both held
        // and sensed.
        const bool isNew = entity && std::find(wanted.begin(), wanted.end(), entity) == wanted.end();
        if (isNew)
            wanted.push_back(entity);
        return isNew;
    }

    std::vector<Ref<GameEntity>> wanted, labelled;

    DESCRIBE(
        GameEntityInfoDisplayersForPlay, Component, (includePickedEntities, senseGameEntity, maxSensedCount))
};

}
