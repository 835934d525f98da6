#pragma once
#include "game/missions/Mission.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

/// Which of a mission's key objectives its photograph must show.
struct KeyObjectivesFocusSettings
{
    std::vector<int> entityIndexes{0};
    bool forceIncludePlayerHead = false;

    DESCRIBE(KeyObjectivesFocusSettings, void, (entityIndexes, forceIncludePlayerHead))
};

/// A mission made of the missions below it, whose progress is the mean of theirs.
class MissionComposite : public Mission
{
public:
    LocalizedText description;
    std::vector<int> keyMissionObjectiveIndexes{0}; ///< Into `Objectives`.
    GameEntityObjectives otherKeyObjectives;
    KeyObjectivesFocusSettings keyObjectivesFocusSettings;
    Ref<BoolBehaviour> hasGivenUp;
    bool autoCompleteByProgress = false; ///< Off: it takes `Complete` to end it.

    /// The children.
    const List& Missions() const;
    /// Gathers the children anew, and lets those that conflict with earlier ones be completed by holding.
    void ReloadMissions();
    static bool IsChildMissionValid(const Mission* childMission);
    /// Itself too.
    void SetAllMissionsEnabled(bool missionEnabled);

    /// The props that texts, hints, photographs and records refer to.
    const GameEntityObjectives& KeyObjectives() const;
    void RefreshKeyObjectives();
    void AddOtherKeyObjective(const std::shared_ptr<GameEntityObjective>& objective);

    void SetMissionDisplayPriority(Mission* mission, int displayPriority);
    int GetMissionDisplayPriority(const Mission* mission) const;
    /// The objectives of such a child come after all others.
    void SetMissionToLowPriority(Mission* mission, bool isLowPriority);
    GameEntityObjectives LowPriorityObjectives() const;
    void IgnoreProgressForMission(Mission* mission);

    bool HasGivenUp() const;
    void HasGivenUp(bool value);
    /// Ends it; before its progress is full, that is giving up.
    virtual void Complete();

    bool AutoCompleteByProgress() const override { return autoCompleteByProgress; }
    bool IsAccumulativeProgress() const override { return false; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override { return description.ToString(); }
    std::string ToString() const override { return Description(); }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {description}; }
    void ResetProgress() override;

    void OnStart() override;
    void OnFrame() override;

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override;
    virtual void HandleCompleted(Mission* mission);

private:
    bool IsChild(const Mission* mission) const;

    std::optional<List> missions;
    std::optional<GameEntityObjectives> keyObjectives;
    List progressIgnoredMissions;
    List lowPriorityMissions;
    Table<Ref<const Mission>, int> missionDisplayPriorityDict;

    DESCRIBE(MissionComposite, Mission,
        (description, keyMissionObjectiveIndexes, otherKeyObjectives, keyObjectivesFocusSettings, hasGivenUp,
            autoCompleteByProgress),
        (Complete, ReloadMissions, SetAllMissionsEnabled, (void(bool))HasGivenUp, KeyObjectives))
};

}
