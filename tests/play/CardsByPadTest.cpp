// Every card in a furnished house, won with the gamepad alone.
#include "engine/audio/AudioSource.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/pilots/CardPilot.h"
#include <filesystem>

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

/// Such as "Marrow_slug". Added content has no scene of its own, and is played in the aunt's.
std::set<std::string> ScenesAndCards()
{
    namespace fs = std::filesystem;
    const fs::path content = Assets::ContentFolder();
    std::set<std::string> all;
    for (const fs::path& file : fs::recursive_directory_iterator(content / "stories"))
        if (file.parent_path().filename() == "cards" && file.stem() != "all") {
            std::string scene = file.parent_path().parent_path().filename();
            scene[0] = static_cast<char>(std::toupper(scene[0]));
            all.insert((fs::exists(content / "scenes" / (scene + ".yaml")) ? scene : "Aunt") + "_" +
                file.stem().string());
        }
    return all;
}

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

INSTANTIATE_TEST_SUITE_P(
    , CardByPad, testing::ValuesIn(ScenesAndCards()), [](const auto& card) { return card.param; });

TEST(AtticStory, SomethingGroansOnlyOnceHeDropsOff)
{
    const LogRecorder log;
    Insister he("Attic");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("hush"));
    const auto groans = [] { return TestGame::Get<AudioSource>("Groaning")->IsPlaying(); };
    EXPECT_FALSE(he.Until(groans, 5));
    he.Hold(PadButton::North);
    EXPECT_TRUE(he.Until(groans, 6));
    he.Hold(PadButton::North, false);
    he.Wait(1);
    he.Push({1, 0});
    he.Wait(6);
    EXPECT_FALSE(he.Until(groans, 3));
    EXPECT_EQ(he.Complaints(log), "");
}
