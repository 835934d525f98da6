// The ways in which a design could set its mission up.
#pragma once
#include "game/missions/objectives/GameEntityObjective.h"

namespace game {

class GameEntityObjectiveDesign;
class MissionDesignChoice;
struct ScoredObjective;

using GameEntityObjectiveDesigns = std::vector<std::shared_ptr<GameEntityObjectiveDesign>>;
using MissionDesignChoices = std::vector<std::shared_ptr<MissionDesignChoice>>;

/// One way to set a mission up; as it is, that of a design with nothing to choose.
class MissionDesignChoice
{
public:
    static const MissionDesignChoices sharedSingleChoiceList;

    virtual ~MissionDesignChoice() = default;
    virtual float Score() const { return 1; }
    virtual std::string ToString() const { return {}; }
};

/// The choice of one prop.
class MissionDesignChoiceOfObjective : public MissionDesignChoice
{
public:
    std::shared_ptr<GameEntityObjective> objective;
    float score = 1;

    explicit MissionDesignChoiceOfObjective(std::shared_ptr<GameEntityObjective> objective, float score = 1)
        : objective(std::move(objective)), score(score)
    {}

    const std::shared_ptr<GameEntityObjective>& Objective() const { return objective; }
    float Score() const override { return score; }
    std::string ToString() const override { return objective ? objective->ToString() : "null"; }
};

/// The choice of a prop for each of several objective designs.
class MissionDesignChoiceOfObjectives : public MissionDesignChoice
{
public:
    static const std::shared_ptr<GameEntityObjective> invalidObjective;

    GameEntityObjectives objectives;
    float score = 1;

    MissionDesignChoiceOfObjectives() = default;
    explicit MissionDesignChoiceOfObjectives(const ScoredObjective& first) { AddScoredObjective(first); }

    /// The Cartesian product of the designs' candidates.
    static MissionDesignChoices CreateFromObjectiveDesigns(
        const GameEntityObjectiveDesigns& objectiveDesigns);
    static void FillChoicesOfObjectives(
        MissionDesignChoices& choices, const GameEntityObjectiveDesign* objectiveDesign);

    void AddScoredObjective(const ScoredObjective& scored);
    bool ExistsSameObjective(const GameEntityObjective* objective) const;
    std::shared_ptr<MissionDesignChoiceOfObjectives> Clone() const;
    /// The invalid one where there is none.
    const std::shared_ptr<GameEntityObjective>& GetObjectiveAt(int index) const;

    float Score() const override { return score; }
    std::string ToString() const override { return "(" + ToText(objectives) + ")"; }
};

}
