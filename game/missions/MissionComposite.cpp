/*
 * Combines the missions below an object into one, with the mean of their progress. ReloadMissions
 * gathers the children on first need and settles conflicts between them; objectives and key
 * objectives are derived from that list and cached. Each frame drops children that are gone or
 * inactive before the mean is taken. Once OnStart has run, the first completion, by Complete or by
 * progress, disables the composite together with its children.
 */
#include "game/missions/MissionComposite.h"
#include "framework/values/StoredNumbers.h"

namespace game {

namespace {

template<class List, class Element>
bool Holds(const List& list, const Element& element)
{
    return std::find(list.begin(), list.end(), element) != list.end();
}

void Append(GameEntityObjectives& to, const GameEntityObjectives& more)
{
    to.insert(to.end(), more.begin(), more.end());
}

}

const Mission::List& MissionComposite::Missions() const
{
    if (!missions)
        const_cast<MissionComposite*>(this)->ReloadMissions();
    return *missions;
}

void MissionComposite::ReloadMissions()
{
    List children;
    object->EachBelow<Mission>([&](Mission& mission) {
        if (&mission == this)
            return;
        // Each child is compared with earlier ones only, so of two that exclude each other the
        // later gets the count-down.
        if (mission.CanConflictWithOtherMissions())
            mission.CheckAndResolveConfliction(children);
        children.push_back(&mission);
    });
    // Must be set before the refresh, which calls Missions and would otherwise start this reload
    // again without end.
    missions = std::move(children);
    RefreshKeyObjectives();
}

bool MissionComposite::IsChildMissionValid(const Mission* childMission)
{
    return childMission && childMission->object->Active();
}

bool MissionComposite::IsChild(const Mission* mission) const { return mission && Holds(Missions(), mission); }

void MissionComposite::SetAllMissionsEnabled(bool missionEnabled)
{
    // Loops over a copy, so that a change to the list while a child is switched can't break the
    // iteration.
    for (Mission* child : List(Missions()))
        if (child)
            child->Enabled(missionEnabled);
    Enabled(missionEnabled);
}

GameEntityObjectives MissionComposite::LowPriorityObjectives() const
{
    GameEntityObjectives low;
    for (const Mission* child : lowPriorityMissions)
        if (child)
            Append(low, child->Objectives());
    return low;
}

GameEntityObjectives MissionComposite::GetObjectives() const
{
    GameEntityObjectives all;
    for (const Mission* child : Missions())
        if (child && !Holds(lowPriorityMissions, child))
            Append(all, child->Objectives());
    // Low-priority props go last and the extra ones before them, without repeats: children's A,
    // extras A and B and low L give A, B, L.
    const GameEntityObjectives low = LowPriorityObjectives();
    for (const auto& other : otherKeyObjectives)
        if (!Holds(all, other) && !Holds(low, other))
            all.push_back(other);
    Append(all, low);
    return all;
}

const GameEntityObjectives& MissionComposite::KeyObjectives() const
{
    if (!keyObjectives)
        const_cast<MissionComposite*>(this)->RefreshKeyObjectives();
    return *keyObjectives;
}

void MissionComposite::RefreshKeyObjectives()
{
    // Drops the cached objectives first, since the indexes below count into the list as it is now.
    RefreshObjectives();
    GameEntityObjectives keys;
    if (!Missions().empty())
        for (int index : keyMissionObjectiveIndexes) {
            if (index >= 0 && index < std::ssize(Objectives()))
                keys.push_back(Objectives()[index]);
            else
                Log::Warning(this, "Invalid KeyObjectiveIndex {0}, Objectives Count = {1}", index,
                    Objectives().size());
        }
    Append(keys, otherKeyObjectives);
    const GameEntityObjectives low = LowPriorityObjectives();
    // Moves low-priority keys behind the rest and keeps the order within both groups: A, L, B
    // becomes A, B, L.
    std::ranges::stable_partition(keys, [&](const auto& key) { return !Holds(low, key); });
    keyObjectives = std::move(keys);
}

void MissionComposite::AddOtherKeyObjective(const std::shared_ptr<GameEntityObjective>& objective)
{
    if (!objective)
        return;
    otherKeyObjectives.push_back(objective);
    RefreshKeyObjectives();
}

void MissionComposite::SetMissionDisplayPriority(Mission* mission, int displayPriority)
{
    if (IsChild(mission))
        missionDisplayPriorityDict.Set(mission, displayPriority);
    else
        Log::Warning(
            this, "Mission {0} is not a valid child mission! Failed to set display priority.", mission);
}

int MissionComposite::GetMissionDisplayPriority(const Mission* mission) const
{
    return missionDisplayPriorityDict.Get(mission);
}

void MissionComposite::SetMissionToLowPriority(Mission* mission, bool isLowPriority)
{
    if (!IsChild(mission))
        return Log::Warning(this, "Mission {0} is not a valid child mission! Failed to {1}.", mission,
            "SetMissionToLowPriority");
    if (!isLowPriority)
        std::erase(lowPriorityMissions, mission);
    else if (!Holds(lowPriorityMissions, mission))
        lowPriorityMissions.push_back(mission);
    RefreshKeyObjectives();
}

void MissionComposite::IgnoreProgressForMission(Mission* mission)
{
    // A repeated entry does no harm, as the list is only searched.
    if (mission)
        progressIgnoredMissions.push_back(mission);
}

bool MissionComposite::HasGivenUp() const { return hasGivenUp && hasGivenUp->Value(); }

void MissionComposite::HasGivenUp(bool value) { NumberBehaviour::Set(hasGivenUp, value, object); }

void MissionComposite::Complete()
{
    if (HasCompleted())
        return Log::Warning(this, "{0} has completed, cannot compelte again.", *this);
    // Marked before the completion is raised, so that its listeners can tell giving up from
    // success.
    if (Progress() < 1)
        HasGivenUp(true);
    HasCompleted(true);
}

void MissionComposite::ResetProgress()
{
    Mission::ResetProgress();
    progressIgnoredMissions.clear();
}

void MissionComposite::OnStart() { Completed.Add(this, &MissionComposite::HandleCompleted); }

void MissionComposite::OnFrame()
{
    // Fills the list if need be, as the next line dereferences it directly.
    Missions();
    // A dropped child leaves the mean and returns only with ReloadMissions: progress 1, 1 and 0
    // gives 2/3, and 1 once the last is inactive.
    std::erase_if(*missions, [](const Mission* child) { return !IsChildMissionValid(child); });
    Mission::OnFrame();
}

float MissionComposite::CalculateMissionCompleteProgress()
{
    if (Missions().empty())
        return 1;
    float sum = 0, count = 0;
    for (const Mission* child : Missions())
        if (child && !Holds(progressIgnoredMissions, child)) {
            sum += child->Progress();
            ++count;
        }
    // With children that are all ignored the result is 0, while no children at all gives 1.
    return count > 0 ? sum / count : 0;
}

void MissionComposite::HandleCompleted(Mission*)
{
    SetAllMissionsEnabled(false);
    Completed.Remove(this, &MissionComposite::HandleCompleted);
}

}
