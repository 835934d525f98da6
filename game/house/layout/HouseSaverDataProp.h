#pragma once
#include "framework/saves/SaveData.h"
#include "game/Game.h"
#include "game/entities/identity/GameEntityIdentifier.h"

namespace game {

class GameEntity;

/// Where one body of a prop was in the world.
struct HouseSaverDataTransform
{
    Vec3 position, eulerAngles;

    HouseSaverDataTransform() = default;
    explicit HouseSaverDataTransform(const Transform* transform) { SaveFor(transform); }

    void SaveFor(const Transform* transform);
    /// A body is at rest afterwards.
    void ResetFor(Transform* transform) const;
    std::string ToString() const { return Strings::Format("(pos = {0}, rot = {1})", position, eulerAngles); }

    DESCRIBE(HouseSaverDataTransform, void, (position, eulerAngles))
};

/// All that it takes to make a prop again as it was.
class HouseSaverDataProp
{
public:
    GameEntityIdentifier id;
    std::string roomName;
    float uniformScale = 1;
    std::vector<HouseSaverDataTransform> childRigidbodyTransformDatas; ///< One for each body, at least one.
    std::shared_ptr<SaveData> otherData; ///< The prop's own document itself, no copy.

    bool IsValid() const { return !id.merch.empty(); }
    /// The prop that it stands for at the moment.
    GameEntity* PropGameEntity() const { return propGameEntity; }
    void PropGameEntity(GameEntity* value);
    const std::shared_ptr<SaveData>& OtherData();
    /// The current room in place of one that the house lacks.
    Transform* RoomTransform() const;
    /// The last one for all further bodies.
    HouseSaverDataTransform GetTransformDataByIndex(int index) const;

    void SaveFor(GameEntity* entity);
    void ResetFor(GameEntity* entity);
    /// Makes a new `PropGameEntity` of its merchandise, if the story knows that.
    void Initialize();
    /// Replaces numbers that no prop can have, such as those of a damaged save.
    void Mend();

    std::string ToString() const;

    DESCRIBE(HouseSaverDataProp, void, (id, roomName, uniformScale, childRigidbodyTransformDatas, otherData),
        (IsValid, (void(GameEntity*))PropGameEntity, RoomTransform))

private:
    Ref<GameEntity> propGameEntity;
};

}
