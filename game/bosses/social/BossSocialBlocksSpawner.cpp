/*
 * Builds a row of blocks at the start and then moves it along with the player's head. After each
 * frame it destroys blocks that are too far away and adds at most one at either end where the row
 * has become short. The list blockEntities is the row, and the united renderer bounds of its
 * blocks tell where it ends. New blocks are placed by these bounds and not by their pivots, so
 * kinds of different length line up with the same gap.
 */
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Lists.h"
#include "game/bosses/social/BossSocial.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Keeps a row of blocks along Z around his head, however far he crawls.
class BossSocialBlocksSpawner : public Component
{
public:
    Ref<BossSocial> bossSocial;
    Ref<TemplateSpawner> blockSpawner;
    float defaultBlocksLength = 10;
    float blockSpace = 0.5f;
    float borderOffsetToSpawnNewBlock = 2; ///< The row reaches at least so far beyond his head.
    // Keep it above borderOffsetToSpawnNewBlock plus blockSpace. With 2 and 0.5, a new block
    // begins less than 2.5 beyond his head, well within 10, and is not destroyed right away.
    float playerOffsetToDestroyBlock = 10;
    bool logInfo = false;

    BossSocialSettings* SocialSettings() const { return bossSocial ? bossSocial->SocialSettings() : nullptr; }

    /// Ends at the first block that makes the row no longer.
    void SpawnDefaultBlocks()
    {
        const auto length = [this] { return GetAllBlockBounds().Size().z; };
        // Alternates between front and back. Blocks 3 long with a space of 0.5 give 3, 6.5 and 10,
        // so a default length of 10 takes three. A failed spawn, or a block that adds no length,
        // must end the loop, which would otherwise run forever.
        for (bool inFront = true; length() < defaultBlocksLength; inFront = !inFront)
            if (const float before = length(); !SpawnBlock(inFront) || !(length() > before))
                return;
    }

    Bounds GetAllBlockBounds() const
    {
        std::optional<Bounds> all;
        for (GameEntity* block : blockEntities)
            if (block)
                Unite(all, BoundsOf(*block));
        // An empty row is a point at the spawner's own position, from which the first block is
        // placed.
        return all.value_or(Bounds{transform->Position(), {}});
    }

    GameEntity* SpawnBlock(bool inFront)
    {
        if (!SocialSettings() || SocialSettings()->blockMerchandises.empty())
            return nullptr;
        const auto& kinds = SocialSettings()->blockMerchandises;
        // He arrives at the first, where no wall ends beside him.
        Merchandise* kind = blockEntities.empty() ? kinds.front() : GetRandomElement(kinds);
        GameEntity* block = kind ? kind->InstantiateTemplate(blockSpawner) : nullptr;
        if (!block)
            return nullptr;
        // Put at the parent's origin before it is measured, because the shift below starts from
        // there.
        block->transform->LocalPositionAndRotation(Vec3::Zero, Quat::Identity);
        // Measured before the block joins the list, so the row's bounds do not yet contain it.
        const Bounds own = BoundsOf(*block), all = GetAllBlockBounds();
        // For a row from 0 to 10, a space of 0.5 and a block from -2 to 2, the front shift is 12.5
        // and the block lands at 10.5 to 14.5. At the back it is -2.5, which gives -4.5 to -0.5.
        const float shift =
            inFront ? all.Max().z + blockSpace - own.Min().z : all.Min().z - blockSpace - own.Max().z;
        block->transform->Position(block->transform->Position() + Vec3::Forward * shift);
        blockEntities.push_back(block);
        if (logInfo)
            Log::Info(this, "Spawned block {0}. front = {1}", block, inFront);
        return block;
    }

    void OnStart() override { SpawnDefaultBlocks(); }
    void OnAfterFrame() override
    {
        const Player* player = Player::Instance();
        if (!player || !player->WaypointStorage())
            return;
        const float head = player->WaypointStorage()->GetWaypoint(PlayerWaypointType::Head)->Position().z;
        DestroyBlocksFarFrom(head);
        const Bounds all = GetAllBlockBounds();
        // With his head at 9 and the row's end at 10, only 1 is left, less than 2, so a block is
        // added in front.
        if (all.Max().z - head < borderOffsetToSpawnNewBlock)
            SpawnBlock(true);
        if (head - all.Min().z < borderOffsetToSpawnNewBlock)
            SpawnBlock(false);
    }

private:
    static Bounds BoundsOf(GameEntity& block) { return block.RendererBoundsInfo().GetBounds(); }

    void DestroyBlocksFarFrom(float z)
    {
        // Blocks that are gone leave empty references, which must be dropped before the loop
        // measures each one.
        std::erase(blockEntities, nullptr);
        for (GameEntity* block : blockEntities) {
            // The nearer end counts: with his head at 0, a block from 12 to 16 goes, while one
            // from 8 to 12 stays.
            const Bounds bounds = BoundsOf(*block);
            if (std::min(std::abs(bounds.Min().z - z), std::abs(bounds.Max().z - z)) >
                playerOffsetToDestroyBlock)
                Destroy(block->object);
        }
    }

    std::vector<Ref<GameEntity>> blockEntities;

    DESCRIBE(BossSocialBlocksSpawner, Component,
        (bossSocial, blockSpawner, defaultBlocksLength, blockSpace, borderOffsetToSpawnNewBlock,
            playerOffsetToDestroyBlock, logInfo),
        (SpawnDefaultBlocks, SpawnBlock, SocialSettings))
};

}
