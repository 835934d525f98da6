#pragma once
#include "game/medals/MedalsAgent.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/game/house/HouseGame.h"
#include "tests/pilots/StoryPilot.h"

namespace game {

/// A pilot in a real story who is after its medals, and is spared whatever has nothing to do with them. The
/// game must not complain of anything meanwhile.
class MedalHunter : public StoryPilot
{
public:
    enum House
    {
        LivedIn,
        BadNight,
        MovingDay
    };

    /// He stands in the first shop, or before the first cards where there is none.
    explicit MedalHunter(const std::string& story, House house = LivedIn, const StartUp& startUp = Seeded())
        : StoryPilot(story, startUp)
    {
        Wait(4);
        if (In(Phase::GameStart)()) {
            Tap(PadButton::South);
            Wait(1.5f);
            for (int i = 0; i < house; ++i)
                Tap(PadButton::Right);
            EXPECT_TRUE(TapUntil(PadButton::South, std::not_fn(In(Phase::GameStart)), 20));
        }
        Wait(1);
    }
    ~MedalHunter()
    {
        for (const LogLine& line : log.Lines())
            EXPECT_EQ(line.kind, LogKind::Info) << line.message;
    }

    static const std::vector<Ref<Medal>>& Medals() { return Scenes::Find<MedalsAgent>()->medals; }
    static Medal& Named(const std::string& name) { return *PropGame::Load<Medal>("medals/all/" + name); }
    /// Every medal that has points, in the order of the book: "one_trip! restless:2".
    static std::string Earned()
    {
        std::string earned;
        for (const Medal* medal : Medals())
            if (medal->ProgressPoints() > 0)
                earned += (earned.empty() ? "" : " ") + medal->Name() +
                    (medal->IsUnlocked() ? "!" : ":" + ToText(medal->ProgressPoints()));
        return earned;
    }

    bool LeaveTheShop()
    {
        Points().Prop(0);
        return TapUntil(PadButton::South, In(Phase::MissionSelect), 20);
    }
    /// Whether it is dealt or not.
    bool Choose(std::string_view card)
    {
        if (!LeaveTheShop())
            return false;
        Wait(1);
        for (StoryMissionDesign* each : HouseGame::Story().MissionDesignStorage()->AllStoryMissionDesigns())
            if (each->Name() == card)
                GameMissionController::Instance()->SetupStoryMissionDesign(each);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return true;
    }
    bool Start(std::string_view card)
    {
        return Choose(card) && TapUntil(PadButton::South, In(Phase::DoMission), 40) && (Wait(1.5f), true);
    }
    /// Without moving.
    bool Wins(std::string_view card) { return Start(card) && Wins(); }
    bool Wins()
    {
        GameMissionController::MissionInScene()->ForceComplete();
        return ReadTheResult();
    }
    bool GiveUp()
    {
        GameMissionController::Instance()->CompleteCurrentMission();
        return ReadTheResult();
    }

    static void EmptyTheHouse()
    {
        GameEntityStorage::MarkInactiveRoomsDirty();
        for (GameEntity* prop : std::vector(GameEntityStorage::All()))
            if (prop && prop->IsPlaceable())
                Destroy(prop->object);
    }
    void GoTo(int room)
    {
        HouseGame::Rooms().StartRoom(room);
        EXPECT_TRUE(Until([] { return !HouseGame::Rooms().IsChangingRoom(); }, 10));
    }

private:
    bool ReadTheResult()
    {
        return Until(In(Phase::MissionComplete), 20) &&
            TapUntil(
                PadButton::South, [] { return In(Phase::Deco)() || In(Phase::Ending)(); }, 60);
    }

    LogRecorder log;
};

}
