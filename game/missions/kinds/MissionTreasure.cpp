/*
 * Passes the number of treasures that a designer sets, and the wording in force, on to the mission
 * each time a design choice is applied. The number also goes into the story text as a parameter.
 */
#include "game/missions/kinds/MissionTreasure.h"

namespace game {

class MissionTreasureDesign : public MissionKindDesign<MissionTreasure>
{
public:
    int treasureCount = 1;
    LocalizedText overrideDescriptionFormat;

    MissionTreasureDesign() : MissionKindDesign(&overrideDescriptionFormat) {}

    bool IgnoresProgressInDesignTest() const override { return true; }
    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(treasureCount)};
    }

protected:
    const LocalizedText& DefaultFormat(const MissionTreasure& kind) const override
    {
        return kind.descriptionFormat;
    }
    void SetupMissionByDesignChoice(
        MissionTreasure& mission, const MissionDesignChoice&, bool forDesignTest) override
    {
        mission.descriptionFormat = DescriptionFormat();
        mission.treasureCount = treasureCount;
        // Called in both cases, so that a mission set up for a design test doesn't keep the test's
        // 0 when it is set up again.
        mission.OverrideProgress(forDesignTest ? 0 : -1);
    }

    DESCRIBE(MissionTreasureDesign, MissionKindDesign, (treasureCount, overrideDescriptionFormat))
};

}
