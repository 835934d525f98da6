// Every card in a furnished house, won with the gamepad alone.
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/play/CardPilot.h"

using namespace game;

namespace {

/// He needn't wait until a card is dealt.
class Insister : public CardPilot
{
public:
    using CardPilot::CardPilot;

    bool Choose(std::string_view card) override
    {
        StoryMissionDesign* design = Tale().MissionDesignStorage()->FindStoryMissionDesignByDesignName(card);
        if (!design || (In(Phase::Deco)() && !Shop()))
            return false;
        GameMissionController::Instance()->SetupStoryMissionDesign(design);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return TapUntil(PadButton::South, In(Phase::DoMission), 40);
    }
};

class CardByPad : public testing::TestWithParam<std::string>
{
};

}

TEST_P(CardByPad, IsWon)
{
    const std::vector<std::string> names = Strings::Split(GetParam(), "_");
    const LogRecorder log;
    Insister he(names[0]);
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    EXPECT_TRUE(he.Plays(names[1]));
    EXPECT_EQ(he.Complaints(log), "");
}

INSTANTIATE_TEST_SUITE_P(, CardByPad,
    testing::Values("Morning_alarm", "Morning_breakfast", "Morning_dress", "Morning_eyes", "Morning_exercise",
        "Morning_good", "Morning_bad", "Aunt_dust", "Aunt_tea", "Aunt_tidy", "Aunt_picture", "Aunt_talk",
        "Aunt_biscuits", "Aunt_change", "Aunt_low", "Aunt_dog", "Aunt_good", "Aunt_bad", "Marrow_water",
        "Marrow_sun", "Marrow_sing", "Marrow_slug", "Marrow_compost", "Marrow_tuck", "Marrow_coffee",
        "Marrow_sheep", "Marrow_rival", "Marrow_good", "Marrow_bad", "Attic_arm", "Attic_trap", "Attic_up",
        "Attic_neighbours", "Attic_seance", "Attic_light", "Attic_snack", "Attic_covers", "Attic_bump",
        "Attic_hush", "Attic_good", "Attic_bad", "Aunt_beach", "Aunt_crab"),
    [](const auto& card) { return card.param; });
