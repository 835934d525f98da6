#pragma once
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

/// Picks a prop up again, with all that stands on it, and hands it to the placer.
class DecoMoveTool : public DecoToolForGameEntity
{
public:
    struct Settings
    {
        /// One way to look for what comes along.
        struct SweepTestSetting
        {
            std::string name;
            std::vector<Vec3> directions{Vec3::Up};
            float stackBoundsMinOverlapPercent = 0.6f; ///< What hangs further over the edge stays behind.
            float maxDistance = 0.1f;
            GameEntityHashtagRequirement hashtagRequirement;
            bool allowRecursion = true;

            DESCRIBE(SweepTestSetting, void,
                (name, directions, stackBoundsMinOverlapPercent, maxDistance, hashtagRequirement,
                    allowRecursion))
        };

        bool canCancel = true;
        bool skipConfirmForMovingObject = true;
        std::vector<SweepTestSetting> sweepTestSettings{SweepTestSetting()};
        bool logInfo = false;

        DESCRIBE(Settings, void, (canCancel, skipConfirmForMovingObject, sweepTestSettings, logInfo))
    };

    Settings settings;

    /// Everything goes back to where it was when the prop was picked up.
    static void CancelDecoMoveTool(MerchandiseOrGameEntity* target);

private:
    bool UseToolTo(GameEntity* entity) override;

    DESCRIBE(DecoMoveTool, DecoToolForGameEntity, (settings))
};

/// Hands the prop over, once the placer is done with the tool itself; then it goes.
class DecoMoveToolPlacer : public Component
{
public:
    using Entities = std::vector<Ref<GameEntity>>;

    /// Carries this component.
    static constexpr const char* MessagePlaced = "msg_deco_move_tool_placer_placed";

    Ref<GameEntity> gameEntity;
    DecoMoveTool::Settings settings;

    /// What comes along, the lowest first.
    const Entities& StackedEntities() const { return stackedEntities; }
    Entities GetStackEntities() const;
    void CheckStackEntitiesFor(GameEntity* targetEntity, Entities& stackEntities) const;
    static float GetIntersectLength(float xMax, float xMin, float yMax, float yMin)
    {
        return std::min(xMax, yMax) - std::max(xMin, yMin);
    }

    void OnStart() override;

private:
    using Sweep = DecoMoveTool::Settings::SweepTestSetting;

    void HandOver(class PropPlacer& placer);
    void TurnLikeEntity(PropPlacer& placer) const;
    Entities SweepFor(GameEntity& entity, Rigidbody& body, const Sweep& sweep, Vec3 direction) const;
    bool ComesAlong(GameEntity& candidate, const Bounds& base, const Sweep& sweep, Vec3 direction) const;

    Entities stackedEntities;

    DESCRIBE(DecoMoveToolPlacer, Component, (gameEntity, settings))
};

}
