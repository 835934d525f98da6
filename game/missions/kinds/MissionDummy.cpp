/*
 * A mission whose progress is a set number and not something measured. Its text may name
 * objectives, and if it leads to a room, it notes when that room has been the current one. The
 * design class fills in the text, number, room and objectives.
 */
#include "game/missions/kinds/MissionDummy.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

std::string MissionDummy::Description() const
{
    // A text set on the mission itself goes before the localized one.
    const std::string format = overrideDescription.empty() ? description.ToString() : overrideDescription;
    std::vector<std::string> titles;
    bool hasPlace = false;
    for (const auto& objective : dummyObjectives) {
        // The number of titles so far is the index of this objective, so the first looks for {0}
        // and the second for {1}. One place found is enough to have the text filled; without one
        // it is returned as it stands.
        hasPlace |= format.find("{" + ToText(titles.size()) + "}") != std::string::npos;
        titles.push_back(TitleOf(objective));
    }
    return hasPlace ? FillPlaces(format, titles) : format;
}

float MissionDummy::CalculateMissionCompleteProgress()
{
    const Room* room = wayTo.empty() ? nullptr : RoomStorage::CurrentRoomInScene();
    // Once true it stays so, even after he leaves the room. It is noted when progress is asked
    // for, and doesn't change the number returned.
    hasServed |= room && room->Name() == wayTo;
    return dummyProgress;
}

class MissionDummyDesign : public MissionKindDesign<MissionDummy>
{
public:
    GameEntityObjectiveDesigns dummyObjectiveDesigns;
    LocalizedText description;
    float dummyProgress = 1;
    std::string wayTo;

    MissionDummyDesign() : MissionKindDesign(&description) {}
    std::string Description() const override { return description.ToString(); }
    bool IgnoresProgressInDesignTest() const override { return true; }
    GameEntityObjectiveDesigns ObjectiveDesigns() const override { return dummyObjectiveDesigns; }
    void ObjectiveDesigns(const GameEntityObjectiveDesigns& value) override { dummyObjectiveDesigns = value; }
    MissionDesignChoices GetAllDesignChoices() const override
    {
        // One shared choice, so listing objectives doesn't multiply the choices.
        return MissionDesignChoice::sharedSingleChoiceList;
    }

protected:
    std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const override { return nullptr; }
    void SetupMissionByDesignChoice(
        MissionDummy& mission, const MissionDesignChoice& choice, bool forDesignTest) override
    {
        mission.description = description;
        mission.dummyProgress = dummyProgress;
        mission.wayTo = wayTo;
        // A choice without objectives leaves those of the mission as they are.
        if (const auto* several = dynamic_cast<const MissionDesignChoiceOfObjectives*>(&choice))
            mission.dummyObjectives = several->objectives;
        mission.OverrideProgress(forDesignTest ? 0 : -1);
    }

    DESCRIBE(
        MissionDummyDesign, MissionKindDesign, (dummyObjectiveDesigns, description, dummyProgress, wayTo))
};

}
