/*
 * Makes the prop of a block when the block starts and removes it when the block is destroyed. The
 * prop comes from its merchandise, is initialized, follows a waypoint, and then takes over
 * materials from chosen parts of the block. The reference interestEntity ties these steps
 * together: while it is empty there is nothing to paint or to destroy.
 */
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// One block of the endless row, with a prop that keeps to its place there and goes with it.
class BossSocialBlock : public Component
{
public:
    /// Paints a part of the prop like a part of the block.
    struct InheritMaterial
    {
        // Indexes into the render parts of the block and of the prop, in that order.
        int fromPartIndex = 0, toPartIndex = 0;

        void Inherit(GameEntity* fromEntity, GameEntity* toEntity) const
        {
            if (!fromEntity || !toEntity)
                return Log::Warning({}, "Cannot {0} from = {1}, to = {2}", "Inherit", fromEntity, toEntity);
            // The target part is looked up only once the source part is found, so a pair with two
            // wrong indexes warns about the first alone.
            const auto from = PartOf(*fromEntity, fromPartIndex, "fromPartIndex");
            if (const auto to = from ? PartOf(*toEntity, toPartIndex, "toPartIndex") : nullptr)
                to->SharedMaterial(from->SharedMaterial());
        }

        DESCRIBE(InheritMaterial, void, (fromPartIndex, toPartIndex))
    };

    Ref<Merchandise> interestMerchandise;
    Ref<TemplateSpawner> interestSpawner;
    Ref<Transform> interestWaypoint;
    std::vector<InheritMaterial> interestInheritMaterials;

    GameEntity* MyEntity() const { return Get<GameEntity>(); }
    GameEntity* InterestEntity() const { return interestEntity; }
    // Only replaces the reference: OnDestroy will destroy the new prop, and the former one is left
    // as it is.
    void InterestEntity(GameEntity* value) { interestEntity = value; }

    void OnStart() override
    {
        // The condition also stores the new prop. Without merchandise, or when nothing is made,
        // interestEntity stays empty and the rest is skipped.
        if (!interestMerchandise ||
            !(interestEntity = interestMerchandise->InstantiateTemplate(interestSpawner)))
            return;
        interestEntity->Initialize();
        auto* follower = interestEntity->object->Add<CopyTransformValues>();
        follower->Target(interestWaypoint);
        // The prop keeps its own rotation, however the waypoint is turned.
        follower->copyRotation = false;
        for (const InheritMaterial& paint : interestInheritMaterials)
            paint.Inherit(MyEntity(), interestEntity);
        // Has to follow the whole loop, so that the update finds the inherited materials already
        // in place.
        if (!interestInheritMaterials.empty())
            interestEntity->RenderPartsInfo()->UpdateDefaultMaterials();
    }
    void OnDestroy() override
    {
        if (interestEntity)
            Destroy(interestEntity->object);
    }

private:
    static std::shared_ptr<RenderPart> PartOf(GameEntity& entity, int index, std::string_view field)
    {
        // An index without a part gives null and a warning that names the wrong field, and Inherit
        // then paints nothing.
        const auto part = entity.RenderPartsInfo()->GetPartAt(index);
        if (!part)
            Log::Warning(&entity, "{0} = {1} out of parts count {2}!", field, index,
                entity.RenderPartsInfo()->Parts().size());
        return part;
    }

    Ref<GameEntity> interestEntity;

    DESCRIBE(BossSocialBlock, Component,
        (interestMerchandise, interestSpawner, interestWaypoint, interestInheritMaterials),
        ((void(GameEntity*))InterestEntity))
};

}
