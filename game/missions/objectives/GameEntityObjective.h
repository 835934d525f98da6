#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class GameEntityObjective;
class Mission;

using GameEntityObjectives = std::vector<std::shared_ptr<GameEntityObjective>>;

/// The prop that a mission is about: one in the house, or whichever achieves an objective of an earlier
/// mission or of the whole card.
class GameEntityObjective
{
public:
    enum class Type
    {
        Instance = 0,
        FromSourceMission = 1
    };

    LocalizedText hint; ///< {0} is the prop's title.
    Ref<GameEntity> instance;
    Ref<Mission> sourceMission;
    int objectiveIndexInSource = 0;
    int sourceMissionDepthAbove = 0; ///< So many parents up,
    int sourceMissionIndexAhead = 0; ///< and there so many siblings before.

    GameEntityObjective() = default;
    explicit GameEntityObjective(GameEntity* entity, LocalizedText hint = {});
    GameEntityObjective(int depthAbove, int indexAhead, int indexInSource, LocalizedText hint = {});
    GameEntityObjective(Mission* sourceMission, int indexInSource, LocalizedText hint = {});

    /// Finds the source mission from the place of the mission that has this objective.
    void InitializeByMission(const Mission* mission);

    Type ObjectiveType() const;
    GameEntityObjective* ObjectiveFromSourceMission() const;
    /// None while it isn't known, or where the sources lead in a circle.
    GameEntity* AchieverEntity() const;
    bool HasPicked() const;
    bool IsSameAndNotNullAs(const GameEntityObjective* otherObjective) const;
    /// Whether no two of them name one prop, leaving out those that follow a source.
    static bool ObjectivesCanBeAchievedByUniqueEntities(
        const GameEntityObjectives& objectives, bool logInfo = false);

    std::string Title() const;
    std::string HintText() const;
    const LocalizedText& LocalizedHint() const { return hint; }
    void SetHint(LocalizedText value) { hint = std::move(value); }
    std::string FormatEntityTitle(const std::string& entityTitle) const;
    std::string ToString() const;

    DESCRIBE(GameEntityObjective, void,
        (hint, instance, sourceMission, objectiveIndexInSource, sourceMissionDepthAbove,
            sourceMissionIndexAhead),
        (ObjectiveType, AchieverEntity, HasPicked, Title, HintText))

private:
    /// The last objective that its sources lead to; none for a circle.
    const GameEntityObjective* Origin() const;

    mutable bool hasWarnedOfCircle = false;
};
DESCRIBE_ENUM(GameEntityObjective::Type, Instance, FromSourceMission)

}
