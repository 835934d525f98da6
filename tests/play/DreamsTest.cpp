// Each boss, entered from its card and won with the gamepad alone.
#include "engine/physics/Physics.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/scene/WaitCommands.h"
#include "game/house/layout/HousePreset.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/play/Dreamer.h"
#include "tests/play/StoryPilot.h"

using namespace game;

namespace {

class DreamPilot : public StoryPilot
{
public:
    explicit DreamPilot(const std::string& scene) : StoryPilot(scene, Seeded()) {}

    static StoryMission& Task() { return *GameMissionController::MissionInScene(); }

    /// In the house that is lived in, whether the card is dealt or not.
    bool Deal(std::string_view name)
    {
        Frames(2);
        Story& story = *TempGameData::CurrentStory();
        story.MarkHasPlayedDeco();
        if (!TapUntil(PadButton::East, In(Phase::Deco), 20))
            return false;
        HouseSaver::Instance()->LoadHouseFromData(
            &story.newHousePresets[0]->Layout(), {.excludeNotPlaceable = true});
        Wait(2);
        Find("Until he is done")->Get<HangOnCommand>()->StopHangOn();
        Until(In(Phase::MissionSelect), 5);
        for (StoryMissionDesign* card : story.MissionDesignStorage()->AllStoryMissionDesigns())
            if (card->Name() == name)
                GameMissionController::Instance()->SetupStoryMissionDesign(card);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return true;
    }

    /// Has the chore done, and goes on until the room fades.
    bool FallAsleep(size_t times = 1)
    {
        if (!TapUntil(PadButton::South, In(Phase::DoMission), 40))
            return false;
        Wait(2);
        Task().bossPlays.resize(times, Task().bossPlays.front());
        home = RoomStorage::CurrentRoomInScene();
        if (Scenes::Active().Name().starts_with("dream_"))
            Hold(PadButton::Up);
        else
            for (Mission* child : Task().Missions())
                child->ForceComplete();
        const bool fades = Until([] { return RoomStorage::Instance()->IsChangingRoom(); }, 10);
        Hold(PadButton::Up, false);
        Until([&] { return !home->object->Active(); }, 5);
        before = Stock();
        placesBefore = Places();
        return fades;
    }

    void GiveUp()
    {
        for (const PadButton button : {PadButton::Back, PadButton::Right, PadButton::South})
            Tap(button);
    }

    static std::string Note()
    {
        std::string note;
        for (const UiText* text : Find("Announce")->Parent()->GetAllBelow<UiText>())
            note += text->Text() + "\n";
        return note;
    }

    void ExpectTheHouseAsItWas()
    {
        ASSERT_TRUE(Until([&] { return home->object->Active(); }, 15));
        for (const auto& [prop, place] : placesBefore)
            EXPECT_LT(prop ? Distance(prop->transform->Position(), place) : 0, 0.1f) << prop->Name();
        ASSERT_TRUE(Until(In(Phase::MissionComplete), 15));
        Wait(0.5f);
        EXPECT_EQ(RoomStorage::CurrentRoomInScene(), home);
        EXPECT_FALSE(Boss::Instance());
        EXPECT_EQ(Stock(), before);
        EXPECT_TRUE(IsInTheRoom(Head()));
    }

private:
    static std::vector<GameEntity*> HouseProps()
    {
        std::vector<GameEntity*> props;
        for (SceneObject* root : Scenes::Active().Roots())
            std::ranges::copy(root->GetAllBelow<GameEntity>(true), std::back_inserter(props));
        std::erase_if(props, [](const GameEntity* prop) {
            const Room* room = prop->GetAbove<Room>(true);
            return !prop->IsPlaceable() || (room && room->Name() == "Dream");
        });
        return props;
    }
    /// Each prop with its room, and what a dream might forget to put back.
    static std::multiset<std::string> Stock()
    {
        std::multiset<std::string> stock{ToText(Physics::Gravity())};
        for (GameEntity* prop : HouseProps())
            stock.insert(prop->Name() + " in " +
                (prop->object->Parent() ? prop->object->Parent()->Name() : "nothing"));
        for (const Room* room : RoomStorage::Instance()->Rooms())
            if (room && (room->Name() != "Dream" || !RoomStorage::Instance()->IsChangingRoom()))
                stock.insert(room->Name());
        return stock;
    }
    static std::vector<std::pair<Ref<GameEntity>, Vec3>> Places()
    {
        std::vector<std::pair<Ref<GameEntity>, Vec3>> places;
        for (GameEntity* prop : HouseProps())
            places.emplace_back(prop, prop->transform->Position());
        return places;
    }

    Ref<Room> home;
    std::multiset<std::string> before;
    std::vector<std::pair<Ref<GameEntity>, Vec3>> placesBefore;
};

/// But for that of a full count, and that no story knows a rehearsal.
void ExpectNoComplaints(const LogRecorder& log)
{
    for (const LogLine& line : log.Lines())
        EXPECT_TRUE(line.kind == LogKind::Info || line.message == "ReachedMax" ||
            line.message.find("(rehearse_") != std::string::npos)
            << line.message;
}

struct DreamCard
{
    std::string kind, scene, card, hint;
};

void PrintTo(const DreamCard& dream, std::ostream* out) { *out << dream.kind; }

class Dreams : public testing::TestWithParam<DreamCard>
{
};

}

TEST_P(Dreams, AreWonWithThePadAndGiveTheHouseBack)
{
    const LogRecorder log;
    const bool rehearses = std::getenv("WRITE_INPUT_SCRIPT"); // A script can't deal a card.
    DreamPilot he(rehearses ? "dream_" + GetParam().kind : GetParam().scene);
    ASSERT_TRUE(rehearses || he.Deal(GetParam().card));
    ASSERT_TRUE(he.FallAsleep());
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    he.Wait(0.5f);
    EXPECT_LT(Boss::Instance()->Progress(), 0.1f);
    EXPECT_NE(he.Note().find(GetParam().hint), std::string::npos) << he.Note();
    EXPECT_EQ(he.Note().find_first_of("{?_"), std::string::npos) << he.Note();

    he.Say("dreams");
    ASSERT_TRUE(Dreamer(he).Win()) << "only " << Boss::Instance()->Progress();
    he.Say("wakes");
    he.ExpectTheHouseAsItWas();
    EXPECT_FALSE(he.Task().HasGivenUp());
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(DreamPilot::Phase::Deco), 60));
    ExpectNoComplaints(log);
}

TEST_P(Dreams, CanBePlayedTwiceInARowPausedAndGivenUp)
{
    const LogRecorder log;
    DreamPilot he("dream_" + GetParam().kind);
    ASSERT_TRUE(he.FallAsleep(2));
    he.Tap(PadButton::Back);
    EXPECT_GT(Time::Scale(), 0) << "he is asked to give up what hasn't begun";
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    const Ref<Boss> first = Boss::Instance();
    first->ForceComplete();
    ASSERT_TRUE(he.Until([&] { return !first && Dreamer::IsDreaming(); }, 40));
    he.Wait(2);

    he.Tap(PadButton::Start);
    const float pausedAt = Time::Now();
    he.Wait(2);
    EXPECT_EQ(Time::Now(), pausedAt);
    he.Tap(PadButton::Start);
    he.Wait(1);
    EXPECT_LT(Boss::Instance()->Progress(), 0.2f);

    he.GiveUp();
    he.ExpectTheHouseAsItWas();
    EXPECT_TRUE(he.Task().HasGivenUp());
    ExpectNoComplaints(log);
}

INSTANTIATE_TEST_SUITE_P(, Dreams,
    testing::Values(DreamCard{"collect", "Aunt", "dust", "0 of 15 bunnies"},
        DreamCard{"drink", "Aunt", "tea", "Stir with the "},
        DreamCard{"eat", "Marrow", "slug", "Feed the cabbage to the slug"},
        DreamCard{"ladder", "Marrow", "sun", "Pile things up."},
        DreamCard{"read", "Attic", "up", "He reads with his stomach."},
        DreamCard{"social", "Attic", "neighbours", "0 of 12 nods"}),
    testing::PrintToStringParamName());
