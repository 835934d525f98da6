#include "game/missions/kinds/MissionBossProgress.h"
#include "game/bosses/Boss.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

std::string MissionBossProgress::Description() const
{
    Boss* boss = Boss::Instance();
    return boss ? boss->FormatDescription(descriptionFormat.ToString()) : descriptionFormat.ToString();
}

float MissionBossProgress::CalculateMissionCompleteProgress()
{
    Boss* boss = Boss::Instance();
    return boss ? boss->Progress() : 0;
}

class MissionBossProgressDesign : public MissionKindDesign<MissionBossProgress>
{
public:
    LocalizedText descriptionFormat;

    MissionBossProgressDesign() : MissionKindDesign(&descriptionFormat) {}
    std::string Description() const override { return descriptionFormat.ToString(); }
    bool IgnoresProgressInDesignTest() const override { return true; }

protected:
    void SetupMissionByDesignChoice(
        MissionBossProgress& mission, const MissionDesignChoice&, bool forDesignTest) override
    {
        mission.descriptionFormat = descriptionFormat;
        if (forDesignTest)
            mission.OverrideProgress(0);
    }

    DESCRIBE(MissionBossProgressDesign, MissionKindDesign, (descriptionFormat))
};

}
