/*
 * Ties a mission to the boss of the moment. Text and progress are read from Boss::Instance() on
 * each call and nothing of the boss is kept here, so with no boss the text stays unfilled and the
 * progress is 0. The design class copies its text into the mission and holds progress at 0 in a
 * design test.
 */
#include "game/missions/kinds/MissionBossProgress.h"
#include "game/bosses/Boss.h"
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

std::string MissionBossProgress::Description() const
{
    Boss* boss = Boss::Instance();
    return boss ? boss->FormatDescription(descriptionFormat.ToString()) : descriptionFormat.ToString();
}

// Bosses tell of their counts, which move their progress, and of props, which are marked while he holds them.
size_t MissionBossProgress::DigestOfDetails() const
{
    Boss* boss = Boss::Instance();
    const PlayerObjectsPicker* hands = Player::Instance() ? Player::Instance()->ObjectsPicker() : nullptr;
    // Of the held props just their number counts: going from one to two changes what is digested,
    // while swapping one for another between two looks doesn't. A missing boss or player is
    // digested as null, false or 0.
    return Digest(
        boss, boss && boss->ReadyToPlay(), Progress(), hands ? hands->PickedGameEntities().size() : 0);
}

float MissionBossProgress::CalculateMissionCompleteProgress()
{
    Boss* boss = Boss::Instance();
    return boss ? boss->Progress() : 0;
}

/// Toolbox.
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
