/*
 * Goes through the props of a root, and where a prop's merchandise is on the list, leaves an
 * effect in its place and destroys its object. The list may be filled beforehand or grow through
 * the two adding methods, which drop nulls and duplicates.
 */
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Toolbox: Takes away all props below a root that were made of some merchandise.
class ClearChildGameEntityByMerchandise : public Component
{
public:
    std::vector<Ref<Merchandise>> targetMerchandise;
    Ref<Transform> targetRoot;
    Ref<SceneObject> clearFX; ///< Left where each stood.

    void ClearByTargetMerchandise()
    {
        if (!targetRoot)
            return;
        for (const GameEntity* entity : targetRoot->GetAllBelow<GameEntity>()) {
            // A list filled by hand may hold an empty entry, which would otherwise match props
            // without merchandise.
            if (!entity->Merchandise() || !IsListed(entity->Merchandise()))
                continue;
            // Made before the prop is destroyed, while its place can still be read.
            Instantiate(clearFX, entity->transform->Position(), entity->transform->Rotation());
            Destroy(entity->object);
        }
    }
    void AddNewTargetMerchandise(Merchandise* merchandise)
    {
        if (merchandise && !IsListed(merchandise))
            targetMerchandise.push_back(merchandise);
    }
    void AddNewTargetEntity(GameEntity* entity)
    {
        // No prop, or one without merchandise, becomes null, which the other method ignores.
        AddNewTargetMerchandise(entity ? entity->Merchandise() : nullptr);
    }

private:
    bool IsListed(const Merchandise* merchandise) const
    {
        return std::find(targetMerchandise.begin(), targetMerchandise.end(), merchandise) !=
            targetMerchandise.end();
    }

    DESCRIBE(ClearChildGameEntityByMerchandise, Component, (targetMerchandise, targetRoot, clearFX),
        (ClearByTargetMerchandise, AddNewTargetMerchandise, AddNewTargetEntity))
};

}
