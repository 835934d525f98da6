#pragma once
#include "game/bosses/Boss.h"
#include "game/missions/actions/GameEntityActionDesign.h"

namespace engine {
class MeshRenderer;
}

namespace game {

class GameEntityDummy;
class MissionKillLifes;

/// What a thing to be eaten is made of, and when the rest of it comes down.
class BossEatSettings : public BossSettings
{
public:
    Ref<Merchandise> elementMerchandise;
    float progressToDropAll = 0.75f;

    DESCRIBE(BossEatSettings, BossSettings, (elementMerchandise, progressToDropAll))
};

/// The dream in which his first prop is a heap of crumbs in its shape, and the second one eats them.
class BossEat : public Boss
{
public:
    using Entities = std::vector<Ref<GameEntity>>;

    struct SpawnSettings
    {
        Ref<TemplateSpawner> spawner;
        int spawnCountEachFrame = 5;
        float elementRadiusToCheckSphereRadius = 0.43333f; ///< How much room an element needs for its size.
        LayerMask checkSphereMask{~0u};
        /// A part this much smaller than another is built first.
        float partsCompareSizeThresholdRatio = 0.8f;

        DESCRIBE(SpawnSettings, void,
            (spawner, spawnCountEachFrame, elementRadiusToCheckSphereRadius, checkSphereMask,
                partsCompareSizeThresholdRatio))
    };

    bool playerHeadAsDefaultEater = true;
    Ref<BoolBehaviour> hasInitialized;
    Ref<GameEntityDummy> dummyEntity; ///< The unseen model on whose vertices the elements are put.
    Vec3 targetSize{10, 10, 10};
    SpawnSettings spawnSettings;
    Ref<MissionKillLifes> missionKillLifes;
    std::shared_ptr<GameEntityActionDesign> dropElementAction;
    BoundEvent<> onDropAllStarted;

    BossEatSettings* EatSettings() const { return SettingsAs<BossEatSettings>(); }
    bool HasInitialized() const;
    void HasInitialized(bool value);
    /// With gaps for those that are gone.
    const Entities& ElementEntities() const;
    GameEntity* EaterEntity() const { return eaterEntity; }
    void EaterEntity(GameEntity* value);

    Objectives GetObjectivesForHintMission(Objectives objectivesByCustomizeProps) override;
    float GetProgress() const override;
    std::string FormatDescription(const std::string& descriptionFormat) override;

    void OnAfterFrame() override;

protected:
    void OnSetupCompleted() override { RestartRoutine("Initialize", Initialize()); }

private:
    using Renderers = std::vector<Ref<MeshRenderer>>;
    struct Piece
    {
        Ref<GameEntity> element;
        int below = -1; ///< The piece that bears it; none if it lies on the floor.
        bool hangs = true;

        Piece(const Ref<GameEntity>& element) : element(element) {}
        bool Hangs() const { return element && hangs; }
    };

    Routine Initialize();
    void FitDummy(GameEntity& copy) const;
    Renderers RenderersToEat(GameEntity& copy) const;
    void ChooseEater();
    Routine BuildElements(Renderers renderers);
    GameEntity* MakeElement(MeshRenderer& renderer, size_t vertex, Vec3 position);
    void SetDown(const Entities& elements) const;
    void PileUp(const Entities& elements);
    void DropWhatNothingBears();
    void Drop(Piece& piece);
    bool IsHeShutIn() const;
    Routine DropAll();

    Ref<GameEntity> eaterEntity;
    std::vector<Piece> pieces;
    float lastDrop = 0;
    bool hasDroppedAll = false; ///< Also what lies on the floor bears nothing any more.
    float shutInFor = 0;        ///< Seconds.

    DESCRIBE(BossEat, Boss,
        (playerHeadAsDefaultEater, hasInitialized, dummyEntity, targetSize, spawnSettings, missionKillLifes,
            dropElementAction, onDropAllStarted),
        (EatSettings, (void(GameEntity*))EaterEntity))
};

}
