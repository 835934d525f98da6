#pragma once
#include "framework/values/Ranges.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace engine {
class Rigidbody;
}

namespace game {

class Player;

/// Says which places lie outside of the area of play. Its object must have the tag "Boundary".
class Boundary : public Component
{
public:
    virtual bool IsOutOfBoundary(Vec3 position) const = 0;

protected:
    static constexpr Color gizmosColor{1, 0, 0, 0.5f};

    DESCRIBE(Boundary, Component, ())
};

/// Brings players, props and collectables back that have left the area of play, looking at each kind in turn.
class BoundaryManager : public Component
{
public:
    static constexpr const char* CollectableTag = "Collectable";

    enum class PropTeleportPositionType
    {
        Player = 0, ///< Near his head.
        Room = 1    ///< At the room's default waypoint.
    };
    struct PropTeleportSetting
    {
        Vec3 offsetToPlayer{0, 2, 0};
        RandomRangeFloat randomX{{-0.5f, 0.5f}}, randomY{{0, 1}}, randomZ{{-0.5f, 0.5f}};

        Vec3 GetTeleportOffset() const
        {
            return offsetToPlayer + Vec3{randomX.RandomValue(), randomY.RandomValue(), randomZ.RandomValue()};
        }

        DESCRIBE(PropTeleportSetting, void, (offsetToPlayer, randomX, randomY, randomZ))
    };
    struct PropTeleportSettingWithRequirement : PropTeleportSetting
    {
        GameEntityHashtagRequirement hashtagRequirement;

        bool HasMetFor(GameEntity* entity) const { return hashtagRequirement.HasMetForProp(entity); }

        DESCRIBE(PropTeleportSettingWithRequirement, PropTeleportSetting, (hashtagRequirement))
    };

    float checkInterval = 0.25f; ///< Between two kinds.
    std::vector<PropTeleportSettingWithRequirement> propSpecialTeleportSettings;
    PropTeleportSetting propDefaultTeleportSetting;
    BoundEvent<> onPropTeleported;
    BoundEvent<Player*> onPlayerTeleported;
    bool logInfo = false;

    static BoundaryManager* Instance();

    void UpdateAllBoundaries();
    bool IsOutOfAnyBoundary(Vec3 position) const;

    /// What he holds is dropped and sent back before him.
    void TeleportPlayerBack(Player* player);
    /// The whole prop of the body, or the body alone if it is none.
    void TeleportPropBack(Rigidbody* rigidbody, PropTeleportPositionType positionType);
    /// The same, upright.
    void TeleportCollectableBack(Rigidbody* rigidbody, PropTeleportPositionType positionType);
    /// Always where the camera can see it.
    Vec3 GetPropTeleportPosition(GameEntity* entity, PropTeleportPositionType positionType) const;
    const PropTeleportSetting& GetTeleportSettingFor(GameEntity* entity) const;

    void OnEnable() override { RestartRoutine("CheckLoop", CheckLoop()); }
    void OnDisable() override { StopRoutine("CheckLoop"); }

private:
    Routine CheckLoop();
    void CheckPlayers();
    void CheckProps();
    /// Whether there are any.
    bool CheckCollectables();

    std::vector<Ref<Boundary>> allBoundaries;
    std::vector<Ref<GameEntity>> checkedProps;

    DESCRIBE(BoundaryManager, Component,
        (checkInterval, propSpecialTeleportSettings, propDefaultTeleportSetting, onPropTeleported,
            onPlayerTeleported, logInfo),
        (UpdateAllBoundaries, TeleportPlayerBack))
};

}
