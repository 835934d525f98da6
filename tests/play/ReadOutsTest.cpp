// What `--watch` and the developer's view tell of a game that is played.
#include "engine/core/Watch.h"
#include "tests/pilots/StoryPilot.h"

using namespace game;

// Each path must lead to a value, since one that finds nothing reads as a text beginning with "(no
// ".
TEST(ReadOuts, TellHowFarACardIsAndWhatHeDoesMeanwhile)
{
    StoryPilot he("Morning", Pilot::Seeded());
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(GameDirectorStateType::MissionSelect), 20));
    ASSERT_TRUE(he.Begin("alarm"));
    he.Wait(1);
    StoryMission& card = *GameMissionController::MissionInScene();
    const std::string progress = card.Name() + "/StoryMission.Progress";
    for (const std::string& path : {progress, card.Name() + "/StoryMission.HasCompleted",
             std::string("Man/PlayerObjectPicker.PickedGameEntity"),
             std::string("Man/PlayerInputDriveCar.IsStaticTurning"), std::string("Man/Player.IsFainted")})
        EXPECT_FALSE(ReadPath(path).starts_with("(no ")) << ReadPath(path);

    // Kept as text and compared after the chores are forced, so any change passes, whatever the
    // figure. The short wait gives the read-out frames in which to follow.
    const std::string before = ReadPath(progress);
    for (Mission* line : card.Missions())
        line->ForceComplete();
    he.Wait(0.2f);
    EXPECT_NE(ReadPath(progress), before);
}
